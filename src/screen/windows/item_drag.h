#pragma once

#include <string>
#include <vector>

#include "engine/ui/drag.h"

namespace kt {

// Stacks on their way from one container to another. `can_drop` of the receiver decides which of them it takes.
struct ItemDrag : Drag {
    struct Stack {
        std::string id;
        long long count;
        bool operator==(const Stack&) const = default;
    };
    std::string from; // "cargo", "drones" or "hangar"
    std::vector<Stack> stacks; // the one that was grabbed comes first

    // With the picture that follows the pointer.
    ItemDrag(std::string from, std::vector<Stack> stacks);
};

// A module on its way out of its slot.
struct FitSlotDrag : Drag {
    int slot = -1;
    std::string module;
};

} // namespace kt
