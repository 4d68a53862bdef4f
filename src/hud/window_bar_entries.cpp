/*
 * Builds the window bar's list of rows afresh at each call. Three helpers append to one vector in
 * turn, for the place, the managers and the tools, and _add_extra gets it last, with their rows
 * already in it; the order of these calls is the order of the rows. A row pairs a window pointer,
 * which may be null, with a closure that runs on demand. The closures hold references and pointers
 * into the HUD and the game, so a row must not outlive them.
 */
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

using Entries = std::vector<WindowBarEntry>;
using Run = std::function<void()>;

// Without a window there is no row.
static void add(Entries& to, std::string_view name, Control* win, std::string_view tip, Run open) {
    // A null window drops the row silently, so callers can pass a pointer without checking it
    // first. `on` stays empty in such a row.
    if (win) to.push_back({std::string(name), win, std::move(open), std::string(tip)});
}

// A window that is made when it is first opened is listed before that, too.
static void add_always(Entries& to, std::string_view name, Control* win, std::string_view tip, Run open) {
    // A null `win` goes into the row as it is, so whoever reads the entries has to check it before
    // use.
    to.push_back({std::string(name), win, std::move(open), std::string(tip)});
}

// What belongs to the place where the player is, and what is open anywhere.
static void add_services(Entries& to, Hud& hud) {
    Neocom& side = *hud.neocom;
    // Both are read once, so names and tips tell the state at the time of this call. The list has
    // to be made again after docking or undocking.
    const bool docked = hud.game->docked, at_structure = hud.game->at_structure();
    const auto service = [&](std::string_view name, Control* win, std::string_view tip) {
        // The closure keeps `name` as a view, not as a copy. That holds because the callers below
        // pass string literals, which live as long as the program; a name put together at run time
        // would dangle. The same text is the row's name and the key for open_service, so changing
        // one changes the other.
        add(to, name, win, tip, [&hud, name] { hud.open_service(name); });
    };
    if (docked)
        add(to, "Station", hud.station_win, "Station services", [&hud] { hud.winbar->restore(hud.station_win); });
    add(to, "Inventory", hud.inventory, "Cargo hold and hangar", [&hud] { hud.toggle_cargo(); });
    add(to, "Fitting", side.fitting_win,
        docked ? "Your ship's fitting" : "Your ship's fitting (view only until docked)",
        [&side] { side.open_fitting(true); });
    if (docked)
        service("Market", hud.market_win,
                at_structure ? "What you have at your structure, and its ore buyer" : "Station market: buy and sell");
    // In space this gives one row, "Market", for the regional window. Docked at a station only the
    // service above is listed as "Market". Docked at a structure both are listed, so this one is
    // called "Regional prices" to keep the two names apart.
    if (!docked || at_structure)
        add(to, docked ? "Regional prices" : "Market", side.market_win, "Regional prices (view only)",
            [&side] { side.open_market(); });
    if (docked) {
        service("Shipyard", hud.shipyard_win, "Your ships, ships for sale");
        service("Repair", hud.repair_win, "Repair your ship");
    }
    add(to, "Ship tree", side.tree_win, "Ship lines", [&side] { side.open_tree(); });
    // The wallet object itself must exist by now, as must the industry object below; only their
    // `win` may be null, and then the row is left out.
    add(to, "Wallet", side.wallet->win, "Wallet history", [&side] { side.open_wallet(); });
    add(to, "Industry", side.industry->win, "Industry", [&side] { side.open_industry(); });
}

static void add_managers(Entries& to, Hud& hud) {
    SpaceGame& game = *hud.game;
    // The window pointer is read now, but the closure looks up the manager again when it runs.
    add(to, "Missions", game.missions->win, "Agent missions (offered at high-sec stations)",
        [&game] { game.missions->open(); });
    add(to, "Market orders", game.orders->win, "Buy / sell orders at this station, your open orders",
        [&game] { game.orders->open(); });
    add(to, "Fleet", game.multibox->win, "Your pilots: switch, orders, new pilot", [&game] { game.multibox->open(); });
    add(to, "Raids", game.raids->win, "Raids: group boss fights", [&game] { game.raids->open(); });
    add(to, "Drones", game.drones->win, "Drone bay", [&game] { game.drones->toggle(); });
    add(to, "Star map", hud.starmap->win, "Star map", [&hud] { hud.toggle_map(); });
    add(to, "Scanner", game.scanner, "Probe scanner", [&game] { game.scanner->toggle(); });
}

static void add_tools(Entries& to, Hud& hud) {
    SpaceGame& game = *hud.game;
    add_always(to, "Weapon groups", GroupPanel::window(hud), "Weapon groups (keys 1-4 fire a group)",
               [&hud] { GroupPanel::toggle_window(hud); });
    // The row is there only while something is being compared. The number in the tip is counted
    // now: three entries give "Compare 3 items".
    if (CompareWindow* compare = hud.compare; compare && !compare->entries.empty())
        add(to, "Compare", compare->win, strf("Compare %d items", compare->entries.size()),
            [compare] { compare->toggle(); });
    // This row is put together by hand because the add helpers have no parameter for `on`, which
    // reports whether the meter is enabled.
    if (DPSMeter* meter = game.dps_meter; !game.docked)
        to.push_back({"DPS meter", meter->panel, [meter] { meter->toggle(); }, "Damage per second in / out",
                      [meter] { return meter->enabled; }});
    add_always(to, "Overview filters", hud.ov_filters->win, "Edit the overview's tabs and filters",
               [&hud] { hud.ov_filters->open(); });
    add(to, "Combat log", game.combat_log->win, "Timestamped hits, misses (and why), EWAR and kills",
        [&game] { game.combat_log->open(); });
    add(to, "Help", hud.help_win, "Pilot's handbook", [&hud] { hud.toggle_help(); });
    // The object that owns the window may not exist yet. The row then carries a null window, and
    // open_window gets the HUD to work with.
    ControlsWindow* controls = Controls::instance->window;
    add_always(to, "Controls", controls ? controls->win : nullptr, "Rebind every key and controller button",
               [&hud] { Controls::instance->open_window(hud); });
    if (const Gamepad* pad = Gamepad::instance)
        add_always(to, "Controller", pad->help->window(), "Controller layout", [pad] { pad->help->toggle(); });
    // Without a hull to show there is no row. The tip copies the preview's title as it reads now.
    if (ShipPreviewWindow* preview = hud.preview; preview && !preview->hull_id.empty())
        add(to, "Ship preview", preview->win, strf("3D ship preview: %s", preview->title->text()),
            [preview] { preview->open(); });
}

std::vector<WindowBarEntry> WindowBar::_entries() const {
    Entries entries;
    add_services(entries, _hud);
    add_managers(entries, _hud);
    add_tools(entries, _hud);
    _add_extra(entries);
    return entries;
}

} // namespace kt
