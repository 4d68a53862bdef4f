#pragma once

#include "core/manager.h"

namespace kt {

// Range circles and headings around the player's ship.
class TacticalOverlay : public Manager {
public:
    using Manager::Manager;

    void toggle() {}
};

} // namespace kt
