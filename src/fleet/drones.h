#pragma once

#include "core/manager.h"
#include "engine/base/ordered_map.h"

namespace kt {

class Control;
class Ship;
class SpaceObject;

// The drones of the player's ship, and those of others.
class Drones : public Manager {
public:
    using Manager::Manager;

    void scoop_all(std::string_view /* reason */) {} // aboard at once
    void lose_all() {} // gone for good
    void recall() {}
    void launch_all() {}
    long long launch(std::string_view /* drone */, long long /* count */ = 1) { return 0; } // how many are out now
    void smart_order() {} // engage or mine what is aimed at or selected
    Control* win = nullptr;
    void toggle() {}
    // These add entries to the open menu, and `drone_menu` opens one of its own.
    void context_items(SpaceObject& /* object */) {}
    void ship_menu_items() {}
    void bay_menu(std::string_view /* drone */) {}
    void drone_menu(const std::vector<Ship*>& /* drones */) {}
    ItemCounts with_launched() const; // the flown ship's drone bay, launched drones included
    long long room_for(std::string_view drone) const; // more of this drone that fit into the bay
    void npc_launch(Ship& /* owner */, Ship& /* target */) {}
    void npc_recall(Ship& /* owner */) {}
};

} // namespace kt
