/*
 * Mining checks its conditions when a cycle starts and moves the ore when it ends, so stopping
 * midway yields nothing. _finish_mining() switches the module off when it can't go on, and the
 * module loop reads that as the end of the work.
 */
#include "engine/base/text.h"
#include "sim/asteroid.h"
#include "sim/host.h"
#include "sim/ship.h"

namespace kt {

bool Ship::_start_mining(const ModuleState& module) {
    if (!ok(module.target)) return false;
    if (surface_distance_to(*module.target) > module_stat(module.row, Stat::RANGE)) {
        notify("%s: asteroid out of range", module.row->name);
        return false;
    }
    if (const SimHost* host = players_host(); host && host->cargo_free() < 1) {
        notify("Cargo hold is full");
        return false;
    }
    return true;
}

void Ship::_finish_mining(ModuleState& module) {
    auto* rock = ok(module.target) ? module.target->as<Asteroid>() : nullptr;
    // Checked again because ship and rock may have drifted apart during the cycle.
    if (!rock || surface_distance_to(*rock) > module_stat(module.row, Stat::RANGE)) return switch_off(module);

    const long long units = rock->units_in(module_stat(module.row, Stat::YIELD), faction == ShipFaction::CAPSULEER);
    long long accepted = units;
    SimHost* host = SimHost::current();
    if (is_player && host) {
        accepted = host->add_ore(rock->ore, units);
        if (accepted > 0) host->msg(strf("+%s %s", thousands(accepted), rock->ore), {0.6, 1.0, 0.7});
    }
    if (faction == ShipFaction::CAPSULEER && host) host->on_mined(*this, rock->ore, accepted);
    // Takes from the rock just what was accepted: of 500 units with room for 120, 120 leave it,
    // and the module stops with the notice below.
    rock->mined(accepted);
    if (rock->removed)
        notify("The asteroid has been depleted");
    else if (accepted < units)
        notify("Cargo hold is full - return to a station to sell your ore");
    else
        return;
    switch_off(module);
}

} // namespace kt
