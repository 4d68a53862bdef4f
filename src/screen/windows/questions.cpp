/*
 * Puts a question to the player before something is sold, unanchored or bought. Each function
 * first decides whether there is anything to ask, words the question and hands the deed to ask()
 * as a callback. ask() opens the dialog and returns at once, so the deed runs later and its
 * callback must carry what it needs. Unanchoring and spending can also go ahead without a dialog.
 */
#include "screen/windows/questions.h"

#include "engine/base/counted.h"
#include "engine/ui/dialog.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/ships.h"
#include "game/structures.h"
#include "game/trade.h"
#include "screen/hud.h"
#include "sim/space_object.h"

namespace kt {

static constexpr size_t MOST_LINES = 8;

Dialog& ask(Control& parent, std::string_view title, std::string_view question, std::string_view yes,
            std::function<void()> then) {
    auto& dialog = parent.add<Dialog>(title, question);
    dialog.ok_button().set_text(yes);
    dialog.ok_button().costs = true;
    dialog.confirmed.connect(&dialog, std::move(then));
    dialog.open();
    return dialog;
}

void ask_to_sell(Hud& hud, Store from, Stacks stacks, std::function<void()> done) {
    SpaceGame& game = *hud.game;
    const auto value_of = [&](const ItemStack& s) { return game.trade.sale_value(s.id, s.count); };
    // Worthless stacks go first, so that the count, the total and the sale all speak of the same
    // stacks.
    std::erase_if(stacks, [&](const auto& stack) { return value_of(stack) <= 0; });
    if (stacks.empty() || !game.is_docked()) return;

    long long total = 0;
    std::vector<std::string> lines;
    for (const ItemStack& stack : stacks) {
        const long long value = value_of(stack);
        total += value;
        lines.push_back(strf("%s x %s   %s", GameData::item_name(stack.id), thousands(stack.count), credits(value)));
    }
    // Ten stacks give eight lines and "... and 2 more"; the total already includes the ones cut
    // here.
    if (lines.size() > MOST_LINES) {
        lines.resize(MOST_LINES);
        lines.push_back(strf("... and %d more", stacks.size() - MOST_LINES));
    }
    const std::string question =
        strf("Sell %s for %s?\n\n%s", counted(stacks.size(), "stack"), credits(total), joined(lines, "\n"));
    // The stacks may be moved only now, after the question has read their number.
    const auto sell = [&game, from, stacks = std::move(stacks), done = std::move(done)] {
        game.trade.sell_stacks(from, stacks);
        done();
    };
    ask(hud, "Sell items", question, "Sell", sell);
}

void ask_to_sell_ship(Hud& hud, int uid) {
    SpaceGame& game = *hud.game;
    const OwnedShip* ship = game.ships.find(uid);
    if (!ship) return;
    const std::string question = strf("Sell %s for %s?\n\nIts modules, drones and cargo go into your hangar here.",
                                      Ships::label(*ship), credits(game.ships.sell_price(*ship)));
    // Keeps the uid rather than the pointer, so that nothing depends on the record staying in
    // place while the dialog is open.
    ask(hud, "Sell ship", question, "Sell", [&game, uid] { game.ships.sell(uid); });
}

void ask_to_unanchor(Hud& hud, Ref<SpaceObject> structure) {
    Structures& structures = hud.game->structures;
    // A structure that fails ok() gives no warning and so takes the path without a question.
    const std::string warning = ok(structure) ? structures.unanchor_warning(*structure) : "";
    if (warning.empty()) return structures.unanchor(structure);
    ask(hud, "Unanchor", strf("Unanchor %s?\n\n%s", structure->display_name, warning), "Unanchor",
        [&structures, structure] { structures.unanchor(structure); });
}

void ask_to_spend(Hud& hud, long long sum, std::string_view what, std::function<void()> spend) {
    const long long have = hud.game->account.credits;
    // The half is a whole number: of 101 credits, 50 are spent without a question and 51 are not.
    if (sum <= have / 2) return spend();
    ask(hud, "More than half of your credits", strf("%s for %s?\n\nYou have %s.", what, credits(sum), credits(have)),
        "Buy", std::move(spend));
}

} // namespace kt
