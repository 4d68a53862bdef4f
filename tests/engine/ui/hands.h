#pragma once

#include <string_view>

#include "engine/scene/input.h"
#include "engine/ui/control.h"

namespace kt {

// The hands of a player on mouse, keys and pad. Each act takes a frame.
class Hands {
protected:
    virtual ~Hands() = default;
    virtual void send(const InputEvent& event) = 0; // and a frame passes
    virtual void pause(double seconds = 0) = 0; // at least a frame

    bool finger = false; // instead of a mouse

    void move(const Vec2& to) {
        InputEvent event{.kind = InputKind::MOUSE_MOTION, .by_finger = finger};
        event.relative = to - _at;
        event.canvas = _at = to;
        send(event);
    }
    void press(MouseButton button = MouseButton::LEFT, bool again = false) { _button(button, true, again); }
    void release(MouseButton button = MouseButton::LEFT) { _button(button, false); }
    void click(const Vec2& at, MouseButton button = MouseButton::LEFT) {
        move(at);
        press(button);
        release(button);
        pause(0.5); // so that two clicks are no double click
    }
    void click(const Control& control, MouseButton button = MouseButton::LEFT) {
        pause(); // it may have been made just now
        click(control.canvas_rect().center(), button);
    }
    void drag(const Vec2& from, const Vec2& to) {
        move(from);
        press();
        move((from + to) / 2.0);
        move(to);
        release();
    }
    void turn_wheel(MouseButton button, int steps = 1) {
        for (int i = 0; i < steps; ++i) press(button), release(button);
    }
    void key(Key key, bool shift = false, bool ctrl = false) {
        for (const bool pressed : {true, false})
            send({.kind = InputKind::KEY,
                  .pressed = pressed,
                  .shift = shift,
                  .ctrl = ctrl,
                  .physical = key,
                  .key = key});
    }
    void pad(PadButton button) {
        for (const bool pressed : {true, false}) hold(button, pressed);
    }
    void hold(PadButton button, bool on = true) {
        send({.kind = InputKind::PAD_BUTTON, .pressed = on, .pad_button = button});
    }
    void push(PadAxis axis, double value) { send({.kind = InputKind::PAD_AXIS, .axis = axis, .value = value}); }
    // The letters alone, without their keys.
    void type(std::string_view text) {
        for (const char letter : text) send({.kind = InputKind::TEXT, .text = std::string(1, letter)});
    }

private:
    void _button(MouseButton button, bool pressed, bool again = false) {
        InputEvent event{.kind = InputKind::MOUSE_BUTTON, .pressed = pressed, .button = button, .double_click = again};
        event.by_finger = finger;
        event.canvas = _at;
        send(event);
    }

    Vec2 _at{0};
};

} // namespace kt
