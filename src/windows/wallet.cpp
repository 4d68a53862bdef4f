/*
 * Keeps a page of markup with the balance, the sums of the last day and the whole journal. `tick`
 * compares the credits and the number of entries with those last written, and has `text` build the
 * page again only when they differ or the window was just opened. `text` takes all it needs as
 * arguments and touches no window.
 */
#include "windows/wallet.h"

#include <ranges>

#include "core/game.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "hud/hud.h"
#include "hud/window_bar.h"

namespace kt {

static constexpr long long DAY = 86400; // seconds

Wallet::Wallet(Hud& hud) : _hud(hud) {
    const HudWindow window = hud._window("WALLET", 560, 520);
    win = window.win;
    _text = &window.body->add<RichText>();
    _text->expand = true;
    _text->set_custom_minimum({260, 160});
}

void Wallet::toggle() {
    if (win->visible()) return win->hide();
    // The sums of the last day age even when no credits move, so opening writes the page anew. The
    // window has to be restored before `tick`, which skips a hidden one.
    _stale = true;
    _hud.winbar->restore(win);
    tick();
}

void Wallet::tick() {
    const SpaceGame& game = *_hud.game;
    if (!win->visible() || (!_stale && game.credits == _credits && game.wallet_log.size() == _entries)) return;
    _stale = false;
    _credits = game.credits;
    _entries = game.wallet_log.size();
    _text->set_text(text(_credits, game.wallet_log, to_int64(Clock::unix_time())));
}

// The sign is written apart from the number, so that it stands inside the colour: -1500 becomes a
// "-" and the grouped digits of 1500.
static std::string signed_amount(long long amount) {
    const bool gain = amount > 0;
    return strf("[color=%s]%s%s[/color]", gain ? "#7fe08a" : "#ff6a5c", gain ? "+" : "-", thousands(std::abs(amount)));
}

std::string Wallet::text(long long credits, std::span<const WalletEntry> journal, long long now) {
    long long in = 0, out = 0;
    for (const WalletEntry& entry : journal) {
        // An entry exactly 86400 seconds old still counts. Older ones are skipped one by one, so
        // the sums don't rely on the order of the journal.
        if (now - entry.time > DAY) continue;
        (entry.amount > 0 ? in : out) += std::abs(entry.amount);
    }
    std::string page = strf("[font_size=18][b]Balance: [color=#ffd966]%s CR[/color][/b][/font_size]\n"
                            "[color=#9aaebd]Last 24 hours:[/color]  [color=#7fe08a]+%s CR in[/color]   "
                            "[color=#ff6a5c]-%s CR out[/color]\n\n",
                            thousands(credits), thousands(in), thousands(out));
    if (journal.empty())
        return page +
               "[color=#9aaebd]No transactions yet. Sales, purchases, bounties and repairs show up here.[/color]";

    page += "[table=4]";
    for (const std::string_view head : {"When", "Transaction", "Amount", "Balance"})
        page += strf("[cell][b][color=#73ccf2]%s[/color][/b][/cell]", head);
    // Backwards, so that the entry added last stands on top.
    for (const WalletEntry& entry : journal | std::views::reverse) {
        const Clock::LocalTime when = Clock::local_time(static_cast<double>(entry.time));
        page += strf("[cell][color=#9aaebd]%02d-%02d %02d:%02d[/color][/cell]", when.month, when.day, when.hour,
                     when.minute);
        // A "[" would begin a tag, so text from the journal could break the table; as "(" it stays
        // text.
        page += strf("[cell expand=1]%s[/cell]", replaced(entry.what, "[", "("));
        page += strf("[cell]%s[/cell][cell]%s[/cell]", signed_amount(entry.amount), thousands(entry.balance));
    }
    return page + "[/table]";
}

} // namespace kt
