/*
 * Holds a fraction that `set_value` clamps and rounds, redrawing only when the rounded value
 * differs, and paints the fill over a full-width background.
 */
#include "engine/ui/progress_bar.h"

#include <cmath>

namespace kt {

void ProgressBar::set_value(double value) {
    value = std::round(clamp01(value) * 1000) / 1000;
    if (value == _value) return;
    _value = value;
    redraw();
}

void ProgressBar::draw(Canvas& canvas) {
    const Vec2 size = rect().size();
    canvas.style({0, 0, size.x, size.y}, look(StyleItem::NORMAL));
    if (_value > 0) canvas.style({0, 0, size.x * _value, size.y}, look(StyleItem::FILL));
}

} // namespace kt
