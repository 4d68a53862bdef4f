#pragma once

#include <gmock/gmock.h>

#include "engine/app.h"
#include "engine/base/clock.h"
#include "engine/ui/control.h"
#include "engine/ui/view.h"

namespace kt {

// A running program without a window, and the hands of a player on its mouse, keys and pad. Each act takes a frame.
class Player : public testing::Test {
protected:
    Player() { Clock::take_over(1.8e9); }
    ~Player() override { Clock::release(); }

    App app{{.mode = App::Mode::HEADLESS}};
    Tree& tree = app.tree();
    View& view = app.view();
    Control& root = view.root();

    bool finger = false; // instead of a mouse

    void wait(double seconds = 0) {
        for (double passed = 0; passed <= seconds; passed += 1.0 / 60) {
            Clock::advance(1.0 / 60);
            app.step();
        }
    }

    void move(const Vec2& to) {
        InputEvent event{.kind = InputKind::MOUSE_MOTION, .by_finger = finger};
        event.relative = to - _at;
        event.canvas = _at = to;
        _send(event);
    }
    void press(MouseButton button = MouseButton::LEFT) { _button(button, true); }
    void release(MouseButton button = MouseButton::LEFT) { _button(button, false); }
    void click(const Vec2& at, MouseButton button = MouseButton::LEFT) {
        move(at);
        press(button);
        release(button);
        wait(0.5); // so that two clicks are no double click
    }
    void click(const Control& control, MouseButton button = MouseButton::LEFT) {
        wait(); // it may have been made just now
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
    // False when nobody used it.
    void key(Key key, bool shift = false) {
        InputEvent event{.kind = InputKind::KEY, .pressed = true, .shift = shift, .physical = key, .key = key};
        _send(event);
        event.pressed = false;
        _send(event);
    }
    // The letters alone, without their keys.
    void type(std::string_view text) {
        for (const char letter : text) {
            InputEvent event{.kind = InputKind::TEXT, .text = std::string(1, letter)};
            view.dispatch(event);
        }
        wait();
    }

private:
    void _button(MouseButton button, bool pressed) {
        InputEvent event{.kind = InputKind::MOUSE_BUTTON, .pressed = pressed, .button = button, .by_finger = finger};
        event.canvas = _at;
        _send(event);
    }
    void _send(const InputEvent& event) {
        app.send(event);
        wait();
    }

    Vec2 _at{0};
};

} // namespace kt
