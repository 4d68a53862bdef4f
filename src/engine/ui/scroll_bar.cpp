/*
 * Turns a page, a total and a value into a grip on a track, and the wheel, drags and swipes back
 * into a value. Changes of the value go through set_value(), which keeps it in range, has the
 * owner redraw and then tells the listeners. The owner must set the area and the range before
 * drawing or passing on input.
 */
#include "engine/ui/scroll_bar.h"

namespace kt {

static constexpr double LEAST_GRIP = 18;

double ScrollBar::thickness() const { return _owner.look(ControlKind::SCROLL_BAR, SizeItem::THICKNESS); }

void ScrollBar::set_value(double value) {
    value = std::clamp(value, 0.0, most());
    // An unchanged value emits nothing, so a listener that sets it again doesn't start a loop.
    if (value == _value) return;
    _value = value;
    _owner.redraw();
    changed(value);
}

void ScrollBar::set_range(double page, double total) {
    if (page == _page && total == _total) return;
    _page = page;
    _total = total;
    _owner.redraw();
    // Brings the value into the new range: at 200, with a page of 100 and a total of 250, it drops
    // to 150 and the listeners hear of it.
    set_value(_value);
}

void ScrollBar::reveal(double from, double to) {
    // A part longer than the page shows its beginning. One from 150 to 180, with a page of 100 at
    // value 0, scrolls to 80.
    if (from < _value || to - from > _page)
        set_value(from);
    else if (to > _value + _page)
        set_value(to - _page);
}

bool ScrollBar::swipe(double by) {
    if (by == 0 || !needed()) return false;
    set_value(_value - by);
    return true;
}

Rect ScrollBar::_grip() const {
    const double length = _vertical ? area.h : area.w;
    // On a track of 200, a page of 100 out of 1000 gives a grip of 20; out of 4000 it would be 5
    // and becomes 18. The min() keeps the bounds of the clamp in order on a track shorter than
    // that.
    const double grip = std::clamp(length * _page / std::max(_total, 1.0), std::min(LEAST_GRIP, length), length);
    const double at = most() > 0 ? (length - grip) * _value / most() : 0;
    return _vertical ? Rect{area.x, area.y + at, area.w, grip} : Rect{area.x + at, area.y, grip, area.h};
}

void ScrollBar::draw(Canvas& canvas) const {
    if (area.w <= 0 || area.h <= 0 || !needed()) return;
    constexpr ControlKind KIND = ControlKind::SCROLL_BAR;
    canvas.style(area, _owner.look(KIND, StyleItem::NORMAL));
    const StyleItem state = _held ? StyleItem::PRESSED : _over && _owner.hovered() ? StyleItem::HOVER : StyleItem::GRIP;
    canvas.style(_grip(), _owner.look(KIND, state));
}

void ScrollBar::input(InputEvent& event) {
    if (!needed()) return;
    if (event.kind == InputKind::MOUSE_BUTTON && event.pressed && event.is_wheel()) {
        const bool sideways = event.button == MouseButton::WHEEL_LEFT || event.button == MouseButton::WHEEL_RIGHT;
        // Each bar takes the wheel of its own direction. With shift held, any wheel goes to a bar
        // that lies across and none to an upright one.
        if (sideways == _vertical && !event.shift) return;
        if (event.shift && _vertical) return;
        const bool on = event.button == MouseButton::WHEEL_DOWN || event.button == MouseButton::WHEEL_RIGHT;
        const double before = _value;
        set_value(_value + (on ? step : -step));
        if (_value != before) event.use(); // at its end the next area around gets the wheel
        return;
    }
    const double at = _vertical ? event.position.y : event.position.x;
    const Rect grip = _grip();
    const double grip_at = _vertical ? grip.y : grip.x, grip_length = _vertical ? grip.h : grip.w;
    if (event.is_press(MouseButton::LEFT) && area.contains(event.position)) {
        _held = true;
        // Beside the grip, its middle is taken as the point held. The press runs on to the end of
        // this method, so the grip jumps under the pointer at once.
        _grab = grip.contains(event.position) ? at - grip_at : grip_length / 2;
    } else if (event.is_release(MouseButton::LEFT) && _held) {
        _held = false;
        _owner.redraw();
        return event.use();
    }
    if (event.kind == InputKind::MOUSE_MOTION && _over != area.contains(event.position)) {
        _over = !_over;
        _owner.redraw();
    }
    if (!_held) return;
    event.use();
    const double start = _vertical ? area.y : area.x;
    const double room = (_vertical ? area.h : area.w) - grip_length;
    // The reverse of _grip(): with a track of 200 and a grip of 20, 90 of the 180 free units give
    // half of most(). A grip that fills the track has nowhere to go.
    if (room > 0) set_value((at - _grab - start) / room * most());
}

} // namespace kt
