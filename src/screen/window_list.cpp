/*
 * Keeps one table that describes what can be opened from the HUD: how each window is made, how
 * large it is, where it goes, what is usually open beside it, and when it is offered. Conditions
 * and changing tips are functions that take the Hud and read the game at the moment they are
 * called, so the table itself never changes once it is built. Lookups go either by name, where the
 * present state decides between rows of the same name, or by place key, where it plays no part.
 * WindowLayout uses the keys to find a window's usual neighbours.
 */
#include "screen/window_list.h"

#include <algorithm>

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/trade.h"
#include "screen/core/window.h"
#include "screen/hud.h"
#include "screen/hud/dps_meter.h"
#include "screen/pad/gamepad.h"
#include "screen/windows/add_pilot_window.h"
#include "screen/windows/combat_log_window.h"
#include "screen/windows/compare_window.h"
#include "screen/windows/controls_window.h"
#include "screen/windows/drones_window.h"
#include "screen/windows/fitting_window.h"
#include "screen/windows/fleet_window.h"
#include "screen/windows/handbook.h"
#include "screen/windows/industry_window.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/market_window.h"
#include "screen/windows/mission_window.h"
#include "screen/windows/orders_window.h"
#include "screen/windows/overview_editor.h"
#include "screen/windows/pad_help.h"
#include "screen/windows/probe_scanner.h"
#include "screen/windows/raids_window.h"
#include "screen/windows/repair_window.h"
#include "screen/windows/ship_preview_window.h"
#include "screen/windows/ship_tree_window.h"
#include "screen/windows/shipyard.h"
#include "screen/windows/star_map.h"
#include "screen/windows/station_panel.h"
#include "screen/windows/wallet.h"
#include "screen/windows/weapon_groups_window.h"

