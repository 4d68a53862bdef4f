#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "data/item_counts.h"
#include "data/vocab.h"
#include "engine/scene/node_3d.h"

namespace kt {

class Ship;
struct CapsuleerBrain;

// DRONE also stands for the frigates of a carrier's flight, SITE for every beacon, WRECK for all that can be looted.
enum class ObjectKind : uint8_t { OBJECT, STAR, PLANET, STATION, GATE, BELT, ASTEROID, WRECK, SHIP, DRONE, SITE, NONE };
template <> struct Words<ObjectKind> {
    static constexpr std::string_view LIST[] = {"object",   "star",  "planet", "station", "gate", "belt",
                                                "asteroid", "wreck", "ship",   "drone",   "site"};
};

// Facts that other parts of the game hang on an object in space.
struct ObjectData {
    std::string dest; // the system to which a stargate leads
    std::optional<ItemCounts> loot; // what lies in a wreck or container
    std::string label; // what windows show instead of the type
    std::string desc; // text of the show-info window

    // The player's anchored structures.
    std::optional<int> structure; // uid of the structure; other objects have none
    std::string stype; // "outpost" or "citadel"
    double online_at = 0; // Unix seconds
    bool player = false; // the object belongs to the player
    double defense_t = 0; // seconds until the battery may fire again

    // Points of interest.
    std::string poi; // the sort of point
    std::string poi_key;
    std::optional<Color> poi_color;

    std::optional<int> mission_uid; // the mission to which a beacon leads
    std::optional<int> danger_site; // level of the site that a pirate guards

    // Ships of NPC pilots.
    std::optional<int> pilot_id;
    std::shared_ptr<CapsuleerBrain> brain;
};

// Everything that exists in a star system's space. Its place is the node's; one unit is 10 metres.
class SpaceObject : public Node3D {
public:
    explicit SpaceObject(std::string_view name = "Object", ObjectKind kind = ObjectKind::OBJECT, double radius = 10);

    std::string display_name;
    ObjectKind kind;
    double radius; // from the centre to the surface, by which all distances are measured
    bool lockable = false; // ships may aim at it
    bool removed = false; // the object is gone and will be freed at the end of this frame
    ObjectData data;

    // Between the two surfaces, never below 0. Every range in the game is measured like this.
    double surface_distance_to(const SpaceObject& other) const;
    double surface_distance_to(const Node3D& other) const; // a plain node is a point

    static constexpr ByEnum<ObjectKind, std::string_view> TYPE_LABELS{{"Object", "Sun", "Planet", "Station", "Stargate",
                                                                       "Asteroid Belt", "Asteroid", "Wreck", "Ship",
                                                                       "Drone", "Site"}};
    virtual std::string type_label() const;

    virtual Ship* as_ship() { return nullptr; }
    const Ship* as_ship() const { return const_cast<SpaceObject*>(this)->as_ship(); }

    // Marks it removed; the node is freed at the end of the frame.
    void vanish();

protected:
    // Joins the group "space", in which everyone looks for objects. Who overrides it and calls `Node3D::entered` instead
    // stays out of it.
    void entered() override;
};

// Whether an object may still be used: it exists, is in the scene and isn't removed. Ask it before each use of a
// reference that was kept.
inline bool ok(const SpaceObject* object) {
    return object && object->in_tree() && !object->removed && !object->is_leaving();
}

} // namespace kt
