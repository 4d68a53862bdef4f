/*
 * Moves stacks between stores, by drag and drop or by the actions of a selection. A drag carries
 * copies of the stacks; the pane under it asks _takes, and _drop then does the move. _bulk_actions
 * lists what the current place and store allow, and _bulk_menu shows that list. Moving, merging,
 * selling and jettisoning read the selection again when run, whereas loading drones and trashing
 * work on stacks copied beforehand. Actions that use up the selection clear it afterwards.
 */
#include <algorithm>

#include "engine/base/counted.h"
#include "engine/ui/dialog.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/stores.h"
#include "game/trade.h"
#include "screen/hud.h"
#include "screen/windows/inventory_slot.h"
#include "screen/windows/item_order.h"
#include "screen/windows/questions.h"
#include "sim/ship.h"

namespace kt {

// ---- dragging

std::unique_ptr<Drag> InventoryWindow::_drag_from(const Slot& slot) {
    // A press on one of several selected stacks waits for the release to select it alone. Once a
    // drag begins, that must not happen any more.
    _pending.clear();
    // The grabbed stack comes first. The other selected ones join only if it is selected too, and
    // it is skipped among them so that it isn't moved twice.
    Stacks stacks{{slot.id, slot.count}};
    if (slot.is_selected())
        for (ItemStack& other : _selected_entries())
            if (other.id != slot.id) stacks.push_back(std::move(other));
    return std::make_unique<ItemDrag>(slot.store, std::move(stacks));
}

// Why there is no place there for any of the stacks.
static Refusal common_refusal(const SpaceGame& game, Store from, Store to, const Stacks& stacks) {
    // One stack with a place is enough for no refusal. If two are refused and the third fits, the
    // loop stops there with `why` empty; if all three are refused, the reason of the last one is
    // returned.
    Refusal why;
    for (const ItemStack& stack : stacks)
        if (why = game.stores.place_refusal(from, to, stack.id); !why) break;
    return why;
}

// While the hangar pane shows ships it takes no goods, even if the store has a place for them.
bool InventoryWindow::_takes(Store pane, const ItemDrag& drag) const {
    return _shows_goods(pane) && !common_refusal(game, drag.from, pane, drag.stacks);
}

// With shift one unit of each stack is moved, so stacks of 40 and 7 give 1 and 1. A single stack
// is moved directly and leaves the selection alone; several go through _move.
void InventoryWindow::_drop(Store to, const ItemDrag& drag) {
    Stacks stacks = drag.stacks;
    if (drag.shift)
        for (ItemStack& stack : stacks) stack.count = 1;
    if (stacks.size() > 1) return _move(drag.from, to, stacks);
    game.stores.move(drag.from, to, stacks.front().id, stacks.front().count);
}

// The selection stays if nothing was moved, so the player can try another place.
void InventoryWindow::_move(Store from, Store to, const Stacks& stacks) {
    if (game.stores.move(from, to, stacks)) selection.clear();
}

// ---- what can be done with a selection

std::vector<InventoryWindow::Action> InventoryWindow::_bulk_actions() {
    // For the drone bay `other` is the hangar as well.
    const Store from = _selected_store(), other = from == Store::HANGAR ? Store::HOLD : Store::HANGAR;
    const Stacks entries = _selected_entries();
    const bool in_bay = from == Store::DRONES, docked = game.is_docked();
    std::vector<Action> actions;
    if (entries.empty()) return actions;

    // In space only the bay has somewhere to move to, which is the hold. A selection in the hold
    // gets no move there.
    if (docked || in_bay) {
        const Store to = docked ? other : Store::HOLD;
        const Refusal refusal = common_refusal(game, from, to, entries);
        actions.push_back({strf("Move to %s", STORE_NAMES[to]),
                           [this, from, to] { _move(from, to, _selected_entries()); }, !refusal, refusal.text});
    }
    // A mixed selection can still load its drones, and the rest stays. The label counts stacks,
    // not units: 5 of one drone and 20 of another make 2 drone types.
    Stacks drones;
    std::ranges::copy_if(entries, std::back_inserter(drones),
                         [](const ItemStack& s) { return GameData::is_drone(s.id); });
    if (!in_bay && !drones.empty()) {
        const bool has_bay = GameData::drone_bay(game.flown().type) > 0;
        actions.push_back({strf("Load %s into bay", counted(drones.size(), "drone type")),
                           [this, from, drones] { _move(from, Store::DRONES, drones); }, has_bay,
                           has_bay ? "" : strf("Your %s has no drone bay", GameData::item_name(game.flown().type))});
    }
    // The value is summed for the label only; the sale itself goes through ask_to_sell, which gets
    // the selection as it is then. A sum of 0 disables the action.
    if (docked && !in_bay) {
        long long value = 0;
        for (const auto& [id, count] : entries) value += game.trade.sale_value(id, count);
        const auto sell = [this, from] { ask_to_sell(hud, from, _selected_entries(), [this] { selection.clear(); }); };
        actions.push_back(
            {strf("Sell  (+%s)", credits(value)), sell, value > 0, value > 0 ? "" : "Nobody buys these here", true});
        // Counts the selected stacks whose item also lies in the other store and may be placed
        // here. With two items selected and only one of them over there, the label says 1.
        const auto mergeable = std::ranges::count_if(entries, [&](const ItemStack& s) {
            return game.stores.count(other, s.id) > 0 && !game.stores.place_refusal(other, from, s.id);
        });
        const auto merge = [this, from, other] {
            if (game.stores.merge(other, from, _selected_entries())) selection.clear();
        };
        if (mergeable > 0)
            actions.push_back({strf("Merge stacks here (%d)", mergeable), merge, true,
                               strf("Brings what lies of them in the %s", STORE_NAMES[other])});
    }
    const auto jettison = [this] {
        game.stores.jettison(_selected_entries());
        selection.clear();
    };
    if (!docked && from == Store::HOLD)
        actions.push_back({"Jettison", jettison, !game.stores.jettison_refusal(), "", true});
    // Stays last, so that the separator _bulk_menu puts before it sets it apart from the rest.
    actions.push_back({"Trash", [this] { _trash_selected(); }, true, "", true});
    return actions;
}

// The stacks are copied before the question is asked. What gets destroyed is what the question
// named, even if the selection changes while the dialog is open.
void InventoryWindow::_trash_selected() {
    const Store from = _selected_store();
    const Stacks stacks = _selected_entries();
    if (stacks.empty()) return;
    const std::string question =
        strf("Destroy %s from your %s (worth %s)?\nThis can't be undone.", counted(stacks.size(), "stack"),
             STORE_NAMES[from], credits(value_of(game, stacks)));
    Dialog& dialog = ask(*this, "Trash items", question, "Trash", [this, from, stacks] {
        selection.clear();
        game.stores.destroy(from, stacks);
    });
    dialog.cancel_button().grab_focus(); // a key pressed too soon destroys nothing
}

} // namespace kt
