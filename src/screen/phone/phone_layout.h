#pragma once

#include "engine/base/math.h"

namespace kt {

// Where everything stands on a phone's screen. The interface around the game is as many units wide on every phone.
struct PhoneLayout {
    static constexpr double WIDTH = 540, STATUS = 46, MODULES = 66, TABS = 54, HEADER = 52;
    static constexpr Vec2 OVERVIEW_BUTTON{132, 40};

    double pixels; // that a unit covers
    double height; // of the screen, in units
    double bar; // height of the bar at the bottom, in units
    Rect game; // the view into space above it, in pixels
    Rect overview_button, header; // in units

    // `inset`: pixels at the top that a notch takes. While the game is paused there is no bar.
    PhoneLayout(const Vec2& screen, double inset, bool paused, bool has_modules);
};

} // namespace kt
