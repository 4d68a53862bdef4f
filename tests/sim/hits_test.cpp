/*
 * Tests what modules do to their targets once they are switched on: chance to hit, damage ramp,
 * range and ammunition, mining and remote repair. Tests place ships at measured distances, lock
 * with the helper that takes no time, toggle a module and run frames or single updates. Results
 * come from CombatNotes, the fake host's messages and hold, and the state of the ships. The
 * capacitor is refilled where many cycles follow, so that lack of it doesn't end them early.
 */
#include "sim_test.h"

using namespace kt;

struct HitTest : SimTest {
    CombatNotes notes;
    Ship& shooter(const Fit& fit) { return game.ship("wren", ShipFaction::PLAYER, fit); }
    Ship& target(const Vec3& place) {
        Ship& made = game.ship("leviathan", ShipFaction::RAID_DORMANT, {}, place);
        // Takes thousands of shots without dying, while hits are still reported.
        made.invulnerable = true;
        return made;
    }
    // The share of `count` shots that hit.
    double hit_rate(Ship& ship, int count) {
        notes.hits = notes.misses = 0;
        // Each pass makes one shot due and updates the shooter alone by a billionth of a second,
        // so neither ship moves noticeably whatever its velocity.
        while (notes.hits + notes.misses < count) {
            ship.cap = ship.max_cap;
            ship.modules[0].timer = 0;
            ship.update(1e-9);
            // A gun that has switched itself off would never fire again, and the loop would not
            // end.
            if (!ship.modules[0].active) return 0;
        }
        return static_cast<double>(notes.hits) / count;
    }
};

TEST_F(HitTest, ChanceFallsWithRangeAndSpeedAcrossTheSight) {
    Ship& ship = shooter({"pulse_laser_1"});
    const double optimal = ship.module_stat("pulse_laser_1", Stat::OPTIMAL),
                 falloff = ship.module_stat("pulse_laser_1", Stat::FALLOFF);
    const double tracking = ship.module_stat("pulse_laser_1", Stat::TRACKING);
    Ship& other = target({});
    // Ranges count from hull to hull, so both radii are added to get the distance between the
    // centres.
    const double touching = ship.radius + other.radius;
    const struct {
        double away, angular, paint, rate;
    } cases[] = {
        {optimal, 0, 0, 1},
        {optimal + falloff, 0, 0, 0.5},
        {optimal + 2 * falloff - 0.01, 0, 0, 0.0625},
        {optimal, tracking, 0, 0.5},
        {optimal, tracking * 1.3, 0.3, 0.5}, // a painter helps tracking alone
        {optimal + falloff, 0, 0.3, 0.5},
    };
    for (const auto& c : cases) {
        const double apart = c.away + touching;
        other.set_position({apart, 0, 0});
        other.ewar.clear();
        if (c.paint > 0) other.apply_ewar(EwarEffect::PAINT, {ship.id(), 9}, c.paint, 60, &ship);
        ship.velocity = {0, 7, 0};
        // Both ships share the 7 across the sight, so it cancels out. What remains, divided by the
        // distance, is exactly the angular speed of the case.
        other.velocity = {500, 7 + c.angular * apart, 0}; // along the sight it doesn't matter
        game.lock(ship, other);
        ASSERT_FALSE(ship.toggle_module(0));
        // With 4000 shots the standard deviation is at most 0.008, so 0.03 is a wide margin.
        EXPECT_NEAR(hit_rate(ship, 4000), c.rate, 0.03) << c.away << " " << c.angular;
        ship.switch_off(ship.modules[0]);
    }
}

