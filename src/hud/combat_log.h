#pragma once

#include "core/manager.h"

namespace kt {

// Every shot and its effect, as text.
class CombatLog : public Manager {
public:
    using Manager::Manager;
};

} // namespace kt
