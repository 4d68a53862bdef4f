/*
 * Keeps the station's windows up to date, opens them by the name of a service and writes the texts
 * about the player's own structure. Refreshes reach the windows that are open at the moment and
 * pass over the rest. Docking and undocking both go through show_station(), which swaps the panels
 * and then refreshes what remains.
 */
#include "core/game.h"
#include "core/structures.h"
#include "economy/industry_window.h"
#include "economy/market_window.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "hud/hud.h"
#include "hud/overview.h"
#include "hud/widgets.h"
#include "hud/window.h"
#include "hud/window_bar.h"
#include "hud/window_layout.h"
#include "windows/fitting_window.h"
#include "windows/inventory_window.h"
#include "windows/ship_tree_window.h"
#include "windows/station_panel.h"

namespace kt {

// ---- refreshes

void Hud::refresh_station() {
    if (!game->docked) return;
    station_win->refresh();
    if (auto* market = opened<StationMarket>()) market->renew();
    if (auto* fitting = opened<FittingWindow>()) fitting->renew();
}

// A Window knows how to refresh itself. The three station panels are refreshed together, and for
// other controls nothing happens.
void Hud::refresh_service(Control& win) {
    if (auto* window = win.as<Window>()) return window->refresh();
    if (&win == station_win || &win == shipyard_win || &win == repair_win)
        refresh_station();
}

void Hud::refresh_inventory() {
    if (auto* inventory = opened<InventoryWindow>()) inventory->renew();
    if (auto* fitting = opened<FittingWindow>()) fitting->renew();
}

void Hud::refresh_ship_trees() {
    // Returns at once in space, where an open ship tree still has to be refreshed by the line
    // below.
    refresh_station();
    if (auto* tree = opened<ShipTreeWindow>()) tree->refresh();
}

// ---- windows by name

void Hud::show_station(bool on) {
    for (Control* panel : hud_panels) panel->show();
    if (on) {
        overview->hide();
        if (!game->at_structure()) winbar->close(opened<RegionalMarket>()); // the station has its own
        station_win->show();
        refresh_station();
    } else {
        // Also those that are minimized: the window bar lists none of them in space.
        winbar->close(made<StationMarket>());
        for (Control* win : std::initializer_list<Control*>{shipyard_win, repair_win, station_win}) winbar->close(win);
        refresh_inventory();
    }
    _update_targets();
    _refresh_in = 0; // the overview still shows what was there before
    if (layout_loaded()) call_later([this] { wlay->relayout_open(); }); // other panels are in the way now
}

void Hud::open_service(std::string_view name) {
    if (name == "Fitting") return window<FittingWindow>().open();
    if (name == "Market") return game->docked ? window<StationMarket>().open() : window<RegionalMarket>().open();
    // Fitting and the market are handled above because they also open in space; what follows needs
    // a dock.
    if (!game->docked) return;
    if (name == "Industry") return window<IndustryWindow>().open();
    // Any name not matched so far ends at the repair window, so a new service needs its own line
    // above this one.
    winbar->restore(name == "Shipyard" ? shipyard_win : repair_win);
}

// With just the station window open this returns false, so the caller can tell that nothing was
// closed.
bool Hud::close_windows() {
    bool any = false;
    for (Control* win : open_windows()) {
        if (win == station_win) continue; // it leads to all others
        winbar->close(win);
        any = true;
    }
    return any;
}

// ---- texts of the station

void Hud::_structure_info(Node& parent) {
    const StructureDef* structure = Structures::def_of(game->docked_station.get());
    // Null at a place that isn't a structure with a definition; the panel then gets no extra
    // lines.
    if (!structure) return;
    _header(parent, "YOUR " + to_upper(structure->name));
    _row(parent, structure->desc, C_GOLD);
    _row(parent, "There is no NPC market here: buy and sell modules and ships at an NPC station.", C_DIM);
    if (structure->ore_rate <= 0) _row(parent, "No ore buyer at this structure.", C_DIM);
    _row(parent, "");
}

} // namespace kt
