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
    // Speeds up towards `wanted`, in metres a second, or comes to rest.
    void step(const Vec2& wanted, double seconds);

private:
    bool _is_free() const;
    void _push_out();
};

// The share of a way that a ball of this radius can go before it touches a wall.
double free_way(const std::vector<Bounds>& walls, const Vec3& from, const Vec3& way, double radius);

} // namespace kt
