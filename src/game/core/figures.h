#pragma once

#include <string>

#include "engine/base/math.h"
#include "engine/base/text.h"

// Figures as windows write them.
namespace kt {

inline std::string whole(double value) { return thousands(to_int64(value)); } // "1,234", without the fraction
inline std::string credits(long long amount) { return strf("%s CR", thousands(amount)); }

// "999", "1k": as a button has room for it.
inline std::string short_count(long long count) {
    return count < 1000 ? std::to_string(count) : strf("%dk", count / 1000);
}

} // namespace kt
