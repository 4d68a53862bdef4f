#pragma once

#include "core/manager.h"

namespace kt {

// Points of interest: wrecks, ruins and ore pockets to find.
class Poi : public Manager {
public:
    using Manager::Manager;
};

} // namespace kt
