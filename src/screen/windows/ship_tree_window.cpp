/*
 * Shows the ship tree in a scrolling window of its own; a refresh compares what the tree depends
 * on with the last time and puts a new ShipTree on the page only when something differs.
 */
#include "screen/windows/ship_tree_window.h"

#include "engine/ui/scroll.h"
#include "game/account.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/trade.h"
#include "screen/core/widgets.h"
#include "screen/windows/ship_tree.h"

namespace kt {

ShipTreeWindow::ShipTreeWindow(Hud& hud)
    : Window(hud), _scroll(add_scroll_area(body, {240, 160})), _page(_scroll.add<Column>()) {}

void ShipTreeWindow::close() {
    Window::close();
    _scroll.set_scroll({0, 0}); // for the next time
}

void ShipTreeWindow::refresh() {
    Fingerprint experience;
    // Lines and their experience are folded into one sum, so a gain in a single line is enough to
    // renew the tree.
    for (const auto& [line, earned] : game.licenses.experience) experience.add(line), experience.add(earned);
    const bool trades = game.is_docked() && !game.trade.at_structure();
    if (!changed(game.account.credits, game.ships.count(), game.ships.hull_history.size(), game.licenses.held.size(),
                 trades, game.pilot.system, ShipTree::selected, experience.sum()))
        return;
    _page.remove_children();
    _page.add<ShipTree>().build(hud, GameData::system_region(game.pilot.system));
}

} // namespace kt
