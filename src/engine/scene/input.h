#pragma once

#include <cstdint>
#include <string>

#include "engine/base/math.h"

namespace kt {

// Who hears an event, in this order, until somebody uses it.
enum class InputStage {
    CAPTURE, // who waits for any key at all, to bind it
    PAD, // the gamepad layer
    SHELL, // what stands around a game in an inner view
    TOOLS, // what lies over any game, as a console does
    POINTER, // whoever has captured the pointer; only mouse events, and only meanwhile
    // Here the controls of the view under the pointer or with the focus have their turn.
    WINDOWS, // visible windows, for keys that no control used
    GAME, // everybody else: children before parents, later siblings first
};

enum class InputKind { KEY, TEXT, MOUSE_BUTTON, MOUSE_MOTION, PAD_BUTTON, PAD_AXIS, TOUCH, TOUCH_MOTION, ACTION };

// clang-format off
// The wheel's turns are buttons too: each step is pressed and released.
enum class MouseButton : uint8_t {
    NONE, LEFT, RIGHT, MIDDLE, WHEEL_UP, WHEEL_DOWN, WHEEL_LEFT, WHEEL_RIGHT, X1, X2
};

enum class PadButton : int8_t {
    NONE = -1, A, B, X, Y, BACK, GUIDE, START, LEFT_STICK, RIGHT_STICK, LEFT_SHOULDER, RIGHT_SHOULDER,
    UP, DOWN, LEFT, RIGHT, MISC, PADDLE_1, PADDLE_2, PADDLE_3, PADDLE_4, TOUCHPAD
};

enum class PadAxis : int8_t { NONE = -1, LEFT_X, LEFT_Y, RIGHT_X, RIGHT_Y, LEFT_TRIGGER, RIGHT_TRIGGER };

// A key by its place on the keyboard (USB usage numbers, as everywhere here). What is printed on it depends on
// the player's layout.
enum class Key : int {
    NONE = 0,
    A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    N1 = 30, N2, N3, N4, N5, N6, N7, N8, N9, N0,
    ENTER = 40, ESCAPE, BACKSPACE, TAB, SPACE, MINUS, EQUALS, LEFT_BRACKET, RIGHT_BRACKET, BACKSLASH,
    SEMICOLON = 51, APOSTROPHE, GRAVE, COMMA, PERIOD, SLASH, CAPS_LOCK,
    F1 = 58, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    PRINT_SCREEN = 70, SCROLL_LOCK, PAUSE, INSERT, HOME, PAGE_UP, DELETE, END, PAGE_DOWN, RIGHT, LEFT, DOWN, UP,
    NUM_LOCK = 83, PAD_DIVIDE, PAD_MULTIPLY, PAD_MINUS, PAD_PLUS, PAD_ENTER,
    PAD_1 = 89, PAD_2, PAD_3, PAD_4, PAD_5, PAD_6, PAD_7, PAD_8, PAD_9, PAD_0, PAD_PERIOD,
    ISO_EXTRA = 100, MENU = 101,
    CTRL = 224, SHIFT, ALT, META, // left and right are one key each
    BACK = 270, // a phone has it; its number is not one of USB's
};
// clang-format on

struct InputEvent {
    InputKind kind = InputKind::KEY;
    int device = 0; // events made by the game itself carry a number below 0
    bool pressed = false;
    bool repeat = false;
    bool shift = false, ctrl = false, alt = false, meta = false;

    Key physical = Key::NONE;
    Key key = Key::NONE; // the place that carries this letter on a US keyboard: equal keys print equal letters
    std::string text; // what is printed on the key; of a TEXT event, what was typed; of an ACTION, its name

    MouseButton button = MouseButton::NONE;
    bool double_click = false;
    bool by_finger = false; // a touch made this mouse event
    Vec2 position{0}; // the point in the receiver's own units
    Vec2 canvas{0}; // the same point on the canvas of its view
    Vec2 relative{0}; // how far a motion went on that canvas

    PadButton pad_button = PadButton::NONE;
    PadAxis axis = PadAxis::NONE;
    double value = 0; // how far an axis is pushed, from -1 to 1, or an action, up to 1
    int touch = 0; // the number of the finger

    bool used = false; // an event that is used goes no further
    void use() { used = true; }
    bool is_press(MouseButton which) const { return kind == InputKind::MOUSE_BUTTON && pressed && button == which; }
    bool is_release(MouseButton which) const { return kind == InputKind::MOUSE_BUTTON && !pressed && button == which; }
    bool is_key(Key which) const { return kind == InputKind::KEY && pressed && physical == which; }
    // A middle or side button, which players may bind like a key.
    bool is_spare_button() const {
        return button == MouseButton::MIDDLE || button == MouseButton::X1 || button == MouseButton::X2;
    }
    bool is_wheel() const { return button >= MouseButton::WHEEL_UP && button <= MouseButton::WHEEL_RIGHT; }
};

} // namespace kt
