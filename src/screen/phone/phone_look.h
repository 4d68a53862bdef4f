#pragma once

#include <functional>
#include <string_view>

#include "engine/ui/theme.h"

// How the interface around a phone's game looks.
namespace kt {

class Button;
class Node;
class Panel;

inline constexpr Color PHONE_BEHIND{0.035, 0.045, 0.06}, PHONE_BAR{0.03, 0.04, 0.055, 0.97},
    PHONE_SHEET{0.03, 0.045, 0.06, 0.94}, PHONE_HEADING{0.55, 0.75, 0.9}, PHONE_ACTIVE{0.45, 0.8, 1.0},
    PHONE_LINE{0.25, 0.38, 0.5};

Theme phone_theme();
void make_dense(Panel& panel); // enough to be read over anything
FlatStyle phone_panel(const Color& background, double margin = 0); // with a line along its top
// For a thumb: it fills its width, cuts its text and never has the focus.
Button& phone_button(Node& parent, std::string_view text, std::function<void()> press, const Vec2& least = {0, 54});

} // namespace kt
