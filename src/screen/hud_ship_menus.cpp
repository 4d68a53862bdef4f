/*
 * Fills the context menus for the flown ship, for owned ships and for modules on sale. Each one
 * begins a menu, adds entries according to the present state and pops it up. What an entry can't
 * do now is usually shown greyed out with a reason, which the game gives as a Refusal that is true
 * when refused. Entries run later than they are built, so they hold uids or ids and look things up
 * again when chosen.
 */
#include "engine/base/text.h"
#include "engine/ui/popup_menu.h"
#include "game/core/figures.h"
#include "game/core/module_orders.h"
#include "game/fitting/workbench.h"
#include "game/fleet/drones.h"
#include "game/flight_orders.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/trade.h"
#include "game/travel.h"
#include "screen/drone_menus.h"
#include "screen/hud.h"
#include "screen/windows/info_page.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/probe_scanner.h"
#include "screen/windows/stack_sale.h"
#include "screen/windows/star_map.h"
#include "sim/ship.h"

namespace kt {

// Greyed out when it is refused, with the reason as its tooltip.
static void offer(Hud& hud, std::string_view text, const Refusal& refusal, std::function<void()> run) {
    // The tooltip goes to the last entry of the main menu, so it must be set right after the entry
    // is added.
    hud.menu_item(text, std::move(run), !refusal);
    if (refusal) hud.context_menu->set_item_tooltip(hud.context_menu->item_count() - 1, refusal.text);
}

// ---- the flown ship

static void add_flight_orders(Hud& hud) {
    SpaceGame& game = *hud.game;
    hud.menu_item("Stop ship {@stop}", [&game] { game.flight_orders.stop(); });
    hud.menu_item("Full speed", [&game] { game.flight_orders.set_speed(1); });
    hud.menu_item("Half speed", [&game] { game.flight_orders.set_speed(0.5); });
    hud.menu_separator();
    if (!game.player->locked.empty()) hud.menu_item("Unlock all targets", [&game] { unlock_all(game); });
    hud.menu_item("Deactivate all modules", [&game] { deactivate_all(game); });
    hud.menu_separator();
    // Turning it off is possible at any time, turning it on only with more than one entry in the
    // route. Text and state are those of the moment the menu opened.
    hud.menu_item(
        game.travel.autopilot ? "Autopilot: turn off" : "Autopilot: turn on",
        [&game] { game.travel.toggle_autopilot(); }, game.travel.autopilot || game.travel.route.size() > 1);
}

static void add_kits(Hud& hud) {
    SpaceGame& game = *hud.game;
    hud.menu_separator();
    // One entry for each kind of kit in the hold, however many there are of it; other cargo is
    // passed over. The reason for a refusal stands in the entry's text here, not in a tooltip.
    for (const auto& [id, count] : game.flown().cargo_items) {
        const KitDef* kit = GameData::KITS.find(id);
        if (!kit) continue;
        const std::string_view name = GameData::STRUCTURES[kit->structure].name;
        const Refusal refusal = game.structures.anchor_refusal(id);
        hud.menu_item(
            refusal ? strf("Can't anchor %s: %s", name, refusal.text) : strf("Anchor %s here", name),
            [&game, id] { game.structures.anchor(id); }, !refusal);
    }
}

void Hud::show_ship_menu() {
    // A ship that neither takes commands nor is docked gets no menu. One that takes commands has
    // flight orders, scanner, drones and kits; a docked one has the way out instead.
    const bool flies = game->can_command();
    if (!flies && !game->is_docked()) return;
    menu_begin("Ship");
    if (flies)
        add_flight_orders(*this);
    else
        offer(*this, "Undock {@undock}", game->travel.undock_refusal(), [this] { game->travel.undock(); });
    menu_item("Cargo hold {@cargo}", [this] { window<InventoryWindow>().toggle(); });
    menu_item("Star map {@map}", [this] { window<StarMap>().toggle(); });
    if (flies) {
        menu_item("Probe scanner {@scanner}", [this] { window<ProbeScanner>().toggle(); });
        add_drone_orders(*this);
        add_kits(*this);
    }
    menu_info([this] { info_page().show_active_ship(); });
    menu_popup();
}

// ---- owned ships

static void add_ship_bays(Hud& hud, const OwnedShip& ship) {
    SpaceGame& game = *hud.game;
    const int bays = GameData::ship_bays(ship.type);
    const std::vector<OwnedShip*> carried = game.ships.carried_by(ship.uid);
    const bool parked_here = game.ships.is_here(ship) && ship.uid != game.pilot.ship;
    // Only a ship that is here, isn't the active one and carries nothing can be loaded into
    // another, so bays never nest through this menu.
    if (parked_here && carried.empty())
        for (const OwnedShip* hauler : game.ships.here()) {
            // Ships without bays are left out altogether; those that have bays but refuse this
            // ship stay in the list, with the reason behind their name.
            if (hauler == &ship || GameData::ship_bays(hauler->type) == 0) continue;
            const Refusal refusal = game.ships.bay_refusal(&ship, hauler);
            const std::string text = "Load into " + Ships::label(*hauler);
            // The uids are taken now, because the pointers are good for building the menu but
            // needn't outlast a change to the owned ships.
            hud.menu_item(
                refusal ? strf("%s  (%s)", text, refusal.text) : text,
                [&game, uid = ship.uid, into = hauler->uid] { game.ships.load_bay(uid, into); }, !refusal);
        }
    if (ship.bay)
        offer(hud, "Unload from ship bay", game.ships.unload_bay_refusal(ship.uid),
              [&game, uid = ship.uid] { game.ships.unload_bay(uid); });
    if (bays == 0) return;
    hud.menu_separator();
    // A heading in the form of a disabled entry, hence the empty function. With one ship carried
    // and two bays it begins "Ship bays: 1 / 2".
    hud.menu_item(strf("Ship bays: %d / %d (up to %s size)", carried.size(), bays,
                       to_lower(GameData::LICENSE_SIZES[GameData::ship_bay_size(ship.type)])),
                  {}, false);
    for (const OwnedShip* other : carried)
        offer(hud, "Unload " + Ships::label(*other), game.ships.unload_bay_refusal(other->uid),
              [&game, uid = other->uid] { game.ships.unload_bay(uid); });
}

void Hud::show_owned_ship_menu(int uid) {
    const OwnedShip* ship = game->ships.find(uid);
    // The uid may belong to a ship that is no longer owned; then no menu opens.
    if (!ship) return;
    const bool active = uid == game->pilot.ship;
    menu_begin(Ships::label(*ship));
    dev_subject.item = ship->type;
    if (!active && !game->ships.is_here(*ship)) menu_item("Location: " + game->ships.where(*ship), {}, false);
    // Leaving is offered just for the active ship, docked, with the pilot aboard. In all other
    // cases, also for the active ship once the pilot has left it, the entry is the one for
    // boarding.
    if (active && game->is_docked() && game->ships.aboard)
        menu_item("Leave ship", [this] { game->ships.leave(); });
    else
        offer(*this, "Board", game->ships.board_refusal(uid), [this, uid] { game->ships.board(uid); });
    offer(*this, strf("Sell  (+%s)", credits(game->ships.sell_price(*ship))), game->ships.sell_refusal(uid),
          [this, uid] { ask_to_sell_ship(*this, uid); });
    menu_item("Rename...", [this, uid] {
        // Looked up again, since the ship may be gone by the time the entry is chosen. The dialog
        // then holds only the uid as well.
        const OwnedShip* named = game->ships.find(uid);
        if (!named) return;
        ask_text("Rename ship", named->name, [this, uid](const std::string& name) { game->ships.rename(uid, name); });
    });
    add_ship_bays(*this, *ship);
    menu_info([this, uid] { info_page().show_owned_ship(uid); });
    menu_popup();
}

// ---- goods

void Hud::show_hangar_menu(std::string_view id) {
    const long long count = game->stores.count(Store::HANGAR, id);
    // The amount is read afresh, and without any in the hangar nothing opens. The inventory window
    // builds the menu, and window() makes that window first if there is none yet.
    if (count > 0) window<InventoryWindow>().item_menu(Store::HANGAR, id, count, false);
}

void Hud::show_buy_module_menu(std::string_view id) {
    // The entries hold this definition, not the id: the id is only a view, and its text may be
    // gone when they run.
    const ModuleDef* module = GameData::MODULES.find(id);
    if (!module) return;
    menu_begin(module->name);
    dev_subject.item = id;
    const Refusal refusal = game->trade.buy_refusal(id);
    offer(*this, strf("Buy  (%s)", credits(module->price)), refusal,
          [this, module] { game->trade.buy_module(module->id); });
    // A refused purchase explains itself first; whether the module would fit is asked only when it
    // can be bought.
    offer(*this, "Buy and fit", refusal ? refusal : Workbench(*game).put_in_refusal(id), [this, module] {
        // Asked again at the click, as things may have changed since the menu opened. put_in()
        // takes from the hangar, where the same module may already lie, so it must not run after a
        // failed purchase.
        if (game->refused(game->trade.buy_refusal(module->id))) return; // or a spare one would be fitted
        // Needs its name: a temporary would end with this line, while the claim has to span both
        // the purchase and the fitting.
        const SpaceGame::ActionClaim claim(*game);
        game->trade.buy_module(module->id);
        Workbench(*game).put_in(Store::HANGAR, std::string(module->id));
    });
    menu_info([this, module] { info_page().show_item(module->id); });
    menu_popup();
}

} // namespace kt
