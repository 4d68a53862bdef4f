/*
 * Shows the shield, armor and hull of the flown ship as numbers and bars, with a button to repair
 * them. refresh() throws the page away and builds it anew, but only when changed() finds a
 * difference in the values it is given.
 */
#include "screen/windows/repair_window.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scroll.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/trade.h"
#include "screen/core/widgets.h"
#include "sim/ship.h"

namespace kt {

RepairWindow::RepairWindow(Hud& hud) : Window(hud), _page(add_scroll_area(body, {0, 150}).add<Column>()) {}

void RepairWindow::refresh() {
    if (!game.player) {
        // Without a ship there are no values to compare, so the page is emptied on the change to
        // that state.
        if (changed()) _page.remove_children();
        return;
    }
    const Ship& ship = *game.player;
    // Credits are watched along with the layers, since a payment can change whether the repair is
    // refused.
    if (!changed(ship.shield, ship.armor, ship.hull, ship.max_shield, ship.max_armor, ship.max_hull,
                 game.account.credits))
        return;
    _page.remove_children();
    add_header(_page, "SHIP STATUS");
    const struct {
        std::string_view format;
        double now, most;
        Color color;
    } layers[] = {{"Shield  %d / %d", ship.shield, ship.max_shield, {0.5, 0.75, 1}},
                  {"Armor   %d / %d", ship.armor, ship.max_armor, {0.9, 0.65, 0.35}},
                  {"Hull    %d / %d", ship.hull, ship.max_hull, {0.85, 0.85, 0.85}}};
    for (const auto& [format, now, most, color] : layers) {
        Row& row = add_row(_page, strf(format, to_int64(now), to_int64(most)), color);
        ProgressBar& bar = add_bar(row, color, 200, 8);
        bar.align = Align::CENTER;
        // A layer of 300 out of 400 fills 0.75 of its bar. The floor of 1 keeps a ship with a
        // maximum of 0 from dividing by zero.
        bar.set_value(now / std::max(most, 1.0));
    }

    const long long cost = game.trade.repair_cost();
    if (cost <= 0) {
        add_row(_page, "\nYour ship is in perfect condition.", C_DIM);
        return;
    }
    Button& repair = add_button(_page, strf("Repair all damage  (%s)", credits(cost)), [this] { game.trade.repair(); });
    set_refusal(repair, game.trade.repair_refusal());
}

} // namespace kt
