/*
 * Builds the context menus for the ship the player flies and for any owned ship by its uid. Each
 * begins the HUD's menu, appends items and ends with popup, so the static helpers that add items
 * belong between those two calls. Refusals are asked for while the menu is built, whereas an
 * action runs only when its item is picked. By then the function has returned, so the lambdas keep
 * uids and not pointers to ships.
 */
#include "screen/ship_menus.h"

#include "engine/base/text.h"
#include "engine/ui/dialog.h"
#include "game/core/figures.h"
#include "game/core/module_orders.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/structures.h"
#include "game/travel.h"
#include "screen/context_menu.h"
#include "screen/drone_menus.h"
#include "screen/hud.h"
#include "screen/windows/info_page.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/probe_scanner.h"
#include "screen/windows/questions.h"
#include "screen/windows/star_map.h"
#include "sim/ship.h"

namespace kt {

// ---- the flown ship

static void add_steering_orders(Hud& hud) {
    // The lambdas outlive this function. Capturing this reference is fine, as it leads to the game
    // itself and not to a local variable.
    SpaceGame& game = *hud.game;
    hud.menu->add_item("Stop ship {@stop}", [&game] { game.ship_orders.stop(); });
    hud.menu->add_item("Full speed", [&game] { game.ship_orders.set_speed(1); });
    hud.menu->add_item("Half speed", [&game] { game.ship_orders.set_speed(0.5); });
    hud.menu->add_separator();
    if (!game.player->locked.empty()) hud.menu->add_item("Unlock all targets", [&game] { unlock_all(game); });
    hud.menu->add_item("Deactivate all modules", [&game] { deactivate_all(game); });
    hud.menu->add_separator();
    // While the autopilot is on, the item stays enabled so that it can be turned off. Turning it
    // on takes a route of at least two entries; with one, the item is grey.
    hud.menu->add_item(
        game.travel.autopilot ? "Autopilot: turn off" : "Autopilot: turn on",
        [&game] { game.travel.toggle_autopilot(); }, game.travel.autopilot || game.travel.route.size() > 1);
}

// Looks through the flown ship's cargo for items that KITS knows. Such a kind gets one item
// however many there are, and one that can't be anchored stays listed, disabled, with the reason
// in its text.
static void add_kits(Hud& hud) {
    SpaceGame& game = *hud.game;
    hud.menu->add_separator();
    for (const auto& [id, count] : game.flown().cargo_items) {
        const KitDef* kit = GameData::KITS.find(id);
        if (!kit) continue;
        const std::string_view name = GameData::STRUCTURES[kit->structure].name;
        const Refusal refusal = game.structures.anchor_refusal(id);
        hud.menu->add_item(
            refusal ? strf("Can't anchor %s: %s", name, refusal.text) : strf("Anchor %s here", name),
            [&game, id] { game.structures.anchor(id); }, !refusal);
    }
}

void open_ship_menu(Hud& hud) {
    const bool flies = hud.game->can_command();
    // Neither in command nor docked, there is no menu. Docked, Undock takes the place of the
    // steering orders, and scanner, drones and kits are left out.
    if (!flies && !hud.game->is_docked()) return;
    hud.menu->begin("Ship");
    if (flies)
        add_steering_orders(hud);
    else
        hud.menu->offer("Undock {@undock}", hud.game->travel.undock_refusal(), [&hud] { hud.game->travel.undock(); });
    hud.menu->add_item("Cargo hold {@cargo}", [&hud] { hud.window<InventoryWindow>().toggle(); });
    hud.menu->add_item("Star map {@map}", [&hud] { hud.window<StarMap>().toggle(); });
    if (flies) {
        hud.menu->add_item("Probe scanner {@scanner}", [&hud] { hud.window<ProbeScanner>().toggle(); });
        add_drone_orders(hud);
        add_kits(hud);
    }
    hud.menu->add_info([&hud] { hud.info_page().show_active_ship(); });
    hud.menu->popup();
}

// ---- owned ships

// Nothing is called when the player cancels.
static void ask_text(Hud& hud, std::string_view title, std::string_view text,
                     std::function<void(const std::string&)> done) {
    // The callback refers to the field, which sits in the body of the same dialog that the
    // callback is connected to.
    auto& dialog = hud.add<Dialog>(title);
    auto& field = dialog.body().add<TextField>(text);
    dialog.confirm_with(field);
    dialog.confirmed.connect(&dialog, [&field, done = std::move(done)] { done(field.text()); });
    dialog.open({280, 0});
    // Has to be set before the focus is grabbed, so that this focus already selects the old text
    // and typing replaces it.
    field.selects_on_focus = true;
    field.grab_focus();
}

// Handles a ship in both roles: as one that is loaded into or out of a hauler, and as a hauler
// with ships of its own.
static void add_ship_bays(Hud& hud, const OwnedShip& ship) {
    SpaceGame& game = *hud.game;
    const int bays = GameData::ship_bays(ship.type);
    const std::vector<OwnedShip*> carried = game.ships.carried_by(ship.uid);
    // The active ship can't be loaded, and neither can one that still carries others: a hauler has
    // to be emptied before it is offered a bay itself.
    const bool parked_here = game.ships.is_here(ship) && ship.uid != game.pilot.ship;
    if (parked_here && carried.empty())
        for (const OwnedShip* hauler : game.ships.here()) {
            // A ship can't go into itself, and those without bays are no haulers. The others are
            // listed even if they refuse, with the reason in brackets.
            if (hauler == &ship || GameData::ship_bays(hauler->type) == 0) continue;
            const Refusal refusal = game.ships.bay_refusal(&ship, hauler);
            const std::string text = "Load into " + Ships::label(*hauler);
            hud.menu->add_item(
                refusal ? strf("%s  (%s)", text, refusal.text) : text,
                [&game, uid = ship.uid, into = hauler->uid] { game.ships.load_bay(uid, into); }, !refusal);
        }
    if (ship.bay)
        hud.menu->offer("Unload from ship bay", game.ships.unload_bay_refusal(ship.uid),
                        [&game, uid = ship.uid] { game.ships.unload_bay(uid); });
    // What concerns the ship as a load must come before this return, since a ship without bays can
    // still lie in a bay.
    if (bays == 0) return;
    hud.menu->add_separator();
    // Without an action and disabled, this item is only a line of text: two carried ships and
    // three bays give "Ship bays: 2 / 3".
    hud.menu->add_item(strf("Ship bays: %d / %d (up to %s size)", carried.size(), bays,
                            to_lower(GameData::LICENSE_SIZES[GameData::ship_bay_size(ship.type)])),
                       {}, false);
    for (const OwnedShip* other : carried)
        hud.menu->offer("Unload " + Ships::label(*other), game.ships.unload_bay_refusal(other->uid),
                        [&game, uid = other->uid] { game.ships.unload_bay(uid); });
}

void open_owned_ship_menu(Hud& hud, int uid) {
    const OwnedShip* ship = hud.game->ships.find(uid);
    if (!ship) return;
    const bool active = uid == hud.game->pilot.ship;
    hud.menu->begin(Ships::label(*ship));
    hud.menu->subject.item = ship->type;
    if (!active && !hud.game->ships.is_here(*ship))
        hud.menu->add_item("Location: " + hud.game->ships.where(*ship), {}, false);
    // An active ship that the pilot has already left in the station falls through to Board, so
    // that it can be entered again.
    if (active && hud.game->is_docked() && hud.game->ships.aboard)
        hud.menu->add_item("Leave ship", [&hud] { hud.game->ships.leave(); });
    else
        hud.menu->offer("Board", hud.game->ships.board_refusal(uid), [&hud, uid] { hud.game->ships.board(uid); });
    hud.menu->offer(strf("Sell  (+%s)", credits(hud.game->ships.sell_price(*ship))), hud.game->ships.sell_refusal(uid),
                    [&hud, uid] { ask_to_sell_ship(hud, uid); });
    hud.menu->add_item("Rename...", [&hud, uid] {
        // The ship is looked up anew, as it may be gone by the time the item is picked.
        const OwnedShip* named = hud.game->ships.find(uid);
        if (!named) return;
        ask_text(hud, "Rename ship", named->name,
                 [&hud, uid](const std::string& name) { hud.game->ships.rename(uid, name); });
    });
    add_ship_bays(hud, *ship);
    hud.menu->add_info([&hud, uid] { hud.info_page().show_owned_ship(uid); });
    hud.menu->popup();
}

} // namespace kt
