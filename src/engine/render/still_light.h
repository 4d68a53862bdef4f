#pragma once

#include <glm/vec3.hpp>
#include <vector>

#include "engine/render/bounds.h"

namespace kt {

class Node3D;

// The light in rooms that never change, reckoned once and kept in the corners of their walls: lamps with soft shadows,
// and the gloom in corners and at the feet of things. Needs no window, and may work in the background.
class StillLight {
public:
    struct Lamp {
        Vec3 at;
        Color color;
        double energy = 1;
        double range = 10;
        Vec3 along{0}; // half the length of a tube; a point shines from a small ball
        Vec3 axis{0}; // of a spot; zero shines all around
        double cone = 45; // degrees from its axis to its edge
    };

    Color ambient{1, 1, 1};
    double ambient_energy = 0.3;
    double gloom = 3; // how near to a point a wall takes some of that away

    void add_wall(const Bounds& box) { _walls.push_back(box); }
    void add_lamp(const Lamp& lamp) { _lamps.push_back(lamp); }

    bool is_solid(const Vec3& point) const;
    // What falls on a surface there, as linear light.
    glm::vec3 at(const Vec3& point, const Vec3& normal) const;
    glm::vec3 from(const Lamp& lamp, const Vec3& point, const Vec3& normal) const; // of one lamp, even if it isn't here

    // Puts the light into the corners of a model that stands still there. It loses the shine of its surfaces and is drawn
    // in a fraction of the time. `place` is the transform of its parent.
    void hold(Node3D& model, const glm::dmat4& place) const;

private:
    double _openness(const Vec3& point, const Vec3& normal) const;

    std::vector<Bounds> _walls;
    std::vector<Lamp> _lamps;
};

} // namespace kt
