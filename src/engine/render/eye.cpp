/*
 * Turns a camera or a spot light into a position, three axes of length 1 and the picture's half
 * extents, and answers from these what is in view, how large it looks and where it lands in clip
 * space. Both constructors end in `_turn`; `mirrored` changes a finished copy. Centres are taken
 * relative to the eye, so `position` has no part in the tests.
 */
#include "engine/render/eye.h"

#include <glm/geometric.hpp>

#include "engine/render/camera.h"
#include "engine/render/light.h"

namespace kt {

Eye::Eye(const Camera& camera, int width, int height)
    : half(camera.half_extent(static_cast<double>(width) / height)), near_plane(camera.near_plane),
      far_plane(camera.far_plane), width(width), height(height) {
    _turn(camera.global_transform());
}

Eye::Eye(const Light& spot, int size)
    : half(std::tan(radians(std::min(spot.cone, 85.0)))), near_plane(spot.range / 500), far_plane(spot.range),
      width(size), height(size) {
    _turn(spot.global_transform());
}

Eye Eye::mirrored(double floor, int w, int h) const {
    Eye below = *this;
    // With the floor at 1, an eye at height 3 goes to -1.
    below.position.y = 2 * floor - position.y;
    for (Vec3* axis : {&below.right, &below.up, &below.back}) axis->y = -axis->y;
    below.width = w, below.height = h;
    return below;
}

void Eye::_turn(const glm::dmat4& transform) {
    right = normalized(Vec3(transform[0]));
    up = normalized(Vec3(transform[1]));
    back = normalized(Vec3(transform[2]));
    position = Vec3(transform[3]);
}

bool Eye::sees(const Vec3& center, double radius) const {
    const double depth = -glm::dot(center, back);
    if (depth + radius < near_plane || depth - radius > far_plane) return false;
    // The distance to the picture's edges, each seen from the side.
    const double x = std::abs(glm::dot(center, right)), y = std::abs(glm::dot(center, up));
    // The root stretches the radius to how far a ball reaches across a slanted edge: with half.x
    // 1, depth 10 and radius 1, x may be up to 11.41.
    return x - depth * half.x <= radius * std::sqrt(1 + half.x * half.x) &&
           y - depth * half.y <= radius * std::sqrt(1 + half.y * half.y);
}

double Eye::pixels(const Vec3& center, double radius) const {
    return radius / std::max(length(center), near_plane) * height / 2 / half.y;
}

glm::mat4 Eye::to_clip() const {
    const glm::dmat4 view(glm::dvec4(right.x, up.x, back.x, 0), glm::dvec4(right.y, up.y, back.y, 0),
                          glm::dvec4(right.z, up.z, back.z, 0), glm::dvec4(0, 0, 0, 1));
    // This leaves the near distance in z and the depth in w, so ten times the near distance gives
    // 0.1. The far plane has no part in it.
    const glm::dmat4 project(glm::dvec4(1 / half.x, 0, 0, 0), glm::dvec4(0, 1 / half.y, 0, 0), glm::dvec4(0, 0, 0, -1),
                             glm::dvec4(0, 0, near_plane, 0));
    return glm::mat4(project * view);
}

} // namespace kt
