#pragma once

#include <string>
#include <string_view>

#include "engine/base/math.h"

namespace kt {

// Text for a `RichText`. What it marks may hold markup itself.
std::string bold(std::string_view text);
std::string colored(std::string_view text, std::string_view color); // "ffd966"
std::string colored(std::string_view text, const Color& color);

// The colours of whole pages of text.
struct PageColor {
    static constexpr std::string_view HEAD = "73ccf2", DIM = "9aaebd", GOLD = "ffd966", GOOD = "7fe08a", BAD = "ff6a5c",
                                      LINK = "6fc8ff", LINK_HOVER = "d6f2ff";
};

} // namespace kt
