/*
 * Tests how a ship gains, is refused, keeps and loses its locks. start_lock() answers with an
 * error that is empty on success, then frames carry the lock from locking to locked. Most tests
 * set up full locks at once and check what follows from a loss: modules stop, their ramp goes and
 * another target becomes active.
 */
#include "sim_test.h"

using namespace kt;
using testing::ElementsAre;
using testing::IsEmpty;

struct LockTest : SimTest {
    Ship& ship = game.player_in("wren", {"pulse_laser_1", "conduit_s_1"});
    Ship& other(double away = 100) { return game.ship("wren", ShipFaction::RAID_DORMANT, {}, {away, 0, 0}); }
    double seconds_to_lock(SpaceObject& object) {
        EXPECT_FALSE(ship.start_lock(&object));
        int frames = 0;
        // Steps of 0.01 seconds give the precision, and 1000 of them the end for a lock that never
        // comes.
        for (; !ship.is_locked(&object) && frames < 1000; ++frames) game.frame(0.01);
        // Let go, so that the same object can be timed again.
        ship.unlock(&object);
        return frames * 0.01;
    }
};

TEST_F(LockTest, TakesTimeByWhatIsLockedAndByWhoMeddles) {
    Ship& target = other();
    Ship& helper = other();
    EXPECT_NEAR(seconds_to_lock(target), 1.6, 0.011);
    EXPECT_NEAR(seconds_to_lock(game.rock({100, 0, 0})), 2.4, 0.011);
    target.apply_ewar(EwarEffect::PAINT, {helper.id(), 0}, 0.3, 60, &helper);
    // The painter divides the time by 1.3, giving about 1.23 seconds. The damper below halves the
    // speed of locking and so doubles that.
    EXPECT_NEAR(seconds_to_lock(target), 1.6 / 1.3, 0.011);
    ship.apply_ewar(EwarEffect::DAMP, {helper.id(), 0}, 0.5, 60, &helper);
    EXPECT_NEAR(seconds_to_lock(target), 3.2 / 1.3, 0.011);
}

TEST_F(LockTest, IsRefusedWithAReason) {
    Ship& a = other();
    Ship& b = other();
    Ship& c = other();
    Ship& d = other();
    Ship& far = other(ship.lock_range() + 10);
    auto& beacon = game.world.add<SpaceObject>();
    EXPECT_EQ(ship.start_lock(nullptr).text, "Cannot lock that object");
    EXPECT_EQ(ship.start_lock(&ship).text, "Cannot lock that object");
    EXPECT_EQ(ship.start_lock(&beacon).text, "Cannot lock that object");
    EXPECT_EQ(ship.start_lock(&far).text, "Target is out of locking range (20 km)");
    EXPECT_FALSE(ship.start_lock(&a));
    EXPECT_FALSE(ship.start_lock(&b));
    game.run(2);
    EXPECT_FALSE(ship.start_lock(&c));
    // Two targets are locked and c is still being locked, which counts towards the maximum as
    // well.
    EXPECT_EQ(ship.start_lock(&d).text, "Maximum number of targets already locked");
    // Asking again for what is already locked is no error, even with the list full.
    EXPECT_FALSE(ship.start_lock(&a));

    ship.apply_ewar(EwarEffect::JAM, {a.id(), 0}, 0.5, 60, &a);
    EXPECT_THAT(ship.locked, IsEmpty());
    EXPECT_THAT(ship.locking, IsEmpty());
    EXPECT_EQ(ship.start_lock(&a).text, "Sensors jammed by ECM: you can't lock targets until it wears off");
    ship.nav = Nav::WARPING;
    // The jam still lasts, so being in warp is checked first.
    EXPECT_EQ(ship.start_lock(&a).text, "Cannot lock targets while in warp");
}

TEST_F(LockTest, HoldsALittleBeyondTheRange) {
    Ship& target = other();
    game.lock(ship, target);
    // The hold ends somewhere between 1.1 and 1.2 times the range.
    target.set_position({1.1 * ship.lock_range(), 0, 0});
    game.frame();
    EXPECT_TRUE(ship.is_locked(&target));
    target.set_position({1.2 * ship.lock_range(), 0, 0});
    game.frame();
    EXPECT_FALSE(ship.is_locked(&target));
}

TEST_F(LockTest, LosingOneStopsWhatWasAimedAtIt) {
    Ship& a = other();
    Ship& b = other();
    Ship& c = other();
    for (Ship* target : {&a, &b, &c}) game.lock(ship, *target);
    EXPECT_FALSE(ship.toggle_module(0));
    // Modules take the active target when they are switched on, so the first gun stays on c and
    // the second gets a.
    ship.active_target = a;
    EXPECT_FALSE(ship.toggle_module(1));
    game.frame();
    EXPECT_GT(ship.module_ramp(1), 0);
    ship.unlock(&a);
    EXPECT_FALSE(ship.modules[1].active);
    EXPECT_EQ(ship.module_ramp(1), 0);
    EXPECT_EQ(ship.active_target, &c); // the last that is left
    EXPECT_TRUE(ship.modules[0].active);

    c.vanish(); // gone without a word
    // Nobody called unlock(), so the ship has to notice the loss in its own update, stop the gun
    // and turn to b, the one lock left.
    game.frame();
    game.frame();
    EXPECT_FALSE(ship.modules[0].active);
    EXPECT_EQ(ship.active_target, &b);
    EXPECT_EQ(ship.locked.size(), 1u);
}
