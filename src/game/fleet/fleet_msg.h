#pragma once

#include "game/core/message_colors.h"

namespace kt {

// The colours in which drones, flights and fleet pilots report.
struct FleetColor {
    static constexpr Color NOTICE{0.6, 0.95, 0.75}, ATTACK{1.0, 0.6, 0.45}, MINING{0.6, 1.0, 0.7},
        HANGAR{0.6, 0.85, 1.0}, LOSS{1.0, 0.45, 0.4};
};

} // namespace kt
