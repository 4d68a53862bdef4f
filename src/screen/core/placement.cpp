/*
 * Computes where windows and corner panels go on the screen. `measure_free` first finds the area
 * between the HUD's panels, `home` turns a preferred side into a point in it, and `best` looks
 * around that point for the place with the lowest cost. `free_corner` works without any of that
 * state and accepts only places that cover nothing.
 */
#include "screen/core/placement.h"

#include <algorithm>
#include <limits>

namespace kt {

static constexpr double DISTANCE_COST = 4, LEAST_GAIN = 0.5;
static constexpr double LEAST_FREE = 100;
static constexpr double WIDE = 0.6; // of the free width: a wider window goes over the panels on the right
static constexpr Vec2 CORNER_MARGIN{10, 8}; // between a panel in a corner and the edges of the screen

void Surroundings::measure_free(std::span<const Rect> beside, std::span<const Rect> above, const Rect& below) {
    const double left = bar.w > 0 ? bar.right() + GAP : MARGIN;
    double top = MARGIN, right = screen.x - MARGIN, bottom = screen.y - MARGIN;
    // A panel narrows the free area only from its own half of the screen; one that was moved to
    // the other half is ignored.
    for (const Rect& panel : above)
        if (panel.w > 0 && panel.bottom() < screen.y / 2) top = std::max(top, panel.bottom() + GAP);
    for (const Rect& panel : beside)
        if (panel.w > 0 && panel.x > screen.x / 2) right = std::min(right, panel.x - GAP);
    if (below.w > 0 && below.y > screen.y / 2) bottom = std::min(bottom, below.y - GAP);
    // When panels leave hardly any room, the area may reach over them rather than shrink to
    // nothing or turn negative.
    free = {left, top, std::max(right - left, LEAST_FREE), std::max(bottom - top, LEAST_FREE)};
}

static double clamped_along(double at, double low, double high, double spare) {
    // Where the range is empty, the window is centred, or starts at 0 if it is larger than the
    // screen. With 800 units for 790, the spare 10 gives 5.
    return high < low ? std::max(0.0, spare / 2) : std::clamp(at, low, high);
}

Vec2 Surroundings::clamped(const Vec2& at, const Vec2& size) const {
    double left = MARGIN;
    // The window keeps clear of the bar only if it fits beside it; otherwise just the margin
    // holds.
    if (bar.w > 0 && size.x <= screen.x - bar.right() - GAP - MARGIN) left = std::max(left, bar.right() + GAP);
    const Vec2 spare = screen - size;
    return {clamped_along(at.x, left, spare.x - MARGIN, spare.x),
            clamped_along(at.y, MARGIN, spare.y - MARGIN, spare.y)};
}

Vec2 Surroundings::home(const Home& home, const Vec2& size) const {
    const double edge = screen.x - MARGIN - size.x;
    Vec2 at = free.center() - size / 2.0;
    if (home.x == HomeX::LEFT) at.x = free.x;
    // In a free width of 1000, a window of 600 stays beside the right panels, and one of 700 goes
    // to the screen's edge.
    if (home.x == HomeX::RIGHT) at.x = size.x <= WIDE * free.w ? free.right() - size.x : edge;
    if (home.x == HomeX::EDGE) at.x = edge;
    if (home.y == HomeY::TOP) at.y = free.y;
    if (home.y == HomeY::BOTTOM) at.y = free.bottom() - size.y;
    return clamped(at, size);
}

Vec2 Surroundings::best(const Vec2& home, const Vec2& size) const {
    // The least cost is sought only among these positions and those touching or lining up with an
    // obstacle. Home comes first, so it wins ties.
    std::vector<double> across{home.x,
                               free.x,
                               free.center().x - size.x / 2,
                               free.right() - size.x,
                               screen.x - size.x - MARGIN,
                               (screen.x - size.x) / 2};
    std::vector<double> down{home.y,
                             free.y,
                             free.center().y - size.y / 2,
                             free.bottom() - size.y,
                             screen.y - size.y - MARGIN,
                             (screen.y - size.y) / 2};
    for (const auto& [area, weight] : obstacles) {
        across.insert(across.end(), {area.right() + GAP, area.x - size.x - GAP, area.x});
        down.insert(down.end(), {area.bottom() + GAP, area.y - size.y - GAP, area.y});
    }

    Vec2 found = home;
    double least = std::numeric_limits<double>::infinity();
    for (const double x : across)
        for (const double y : down) {
            const Vec2 at = clamped({x, y}, size);
            // Being 100 units from home costs 400, as much as covering 20 by 20 units of weight 1.
            double cost = DISTANCE_COST * length(at - home);
            for (const auto& [area, weight] : obstacles) {
                // Further obstacles only add to the cost, as long as weights aren't negative.
                if (cost > least) break;
                const Rect covered = area.intersection({at.x, at.y, size.x, size.y});
                cost += covered.w * covered.h * weight;
            }
            // A later place must be cheaper by more than `LEAST_GAIN`, so rounding errors can't
            // move a window.
            if (cost >= least - LEAST_GAIN) continue;
            least = cost;
            found = at;
        }
    return found;
}

std::optional<Vec2> free_corner(const Vec2& size, const Vec2& screen, std::span<const Rect> taken) {
    const Vec2 corner = screen - size - CORNER_MARGIN;
    std::vector<double> across{corner.x}, down{corner.y, CORNER_MARGIN.y};
    for (const Rect& area : taken) {
        across.push_back(area.x - size.x - Surroundings::GAP);
        down.push_back(area.y - size.y - Surroundings::GAP);
    }
    std::optional<Vec2> best;
    for (const double x : across)
        for (const double y : down) {
            const Vec2 at(x, y);
            // One coordinate must lie on the right, bottom or top edge; the other may then slide
            // along it.
            if (x != corner.x && y != corner.y && y != CORNER_MARGIN.y)
                continue; // in the middle of space it is in the way
            // A panel too large for the screen makes `corner` negative, so every candidate fails
            // and the result is empty.
            if (x < 0 || y < 0 || x > corner.x || y > corner.y) continue;
            if (best && length(at - corner) >= length(*best - corner)) continue;
            const Rect area{x, y, size.x, size.y};
            if (std::ranges::none_of(taken, [&](const Rect& other) { return other.overlaps(area); })) best = at;
        }
    return best;
}

} // namespace kt
