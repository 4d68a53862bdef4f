/*
 * Sums up the figures of a fitted ship: damage, mining, repairs, capacitor use and drones.
 * fit_stats begins with fresh totals, then add_modules sorts the modules by kind, and add_drones
 * adds the drones that best_drones chooses. Amounts are summed, while radius, range and the
 * propulsion factor keep the largest. Most rates are an amount for each cycle divided by the cycle
 * time, which is not taken below 0.01 seconds. Weapons, area weapons and drones share one
 * breakdown by damage type.
 */
#include "game/fitting/fit_stats.h"

#include "sim/host.h"
#include "sim/ship.h"

namespace kt {

// With 100 dps and a weight of 0.6 for a type, 60 are added to it.
static void add_damage(ByDamage& total, const DamageProfile& profile, double dps) {
    for (const DamageType type : GameData::DMG_TYPES) total[type] += profile[type] * dps;
}

// ---- modules by kind; `cycle` is in seconds

static void add_weapon(FitStats& stats, const Ship& ship, const ModuleDef& module, double cycle, AmmoRef charge) {
    const double volley = ship.module_stat(module, Stat::DAMAGE) * GameData::charge_mult(charge, &AmmoDef::damage_mult);
    const double top = ship.weapon_dps(module, charge).top;
    stats.volley += volley;
    stats.dps += volley / cycle;
    stats.dps_max += top;
    if (GameData::is_capital_weapon(module)) {
        stats.capital_dps += volley / cycle;
        stats.capital_dps_max += top;
    }
    // The breakdown takes the top figure, so it goes with dps_max and not with dps.
    add_damage(stats.damage, GameData::weapon_profile(module, charge), top);
}

static void add_area_weapon(FitStats& stats, const Ship& ship, const ModuleState& state, double cycle, AmmoRef charge) {
    const ModuleDef& module = *state.row;
    double volley = ship.module_stat(module, Stat::DAMAGE);
    const double radius = ship.loaded_stat(state, Stat::RADIUS);
    if (module.aoe == AoeType::BOMB) {
        if (charge) volley *= charge->damage_mult;
        // The largest radius and the largest range can come from different launchers.
        stats.bomb_radius = std::max(stats.bomb_radius, radius);
        stats.bomb_range = std::max(stats.bomb_range, ship.loaded_stat(state, Stat::RANGE));
    } else {
        stats.shock_radius = std::max(stats.shock_radius, radius);
    }
    stats.area_volley += volley;
    stats.area_dps += volley / cycle;
    if (GameData::is_capital_weapon(module)) stats.capital_dps += volley / cycle;
    // Area damage stays out of stats.dps but counts in the breakdown.
    add_damage(stats.damage, GameData::weapon_profile(module, charge), volley / cycle);
}

static void add_modules(FitStats& stats, const Ship& ship, SimHost* charges) {
    for (const ModuleState& state : ship.modules) {
        if (!state.row) continue;
        const ModuleDef& module = *state.row;
        const double cycle = std::max(0.01, ship.module_stat(module, Stat::CYCLE));
        // Without a host for charges each type reads as NONE, so `charges` is not touched and no
        // module is reported as empty.
        const WeaponType type = charges ? GameData::weapon_ammo_type(module) : WeaponType::NONE;
        const AmmoRef charge = type == WeaponType::NONE ? AmmoRef() : charges->ammo_for(type);
        const bool empty = type != WeaponType::NONE && !charge;
        const auto a_second = [&](Stat stat) { return ship.module_stat(module, stat) / cycle; };
        switch (state.kind) {
        case ModuleKind::WEAPON:
            add_weapon(stats, ship, module, cycle, charge);
            stats.no_ammo = stats.no_ammo || empty;
            break;
        case ModuleKind::AOE:
            add_area_weapon(stats, ship, state, cycle, charge);
            stats.no_bombs = stats.no_bombs || empty;
            break;
        case ModuleKind::SIEGE:
            stats.siege_damage = std::max(stats.siege_damage, module.damage_mult);
            stats.siege_tracking = module.tracking_mult;
            break;
        // Mining is told by the minute: a yield of 30 in a cycle of 10 seconds gives 180.
        case ModuleKind::MINER: stats.mining += a_second(Stat::YIELD) * 60; break;
        case ModuleKind::BOOSTER: stats.shield_boost += a_second(Stat::AMOUNT); break;
        case ModuleKind::REPAIRER: stats.armor_repair += a_second(Stat::AMOUNT); break;
        case ModuleKind::REMOTE: stats.remote_repair += GameData::remote_hps(ship.stats, module).top; break;
        case ModuleKind::PROP: stats.prop = std::max(stats.prop, module.speed_mult); break;
        default: break; // the figures say nothing of the others
        }
        // Kinds that the switch passes over still draw capacitor here. A cost of 20 in 5 seconds
        // adds 4.
        if (state.kind != ModuleKind::PASSIVE && state.kind != ModuleKind::LAUNCHER)
            stats.cap_use += a_second(Stat::CAP);
    }
}

// ---- drones

static double drone_score(const DroneDef& drone) {
    // The 1000 puts fighting drones ahead of others, as long as those yield less than that for
    // each unit of bandwidth. 20 damage in 4 seconds at bandwidth 5 gives 1, and so 1001.
    const double work = drone.role == DroneRole::COMBAT ? drone.damage / std::max(0.01, drone.cycle) : drone.yield;
    return (drone.role == DroneRole::COMBAT ? 1000 : 0) + work / drone.bandwidth;
}

std::vector<const DroneDef*> best_drones(const ItemCounts& bay, double bandwidth, int most) {
    std::vector<const DroneDef*> pool, chosen;
    // One entry for each unit, cut at `most`, as more of one kind could not be chosen anyway.
    for (const auto& [id, count] : bay)
        if (const DroneDef* drone = GameData::DRONES.find(id))
            pool.insert(pool.end(), static_cast<size_t>(std::min<long long>(count, most)), drone);
    std::ranges::stable_sort(pool, std::greater(), [](const DroneDef* drone) { return drone_score(*drone); });
    for (const DroneDef* drone : pool) {
        if (std::ssize(chosen) >= most) break;
        // The sort has put fighting drones first, so others are chosen only when no fighting one
        // fits.
        const bool fighting = !chosen.empty() && chosen.front()->role == DroneRole::COMBAT;
        // A drone that is too big is skipped without ending the search: bandwidth 60 takes two of
        // 25, passes over a third and still takes one of 10. The 0.001 allows for rounding.
        if ((fighting && drone->role != DroneRole::COMBAT) || drone->bandwidth > bandwidth + 0.001) continue;
        bandwidth -= drone->bandwidth;
        chosen.push_back(drone);
    }
    return chosen;
}

static void add_drones(FitStats& stats, const Ship& ship, const ItemCounts& bay) {
    const HullDef& hull = *ship.stats;
    for (const DroneDef* drone : best_drones(bay, GameData::drone_bandwidth(hull), GameData::max_drones(hull))) {
        const auto a_second = [&](Stat stat) {
            return GameData::drone_stat(hull, drone, stat, ship.bonus) / std::max(0.01, drone->cycle);
        };
        if (drone->role == DroneRole::MINING) stats.drone_mining += 60 * a_second(Stat::YIELD);
        if (drone->role != DroneRole::COMBAT) continue;
        stats.drone_dps += a_second(Stat::DAMAGE);
        add_damage(stats.damage, GameData::dmg_profile(*drone), a_second(Stat::DAMAGE));
    }
}

FitStats fit_stats(const Ship& ship, SimHost* charges, const ItemCounts& drones) {
    FitStats stats;
    add_modules(stats, ship, charges);
    add_drones(stats, ship, drones);
    return stats;
}

} // namespace kt
