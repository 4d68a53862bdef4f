/*
 * Fills the shared popup menu for a tile or a selection, and carries out the double click on a
 * tile. A ship or a stack in the drone bay is handed on to its own menu, while other stacks go
 * through item_menu, which branches by the store they lie in. The offer helpers first ask the game
 * for a refusal, and pass it along with the entry. Entries run after these functions have
 * returned, so their callbacks hold ids, stores and counts by value. A count in a callback is
 * therefore the one the tile had when the menu was opened.
 */
#include "engine/base/text.h"
#include "engine/ui/popup_menu.h"
#include "game/charges.h"
#include "game/core/figures.h"
#include "game/fitting/slots.h"
#include "game/fitting/workbench.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/trade.h"
#include "screen/context_menu.h"
#include "screen/drone_menus.h"
#include "screen/hud.h"
#include "screen/ship_menus.h"
#include "screen/windows/industry_window.h"
#include "screen/windows/info_page.h"
#include "screen/windows/inventory_slot.h"
#include "screen/windows/item_order.h"

namespace kt {

// The uid is tested first because a ship tile isn't a stack, so its store and count say nothing
// useful here.
void InventoryWindow::_slot_menu(const Slot& slot) {
    if (slot.uid) return open_owned_ship_menu(hud, slot.uid);
    if (slot.store == Store::DRONES) return open_bay_menu(hud, slot.id);
    item_menu(slot.store, slot.id, slot.count);
}

// Picks the likeliest move for a double click. From the hangar an item is fitted if the flown ship
// has a free slot for it, else it goes to the hold. From elsewhere it goes to the hangar while
// docked. In space the bay launches one drone, a drone in the hold goes to the bay, and other
// goods stay where they are.
void InventoryWindow::_default_action(const Slot& slot) {
    const std::string id = slot.id;
    const Store from = slot.store;
    const auto move = [&](Store to) { game.stores.move(from, to, id, slot.count); };
    if (slot.uid) return game.ships.board(slot.uid);
    // free_slot gives a slot index, so 0 is a valid answer and the test has to be >= 0.
    if (from == Store::HANGAR)
        return free_slot(game.flown().type, game.flown().fitting, id) >= 0 ? Workbench(game).put_in(Store::HANGAR, id)
                                                                           : move(Store::HOLD);
    if (game.is_docked()) return move(Store::HANGAR);
    if (from == Store::DRONES)
        game.drones->launch(id, 1);
    else if (GameData::is_drone(id))
        move(Store::DRONES);
}

// ---- the menu of a selection

void InventoryWindow::_bulk_menu() {
    const Stacks entries = _selected_entries();
    hud.menu->begin(strf("%d items selected  ·  %s", entries.size(), credits(value_of(game, entries))));
    for (const Action& action : _bulk_actions()) {
        // Matches the label given in _bulk_actions. Renaming the action there loses this
        // separator.
        if (action.label == "Trash") hud.menu->add_separator();
        hud.menu->add_item(action.label, action.run, action.enabled);
        // The tooltip goes to the last entry of the menu, so this has to come right after
        // add_item.
        if (!action.tooltip.empty()) hud.menu->set_item_tooltip(hud.menu->item_count() - 1, action.tooltip);
    }
    hud.menu->add_separator();
    // The scope is copied now, so the entry still means the pane named in its label if the
    // selection changes before it is picked.
    hud.menu->add_item(strf("Select all in %s", STORE_NAMES[_selected_store()]),
                       [this, scope = selection.scope] { selection.select_all(scope); });
    hud.menu->add_item("Clear selection", [this] { selection.clear(); });
    hud.menu->popup();
}

// ---- the menu of a stack

void InventoryWindow::item_menu(Store from, std::string_view item, long long count, bool in_pane) {
    const std::string id(item);
    hud.menu->begin(strf("%s  x%s", GameData::item_name(id), thousands(count)));
    hud.menu->subject.item = id;
    // In space the hangar is out of reach, so there drones can be loaded from the hold only.
    if (GameData::is_drone(id) && (game.is_docked() || from == Store::HOLD)) {
        const Refusal refusal = game.stores.move_refusal(from, Store::DRONES, id);
        hud.menu->offer(refusal ? "Load into drone bay  (no room)" : "Load into drone bay", refusal,
                        [this, from, id, count] { game.stores.move(from, Store::DRONES, id, count); });
        hud.menu->add_separator();
    }
    // Stores other than the hold get the hangar's entries, which name Store::HANGAR as their
    // source whatever was passed in.
    if (from == Store::HOLD)
        _offer_hold(id, count);
    else
        _offer_hangar(id, count);
    hud.menu->add_separator();
    // The key marks in the label stand for the shortcut that InventoryWindow::input handles.
    if (in_pane)
        hud.menu->add_item(strf("Select all in %s {#key_Ctrl}{#key_A}", STORE_NAMES[from]),
                           [this, from] { selection.select_all(_scope(from)); });
    hud.menu->add_info([this, id] { hud.info_page().show_item(id); });
    hud.menu->popup();
}

void InventoryWindow::_offer_hold(const std::string& id, long long count) {
    // find gives null for an item that isn't ammo, so the charge is tested before it is used.
    if (const AmmoDef* charge = GameData::AMMO.find(id); charge && Charges::can_load(*charge)) {
        const std::string_view type = text_of(charge->wtype);
        // Compares addresses, not contents: the charge is loaded if the next one for its weapon
        // type is this very entry of the table. The entry is then shown but disabled.
        const bool loaded = game.charges.next(charge->wtype).get() == charge;
        hud.menu->add_item(
            strf(loaded ? "Loaded in %s weapons" : "Load into %s weapons", type), [this, id] { game.charges.load(id); },
            !loaded);
        hud.menu->add_separator();
    }
    // Docked, the list ends with the sale. Anchoring and jettison are thus offered in space only.
    if (game.is_docked()) {
        _offer_move(Store::HOLD, Store::HANGAR, id, count);
        if (GameData::is_module(id)) _offer_fit(Store::HOLD, id);
        hud.menu->add_separator();
        return _offer_sale(Store::HOLD, id, count);
    }
    if (GameData::is_kit(id)) {
        // The refusal does two jobs: its text replaces the label, and it disables the entry.
        const Refusal refusal = game.structures.anchor_refusal(id);
        hud.menu->add_item(
            refusal ? "Can't anchor: " + refusal.text : strf("Anchor %s here", GameData::item_name(id)),
            [this, id] { game.structures.anchor(id); }, !refusal);
        hud.menu->add_separator();
    }
    const Refusal refusal = game.stores.jettison_refusal();
    hud.menu->offer("Jettison all", refusal, [this, id, count] { game.stores.jettison(id, count); });
    // Halves round down: of 7 units 3 go and 4 stay. A single unit would give 0, hence the test.
    if (count > 1)
        hud.menu->offer("Jettison half", refusal, [this, id, count] { game.stores.jettison(id, count / 2); });
}

// The kind only decides what comes first, fitting for modules or the industry window for
// blueprints and materials. Moving and selling follow for all kinds.
void InventoryWindow::_offer_hangar(const std::string& id, long long count) {
    const std::string_view kind = GameData::item_kind(id);
    if (kind == "module") {
        _offer_fit(Store::HANGAR, id);
        hud.menu->add_separator();
    } else if (kind == "blueprint" || kind == "material") {
        hud.menu->add_item("Open Industry",
                           [this] { hud.window<IndustryWindow>().show_tab(IndustryWindow::BLUEPRINTS); });
        hud.menu->add_separator();
    }
    _offer_move(Store::HANGAR, Store::HOLD, id, count);
    hud.menu->add_separator();
    _offer_sale(Store::HANGAR, id, count);
}

// `what` carries its own trailing space, so "" gives "Move to ..." and "1 " gives "Move 1 to ...".
// The same refusal serves both entries, as it depends on the item and not on the amount.
void InventoryWindow::_offer_move(Store from, Store to, const std::string& id, long long count) {
    const Refusal refusal = game.stores.move_refusal(from, to, id);
    const auto offer = [&](std::string_view what, long long units) {
        hud.menu->offer(strf("Move %sto %s", what, text_of(to)), refusal,
                        [this, from, to, id, units] { game.stores.move(from, to, id, units); });
    };
    offer("", count);
    if (count > 1) offer("1 ", 1);
}

void InventoryWindow::_offer_fit(Store from, const std::string& id) {
    // The workbench is a temporary, so the callback makes a new one instead of keeping a reference
    // to this one.
    hud.menu->offer("Fit to ship", Workbench(game).put_in_refusal(id),
                    [this, from, id] { Workbench(game).put_in(from, id); });
}

// The price in the label is worked out for the units of that entry when the menu is built. With a
// single unit "all" already says everything, so "1" is left out.
void InventoryWindow::_offer_sale(Store from, const std::string& id, long long count) {
    const Refusal refusal = game.trade.sell_refusal(id);
    const auto offer = [&](std::string_view what, long long units) {
        hud.menu->offer(strf("Sell %s  (+%s)", what, credits(game.trade.sale_value(id, units))), refusal,
                        [this, from, id, units] { game.trade.sell_stack(from, id, units); });
    };
    offer("all", count);
    if (count > 1) offer("1", 1);
}

} // namespace kt
