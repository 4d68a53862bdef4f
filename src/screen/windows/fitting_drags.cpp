#include "engine/base/text.h"
#include "game/fitting/slots.h"
#include "game/game.h"
#include "game/stores.h"
#include "screen/core/widgets.h"
#include "screen/windows/fitting_ring.h"
#include "screen/windows/item_drag.h"

// Modules on their way into slots, out of them, and from one to another.
namespace kt {

void FittingWindow::fit_from(Store from, std::string id, int slot) {
    if (GameData::is_drone(id)) return load_drone(from, std::move(id), 1);
    if (!game.is_docked() || !GameData::is_module(id) || game.stores.count(from, id) <= 0) return;
    Workbench ship = bench();
    // On the ring a module can take the place of another. A thumb can't drag it there.
    if (slot < 0 && !hull_refusal(ship.hull(), id) && free_slot(ship.hull(), ship.fit(), id) < 0) {
        const Slot type = GameData::module_slot(id);
        const char* way_out =
            on_phone ? "hold a fitted %s module to unfit it" : "drop it on a fitted %s module to swap";
        return game.msg(strf("No free %s - %s", to_lower(GameData::SLOT_NAMES[type]), strf(way_out, text_of(type))),
                        MsgColor::WARNING);
    }
    ship.put_in(from, std::move(id), slot);
}

// The module that is being dragged from the item hangar or the hold; "" for anything else. Of several stacks it is the
// one that was grabbed.
static std::string_view loose_module(Drag& drag) {
    const auto* items = drag.as<ItemDrag>();
    if (!items || items->from == Store::DRONES || items->stacks.empty()) return "";
    const std::string& id = items->stacks.front().id;
    return GameData::is_module(id) ? id : std::string_view();
}

void FittingWindow::_drag_began(Drag& drag) {
    const auto* fitted = drag.as<FitSlotDrag>();
    drag_type = game.is_docked() ? GameData::module_slot(fitted ? fitted->module : loose_module(drag)) : Slot::NONE;
    _wheel->light_slots();
}

// A fitted module that nothing took has been dragged off the ring. One whose drag was broken off stays.
void FittingWindow::_drag_ended(Drag& drag, DragEnd end) {
    drag_type = Slot::NONE;
    _wheel->light_slots();
    const auto* fitted = drag.as<FitSlotDrag>();
    if (fitted && end == DragEnd::REFUSED && shown() && game.is_docked())
        call_later([this, slot = fitted->slot] { bench().take_out(slot); });
}

std::unique_ptr<Drag> FittingWindow::drag_slot(int slot) const {
    const Fit& fit = bench().fit();
    if (slot >= std::ssize(fit) || fit[slot].empty()) return nullptr;
    auto drag = std::make_unique<FitSlotDrag>();
    drag->slot = slot;
    drag->module = fit[slot];
    constexpr double SIZE = 48;
    auto picture = std::make_unique<ItemIcon>(fit[slot], SIZE);
    picture->set_size({SIZE, SIZE});
    picture->set_opacity(0.85);
    drag->picture = std::move(picture);
    return drag;
}

bool FittingWindow::can_fit_here(int slot, Drag& drag) const {
    if (!game.is_docked()) return false;
    if (const auto* fitted = drag.as<FitSlotDrag>()) return bench().can_swap(fitted->slot, slot);
    return slot_takes(bench().hull(), slot, loose_module(drag));
}

void FittingWindow::drop_on_slot(int slot, Drag& drag) {
    if (const auto* fitted = drag.as<FitSlotDrag>()) return bench().swap(fitted->slot, slot);
    fit_from(drag.as<ItemDrag>()->from, std::string(loose_module(drag)), slot);
}

bool FittingWindow::can_fit_anywhere(Drag& drag) const {
    return game.is_docked() && (drag.as<FitSlotDrag>() || !loose_module(drag).empty());
}

void FittingWindow::drop_on_ring(Drag& drag) {
    if (drag.as<FitSlotDrag>()) return; // let go between the slots it stays where it was
    fit_from(drag.as<ItemDrag>()->from, std::string(loose_module(drag)));
}

} // namespace kt
