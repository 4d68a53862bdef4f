#pragma once

#include <string>
#include <vector>

#include "engine/ui/drag.h"

namespace kt {

// Stacks on their way from one container to another.
struct ItemDrag : Drag {
    struct Stack {
        std::string id;
        long long count;
    };
    std::string from; // "cargo", "drones" or "hangar"
    std::vector<Stack> stacks; // the one that was grabbed comes first
};

// A module on its way out of its slot.
struct FitSlotDrag : Drag {
    int slot = -1;
    std::string module;
};

} // namespace kt
