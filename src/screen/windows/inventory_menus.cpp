#include "engine/base/text.h"
#include "engine/ui/popup_menu.h"
#include "game/charges.h"
#include "game/core/figures.h"
#include "game/core/refusals.h"
#include "game/fitting/slots.h"
#include "game/fitting/workbench.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/industry/structures.h"
#include "game/ships.h"
#include "game/trade.h"
#include "screen/hud/drone_menus.h"
#include "screen/hud/hud.h"
#include "screen/windows/industry_window.h"
#include "screen/windows/info_page.h"
#include "screen/windows/inventory_slot.h"
#include "screen/windows/item_order.h"

namespace kt {

void InventoryWindow::_offer(const Action& action) {
    hud.menu_item(action.label, action.run, action.enabled);
    if (!action.tooltip.empty()) hud.context_menu->set_item_tooltip(hud.context_menu->item_count() - 1, action.tooltip);
}

void InventoryWindow::_slot_menu(const Slot& slot) {
    if (slot.uid) return hud.show_owned_ship_menu(slot.uid);
    if (slot.container == "drones") return open_bay_menu(hud, slot.id);
    item_menu(slot.container, slot.id, slot.count);
}

void InventoryWindow::_default_action(const Slot& slot) {
    const std::string id = slot.id, from = slot.container;
    const auto move = [&](std::string_view to) { game.move_item(from, to, id, slot.count); };
    if (slot.uid) return game.ships.board(slot.uid);
    if (from == "hangar")
        return free_slot(game.flown().type, game.flown().fitting, id) >= 0 ? Workbench(game).put_in("hangar", id)
                                                                           : move("cargo");
    if (game.is_docked()) return move("hangar");
    if (from == "drones")
        game.drones->launch(id, 1);
    else if (GameData::is_drone(id))
        move("drones");
}

// ---- the menu of a selection

void InventoryWindow::_bulk_menu() {
    const Stacks entries = _selected_entries();
    hud.menu_begin(strf("%d items selected  ·  %s", entries.size(), credits(value_of(game, entries))));
    for (const Action& action : _bulk_actions()) {
        if (action.label == "Trash") hud.menu_separator();
        _offer(action);
    }
    hud.menu_separator();
    hud.menu_item(strf("Select all in %s", SpaceGame::container_name(selection.scope)),
                  [this, scope = selection.scope] { selection.select_all(scope); });
    hud.menu_item("Clear selection", [this] { selection.clear(); });
    hud.menu_popup();
}

// ---- the menu of a stack

void InventoryWindow::item_menu(std::string_view container, std::string_view item, long long count, bool in_pane) {
    const std::string from(container), id(item);
    hud.menu_begin(strf("%s  x%s", GameData::item_name(id), thousands(count)));
    hud.dev_subject.item = id;
    if (GameData::is_drone(id) && (game.is_docked() || from == "cargo")) {
        const Refusal refusal = move_refusal(game, from, "drones", id);
        _offer({refusal ? "Load into drone bay  (no room)" : "Load into drone bay",
                [this, from, id, count] { game.move_item(from, "drones", id, count); }, !refusal, refusal.text});
        hud.menu_separator();
    }
    if (from == "cargo")
        _offer_hold(id, count);
    else
        _offer_hangar(id, count);
    hud.menu_separator();
    if (in_pane)
        hud.menu_item(strf("Select all in %s {#key_Ctrl}{#key_A}", SpaceGame::container_name(from)),
                      [this, from] { selection.select_all(from); });
    hud.menu_info([this, id] { hud.info_page().show_item(id); });
    hud.menu_popup();
}

void InventoryWindow::_offer_hold(const std::string& id, long long count) {
    if (const AmmoDef* charge = GameData::AMMO.find(id)) {
        const std::string_view type = text_of(charge->wtype);
        const bool loaded = game.charges.next(charge->wtype).get() == charge;
        hud.menu_item(
            strf(loaded ? "Loaded in %s weapons" : "Load into %s weapons", type), [this, id] { game.charges.load(id); },
            !loaded);
        hud.menu_separator();
    }
    if (game.is_docked()) {
        _offer_move("cargo", "hangar", id, count);
        if (GameData::is_module(id)) _offer_fit("cargo", id);
        hud.menu_separator();
        return _offer_sale("cargo", id, count);
    }
    if (GameData::is_kit(id)) {
        const Refusal refusal = Structures::anchor_refusal(game, id);
        _offer({refusal ? "Can't anchor: " + refusal.text : strf("Anchor %s here", GameData::item_name(id)),
                [this, id] { Structures::anchor(game, id); }, !refusal});
        hud.menu_separator();
    }
    const bool flies = !jettison_refusal(game);
    _offer({"Jettison all", [this, id, count] { game.jettison(id, count); }, flies});
    if (count > 1) _offer({"Jettison half", [this, id, count] { game.jettison(id, count / 2); }, flies});
}

void InventoryWindow::_offer_hangar(const std::string& id, long long count) {
    const std::string_view kind = GameData::item_kind(id);
    if (kind == "module") {
        _offer_fit("hangar", id);
        hud.menu_separator();
    } else if (kind == "blueprint" || kind == "material") {
        hud.menu_item("Open Industry", [this] { hud.window<IndustryWindow>().show_tab(IndustryWindow::BLUEPRINTS); });
        hud.menu_separator();
    }
    _offer_move("hangar", "cargo", id, count);
    hud.menu_separator();
    _offer_sale("hangar", id, count);
}

void InventoryWindow::_offer_move(const std::string& from, const std::string& to, const std::string& id,
                                  long long count) {
    const Refusal refusal = move_refusal(game, from, to, id);
    const std::string_view word = to == "cargo" ? "cargo" : "hangar";
    const auto offer = [&](std::string_view what, long long units) {
        _offer({strf("Move %sto %s", what, word), [this, from, to, id, units] { game.move_item(from, to, id, units); },
                !refusal, refusal.text});
    };
    offer("", count);
    if (count > 1) offer("1 ", 1);
}

void InventoryWindow::_offer_fit(const std::string& from, const std::string& id) {
    const Refusal refusal = Workbench(game).put_in_refusal(id);
    _offer({"Fit to ship", [this, from, id] { Workbench(game).put_in(from, id); }, !refusal, refusal.text});
}

void InventoryWindow::_offer_sale(const std::string& from, const std::string& id, long long count) {
    const Refusal refusal = game.trade.sell_refusal(id);
    const auto offer = [&](std::string_view what, long long units) {
        _offer({strf("Sell %s  (+%s)", what, credits(game.trade.sale_value(id, units))),
                [this, from, id, units] { game.trade.sell_stack(from, id, units); }, !refusal, refusal.text});
    };
    offer("all", count);
    if (count > 1) offer("1", 1);
}

} // namespace kt
