/*
 * Moves drones between the stores and the bay of the flown ship, and shows the bay as a panel with
 * a chip for each stack. _build_drone_bay has to run before _fill_drone_bay, which writes to the
 * title and the chips made there. A drag onto the panel is first judged by _is_drone_drag, and
 * _drop_drone then relies on that answer. Loading and unloading both end in the same move between
 * stores, and only while docked.
 */
#include "engine/base/text.h"
#include "engine/ui/flow.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "game/core/figures.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/stores.h"
#include "screen/core/widgets.h"
#include "screen/windows/fitting_rows.h"
#include "screen/windows/item_drag.h"

// The drone bay of the flown ship, below the ring.
namespace kt {

// ---- in and out; the game itself says what doesn't fit, refreshes and saves

void FittingWindow::load_drone(Store from, std::string id, long long count) {
    if (game.is_docked()) game.stores.move(from, Store::DRONES, std::move(id), count);
}

void FittingWindow::unload_drone(std::string id, long long count, Store to) {
    if (game.is_docked()) game.stores.move(Store::DRONES, to, std::move(id), count);
}

// Only the first stack of the drag is looked at. Drones that are already in the bay are refused,
// so a chip let go over its own panel isn't loaded a second time.
bool FittingWindow::_is_drone_drag(Drag& drag) const {
    const auto* items = drag.as<ItemDrag>();
    return game.is_docked() && items && items->from != Store::DRONES && !items->stacks.empty() &&
           GameData::is_drone(items->stacks.front().id);
}

void FittingWindow::_drop_drone(Drag& drag) {
    const auto& items = *drag.as<ItemDrag>();
    const ItemStack stack = items.stacks.front();
    // With shift held a single drone is loaded instead of the stack: of 5 dragged drones, 1 goes
    // in.
    load_drone(items.from, stack.id, drag.shift ? 1 : stack.count);
}

// ---- the panel

void FittingWindow::_build_drone_bay(Column& column) {
    _bay = &column.add<Panel>(framed({0.05, 0.08, 0.1, 0.8}, DRONE_GREEN.with_alpha(0.25), 6));
    auto& inside = _bay->add<Column>(4);
    _bay_title = &add_label(inside, "", 12, DRONE_GREEN);
    // The title can be longer than the panel is wide, which is why _fill_drone_bay repeats it in
    // the tooltip.
    _bay_title->set_overflow(Overflow::ELLIPSIS);
    _chips = &inside.add<Flow>(4, 4);
    _bay->can_drop = [this](const Vec2&, Drag& drag) { return _is_drone_drag(drag); };
    _bay->drop = [this](const Vec2&, Drag& drag) { _drop_drone(drag); };
    on_right_click(*_bay, [this] { drone_menu(""); });
}

void FittingWindow::_fill_drone_bay() {
    const std::string& hull = game.flown().type;
    const double bay = GameData::drone_bay(hull);
    // The old chips and the tooltip go before the early return below. Otherwise a hull without a
    // bay would still show those of the ship before it.
    _chips->remove_children();
    _bay_title->set_tooltip("");
    // A hull without a bay that still has drones recorded goes on to the full list, so they can be
    // seen and unloaded.
    if (bay <= 0 && game.flown().drones.empty()) return _bay_title->set_text("DRONE BAY   none on this hull");
    const std::string title =
        strf("DRONE BAY   %s / %s m3   ·   %d Mbit bandwidth   ·   up to %d in space", whole(game.drones->bay_used()),
             whole(bay), std::round(GameData::drone_bandwidth(hull)), GameData::max_drones(hull));
    _bay_title->set_text(title);
    _bay_title->set_tooltip(title);
    // The name is kept beside each ware because the chips are sorted by what the player reads, not
    // by id.
    std::vector<std::pair<std::string, Ware>> drones;
    for (const auto& [id, count] : game.flown().drones) drones.push_back({GameData::item_name(id), {id, count}});
    // The return type is spelled out because a lambda would otherwise return a copy of the name
    // for each comparison.
    std::ranges::sort(drones, {}, [](const auto& drone) -> const std::string& { return drone.first; });
    for (const auto& [name, ware] : drones) _chips->add<DroneChip>(*this, ware);
    if (!drones.empty()) return;
    // The hint lies among the chips, so the next fill removes it along with them.
    Label& empty = add_label(*_chips,
                             on_phone ? "Empty. Double-tap a drone below to load it."
                                      : "Empty. Drag drones here from the Drones filter or your inventory.",
                             12, C_DIM);
    if (on_phone) empty.set_custom_minimum({0, StackTile::THUMB}); // or the first one would move the list below
}

// ---- a chip

static constexpr double ICON = 26, MARGIN = 4;

// The tile is given DRONES as its store, and its drag carries that along. By this _takes_back
// knows a drone that leaves the ship, and _is_drone_drag one that is already in.
FittingWindow::DroneChip::DroneChip(FittingWindow& window, const Ware& ware) : StackTile(window, Store::DRONES, ware) {
    on_right_click(*this, [this] { _window.drone_menu(_ware.id); });
}

// Measured for the size and drawn from the same text, so the chip fits its count.
std::string FittingWindow::DroneChip::_text() const { return strf("x%d", _ware.count); }

Vec2 FittingWindow::DroneChip::content_minimum() const {
    const Vec2 text = Font::regular().measure(_text(), look(SizeItem::FONT));
    // Three margins across: before the icon, between icon and text, and after the text. A text of
    // 20 by 15 makes a chip of 26 + 20 + 12 = 58 by 26 + 8 = 34.
    return {ICON + text.x + 3 * MARGIN, std::max(ICON, text.y) + 2 * MARGIN};
}

void FittingWindow::DroneChip::draw(Canvas& canvas) {
    const Font& font = Font::regular();
    const double text = look(SizeItem::FONT);
    canvas.style(own_rect(),
                 framed({0.07, 0.12, 0.12, hovered() ? 1.0 : 0.7}, DRONE_GREEN.with_alpha(hovered() ? 1 : 0.5)));
    if (const TextureRef icon = GameData::icon(_ware.id))
        canvas.texture(icon, {MARGIN, (size().y - ICON) / 2, ICON, ICON});
    // The text is placed by its baseline, so the ascent is added to the top of the centred line.
    canvas.text({ICON + 2 * MARGIN, (size().y - font.line_height(text)) / 2 + font.ascent(text)}, _text(), text,
                C_GOLD);
}

std::string FittingWindow::DroneChip::tooltip_at(const Vec2&) const {
    // Taken from the fit as it is now, so the figures in the tooltip follow each change of
    // modules.
    const PassiveBonuses bonuses = GameData::passive_bonuses(_window.bench().fit());
    return strf("%s  x%d\n%s\n\nDrag out or double-click to unload · right-click for more",
                GameData::item_name(_ware.id), _ware.count,
                GameData::drone_desc(_ware.id, _window.game.flown().type, bonuses));
}

} // namespace kt