TEST_F(HitTest, ARampGrowsOnOneTargetAndIsLostOnAnother) {
    Ship& ship = shooter({"conduit_s_1"});
    Ship& a = target({150, 0, 0});
    Ship& b = target({0, 0, 150});
    const auto shots = [&](int count) {
        // A little over two seconds let one further shot fall.
        for (int i = 0; i < count; ++i) ship.cap = ship.max_cap, game.run(2.02);
        return ship.module_ramp(0);
    };
    game.lock(ship, a);
    ship.toggle_module(0);
    game.frame();
    EXPECT_DOUBLE_EQ(ship.module_ramp(0), 0.1);
    // The first shot is fired without a bonus and adds its 0.1 afterwards.
    EXPECT_EQ(notes.last_hit.ramp, 0);
    EXPECT_NEAR(shots(4), 0.5, 1e-9);
    // Twenty shots by now would make 2.0, but the ramp stops at 1.5.
    EXPECT_NEAR(shots(15), 1.5, 1e-9);
    EXPECT_NEAR(notes.last_hit.ramp, 1.5, 1e-9);

    ship.toggle_module(0); // for two seconds it stays warm
    game.run(2);
    game.lock(ship, b);
    // lock() has made b the active target. Toggling aims at the active one, so it is set back to
    // show that the ramp survives a pause on the same target.
    ship.active_target = a;
    ship.toggle_module(0);
    game.frame();
    EXPECT_NEAR(ship.module_ramp(0), 1.5, 1e-9);
    ship.modules[0].target = b;
    // The old ramp is dropped and the first shot at b adds 0.1.
    EXPECT_NEAR(shots(1), 0.1, 1e-9);
    ship.toggle_module(0);
    // A pause of two seconds kept the ramp above; 3.1 seconds are too long.
    game.run(3.1);
    EXPECT_EQ(ship.module_ramp(0), 0);

    ship.toggle_module(0);
    game.run(5);
    EXPECT_GT(ship.module_ramp(0), 0);
    a.set_position({1000, 0, 0}); // still locked, but out of range
    game.run(3);
    EXPECT_EQ(ship.module_ramp(0), 0);
}

TEST_F(HitTest, AShotOutOfRangeIsNeitherFiredNorPaid) {
    game.charges[WeaponType::RAIL] = {"slug_iron", 2};
    Ship& ship = game.player_in("wren", {"rail_1"});
    Ship& other = target({500, 0, 0});
    game.lock(ship, other);
    ship.toggle_module(0);
    game.frame();
    // One charge pays for the first shot; the other has to survive the attempt from too far away.
    EXPECT_EQ(game.charges[WeaponType::RAIL].second, 1);
    other.set_position({2000, 0, 0});
    game.run(5);
    EXPECT_FALSE(ship.modules[0].active);
    EXPECT_EQ(game.charges[WeaponType::RAIL].second, 1);
    EXPECT_EQ(game.last_message(), "Rail Driver I: target out of range");
    EXPECT_EQ(notes.lines.back(), "no fire > Aurochs");

    other.set_position({500, 0, 0});
    ship.toggle_module(0);
    // Time for the last charge and for the next cycle, which finds none.
    game.run(5);
    EXPECT_EQ(game.last_message(), "Rail Driver I: out of ammo - move rail slugs into your cargo hold");
}

TEST_F(SimTest, MiningFillsTheHoldAndThenStops) {
    // The message is compared by its beginning, and "+" stands for a cycle that brought ore and
    // lets the beam run on. The other two end it.
    const struct {
        double space;
        long long amount, left;
        const char* message;
    } cases[] = {
        {1000, 1000, 1000, "+"},
        {1000, 20, 0, "The asteroid has been depleted"},
        {2, 1000, 1000, "Cargo hold is full - return to a station to sell your ore"},
    };
    for (const auto& c : cases) {
        game.messages.clear();
        game.hold_space = c.space;
        Ship& ship = game.player_in("wren", {"miner_1"});
        const Ref<Asteroid> rock = game.rock({100, 0, 0}, c.amount);
        game.lock(ship, *rock);
        ASSERT_FALSE(ship.toggle_module(0));
        game.run(5.9);
        EXPECT_EQ(game.hold_space, c.space); // the ore comes at the end of the cycle
        game.run(0.2);
        const double volume = GameData::ORES["Ferrite"].volume;
        // A cycle gives 25 m3 at most, in whole units, and less when the rock or the hold has less
        // to offer.
        const auto taken =
            std::min({static_cast<long long>(25 / volume), c.amount, static_cast<long long>(c.space / volume)});
        EXPECT_NEAR(c.space - game.hold_space, static_cast<double>(taken) * volume, 1e-6);
        // A depleted rock may be gone from the world, so the reference is tested before it is
        // read.
        EXPECT_EQ(rock ? rock->amount : 0, c.amount - taken);
        EXPECT_EQ(game.last_message().substr(0, strlen(c.message)), c.message);
        EXPECT_EQ(ship.modules[0].active, c.message[0] == '+');
        ship.vanish();
    }
    game.hold_space = 0.5;
    Ship& ship = game.player_in("wren", {"miner_1"});
    game.lock(ship, game.rock({100, 0, 0}));
    ship.toggle_module(0);
    game.frame();
    EXPECT_EQ(game.last_message(), "Cargo hold is full");
    game.hold_space = 1000;
    // The full hold has switched the beam off, so this toggle starts it again.
    ship.toggle_module(0);
    ship.set_position({2000, 0, 0});
    game.frame();
    EXPECT_EQ(game.last_message(), "Mining Beam I: asteroid out of range");

    Ship& npc = game.ship("wren", ShipFaction::CAPSULEER, {"miner_1"});
    game.lock(npc, game.rock({100, 0, 0}));
    npc.toggle_module(0);
    game.run(6.1);
    // Ore of a ship that isn't the player's goes to on_mined() and not into the hold.
    EXPECT_GT(game.mined_by_npcs["Ferrite"], 0);
}

