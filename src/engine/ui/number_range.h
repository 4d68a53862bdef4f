#pragma once

#include <algorithm>
#include <cmath>

namespace kt {

// The numbers that a slider or a number box can be set to.
struct NumberRange {
    double least, most;
    double step; // 0 allows all in between

    // For what is no number, the least.
    double nearest(double value) const {
        if (!std::isfinite(value)) return least;
        if (step > 0) value = least + std::round((value - least) / step) * step;
        return std::clamp(value, least, std::max(least, most));
    }
};

} // namespace kt
