#pragma once

#include "core/manager.h"

namespace kt {

class Control;

// Who deals how much damage to whom.
class DPSMeter : public Manager {
public:
    using Manager::Manager;

    bool enabled = false;
    Control* panel = nullptr;
    void toggle() {}
    void _place_default() {}
};

} // namespace kt
