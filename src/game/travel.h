#pragma once

#include <string>
#include <vector>

#include "engine/scene/task.h"
#include "sim/refusal.h"
#include "sim/space_object.h"

namespace kt {

class SpaceGame;
class Stargate;

// Docking, undocking, and the way to other systems.
class Travel {
public:
    explicit Travel(SpaceGame& game) : _game(game) {}

    static constexpr double DOCKED_VIEW = 650; // from the camera to the station

    // ---- stations
    Ref<SpaceObject> docked_at; // null in space
    void dock(SpaceObject& station, bool announce = true);
    void stay_docked(SpaceObject& station); // for who stood there already: what is in the hold stays in it
    Refusal undock_refusal() const;
    void undock();
    void into_space(); // the ship is outside now, wherever the caller then puts it
    void calm_ship(); // it stops and lets go of its targets

    // ---- other systems
    void jump(Stargate& gate);
    static Task change_system(SpaceGame& game, std::string system, bool by_gate); // else by the jump drive

    // ---- the way to the destination
    std::vector<std::string> route; // from the current system to the destination, both included
    bool autopilot = false;
    void set_destination(const std::string& system);
    bool renew_route(); // from where the player is now; true when that is the destination, which is then cleared
    Stargate* next_gate() const; // null without a route
    void toggle_autopilot();
    void update(); // sends the ship to the next gate

private:
    void _tie_up(SpaceObject& station);
    void _show_dock(SpaceObject& station);
    void _fetch_stranded(); // brings what lies at places of this system that are gone to the dock
    void _arrive(const std::string& system, bool by_gate);

    SpaceGame& _game;
};

} // namespace kt
