/*
 * Draws a bar with a grip and turns arrow actions and mouse drags into a value of `_range`. Both
 * kinds of input go through `set_value`, which snaps, stores and redraws but sends nothing;
 * `control_input` then sends `chosen` itself, so a value set by code stays silent. `_held` carries
 * a drag from the press to the release.
 */
#include "engine/ui/slider.h"

#include <cmath>

namespace kt {

static constexpr double GRIP_WIDTH = 9, GRIP_HEIGHT = 16;

Slider::Slider(double least, double most, double step) : _range{least, most, step}, _value(least) {
    focus_mode = FocusMode::ALL;
}

void Slider::set_value(double value) {
    value = _range.nearest(value);
    if (value == _value) return;
    _value = value;
    redraw();
}

void Slider::draw(Canvas& canvas) {
    const Vec2 size = rect().size();
    const double thickness = look(SizeItem::THICKNESS), y = std::round((size.y - thickness) / 2);
    const auto& [least, most, step] = _range;
    const double part = most > least ? (_value - least) / (most - least) : 0;
    const double at = std::round(part * (size.x - GRIP_WIDTH));
    canvas.style({0, y, size.x, thickness}, look(disabled() ? StyleItem::DISABLED : StyleItem::NORMAL));
    if (!disabled() && at > 0) canvas.style({0, y, at + GRIP_WIDTH / 2, thickness}, look(StyleItem::FILL));
    const Rect grip{at, std::round((size.y - GRIP_HEIGHT) / 2), GRIP_WIDTH, GRIP_HEIGHT};
    const bool lit = _held || hovered() || has_focus();
    canvas.style(grip, look(disabled() ? StyleItem::DISABLED : lit ? StyleItem::HOVER : StyleItem::GRIP));
}

void Slider::control_input(InputEvent& event) {
    if (event.kind == InputKind::ACTION) {
        // At least a twentieth of the range per action: for 0 to 1 in steps of 0.01 that is 0.05,
        // not 0.01.
        const double step = std::max(_range.step, (_range.most - _range.least) / 20);
        if (event.text != "ui_left" && event.text != "ui_right") return;
        event.use();
        set_value(_value + (event.text == "ui_left" ? -step : step));
        return chosen(_value);
    }
    const bool pressed = event.is_press(MouseButton::LEFT);
    _held |= pressed;
    if (!_held || (event.kind != InputKind::MOUSE_BUTTON && event.kind != InputKind::MOUSE_MOTION)) return;
    event.use();
    if (event.is_release(MouseButton::LEFT)) { // it stays, also when the press was given up
        _held = false;
        return redraw();
    }
    const double room = rect().w - GRIP_WIDTH, before = _value;
    // The grip's middle follows the pointer, the inverse of `draw`: a width of 150 leaves 141 of
    // room, so x = 75 gives 70.5 / 141, half the range.
    if (room > 0) set_value(lerp(_range.least, _range.most, (event.position.x - GRIP_WIDTH / 2) / room));
    if (pressed || _value != before) chosen(_value);
}

} // namespace kt
