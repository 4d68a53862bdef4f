#pragma once

#include <memory>

#include "data/rows.h"
#include "engine/scene/node_3d.h"
#include "sim/ship_state.h"

namespace kt {

// The looks of bosses, of their helpers and of the pieces of an arena. Rings that turn are marked `ModelMeta::RING`.
class RaidModels {
public:
    using Model = std::unique_ptr<Node3D>;

    static Model hull(HullRef hull, double r, const Color& color);
    static Model station(double r, const Color& color);
    static Model orb(double r, const Color& color, double energy = 3);
    static Model pylon(double r, const Color& color);
    static Model bastion(double r, uint32_t seed, const Color& base);
    static Model drone(double r, const Color& color);
    static Model conduit(); // 60 units to each side, open along z
    static Model fitted(Model model, double r); // centred, and as large as a hull of that radius
};

} // namespace kt
