#pragma once

#include <string>

#include "engine/ui/drag.h"
#include "game/core/records.h"

namespace kt {

// Stacks on their way from one container to another. `can_drop` of the receiver decides which of them it takes.
struct ItemDrag : Drag {
    std::string from; // "cargo", "drones" or "hangar"
    Stacks stacks; // the one that was grabbed comes first

    // With the picture that follows the pointer.
    ItemDrag(std::string from, Stacks stacks);
};

// A module on its way out of its slot.
struct FitSlotDrag : Drag {
    int slot = -1;
    std::string module;
};

} // namespace kt
