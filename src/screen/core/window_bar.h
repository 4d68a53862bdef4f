#pragma once

#include <string>
#include <vector>

#include "engine/ui/control.h"

namespace kt {

class Button;
class ColorRect;
class Column;
class Hud;
class Label;
class Panel;
class Scroll;
class Window;
struct WindowRow;

// What the bar lists: the rows of window_list.cpp, and other windows while they are open.
struct WindowBarEntry {
    std::string name;
    const WindowRow* row;
    Ref<Window> window; // null while nobody has asked for it, and once it is gone
    std::string tip;
};

// The list of all windows at the left edge of the screen. A click opens, raises, minimizes or restores one.
class WindowBar : public Node {
public:
    explicit WindowBar(Hud& hud);

    Panel* panel = nullptr;
    bool collapsed = false;
    void toggle_collapsed();

    std::vector<WindowBarEntry> entries() const;

    void tick(double delta);
    void refresh_soon() { _refresh_in = 0; }
    void point_at(Window& window); // its row is scrolled into sight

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

    void _rebuild(std::vector<WindowBarEntry> entries);
    bool _fit_list(); // false when it has a new size, which the next layout gives it
    void _scroll_to_window();
    bool _is_top(const Window& window) const;
    State _state_of(const WindowBarEntry& entry) const;
    bool _is_gone(const WindowBarEntry& entry) const;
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
    Ref<Window> _pointed_at; // until its row stands in sight
    double _refresh_in = 0; // seconds
    Button* _quit = nullptr;
};

} // namespace kt
