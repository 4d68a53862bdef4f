#pragma once

#include "core/manager.h"

namespace kt {

// Range circles and headings around the player's ship.
class TacticalOverlay : public Manager {
public:
    using Manager::Manager;

    bool enabled = false;
    void toggle() {}
};

} // namespace kt
