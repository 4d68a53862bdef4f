#pragma once

#include <span>
#include <string_view>

#include "engine/scene/actions.h"

namespace kt {

// Playing with a gamepad, beside mouse and keyboard.
class Gamepad {
public:
    static inline bool active = false; // a pad is what the player used last

    // What a pad can do, under names of its own: the player may put any of it on another button.
    struct PadAction {
        std::string_view name;
        ActionEvent event; // what triggers it at first, on any pad
        double dead_zone = 0.5;
    };
    static const std::span<const PadAction> BUTTONS; // a pressed button belongs to the first that it matches
    static const std::span<const PadAction> AXES;
    static void make_actions(); // those that don't exist yet
};

} // namespace kt
