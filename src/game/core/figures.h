#pragma once

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/base/math.h"
#include "engine/base/text.h"

// Figures as the player reads them.
namespace kt {

inline std::string whole(double value) { return thousands(to_int64(value)); } // "1,234", without the fraction
inline std::string credits(long long amount) { return strf("%s CR", thousands(amount)); }

// "1:45", from an hour up "2h 05m"; rounded up to whole seconds.
inline std::string duration(double seconds) {
    const long long whole = std::max(0ll, to_int64(std::ceil(seconds)));
    if (whole >= 3600) return strf("%dh %02dm", whole / 3600, whole / 60 % 60);
    return strf("%d:%02d", whole / 60, whole % 60);
}

} // namespace kt
