#include "screen/station/walker.h"

#include <algorithm>

namespace kt {

// How far a disc must move to touch a rectangle or another disc no more.
static Vec2 way_out(const Bounds& wall, const Vec2& at) {
    const Vec2 low(wall.min.x, wall.min.z), high(wall.max.x, wall.max.z), near = glm::clamp(at, low, high);
    const double away = length(at - near);
    if (away >= Walker::RADIUS) return Vec2(0);
    if (away > 1e-9) return (at - near) * (Walker::RADIUS / away - 1);
    // Its middle is inside: out by the nearest side.
    const double sides[4] = {at.x - low.x, high.x - at.x, at.y - low.y, high.y - at.y};
    const auto side = std::ranges::min_element(sides) - sides;
    const double by = (sides[side] + Walker::RADIUS) * (side % 2 ? 1 : -1);
    return side < 2 ? Vec2(by, 0) : Vec2(0, by);
}

static Vec2 way_out(const Walker::Disc& disc, const Vec2& at) {
    const Vec2 off = at - disc.at;
    const double away = length(off), least = disc.radius + Walker::RADIUS;
    if (away >= least) return Vec2(0);
    return away > 1e-9 ? off * (least / away - 1) : Vec2(least, 0);
}

void Walker::step(const Vec2& wanted, double seconds) {
    const double rate = wanted == Vec2(0) ? 9 : 12;
    velocity += (wanted - velocity) * (1 - std::exp(-rate * seconds));
    const Vec2 before = at;
    at += velocity * seconds;
    _push_out();
    if (!_is_free(at)) at = before; // wedged between two things: it stays outside both
    if (seconds > 0) velocity = (at - before) / seconds;
}

void Walker::_push_out() {
    for (int i = 0; i < 4; ++i) {
        for (const Bounds& wall : walls) at += way_out(wall, at);
        for (const Disc& disc : discs) at += way_out(disc, at);
    }
}

bool Walker::_is_free(const Vec2& place) const {
    constexpr double TOUCH = 0.01;
    const auto touches = [&](const auto& thing) { return length(way_out(thing, place)) > TOUCH; };
    return std::ranges::none_of(walls, touches) && std::ranges::none_of(discs, touches);
}

double free_way(const std::vector<Bounds>& walls, const Vec3& from, const Vec3& way, double radius) {
    constexpr double BEFORE = 0.99; // so that the next way can begin there
    double share = 1;
    for (const Bounds& wall : walls) share = std::min(share, wall.grown(radius).free_share(from, way));
    return share < 1 ? share * BEFORE : 1;
}

} // namespace kt
