/*
 * Fills the menus for drones in the bay, for drones in space, for the player's ship and for an
 * object that was clicked. Each entry pairs a text with an action that runs later, when the player
 * picks it, so actions carry their own copies of ids, counts and lists. What was true when the
 * menu opened decides what is offered; the commands behind the entries check again. In the menus
 * of ship and object, the flight adds its entries first.
 */
#include "engine/base/text.h"
#include "game/core/game.h"
#include "game/fleet/drone.h"
#include "game/fleet/drones.h"
#include "game/fleet/flights.h"
#include "screen/hud/hud.h"
#include "screen/keys/key_actions.h"
#include "screen/windows/info_page.h"
#include "sim/asteroid.h"

// What drones add to menus. A menu may stay open while they die: it holds them weakly.
namespace kt {

void Drones::bay_menu(std::string_view drone) {
    // The actions outlive this call, and the view might not, so they hold a string of their own.
    const std::string id(drone);
    const long long count = game.drone_bay.get(id);
    if (count <= 0) return;
    Hud& hud = *game.hud;
    const auto move = [this, id](std::string_view to, long long number) {
        // The view in `to` is kept as it is, which works because the callers below pass literals.
        return [this, id, to, number] { game.move_item("drones", to, id, number); };
    };
    hud._menu_begin(strf("%s  x%d", GameData::item_name(id), count));
    if (game.docked) {
        hud._menu_item("Unload all to hangar", move("hangar", count));
        hud._menu_item("Unload 1 to hangar", move("hangar", 1));
    } else {
        hud._menu_item("Launch 1", [this, id] { launch(id); });
        // The count is that of the moment when the menu opened. If the bay holds fewer by then,
        // launch() stops at the first refusal.
        if (count > 1) hud._menu_item(strf("Launch all %d", count), [this, id, count] { launch(id, count); });
        hud._menu_item("Move to cargo hold", move("cargo", count));
    }
    hud._menu_info([&hud, id] { hud.info_page().show_item(id); });
    hud._menu_popup();
}

void Drones::drone_menu(const std::vector<Ship*>& chosen) {
    List drones;
    // The selection may hold ships that are gone and ships that are no drones; both are left out.
    for (Ship* ship : chosen)
        if (auto* drone = ok(ship) ? ship->as<Drone>() : nullptr) drones.emplace_back(drone);
    if (drones.empty()) return;
    const auto any = [&](std::initializer_list<DroneRole> roles) {
        return std::ranges::any_of(
            drones, [&](const auto& drone) { return std::ranges::find(roles, drone->role()) != roles.end(); });
    };
    const Ref<SpaceObject> target = _order_target();
    Hud& hud = *game.hud;
    hud._menu_begin(drones.size() == 1 ? drones[0]->display_name : strf("%d drones", drones.size()));
    if (any({DroneRole::COMBAT, DroneRole::EWAR})) {
        // Null when the target can't be fought: the entry then reads "Engage target" and gets a
        // false condition.
        const Ship* ship = enemy(target);
        hud._menu_item(
            strf("Engage %s {@drones_order}", ship ? ship->display_name : "target"),
            [this, target, drones] { engage(target, drones); }, ship);
    }
    if (any({DroneRole::MINING})) {
        const bool rock = target && target->as<Asteroid>();
        hud._menu_item(
            strf("Mine %s {@drones_order}", rock ? "this asteroid" : "asteroid"),
            [this, target, drones] { mine(target, drones); }, rock);
    }
    hud._menu_item("Return to drone bay", [this, drones] { recall(drones); });
    hud._menu_item("Return and orbit me", [this, drones] { idle(drones); });
    // Offered when it would do more than the entry above: for 3 chosen of 5, but not for 5 of 5. A
    // single drone gets it in any case.
    if (drones.size() == 1 || drones.size() < live().size()) {
        hud._menu_sep();
        hud._menu_item("Return all drones {@drones_recall}", [this] { recall(); });
    }
    if (drones.size() == 1)
        hud._menu_info([&hud, drone = drones[0]] {
            // The drone may have died since the menu opened.
            if (ok(drone)) hud.info_page().show_object(*drone);
        });
    hud._menu_popup();
}

void Drones::ship_menu_items() {
    game.flights->ship_menu_items();
    // Drones in space are enough to go on, so that they can be called back even without a bay.
    if (bay_capacity() <= 0 && live().empty()) return;
    Hud& hud = *game.hud;
    hud._menu_sep();
    hud._menu_item(
        "Launch all drones {@drones_launch}", [this] { launch_all(); }, bay_count() > 0);
    hud._menu_item(
        "Return all drones {@drones_recall}", [this] { recall(); }, !live().empty());
    hud._menu_item("Drones window {@drones_window}", [this] { run_key_action(game, "drones_window"); });
}

void Drones::context_items(SpaceObject& object) {
    game.flights->context_items(object);
    const Ref<SpaceObject> target = object;
    Hud& hud = *game.hud;
    // At most one of the two entries appears. An enemy without fighting drones in space falls
    // through to the asteroid test.
    if (enemy(&object) && (has_kind(DroneRole::COMBAT) || has_kind(DroneRole::EWAR))) {
        hud._menu_sep();
        hud._menu_item("Drones: engage {@drones_order}", [this, target] { engage(target); });
    } else if (object.as<Asteroid>() && has_kind(DroneRole::MINING)) {
        hud._menu_sep();
        hud._menu_item("Mining drones: mine this {@drones_order}", [this, target] { mine(target); });
    }
}

} // namespace kt
