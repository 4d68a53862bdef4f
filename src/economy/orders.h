#pragma once

#include <string_view>

#include "core/manager.h"

namespace kt {

class Control;

// The order books of the stations, with the player's own orders.
class Orders : public Manager {
public:
    using Manager::Manager;

    Control* win = nullptr;
    void open() {}
    void show_item(std::string_view /* id */) {} // opens the window on that item
    static bool tradeable(std::string_view /* id */) { return false; }
};

} // namespace kt
