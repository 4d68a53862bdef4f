#pragma once

#include <glm/mat4x4.hpp>

#include "engine/base/math.h"

namespace kt {

class Camera;
class Light;

// A view of a world reduced to numbers. Everything is relative to the eye; the axes are the world's.
struct Eye {
    Eye(const Camera& camera, int width, int height);
    // Looks through a spot light, as wide as its cone.
    Eye(const Light& spot, int size);
    // What a level floor mirrors at each place of the picture, on a picture of another size. Left and right are swapped
    // for whoever looks through it: corners of front faces run clockwise.
    Eye mirrored(double floor, int width, int height) const;

    // Whether a ball reaches into the frustum, and so may be in the picture.
    bool sees(const Vec3& center, double radius) const;
    // The radius that a ball has in the picture, in pixels.
    double pixels(const Vec3& center, double radius) const;
    // Depth runs from 1 at the near plane towards 0: single floats are finest there, where things are far apart.
    glm::mat4 to_clip() const;

    Vec3 position, right, up, back;
    Vec2 half; // half the width and half the height of the picture at distance 1
    double near_plane, far_plane;
    int width, height;

private:
    void _turn(const glm::dmat4& transform);
};

} // namespace kt
