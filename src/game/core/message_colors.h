#pragma once

#include "engine/base/math.h"

namespace kt {

// The colours in which messages are written.
struct MsgColor {
    static constexpr Color NEUTRAL{0.85, 0.92, 0.97}, INFO{0.5, 0.85, 1.0}, WARNING{1.0, 0.75, 0.4},
        ERROR{1.0, 0.45, 0.35}, TRADE{1.0, 0.85, 0.4}, GAIN{0.55, 1.0, 0.6}, DESTINATION{1.0, 0.9, 0.4};
};

} // namespace kt
