#pragma once

#include <string>
#include <string_view>

#include "data/vocab.h"
#include "engine/scene/node_3d.h"

namespace kt {

class Ship;

// DRONE also stands for the frigates of a carrier's flight, SITE for every beacon, WRECK for all that can be looted.
enum class ObjectKind : uint8_t { OBJECT, STAR, PLANET, STATION, GATE, BELT, ASTEROID, WRECK, SHIP, DRONE, SITE, NONE };
template <> struct Words<ObjectKind> {
    static constexpr std::string_view LIST[] = {"object",   "star",  "planet", "station", "gate", "belt",
                                                "asteroid", "wreck", "ship",   "drone",   "site"};
};

// Everything that exists in a star system's space. Its place is the node's; one unit is 10 metres. What only some objects
// know stands in a class of their own: `object.as<Stargate>()`.
class SpaceObject : public Node3D {
public:
    explicit SpaceObject(std::string_view name = "Object", ObjectKind kind = ObjectKind::OBJECT, double radius = 10);

    std::string display_name;
    ObjectKind kind;
    double radius; // from the centre to the surface, by which all distances are measured
    bool lockable = false; // ships may aim at it
    bool solid = true; // ships that are sent to it don't fly through it
    bool removed = false; // the object is gone and will be freed at the end of this frame

    // Planets and stars, beside which a ship is nothing. The moons of a raid are flown around like rocks.
    bool is_world() const {
        static constexpr double LARGEST_MOON = 1000;
        return (kind == ObjectKind::PLANET || kind == ObjectKind::STAR) && radius > LARGEST_MOON;
    }

    // Between the two surfaces, never below 0. Every range in the game is measured like this.
    double surface_distance_to(const SpaceObject& other) const;
    double surface_distance_to(const Node3D& other) const; // a plain node is a point

    static constexpr ByEnum<ObjectKind, std::string_view> TYPE_LABELS{{"Object", "Sun", "Planet", "Station", "Stargate",
                                                                       "Asteroid Belt", "Asteroid", "Wreck", "Ship",
                                                                       "Drone", "Site"}};
    virtual std::string type_label() const;
    // What SHOW INFO tells of an object about which the game has no figures; "" when there is nothing to say.
    virtual std::string description() const { return ""; }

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
