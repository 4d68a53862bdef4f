#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "data/rows.h"
#include "game/core/records.h"
#include "sim/refusal.h"

namespace kt {

class Node3D;
class SpaceGame;
class Structure;

// The player's own stations: outposts and citadels, anchored from kits in lawless space. The game keeps their records;
// objects stand for those of the current system. They come online by the wall clock, also while the game is closed.
class Structures {
public:
    static constexpr double CLEARANCE = 10000; // from the ship to the centre of any station or gate, to anchor

    static double now(); // Unix seconds
    static const StructureDef* def_of(const SpaceObject* object); // null when it is no structure, or gone
    static std::string fmt_time(double seconds); // "1:45", rounded up

    // Why a structure can't be anchored or taken down, as the end of a sentence.
    static Refusal anchor_refusal(SpaceGame& g, std::string_view kit);
    static Refusal unanchor_refusal(SpaceGame& g, const SpaceObject* object);
    static void anchor(SpaceGame& g, std::string_view kit); // places it in front of the ship
    // The kit goes into the hold. Goods and ships left inside are moved to the next station where the player docks in
    // this system.
    static void unanchor(SpaceGame& g, SpaceObject* object);
    static Refusal dock_refusal(const SpaceObject& object); // a whole sentence; only structures refuse

    static void spawn_all(SpaceGame& g); // the structures of the current system
    static Structure& spawn(SpaceGame& g, const StructureRecord& record);
    static void tick(SpaceGame& g, double delta); // lets batteries fire
    static std::unique_ptr<Node3D> model_for(std::string_view type); // structure_models.cpp
};

} // namespace kt
