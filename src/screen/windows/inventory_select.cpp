/*
 * Turns clicks, pad buttons and keys on the tiles into changes of the selection. The selection
 * covers one scope at a time, a store or the ships, and knows tiles by their keys. When it
 * changes, _on_selection_changed passes it on to the slots, and _selected_entries later reads it
 * back from them. A press may leave a key in _pending, which the release uses up and a drag drops.
 */
#include "engine/ui/view.h"
#include "game/game.h"
#include "game/stores.h"
#include "screen/windows/inventory_slot.h"

namespace kt {

// _selected_store turns this text back into a store, so the two have to agree.
std::string_view InventoryWindow::_scope(Store store) { return store == Store::NONE ? "ships" : text_of(store); }

Store InventoryWindow::_selected_store() const { return from_text<Store>(selection.scope); }

void InventoryWindow::_press(Slot& slot, const InputEvent& event) {
    _pending.clear();
    if (event.double_click) return _default_action(slot);
    const bool is_stack = !slot.uid; // ships are selected one at a time
    const bool more = is_stack && (event.ctrl || event.meta || event.by_finger), range = is_stack && event.shift;
    // A plain press on one of several selected stacks changes nothing yet. Selecting it alone now
    // would leave a drag with only that stack, so it waits for _release.
    if (is_stack && !more && !range && selection.count() > 1 && selection.has(slot.key))
        _pending = slot.key;
    else
        selection.click(_scope(slot.store), slot.key, more, range);
}

void InventoryWindow::_release(Slot& slot) {
    // The exchange empties _pending whether or not the release is on the same slot.
    if (std::exchange(_pending, "") == slot.key) selection.click(_scope(slot.store), slot.key);
}

void InventoryWindow::_right_click(Slot& slot) {
    const bool selected = selection.has(slot.key);
    // Several selected stacks get the shared menu. Otherwise the tile is selected alone first, so
    // that its menu and the selection agree.
    if (selected && selection.count() > 1 && !slot.uid) return _bulk_menu();
    if (!selected || selection.count() > 1) selection.click(_scope(slot.store), slot.key);
    _slot_menu(slot);
}

void InventoryWindow::_on_selection_changed() {
    for (const Pane* pane : {&_cargo, &_drones, &_hangar})
        for (Slot* slot : pane->slots)
            slot->set_selected(selection.scope == _scope(slot->store) && selection.has(slot->key));
    _build_footer();
}

// Goes by the marks on the slots, and takes the counts from them too. Ships are left out, so this
// can be empty while a ship is selected.
Stacks InventoryWindow::_selected_entries() const {
    Stacks selected;
    for (const Pane* pane : {&_cargo, &_drones, &_hangar})
        for (const Slot* slot : pane->slots)
            if (slot->is_selected() && !slot->uid) selected.push_back({slot->id, slot->count});
    return selected;
}

// ---- pad and keys

bool InventoryWindow::_on_pad(std::string_view action, const Control& focused) {
    // With nothing selected the button isn't taken and keeps its usual meaning.
    if (action == "gp_back" && selection.count() > 0) {
        selection.clear();
        return true;
    }
    const auto* slot = focused.as<Slot>();
    if (action != "gp_stop" || !slot || slot->uid) return false;
    selection.toggle(_scope(slot->store), slot->key);
    return true;
}

void InventoryWindow::input(InputEvent& event, InputStage) {
    if (!shown() || event.kind != InputKind::KEY || !event.pressed || event.repeat) return;
    const Control* at = view()->control_at(view()->pointer());
    const bool pointed_at = at && at->is_inside(*this);
    if (event.key == Key::A && (event.ctrl || event.meta) && pointed_at) {
        // Takes the pane under the pointer, then the one with the selection, then the hold.
        Store pane = _pane_under_mouse();
        if (pane == Store::NONE) pane = _selected_store();
        if (pane == Store::NONE) pane = Store::HOLD;
        if (_shows_goods(pane)) selection.select_all(_scope(pane));
        event.use();
    } else if (event.key == Key::ESCAPE && selection.count() > 0) {
        // Taken only while something is selected, so that the next press of Escape gets through.
        // Unlike the other two keys it works wherever the pointer is.
        selection.clear();
        event.use();
    } else if (event.key == Key::DELETE && selection.count() > 0 && _selected_store() != Store::NONE && pointed_at) {
        _trash_selected();
        event.use();
    }
}

} // namespace kt
