/*
 * Measures gaps between surfaces and takes an object through its life in the scene: `entered`
 * makes it findable in a group, `vanish` retires it.
 */
#include "sim/space_object.h"

namespace kt {

SpaceObject::SpaceObject(std::string_view name, ObjectKind kind, double radius)
    : display_name(name), kind(kind), radius(radius) {}

double SpaceObject::surface_distance_to(const SpaceObject& other) const {
    // Centres 100 apart with radii 10 and 75 leave 15; overlapping objects give 0.
    return std::max(0.0, distance(global_position(), other.global_position()) - radius - other.radius);
}

double SpaceObject::surface_distance_to(const Node3D& other) const {
    if (const auto* object = other.as<SpaceObject>()) return surface_distance_to(*object);
    return std::max(0.0, distance(global_position(), other.global_position()) - radius);
}

std::string SpaceObject::type_label() const { return std::string(TYPE_LABELS[kind]); }

void SpaceObject::vanish() {
    // Set at once, so that `ok` refuses the object before its node is freed.
    removed = true;
    free_later();
}

void SpaceObject::entered() {
    Node3D::entered();
    join_group("space");
}

} // namespace kt