TEST_F(SimTest, RemoteRepairsHealAndTeach) {
    Ship& healer = game.player_in("wren", {"remote_armor_s_1", "regen_s_1"});
    Ship& hurt = game.ship("leviathan", ShipFaction::PLAYER, {}, {60, 0, 0});
    hurt.armor = hurt.shield = 0;
    game.lock(healer, hurt);
    EXPECT_FALSE(healer.toggle_module(0));
    game.frame();
    const double heals = healer.module_stat("remote_armor_s_1", Stat::AMOUNT);
    EXPECT_DOUBLE_EQ(hurt.armor, heals);
    // Two points of experience for each point repaired, without the fraction.
    EXPECT_EQ(game.licence_xp, static_cast<long long>(heals * 2));

    healer.toggle_module(0);
    healer.toggle_module(1);
    game.frame();
    EXPECT_EQ(hurt.regen_stacks(), 1);
    for (int i = 0; i < 10; ++i) healer.cap = healer.max_cap, game.run(healer.module_stat("regen_s_1", Stat::CYCLE));
    // After eleven cycles the stacks stand at their limit and not at eleven.
    EXPECT_EQ(hurt.regen_stacks(), std::lround(healer.module_stat("regen_s_1", Stat::STACKS)));
    healer.toggle_module(1);
    game.run(healer.module_stat("regen_s_1", Stat::HOT_TIME) + 1);
    EXPECT_EQ(hurt.regen_stacks(), 0);
}

TEST_F(SimTest, HealersThatFlyThemselvesPickTheWorstOff) {
    Ship& healer = game.ship("wren", ShipFaction::CAPSULEER, {"remote_armor_s_1"});
    Ship& fine = game.ship("wren", ShipFaction::CAPSULEER, {}, {20, 0, 0});
    Ship& scratched = game.ship("wren", ShipFaction::CAPSULEER, {}, {20, 0, 0});
    Ship& bad = game.ship("wren", ShipFaction::CAPSULEER, {}, {20, 0, 0});
    Ship& far = game.ship("wren", ShipFaction::CAPSULEER, {}, {9000, 0, 0});
    const std::vector<Ship*> friends = {&healer, &fine, &scratched, &bad, &far};
    // The healer and the ship out of reach are worst off of all, and neither may be chosen.
    healer.armor = far.armor = 1;
    scratched.armor *= 0.8;
    bad.armor *= 0.5;
    fine.armor *= 0.95;
    healer.ai_remote_reps(friends);
    EXPECT_EQ(healer.modules[0].target, &bad);
    // It remains in the list of friends and has to be passed over.
    bad.vanish();
    healer.ai_remote_reps(friends);
    EXPECT_EQ(healer.modules[0].target, &scratched);
    // Too little to go on: the running repairer is switched off, although scratched still needs
    // it.
    healer.cap = 0.1 * healer.max_cap;
    healer.ai_remote_reps(friends);
    EXPECT_FALSE(healer.modules[0].active);
}
