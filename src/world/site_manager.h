#pragma once

#include "core/manager.h"

namespace kt {

// The combat sites of each system, with their waves and loot.
class SiteManager : public Manager {
public:
    using Manager::Manager;
};

} // namespace kt
