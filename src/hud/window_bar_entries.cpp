#include "core/game.h"
#include "economy/industry_ui.h"
#include "economy/orders.h"
#include "engine/base/text.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "fleet/drones.h"
#include "fleet/multibox.h"
#include "hud/combat_log.h"
#include "hud/dps_meter.h"
#include "hud/group_panel.h"
#include "hud/hud.h"
#include "hud/neocom.h"
#include "hud/overview_filters.h"
#include "hud/window_bar.h"
#include "input/controls.h"
#include "input/controls_window.h"
#include "input/gamepad.h"
#include "input/pad_help.h"
#include "raids/raids.h"
#include "windows/compare_window.h"
#include "windows/inventory_window.h"
#include "windows/ship_preview_window.h"
#include "windows/star_map.h"
#include "windows/station_panel.h"
#include "windows/wallet.h"
#include "world/missions.h"
#include "world/probe_scanner.h"

namespace kt {

std::vector<WindowBarEntry> WindowBar::_entries() const {
    std::vector<WindowBarEntry> all;
    Hud* hud = &_hud;
    SpaceGame* game = hud->game;
    Neocom* side = hud->neocom;
    const bool docked = game->docked, at_market = docked && !game->at_structure();
    // Windows that are made when they are first opened are listed before that, too.
    const auto list = [&](std::string_view name, Control* win, std::string_view tip, std::function<void()> open) {
        all.push_back({std::string(name), win, std::move(open), std::string(tip)});
    };
    const auto add = [&](std::string_view name, Control* win, std::string_view tip, std::function<void()> open) {
        if (win) list(name, win, tip, std::move(open));
    };
    const auto service = [&](std::string_view name, Control* win, std::string_view tip) {
        add(name, win, tip, [hud, name] { hud->open_service(name); });
    };

    if (docked)
        add("Station", hud->station_win, "Station services",
            [this, hud] { const_cast<WindowBar*>(this)->restore(hud->station_win); });
    add("Inventory", hud->inventory, "Cargo hold and hangar", [hud] { hud->toggle_cargo(); });
    add("Fitting", side->fitting_win, docked ? "Your ship's fitting" : "Your ship's fitting (view only until docked)",
        [side] { side->open_fitting(true); });
    if (at_market) {
        service("Market", hud->market_win, "Station market: buy and sell");
    } else {
        add("Market", side->market_win, "Regional prices (view only)", [side] { side->open_market(); });
    }
    if (docked) {
        service("Shipyard", hud->shipyard_win, "Your ships, ships for sale");
        service("Repair", hud->repair_win, "Repair your ship");
    }
    add("Ship tree", side->tree_win, "Ship lines", [side] { side->open_tree(); });
    add("Wallet", side->wallet->win, "Wallet history", [side] { side->open_wallet(); });
    if (IndustryUI* industry = side->industry)
        add("Industry", industry->win, "Industry", [industry] { industry->open(); });
    add("Missions", game->missions->win, "Agent missions (offered at high-sec stations)",
        [game] { game->missions->open(); });
    add("Market orders", game->orders->win, "Buy / sell orders at this station, your open orders",
        [game] { game->orders->open(); });
    add("Fleet", game->multibox->win, "Your pilots: switch, orders, new pilot", [game] { game->multibox->open(); });
    add("Raids", game->raids->win, "Raids: group boss fights", [game] { game->raids->open(); });
    add("Drones", game->drones->win, "Drone bay", [game] { game->drones->toggle(); });
    if (hud->starmap) add("Star map", hud->starmap->win, "Star map", [hud] { hud->toggle_map(); });
    if (hud->draggables.has("scanner"))
        add("Scanner", game->scanner, "Probe scanner", [game] { game->scanner->toggle(); });
    list("Weapon groups", GroupPanel::window(*hud), "Weapon groups (keys 1-4 fire a group)",
         [hud] { GroupPanel::toggle_window(*hud); });
    if (const auto& compare = hud->compare; compare && !compare->entries.empty())
        add("Compare", compare->win, strf("Compare %d items", compare->entries.size()),
            [compare] { compare->toggle(); });
    if (const auto& meter = game->dps_meter; meter->panel && !docked)
        all.push_back({"DPS meter", meter->panel, [meter] { meter->toggle(); }, "Damage per second in / out",
                       [meter] { return meter->enabled; }});
    list("Overview filters", hud->ov_filters->win, "Edit the overview's tabs and filters",
         [hud] { hud->ov_filters->open(); });
    add("Combat log", game->combat_log->win, "Timestamped hits, misses (and why), EWAR and kills",
        [game] { game->combat_log->open(); });
    add("Help", hud->help_win, "Pilot's handbook", [hud] { hud->toggle_help(); });
    ControlsWindow* controls = Controls::instance->window;
    list("Controls", controls ? controls->win : nullptr, "Rebind every key and controller button",
         [hud] { Controls::instance->open_window(*hud); });
    if (const Gamepad* pad = Gamepad::instance)
        list("Controller", pad->help->window(), "Controller layout", [pad] { pad->help->toggle(); });
    if (const auto& preview = hud->preview; preview && !preview->hull_id.empty())
        add("Ship preview", preview->win, strf("3D ship preview: %s", preview->title->text()),
            [preview] { preview->open(); });
    _add_extra(all);
    return all;
}

} // namespace kt
