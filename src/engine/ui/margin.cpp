#include "engine/ui/margin.h"

namespace kt {

Margin::Margin(const Sides& sides) : sides(this, sides) {
    _container = true;
    mouse = MouseFilter::PASS;
}

Vec2 Margin::content_minimum() const {
    Vec2 least{0};
    for (const Control* child : controls())
        if (child->visible() && !child->floating()) least = glm::max(least, child->minimum_size());
    return least + Sides(sides).sum();
}

void Margin::arrange() {
    const Sides margin = sides;
    const Vec2 room = rect().size() - margin.sum();
    for (Control* child : controls())
        if (child->visible() && !child->floating()) place(*child, {margin.left, margin.top, room.x, room.y});
}

} // namespace kt
