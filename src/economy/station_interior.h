#pragma once

#include "core/manager.h"

namespace kt {

// The station's inside, which the pilot can walk through.
class StationInterior : public Manager {
public:
    using Manager::Manager;

    void walk_button() {} // gets up, or back to the station's window
};

} // namespace kt
