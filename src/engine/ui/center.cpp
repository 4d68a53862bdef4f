/*
 * Shrinks each child that takes room until its minimum fits, never enlarging it, and centres it on
 * whole units.
 */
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
        child->set_scale(std::min({1.0, room.x / least.x, room.y / least.y}));
        const double scale = child->scale();
        // The size is in the child's own units: a room of 50 at scale 0.5 is 100 wide.
        const Vec2 size = child->expand ? glm::max(room / scale, least) : least;
        const Vec2 at = glm::floor((room - size * scale) / 2.0);
        place(*child, {at.x, at.y, size.x, size.y});
    }
}

} // namespace kt
