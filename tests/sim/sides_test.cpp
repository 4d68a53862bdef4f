/*
 * Checks at_war for each pair in a table of six ships, and again for their drones, which take the
 * side of their owner. The answer needn't be the same both ways: the fleet attacks the hunter, but
 * the hunter attacks only the player and the pirate.
 */
#include "sim/sides.h"

#include "sim_test.h"

using namespace kt;

using SidesTest = SimTest;

TEST_F(SidesTest, EveryPairKnowsWhetherItFights) {
    Ship& player = game.player_in("wren");
    Ship& fleet = game.ship("wren", ShipFaction::PLAYER);
    Ship& pirate = game.ship("cutter", ShipFaction::PIRATE);
    Ship& asleep = game.ship("leviathan", ShipFaction::RAID_DORMANT);
    Ship& pilot = game.ship("wren", ShipFaction::CAPSULEER);
    Ship& hunter = game.ship("wren", ShipFaction::CAPSULEER);
    game.hostiles = {&hunter}; // who quarrels with the player
    const struct {
        const char* name;
        Ship& ship;
        std::string_view attacks; // a mark for each ship of this table
    } rows[] = {
        {"player", player, "..X..X"}, {"fleet", fleet, "..X..X"}, {"pirate", pirate, "XX.XXX"},
        {"asleep", asleep, "......"}, {"pilot", pilot, "..X..."}, {"hunter", hunter, "X.X..."},
    };
    for (const auto& [name, ship, attacks] : rows)
        for (const auto& other : rows) {
            // The place of the other ship in the table picks its mark, so the marks must follow
            // the order of the rows.
            const bool fights = attacks[static_cast<size_t>(&other - rows)] == 'X';
            EXPECT_EQ(at_war(ship.faction, other.ship, &ship), fights) << name << " and " << other.name;
            EXPECT_EQ(at_war(ship.faction, game.drone_of(other.ship), &game.drone_of(ship)), fights)
                << "drones of " << name;
        }
    EXPECT_FALSE(at_war(ShipFaction::CAPSULEER, player)) << "nobody knows whose quarrel it is";
}
