#pragma once

#include "engine/base/math.h"

namespace kt {

// One value for each side of a rectangle.
struct Sides {
    double left = 0, top = 0, right = 0, bottom = 0;

    Sides() = default;
    Sides(double all) : left(all), top(all), right(all), bottom(all) {}
    Sides(double left, double top, double right, double bottom) : left(left), top(top), right(right), bottom(bottom) {}
    Vec2 sum() const { return {left + right, top + bottom}; }
    bool operator==(const Sides&) const = default;
};

// How a panel, a button or a bar is painted. The default paints nothing.
struct FlatStyle {
    Color background{0, 0, 0, 0};
    Color border_color{0, 0, 0, 0};
    Sides border; // widths
    double radius = 0; // of all corners
    Sides margin; // between the edge and the content
    bool fill = true; // whether the background is drawn at all

    bool operator==(const FlatStyle&) const = default;
};

} // namespace kt
