#pragma once

#include <vector>

#include "data/data.h"
#include "data/item_counts.h"

namespace kt {

class Ship;
class SimHost;

// What a ship can do with its fit while everything runs. Damage and repairs are a second.
struct FitStats {
    double dps = 0, dps_max = 0, volley = 0; // of weapons: the first shots, and fully ramped or stacked
    double area_dps = 0, area_volley = 0, shock_radius = 0, bomb_radius = 0, bomb_range = 0;
    double capital_dps = 0, capital_dps_max = 0; // the share that siege mode boosts
    double siege_damage = 1, siege_tracking = 1;
    bool no_ammo = false, no_bombs = false; // some weapon has none in the hold
    ByDamage damage; // a second, by type
    double mining = 0; // m3 a minute
    double shield_boost = 0, armor_repair = 0, remote_repair = 0;
    double cap_use = 0;
    double prop = 1; // factor on the speed

    double drone_dps = 0, drone_mining = 0;
};
// The ship has to be at rest: what already runs would count twice. Without `charges` its weapons need none.
FitStats fit_stats(const Ship& ship, SimHost* charges = nullptr, const ItemCounts& drones = {});

// The drones of a bay that are worth launching together: combat first, the most damage for their bandwidth.
std::vector<const DroneDef*> best_drones(const ItemCounts& bay, double bandwidth, int most);

} // namespace kt
