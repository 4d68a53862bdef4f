#include <algorithm>
#include <span>

#include "engine/base/clock.h"
#include "engine/scene/actions.h"
#include "engine/ui/button.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"

namespace kt {

static size_t slot(MouseButton button) { return static_cast<size_t>(button) & 15; }
static uint32_t bit(MouseButton button) { return 1u << slot(button); }

void View::dispatch(InputEvent& event) {
    _for_game = {};
    switch (event.kind) {
    case InputKind::MOUSE_BUTTON: _mouse_button(event); break;
    case InputKind::MOUSE_MOTION: _mouse_motion(event); break;
    case InputKind::TOUCH:
    case InputKind::TOUCH_MOTION: return; // they arrive as mouse events too
    default: return _keys(event);
    }
    if (event.used || !_for_game.box) return;
    event.canvas = _for_game.canvas;
    event.relative = _for_game.relative;
}

// --- What lies under the pointer

Control* View::_hit(Control& control, const Vec2& at) const {
    if (!control._visible || control._opacity == 0) return nullptr; // what isn't seen isn't pressed
    const Vec2 local = (at - control._rect.position()) / control._scale;
    const bool inside = Rect{0, 0, control._rect.w, control._rect.h}.contains(local);
    // Containers hold their children within themselves; others may have children anywhere.
    if (!inside && (control._clips || control._container)) return nullptr;
    const auto& children = control.controls();
    const bool reachable = !control._clips || control.clip_area().contains(local);
    for (size_t i = reachable ? children.size() : 0; i-- > 0;)
        if (!children[i]->_floating)
            if (Control* found = _hit(*children[i], local)) return found;
    return inside && control.mouse != MouseFilter::IGNORE ? &control : nullptr;
}

Control* View::control_at(const Vec2& canvas) const {
    for (size_t i = _tops.size(); i-- > 0;) {
        if (!_tops[i]->_was_shown || _tops[i] == _drag_picture) continue;
        if (Control* found = _hit(*_tops[i], canvas)) return found;
    }
    return nullptr;
}

// --- Delivery

bool View::_deliver(Control& control, InputEvent& event) {
    if (control.is_leaving() || !control.is_running()) return false;
    event.position = control.from_canvas(event.canvas);
    control.part_input(event);
    _part_pressed |= event.used && event.pressed;
    if (!event.used) control.pointer_input(event);
    if (!event.used && !control._disabled && !control.is_leaving()) control.control_input(event);
    return true;
}

Control* View::_climb(Control* control, InputEvent& event, const Control* last) {
    const bool wheel = event.is_wheel();
    while (control) {
        Control* up = control->_holder();
        const MouseFilter filter = control->mouse;
        if (filter != MouseFilter::IGNORE) _deliver(*control, event);
        if (event.used || (filter == MouseFilter::STOP && !wheel) || control == last) return control;
        control = up;
    }
    return nullptr;
}

void View::_follow(const Press& press, InputEvent& event) {
    Control* taker = press.taker;
    if (taker) _climb(press.hit && press.hit->is_inside(*taker) ? press.hit.get() : taker, event, taker);
}

// A release where no control is, so that it clicks nothing.
static InputEvent release_far_away(MouseButton button) {
    InputEvent release{.kind = InputKind::MOUSE_BUTTON, .button = button};
    release.canvas = Vec2(-1e5);
    return release;
}

void View::give_up_press() { _give_up_press(MouseButton::LEFT); }

void View::_give_up_press(MouseButton button) {
    if (button == MouseButton::LEFT) {
        abort_drag();
        _drag_source = _swiped = nullptr;
    }
    InputEvent release = release_far_away(button);
    _follow(std::exchange(_presses[slot(button)], {}), release);
}

// Somebody before the controls has used the release.
void View::_miss_release(MouseButton button) {
    _give_up_press(button);
    InputEvent release = release_far_away(button);
    if ((_game_buttons & bit(button)) && _game_box) _deliver(*_game_box, release);
    _taken_buttons &= ~bit(button);
    _game_buttons &= ~bit(button);
    _for_game = {};
    _hover_due = true;
}

void View::_mouse_button(InputEvent& event) {
    if (event.used) return _miss_release(event.button);
    _pointer = event.canvas;
    _finger_lifted = event.by_finger && !event.pressed;
    if (_tooltip_shown) _drawing_due = true;
    _tooltip_shown = false;
    _tooltip_since = Clock::ticks_msec();
    if (!event.pressed && !event.is_wheel()) return _release(event);

    Control* hit = control_at(event.canvas);
    if (_press_popups(event, hit)) return;
    if (event.is_spare_button() && !(hit && hit->all_buttons)) {
        if (top_popup()) event.use(); // only dialogs are open by now, and they keep keys to themselves, too
        return;
    }
    if (!event.is_wheel()) return _press(event, hit);
    _press_ms = Clock::LONG_AGO; // the next press means what was scrolled there
    _climb(hit, event);
    // Over a control it never zooms, unless an inner view left it to the game and nothing around that stops it.
    const Control* around = _for_game.box ? hit : nullptr;
    while (around && around->mouse != MouseFilter::STOP) around = around->_holder();
    event.used |= around || (hit && !_for_game.box);
}

bool View::is_pressed(const Control& control) const {
    return std::ranges::any_of(_presses,
                               [&](const Press& press) { return press.taker && press.taker->is_inside(control); });
}

bool View::note_press(const Control& control) {
    const bool soon = is_quick_after(std::exchange(_noted_ms, Clock::ticks_msec()));
    return std::exchange(_noted, KnownControl(control)).is(control) && soon;
}

void View::_release(InputEvent& event) {
    // What was dragged or swiped is no half of a double click.
    if (event.button == _press_button && length(event.canvas - _press_at) > drag_threshold(event))
        _press_ms = Clock::LONG_AGO;
    if (_drag && event.button == MouseButton::LEFT) return _finish_drag(event);
    if (_game_buttons & bit(event.button)) {
        _game_buttons &= ~bit(event.button);
        if (_game_box) _deliver(*_game_box, event);
        return;
    }
    const Press press = std::exchange(_presses[slot(event.button)], {});
    if (event.button == MouseButton::LEFT) _drag_source = _swiped = nullptr;
    if (event.by_finger) { // what waited for this moment asks how far the finger went
        event.relative = event.canvas - _press_at;
        event.double_click = _was_double;
    }
    const bool taken = _taken_buttons & bit(event.button);
    _taken_buttons &= ~bit(event.button);
    _follow(press, event);
    event.used |= taken;
    _update_hover();
}

void View::_press(InputEvent& event, Control* hit) {
    // A mouse and a finger may both hold it: the first press ends here.
    if ((_taken_buttons | _game_buttons) & bit(event.button)) _miss_release(event.button);
    if (event.button == MouseButton::LEFT || event.button == MouseButton::RIGHT) {
        const int64_t now = Clock::ticks_msec();
        const bool close = length(event.canvas - _press_at) <= double_click_reach(event.by_finger);
        const bool again = event.button == _press_button && close && is_quick_after(_press_ms);
        // Quick presses are for one thing: where the first has closed, moved or covered it, the next is for nothing. After
        // a double click another thing may follow. What costs, and the game below, wait until the hand has rested.
        const bool waits = !hit || hit->costs || hit->as<ViewBox>();
        if (again && (waits || !_was_double) && (top_popup() != _press_popup || !_press_on.is(control_at(_press_at)))) {
            if (waits) _press_ms = now;
            _taken_buttons |= bit(event.button);
            return event.use();
        }
        event.double_click |= again && !_was_double && event.button == MouseButton::LEFT && _press_on.is(hit);
        _was_double = event.double_click;
        _press_ms = now;
        _press_button = event.button;
        _press_at = event.canvas;
        _press_on = hit ? KnownControl(*hit) : KnownControl();
        _press_popup = top_popup();
    }

    const auto focusable = [](const Control& control) {
        return control.focus_mode != FocusMode::NONE && !control._disabled && control.is_running();
    };
    Control* taking = hit; // the one that gets the focus
    while (taking && !focusable(*taking) && taking->mouse != MouseFilter::STOP) taking = taking->_holder();
    if (taking && focusable(*taking)) {
        // A finger may have come to scroll: a field waits until it is lifted.
        if (!(event.by_finger && taking->as<TextField>())) set_focus(taking);
    } else if (event.button == MouseButton::LEFT && _focus && !(hit && hit->is_inside(*_focus))) {
        _leave_focus(taking);
    }

    if (hit) pressed(*hit);
    _part_pressed = false;
    Control* taker = _climb(hit, event);
    if (!taker) {
        _game_buttons |= bit(event.button);
        _game_box = _for_game.box;
        return;
    }
    event.used = true;
    _taken_buttons |= bit(event.button);
    if (taker->shown()) _presses[slot(event.button)] = {hit, taker};
    if (event.button == MouseButton::LEFT) {
        _drag_source = hit->shown() && !_part_pressed ? hit : nullptr;
        _drag_from = event.canvas;
    }
}

// A press that gives nobody the focus takes it from whoever has it. A button hands it back before it acts, but not to a
// field that was typed in: that has its number or its text by then, and the next keys are the game's.
void View::_leave_focus(const Control* pressed) {
    const Ref<Control> before = _focus;
    const auto* field = before->as<TextField>();
    const bool ends_typing = field && field->editing() && !field->keeps_keys;
    set_focus(nullptr);
    if (pressed && pressed->as<Button>() && !pressed->disabled() && before && !_focus && !ends_typing)
        set_focus(before);
}

void View::_mouse_motion(InputEvent& event) {
    _pointer = event.canvas;
    _finger_lifted &= event.by_finger;
    if (_swiped) {
        _swipe(*_swiped, event.relative);
        return event.use();
    }
    if (_drag_source && !_drag && length(event.canvas - _drag_from) > drag_threshold(event)) _begin_drag(event);
    if (_drag) {
        if (_drag_picture) _drag_picture->set_position(event.canvas + _drag_picture_offset);
        _drag->shift = event.shift, _drag->ctrl = event.ctrl, _drag->alt = event.alt;
        event.used = true;
        return _update_hover();
    }
    _update_hover();
    for (size_t i = 0; i < _presses.size(); ++i) {
        const auto others = std::span(_presses).first(i);
        if (std::ranges::find(others, _presses[i].taker, &Press::taker) == others.end()) _follow(_presses[i], event);
    }
    if (_taken_buttons) event.used = true;
    if (_game_buttons && !_taken_buttons && _game_box) _deliver(*_game_box, event);
    if (_taken_buttons || _game_buttons) return;
    if (_climb(_hovered, event)) event.used = true;
}

// --- Hover, cursor, tooltips

void View::_set_hover(Control* control) {
    std::vector<Ref<Control>> chain;
    for (Control* at = control; at; at = at->_holder()) {
        if (at->mouse != MouseFilter::IGNORE) chain.emplace_back(at);
        if (at->mouse == MouseFilter::STOP) break;
    }
    _hovered = control;
    if (chain == _hover_chain) return;
    const auto before = std::exchange(_hover_chain, chain);
    for (const auto& old : before) {
        if (!old || !old->_hovered || std::ranges::find(chain, old) != chain.end()) continue;
        old->_hovered = false;
        old->on_hover(false);
        old->mouse_left();
    }
    for (const auto& now : chain) {
        if (!now || now->_hovered) continue;
        now->_hovered = true;
        now->on_hover(true);
        now->mouse_entered();
    }
}

void View::_update_hover() {
    _hover_due = false;
    Control* hit = _pointer.x < 0 || _finger_lifted ? nullptr : control_at(_pointer);
    if (hit && !_may_point(*hit)) hit = nullptr;
    if (hit && !_drag && (_taken_buttons || _game_buttons)) { // a held button keeps the pointer where it was pressed
        const auto holds = [&](const Press& press) { return press.taker && hit->is_inside(*press.taker); };
        if (std::ranges::none_of(_presses, holds)) hit = nullptr;
    }
    _set_hover(hit);
}

Cursor View::cursor() const {
    if (_drag) return Cursor::DRAG;
    const Control* control = _hovered;
    for (const Press& press : _presses)
        if (press.taker) control = press.taker;
    // What has none of its own and lets the mouse through shows its parent's: a window's empty parts drag the window.
    for (; control; control = control->_holder()) {
        const Cursor cursor = control->cursor_at(control->from_canvas(_pointer));
        if (cursor != Cursor::ARROW || control->mouse == MouseFilter::STOP) return cursor;
    }
    return Cursor::ARROW;
}

void View::_update_tooltip() {
    std::string text;
    const bool speaks = _hovered && _is_free(*_hovered, {Popup::MENU}); // or it would cover the open menu
    if (speaks && !_drag && !_taken_buttons && !_game_buttons) {
        for (const Control* at = _hovered; at && text.empty(); at = at->above()) {
            if (at->mouse != MouseFilter::IGNORE) text = at->tooltip_at(at->from_canvas(_pointer));
            if (at->mouse == MouseFilter::STOP) break;
        }
    }
    if (text != _tooltip) {
        // A count or a time that runs on under a resting pointer changes in place.
        const bool runs_on = !text.empty() && !_tooltip.empty() && _pointer == _tooltip_at;
        if (_tooltip_shown) _drawing_due = true;
        _tooltip = std::move(text);
        if (!runs_on) {
            _tooltip_shown = false;
            _tooltip_since = Clock::ticks_msec();
            _tooltip_at = _pointer;
        }
    }
    if (_tooltip.empty() || _tooltip_shown || Clock::ticks_msec() - _tooltip_since < 500) return;
    _tooltip_shown = _drawing_due = true;
    _tooltip_at = _pointer;
}

// --- Keys, pads and text

void View::_keys(InputEvent& event) {
    if (_drag && event.pressed && Actions::matches(event, "ui_cancel")) {
        abort_drag();
        return event.use();
    }
    Control* popup = top_popup();
    Control* focus = focused();
    if (popup && !(focus && focus->is_inside(*popup))) focus = popup;
    if (focus && focus->is_running()) {
        focus->key_input(event);
        const bool is_action = event.kind == InputKind::ACTION; // `_navigate` hands on its press
        if (!event.used && !is_action && !focus->_disabled && !focus->is_leaving()) focus->control_input(event);
        if (!event.used && event.pressed && event.kind != InputKind::TEXT) _navigate(event);
        const bool is_new = event.pressed || event.kind == InputKind::TEXT; // what was held before is let go
        if (popup && !event.used && is_new && _is_modal(*popup)) event.use();
        if (event.used) return;
    }
    for (size_t i = _boxes.size(); i-- > 0 && !event.used;) // who hears it may remove some
        if (i < _boxes.size() && _boxes[i]->shown()) _boxes[i]->inner().dispatch(event);
}

bool View::_navigate(InputEvent& event) {
    static constexpr const char* ACTIONS[] = {"ui_accept", "ui_cancel", "ui_left", "ui_right", "ui_up", "ui_down"};
    Control* popup = top_popup();
    for (int i = 0; i < 6; ++i) {
        if (!Actions::matches(event, ACTIONS[i])) continue;
        InputEvent action = event;
        action.kind = InputKind::ACTION;
        action.text = ACTIONS[i];
        // The focused control first, then the popup around it: a dialog's own answers to accept and cancel.
        const Ref<Control> focus = focused();
        if (focus && (!popup || focus->is_inside(*popup)) && !focus->_disabled) focus->control_input(action);
        if (!action.used && popup && popup != focus) popup->control_input(action);
        event.used |= action.used;
        // Where no dialog wanted it, Escape lets go of the field.
        if (auto* field = i == 1 && focus ? focus->as<TextField>() : nullptr;
            field && field->editing() && !event.used) {
            field->stop_editing();
            event.use();
        }
        if (event.used || i < 2) return event.used;
        // A dialog that lost the focus finds it again.
        if (!focus && popup && _is_modal(*popup) && step_focus(1)) event.use();
        if (event.used || !focus || focus->focus_mode != FocusMode::ALL) return event.used;
        _press_ms = Clock::LONG_AGO; // the next press means another thing, also where a list scrolls it there
        // Used even where it leads nowhere: a push at the edge of a window must not steer the game.
        move_focus(static_cast<Direction>(i - 2));
        event.use();
        return true;
    }
    if (!_focus || _focus->focus_mode != FocusMode::ALL || event.kind != InputKind::KEY) return false;
    const bool back = Actions::matches(event, "ui_previous");
    if (!back && !Actions::matches(event, "ui_next")) return false;
    step_focus(back ? -1 : 1);
    event.use();
    return true;
}

} // namespace kt
