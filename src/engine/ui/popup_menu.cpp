/*
 * Shows a scrolling list of items, with submenus that are menus themselves and children of the one
 * that opens them. Pointer and keys both move _over, the lit item, and _open names the item whose
 * submenu is shown; both are indices, so removing items has to shift them. Places come from one
 * list of item ends, measured when needed and dropped after a change of the items' number or text.
 * A choice closes the whole chain from the top menu and is then signalled by the menu that holds
 * the item.
 */
#include "engine/ui/popup_menu.h"

#include <algorithm>
#include <cmath>

#include "engine/render/image.h"
#include "engine/ui/view.h"

namespace kt {

static constexpr double LEAST_WIDTH = 60, ARROW_ROOM = 14, SIDE = 6, BARE_SEPARATOR = 7;
static constexpr double SHORTEST_LINE = 16; // behind a title; a shorter one would read as a dash

PopupMenu::PopupMenu() {
    focus_mode = FocusMode::ALL;
    all_buttons = true; // each chooses
    set_clips(true);
    hide();
}

// --- Items

void PopupMenu::_changed() {
    // _ends compares only the count and the line height, so a change that leaves both alike would
    // go unnoticed if the list weren't emptied.
    _item_ends.clear();
    minimum_changed();
    redraw();
}

void PopupMenu::add_item(std::string text, int id, TextureRef icon, bool enabled) {
    _items.push_back({.text = std::move(text), .id = id, .icon = std::move(icon), .enabled = enabled});
    _changed();
}

void PopupMenu::add_separator(std::string title) {
    _items.push_back({.text = std::move(title), .separator = true, .enabled = false});
    _changed();
}

PopupMenu& PopupMenu::add_submenu(std::string text, int id) {
    auto& submenu = add<PopupMenu>();
    // The link upwards lets a choice close all levels, and lets left or cancel go back by one.
    submenu._parent_menu = this;
    _items.push_back({.text = std::move(text), .id = id, .submenu = &submenu});
    _changed();
    return submenu;
}

void PopupMenu::clear_items() {
    _over = _open = -1;
    _scroll = 0;
    // The items are taken out before the submenus are removed, so that anything this sets off
    // finds an empty menu and no pointers to submenus that are going.
    for (const Item& item : std::exchange(_items, {}))
        if (item.submenu) item.submenu->remove();
    _changed();
}

void PopupMenu::remove_item(int index) {
    if (_open == index) _close_submenus();
    // The item keeps its submenu while its index moves: with 4 open, removing 2 makes it 3. If the
    // open item itself goes, _open is already -1 here.
    if (_open > index) --_open;
    PopupMenu* submenu = _items[index].submenu;
    _items.erase(_items.begin() + index);
    if (submenu) submenu->remove();
    if (_over == index)
        _over = -1;
    else if (_over > index)
        --_over;
    _changed();
}

void PopupMenu::set_item_text(int index, std::string text) {
    _items[index].text = std::move(text);
    _changed();
}

void PopupMenu::set_item_enabled(int index, bool on) {
    _items[index].enabled = on;
    redraw();
}

void PopupMenu::set_item_tooltip(int index, std::string text) { _items[index].tooltip = std::move(text); }

// --- Opening and closing

void PopupMenu::open(const Vec2& canvas) {
    if (!view()) return;
    _over = _open = -1;
    _scroll = 0;
    _pressed = false;
    view()->open_popup(*this, Popup::MENU);
    set_anchors(0, 0, 0, 0);
    shrink();
    const Vec2 room = view()->canvas_size();
    set_size({size().x, std::min(minimum_size().y, room.y)});
    // A menu 200 wide asked for at 900 on a canvas of 1000 lands at 800. The bound of 0 is applied
    // last, so a menu wider than the canvas still shows its left edge.
    set_position(glm::max(glm::min(canvas, room - size()), Vec2{0}));
    show();
    redraw();
}

void PopupMenu::open_centered() {
    if (!view()) return;
    open({0, 0});
    // Placed after opening, since the size is settled there.
    set_position(glm::floor((view()->canvas_size() - size()) / 2.0));
}

void PopupMenu::close() {
    _close_submenus();
    hide();
}

void PopupMenu::_open_submenu() {
    if (_over == _open || _over < 0) return;
    // Done before looking at the new item, so that moving to a plain or disabled one also closes
    // the submenu shown before.
    _close_submenus();
    PopupMenu* submenu = _items[_over].submenu;
    if (!submenu || !_items[_over].enabled) return;
    _open = _over;
    const Rect item = item_rect(_over);
    // Raised by the top margin, so that the submenu's first item is level with this one if both
    // have the same style.
    const Vec2 at = to_canvas({size().x - 2, item.y - look(StyleItem::NORMAL).margin.top});
    submenu->open(at);
    // Beside the menu, never over it.
    if (submenu->position().x < at.x - 0.5) {
        // If open had to push the submenu to the left, it goes to the other side. For a menu from
        // 800 to 1000 on a canvas of 1000, a submenu 150 wide is asked for at 998, pushed to 850
        // and then put at 800 - 150 + 2 = 652.
        const double left = canvas_rect().x - submenu->size().x + 2;
        if (left >= 0) submenu->set_position({left, submenu->position().y});
    }
}

void PopupMenu::_close_submenus() {
    if (_open < 0) return;
    PopupMenu* submenu = _items[_open].submenu;
    // Reset before closing. The submenu's own close does the same for the level below it, and so
    // on down.
    _open = -1;
    if (submenu) submenu->close();
}

PopupMenu& PopupMenu::_top() {
    PopupMenu* top = this;
    while (top->_parent_menu) top = top->_parent_menu;
    return *top;
}

void PopupMenu::_choose(int index) {
    const Item& item = _items[index];
    if (item.separator) return;
    if (!item.enabled) {
        if (!item.tooltip.empty()) refused(item.tooltip);
        return;
    }
    if (item.submenu) {
        _over = index;
        _open_submenu();
        return item.submenu->focus_item();
    }
    // Copied because the item is a reference into the list, which may be cleared by whoever hears
    // of the choice. For the same reason nothing is read after the signal.
    const int id = item.id;
    _top().close();
    chosen(id);
}

// --- Measures

// Where each item ends. Added up once, as menus may have hundreds.
const std::vector<double>& PopupMenu::_ends() const {
    const double line = std::ceil(Font::regular().line_height(look(SizeItem::FONT)) + look(SizeItem::GAP_Y));
    // The line height is compared too, so another font size or gap has the ends measured again.
    // With lines of 20, an item, a bare separator and an item end at 20, 27 and 47.
    if (_item_ends.size() == _items.size() && line == _line) return _item_ends;
    _line = line;
    _item_ends.clear();
    double y = 0;
    for (const Item& item : _items) {
        y += item.separator && item.text.empty() ? BARE_SEPARATOR : line;
        _item_ends.push_back(y);
    }
    return _item_ends;
}

// The first item that ends below that height in the menu.
int PopupMenu::_first_at(double y) const {
    const auto& ends = _ends();
    const double from_top = y - look(StyleItem::NORMAL).margin.top + _scroll;
    // An item that ends exactly at that height is passed over: with ends at 20, 27 and 47, a
    // height of 20 gives item 1. Below the last item the result is the item count, which callers
    // have to check.
    return static_cast<int>(std::ranges::upper_bound(ends, from_top) - ends.begin());
}

double PopupMenu::_icon_room() const {
    // Icons are scaled to a height of 16, so one of 64 by 32 takes 32 and a gap of 6. The widest
    // sets the room for all items, which keeps their texts in one column.
    double room = 0;
    for (const Item& item : _items)
        if (item.icon) room = std::max(room, item.icon->width() * 16.0 / std::max(item.icon->height(), 1) + 6);
    return room;
}

Vec2 PopupMenu::content_minimum() const {
    const double size = look(SizeItem::FONT), icons = _icon_room();
    Vec2 least{LEAST_WIDTH, 0};
    bool submenus = false;
    for (const Item& item : _items) {
        const double icon = item.separator ? 0 : icons;
        least.x = std::max(least.x, Font::regular().width(item.text, size) + icon + 2 * SIDE);
        submenus |= item.submenu != nullptr;
    }
    if (submenus) least.x += ARROW_ROOM;
    if (!_items.empty()) least.y = _ends().back();
    least += look(StyleItem::NORMAL).margin.sum();
    // A menu longer than the canvas scrolls.
    if (view()) least.y = std::min(least.y, view()->canvas_size().y);
    return glm::ceil(least);
}

void PopupMenu::on_size() {
    // A shown menu that grew may reach past the canvas and is moved back. A hidden one gets its
    // place when it opens.
    if (!view() || !visible()) return;
    const Vec2 room = view()->canvas_size() - rect().size();
    if (position().x > room.x || position().y > room.y) set_position(glm::max(glm::min(position(), room), Vec2{0}));
}

Rect PopupMenu::item_rect(int index) const {
    const Sides& margin = look(StyleItem::NORMAL).margin;
    const auto& ends = _ends();
    const double from = index > 0 ? ends[index - 1] : 0;
    // Moved by the scroll, so items out of sight lie above or below the menu's own rectangle.
    return {margin.left, margin.top - _scroll + from, rect().w - margin.sum().x, ends[index] - from};
}

int PopupMenu::_item_at(const Vec2& at) const {
    if (at.x < 0 || at.x >= rect().w) return -1;
    const int item = _first_at(at.y);
    // _first_at gives item 0 for heights above the list as well, so the item's top has to be
    // checked too.
    return item < item_count() && item_rect(item).y <= at.y && !_items[item].separator ? item : -1;
}

std::string PopupMenu::tooltip_at(const Vec2& at) const {
    const int item = _item_at(at);
    return item >= 0 ? _items[item].tooltip : "";
}

// --- Drawing and input

void PopupMenu::draw(Canvas& canvas) {
    canvas.style(own_rect(), look(StyleItem::NORMAL));
    const double size = look(SizeItem::FONT), icons = _icon_room();
    const Font& font = Font::regular();
    // Starts at the first item in sight and stops below the last, so long menus cost no more to
    // draw than what is seen.
    for (int i = _first_at(0); i < item_count(); ++i) {
        const Item& item = _items[i];
        const Rect area = item_rect(i);
        if (area.y >= rect().h) break;
        const double middle = area.y + area.h / 2;
        const double base = std::round(middle - font.line_height(size) / 2 + font.ascent(size));
        if (item.separator) {
            double from = area.x + SIDE;
            if (!item.text.empty()) {
                canvas.text({from, base}, item.text, size, look(ColorItem::TITLE));
                from += font.width(item.text, size) + 6;
            }
            const double width = area.right() - SIDE - from;
            if (width >= SHORTEST_LINE) canvas.rect({from, std::floor(middle), width, 1}, look(ColorItem::LINE));
            continue;
        }
        const bool lit = i == _over || i == _open;
        if (lit && item.enabled) canvas.style(area, look(StyleItem::HOVER));
        const Color& color = look(!item.enabled ? ColorItem::TEXT_DISABLED
                                  : lit         ? ColorItem::TEXT_HOVER
                                                : ColorItem::TEXT);
        if (item.icon) {
            const double width = item.icon->width() * 16.0 / std::max(item.icon->height(), 1);
            canvas.texture(item.icon, {area.x + SIDE, std::round(middle - 8), width, 16});
        }
        canvas.text({area.x + SIDE + icons, base}, item.text, size, color);
        if (item.submenu) {
            const double x = area.right() - SIDE - 5, y = std::round(middle);
            const Vec2 arrow[] = {{x, y - 4}, {x + 5, y}, {x, y + 4}};
            canvas.polygon(arrow, color);
        }
    }
}

void PopupMenu::_point(int index) {
    if (index == _over) return;
    _over = index;
    redraw();
    if (index < 0) return;
    const Rect item = item_rect(index);
    const Sides& margin = look(StyleItem::NORMAL).margin;
    // Scrolls just far enough to show the whole item. In a menu 300 high with a bottom margin of
    // 4, an item that ends at 320 scrolls it by 24.
    if (item.y < margin.top) _scroll -= margin.top - item.y;
    if (item.bottom() > rect().h - margin.bottom) _scroll += item.bottom() - rect().h + margin.bottom;
}

void PopupMenu::on_hover(bool on) {
    // With a submenu open the pointer has probably moved into it, and its item stays lit.
    if (on || _open >= 0) return;
    _point(-1);
}

void PopupMenu::_step(int way) {
    // Goes round the list at most once, so a menu without a choosable item is left as it is, and
    // an empty one never reaches the division by its count. From -1 a step down gives item 0; a
    // step up starts from 0 and wraps to the last.
    for (int i = 0, at = way < 0 ? std::max(_over, 0) : _over; i < item_count(); ++i) {
        at = (at + way + item_count()) % item_count();
        if (_items[at].separator || !_items[at].enabled) continue;
        _close_submenus();
        return _point(at);
    }
}

void PopupMenu::focus_item(int index) {
    // Otherwise _point would take the same index for no change, and _step would go on from the old
    // item instead of the first.
    _over = -1;
    if (index >= 0)
        _point(index);
    else
        _step(1);
    grab_focus();
}

bool PopupMenu::_scroll_by(double way) {
    const double whole = look(StyleItem::NORMAL).margin.sum().y + (_items.empty() ? 0 : _ends().back());
    const double beyond = std::max(0.0, whole - rect().h);
    // Held between the top and what doesn't fit: 500 of content in a menu 300 high scrolls by up
    // to 200.
    _scroll = std::clamp(_scroll + way, 0.0, beyond);
    redraw();
    return beyond > 0;
}

bool PopupMenu::swipe(const Vec2& by) { return by.y != 0 && _scroll_by(-by.y); }

void PopupMenu::control_input(InputEvent& event) {
    if (event.kind == InputKind::ACTION) {
        event.use();
        if (event.text == "ui_up") return _step(-1);
        if (event.text == "ui_down") return _step(1);
        const bool submenu = _over >= 0 && _items[_over].submenu;
        if (event.text == "ui_accept" || (event.text == "ui_right" && submenu)) {
            if (_over >= 0) _choose(_over);
        } else if (event.text == "ui_cancel" || (event.text == "ui_left" && _parent_menu)) {
            if (!_parent_menu) return close();
            PopupMenu* above = _parent_menu;
            // Closed through the menu above, so that its _open is reset too; the focus then
            // returns there.
            above->_close_submenus();
            above->grab_focus();
        }
        return;
    }
    if (event.kind == InputKind::MOUSE_MOTION) {
        const int item = _item_at(event.position);
        if (item < 0 && _open >= 0) return; // on the way to the submenu
        _point(item);
        if (_over >= 0 && _over != _open) {
            _close_submenus();
            _open_submenu();
        }
        return;
    }
    if (event.kind != InputKind::MOUSE_BUTTON) return;
    event.use();
    if (event.is_wheel()) {
        if (event.pressed) _scroll_by(event.button == MouseButton::WHEEL_DOWN ? 40 : -40);
        return;
    }
    if (event.pressed) {
        _pressed = true;
        return;
    }
    // Cleared by the release, so the next one needs a press of its own.
    if (!std::exchange(_pressed, false)) return;
    if (const int item = _item_at(event.position); item >= 0) _choose(item);
}

} // namespace kt
