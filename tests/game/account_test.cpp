/*
 * Checks the account's journal: how a change of the balance gets a line, when lines are merged and
 * when old ones go.
 */
#include "game/account.h"

#include <nlohmann/json.hpp>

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
    // The fees make 301 lines, so the oldest, the adjustment, has dropped out.
    ASSERT_EQ(g.account.journal.size(), 300u);
    EXPECT_EQ(g.account.journal.front().what, "Fee 1");
    // 5,000 to begin with and 1,000 by hand, less 45,150 in fees: paying may go below zero.
    EXPECT_EQ(g.account.journal.back().balance, 6000 - 300 * 301 / 2);
}

TEST_F(GameTest, EachOrderHasOneLineAnHourAndNoBalanceIsRewritten) {
    Account account(0);
    const auto sell = [&](long long order, long long units, long long before) {
        account.receive(10 * units, Account::Sale{order, "Ferrite", units, before});
    };
    sell(1, 5, 0);
    sell(2, 7, 0);
    account.pay(20, "Toll");
    // Joins the 5 sold before into one line of 8 units and 80 credits, which moves behind the toll
    // so that the balances still follow each other.
    sell(1, 3, 5);
    Json save;
    account.to_save(save);
    account.from_save(save);
    sell(2, 2, 7);
    // After an hour the same order begins a new line.
    Clock::advance(3600);
    sell(2, 4, 9);

    std::vector<std::string> lines;
    for (const Account::Entry& entry : account.journal)
        lines.push_back(strf("%s: %d, %d", entry.what, entry.amount, entry.balance));
    EXPECT_THAT(lines, testing::ElementsAre("Toll: -20, 100", "Sell order filled: 8 x Ferrite: 80, 130",
                                            "Sell order filled: 9 x Ferrite: 90, 150",
                                            "Sell order filled: 4 x Ferrite: 40, 190"));
}

} // namespace kt
