#pragma once

#include <string_view>
#include <vector>

#include "engine/base/clock.h"
#include "engine/ui/control.h"
#include "engine/ui/known_control.h"

namespace kt {

class ColumnList;
class Gamepad;
class Window;

// Works windows with a pad: every control in them can get the focus while a pad is in use, and is as it was afterwards.
//
// Players press before they look, so the focus keeps four rules:
// - It stays with its thing, also where a list is built anew; from what is gone it goes to what is useful nearby
//   (`_last_stop`).
// - It never goes by itself to what costs (`Control::costs`).
// - Two quick presses are for one thing: the second doesn't meet what only the first has brought there (`accept_press`).
// - No press is lost: when the focus is gone, it is found again at once (`_find_lost`), and at a station, where there is
//   nothing to fly, a press without one looks for a window.
class PadFocus : public Node {
public:
    explicit PadFocus(Gamepad& pad) : _pad(pad) {}

    Control* focused() const; // null while the sticks fly the ship
    bool press(std::string_view action); // for the focused control; false leaves it to the toolkit
    // Notes a press. False for the second of two quick ones when it doesn't meet what the first one met: it does nothing.
    bool accept_press(std::string_view action, const Control& met);
    void next_window(); // also the panels of the HUD
    bool close_front(); // false when the frontmost window stays, or none is open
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
    struct Memory {
        Ref<Control> window;
        KnownControl thing; // that had the focus there
        Vec2 at; // its middle on the canvas
    };

    bool _is_panel(const Control& control) const; // a window or a panel of the HUD
    bool _is_closeable(const Window& window) const;
    Control* _window_of(Control& control) const;
    void _prepare_one(Control& control);
    void _remember();
    void _forget(const Control& window);
    // Null where the focus hasn't been since the window was opened.
    Control* _last_stop(const Control& window, const std::vector<Control*>& stops) const;
    void _find_lost();
    bool _ask_window(std::string_view action, Control& focused) const;
    bool _back(); // false where the focus was in no window: what has it may know how to close itself
    void _enter_card(Control& card); // to what is useful in it, or else to its menu
    void _turn_page(int step);
    bool _leave_list(Direction way);
    bool _enter_neighbor(const ColumnList& list, Direction way); // false when nothing free stands there

    Gamepad& _pad;
    bool _on = false; // the focus is in a window, and comes back there when it is lost
    Ref<Control> _window; // the window, panel or dialog that has the focus
    Ref<Control> _seen; // had the focus in the last frame
    std::vector<Change> _changes;
    std::vector<Memory> _memories; // one for each window
    KnownControl _pressed;
    int64_t _pressed_ms = Clock::LONG_AGO;
    std::vector<Ref<Control>> _round; // the windows in the order in which they take turns
    struct {
        Ref<Control> window;
        bool anew = false; // where it was last doesn't count
        int frames = 0;
    } _next;
    double _check_in = 0, _step_in = 0; // seconds
    int _steps = 0; // made by this push of the stick, or of a button that has a direction
    Ref<Control> _runs_in; // the list in which a button for up or down was pressed: it goes on there while it is held
};

} // namespace kt
