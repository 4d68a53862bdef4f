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

// How far the corners of a rectangle are rounded.
struct Corners {
    double top_left = 0, top_right = 0, bottom_right = 0, bottom_left = 0;

    Corners() = default;
    Corners(double all) : Corners(all, all, all, all) {}
    Corners(double top_left, double top_right, double bottom_right, double bottom_left)
        : top_left(top_left), top_right(top_right), bottom_right(bottom_right), bottom_left(bottom_left) {}
    bool operator==(const Corners&) const = default;
};

// How a panel, a button or a bar is painted. The default paints nothing.
struct FlatStyle {
    Color background{0, 0, 0, 0};
    Color border_color{0, 0, 0, 0};
    Sides border; // widths
    Corners radius;
    Sides margin; // between the edge and the content
    bool fill = true; // whether the background is drawn at all

    bool operator==(const FlatStyle&) const = default;
};

} // namespace kt
