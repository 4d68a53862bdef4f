#pragma once

#include <string>

#include "engine/ui/drag.h"
#include "game/core/records.h"

namespace kt {

enum class Store : uint8_t;

// Stacks on their way from one store to another. `can_drop` of the receiver decides which of them it takes.
struct ItemDrag : Drag {
    Store from;
    Stacks stacks; // the one that was grabbed comes first

    // With the picture that follows the pointer.
    ItemDrag(Store from, Stacks stacks);
};

// A module on its way out of its slot.
struct FitSlotDrag : Drag {
    int slot = -1;
    std::string module;
};

} // namespace kt
