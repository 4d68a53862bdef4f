#pragma once

#include "core/manager.h"

namespace kt {

// Raids: arenas with scripted bosses, entered with hired wingmen and the fleet.
class Raids : public Manager {
public:
    using Manager::Manager;
};

} // namespace kt
