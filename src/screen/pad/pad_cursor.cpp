/*
 * Turns pad presses and stick pushes into mouse events and sends them through the application. It
 * works in two ways: as a cursor that is switched on, steered and pressed, or as single clicks on
 * a control while the cursor is off. Positions are kept on the canvas and converted to window
 * coordinates only when an event is made. Each event carries `OWN_DEVICE`, by which a receiver can
 * tell it from one of a real mouse.
 */
#include "screen/pad/pad_cursor.h"

#include "engine/app.h"
#include "engine/ui/button.h"
#include "engine/ui/column_list.h"
#include "engine/ui/view.h"
#include "screen/hud.h"
#include "screen/pad/gamepad.h"
#include "screen/pad/pad_focus.h"

namespace kt {

static constexpr double SPEED = 1100; // units a second at a full push

void PadCursor::start_at_pointer() {
    if (Gamepad::game())
        _at = glm::clamp(Gamepad::game_view().pointer(), Vec2(0), Gamepad::game_view().canvas_size() - 1.0);
}

void PadCursor::hide_pointer() const {
    const InputEvent away{.kind = InputKind::MOUSE_MOTION, .device = Gamepad::OWN_DEVICE, .canvas = {-1, -1}};
    App::instance()->send(away);
}

void PadCursor::set_on(bool on) {
    if (on == _on) return;
    _on = on;
    if (!on) {
        // The button is released before the pointer moves away, or a drag would be pulled along to
        // the point outside.
        let_go();
        if (Gamepad::active) hide_pointer();
        return;
    }
    const Control* focus = _pad.focus->focused();
    _at = focus ? focus->canvas_rect().center() : Gamepad::game_view().canvas_size() / 2.0;
    _send_motion(_at, Vec2(0));
}

bool PadCursor::press(std::string_view action) {
    if (!_on) return false;
    if (action == "gp_confirm") {
        _held = true;
        _send_button(_at, MouseButton::LEFT, true);
    } else if (action == "gp_context") {
        _click(_at, MouseButton::RIGHT);
    } else if (action == "gp_secondary") {
        _click(_at, MouseButton::LEFT, true);
    } else if (action == "gp_up" || action == "gp_down") {
        _click(_at, action == "gp_up" ? MouseButton::WHEEL_UP : MouseButton::WHEEL_DOWN);
    } else {
        return false;
    }
    return true;
}

bool PadCursor::let_go() {
    // The flag is cleared first, so a second call sends nothing, and it is cleared even when no
    // game is left to hear the release.
    if (!std::exchange(_held, false)) return false;
    if (Gamepad::game()) _send_button(_at, MouseButton::LEFT, false);
    return true;
}

// Small pushes are for aiming.
void PadCursor::steer(const Vec2& stick, double delta) {
    if (stick == Vec2(0)) return;
    const Vec2 before = _at;
    // The stick counts by its square: half a push gives 0.5 * 0.5 * 1100 = 275 units a second, a
    // full one 1100. The clamp keeps the point one unit inside the far edges.
    _at = glm::clamp(_at + stick * length(stick) * SPEED * delta, Vec2(0), Gamepad::game_view().canvas_size() - 1.0);
    if (_at != before) _send_motion(_at, _at - before);
}

void PadCursor::click(const Control& control, MouseButton button, bool twice) {
    Vec2 at = control.canvas_rect().center();
    // A list whose selected row has no height, or that has none selected, is clicked in its
    // middle.
    if (const auto* list = control.as<ColumnList>(); list && list->selected())
        if (const Rect row = list->row_rect(*list->selected()); row.h > 0) at = list->to_canvas(row.center());
    _click(at, button, twice);
    if (!_on) hide_pointer();
}

// ---- events of a mouse

void PadCursor::_send_motion(const Vec2& at, const Vec2& by) const {
    InputEvent event{.kind = InputKind::MOUSE_MOTION, .device = Gamepad::OWN_DEVICE};
    event.canvas = Gamepad::game_view().to_window(at);
    event.relative = event.canvas - Gamepad::game_view().to_window(at - by);
    App::instance()->send(event);
}

void PadCursor::_send_button(const Vec2& at, MouseButton button, bool pressed, bool again) const {
    InputEvent event{.kind = InputKind::MOUSE_BUTTON, .device = Gamepad::OWN_DEVICE, .pressed = pressed};
    event.button = button;
    event.double_click = again;
    event.canvas = Gamepad::game_view().to_window(at);
    App::instance()->send(event);
}

void PadCursor::_click(const Vec2& at, MouseButton button, bool twice) const {
    // The motion comes first, so that the pointer is already at the place when the button goes
    // down.
    _send_motion(at, Vec2(0));
    const Control* met = Gamepad::game_view().control_at(at);
    if (met && met->as<Button>()) twice = false; // it would buy two, or tick and untick
    // A double click is press, release, press marked as double, release; a single one ends after
    // the first pair.
    for (const bool again : {false, true}) {
        if (again && !twice) return;
        _send_button(at, button, true, again);
        _send_button(at, button, false);
    }
}

} // namespace kt
