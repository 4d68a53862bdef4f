#include "game/game.h"
#include "game/trade.h"
#include "screen/context_menu.h"
#include "screen/core/places.h"
#include "screen/core/window.h"
#include "screen/hud.h"
#include "screen/hud/overview.h"
#include "screen/hud/ship_panel.h"
#include "screen/hud/target_strip.h"
#include "screen/window_layout.h"
#include "screen/window_list.h"
#include "screen/windows/fitting_window.h"
#include "screen/windows/industry_window.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/market_window.h"
#include "screen/windows/ship_tree_window.h"
#include "screen/windows/station_panel.h"

namespace kt {

// ---- refreshes

void Hud::refresh_station() {
    if (!game->is_docked()) return;
    for (Window* window : _windows)
        if (window->row->only_docked()) window->renew();
    if (auto* fitting = opened<FittingWindow>()) fitting->renew();
}

void Hud::refresh_inventory() {
    if (auto* inventory = opened<InventoryWindow>()) inventory->renew();
    if (auto* fitting = opened<FittingWindow>()) fitting->renew();
    if (auto* market = opened<RegionalMarket>()) market->renew(); // which says how many the player has
    if (auto* industry = opened<IndustryWindow>()) industry->refresh_soon();
}

void Hud::refresh_ship_trees() {
    refresh_station();
    if (auto* tree = opened<ShipTreeWindow>()) tree->renew();
}

// ---- windows by name

void Hud::show_station(bool on) {
    for (Control* panel : hud_panels) panel->show();
    menu->close(); // it may offer what was there, or what another pilot has
    ship_panel->settle(); // a new ship's modules make it higher, and windows open beside it
    if (on) {
        overview->hide();
        if (auto* market = opened<RegionalMarket>(); market && !game->trade.at_structure())
            market->close(); // a station has its own
        // The station's panel leaves room for it, also while it is closed: it is wider here than in space.
        if (auto& inventory = window<InventoryWindow>(); !inventory.visible()) inventory.refresh();
        window<StationPanel>().show();
        refresh_station();
    } else {
        for (Window* window : _windows)
            if (window->row->only_docked()) window->close(); // also a minimized one
    }
    refresh_inventory(); // docked it is wider, and all windows get their places below
    target_strip->refresh();
    _refresh_in = 0; // the overview still shows what was there before
    if (places->loaded()) call_later([this] { window_layout->relayout_open(); }); // other panels are in the way now
}

void Hud::open_service(std::string_view name) {
    if (const WindowRow* row = listed_window(*this, name)) window(*row).open();
}

bool Hud::close_windows() {
    bool any = false;
    for (Window* window : open_windows()) {
        if (window->row->stays) continue;
        window->close();
        any = true;
    }
    return any;
}

} // namespace kt
