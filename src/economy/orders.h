#pragma once

#include "core/manager.h"

namespace kt {

// The order books of the stations, with the player's own orders.
class Orders : public Manager {
public:
    using Manager::Manager;
};

} // namespace kt
