#pragma once

#include "core/manager.h"

namespace kt {

// The station's inside, which the pilot can walk through.
class StationInterior : public Manager {
public:
    using Manager::Manager;
};

} // namespace kt
