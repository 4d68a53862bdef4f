/*
 * Tests the wallet's page twice: as text made from a balance, a journal and a given time, and as
 * an open window that has to take up a new entry by itself. Passing the time in makes the edge of
 * the last day exact to the second.
 */
#include "engine/ui/view.h"
#include "game/account.h"
#include "screen/windows/wallet.h"
#include "tests/screen/screen_test.h"

namespace kt {

TEST(Wallet, SumsUpTheLastDay) {
    const long long now = 1'800'000'000;
    // One second decides: the entry 86,401 seconds old is still listed but not summed, while the
    // one at 86,400 counts. Otherwise the income would be 6,200 and not 1,200.
    const std::vector<Account::Entry> journal{
        {now - 86401, 5000, 5000, "Too old"}, {now - 86400, 1200, 6200, "Ore [best]"}, {now, -200, 6000, "Repairs"}};
    const std::string page = Wallet::text(6000, journal, now);
    EXPECT_THAT(page, HasSubstr("Balance: [color=#ffd966]6,000 CR"));
    EXPECT_THAT(page, HasSubstr("+1,200 CR in"));
    EXPECT_THAT(page, HasSubstr("-200 CR out"));
    EXPECT_THAT(page, HasSubstr("Ore (best]")) << "what a trade is called is no markup";
    EXPECT_LT(page.find("Repairs"), page.find("Too old")) << "the newest comes first";
    EXPECT_THAT(Wallet::text(0, {}, now), HasSubstr("No transactions yet."));
}

TEST_F(ScreenTest, TheOpenWalletFollowsTheJournal) {
    hud().window<Wallet>().toggle();
    run_for(0.5);
    game().account.receive(1234, "Found on the dock");
    // The window isn't touched after the money came in; only time passes, so it must look at the
    // journal again while it is open.
    run_for(0.5);
    EXPECT_TRUE(app().view().shows_text("Found on the dock"));
    EXPECT_TRUE(app().view().shows_text("+1,234"));
    hud().window<Wallet>().toggle();
    EXPECT_FALSE(hud().window<Wallet>().visible());
}

} // namespace kt
