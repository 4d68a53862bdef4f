#pragma once

#include <array>
#include <string_view>

namespace kt {

// What pilots are called, the player's and all others. Any first name goes with any last one.
struct PilotNames {
    static const std::array<std::string_view, 48> FIRST;
    static const std::array<std::string_view, 40> LAST;
};

} // namespace kt
