#pragma once

#include <string_view>

#include "engine/scene/input.h"
#include "engine/scene/node.h"

namespace kt {

class Control;
class Gamepad;

// The mouse of somebody who plays with a pad: single clicks on controls, and a cursor for maps and for dragging. Points
// lie on the canvas of the game's view.
class PadCursor : public Node {
public:
    explicit PadCursor(Gamepad& pad) : _pad(pad) {}

    bool is_on() const { return _on; }
    bool is_held() const { return _held; } // the left button is down
    const Vec2& at() const { return _at; }
    void set_on(bool on);
    void start_at_pointer();
    void hide_pointer() const; // nobody sees where it is: nothing is lit below it and explains itself

    bool press(std::string_view action); // false when it is off or has no use for the button
    bool let_go(); // of the held left button; false when it isn't held
    void steer(const Vec2& stick, double delta);

    void click(const Control& control, MouseButton button, bool twice = false); // a list gets it on its selected row

private:
    void _send_motion(const Vec2& at, const Vec2& by) const;
    void _send_button(const Vec2& at, MouseButton button, bool pressed, bool again = false) const;
    void _click(const Vec2& at, MouseButton button, bool twice = false) const;

    Gamepad& _pad;
    bool _on = false, _held = false;
    Vec2 _at{640, 400};
};

} // namespace kt
