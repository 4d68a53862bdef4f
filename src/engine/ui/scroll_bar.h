#pragma once

#include <algorithm>

#include "engine/ui/control.h"

namespace kt {

// The bar of a control that scrolls along one axis: it shows `page` units of `total`, beginning at `value`. Its owner
// puts it in place, draws it and hands it the mouse.
class ScrollBar {
public:
    explicit ScrollBar(Control& owner, bool vertical = true) : _owner(owner), _vertical(vertical) {}

    Rect area; // its place in the owner; empty while there is nothing to scroll or the bar is hidden
    double step = 40; // how far a turn of the wheel goes

    double value() const { return _value; }
    double most() const { return std::max(0.0, _total - _page); } // the largest value
    double page() const { return _page; }
    double total() const { return _total; }
    bool needed() const { return _total > _page + 0.5; }
    void set_value(double value); // kept in range
    void set_range(double page, double total);
    void reveal(double from, double to); // as little as needed to see that part, or its beginning
    Signal<double> changed; // by the player or the program

    void draw(Canvas& canvas) const;
    // Presses on the bar, its dragging, and the wheel anywhere in the owner. What it used is marked so.
    void input(InputEvent& event);
    void let_go() { _held = false; }
    bool swipe(double by); // with the content under a finger; false when nothing scrolls
    double thickness() const;
    double room() const { return thickness() + 3; } // with the gap to what it scrolls

private:
    Rect _grip() const;

    Control& _owner;
    bool _vertical, _held = false, _over = false;
    double _value = 0, _page = 1, _total = 1;
    double _grab = 0; // the place on its grip where it is held
};

} // namespace kt
