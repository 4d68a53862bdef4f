/*
 * Flies ships through the simulation and checks where they end up, how fast they go and which
 * orders they refuse. A test sets nav, its target and range, or calls command_warp, then advances
 * the game until the order has played out. A warp goes through alignment, the warp itself and a
 * glide to the ordered distance, and can be refused, held up or cut short on the way. Distances
 * are mostly measured between surfaces, so the ship's own radius counts even when a beacon has
 * none.
 */
#include "sim_test.h"

using namespace kt;
using testing::ElementsAre;
using testing::IsEmpty;

static SpaceObject& beacon(FakeGame& game, const Vec3& place, double radius = 0) {
    auto& made = game.world.add<SpaceObject>("Beacon", ObjectKind::SITE, radius);
    made.set_position(place);
    return made;
}

TEST_F(SimTest, AShipApproachesKeepsAndOrbits) {
    auto& goal = beacon(game, {400, 0, 0}, 20);
    Ship& ship = game.ship("wren", ShipFaction::PLAYER);
    ship.nav_target = goal;
    ship.nav = Nav::APPROACH;
    game.run(60);
    const double near = ship.surface_distance_to(goal);
    // An approach ends 5 short of the surface, not in contact with it.
    EXPECT_NEAR(near, 5, 0.5);

    ship.nav = Nav::KEEP_RANGE; // closer than that it only stops
    ship.nav_range = 100;
    game.run(20);
    EXPECT_NEAR(ship.surface_distance_to(goal), near, 0.5);

    ship.nav = Nav::ORBIT;
    ship.nav_range = 200;
    game.run(90);
    EXPECT_NEAR(ship.surface_distance_to(goal), 200, 30);
    EXPECT_GT(length(ship.velocity), 0.9 * ship.max_speed());

    // A ship whose target is gone drops its order by itself and brakes, so nothing keeps orbiting
    // an empty place.
    goal.vanish();
    game.run(20);
    EXPECT_EQ(ship.nav, Nav::STOP);
    EXPECT_LT(length(ship.velocity), 0.1);
}

TEST_F(SimTest, HeavyAndLightShipsStopWhereTheyAreTold) {
    auto& goal = beacon(game, {0, 0, 0}, 50);
    for (const char* hull : {"wren", "mule", "leviathan", "atlas"}) {
        const struct {
            Nav nav;
            double range;
        } orders[] = {{Nav::APPROACH, 5}, {Nav::KEEP_RANGE, 500}};
        for (const auto& order : orders) {
            Ship& ship = game.ship(hull, ShipFaction::PLAYER, {}, {3000, 0, 0});
            ship.nav = order.nav;
            ship.nav_range = order.range;
            ship.nav_target = goal;
            // The smallest distance is kept, not the last one. A heavy hull that overshoots and
            // drifts back would otherwise pass, but here a dip below the range minus 1 fails.
            double closest = 3000;
            EXPECT_TRUE(game.run_until(600, [&] {
                closest = std::min(closest, ship.surface_distance_to(goal));
                return closest < order.range + 1 && length(ship.velocity) < 0.1;
            })) << hull;
            EXPECT_GT(closest, order.range - 1) << hull;
            ship.vanish();
        }
    }
}

TEST_F(SimTest, OrbitsBeginFromEverySide) {
    // These are the awkward starts: right on the target, where no direction leads away from it,
    // and straight above and below it.
    for (const Vec3 from : {Vec3(0), Vec3(0, 300, 0), Vec3(0, -300, 0)}) {
        auto& goal = beacon(game, {0, 0, 0});
        Ship& ship = game.ship("wren", ShipFaction::PLAYER, {}, from);
        ship.nav = Nav::ORBIT;
        ship.nav_target = goal;
        ship.nav_range = 100;
        game.run(60);
        // The range of 100 runs from the hull, whose radius of 4 makes it 104 between centres.
        EXPECT_NEAR(length(ship.position()), 104, 25);
    }
}

