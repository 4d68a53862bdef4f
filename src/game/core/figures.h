#pragma once

#include <string>

#include "engine/base/math.h"
#include "engine/base/text.h"

// Figures as the player reads them.
namespace kt {

inline std::string whole(double value) { return thousands(to_int64(value)); } // "1,234", without the fraction
inline std::string credits(long long amount) { return strf("%s CR", thousands(amount)); }

} // namespace kt
