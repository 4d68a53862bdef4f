#pragma once

#include "engine/render/world_node.h"

namespace kt {

// A light; it shines along its nose. Energy and colour can change at any time.
class Light : public WorldNode<Light> {
public:
    enum class Kind { SUN, POINT, SPOT };

    explicit Light(Kind kind, const Color& color = {1, 1, 1}, double energy = 1, double range = 10)
        : kind(kind), color(color), energy(energy), range(range) {}

    const Kind kind;
    Color color;
    double energy;
    double range; // how far a point or spot light reaches
    double cone = 45; // the degrees from a spot's axis to its edge
    bool shadows = false; // only spots throw them, and only two at a time
    bool still = false; // it never changes, and meshes that hold their light have its share already
};

} // namespace kt
