#pragma once

#include <string>
#include <string_view>

namespace kt {

class Ship;
class SpaceGame;
class Wreck;

// What happens when a ship is destroyed: it leaves a wreck, and whoever shot it is paid. The player loses their ship with
// all that is aboard, and wakes up at home, insured, in a new one.

void on_ship_died(SpaceGame& game, Ship& ship, Ship* killer); // the player's, or a pirate
Ship* credit_for(const SpaceGame& game, Ship* killer); // who is paid: the owner of a drone, the player for their fleet
long long insurance(std::string_view hull); // credits for its loss
std::string also_lost(const SpaceGame& game, int ship); // " Also lost: 2 ships in its bays."; "" for none

void leave_wreck(SpaceGame& game, const Ship& ship);
void take_loot(SpaceGame& game, Wreck& wreck); // as much as fits into the hold

} // namespace kt
