#pragma once

#include <span>
#include <string_view>

#include "engine/scene/actions.h"

namespace kt {

// Playing with a gamepad, beside mouse and keyboard.
class Gamepad {
public:
    static inline bool active = false; // a pad is what the player used last

    struct PadAction {
        std::string_view name;
        ActionEvent event; // what triggers it until the player says otherwise, on any pad
        double dead_zone = 0.5;
    };
    // The buttons first; a pressed one belongs to the first action that it matches.
    static std::span<const PadAction> actions();
    static void make_actions(); // those that don't exist yet
};

} // namespace kt
