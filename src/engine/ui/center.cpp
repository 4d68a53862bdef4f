#include "engine/ui/center.h"

#include <algorithm>
#include <cmath>

namespace kt {

Center::Center() {
    _container = true;
    mouse = MouseFilter::PASS;
}

void Center::arrange() {
    const Vec2 room = rect().size();
    for (Control* child : controls()) {
        if (!child->takes_room()) continue;
        const Vec2 least = child->minimum_size();
        const double scale = std::min({1.0, room.x / least.x, room.y / least.y});
        if (scale > 0) child->set_scale(scale);
        const Vec2 at = glm::floor((room - least * child->scale()) / 2.0);
        place(*child, {at.x, at.y, least.x, least.y});
    }
}

} // namespace kt
