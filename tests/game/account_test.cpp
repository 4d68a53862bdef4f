#include "game/account.h"

#include "tests/game/game_test.h"

namespace kt {

TEST_F(GameTest, TheWalletRemembersEveryChange) {
    SpaceGame& g = game();
    g.account.receive(0, "Nothing");
    EXPECT_TRUE(g.account.journal.empty());
    g.account.credits += 1000; // by hand
    step();
    ASSERT_EQ(g.account.journal.size(), 1u);
    EXPECT_EQ(g.account.journal[0].what, "Adjustment");
    for (int i = 1; i <= 300; ++i) g.account.pay(i, strf("Fee %d", i));
    ASSERT_EQ(g.account.journal.size(), 300u);
    EXPECT_EQ(g.account.journal.front().what, "Fee 1");
    EXPECT_EQ(g.account.journal.back().balance, 6000 - 300 * 301 / 2);
}

} // namespace kt
