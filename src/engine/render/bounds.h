#pragma once

#include <glm/common.hpp>
#include <glm/mat4x4.hpp>
#include <limits>

#include "engine/base/math.h"

namespace kt {

class Node;

// The box around something; without size until something was added.
struct Bounds {
    Vec3 min{std::numeric_limits<double>::max()};
    Vec3 max{std::numeric_limits<double>::lowest()};

    bool empty() const { return min.x > max.x; }
    Vec3 center() const { return empty() ? Vec3(0) : (min + max) * 0.5; }
    Vec3 size() const { return empty() ? Vec3(0) : max - min; }
    double radius() const { return length(size()) / 2; } // the radius of the ball around the box
    Bounds grown(double by) const { return {min - by, max + by}; }
    double distance_to(const Vec3& point) const { return distance(point, glm::clamp(point, min, max)); } // 0 inside
    // The share of a way, from 0 to 1, that lies before the box; 1 when the way misses it.
    double free_share(const Vec3& from, const Vec3& way) const;
    void add(const Vec3& point);
    void add(const Bounds& other);
    Bounds transformed(const glm::dmat4& transform) const; // the box around the turned box
};

// The box around every mesh of a subtree, hidden ones included, in the frame of `root`. Works in and out of the tree.
Bounds model_bounds(const Node& root);

} // namespace kt
