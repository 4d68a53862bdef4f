#include "screen/phone/phone_touch.h"

#include "engine/app.h"
#include "engine/scene/tree.h"
#include "engine/ui/button.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/panel.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "screen/core/window_bar.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/phone/phone_device.h"
#include "screen/phone/phone_sheets.h"
#include "screen/phone/phone_shell.h"
#include "screen/phone/phone_windows.h"
#include "screen/station/station_interior.h"

namespace kt {

static constexpr double LONG_PRESS = 0.45; // seconds
static constexpr double WHEEL_STEP = 1.15; // by how much fingers spread for a step of the wheel
static constexpr double REST = 14; // pixels that a resting finger may move

PhoneTouch::PhoneTouch(PhoneShell& shell) : _shell(shell) {
    set_updating();
    listen(InputStage::SHELL);
}

void PhoneTouch::input(InputEvent& event, InputStage) {
    switch (event.kind) {
    case InputKind::TOUCH: return event.pressed ? _begin(event) : _end(event);
    case InputKind::TOUCH_MOTION: return _move(event);
    case InputKind::MOUSE_BUTTON:
    case InputKind::MOUSE_MOTION: return _mouse(event);
    default: return;
    }
}

void PhoneTouch::_begin(const InputEvent& event) {
    if (view()->control_at(event.canvas) != _shell.box) {
        if (_fingers.empty()) _rest(event.canvas);
        return;
    }
    _shell.sheets->close_unless_staying();
    _fingers[event.touch] = event.canvas;
    if (_fingers.size() == 1) {
        const Control* hit = _hit(event.canvas);
        _in_space = !hit;
        _rest(event.canvas);
        // Like any menu, the list of windows takes the touch beside it.
        _swallowing = hit && !hit->is_inside(*_shell.hud()->window_bar->panel) && _shell.windows->fold_list();
        if (_swallowing || _on_foot()) _held = -1;
        return;
    }
    _held = -1;
    _pinch = _spread();
    _zoomed = 1;
    _give_up_press();
}

void PhoneTouch::_rest(const Vec2& at) {
    // What the first of two quick taps has made grey needs no reason.
    const bool again = is_quick_after(_held_ms) && length(at - _held_at) <= double_click_reach(true);
    _reason = again ? std::optional<std::string>("") : std::nullopt;
    _swallowing = false;
    _held = 0;
    _held_at = at;
    _held_ms = Clock::ticks_msec();
}

Control* PhoneTouch::_hit(const Vec2& at) const {
    Control* hit = view()->control_at(at);
    return hit == _shell.box ? _shell.box->inner().control_at(_shell.box->to_inner(_shell.box->from_canvas(at))) : hit;
}

void PhoneTouch::_end(InputEvent& event) {
    if (!_fingers.erase(event.touch) && !_fingers.empty()) return;
    _ask_why();
    if (std::exchange(_held, -1) >= 0 && !_reason->empty()) _shell.inner_game->msg(*_reason, MsgColor::WARNING);
    _pinch = _fingers.size() < 2 ? 0 : _spread();
    if (_swallowing) event.use();
    _stop_swallowing();
}

// No pointer can rest on a grey button to learn why it is grey.
std::string PhoneTouch::_why_grey(const Vec2& at) const {
    const Control* hit = _hit(at);
    const auto* button = hit ? hit->as<Button>() : nullptr;
    return button && button->disabled() ? Controls::instance->worded(button->tooltip()) : "";
}

// The press has ended the typing of a number by now, and the release hasn't done anything yet.
void PhoneTouch::_ask_why() {
    if (!_reason) _reason = _why_grey(_held_at);
}

void PhoneTouch::_move(InputEvent& event) {
    if (Vec2* finger = _fingers.find(event.touch))
        *finger = event.canvas;
    else if (!_fingers.empty())
        return;
    if (length(event.canvas - _held_at) * view()->pixels_per_unit() > REST) _held = -1;
    if (_fingers.size() < 2) return;
    const double spread = _spread();
    if (_pinch > 1 && spread > 1) _zoom(spread / _pinch);
    _pinch = spread;
    event.use();
}

void PhoneTouch::_mouse(InputEvent& event) {
    if (event.kind == InputKind::MOUSE_MOTION) {
        if (_fingers.size() > 1) event.use();
        return;
    }
    if (event.button != MouseButton::LEFT) return;
    _mouse_down = event.pressed;
    if (!event.pressed) _ask_why();
    if (event.pressed || !_swallowing) return;
    event.use();
    _stop_swallowing();
}

void PhoneTouch::_stop_swallowing() {
    if (_fingers.empty() && !_mouse_down) _swallowing = false;
}

double PhoneTouch::_spread() const {
    return length(_fingers.begin()[0].second - _fingers.begin()[1].second) * view()->pixels_per_unit();
}

// There a resting finger has no menu to open.
bool PhoneTouch::_on_foot() const { return _in_space && _shell.hud()->interior->active; }

// Windows, and a station's rooms, know only the wheel.
void PhoneTouch::_zoom(double factor) {
    if (_in_space && !_on_foot()) return _shell.inner_game->camera_rig->zoom(1 / factor);
    _zoomed *= factor;
    const Vec2 middle = (_fingers.begin()[0].second + _fingers.begin()[1].second) / 2.0;
    for (; _zoomed >= WHEEL_STEP; _zoomed /= WHEEL_STEP) _click(MouseButton::WHEEL_UP, middle);
    for (; _zoomed <= 1 / WHEEL_STEP; _zoomed *= WHEEL_STEP) _click(MouseButton::WHEEL_DOWN, middle);
}

void PhoneTouch::_click(MouseButton button, const Vec2& at) {
    InputEvent click{.kind = InputKind::MOUSE_BUTTON, .device = -1, .button = button, .by_finger = true};
    click.canvas = at;
    for (const bool pressed : {true, false}) {
        click.pressed = pressed;
        App::instance()->send(click);
    }
}

void PhoneTouch::update(double delta) {
    if (_held < 0) return;
    _held += delta;
    if (_held >= LONG_PRESS) _long_press();
}

void PhoneTouch::_long_press() {
    _held = -1;
    const Control* hit = view()->control_at(_held_at);
    if (hit != _shell.box && (!hit || hit->pointer_input.listeners() == 0)) return; // a button is slowly pressed
    _swallowing = true;
    _give_up_press();
    _click(MouseButton::RIGHT, _held_at);
    PhoneDevice::current().vibrate(0.03);
}

// Neither a control nor space makes a click or a turn of what the finger did so far.
void PhoneTouch::_give_up_press() {
    _shell.box->inner().give_up_press();
    view()->give_up_press();
    // In space the finger seems to slide far away, and to leave the screen there.
    InputEvent away{.kind = InputKind::MOUSE_MOTION};
    InputEvent release{.kind = InputKind::MOUSE_BUTTON, .button = MouseButton::LEFT};
    away.canvas = release.canvas = Vec2(-1e5);
    tree()->send_input(away, InputStage::GAME);
    tree()->send_input(release, InputStage::GAME);
}

} // namespace kt
