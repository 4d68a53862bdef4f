#pragma once

#include "core/manager.h"
#include <map>

namespace kt {

class Control;

// Missions that agents offer, and how the regions think of the player.
class Missions : public Manager {
public:
    using Manager::Manager;

    std::map<std::string, double, std::less<>> standing; // by region

    Control* win = nullptr;
    void open() {}
};

} // namespace kt
