/*
 * Puts a fleet pilot's orders into the HUD's context menu. Both entry points share add_orders:
 * open_pilot_menu begins a menu, fills it and pops it up, while add_pilot_items only appends to
 * one that its caller has begun. An item's action runs when it is picked, after these functions
 * have returned, so the lambdas keep the pilot's id and not a reference to the pilot.
 */
#include "screen/pilot_menus.h"

#include "engine/base/text.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_orders.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "game/pilot.h"
#include "screen/context_menu.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/windows/fleet_window.h"
#include "screen/windows/info_page.h"

namespace kt {

// A choice of orders, the one that holds now marked.
template <class E, class Choose>
static void add_choices(Hud& hud, std::string_view title, const ByEnum<E, OrderText>& texts, E now, Choose choose) {
    PopupMenu& menu = hud.menu->add_submenu(strf("%s: %s", title, texts[now].label));
    for (size_t i = 0; i < count_of<E>(); ++i) {
        const E choice = static_cast<E>(i);
        // The order that holds now gets the dot and is disabled, since choosing it again would
        // change nothing.
        hud.menu->add_item(
            menu, strf("%s%s", choice == now ? "● " : "    ", texts[choice].label),
            [choose, choice] { choose(choice); }, choice != now);
    }
}

// Nothing here checks the id: open_pilot_menu compares it first, and add_pilot_items looks it up
// with find.
static void add_orders(Hud& hud, int id) {
    const SpaceGame& game = *hud.game;
    Fleet& fleet = *game.fleet;
    const Pilot& pilot = fleet.pilot(id);
    const bool flown = id == game.pilot.id;
    if (!flown) {
        const std::string key = Controls::instance->spelled(strf("  ({@pilot_%d})", fleet.number_of(id)));
        hud.menu->add_item(strf("Switch to %s%s", Fleet::pilot_name(pilot), key),
                           [&fleet, id] { fleet.switch_to(id); });
        // Undocking another pilot is offered only in the system where the flown pilot is.
        if (pilot.docked && pilot.system == game.pilot.system)
            hud.menu->add_item("Undock from " + pilot.station, [&fleet, id] { fleet.undock(id); });
    }
    add_choices(hud, flown ? "When not flown" : "Order", MODES, pilot.mode,
                [&fleet, id](FleetMode mode) { fleet.set_mode(id, mode); });
    add_choices(hud, "Assist focus", FOCUS, pilot.focus,
                [&fleet, id](FleetFocus focus) { fleet.set_focus(id, focus); });
    // The orders for all have to stay last, because the function ends here when none is in space.
    if (!fleet.any_in_space()) return;
    PopupMenu& all = hud.menu->add_submenu("Order all in space here");
    for (size_t i = 0; i < count_of<FleetMode>(); ++i) {
        const auto mode = static_cast<FleetMode>(i);
        hud.menu->add_item(all, MODES[mode].label, [&fleet, mode] { fleet.order_all(mode); });
    }
}

void open_pilot_menu(Hud& hud, int id) {
    const SpaceGame& game = *hud.game;
    Fleet& fleet = *game.fleet;
    const Pilot& pilot = fleet.pilot(id);
    // The pilot handed back can be another than the one asked for; then no menu opens.
    if (pilot.id != id) return;
    hud.menu->begin(fleet.name_of(id));
    add_orders(hud, id);
    hud.menu->add_separator();
    hud.menu->add_item("Export pilot file", [&fleet, id] { fleet.export_pilot(id); });
    if (id != game.pilot.id && pilot.docked)
        hud.menu->add_item("Retire pilot...", [&hud, id] { hud.window<FleetWindow>().ask_retire(id); });
    hud.menu->add_info([&hud, ship = pilot.ship] { hud.info_page().show_owned_ship(ship); });
    hud.menu->popup();
}

void add_pilot_items(Hud& hud, const SpaceObject& object) {
    const Fleet& fleet = *hud.game->fleet;
    const auto* ship = object.as<FleetShip>();
    // Without a fleet pilot behind the object, only the player's own ship goes on, and only if the
    // fleet has others: it gets the Fleet window item but no orders.
    if (ship && fleet.find(ship->pilot_id))
        add_orders(hud, ship->pilot_id);
    else if (&object != hud.game->player || fleet.others.empty())
        return;
    hud.menu->add_item(Controls::instance->spelled("Open Fleet window ({@fleet})"),
                       [&hud] { hud.window<FleetWindow>().open(); });
    hud.menu->add_separator();
}

} // namespace kt
