/*
 * Shows the balance, the sums of the last day and a table of transactions as one page of markup.
 * refresh() hands the account's figures and the current time to text(), which builds the page from
 * its arguments and touches no window, so it can be called without one.
 */
#include "screen/windows/wallet.h"

#include <ranges>

#include "engine/base/clock.h"
#include "engine/ui/rich_text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "screen/windows/markup.h"

namespace kt {

Wallet::Wallet(Hud& hud) : Window(hud), _text(body.add<RichText>()) {
    _text.expand = true;
    _text.set_custom_minimum({260, 160});
}

void Wallet::refresh() {
    // The page is rebuilt when the balance or the number of entries differs, as formatting the
    // whole journal each time would be wasted work.
    if (!changed(game.account.credits, game.account.journal.size())) return;
    _text.set_text(text(game.account.credits, game.account.journal, to_int64(Clock::unix_time())));
}

// The sign is written by hand and the figure passed on without it: -1500 becomes a minus followed
// by thousands(1500).
static std::string signed_amount(long long amount) {
    return amount > 0 ? colored("+" + thousands(amount), PageColor::GOOD)
                      : colored("-" + thousands(-amount), PageColor::BAD);
}

std::string Wallet::text(long long balance, std::span<const Account::Entry> journal, long long now) {
    long long in = 0, out = 0;
    for (const Account::Entry& entry : journal) {
        // An entry exactly one DAY old still counts. Older ones are left out of the sums but stay
        // in the table.
        if (now - entry.time > Account::DAY) continue;
        (entry.amount > 0 ? in : out) += std::abs(entry.amount);
    }
    std::string page = strf(
        "[font_size=18]%s[/font_size]\n%s  %s   %s\n\n", bold("Balance: " + colored(credits(balance), PageColor::GOLD)),
        colored("Last 24 hours:", PageColor::DIM), colored(strf("+%s in", credits(in)), PageColor::GOOD),
        colored(strf("-%s out", credits(out)), PageColor::BAD));
    // Returns before the table is opened, so the page has no table tag left to close.
    if (journal.empty())
        return page +
               colored("No transactions yet. Sales, purchases, bounties and repairs show up here.", PageColor::DIM);

    // Four cells make a row. The headings and each entry must supply exactly four, or later cells
    // slip into the wrong column.
    page += "[table=4]";
    const auto head = [](std::string_view title) { return bold(colored(title, PageColor::HEAD)); };
    page += strf("[cell]%s[/cell][cell]%s[/cell]", head("When"), head("Transaction"));
    page += strf("[cell right]%s[/cell][cell right]%s[/cell]", head("Amount"), head("Balance"));
    // Walks the journal backwards, so the entry added last stands on top.
    for (const Account::Entry& entry : journal | std::views::reverse) {
        const Clock::LocalTime when = Clock::local_time(static_cast<double>(entry.time));
        const std::string date = strf("%02d-%02d %02d:%02d", when.month, when.day, when.hour, when.minute);
        // An opening bracket in the description would be read as markup; "[x]" is shown as "(x]",
        // which starts no tag.
        page += strf("[cell]%s[/cell][cell expand=1]%s[/cell]", colored(date, PageColor::DIM),
                     replaced(entry.what, "[", "("));
        page +=
            strf("[cell right]%s[/cell][cell right]%s[/cell]", signed_amount(entry.amount), thousands(entry.balance));
    }
    return page + "[/table]";
}

} // namespace kt
