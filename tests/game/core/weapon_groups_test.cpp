/*
 * Checks how the modules of a ship are put into numbered groups and switched together. Groups are
 * made at once, by type or by hand, then read back by slot. They belong to one ship and to the
 * module that was in the slot when it was grouped.
 */
#include "game/core/weapon_groups.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "tests/game/game_test.h"

namespace kt {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(GameTest, WeaponsAreGroupedByHandOrByType) {
    SpaceGame& g = game();
    fly("mule", {"pulse_laser_1", "miner_1", "pulse_laser_1"});
    WeaponGroups::group_all(g);
    // The lasers sit in slots 0 and 2. The miner in slot 1 is left out here, and gets a group only
    // when grouped by type.
    EXPECT_THAT(WeaponGroups::slots_in(g, 1), ElementsAre(0, 2));
    EXPECT_THAT(WeaponGroups::ungrouped(g), ElementsAre(1));
    WeaponGroups::group_by_type(g);
    EXPECT_EQ(WeaponGroups::describe(g, 1), "2x Pulse Laser I");
    EXPECT_EQ(WeaponGroups::describe(g, 2), "Mining Beam I");
    // Group 0 means none, so this takes slot 1 out of group 2.
    WeaponGroups::set_group(g, 1, 0);
    EXPECT_THAT(WeaponGroups::slots_in(g, 2), IsEmpty());
    WeaponGroups::set_group(g, 3, 1);
    EXPECT_THAT(WeaponGroups::slots_in(g, 1), ElementsAre(0, 2)) << "an empty slot has no group";

    // Another module in the slot leaves the group, for good.
    g.flown().fitting[0] = "miner_1";
    EXPECT_THAT(WeaponGroups::slots_in(g, 1), ElementsAre(2));
    g.flown().fitting[0] = "pulse_laser_1";
    EXPECT_THAT(WeaponGroups::slots_in(g, 1), ElementsAre(2));

    // Noted before the restart, to board the same ship in the game that is loaded.
    const int ship = g.pilot.ship;
    restart();
    game().ships.board(1);
    EXPECT_FALSE(WeaponGroups::any_groups(game())) << "another ship";
    game().ships.board(ship);
    EXPECT_TRUE(WeaponGroups::any_groups(game()));
}

TEST_F(GameTest, WeaponsThatAreFittedTwiceAreGroupedOnce) {
    SpaceGame& g = game();
    fly("mule", {"pulse_laser_1", "miner_1"});
    EXPECT_FALSE(WeaponGroups::group_doubles(g));
    EXPECT_FALSE(WeaponGroups::any_groups(g));
    fly("mule", {"pulse_laser_1", "miner_1", "pulse_laser_1"});
    EXPECT_TRUE(WeaponGroups::group_doubles(g));
    EXPECT_THAT(WeaponGroups::slots_in(g, 1), ElementsAre(0, 2));
    // The player moves one laser to the miner's group. As groups exist now, a second call must not
    // sort them anew.
    WeaponGroups::set_group(g, 0, 2);
    EXPECT_FALSE(WeaponGroups::group_doubles(g));
    EXPECT_THAT(WeaponGroups::slots_in(g, 2), ElementsAre(0, 1)) << "what the player has chosen stays";
}

TEST_F(GameTest, AGroupIsSwitchedOnUnlessAllOfItRuns) {
    SpaceGame& g = game();
    fly("mule", {"shock_s_1", "shock_s_1"});
    WeaponGroups::group_all(g);
    undock();
    WeaponGroups::fire(g, 2);
    EXPECT_EQ(last_message(), "Weapon group 2 is empty: set groups up in the Fitting window");
    // Adds up two flags, so the result runs from 0 to 2.
    const auto running = [&] { return ship().modules[0].active + ship().modules[1].active; };
    g.ship_orders.toggle_module(0);
    EXPECT_EQ(running(), 1);
    // One of two runs, so the other joins it. Toggling each by itself would have left one running
    // again.
    WeaponGroups::fire(g, 1);
    EXPECT_EQ(running(), 2);
    WeaponGroups::fire(g, 1);
    EXPECT_EQ(running(), 0);
}

} // namespace kt
