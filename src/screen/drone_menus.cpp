/*
 * Fills the shared context menu with orders for drones, either as a menu of its own or as more
 * entries in one that is already open. What is offered is decided when the menu is built, from the
 * state of the bay, the drones in space and the current target, while the orders run later, when
 * an entry is clicked. The entries therefore carry their own copies of ids, counts and references.
 * The two functions that extend an open menu add the entries of the flight first.
 */
#include "screen/drone_menus.h"

#include "engine/base/text.h"
#include "game/fleet/drone.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/ships.h"
#include "game/stores.h"
#include "screen/context_menu.h"
#include "screen/flight_menus.h"
#include "screen/hud.h"
#include "screen/keys/key_actions.h"
#include "screen/windows/info_page.h"
#include "sim/asteroid.h"

// A menu may stay open while drones die: it holds them weakly.
namespace kt {

void open_bay_menu(Hud& hud, std::string_view drone) {
    // A copy, because the entries run after this call, when the text behind the view may be gone.
    const std::string id(drone);
    SpaceGame& game = *hud.game;
    Drones& drones = *game.drones;
    const long long count = game.flown().drones.get(id);
    if (count <= 0) return;
    // Builds the action for an entry without running it. The number is fixed at this point:
    // "Unload all" on a stack of 5 asks for 5, whatever the bay holds by then.
    const auto move = [&game, id](Store to, long long number) {
        return [&game, id, to, number] { game.stores.move(Store::DRONES, to, id, number); };
    };
    hud.menu->begin(strf("%s  x%d", GameData::item_name(id), count));
    if (game.is_docked()) {
        hud.menu->add_item("Unload all to hangar", move(Store::HANGAR, count));
        hud.menu->add_item("Unload 1 to hangar", move(Store::HANGAR, 1));
    } else {
        hud.menu->add_item("Launch 1", [&drones, id] { drones.launch(id); });
        if (count > 1)
            hud.menu->add_item(strf("Launch all %d", count), [&drones, id, count] { drones.launch(id, count); });
        hud.menu->add_item("Move to cargo hold", move(Store::HOLD, count));
    }
    hud.menu->add_info([&hud, id] { hud.info_page().show_item(id); });
    hud.menu->popup();
}

void open_drone_menu(Hud& hud, const std::vector<Ship*>& ships) {
    Drones& drones = *hud.game->drones;
    Drones::List chosen;
    // Ships that are gone and those that aren't drones drop out; if nobody is left, no menu opens.
    for (Ship* ship : ships)
        if (auto* drone = ok(ship) ? ship->as<Drone>() : nullptr) chosen.emplace_back(drone);
    if (chosen.empty()) return;
    // One drone of a fitting role is enough. With a combat and a mining drone chosen, both
    // "Engage" and "Mine" appear, and each order is given to both drones.
    const auto any = [&](std::initializer_list<DroneRole> roles) {
        return std::ranges::any_of(
            chosen, [&](const auto& drone) { return std::ranges::find(roles, drone->role()) != roles.end(); });
    };
    const Ref<SpaceObject> target = drones.order_target();
    hud.menu->begin(chosen.size() == 1 ? chosen[0]->display_name : strf("%d drones", chosen.size()));
    if (any({DroneRole::COMBAT, DroneRole::EWAR})) {
        // May be null. The entry then reads "Engage target", and the refusal decides whether it
        // can be used.
        const Ref<Ship> enemy = drones.enemy_meant();
        hud.menu->offer(strf("Engage %s {@drones_order}", enemy ? enemy->display_name : "target"),
                        drones.engage_refusal(enemy), [&drones, enemy, chosen] { drones.engage(enemy, chosen); });
    }
    if (any({DroneRole::MINING})) {
        const Refusal no_rock = Drones::mine_refusal(target);
        hud.menu->offer(strf("Mine %s {@drones_order}", no_rock ? "asteroid" : "this asteroid"), no_rock,
                        [&drones, target, chosen] { drones.mine(target, chosen); });
    }
    hud.menu->add_item("Return to drone bay", [&drones, chosen] { drones.recall(chosen); });
    hud.menu->add_item("Return and orbit me", [&drones, chosen] { drones.idle(chosen); });
    // Left out when several drones are chosen and they are all that are out, as the first entry
    // then does the same: 3 of 3 hides it, 2 of 3 shows it.
    if (chosen.size() == 1 || chosen.size() < drones.live().size()) {
        hud.menu->add_separator();
        hud.menu->add_item("Return all drones {@drones_recall}", [&drones] { drones.recall(); });
    }
    if (chosen.size() == 1)
        hud.menu->add_info([&hud, drone = chosen[0]] {
            // The drone may have died since the menu opened.
            if (ok(drone)) hud.info_page().show_object(*drone);
        });
    hud.menu->popup();
}

void add_drone_orders(Hud& hud) {
    add_flight_orders(hud);
    Drones& drones = *hud.game->drones;
    // Drones still in space can be called back even if the current ship has no bay.
    if (drones.bay_capacity() <= 0 && drones.live().empty()) return;
    hud.menu->add_separator();
    hud.menu->add_item(
        "Launch all drones {@drones_launch}", [&drones] { drones.launch_all(); }, drones.bay_count() > 0);
    hud.menu->add_item(
        "Return all drones {@drones_recall}", [&drones] { drones.recall(); }, !drones.live().empty());
    hud.menu->add_item("Drones window {@drones_window}", [&hud] { run_key_action(hud, "drones_window"); });
}

void add_drone_items(Hud& hud, SpaceObject& object) {
    add_flight_items(hud, object);
    Drones& drones = *hud.game->drones;
    const Ref<SpaceObject> target = object;
    // Attacking comes first: an object gets the mining entry only if the entry to engage it wasn't
    // offered.
    if (drones.attackable(&object) && (drones.has_kind(DroneRole::COMBAT) || drones.has_kind(DroneRole::EWAR))) {
        hud.menu->add_separator();
        hud.menu->add_item("Drones: engage {@drones_order}", [&drones, target] { drones.engage(target); });
    } else if (object.as<Asteroid>() && drones.has_kind(DroneRole::MINING)) {
        hud.menu->add_separator();
        hud.menu->add_item("Mining drones: mine this {@drones_order}", [&drones, target] { drones.mine(target); });
    }
}

} // namespace kt
