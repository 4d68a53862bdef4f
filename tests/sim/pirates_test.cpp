/*
 * Checks how a pirate picks its target, shares out its locks and idles when nobody is near. Some
 * tests ask for a single decision through choice, which places the ships and lets no time pass.
 * Others run the game and watch locks, shots and movement. Who can be chosen depends on the lists
 * and flags of the game (fleet_pilots, npc_pilots, docked) and on the pirate's aggressor, so the
 * tests set these first.
 */
#include "sim_test.h"

using namespace kt;
using testing::IsEmpty;

struct PirateTest : SimTest {
    Ship& pirate = game.ship("cutter", ShipFaction::PIRATE, {"pirate_blaster"});
    Ship& player = game.player_in("wren", {}, {5000, 0, 0});
    // Set for each test, so that a taste for drones changes a choice only where a test asks for
    // it.
    void SetUp() override { pirate.drone_hater = false; }

    // Places a ship at a distance and lets the pirate think once.
    Ship* choice(Ship& ship, double away) {
        // Distances count from hull to hull, so both radii are added: with radii of 4 and 6, 2400
        // away means 2410 between the centres.
        ship.set_position({away + ship.radius + pirate.radius, 0, 0});
        pirate.set_position(Vec3(0));
        pirate.velocity = Vec3(0);
        pirate.nav = Nav::STOP;
        pirate.nav_target = nullptr;
        // With the timer run out the pirate decides in this very update, and a step of 0 keeps
        // everybody in place.
        pirate.ai_timer = 0;
        pirate.update(0);
        return pirate.nav_target ? pirate.nav_target->as_ship() : nullptr;
    }
};

TEST_F(PirateTest, ReachDoublesAgainstWhoAttacked) {
    Ship& drone = game.drone_of(player);
    // The reach is about 2500 and grows to about 5000 against an attacker, so each limit is tried
    // 100 below and 100 above.
    EXPECT_EQ(choice(player, 2600), nullptr);
    EXPECT_EQ(choice(player, 2400), &player);
    pirate.take_damage({1, &player});
    EXPECT_EQ(choice(player, 4900), &player);
    EXPECT_EQ(choice(player, 5100), nullptr);
    pirate.take_damage({1, &drone});
    drone.set_position({0, 100, 0});
    EXPECT_EQ(choice(player, 4900), &player); // through its drone
    // The player is beyond even the doubled reach, so the drone that fired is what remains.
    EXPECT_EQ(choice(player, 5100), &drone);
    pirate.drone_hater = true;
    EXPECT_EQ(choice(player, 100), &drone);
}

TEST_F(PirateTest, ThePlayerComesFirstThenTheFleetThenAttackersThenOthers) {
    Ship& friendly = game.ship("wren", ShipFaction::PLAYER, {}, {0, 900, 0});
    Ship& stranger = game.ship("wren", ShipFaction::CAPSULEER, {}, {0, 300, 0});
    // At 4000 this one is in reach only as the aggressor. It still comes before the stranger at
    // 300, so rank counts more than distance.
    Ship& attacker = game.ship("wren", ShipFaction::CAPSULEER, {}, {0, 4000, 0});
    game.fleet_pilots = {&friendly};
    game.npc_pilots = {&stranger};
    pirate.aggressor = attacker;
    EXPECT_EQ(choice(player, 1000), &player);
    // A docked player is no target, which lets the next in rank show. Further down a warping
    // player is left out in the same way.
    game.docked = true;
    EXPECT_EQ(choice(player, 1000), &friendly);
    friendly.vanish();
    EXPECT_EQ(choice(player, 1000), &attacker);
    attacker.vanish();
    EXPECT_EQ(choice(player, 1000), &stranger);
    game.docked = false;
    player.nav = Nav::WARPING;
    EXPECT_EQ(choice(player, 1000), &stranger);
}

TEST_F(PirateTest, TurnsItsOneLockToTheNewTarget) {
    Ship& stranger = game.ship("wren", ShipFaction::CAPSULEER, {}, {0, 150, 0});
    game.npc_pilots = {&stranger};
    ASSERT_TRUE(game.run_until(5, [&] { return pirate.modules[0].target == &stranger; }));
    player.set_position({0, 0, 1500});
    // Put back beside the pirate, so the lock is given up for the better target and not because
    // the stranger is out of range.
    stranger.set_position({0, 150, 0});
    ASSERT_TRUE(game.run_until(5, [&] { return pirate.active_target == &player; }));
    EXPECT_FALSE(pirate.is_locked(&stranger));
    EXPECT_FALSE(pirate.modules[0].target == &stranger);
}

