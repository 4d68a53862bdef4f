#pragma once

#include "core/manager.h"

namespace kt {

struct ShipInstance;

// The frigates in the flight hangar of a supercarrier.
class Flights : public Manager {
public:
    using Manager::Manager;

    void wing_menu(int /* slot */) {} // opens the menu of a frigate in space
    void release_all(ShipInstance& carrier); // each becomes an owned ship of its own, parked here
};

} // namespace kt
