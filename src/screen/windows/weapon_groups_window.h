#pragma once

#include "screen/core/window.h"

namespace kt {

// The weapon groups of the flown ship, wherever it is.
class WeaponGroupsWindow : public Window {
public:
    explicit WeaponGroupsWindow(Hud& hud);
};

} // namespace kt
