#include "tests/game/raid_test.h"

namespace kt {
namespace {

TEST_F(RaidTest, AHiredGroupArrivesInTheArena) {
    const long long before = game().credits;
    enter("brood");
    EXPECT_EQ(raids().members().size(), 4);
    EXPECT_EQ(game().credits, before - 750'000);
    begin_fight();
    EXPECT_EQ(raids().fight->title(), "Brood Sovereign, Hive Mothership");
}

} // namespace
} // namespace kt
