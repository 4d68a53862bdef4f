#pragma once

#include "engine/base/text.h"

namespace kt {

// "1 apple", "5,000 apples"
inline std::string counted(long long count, std::string_view thing) {
    return strf("%s %s%s", thousands(count), thing, count == 1 ? "" : "s");
}

} // namespace kt
