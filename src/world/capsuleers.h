#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

#include "core/manager.h"

namespace kt {

class Random;
class Ship;
class SpaceObject;

// The NPC pilots who live, travel, mine, trade and hunt in the galaxy.
class Capsuleers : public Manager {
public:
    using Manager::Manager;

    static const std::array<std::string_view, 48> FIRST; // names that go with any of the next
    static const std::array<std::string_view, 40> LAST;

    bool initialized = false;
    void generate() { initialized = true; }
    void refresh_local() {}
    // Null when none is less than `range` away.
    Ship* nearest_live(const Vec3&, double, const Ship*) const { return nullptr; }
    void on_mined(Ship&, std::string_view, long long) {}
    bool is_hostile(const Ship&) const { return false; }
    void context_items(SpaceObject& /* object */) {} // adds entries to the open menu
    // Pilots in each system, for the star map.
    std::map<std::string, int, std::less<>> counts_by_system() const { return {}; }
    // Who signs an order on a market: "[KIT] Some Pilot". "" without pilots.
    std::string trader_name(Random& /* random */) const { return ""; }
    void on_pirate_killed(Ship&, Ship&) {} // the killer's pilot earns the bounty
};

} // namespace kt
