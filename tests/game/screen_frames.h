#pragma once

#include "engine/base/random.h"

namespace kt {

// Frames as real screens have them: sixty a second, each up to a millisecond longer or shorter. A seed always brings the
// same ones.
class ScreenFrames {
public:
    explicit ScreenFrames(uint64_t seed = 0) : _scatter(seed) {}

    double next() { return 1.0 / 60 + _scatter.range(-0.001, 0.001); } // seconds

private:
    Random _scatter;
};

} // namespace kt
