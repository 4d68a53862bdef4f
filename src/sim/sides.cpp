/*
 * Tells whether one side attacks a ship unasked, from the ship's faction and, between the player
 * and NPC pilots, from what the running simulation says about the pilot's commander.
 */
#include "sim/sides.h"

#include "sim/host.h"
#include "sim/ship.h"

namespace kt {

const Ship& commander_of(const Ship& ship) {
    const Ship* commander = ship.controller();
    return ok(commander) ? *commander : ship;
}

static bool quarrels_with_player(const Ship& pilot) {
    const SimHost* host = SimHost::current();
    return host && host->is_hostile(commander_of(pilot));
}

bool at_war(ShipFaction side, const Ship& ship, const Ship* who) {
    const bool pirate = ship.faction == ShipFaction::PIRATE;
    switch (side) {
    case ShipFaction::PLAYER: return pirate || (ship.faction == ShipFaction::CAPSULEER && quarrels_with_player(ship));
    case ShipFaction::PIRATE: return !pirate;
    // The player's drones count as the player here, through `commander_of`. Without `who` no
    // quarrel can be looked up, so just pirates remain.
    case ShipFaction::CAPSULEER: return pirate || (commander_of(ship).is_player && who && quarrels_with_player(*who));
    case ShipFaction::RAID_DORMANT:
    case ShipFaction::NONE: break;
    }
    return false;
}

} // namespace kt
