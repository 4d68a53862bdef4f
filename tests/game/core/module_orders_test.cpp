/*
 * Checks that unlock_all() drops finished locks and those still under way, except for one target
 * if it is given.
 */
#include "game/core/module_orders.h"

#include "game/pirates.h"
#include "game/ship_orders.h"
#include "tests/game/game_test.h"

namespace kt {

TEST_F(GameTest, AllTargetsButOneAreLetGoAtOnce) {
    undock();
    SpaceObject& rock = nearest("asteroid");
    put_near(rock, 50);
    ASSERT_TRUE(lock(rock));
    Ship &locked = game().pirates.add("fb_skiff"), &locking = game().pirates.add("fb_skiff");
    for (Ship* pirate : {&locked, &locking}) pirate->set_position(ship().position() + Vec3(0, 100, 0));
    ASSERT_TRUE(lock(locked));
    // Only orders the lock and lets no time pass, so this one is still in progress when all are
    // let go.
    game().ship_orders.lock(&locking);
    ASSERT_TRUE(ship().is_locking(&locking));

    unlock_all(game(), &rock);
    EXPECT_TRUE(ship().is_locked(&rock));
    EXPECT_FALSE(ship().is_locked(&locked) || ship().is_locking(&locking));
    unlock_all(game());
    EXPECT_TRUE(ship().locked.empty());
}

} // namespace kt
