#pragma once

#include "game/fleet/drone.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/fleet/flight_frigate.h"
#include "game/fleet/flights.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "tests/game/game_test.h"

namespace kt {

// For what obeys the player's ship, and what it is sent at.
class FleetTest : public GameTest {
protected:
    using GameTest::GameTest;

    Drones& drones() { return *game().drones; }
    Flights& flights() { return *game().flights; }
    Fleet& fleet() { return *game().fleet; }

    // ---- the player's other pilots; without a hull they fly a free ship
    Pilot& join(std::string_view name, std::string_view hull = "", const Fit& fit = {}) {
        const ShipRecord ship{.type = std::string(hull), .fitting = fit};
        return *fleet().add_pilot({.name = std::string(name)}, hull.empty() ? nullptr : &ship);
    }
    FleetShip& flying(const Pilot& pilot) {
        FleetShip* ship = fleet().ship_of(pilot.id);
        if (!ship) throw std::runtime_error(pilot.who.name + " isn't in space here");
        return *ship;
    }
    OwnedShip& ship_of(const Pilot& pilot) { return fleet().ship(pilot); }
    void switch_to(int id) {
        fleet().switch_to(id);
        step();
    }

    // ---- where they fight
    void go_to_lawless_space() { // far from everything there
        visit("Morrow Deep");
        ship().set_position({0, 300000, 0});
        step();
    }
    // It neither moves nor shoots.
    Ship& pirate(double away, std::string_view hull = "syn_marauder") {
        Ship& made = game().pirates.add(hull);
        made.set_fit({});
        made.set_updating(false);
        made.set_position(ship().position() + Vec3(away, 0, 0));
        return made;
    }
};

} // namespace kt
