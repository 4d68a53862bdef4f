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
    double range; // of a point or spot light: nothing beyond it is lit
    double cone = 45; // of a spot: degrees from its axis to its edge
    bool shadows = false; // spots only, two at a time
};

} // namespace kt