TEST_F(PirateTest, TurnsToThePlayerAlsoWithBothLocksOnOthers) {
    Ship& stranger = game.ship("leviathan", ShipFaction::CAPSULEER, {}, {0, 150, 0});
    Ship& friendly = game.ship("leviathan", ShipFaction::PLAYER, {}, {0, -9000, 0});
    game.npc_pilots = {&stranger};
    game.fleet_pilots = {&friendly};
    ASSERT_TRUE(game.run_until(5, [&] { return pirate.is_locked(&stranger); }));
    // Brought near only now, so that one lock is held and the other still under way when the
    // player appears. One of them has to be given up for the player.
    friendly.set_position({0, -150, 0});
    ASSERT_TRUE(game.run_until(1, [&] { return pirate.is_locking(&friendly); }));
    player.set_position({0, 0, 300});
    EXPECT_TRUE(game.run_until(10, [&] { return pirate.active_target == &player; }));
}

TEST_F(PirateTest, ShootsOnWhileItsAttackersTakeTurns) {
    const auto shots_in_a_minute = [&](int attackers) {
        CombatNotes notes;
        std::vector<Ref<Ship>> ships;
        for (int i = 0; i < attackers; ++i)
            ships.emplace_back(game.ship("wren", ShipFaction::CAPSULEER, {}, {0, 100, 60.0 * i}));
        for (int half = 0; half < 120; ++half) {
            // The aggressor changes every half second when there are several. A pirate that
            // started a new lock each time would hardly get to shoot.
            pirate.aggressor = ships[half % attackers];
            // Keeps the targets alive for the whole minute, so the counts can be compared.
            for (const Ref<Ship>& ship : ships) ship->shield = ship->max_shield;
            game.run(0.5);
        }
        for (const Ref<Ship>& ship : ships) ship->vanish();
        game.run(1);
        return notes.hits + notes.misses;
    };
    const int at_one = shots_in_a_minute(1);
    EXPECT_GT(at_one, 10);
    EXPECT_NEAR(shots_in_a_minute(2), at_one, 2);
    EXPECT_NEAR(shots_in_a_minute(3), at_one, 2);
}

TEST_F(PirateTest, KeepsItsLockWhileTheNewTargetIsTooFarToLock) {
    Ship& stranger = game.ship("wren", ShipFaction::CAPSULEER, {}, {0, 150, 0});
    game.npc_pilots = {&stranger};
    game.run(3);
    ASSERT_TRUE(pirate.is_locked(&stranger));
    pirate.aggressor = player;
    // As the aggressor the player is chosen at 4000 but can't be locked from there. The old lock
    // must stay until a new one is possible.
    EXPECT_EQ(choice(player, 4000), &player);
    EXPECT_TRUE(pirate.is_locked(&stranger));
}

TEST_F(PirateTest, IdlesAroundItsBelt) {
    auto& belt = game.world.add<SpaceObject>("Belt", ObjectKind::BELT, 1);
    pirate.set_fit({"pirate_blaster", "npc_shock", "shield_booster_1"});
    pirate.ai_anchor = belt;
    player.set_position({300, 0, 0});
    // Puts an entry on the list of drones that are out, so that going idle has something to
    // recall. The game counts the recalls.
    pirate.drones_out.emplace_back(player);
    game.run(4);
    EXPECT_TRUE(pirate.modules[1].active);
    player.set_position({90000, 0, 0});
    // With nobody left to fight, the pirate has to drop its locks, stop the shock module and
    // return to its belt.
    player.vanish();
    game.run(60);
    EXPECT_FALSE(pirate.modules[1].active);
    EXPECT_TRUE(pirate.modules[2].active);
    EXPECT_THAT(pirate.locked, IsEmpty());
    EXPECT_EQ(game.recalls, 1);
    EXPECT_NEAR(length(pirate.velocity), 0.35 * pirate.max_speed(), 0.2);
    game.run(60);
    // It circles about 500 from the surface of the belt, anywhere from 440 to 560.
    EXPECT_NEAR(pirate.surface_distance_to(belt), 500, 60);
}
