/*
 * Fills and draws the list of stacks that can be fitted, and takes back what is dragged out of the
 * ship. The open tab decides the store and the filter narrows it. _wares gathers and sorts the
 * stacks, and _fill_browser turns them into ModRows, which stay as long as the same stacks are
 * listed. StackTile handles the clicks and the drag of a stack, and ModRow adds the menu, the
 * gamepad, the drawing and the tooltip. A drop on the list has to pass _takes_back before
 * _take_back may run, which doesn't check the drag again.
 */
#include <tuple>

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/text_layout.h"
#include "game/game.h"
#include "game/stores.h"
#include "screen/core/widgets.h"
#include "screen/windows/fitting_rows.h"
#include "screen/windows/item_drag.h"

// The modules and drones that lie in the item hangar or the hold, ready to be fitted.
namespace kt {

// ---- the list

Store FittingWindow::_source() const { return _src_tabs->current() == 0 ? Store::HANGAR : Store::HOLD; }

// Drones and the slot types have filters of their own; what can't be fitted has none.
std::optional<FittingWindow::Filter> FittingWindow::_filter_of(std::string_view id) {
    if (GameData::is_drone(id)) return DRONES;
    const ModuleDef* module = GameData::MODULES.find(id);
    if (!module) return {};
    const Slot slot = GameData::module_slot(module);
    // LOW is also the fallback for any slot type that is neither high nor mid.
    return slot == Slot::HIGH ? HIGH : slot == Slot::MID ? MID : LOW;
}

// Builds the list in a helper type that carries the sort keys, then strips them. An item without a
// filter is dropped even when ALL is chosen.
std::vector<FittingWindow::Ware> FittingWindow::_wares() const {
    struct Named {
        // 0 for drones, otherwise the value of the filter, which runs high, mid, low and so gives
        // the order of the groups.
        int part;
        std::string name;
        Ware ware;
    };
    std::vector<Named> found;
    for (const auto& [id, count] : game.stores.items(_source())) {
        const auto filter = _filter_of(id);
        if (filter && (_filter == ALL || _filter == *filter))
            found.push_back({*filter == DRONES ? 0 : *filter, GameData::item_name(id), {id, count}}); // drones first
    }
    // tie only refers to the fields, so no names are copied while sorting. Within a group the
    // shown name decides, not the id.
    std::ranges::sort(found, {}, [](const Named& item) { return std::tie(item.part, item.name); });
    std::vector<Ware> wares;
    for (Named& item : found) wares.push_back(std::move(item.ware));
    return wares;
}

void FittingWindow::_fill_browser() {
    for (int i = ALL; i <= DRONES; ++i) _filter_btns[i]->set_on_quietly(i == _filter);
    const std::vector<Ware> wares = _wares();
    // While the same stacks are listed their rows stay, and with them whatever the player is about to do there.
    if (!std::ranges::equal(wares, _rows, {}, &Ware::id, &ModRow::id) || _listed != _source()) {
        // A row keeps the store it was made for and drags from it. Without this note, a switch
        // between two stores that hold the same ids would leave rows that point to the wrong one.
        _listed = _source();
        // The list owns the rows and _rows only points to them, so the two have to be emptied
        // together.
        _list->remove_children();
        _rows.clear();
        for (const Ware& ware : wares) _rows.push_back(&_list->add<ModRow>(*this, _source(), ware));
    }
    // Row i matches ware i here: either the ids were just found equal in order, or the rows were
    // just made from the wares.
    for (size_t i = 0; i < wares.size(); ++i) _rows[i]->show_count(wares[i].count);

    // Indexed by the filter, so the order has to follow the enum from ALL to DRONES.
    static constexpr std::string_view WHAT[] = {"modules or drones", "high-slot modules", "mid-slot modules",
                                                "low-slot modules", "drones"};
    _empty->set_visible(wares.empty());
    _empty->set_text(strf("No %s in your %s.", WHAT[_filter], STORE_NAMES[_source()]));
}

// What leaves the ship is dropped anywhere on the list: modules off the ring, drones out of the bay.
bool FittingWindow::_takes_back(Drag& drag) const {
    // A stack from the hangar or the hold is refused, so a row that is let go over its own list
    // does nothing.
    const auto* items = drag.as<ItemDrag>();
    return game.is_docked() && (drag.as<FitSlotDrag>() || (items && items->from == Store::DRONES));
}

// A drone goes to the store whose tab is open, with the whole count of the dragged stack.
void FittingWindow::_take_back(Drag& drag) {
    if (const auto* module = drag.as<FitSlotDrag>()) return bench().take_out(module->slot);
    const ItemStack stack = drag.as<ItemDrag>()->stacks.front();
    unload_drone(stack.id, stack.count, _source());
}

// ---- a stack

FittingWindow::StackTile::StackTile(FittingWindow& window, Store store, const Ware& ware)
    : _window(window), _store(store), _ware(ware) {
    name = ware.id;
    mouse = MouseFilter::PASS; // what is behind it takes what is dropped here
    if (window.on_phone) set_custom_minimum(Vec2(THUMB));
}

void FittingWindow::StackTile::control_input(InputEvent& event) {
    // The wheel is left unused for whatever lies behind the tile. Every other mouse button event
    // is used up, even when it does nothing here.
    if (event.kind != InputKind::MOUSE_BUTTON || event.is_wheel()) return;
    event.use();
    if (event.is_press(MouseButton::LEFT) && event.double_click) send_one();
}

std::unique_ptr<Drag> FittingWindow::StackTile::start_drag(const Vec2&) {
    return std::make_unique<ItemDrag>(_store, Stacks{{_ware.id, _ware.count}});
}

// ---- a row

static constexpr double MARGIN = 6, ICON = 30, EDGE = 3;

FittingWindow::ModRow::ModRow(FittingWindow& window, Store store, const Ware& ware) : StackTile(window, store, ware) {
    on_right_click(*this, [this] { _window.row_menu(_store, _ware.id); });
    // Returning false tells the caller that the press wasn't handled here. Only the confirm button
    // sends an item.
    on_pad_press = [this](std::string_view action, Control&) {
        if (action != "gp_confirm") return false;
        send_one();
        return true;
    };
}

// Changes the count in place, so a drag started later carries the new number as well.
void FittingWindow::ModRow::show_count(long long count) {
    _ware.count = count;
    redraw();
}

Color FittingWindow::ModRow::_color() const {
    return GameData::is_drone(_ware.id) ? DRONE_GREEN : GameData::SLOT_COLORS[GameData::module_slot(_ware.id)];
}

// The text depends on the hull and on the passive bonuses of the present fit, so it is worked out
// anew for each drawing and each tooltip.
std::string FittingWindow::ModRow::_about() const {
    const Workbench ship = _window.bench();
    const PassiveBonuses bonuses = GameData::passive_bonuses(ship.fit());
    return GameData::is_drone(_ware.id) ? GameData::drone_desc(_ware.id, _window.game.flown().type, bonuses)
                                        : GameData::module_desc(_ware.id, ship.hull(), bonuses);
}

// The width is left to the list. With text lines of 16 and 13 the icon's 30 is larger than their
// 29, and the row is 36 high.
Vec2 FittingWindow::ModRow::content_minimum() const {
    const double text =
        Font::regular().line_height(look(SizeItem::FONT)) + Font::regular().line_height(look(SizeItem::NORMAL_FONT));
    return {0, std::max(text, ICON) + MARGIN};
}

void FittingWindow::ModRow::draw(Canvas& canvas) {
    FlatStyle face;
    face.background = hovered() ? Color(0.14, 0.19, 0.25, 0.95) : Color(0.07, 0.1, 0.14, 0.9);
    face.border_color = _color().with_alpha(0.8);
    face.border = {EDGE, 0, 0, 0};
    canvas.style(own_rect(), face);
    if (const TextureRef icon = GameData::icon(_ware.id))
        canvas.texture(icon, {EDGE + MARGIN, (size().y - ICON) / 2, ICON, ICON});

    const Font& font = Font::regular();
    const double text = look(SizeItem::FONT), small = look(SizeItem::NORMAL_FONT);
    const std::string count = strf("x%s", thousands(_ware.count));
    // end is where the count begins, and both text lines are cut off a margin before it. left
    // clears the coloured edge, the icon and a margin on each side of it: 3 + 12 + 30 = 45.
    const double end = size().x - MARGIN - font.width(count, text), left = EDGE + 2 * MARGIN + ICON;
    // Centres the two lines as one block. In a row of 40 with lines of 16 and 12 this is 22, so
    // the block runs from 6 to 34.
    const double middle = (size().y + font.line_height(text) - font.line_height(small)) / 2; // between the two lines
    canvas.text({end, (size().y - font.line_height(text)) / 2 + font.ascent(text)}, count, text, C_GOLD);
    const auto line = [&](double top, const std::string& words, double size, const Color& color) {
        canvas.text({left, top + font.ascent(size)}, with_ellipsis(font, words, size, end - MARGIN - left), size,
                    color);
    };
    line(middle - font.line_height(text), GameData::item_name(_ware.id), text, {0.9, 0.95, 1});
    line(middle, replaced(_about(), "\n", " · "), small, C_DIM);
}

std::string FittingWindow::ModRow::tooltip_at(const Vec2&) const {
    const bool drone = GameData::is_drone(_ware.id);
    const std::string place =
        drone ? "the drone bay" : "a " + to_lower(GameData::SLOT_NAMES[GameData::module_slot(_ware.id)]);
    return strf("%s\n%s\n\nDrag onto %s or double-click to %s · right-click for more", GameData::item_name(_ware.id),
                _about(), place, drone ? "load it" : "fit");
}

} // namespace kt
