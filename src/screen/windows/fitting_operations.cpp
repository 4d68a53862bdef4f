#include "engine/base/text.h"
#include "game/core/game.h"
#include "screen/hud/widgets.h"
#include "screen/windows/fitting_ring.h"
#include "screen/windows/item_drag.h"

// Modules on their way into slots, out of them, and from one to another.
namespace kt {

// ---- changes of the fit

int FittingWindow::_free_slot(const Fit& fit, std::string_view module) const {
    const std::vector<Slot> layout = GameData::slot_layout(cur_hull());
    for (size_t i = 0; i < std::min(layout.size(), fit.size()); ++i)
        if (fit[i].empty() && layout[i] == GameData::module_slot(module)) return static_cast<int>(i);
    return -1;
}

void FittingWindow::fit_from(std::string_view container, std::string id, int slot) {
    if (GameData::is_drone(id)) return load_drone(container, std::move(id), 1);
    if (!game.docked || !GameData::is_module(id) || game.inv_count(container, id) <= 0) return;
    // The hull is asked first: the player hears the reason that no free slot would mend.
    if (!GameData::module_fits_hull(id, cur_hull()))
        return game.msg(strf("%s: %s", GameData::item_name(id), to_lower(GameData::fits_label(id))), MsgColor::WARNING);
    Fit& fit = cur_fit();
    const Slot type = GameData::module_slot(id);
    if (slot < 0) slot = _free_slot(fit, id);
    if (slot < 0)
        return game.msg(strf("No free %s - drop it on a fitted %s module to swap", to_lower(GameData::SLOT_NAMES[type]),
                             text_of(type)),
                        MsgColor::WARNING);
    const std::vector<Slot> layout = GameData::slot_layout(cur_hull());
    if (slot >= std::ssize(layout) || slot >= std::ssize(fit) || layout[slot] != type) return;
    game.inv_remove(container, id, 1);
    const std::string before = std::exchange(fit[slot], std::move(id));
    if (!before.empty()) game.inv_add("hangar", before, 1);
    _apply();
}

void FittingWindow::unfit(int slot) {
    if (!game.docked) return;
    Fit& fit = cur_fit();
    if (slot < 0 || slot >= std::ssize(fit) || fit[slot].empty()) return;
    game.inv_add("hangar", std::exchange(fit[slot], ""), 1);
    _apply();
}

void FittingWindow::_swap(int a, int b) {
    if (!game.docked) return;
    Fit& fit = cur_fit();
    if (std::min(a, b) < 0 || std::max(a, b) >= std::ssize(fit)) return;
    std::swap(fit[a], fit[b]);
    _apply();
}

void FittingWindow::_unfit_all() {
    if (!game.docked) return;
    for (std::string& module : cur_fit())
        if (!module.empty()) game.inv_add("hangar", std::exchange(module, ""), 1);
    _apply();
}

void FittingWindow::_apply() {
    const SpaceGame::ActionClaim claim(game); // one refresh, of the inventory too, and one save
    editing_flight() ? game._station_changed() : game._refit();
}

// ---- drags

// The module that is being dragged from the item hangar or the hold; "" for anything else. Of several stacks it is the
// one that was grabbed.
static std::string_view loose_module(Drag& drag) {
    const auto* items = drag.as<ItemDrag>();
    if (!items || items->from == "drones" || items->stacks.empty()) return "";
    const std::string& id = items->stacks.front().id;
    return GameData::is_module(id) ? id : std::string_view();
}

void FittingWindow::_drag_began(Drag& drag) {
    const auto* fitted = drag.as<FitSlotDrag>();
    drag_type = game.docked ? GameData::module_slot(fitted ? fitted->module : loose_module(drag)) : Slot::NONE;
    _wheel->light_slots();
}

// A fitted module that nothing took has been dragged off the ring. One whose drag was broken off stays.
void FittingWindow::_drag_ended(Drag& drag, DragEnd end) {
    drag_type = Slot::NONE;
    _wheel->light_slots();
    const auto* fitted = drag.as<FitSlotDrag>();
    if (fitted && end == DragEnd::REFUSED && shown()) call_later([this, slot = fitted->slot] { unfit(slot); });
}

std::unique_ptr<Drag> FittingWindow::drag_slot(int slot) const {
    const Fit& fit = cur_fit();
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
    const std::string hull = cur_hull();
    const std::vector<Slot> layout = GameData::slot_layout(hull);
    if (!game.docked || slot >= std::ssize(layout)) return false;
    if (const auto* fitted = drag.as<FitSlotDrag>())
        return fitted->slot != slot && fitted->slot < std::ssize(layout) && layout[fitted->slot] == layout[slot];
    const std::string_view module = loose_module(drag);
    return GameData::module_slot(module) == layout[slot] && GameData::module_fits_hull(module, hull);
}

void FittingWindow::drop_on_slot(int slot, Drag& drag) {
    if (const auto* fitted = drag.as<FitSlotDrag>()) return _swap(fitted->slot, slot);
    fit_from(drag.as<ItemDrag>()->from, std::string(loose_module(drag)), slot);
}

bool FittingWindow::can_fit_anywhere(Drag& drag) const {
    return game.docked && (drag.as<FitSlotDrag>() || !loose_module(drag).empty());
}

void FittingWindow::drop_on_ring(Drag& drag) {
    if (drag.as<FitSlotDrag>()) return; // let go between the slots it stays where it was
    fit_from(drag.as<ItemDrag>()->from, std::string(loose_module(drag)));
}

} // namespace kt
