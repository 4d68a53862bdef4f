/*
 * Checks what holds between fights rather than within one: skipping through each fight of a raid
 * must leave no enemies and a bounded number of objects in the world. A save made between two
 * fights must bring back the cleared progress but put the player outside, with no raid active.
 */
#include "tests/game/raids/siege_test.h"

#include "game/save_file.h"
#include "game/star_system.h"

namespace kt {
namespace {

TEST_F(SiegeTest, EveryFightCanBeSkippedAndLeavesNothingBehind) {
    enter("hollow_sun");
    for (Ship* ship : raids().members()) ship->invulnerable = true;
    const int things = game().star_system.world.child_count();
    for (const std::string_view id : raids().raid().fights) {
        raids().skip_countdown();
        step();
        ASSERT_EQ(raids().state, RaidState::FIGHT) << id;
        // A skip need not end the fight, so up to 12 are tried, one step each, before win_fight()
        // finishes what is left.
        for (int i = 0; i < 12 && raids().fight; ++i) {
            raids().fight->dev_skip();
            step();
        }
        if (raids().fight) win_fight();
        run_for(5);
        EXPECT_TRUE(raids().enemies().empty()) << id;
        EXPECT_LE(game().star_system.world.child_count(), things + 12) << id; // a marker for each ship
    }
    EXPECT_EQ(raids().state, RaidState::WON);
}

TEST_F(SiegeTest, AGameClosedBetweenTwoFightsGoesOnOutside) {
    reach("leviathan");
    raids().fight->dev_win();
    step();
    ASSERT_EQ(raids().state, RaidState::INTERMISSION);
    const auto cleared = raids().cleared;
    game().save();
    EXPECT_TRUE(game().save_file.finish());
    restart();
    EXPECT_EQ(raids().active, "");
    EXPECT_EQ(raids().cleared, cleared);
    EXPECT_FALSE(is_far(ship().position()));
    EXPECT_EQ(ship().tailwind, 1);
}

} // namespace
} // namespace kt
