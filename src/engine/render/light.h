#pragma once

#include "engine/render/bounds.h"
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
    // Meshes that hold their light are lit by this one only in here, as `LitRooms::add_changing` prepared them.
    Bounds held_in;
};

} // namespace kt
