/*
 * Plays the raids' own fights, with bosses that fight back. One test per raid lets a full hired
 * group follow the calls and compares the time it takes with an expected one, and another skips
 * through the phases. The pairs at the end give each raid's id and its expected minutes.
 */
#include "tests/game/raids/boss_test.h"

namespace kt {
namespace {

class RaidWinsTest : public BossTest, public testing::WithParamInterface<std::pair<const char*, double>> {};

// All that there is room for are hired, and the player does what the raid calls for.
TEST_P(RaidWinsTest, AHiredGroupThatFollowsTheCallsWins) {
    const auto& [raid, expected] = GetParam();
    meet(raid, RaidData::MAX_SIZE);
    raids().follow_calls(true);
    const double seconds = play_fight();
    EXPECT_FALSE(raids().active.empty()) << last_message();
    EXPECT_FALSE(raids().fight);
    // A third more or less is tolerated: 2 minutes may be anything from 1.3 to 2.7.
    EXPECT_NEAR(seconds / 60, expected, 0.35 * expected) << "minutes";
}

TEST_F(BossTest, FleetPilotsComeTogetherForTheHymn) {
    for (const char* name : {"Mira", "Tom"}) join(name, 200, "monolith", game().flown().fitting);
    meet("choir", 5);
    raids().follow_calls(true);
    play_fight();
    EXPECT_EQ(raids().state, RaidState::WON) << last_message();
    // The player, two fleet pilots and five wingmen make eight, so nobody may have been lost.
    EXPECT_EQ(raids().members().size(), 8);
}

// As the console's "raid skip" does.
TEST_P(RaidWinsTest, SkippingLeadsToTheEndAndLeavesNothingBehind) {
    meet_alone(GetParam().first);
    ship().invulnerable = true;
    // The limit of 20 keeps a skip that leads nowhere from looping forever.
    for (int skips = 0; raids().fight && skips < 20; ++skips) {
        raids().fight->dev_skip();
        run_for(1);
    }
    EXPECT_FALSE(raids().fight);
    run_for(3);
    EXPECT_TRUE(raids().enemies().empty());
}

INSTANTIATE_TEST_SUITE_P(, RaidWinsTest,
                         testing::Values(std::pair("brood", 2.0), std::pair("vault", 3.0), std::pair("choir", 6.0),
                                         std::pair("hollow_sun", 4.0)),
                         [](const auto& test) { return std::string(test.param.first); });

} // namespace
} // namespace kt
