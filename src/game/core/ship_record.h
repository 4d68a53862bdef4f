#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/item_counts.h"
#include "data/rows.h"
#include "game/core/station_key.h"

namespace kt {

// A ship with everything aboard. This much of one goes into the flight hangar of a supercarrier.
struct ShipRecord {
    int uid = 0; // 0: an empty place in a flight hangar
    std::string type;
    Fit fitting;
    std::string name; // given by the player; "" without one
    ItemCounts drones; // in its bay: those that are out come on top
    std::optional<double> armor, hull; // what was left when that was last written down, as shares of 1; none: all
    ItemCounts cargo_ore, cargo_items; // its hold
};

// A ship that the player owns: flown, parked at `loc`, or carried in the ship bay of the hauler with the uid `bay`.
struct OwnedShip : ShipRecord {
    StationKey loc;
    int bay = 0;
    std::vector<ShipRecord> flight;
};

} // namespace kt
