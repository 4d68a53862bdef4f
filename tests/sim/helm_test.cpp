/*
 * Checks the orders that Helm gives to a ship: when defences start and rest, how an attack gets
 * its locks and aims its guns, and how guns share a scarce capacitor. Helm keeps no object here;
 * its static functions get the ship and are called again and again, as a pilot would think, while
 * frames in between let locks and cycles progress. The tests then read the modules, locks and
 * messages.
 */
#include "sim/helm.h"

#include "sim_test.h"

namespace kt {

struct HelmTest : SimTest {
    // The order of this fit gives the slots that the tests use: gun 0, miner 1, booster 2,
    // repairer 3 and hardener 4.
    Ship& ship = game.ship("bastion", ShipFaction::CAPSULEER,
                           {"pulse_laser_1", "miner_1", "shield_booster_1", "armor_rep_1", "shield_hardener_multi_1"});
    bool runs(int slot) const { return ship.modules[slot].active; }
};

TEST_F(HelmTest, DefencesRunWhileTheyAreNeeded) {
    enum { BOOSTER = 2, REPAIRER, HARDENER };
    ASSERT_EQ(ship.modules[HARDENER].kind, ModuleKind::HARDENER);
    const struct {
        double shield, armor, cap;
        bool fights;
        const char* running;
    } cases[] = {
        {1, 1, 1, false, ""},    {0.79, 1, 1, false, "b"},   {0.81, 0.94, 1, false, "r"},
        {1, 0.96, 1, true, "h"}, {0.5, 0.5, 0.15, true, ""}, {0.5, 0.5, 0.16, true, "brh"},
    };
    for (const auto& c : cases) {
        // A running module may go on where an idle one would not start, so each case begins with
        // all of them off.
        for (ModuleState& module : ship.modules) ship.switch_off(module);
        ship.shield = c.shield * ship.max_shield;
        ship.armor = c.armor * ship.max_armor;
        ship.cap = c.cap * ship.max_cap;
        Helm::defend(ship, {}, c.fights);
        const std::string running =
            strf("%s%s%s", runs(BOOSTER) ? "b" : "", runs(REPAIRER) ? "r" : "", runs(HARDENER) ? "h" : "");
        EXPECT_EQ(running, c.running);
    }
    // What runs goes on without capacitor, and rests when it is done, but for ships that never let go.
    ship.shield = ship.max_shield;
    Helm::defend(ship, {.rests = false}, true);
    EXPECT_TRUE(runs(BOOSTER));
    Helm::defend(ship, {}, true);
    EXPECT_FALSE(runs(BOOSTER));
    EXPECT_TRUE(runs(HARDENER));
}

// Who lets go whenever the wound is closed, and takes hold again at the next one, repairs no more for it.
TEST_F(HelmTest, ARepairersCycleLastsHoweverOftenItRests) {
    Ship& mender = game.ship("bastion", ShipFaction::CAPSULEER, {"remote_armor_s_1"}, {0, 0, 50});
    const struct {
        const char* module;
        std::function<void()> thinks;
    } cases[] = {
        {"armor_rep_1", [&] { Helm::defend(ship, {.repair_below = 0.9}, false); }},
        {"remote_armor_s_1", [&] { mender.ai_remote_reps({&ship}); }},
    };
    for (const auto& c : cases) {
        const double wounded = 0.899 * ship.max_armor;
        int repairs = 0;
        // Repairs are due at 0, 1, 2, 3 and 4 cycles, which makes five; 4.9 ends before the sixth.
        // If resting reset the cycle, nearly each step of 0.1 seconds would repair.
        for (double time = 0; time < 4.9 * ship.module_stat(c.module, Stat::CYCLE); time += 0.1) {
            // Opens the wound again, just under the limit of 0.9, so the first thought of each
            // step wants a repair and the second, after a repair, finds it closed.
            ship.armor = wounded;
            c.thinks();
            game.frame(0.1);
            repairs += ship.armor > wounded;
            c.thinks();
        }
        EXPECT_EQ(repairs, 5) << c.module;
        // Otherwise the ship's own repairer would add to what is counted for the mender.
        for (ModuleState& module : ship.modules) ship.switch_off(module);
    }
}

TEST_F(HelmTest, AnAttackTurnsGunsAndSparesWhatItIsToldToKeep) {
    Ship& first = game.ship("wren", ShipFaction::PIRATE, {}, {0, 0, 60});
    Ship& second = game.ship("wren", ShipFaction::PIRATE, {}, {0, 60, 0});
    Asteroid& rock = game.rock({60, 0, 0});
    game.lock(ship, rock);
    // The rock is the active target after lock(), so the miner takes it as its own.
    ship.switch_on(ship.modules[1]);
    const auto is_rock = [](const SpaceObject& object) { return object.kind == ObjectKind::ASTEROID; };
    const auto attack = [&](Ship& target) { return Helm::attack(ship, target, {ModuleKind::WEAPON}, is_rock); };

    EXPECT_FALSE(attack(first)) << "it has to lock it first";
    // The attack is the condition itself: it is repeated each frame until the lock is there and
    // the gun fires.
    ASSERT_TRUE(game.run_until(3, [&] { return attack(first); }));
    EXPECT_EQ(ship.modules[0].target, &first);
    ASSERT_TRUE(game.run_until(3, [&] { return attack(second); }));
    EXPECT_EQ(ship.modules[0].target, &second);
    EXPECT_EQ(ship.modules[1].target, &rock) << "miners are no guns";
    EXPECT_FALSE(ship.is_locked(&first));

    // Without a predicate nothing is spared, and the lock on the rock has to go.
    Helm::attack(ship, second, {ModuleKind::WEAPON});
    EXPECT_FALSE(ship.is_locked(&rock));
}

TEST_F(HelmTest, WhatIsKeptMakesRoomForWhoIsAttacked) {
    Ship& small = game.ship("bellows", ShipFaction::CAPSULEER, {"pulse_laser_1"});
    ASSERT_EQ(small.stats->max_locks, 2);
    // Two rocks fill both locks, and the predicate below asks to keep them. The attack still has
    // to free one.
    for (const double away : {60.0, 90.0}) game.lock(small, game.rock({away, 0, 0}));
    Ship& enemy = game.ship("wren", ShipFaction::PIRATE, {}, {0, 0, 60});
    const auto all = [](const SpaceObject&) { return true; };
    EXPECT_TRUE(game.run_until(5, [&] { return Helm::attack(small, enemy, Helm::ARMS, all); }));
}

TEST_F(HelmTest, GunsShootWithWhatTheCapacitorHasAndNeverRunDry) {
    Ship& gunner = game.player_in("bastion", {"pulse_laser_1", "pulse_laser_1", "pulse_laser_1"});
    Ship& target = game.ship("monolith", ShipFaction::PIRATE, {}, {0, 0, 100});
    game.lock(gunner, target);
    game.messages.clear();
    const double cost = gunner.module_stat("pulse_laser_1", Stat::CAP);
    double charge = 0;
    int shots = 0;
    for (int frame = 0; frame < 120 * 60; ++frame) {
        // The test keeps its own account in charge and overwrites the capacitor with it, so the
        // ship's recharging doesn't count. Over 7200 frames this pays for 60 shots.
        gunner.cap = charge += cost / 120; // others leave it no more than a shot every two seconds
        if (frame % 18 == 0) Helm::attack(gunner, target, {ModuleKind::WEAPON});
        game.frame();
        // Less than before the frame means that a shot was paid for, which is then taken off the
        // account.
        if (gunner.cap >= charge) continue;
        charge -= cost;
        ++shots;
    }
    // The text after the check is evaluated only when it fails, so messages[0] is not read from an
    // empty list.
    EXPECT_TRUE(game.messages.empty()) << game.messages.size() << " x " << game.messages[0];
    EXPECT_GT(shots, 50);
}

TEST_F(HelmTest, AGunThatHasPaidLeavesTheCapacitorToTheNext) {
    Ship& gunner = game.ship("bastion", ShipFaction::CAPSULEER, {"pulse_laser_1", "pulse_laser_1"});
    Ship& target = game.ship("monolith", ShipFaction::PIRATE, {}, {0, 0, 100});
    game.lock(gunner, target);
    Helm::attack(gunner, target, {ModuleKind::WEAPON});
    gunner.switch_off(gunner.modules[1]);
    gunner.modules[0].timer = 60; // until it pays again
    // Enough for one shot. The first gun won't pay for another minute, so its cost must not be
    // held back from the second.
    gunner.cap = gunner.module_stat("pulse_laser_1", Stat::CAP);
    Helm::attack(gunner, target, {ModuleKind::WEAPON});
    EXPECT_TRUE(gunner.modules[0].active);
    EXPECT_TRUE(gunner.modules[1].active);
}

} // namespace kt
