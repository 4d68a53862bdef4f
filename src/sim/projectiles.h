#pragma once

#include "sim/ship.h"

// What bombs and canisters have in common.
namespace kt {

// The point of the ship's surface from which it fires at `aim`.
inline Vec3 muzzle(const Ship& ship, const Vec3& aim) {
    return ship.global_position() + normalized(aim - ship.global_position()) * ship.radius;
}

// A step along a course of unit length, nose first. Straight up or down it keeps its attitude.
inline void fly_on(Node3D& projectile, const Vec3& course, double step) {
    projectile.set_position(projectile.position() + course * step);
    if (std::abs(course.y) < 0.98) projectile.set_orientation(look_along(course));
}

} // namespace kt
