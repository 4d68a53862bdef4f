#pragma once

#include "engine/base/text.h"

namespace kt {

// "1 apple", "5,000 apples"
inline std::string counted(long long count, std::string_view thing) {
    return strf("%s %s%s", thousands(count), thing, count == 1 ? "" : "s");
}

// "an apple", "a pear". A sentence begins with "A".
inline std::string with_article(std::string_view thing, std::string_view a = "a") {
    const bool vowel = !thing.empty() && std::string_view("AEIOUaeiou").find(thing.front()) != thing.npos;
    return strf("%s%s %s", a, vowel ? "n" : "", thing);
}

} // namespace kt
