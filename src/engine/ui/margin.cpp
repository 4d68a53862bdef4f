/*
 * Adds its sides to the children's largest minimum and lays the children out inside the same
 * sides.
 */
#include "engine/ui/margin.h"

namespace kt {

Margin::Margin(const Sides& sides) : sides(this, sides) {
    _container = true;
    mouse = MouseFilter::PASS;
}

Vec2 Margin::content_minimum() const { return largest_minimum() + Sides(sides).sum(); }

void Margin::arrange() { fill_with_children(sides); }

} // namespace kt
