#pragma once

#include "core/manager.h"

namespace kt {

class Control;

// Raids: arenas with scripted bosses, entered with hired wingmen and the fleet.
class Raids : public Manager {
public:
    using Manager::Manager;

    Control* win = nullptr;
    void open() {}
};

} // namespace kt
