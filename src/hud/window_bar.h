#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/control.h"

namespace kt {

class Button;
class Column;
class ColorRect;
class Hud;
class Label;
class Panel;
class Scroll;

// A window as the bar lists it. One that doesn't exist yet is made by `open`.
struct WindowBarEntry {
    std::string name;
    Control* win = nullptr;
    std::function<void()> open; // none for windows that only show up here while they are open
    std::string tip;
    std::function<bool()> on = {}; // of a row that switches something on and off
};

// The list of all windows at the left edge of the screen. A click opens, raises, minimizes or restores one.
class WindowBar : public Node {
public:
    explicit WindowBar(Hud& hud);

    Panel* panel = nullptr;
    bool collapsed = false;
    void toggle_collapsed();

    std::vector<WindowBarEntry> _entries() const;

    void restore(Control* win); // open, in front, and back from the bar
    void minimize(Control* win);
    void close(Control* win);
    bool is_top(const Control& win) const;
    static Button* close_button(const Control& win); // in its title; null without one
    void tick(double delta);
    void refresh_soon() { _refresh_in = 0; }

protected:
    void ready() override;

private:
    enum class State { CLOSED, OPEN, MINIMIZED };
    struct Line {
        WindowBarEntry entry;
        ColorRect* strip;
        Button* button;
        State state = State::CLOSED;
        bool top = false, styled = false;
        std::string tip;
    };

    void _add_extra(std::vector<WindowBarEntry>& entries) const;
    void _rebuild(std::vector<WindowBarEntry> entries);
    void _fit_list();
    void _scroll_to_window();
    void _watch(Control& win);
    void _add_minimize_button(Control& win);
    State _state_of(const WindowBarEntry& entry) const;
    void _style(Line& line);
    void _click(size_t index);
    void _open_menu(size_t index);
    void _show_collapsed();

    Hud& _hud;
    Label* _heading = nullptr;
    Button* _collapse = nullptr;
    Scroll* _scroll = nullptr;
    Column* _list = nullptr;
    std::vector<Line> _lines;
    std::vector<Ref<Control>> _watched; // tell the bar when they open and close
    std::vector<Ref<Control>> _searched; // for a close button, to get a minimize button beside it
    Ref<Control> _in_sight; // its row is scrolled into view at the next refresh
    double _refresh_in = 0; // seconds
    Button* _quit = nullptr;
};

} // namespace kt
