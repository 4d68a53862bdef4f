#include "screen/phone/phone_layout.h"

#include <cmath>

#include "engine/base/text.h"

namespace kt {

PhoneLayout::PhoneLayout(const Vec2& screen, double inset, bool paused, bool has_modules)
    : pixels(screen.x / WIDTH), height(screen.y / pixels),
      bar(paused ? 0 : STATUS + TABS + (has_modules ? MODULES : 0)) {
    constexpr double GAP = 6;
    game = {0, inset, screen.x, std::max(0.0, screen.y - std::floor(bar * pixels) - inset)};
    const double top = inset / pixels;
    overview_button = {WIDTH - OVERVIEW_BUTTON.x - GAP, top + GAP, OVERVIEW_BUTTON.x, OVERVIEW_BUTTON.y};
    header = {0, top, WIDTH, HEADER};
}

double next_speed(double fraction) {
    const double steps = std::round(fraction * 20); // of 5 %
    return steps == 20 ? 0.5 : steps == 10 ? 0.25 : 1;
}

std::string window_title(std::string_view key) {
    if (key.starts_with("win_")) key.remove_prefix(4);
    return capitalized(key);
}

} // namespace kt
