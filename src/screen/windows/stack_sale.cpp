/*
 * Asks the player before stacks or a ship are sold, and before a purchase that takes more than
 * half of the credits; a smaller purchase goes ahead at once. The text is made first, and the
 * callback given to MultiSelect::confirm holds its own stacks or uid, so it doesn't depend on the
 * locals of the function that asked.
 */
#include "screen/windows/stack_sale.h"

#include "engine/base/counted.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/ships.h"
#include "game/trade.h"
#include "screen/hud.h"
#include "screen/windows/multi_select.h"

namespace kt {

static constexpr size_t MOST_LINES = 8;

void ask_to_sell(Hud& hud, Store from, Stacks stacks, std::function<void()> done) {
    SpaceGame& game = *hud.game;
    const auto value_of = [&](const ItemStack& s) { return game.trade.sale_value(s.id, s.count); };
    // Stacks that would bring nothing are dropped, so they are neither listed nor sold. If none is
    // left, no question appears and done isn't called.
    std::erase_if(stacks, [&](const auto& stack) { return value_of(stack) <= 0; });
    if (stacks.empty() || !game.is_docked()) return;

    long long total = 0;
    std::vector<std::string> lines;
    for (const ItemStack& stack : stacks) {
        const long long value = value_of(stack);
        total += value;
        lines.push_back(strf("%s x %s   %s", GameData::item_name(stack.id), thousands(stack.count), credits(value)));
    }
    // With 11 stacks, 8 lines stay and "... and 3 more" follows. The total was summed before the
    // cut and covers all 11.
    if (lines.size() > MOST_LINES) {
        lines.resize(MOST_LINES);
        lines.push_back(strf("... and %d more", stacks.size() - MOST_LINES));
    }
    const std::string question =
        strf("Sell %s for %s?\n\n%s", counted(stacks.size(), "stack"), credits(total), joined(lines, "\n"));
    const auto sell = [&game, from, stacks = std::move(stacks), done = std::move(done)] {
        game.trade.sell_stacks(from, stacks);
        done();
    };
    MultiSelect::confirm(hud, "Sell items", question, "Sell", sell);
}

void ask_to_sell_ship(Hud& hud, int uid) {
    SpaceGame& game = *hud.game;
    const OwnedShip* ship = game.ships.find(uid);
    if (!ship) return;
    const std::string question = strf("Sell %s for %s?\n\nIts modules, drones and cargo go into your hangar here.",
                                      Ships::label(*ship), credits(game.ships.sell_price(*ship)));
    // Keeps the uid rather than the pointer, which might no longer be valid when the player
    // answers.
    MultiSelect::confirm(hud, "Sell ship", question, "Sell", [&game, uid] { game.ships.sell(uid); });
}

void ask_to_spend(Hud& hud, long long sum, std::string_view what, std::function<void()> spend) {
    const long long have = hud.game->account.credits;
    // Half is rounded down: with 101 credits, a sum of 50 is spent at once and 51 asks first.
    if (sum <= have / 2) return spend();
    MultiSelect::confirm(hud, "More than half of your credits",
                         strf("%s for %s?\n\nYou have %s.", what, credits(sum), credits(have)), "Buy",
                         std::move(spend));
}

} // namespace kt
