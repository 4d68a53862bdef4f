/*
 * Turns the screen's size into a scale and the rectangles that the phone's interface is placed by.
 */
#include "screen/phone/phone_layout.h"

#include <cmath>

namespace kt {

PhoneLayout::PhoneLayout(const Vec2& screen, double inset, bool paused, bool has_modules)
    : pixels(screen.x / WIDTH), height(screen.y / pixels),
      bar(paused ? 0 : STATUS + TABS + (has_modules ? MODULES : 0)) {
    constexpr double GAP = 6;
    // On 1080 pixels a unit covers 2, so a bar of 166 units takes 332. The maximum prevents a
    // negative height.
    game = {0, inset, screen.x, std::max(0.0, screen.y - std::floor(bar * pixels) - inset)};
    const double top = inset / pixels;
    overview_button = {WIDTH - OVERVIEW_BUTTON.x - GAP, top + GAP, OVERVIEW_BUTTON.x, OVERVIEW_BUTTON.y};
    header = {0, top, WIDTH, HEADER};
}

} // namespace kt
