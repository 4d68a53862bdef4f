#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/control.h"

namespace kt {

class Gamepad;
class Window;

// Works windows with a pad: every control in them can get the focus while a pad is in use, and is as it was afterwards.
class PadFocus : public Node {
public:
    explicit PadFocus(Gamepad& pad) : _pad(pad) {}

    Control* focused() const; // null while the sticks fly the ship
    bool press(std::string_view action); // for the focused control; false leaves it to the toolkit
    // Whether a press is the second of two quick ones, and would meet what only the first has brought there.
    bool is_hasty(std::string_view action, Control& met);
    void next_window(); // also the panels of the HUD
    bool close_front(); // false when no window is open that may be closed
    // Gives a window the focus, where it was last or at its most useful control. False when there is nothing to focus.
    bool enter(Control& window);
    void enter_soon(Control& window, bool anew = false); // once it is laid out; the last one called wins
    void prepare(Control& below); // makes everything that can be clicked focusable
    void release(); // takes all of that back

    void keep(double delta); // once a frame: the focus never gets lost
    void steer(const Vec2& stick, double delta); // moves the focus
    void scroll(const Vec2& stick, double delta);

private:
    struct Change {
        Ref<Control> control;
        FocusMode focus_mode; // before
        bool follows_focus; // before, of a scroll area
    };
    // Where the focus stood. Lists are built anew all the time: then a button is known by its text on a card of that name.
    struct Stop {
        Ref<Control> window, control;
        std::string text, card;
        Vec2 at{0};
        bool is(const Stop& other) const {
            return text == other.text && (control == other.control || (!card.empty() && card == other.card));
        }
    };

    bool _is_panel(const Control& control) const; // a window or a panel of the HUD
    bool _is_closeable(const Window& window) const;
    Control* _window_of(Control& control) const;
    void _prepare_one(Control& control);
    Stop _stop_at(Control& control) const;
    void _remember();
    void _forget(const Control& window);
    // Where the focus stood, or else the nearest useful one. Null where it hasn't been since the window was opened.
    Control* _last_stop(const Control& window, const std::vector<Control*>& stops) const;
    void _find_lost();
    bool _ask_window(std::string_view action, Control& focused) const;
    bool _back(); // false where the focus was in no window: what has it may know how to close itself
    void _turn_page(int step);
    bool _leave_list(Direction way);

    Gamepad& _pad;
    bool _on = false; // the focus is in a window, and comes back there when it is lost
    Ref<Control> _window; // or the dialog that has it
    Ref<Control> _seen; // had the focus in the last frame
    std::vector<Change> _changes;
    std::vector<Stop> _memories; // one for each window
    Stop _pressed;
    double _hurry = 0; // seconds in which the next press is for the same thing
    std::vector<Ref<Control>> _round; // the windows in the order in which they take turns
    struct {
        Ref<Control> window;
        bool anew = false; // where it was last doesn't count
        int frames = 0;
    } _next;
    double _check_in = 0, _step_in = 0; // seconds
    int _steps = 0; // made by this push of the stick
};

} // namespace kt
