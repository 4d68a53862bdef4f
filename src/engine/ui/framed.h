#pragma once

#include "engine/ui/style.h"

namespace kt {

// A flat face with a thin border, slightly rounded: the look of panels and controls.
inline FlatStyle framed(const Color& background, const Color& border, double margin = 8) {
    FlatStyle style;
    style.background = background;
    style.border_color = border;
    style.border = 1;
    style.radius = 2;
    style.margin = margin;
    return style;
}

} // namespace kt
