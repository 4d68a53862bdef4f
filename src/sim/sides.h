#pragma once

#include <cstdint>

// Who is whose enemy. A ship fights for the side in its `faction`, a drone or a flight for that of its owner:
//
//   PLAYER        the player's ship, the other pilots of the fleet, hired wingmen
//   PIRATE        pirates and the bosses of raids: at war with everybody else
//   CAPSULEER     NPC pilots: at war with pirates. Each has a quarrel of its own with the player, or none
//   RAID_DORMANT  a boss before its fight: attacks nobody
//
// Who chooses targets begins with `at_war` and adds what is its own:
//   - The fleet's pilots let everybody go who is far away.
//   - Raids leave the quarrels with NPC pilots outside: there the enemies are pirates.
//   - Blasts of the player's side spare no NPC pilot in lawless space.
//   - Drones and flights attack whoever they are sent at, unless it is a friend: their owner has chosen.
//   - The screen also marks who aims at the player and hasn't fired yet.
namespace kt {

class Ship;
enum class ShipFaction : uint8_t;

// Whether ships of that side attack this one unasked. `who` is the attacker, as far as it is known: of NPC pilots only
// those with a quarrel attack the player.
bool at_war(ShipFaction side, const Ship& ship, const Ship* who = nullptr);

// Whoever orders a ship about: the owner of a drone, or the ship itself, also once its owner is gone.
const Ship& commander_of(const Ship& ship);

} // namespace kt
