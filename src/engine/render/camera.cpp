/*
 * Converts between points of the world and places on a canvas, from the transform and the field of
 * view of a camera. The camera looks against its z axis, with x to the right and y up, while
 * canvas places count down from the top left corner. `half_extent` gives the size of the picture
 * at distance 1, on which the conversions here rest.
 */
#include "engine/render/camera.h"

#include <glm/geometric.hpp>

#include "engine/ui/view.h"

namespace kt {

namespace {

// A camera's own scale doesn't change its picture.
Vec3 axis(const Node3D& node, int which) { return normalized(Vec3(node.global_transform()[which])); }

} // namespace

void Camera::make_current() {
    if (_world) _world->look_through(*this);
}

Vec2 Camera::half_extent(double width_by_height) const {
    // At 90 degrees this is 1: a canvas twice as wide as high gives (2, 1), or (1, 0.5) when `fov`
    // counts across.
    const double half = std::tan(radians(fov) / 2);
    return fov_is_across ? Vec2(half, half / width_by_height) : Vec2(half * width_by_height, half);
}

Vec2 Camera::_canvas(const std::optional<Vec2>& given) const {
    if (given) return *given;
    const View* above = view();
    // A camera without a view gets a square of size 1, so results are then shares of the picture.
    return above ? above->canvas_size() : Vec2(1);
}

Vec2 Camera::to_canvas(const Vec3& point, std::optional<Vec2> given) const {
    const Vec2 canvas = _canvas(given), half = half_extent(canvas.x / canvas.y);
    const Vec3 away = point - global_position();
    const double depth = -glm::dot(away, axis(*this, 2));
    // Keeps a point beside the camera from dividing by zero. A greater negative depth stays, which
    // mirrors points behind.
    const double by = std::abs(depth) < 1e-9 ? 1e-9 : depth;
    return {(glm::dot(away, axis(*this, 0)) / by / half.x + 1) / 2 * canvas.x,
            (1 - glm::dot(away, axis(*this, 1)) / by / half.y) / 2 * canvas.y};
}

bool Camera::is_behind(const Vec3& point) const {
    return -glm::dot(point - global_position(), axis(*this, 2)) < near_plane;
}

Vec3 Camera::ray_direction(const Vec2& at, std::optional<Vec2> given) const {
    const Vec2 canvas = _canvas(given), half = half_extent(canvas.x / canvas.y);
    // Undoes `to_canvas`: the middle of the canvas gives 0 for both sides and leaves the line of
    // sight.
    return normalized(axis(*this, 0) * (at.x / canvas.x * 2 - 1) * half.x +
                      axis(*this, 1) * (1 - at.y / canvas.y * 2) * half.y - axis(*this, 2));
}

Vec3 Camera::right_axis() const { return axis(*this, 0); }

double Camera::pixels_per_unit(double distance, std::optional<Vec2> given) const {
    const Vec2 canvas = _canvas(given);
    // At 90 degrees, 600 pixels high and distance 10, this is 300 / 1 / 10 = 30.
    return canvas.y / 2 / half_extent(canvas.x / canvas.y).y / std::max(distance, 1e-9);
}

} // namespace kt