namespace kt {

// Rows refer to this very function, and `only_docked` recognises them by it. A lambda with the
// same condition would list the window at the same times but no longer count there.
static bool docked(Hud& hud) { return hud.game->is_docked(); }
static bool in_space(Hud& hud) { return !docked(hud); }
// The trade is asked only while docked, as the first condition ends the test in space.
static bool at_structure(Hud& hud) { return docked(hud) && hud.game->trade.at_structure(); }

// The fitting row has no condition of its own, so this tip has to serve in space as well as
// docked.
static std::string fitting_tip(Hud& hud) {
    return hud.game->is_docked() ? "Your ship's fitting" : "Your ship's fitting (view only until docked)";
}
// Its row is listed only while docked, so it has to tell apart just a structure and a station.
static std::string market_tip(Hud& hud) {
    return hud.game->trade.at_structure() ? "What you have at your structure, and its ore buyer"
                                          : "Station market: buy and sell";
}
// Two things can be missing: the window, which is null until it has been made, and a hull in it.
// Both are checked, so that the row appears only when there is something to show.
static bool previews(Hud& hud) {
    const auto* preview = hud.made<ShipPreviewWindow>();
    return preview && !preview->hull_id.empty();
}
static bool compares(Hud& hud) {
    const auto* comparison = hud.made<CompareWindow>();
    return comparison && !comparison->entries.empty();
}
// Call it only while `previews` holds: the window is used here without a check for null.
static std::string preview_tip(Hud& hud) {
    return strf("3D ship preview: %s", hud.made<ShipPreviewWindow>()->heading());
}
// Like the tip above it relies on its row's condition, here `compares`, for the window to exist.
static std::string compare_tip(Hud& hud) {
    return "Compare " + counted(std::ssize(hud.made<CompareWindow>()->entries), "item");
}

// Members that a row doesn't name keep their defaults. The texts in `beside` are place keys, and
// WindowLayout uses the row found for one without checking for null, so each must match a row:
// whoever changes the title "INDUSTRY" must also change "win_INDUSTRY" in the inventory's row. The
// two rows named "Market" have opposite conditions, so just one of them is offered at a time. The
// DPS meter has no `make`, since it is switched by `flip` and read by `is_on`.
static std::vector<WindowRow> make_rows() {
    using enum HomeX;
    using HomeY::TOP, HomeY::BOTTOM;
    // clang-format off
    return {
        {.name = "Station", .title = "STATION", .make = make_window<StationPanel>, .size = {0, 180},
         .home = {LEFT, TOP}, .beside = {"inventory"}, .stays = true, .tip = "Station services", .listed = docked,
         .saved_as = "station"},
        {.name = "Inventory", .title = "INVENTORY", .make = make_window<InventoryWindow>, .size = {0, 600},
         .home = {EDGE, TOP}, .beside = {"station", "win_MARKET", "win_INDUSTRY"}, .action = "cargo",
         .tip = "Cargo hold and hangar", .saved_as = "inventory"},
        {.name = "Fitting", .title = "FITTING", .make = make_window<FittingWindow>, .size = {1000, 600},
         .tip_now = fitting_tip},
        {.name = "Market", .title = "STATION MARKET", .make = make_window<StationMarket>, .size = {900, 580},
         .tip_now = market_tip, .listed = docked},
        {.name = "Market", .title = "MARKET", .make = make_window<RegionalMarket>, .size = {900, 560},
         .home = {LEFT, TOP}, .beside = {"inventory"}, .tip = "Regional prices (view only)", .listed = in_space},
        {.name = "Regional prices", .title = "MARKET", .make = make_window<RegionalMarket>, .size = {900, 560},
         .home = {LEFT, TOP}, .beside = {"inventory"}, .tip = "Regional prices (view only)", .listed = at_structure},
        {.name = "Shipyard", .title = "SHIPYARD", .make = make_window<Shipyard>, .size = {820, 600},
         .tip = "Your ships, ships for sale", .listed = docked},
        {.name = "Repair", .title = "REPAIR", .make = make_window<RepairWindow>, .size = {460, 260},
         .tip = "Repair your ship", .listed = docked},
        {.name = "Ship tree", .title = "SHIP TREE", .make = make_window<ShipTreeWindow>, .size = {800, 600},
         .home = {CENTER, TOP}, .action = "ship_tree", .tip = "Ship lines"},
        {.name = "Wallet", .title = "WALLET", .make = make_window<Wallet>, .size = {560, 520}, .home = {RIGHT, TOP},
         .action = "wallet", .tip = "Wallet history"},
        {.name = "Industry", .title = "INDUSTRY", .make = make_window<IndustryWindow>, .size = {860, 600},
         .home = {LEFT, TOP}, .beside = {"inventory"}, .action = "industry", .tip = "Industry"},
        {.name = "Missions", .title = "MISSIONS", .make = make_window<MissionWindow>, .size = {540, 520},
         .home = {RIGHT, TOP}, .beside = {"station"}, .tip = "Agent missions (offered at high-sec stations)"},
        {.name = "Market orders", .title = "MARKET ORDERS", .make = make_window<OrdersWindow>, .size = {900, 580},
         .home = {RIGHT, TOP}, .beside = {"station"}, .tip = "Buy / sell orders at this station, your open orders"},
        {.name = "Fleet", .title = "FLEET", .make = make_window<FleetWindow>, .size = {640, 480}, .action = "fleet",
         .tip = "Your pilots: switch, orders, new pilot"},
        {.title = "ADD PILOT", .make = make_window<AddPilotWindow>, .size = {580, 500}},
        {.name = "Raids", .title = "RAIDS", .make = make_window<RaidsWindow>, .size = {600, 640}, .action = "raids",
         .tip = "Raids: group boss fights"},
        {.name = "Drones", .title = "DRONES", .make = make_window<DronesWindow>, .size = {310, 500},
         .home = {RIGHT, BOTTOM}, .action = "drones_window", .tip = "Drone bay", .saved_as = "drones"},
        {.name = "Star map", .title = "STAR MAP", .make = make_window<StarMap>, .size = {1180, 790}, .action = "map",
         .tip = "Star map"},
        {.name = "Scanner", .title = "PROBE SCANNER", .make = make_window<ProbeScanner>, .size = {960, 600},
         .action = "scanner", .tip = "Probe scanner", .saved_as = "scanner"},
        {.name = "Weapon groups", .title = "WEAPON GROUPS", .make = make_window<WeaponGroupsWindow>, .size = {330, 420},
         .home = {RIGHT, TOP}, .tip = "Weapon groups: one button for several weapons"},
        {.name = "Compare", .title = "COMPARE", .make = make_window<CompareWindow>, .size = {820, 520},
         .home = {LEFT, TOP}, .beside = {"win_SHOW INFO"}, .tip_now = compare_tip, .listed = compares},
        {.name = "DPS meter", .action = "dps", .tip = "Damage per second in / out", .listed = in_space,
         .flip = [](Hud& hud) { hud.dps_meter->toggle(); },
         .is_on = [](Hud& hud) { return hud.dps_meter->enabled; }},
        {.name = "Overview filters", .title = "OVERVIEW FILTERS", .make = make_window<OverviewEditor>,
         .size = {600, 500}, .tip = "Edit the overview's tabs and filters"},
        {.name = "Combat log", .title = "COMBAT LOG", .make = make_window<CombatLogWindow>, .size = {700, 440},
         .home = {RIGHT, BOTTOM}, .beside = {"drones"}, .tip = "Timestamped hits, misses (and why), EWAR and kills"},
        {.name = "Help", .title = "PILOT'S HANDBOOK", .make = make_window<Handbook>, .size = {640, 560},
         .action = "help", .tip = "Pilot's handbook"},
        {.name = "Controls", .title = "CONTROLS", .make = make_window<ControlsWindow>, .size = {760, 640},
         .action = "controls", .tip = "Rebind every key and controller button"},
        {.name = "Controller", .title = "CONTROLLER", .make = make_window<PadHelp>, .size = {640, 560},
         .tip = "Controller layout", .listed = [](Hud&) { return Gamepad::instance != nullptr; }},
        {.name = "Ship preview", .title = "SHIP PREVIEW", .make = make_window<ShipPreviewWindow>, .size = {460, 440},
         .home = {RIGHT, BOTTOM}, .tip_now = preview_tip, .listed = previews},
        // Made by Hud::show_page, one for each page.
        {.title = "SHOW INFO", .size = {500, 510}, .home = {RIGHT, TOP}, .beside = {"win_COMPARE"}},
    };
    // clang-format on
}

// The rows are built on the first call and live until the program ends, so spans and row pointers
// handed out stay valid.
std::span<const WindowRow> window_list() {
    static const std::vector<WindowRow> ROWS = make_rows();
    return ROWS;
}

// The row with `saved_as` "drones" gives "drones"; the one titled "FLEET" has none and gives
// "win_FLEET". Changing a title therefore changes the key of a row without `saved_as`.
std::string WindowRow::place_key() const { return std::string(saved_as.empty() ? strf("win_%s", title) : saved_as); }

// Compares which function is set and doesn't call it, so no Hud is needed. "Repair" gives true;
// "Regional prices" gives false, although `at_structure` also demands a docked ship.
bool WindowRow::only_docked() const { return listed == docked; }

// Null if no row has that name or none of that name is offered now. "Market" leads to the
// station's market while docked and to the regional one in space.
const WindowRow* listed_window(Hud& hud, std::string_view name) {
    const auto rows = window_list();
    const auto found =
        std::ranges::find_if(rows, [&](const WindowRow& row) { return row.name == name && row.is_listed(hud); });
    return found == rows.end() ? nullptr : &*found;
}

// Finds a row whether or not it is offered now, so callers check `listed` themselves. Both rows
// titled "MARKET" share the key "win_MARKET", and the first, the one for space, is returned. Null
// for keys of fixed panels such as "winbar", which have no row.
const WindowRow* window_row(std::string_view key) {
    const auto rows = window_list();
    const auto found = std::ranges::find_if(rows, [&](const WindowRow& row) { return row.place_key() == key; });
    return found == rows.end() ? nullptr : &*found;
}

} // namespace kt
