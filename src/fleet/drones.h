#pragma once

#include "core/manager.h"
#include "engine/base/ordered_map.h"

namespace kt {

class Ship;

// The drones of the player's ship, and those of others.
class Drones : public Manager {
public:
    using Manager::Manager;

    void scoop_all(std::string_view /* reason */) {} // aboard at once
    void lose_all() {} // gone for good
    void recall() {}
    void launch_all() {}
    void smart_order() {} // engage or mine what is aimed at or selected
    void toggle() {} // the window
    ItemCounts with_launched() const; // the flown ship's drone bay, launched drones included
    long long room_for(std::string_view drone) const; // more of this drone that fit into the bay
    void npc_launch(Ship& /* owner */, Ship& /* target */) {}
    void npc_recall(Ship& /* owner */) {}
};

} // namespace kt
