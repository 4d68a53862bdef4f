#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/base/math.h"

// Where a window opens that the player never moved: near the home of its kind, beside the panels of the HUD and the
// windows that are open already. All numbers are canvas units.
namespace kt {

enum class HomeX { LEFT, CENTER, RIGHT, EDGE }; // RIGHT is beside the panels at the edge, EDGE over them
enum class HomeY { TOP, CENTER, BOTTOM };

struct Home {
    HomeX x = HomeX::CENTER;
    HomeY y = HomeY::CENTER;
};

struct Obstacle {
    Rect area;
    double weight; // of a covered unit of area
};

// What surrounds a window that looks for its place. Rectangles without a size stand for what isn't shown.
struct Surroundings {
    static constexpr double MARGIN = 8; // free at every edge of the screen
    static constexpr double GAP = 6; // between neighbours

    Vec2 screen{0};
    Rect bar; // the window bar
    Rect free; // between the panels at the edges
    std::vector<Obstacle> obstacles;

    // `beside`: panels on the right; `above`: what hangs from the top; `below`: the ship panel.
    void measure_free(std::span<const Rect> beside, std::span<const Rect> above, const Rect& below);
    Vec2 clamped(const Vec2& at, const Vec2& size) const;
    Vec2 home(const Home& home, const Vec2& size) const;
    // Where a window of this size covers least and is nearest to its home.
    Vec2 best(const Vec2& home, const Vec2& size) const;
};

// The place at an edge of the screen that covers nothing and is nearest to the bottom right corner; none where there is
// no room.
std::optional<Vec2> free_corner(const Vec2& size, const Vec2& screen, std::span<const Rect> taken);

} // namespace kt
