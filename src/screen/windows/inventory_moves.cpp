#include <algorithm>

#include "engine/base/counted.h"
#include "engine/ui/dialog.h"
#include "game/core/figures.h"
#include "game/core/game.h"
#include "screen/hud/hud.h"
#include "screen/windows/inventory_slot.h"
#include "screen/windows/item_order.h"
#include "screen/windows/stack_sale.h"
#include "sim/ship.h"

namespace kt {

// ---- dragging

std::unique_ptr<Drag> InventoryWindow::_drag_from(const Slot& slot) {
    _pending.clear();
    Stacks stacks{{slot.id, slot.count}};
    if (slot.is_selected())
        for (Stack& other : _selected_entries())
            if (other.id != slot.id) stacks.push_back(std::move(other));
    return std::make_unique<ItemDrag>(slot.container, std::move(stacks));
}

// Where a stack may be put. `move_item` has further reasons against it, and tells the player.
bool InventoryWindow::_can_move(std::string_view from, std::string_view to, std::string_view id) const {
    if (from == to || to == "ships") return false;
    if ((from == "drones" || to == "drones") && !GameData::is_drone(id)) return false;
    if (to == "hangar" && GameData::is_kit(id)) return false;
    return game.docked || (from != "hangar" && to != "hangar");
}

bool InventoryWindow::_takes(std::string_view container, const ItemDrag& drag) const {
    return std::ranges::any_of(drag.stacks, [&](const Stack& s) { return _can_move(drag.from, container, s.id); });
}

void InventoryWindow::_drop(std::string_view container, const ItemDrag& drag) {
    if (drag.stacks.size() > 1) return _move_entries(drag.from, container, drag.stacks, drag.shift);
    const auto& [id, count] = drag.stacks.front();
    game.move_item(drag.from, container, id, drag.shift ? 1 : count);
}

void InventoryWindow::_move_entries(std::string_view from, std::string_view to, const Stacks& entries, bool one) {
    Stacks going;
    std::ranges::copy_if(entries, std::back_inserter(going), [&](const Stack& s) { return _can_move(from, to, s.id); });
    if (going.empty()) return game.msg(strf("None of those items can go in the %s", _pane_name(to)), MsgColor::WARNING);
    game.bulk([&] {
        for (const auto& [id, count] : going) game.move_item(from, to, id, one ? 1 : count);
    });
    selection.clear();
    if (const size_t left = entries.size() - going.size())
        game.msg(strf("%s can't go in the %s and stayed put", counted(left, "item type"), _pane_name(to)),
                 MsgColor::WARNING);
}

// ---- what can be done with a selection

std::vector<InventoryWindow::Action> InventoryWindow::_bulk_actions() {
    const std::string from = selection.scope, other = from == "hangar" ? "cargo" : "hangar";
    const Stacks entries = _selected_entries();
    const bool in_bay = from == "drones", docked = game.docked;
    std::vector<Action> actions;
    if (entries.empty()) return actions;

    if (docked || in_bay) {
        const std::string to = docked ? other : "cargo";
        const bool any = std::ranges::any_of(entries, [&](const Stack& s) { return _can_move(from, to, s.id); });
        actions.push_back({strf("Move to %s", _pane_name(to)),
                           [this, from, to] { _move_entries(from, to, _selected_entries()); }, any,
                           any ? "" : "Anchoring kits stay in the cargo hold"});
    }
    Stacks drones;
    std::ranges::copy_if(entries, std::back_inserter(drones), [](const Stack& s) { return GameData::is_drone(s.id); });
    if (!in_bay && !drones.empty()) {
        const bool has_bay = GameData::drone_bay(game.ship_type) > 0;
        actions.push_back({strf("Load %s into bay", counted(drones.size(), "drone type")),
                           [this, from, drones] { _move_entries(from, "drones", drones); }, has_bay,
                           has_bay ? "" : strf("Your %s has no drone bay", GameData::item_name(game.ship_type))});
    }
    if (docked && !in_bay) {
        long long value = 0;
        for (const auto& [id, count] : entries) value += game.sale_value(id, count);
        const auto sell = [this, from] { ask_to_sell(hud, from, _selected_entries(), [this] { selection.clear(); }); };
        actions.push_back(
            {strf("Sell  (+%s)", credits(value)), sell, value > 0, value > 0 ? "" : "Nobody buys these here"});
        const auto mergeable = std::ranges::count_if(
            entries, [&](const Stack& s) { return game.inv_count(other, s.id) > 0 && _can_move(other, from, s.id); });
        if (mergeable > 0)
            actions.push_back({strf("Merge stacks here (%d)", mergeable), [this] { _merge_selected(); }, true,
                               strf("Brings what lies of them in the %s", _pane_name(other))});
    }
    if (!docked && from == "cargo") actions.push_back({"Jettison", [this] { _jettison_selected(); }, ok(game.player)});
    actions.push_back({"Trash", [this] { _trash_selected(); }});
    return actions;
}

void InventoryWindow::_merge_selected() {
    const std::string to = selection.scope, from = to == "cargo" ? "hangar" : "cargo";
    Stacks there;
    for (const Stack& stack : _selected_entries())
        if (const long long count = game.inv_count(from, stack.id)) there.push_back({stack.id, count});
    _move_entries(from, to, there);
}

void InventoryWindow::_jettison_selected() {
    const Stacks stacks = _selected_entries();
    game.bulk([&] {
        for (const auto& [id, count] : stacks) game.jettison(id, count);
    });
    selection.clear();
    game.msg(strf("Jettisoned %s", counted(stacks.size(), "stack")));
}

void InventoryWindow::_trash_selected() {
    const std::string from = selection.scope;
    const Stacks stacks = _selected_entries();
    if (stacks.empty()) return;
    const std::string question =
        strf("Destroy %s from your %s (worth %s)?\nThis can't be undone.", counted(stacks.size(), "stack"),
             _pane_name(from), credits(value_of(game, stacks)));
    Dialog& dialog = MultiSelect::confirm(*this, "Trash items", question, "Trash", [this, from, stacks] {
        for (const auto& [id, count] : stacks) game.inv_remove(from, id, count);
        selection.clear();
        game._inventory_changed();
        game.msg(strf("Trashed %s", counted(stacks.size(), "stack")), MsgColor::WARNING);
    });
    dialog.cancel_button().grab_focus(); // a key pressed too soon destroys nothing
}

} // namespace kt