TEST_F(SimTest, AShipDoesntFlyThroughWhatItHeadsFor) {
    auto& wall = beacon(game, {100, 0, 0}, 50);
    Ship& ship = game.ship("wren", ShipFaction::PLAYER);
    ship.velocity = {1000, 0, 0};
    ship.nav = Nav::APPROACH;
    ship.nav_target = wall;
    // At a speed of 1000 this long frame covers about 60, past the point at 46 where the hulls
    // touch. The ship has to be stopped at 50 + 4 from the centre within that same step.
    game.frame(0.06);
    EXPECT_NEAR(distance(ship.position(), wall.position()), 54, 1e-9);
}

TEST_F(SimTest, AWarpEndsWithEverythingOffAndGlidesToTheOrderedDistance) {
    // Duration grows far more slowly than distance. The two short trips both take 3 seconds, and
    // going from 200000 to 1000000, five times as far, doesn't even double the time.
    const struct { double away, seconds; } cases[] = {{10000, 3}, {40000, 3}, {200000, 6.39}, {1000000, 12}};
    for (const auto& c : cases) {
        game.warps.clear();
        auto& goal = beacon(game, {c.away, 0, 0}, 100);
        Ship& ship = game.player_in("wren", {"afterburner_1"});
        // A lock, a running module and a drone are set up first, so that the start of the warp has
        // something to clear.
        game.lock(ship, goal);
        ship.toggle_module(0);
        ship.drones_out.emplace_back(ship);
        ASSERT_TRUE(ship.command_warp(goal, 50));
        ASSERT_TRUE(game.run_until(30, [&] { return ship.is_warping(); }));
        EXPECT_NEAR(ship.warp_dur, c.seconds, 0.1) << c.away;
        EXPECT_THAT(ship.locked, IsEmpty());
        EXPECT_FALSE(ship.modules[0].active);
        EXPECT_THAT(ship.drones_out, IsEmpty());
        EXPECT_EQ(ship.start_lock(&goal).text, "Cannot lock that object");
        EXPECT_FALSE(ship.command_warp(goal));
        // Stopping has no effect in the middle of a warp: the ship still arrives exactly at
        // warp_to.
        ship.stop();
        ASSERT_TRUE(game.run_until(13, [&] { return !ship.is_warping(); }));
        EXPECT_EQ(ship.position(), ship.warp_to);
        // It leaves the warp with 30 % of its top speed and nav already at STOP. The glide to 50
        // from the surface comes afterwards, so arrival and rest are separate moments.
        EXPECT_NEAR(length(ship.velocity), 0.3 * ship.max_speed(), 1e-9);
        EXPECT_EQ(ship.nav, Nav::STOP);
        EXPECT_THAT(game.warps, ElementsAre(true, false));
        game.run(30);
        EXPECT_NEAR(ship.surface_distance_to(goal), 50, 0.5);
        ship.vanish();
    }
}

TEST_F(SimTest, AWarpToAPlanetEndsAboveItsGround) {
    auto& planet = game.world.add<SpaceObject>("Planet", ObjectKind::PLANET, 5000);
    Ship& ship = game.ship("wren", ShipFaction::PLAYER, {}, {20000, 0, 0});
    ASSERT_TRUE(ship.command_warp(planet));
    ASSERT_TRUE(game.run_until(60, [&] { return ship.nav == Nav::STOP; }));
    game.run(30);
    // No distance was ordered, so the planet's own applies: 1000 above a surface of radius 5000,
    // not 1000 from the centre.
    EXPECT_NEAR(ship.surface_distance_to(planet), 1000, 1);
    EXPECT_FALSE(ship.command_warp(planet)); // it is there
}

TEST_F(SimTest, WhoIsThereBeforeTheWarpBeginsFliesTheRest) {
    auto& cache = beacon(game, {2000, 0, 0});
    Ship& ship = game.player_in("conqueror", {"mwd_1"});
    ship.tailwind = 3.5;
    ship.toggle_module(0); // with that speed it passes the landing while it aligns
    ASSERT_TRUE(ship.command_warp(cache));
    // A landing point that already lies behind the ship must not leave it aligning forever; it
    // covers the remaining distance in normal flight.
    EXPECT_TRUE(game.run_until(120, [&] { return ship.surface_distance_to(cache) < 20; }));
}

