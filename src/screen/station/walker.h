#pragma once

#include <vector>

#include "engine/render/bounds.h"

namespace kt {

// A body on foot among things that stand in its way. It never jumps and the floor is level, so only what is across and
// along counts: it is a disc, and slides along whatever it touches.
class Walker {
public:
    static constexpr double RADIUS = 0.38, HEIGHT = 1.8; // metres

    struct Disc {
        Vec2 at;
        double radius;
    };
    std::vector<Bounds> walls;
    std::vector<Disc> discs;

    Vec2 at{0};
    Vec2 velocity{0}; // after a step the one it really had
    void place(const Vec2& there) { at = there, velocity = Vec2(0); }
    bool fits() const { return _is_free(at); }
    // Speeds up towards `wanted`, in metres a second, or comes to rest.
    void step(const Vec2& wanted, double seconds);
    // The corners of the way around whatever stands between, its end last: that place or the nearest one to it that can
    // be reached. Empty when there is none nearer than here.
    std::vector<Vec2> way_to(const Vec2& there) const;

private:
    bool _is_free(const Vec2& place) const;
    std::vector<Vec2> _steps_to(const Vec2& there) const;
    bool _is_straight(const Vec2& from, const Vec2& to) const; // and free
    void _push_out();
};

// The share of a way that a ball of this radius can go before it touches a wall.
double free_way(const std::vector<Bounds>& walls, const Vec3& from, const Vec3& way, double radius);

} // namespace kt
