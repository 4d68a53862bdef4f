#include "engine/ui/center.h"

#include <cmath>

namespace kt {

Center::Center() {
    _container = true;
    mouse = MouseFilter::PASS;
}

Vec2 Center::content_minimum() const { return largest_minimum(); }

void Center::arrange() {
    for (Control* child : controls()) {
        if (!child->takes_room()) continue;
        const Vec2 least = child->minimum_size();
        const Vec2 at = glm::floor((rect().size() - least) / 2.0);
        place(*child, {at.x, at.y, least.x, least.y});
    }
}

} // namespace kt
