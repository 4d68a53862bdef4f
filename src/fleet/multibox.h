#pragma once

#include <optional>

#include "core/manager.h"

namespace kt {

class Control;
class Ship;
class SpaceObject;

// The player's other pilots, who fly along in ships of their own.
class Multibox : public Manager {
public:
    using Manager::Manager;

    void start() {} // at the start of the game, once the flown ship stands in its system
    std::string flown_by(int /* ship uid */) const { return ""; } // the pilot's name
    // Where that pilot is; without a station in space. Nothing when none of them flies the ship.
    struct Whereabouts {
        std::string system, station;
    };
    std::optional<Whereabouts> flown_at(int /* ship uid */) const { return std::nullopt; }
    bool any_live() const { return false; } // in space now
    bool is_alt(const Ship&) const { return false; }
    Ship* nearest_live(const Vec3&, double, const Ship*) const { return nullptr; }
    void jump_followers(const std::string& /* to */, const std::string& /* from */) {}
    // Before a station goes: who is docked there launches, and whose home it is has theirs in Halcyon again.
    void leave_station(const std::string& /* system */, const std::string& /* station */) {}
    void switch_index(int) {}
    Control* win = nullptr;
    void open() {}
    void toggle() {}
    void context_items(SpaceObject& /* object */) {} // adds entries to the open menu
};

} // namespace kt
