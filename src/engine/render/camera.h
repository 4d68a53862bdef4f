#pragma once

#include <optional>

#include "engine/render/world_node.h"

namespace kt {

// The eye of a 3D world. Everything here works without a window.
class Camera : public WorldNode<Camera> {
public:
    double fov = 65; // degrees from bottom to top
    bool fov_is_across = false; // then `fov` counts from left to right
    double near_plane = 0.5;
    double far_plane = 4000000;

    // The first camera to enter a world is its eye until another takes over.
    void make_current();

    // Points lie on the canvas of its view, or on one of the size `canvas` where that is given.
    Vec2 to_canvas(const Vec3& point, std::optional<Vec2> canvas = {}) const; // mirrored for points behind the camera
    bool is_behind(const Vec3& point) const;
    // The way from the camera through a point of the canvas; unit length.
    Vec3 ray_direction(const Vec2& at, std::optional<Vec2> canvas = {}) const;
    Vec3 right_axis() const;
    // Pixels of the canvas that one unit covers at this distance.
    double pixels_per_unit(double distance, std::optional<Vec2> canvas = {}) const;

    // Half the height and half the width of the picture at distance 1.
    Vec2 half_extent(double width_by_height) const;

private:
    Vec2 _canvas(const std::optional<Vec2>& given) const;
};

} // namespace kt
