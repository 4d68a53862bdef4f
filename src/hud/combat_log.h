#pragma once

#include "core/manager.h"

namespace kt {

class Control;

// Every shot and its effect, as text.
class CombatLog : public Manager {
public:
    using Manager::Manager;

    Control* win = nullptr;
    void open() {}
    void toggle() {}
};

} // namespace kt
