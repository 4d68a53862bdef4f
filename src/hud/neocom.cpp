#include "hud/neocom.h"

#include "core/game.h"
#include "economy/industry_ui.h"
#include "economy/market_ui.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll.h"
#include "hud/hud.h"
#include "hud/widgets.h"
#include "hud/window_bar.h"
#include "input/phone_shell.h"
#include "windows/fitting_ui.h"
#include "windows/ship_tree.h"
#include "windows/wallet.h"

namespace kt {

void Neocom::ready() {
    const HudWindow tree =
        PhoneShell::wanted() ? _hud._window("SHIP TREE", 712, 1300) : _hud._window("SHIP TREE", 800, 600);
    tree_win = tree.win;
    _tree_box = &_scroll_area(*tree.body, {240, 160}).add<Column>();
    wallet = &add<Wallet>(_hud);
    const HudWindow market = _hud._window("MARKET", 900, 560);
    market_win = market.win;
    market_ui = &market.body->add<MarketUI>(_hud, true);
    market_ui->expand = true;
    const HudWindow fitting = _hud._window("FITTING", 1000, 600);
    fitting_win = fitting.win;
    _hud.fitting_ui = &fitting.body->add<FittingUI>(_hud);
    _hud.fitting_ui->expand = true;
    industry = &add<IndustryUI>(_hud);
}

void Neocom::tick() {
    industry->tick();
    _tick_tree();
    wallet->tick();
    _tick_market();
}

// ---- ship tree

void Neocom::open_tree() {
    if (tree_win->visible()) return tree_win->hide();
    _tree = {};
    _hud.winbar->restore(tree_win);
}

void Neocom::refresh_tree() {
    _tree = {};
    _tick_tree();
}

Neocom::TreeState Neocom::_tree_state() const {
    const SpaceGame& game = *_hud.game;
    return {.credits = game.credits,
            .ships = game.ships.size(),
            .hulls = game.hull_history.size(),
            .licenses = game.licenses.size(),
            .trades = game.docked && !game.at_structure(),
            .system = game.current_system,
            .line = ShipTree::selected,
            .experience = game.license_xp};
}

void Neocom::_tick_tree() {
    if (!tree_win->visible()) return;
    TreeState state = _tree_state();
    if (state == _tree) return;
    _tree = std::move(state);
    _tree_box->remove_children();
    _tree_box->add<ShipTree>().build(_hud, GameData::system_region(_hud.game->current_system));
}

// ---- wallet and industry

void Neocom::open_wallet() { wallet->toggle(); }

void Neocom::open_industry() { industry->open(); }

// ---- regional market

void Neocom::open_market() {
    if (_hud.game->docked && !_hud.game->at_structure()) {
        market_win->hide();
        return _hud.winbar->restore(_hud.market_win);
    }
    if (market_win->visible()) return market_win->hide();
    _market = {};
    _hud.winbar->restore(market_win);
}

void Neocom::_tick_market() {
    const SpaceGame& game = *_hud.game;
    if (!market_win->visible()) return;
    if (game.docked && !game.at_structure()) return market_win->hide(); // the station's own takes its place
    MarketState state{game.current_system, game.ship_type, game.hull_history.size()};
    if (state == _market) return;
    _market = std::move(state);
    market_ui->refresh();
}

// ---- fitting

void Neocom::open_fitting(bool show) {
    if (!show && fitting_win->visible()) return fitting_win->hide();
    _hud.winbar->restore(fitting_win);
}

} // namespace kt
