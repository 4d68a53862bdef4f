#pragma once

#include "core/manager.h"

namespace kt {

// Commands for developers and testers.
class DevConsole : public Manager {
public:
    using Manager::Manager;
};

} // namespace kt
