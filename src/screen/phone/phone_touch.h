#pragma once

#include <optional>
#include <string>

#include "engine/base/clock.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/node.h"

namespace kt {

class Control;
class PhoneShell;
enum class MouseButton : uint8_t;

// What fingers do beyond taps and drags, which reach the game as those of a mouse: a long press is a right click, also on
// the bar below the game, and two fingers zoom.
class PhoneTouch : public Node {
public:
    explicit PhoneTouch(PhoneShell& shell);

protected:
    void update(double delta) override;
    void input(InputEvent& event, InputStage stage) override;

private:
    void _begin(const InputEvent& event);
    void _end(InputEvent& event);
    void _rest(const Vec2& at); // a finger has come down, and may stay
    std::string _why_grey(const Vec2& at) const; // "" where no grey button is, or none that says it
    void _ask_why();
    void _move(InputEvent& event);
    void _mouse(InputEvent& event);
    void _long_press();
    Control* _hit(const Vec2& at) const; // of the game, or of what stands around it
    static void _click(MouseButton button, const Vec2& at); // as a mouse does
    void _give_up_press();
    void _stop_swallowing();
    bool _on_foot() const; // in a station, with no window in the way
    double _spread() const; // between the first two fingers, in pixels
    void _zoom(double factor); // above 1 what lies under the fingers grows

    PhoneShell& _shell;
    OrderedMap<int, Vec2> _fingers; // that began on the view, by their numbers
    double _pinch = 0; // the last spread, 0 without a second finger
    bool _in_space = false; // no window lay under the first finger
    double _zoomed = 1; // how far two fingers have spread since the last step of the wheel; 1 is not at all
    double _held = -1; // seconds, below 0 while no finger rests
    Vec2 _held_at{0};
    int64_t _held_ms = Clock::LONG_AGO; // when that finger came down
    std::optional<std::string> _reason; // why the button there was grey; none before the finger is lifted
    // The release of this touch does nothing: it was a long press, or it folded the list of windows. A finger's mouse
    // events come before its own or after them.
    bool _swallowing = false, _mouse_down = false;
};

} // namespace kt
