#pragma once

#include <string_view>

#include "game/pilot.h"

namespace kt {

// A choice as the player reads it.
struct OrderText {
    std::string_view label, tip;
};
extern const ByEnum<FleetMode, OrderText> MODES;
extern const ByEnum<FleetFocus, OrderText> FOCUS;

} // namespace kt
