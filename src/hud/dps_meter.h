#pragma once

#include "core/manager.h"

namespace kt {

// Who deals how much damage to whom.
class DPSMeter : public Manager {
public:
    using Manager::Manager;

    void toggle() {}
};

} // namespace kt
