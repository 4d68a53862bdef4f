#pragma once

#include "core/manager.h"

namespace kt {

class Ship;

// The NPC pilots who live, travel, mine, trade and hunt in the galaxy.
class Capsuleers : public Manager {
public:
    using Manager::Manager;

    bool initialized = false;
    void generate() { initialized = true; }
    void refresh_local() {}
    // Null when none is less than `range` away.
    Ship* nearest_live(const Vec3&, double, const Ship*) const { return nullptr; }
    void on_mined(Ship&, std::string_view, long long) {}
    bool is_hostile(const Ship&) const { return false; }
    void on_pirate_killed(Ship&, Ship&) {} // the killer's pilot earns the bounty
};

} // namespace kt
