/*
 * Lays out titles in a row, scrolls them when they don't fit, and lets keys, wheel and clicks
 * choose the current one. No positions are stored: drawing and hit tests both work them out from
 * the titles, the look and `_scroll`, so they agree. Changes to the tabs end in `_changed_tabs`,
 * which also brings `_scroll` back into its range. Choices by the player go through `set_current`,
 * which sends `changed`.
 */
#include "engine/ui/tab_bar.h"

#include <cmath>

#include "engine/ui/drag_threshold.h"

namespace kt {

static constexpr double ARROWS = 32; // the width of both, at the right end

TabBar::TabBar() {
    focus_mode = FocusMode::ALL;
    set_clips(true);
}

int TabBar::add_tab(std::string title) {
    _tabs.push_back({.title = std::move(title)});
    if (_current < 0) _current = 0;
    _changed_tabs();
    return tab_count() - 1;
}

void TabBar::set_title(int tab, std::string title) {
    if (_tabs[tab].title == title) return;
    _tabs[tab].title = std::move(title);
    _changed_tabs();
}

void TabBar::set_tab_disabled(int tab, bool on) {
    _tabs[tab].disabled = on;
    redraw();
}

void TabBar::clear_tabs() {
    _tabs.clear();
    // Both are indices into `_tabs` and must not outlive its content.
    _current = _over = -1;
    _changed_tabs();
}

void TabBar::_changed_tabs() {
    minimum_changed();
    redraw();
    _reveal();
}

// Doesn't look at `disabled`; `control_input` passes over such tabs before it calls this. The
// signal goes last, so that a listener finds the new tab current and in view.
void TabBar::set_current(int tab) {
    if (tab == _current || tab < 0 || tab >= tab_count()) return;
    _current = tab;
    _reveal();
    redraw();
    changed(tab);
}

// --- Measures

double TabBar::_width_of(const Tab& tab) const {
    const double text = Font::regular().width(tab.title, look(SizeItem::FONT));
    // Never narrower than the bar is high: a text of 40.2 with margins of 12 gives 59, but 20 in a
    // bar 24 high with no margins gives 26, and an empty title still 24.
    return std::max(std::ceil(text + look(StyleItem::NORMAL).margin.sum().x + 6), rect().h); // to be hit
}

Rect TabBar::_rect_of(int index) const {
    double x = -_scroll;
    for (int i = 0; i < index; ++i) x += _width_of(_tabs[i]) + look(SizeItem::GAP);
    return {x, 0, _width_of(_tabs[index]), rect().h};
}

double TabBar::_all_width() const {
    double width = 0;
    for (const Tab& tab : _tabs) width += _width_of(tab) + look(SizeItem::GAP);
    // The loop adds a gap after each tab, the last one too. Without tabs this would be negative,
    // hence the zero.
    return std::max(0.0, width - look(SizeItem::GAP));
}

// The arrows take their width only when the titles don't fit: 260 of titles in a bar of 200 leave
// 168, and `_scroll` then goes up to 92. The half pixel keeps rounding from bringing up the
// arrows.
double TabBar::_room() const { return _all_width() > rect().w + 0.5 ? rect().w - ARROWS : rect().w; }

Vec2 TabBar::content_minimum() const {
    return {0, std::ceil(Font::regular().line_height(look(SizeItem::FONT)) + look(StyleItem::NORMAL).margin.sum().y)};
}

void TabBar::_scroll_by(double by) {
    const double to = std::clamp(_scroll + by, 0.0, std::max(0.0, _all_width() - _room()));
    if (to == _scroll) return;
    _scroll = to;
    redraw();
}

void TabBar::_reveal() {
    // Before the first layout there is no width to scroll in; `on_size` calls this again once
    // there is one.
    if (rect().w <= 0) return;
    // Moves nothing by itself, but clamps a scroll that has become too large after tabs went or
    // the bar grew.
    _scroll_by(0);
    if (_current < 0) return;
    const Rect tab = _rect_of(_current);
    if (tab.x < 0)
        _scroll_by(tab.x);
    else if (tab.right() > _room())
        _scroll_by(tab.right() - _room());
}

int TabBar::tab_at(const Vec2& at) const {
    // A title may reach under the arrows, where it is clipped; a point there doesn't count as its
    // tab.
    if (at.x >= _room() || at.y < 0 || at.y >= rect().h) return -1;
    for (int i = 0; i < tab_count(); ++i)
        if (_rect_of(i).contains(at)) return i;
    return -1;
}

// --- Drawing and input

void TabBar::draw(Canvas& canvas) {
    const double size = look(SizeItem::FONT), room = _room();
    const Font& font = Font::regular();
    const double y = (rect().h - font.line_height(size)) / 2 + font.ascent(size);
    canvas.clip({0, 0, room, rect().h});
    for (int i = 0; i < tab_count(); ++i) {
        const Rect area = _rect_of(i);
        if (area.right() < 0 || area.x > room) continue;
        const Tab& tab = _tabs[i];
        const bool off = tab.disabled || disabled();
        // Disabled wins over current, and current over hovered; the text color below follows the
        // same order.
        const StyleItem face = off             ? StyleItem::DISABLED
                               : i == _current ? StyleItem::SELECTED
                               : i == _over    ? StyleItem::HOVER
                                               : StyleItem::NORMAL;
        canvas.style(area, look(face));
        if (i == _current && has_focus()) canvas.style(area, look(StyleItem::FOCUS));
        const ColorItem color = off             ? ColorItem::TEXT_DISABLED
                                : i == _current ? ColorItem::TEXT_SELECTED
                                : i == _over    ? ColorItem::TEXT_HOVER
                                                : ColorItem::TEXT;
        canvas.text({area.x, y}, tab.title, size, look(color), Align::CENTER, area.w);
    }
    canvas.clip();
    if (room >= rect().w) return;
    const double middle = std::round(rect().h / 2), most = std::max(0.0, _all_width() - room);
    for (const int way : {-1, 1}) {
        // The centers lie at a quarter and three quarters of the arrows' width, 8 and 24 from its
        // left, matching the halves that `control_input` tells apart.
        const double x = room + ARROWS / 2 + way * ARROWS / 4;
        const Vec2 arrow[] = {{x - way * 2, middle - 4}, {x + way * 3, middle}, {x - way * 2, middle + 4}};
        const bool open = way < 0 ? _scroll > 0 : _scroll < most;
        canvas.polygon(arrow, look(open ? ColorItem::TEXT_HOVER : ColorItem::TEXT_DISABLED));
    }
}

void TabBar::on_hover(bool on) {
    if (on) return;
    _over = -1;
    redraw();
}

void TabBar::control_input(InputEvent& event) {
    if (event.kind == InputKind::ACTION) {
        const int way = event.text == "ui_left" ? -1 : event.text == "ui_right" ? 1 : 0;
        if (way == 0) return;
        int to = _current + way;
        while (to >= 0 && to < tab_count() && _tabs[to].disabled) to += way;
        if (to < 0 || to >= tab_count()) return; // the focus goes on from the last tab
        event.use();
        return set_current(to);
    }
    if (event.kind == InputKind::MOUSE_MOTION) {
        const int over = tab_at(event.position);
        if (over != _over) redraw();
        _over = over;
    } else if (event.kind == InputKind::MOUSE_BUTTON && event.pressed && event.is_wheel()) {
        // Nothing to scroll: the event stays unused.
        if (_room() >= rect().w) return;
        const bool on = event.button == MouseButton::WHEEL_DOWN || event.button == MouseButton::WHEEL_RIGHT;
        _scroll_by(on ? 60 : -60);
        event.use();
    } else if (is_click(event, MouseButton::LEFT)) {
        event.use();
        // With 168 of room, x from 168 up to 184 scrolls back and x from 184 on scrolls forward.
        if (event.position.x >= _room()) return _scroll_by(event.position.x < _room() + ARROWS / 2 ? -90 : 90);
        const int tab = tab_at(event.position);
        if (tab >= 0 && !_tabs[tab].disabled) set_current(tab);
    }
}

} // namespace kt
