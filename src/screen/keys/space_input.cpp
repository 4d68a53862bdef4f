/*
 * Turns mouse and key events in open space into camera moves, ship orders and menus. A press
 * records where it happened and what was there, motion decides whether it has become a drag, and
 * the release acts only if it is still a click. The flags and the press position carry this from
 * one event to the next, so the order of updates within a press matters. Keys, and mouse buttons
 * without a fixed role here, go to run_key.
 */
#include "screen/keys/space_input.h"

#include "engine/render/camera.h"
#include "engine/scene/actions.h"
#include "engine/scene/input.h"
#include "engine/ui/drag_threshold.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "screen/hud.h"
#include "screen/keys/key_actions.h"
#include "screen/object_menus.h"
#include "sim/ship.h"

namespace kt {

SpaceInput::SpaceInput(Hud& hud) : _hud(hud), _game(*hud.game) { listen(InputStage::GAME); }

void SpaceInput::input(InputEvent& event, InputStage) {
    if (event.kind == InputKind::MOUSE_BUTTON) _on_button(event);
    if (event.kind == InputKind::MOUSE_MOTION) _on_motion(event);
    // Repeats are left out, so a held key runs its action once and does not keep switching a
    // toggle.
    if (event.kind == InputKind::KEY && event.pressed && !event.repeat && run_key(_hud, event)) event.use();
}

void SpaceInput::_on_button(InputEvent& event) {
    // Null stands for the wheel and the extra buttons, which act on the press and take no part in
    // clicks or drags.
    bool* const down = event.button == MouseButton::LEFT    ? &_left_down
                       : event.button == MouseButton::RIGHT ? &_right_down
                                                            : nullptr;
    if (!down) {
        if (event.is_press(MouseButton::WHEEL_UP))
            _game.camera_rig->zoom_in();
        else if (event.is_press(MouseButton::WHEEL_DOWN))
            _game.camera_rig->zoom_out();
        else if (event.pressed && run_key(_hud, event))
            event.use(); // a button that the player bound
        return;
    }
    if (event.pressed) {
        *down = true;
        _dragged = false;
        // Ships fly on between two quick presses: both are for the one that the first has met.
        _hasty = event.double_click && _pressed_on && _thing_at(_press_pos) != _pressed_on;
        // The check for a hasty press reads the position and id of the previous press, so both may
        // be overwritten only after it.
        _press_pos = event.canvas;
        _pressed_on = _thing_at(event.canvas);
        if (event.double_click && !_hasty) _on_double_click(event.canvas);
        return;
    }
    // The exchange clears the flag and tells whether the press was seen here; a release without
    // one clicks nothing.
    const bool clicked = std::exchange(*down, false) && !_dragged && !_hasty;
    if (!clicked) return;
    if (event.button == MouseButton::LEFT) return _on_left_click(event.canvas, event.ctrl);
    if (SpaceObject* object = _hud.pick(event.canvas))
        open_object_menu(_hud, object, event.canvas);
    else
        open_space_menu(_hud, event.canvas);
}

void SpaceInput::_on_motion(const InputEvent& event) {
    // A pilot on foot used the release of what was pressed in space.
    _left_down &= Actions::is_down(MouseButton::LEFT);
    // The mask can only clear a flag, never set one, so a button pressed elsewhere does not start
    // turning the camera.
    _right_down &= Actions::is_down(MouseButton::RIGHT);
    if (!_left_down && !_right_down) return;
    // Measured from the press, not from the last event, and kept until the next press: moving back
    // to the start does not make it a click again.
    if (length(event.canvas - _press_pos) > drag_threshold(event, 4)) _dragged = true;
    if (_dragged) _game.camera_rig->rotate_by(event.relative);
}

void SpaceInput::_on_left_click(const Vec2& at, bool ctrl) {
    SpaceObject* object = _hud.pick(at);
    if (!object) return;
    if (ctrl) return _game.ship_orders.lock(object);
    _game.ship_orders.select(object);
    _game.ship_orders.aim_at(object);
}

uint64_t SpaceInput::_thing_at(const Vec2& at) const {
    const SpaceObject* object = _hud.pick(at);
    return object ? object->id() : 0;
}

void SpaceInput::_on_double_click(const Vec2& at) {
    if (_game.can_command() && !_hud.pick(at))
        _game.ship_orders.fly_towards(_game.camera_rig->camera.ray_direction(at));
}

} // namespace kt
