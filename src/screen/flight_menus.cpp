/*
 * Offers orders for the frigates of the flight, for one slot in a menu of its own or for the whole
 * flight within an open menu. A slot's frigate is either out in space, where it can be commanded,
 * or stored, where it can be launched. The entries look things up again or hold references, since
 * the frigate may be lost while the menu is open.
 */
#include "screen/flight_menus.h"

#include "engine/base/text.h"
#include "game/fleet/drones.h"
#include "game/fleet/flight_frigate.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "screen/context_menu.h"
#include "screen/hud.h"
#include "screen/windows/fitting_window.h"
#include "screen/windows/info_page.h"

namespace kt {

void open_flight_menu(Hud& hud, int slot) {
    SpaceGame& game = *hud.game;
    Flights& flights = *game.flights;
    if (!flights.entry(slot)) return;
    const Ref<FlightFrigate> frigate = flights.frigate_of(slot);
    // Slots count from 0 but are shown from 1: slot 0 reads "Flight 1".
    hud.menu->begin(strf("Flight %d: %s", slot + 1, Flights::entry_label(*flights.entry(slot))));
    if (frigate) {
        const Ref<Ship> enemy = game.drones->enemy_meant();
        hud.menu->offer(strf("Attack %s", enemy ? enemy->display_name : "target"), flights.engage_refusal(enemy),
                        [&flights, enemy, frigate] { flights.engage(enemy, {frigate}); });
        hud.menu->add_item("Guard me (orbit)", [&flights, frigate] { flights.idle({frigate}); });
        hud.menu->add_item("Return to flight deck", [&flights, frigate] { flights.recall({frigate}); });
    } else {
        hud.menu->offer("Launch", game.ship_orders.command_refusal(), [&flights, slot] { flights.launch(slot); });
    }
    if (game.is_docked()) {
        hud.menu->add_item("Fit this frigate", [&hud, slot] { open_flight_fitting(hud, slot); });
        hud.menu->add_item("Unload to ship hangar", [&flights, slot] { flights.unload_frigate(slot); });
    }
    // What to show is settled at the click: the frigate in space if it still exists, else the
    // stored record. That is fetched anew by slot, and if the slot is empty by then, nothing
    // opens.
    hud.menu->add_info([&hud, &flights, slot, frigate] {
        if (ok(frigate))
            hud.info_page().show_object(*frigate);
        else if (const ShipRecord* stored = flights.entry(slot))
            hud.info_page().show_hull(stored->type, stored);
    });
    hud.menu->popup();
}

void add_flight_orders(Hud& hud) {
    Flights& flights = *hud.game->flights;
    if (flights.slots() == 0) return;
    const int out = static_cast<int>(flights.live().size());
    hud.menu->add_separator();
    // Usable while more frigates are counted than are out: with 3 counted and 2 out it is, with 2
    // and 2 it isn't.
    hud.menu->add_item(
        "Launch flight {@drones_launch}", [&flights] { flights.launch_all(); }, flights.stored_count() > out);
    hud.menu->add_item(
        "Recall flight {@drones_recall}", [&flights] { flights.recall(); }, out > 0);
}

void add_flight_items(Hud& hud, SpaceObject& object) {
    Flights& flights = *hud.game->flights;
    // With no frigate in space there is nobody to give the order to, so not even a separator is
    // added.
    if (flights.live().empty() || !hud.game->drones->attackable(&object)) return;
    hud.menu->add_separator();
    hud.menu->add_item("Flight: attack {@drones_order}",
                       [&flights, target = Ref<SpaceObject>(object)] { flights.engage(target); });
}

void open_flight_fitting(Hud& hud, int slot) {
    auto& fitting = hud.window<FittingWindow>();
    fitting.edit_flight(slot);
    fitting.open();
}

} // namespace kt