TEST_F(SimTest, AWarpThatIsCutShortLeavesNoSpeedBehind) {
    auto& goal = beacon(game, {500000, 0, 0});
    Ship& ship = game.player_in("wren");
    for (const bool by_order : {true, false}) {
        ship.command_warp(goal);
        // The cut has to come at real warp speed, or the check for 0 would prove little.
        ASSERT_TRUE(game.run_until(60, [&] { return ship.is_warping() && length(ship.velocity) > 1000; }));
        if (by_order)
            ship.abort_warp();
        else
            ship.nav = Nav::STOP;
        game.frame();
        EXPECT_EQ(length(ship.velocity), 0);
        EXPECT_EQ(game.warps.back(), false);
    }
}

TEST_F(SimTest, WarpRefusals) {
    // The limit is 1500 between surfaces, shown as 15 km. With a ship radius of 4, 1503.9 leaves
    // 1499.9 and is refused, while 1504 leaves exactly 1500 and is allowed.
    auto& near = beacon(game, {1503.9, 0, 0});
    auto& far = beacon(game, {1504, 0, 0});
    Ship& ship = game.player_in("leviathan", {"siege_1"});
    ship.radius = 4;
    game.charges[WeaponType::SIEGE] = {"siege_fuel", 10};
    EXPECT_EQ(ship.warp_refusal(near).text, "Too close to warp (minimum 15 km)");
    EXPECT_FALSE(ship.warp_refusal(far));
    Ship& pirate = game.ship("cutter", ShipFaction::PIRATE);
    ship.apply_ewar(EwarEffect::POINT, {pirate.id(), 0}, 1, 5, &pirate);
    EXPECT_EQ(ship.warp_refusal(far).text, "Your warp drive is disrupted by Syndicate Cutter");
    ship.cap = ship.max_cap;
    ship.toggle_module(0);
    game.frame();
    // The disruption of 5 seconds is still in force after one frame, so siege is the reason that
    // is named first.
    EXPECT_EQ(ship.warp_refusal(far).text, "Siege mode: locked in place for 60s more");
}

TEST_F(SimTest, ADisruptedShipHoldsItsAlignment) {
    auto& goal = beacon(game, {100000, 0, 0});
    Ship& pirate = game.ship("cutter", ShipFaction::RAID_DORMANT);
    Ship& ship = game.player_in("wren");
    ASSERT_TRUE(ship.command_warp(goal));
    // The scram lasts 21 seconds: it outlives the 20 second run below and ends within the 2
    // seconds after it. The warp then begins without a new order.
    ship.apply_ewar(EwarEffect::SCRAM, {pirate.id(), 0}, 2, 21, &pirate);
    game.messages.clear();
    game.run(20);
    EXPECT_EQ(ship.nav, Nav::WARP_ALIGN);
    EXPECT_NEAR(length(ship.velocity), ship.max_speed(), 0.1);
    EXPECT_EQ(game.messages.size(), 5u); // every four seconds, once it is aligned
    EXPECT_EQ(game.last_message(), "Warp drive disrupted by Syndicate Cutter - holding alignment");
    game.run(2);
    EXPECT_TRUE(ship.is_warping());
}

TEST_F(SimTest, TheDockedShipStandsStill) {
    Ship& ship = game.player_in("wren");
    ship.nav = Nav::FREE;
    ship.shield = 0;
    game.docked = true;
    game.run(5);
    EXPECT_EQ(ship.position(), Vec3(0));
    // Docking freezes recharge as well as movement, even with a free flight order set.
    EXPECT_EQ(ship.shield, 0);
    game.docked = false;
    game.run(16);
    // Free flight goes along negative z, the way an unturned ship faces. From empty, 16 seconds
    // bring back a tenth of the shield.
    EXPECT_LT(ship.position().z, -100);
    EXPECT_NEAR(ship.shield, ship.max_shield / 10, 0.1);
}
