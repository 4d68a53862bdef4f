/*
 * Builds the regional market window once in ready, toggles it in open_market and redraws it in
 * tick when system, hull or hull count differ from the last drawing. At an NPC station the
 * station's market replaces it.
 */
#include "hud/neocom.h"

#include "core/game.h"
#include "economy/market_ui.h"
#include "engine/ui/panel.h"
#include "hud/hud.h"
#include "hud/window_bar.h"

namespace kt {

void Neocom::ready() {
    const HudWindow market = _hud._window("MARKET", 900, 560);
    market_win = market.win;
    market_ui = &market.body->add<MarketUI>(_hud, true);
    market_ui->expand = true;
}

void Neocom::open_market() {
    if (_hud.game->docked && !_hud.game->at_structure()) {
        market_win->hide();
        return _hud.winbar->restore(_hud.market_win);
    }
    if (market_win->visible()) return market_win->hide();
    // An emptied state differs from the game's, so the next tick draws the reopened window afresh.
    _market = {};
    _hud.winbar->restore(market_win);
}

void Neocom::tick() {
    const SpaceGame& game = *_hud.game;
    if (!market_win->visible()) return;
    if (game.docked && !game.at_structure()) return market_win->hide(); // the station's own takes its place
    MarketState state{game.current_system, game.ship_type, game.hull_history.size()};
    if (state == _market) return;
    _market = std::move(state);
    market_ui->refresh();
}

} // namespace kt
