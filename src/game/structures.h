#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/math.h"
#include "game/core/station_key.h"
#include "sim/refusal.h"

namespace kt {

class Node3D;
class SpaceGame;
class SpaceObject;
class Structure;
struct StructureDef;

struct StructureRecord {
    int uid = 0;
    std::string type; // "outpost" or "citadel"
    std::string system;
    std::string name;
    Vec3 position{0};
    double online_at = 0; // Unix seconds
};

// The player's own stations: outposts and citadels, anchored from kits in lawless space. Objects stand for those of the
// current system. They come online by the wall clock, also while the game is closed.
class Structures {
public:
    explicit Structures(SpaceGame& game) : _game(game) {}

    static constexpr double CLEARANCE = 10000; // from the ship to the centre of any station or gate, to anchor

    std::vector<StructureRecord> records; // in all systems
    bool stands(const StationKey& place) const; // whether one of these or any other station is there

    // Why a structure can't be anchored or taken down, as the end of a sentence.
    Refusal anchor_refusal(std::string_view kit) const;
    void anchor(std::string_view kit); // places it in front of the ship
    Refusal unanchor_refusal(const SpaceObject* object) const;
    // What will be out of reach without it, because the player can dock nowhere else in this system; "" for nothing.
    std::string unanchor_warning(const SpaceObject& structure) const;
    // The kit goes into the hold. Goods, ships and jobs left inside are moved to the next station where the player docks
    // in this system.
    void unanchor(SpaceObject* object);
    // What becomes of things at a place that is gone, as the end of a sentence; "" for one that stands.
    std::string way_back(const StationKey& place) const;

    // ---- in space
    static const StructureDef* type_of(const SpaceObject* object); // null when it is no structure, or gone
    // As a whole sentence. Everything that is no structure lets the ship in.
    static Refusal dock_refusal(const SpaceObject& object);
    static std::unique_ptr<Node3D> model_for(std::string_view type); // structures/structure_models.cpp
    void spawn_all(); // those of the current system
    Structure& spawn(const StructureRecord& record);
    void update(double delta); // lets batteries fire

    void to_save(Json& save) const; // among the keys of the whole game
    void from_save(const Json& save);

private:
    SpaceGame& _game;
    int _next_uid = 1;
};

} // namespace kt
