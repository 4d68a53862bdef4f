/*
 * Finds room for labels one after another, trying right and left of the point at its own height,
 * then shifted down, then up. Each success is remembered in `_placed`, so the order of calls
 * decides who gets the better place.
 */
#include "screen/core/label_places.h"

#include <algorithm>
#include <cmath>

namespace kt {

static constexpr double GAP = 6, EDGE = 4; // free beside the point, and along the edge of the screen

bool is_covered(const Rect& area, std::span<const Rect> by) {
    return std::ranges::any_of(by, [&](const Rect& other) { return other.overlaps(area); });
}

LabelPlaces::LabelPlaces(const Vec2& screen, std::vector<Rect> blocked)
    : _usable(Rect{0, 0, screen.x, screen.y}.grown(-EDGE)), _blocked(std::move(blocked)) {}

Rect LabelPlaces::place(const Vec2& point, const Vec2& size, std::span<const Rect> avoided) {
    const auto find_over = [&](const Rect& area) -> const Rect* {
        for (const std::span<const Rect> taken : {std::span<const Rect>(_placed), avoided})
            for (const Rect& other : taken)
                if (other.overlaps(area)) return &other;
        return nullptr;
    };
    for (const int way : {0, 1, -1}) // level with its point, if it can be, else below or above
        for (const double x : {point.x + GAP, point.x - GAP - size.x}) {
            Rect area{x, point.y - size.y / 2, size.x, size.y};
            // Each pass jumps just past the label in the way. A label 10 high at y 100 starts at
            // 95; if another ends at 104, it moves to 105.
            for (int pass = 0; way != 0 && pass < 8; ++pass) {
                const Rect* over = find_over(area);
                if (!over) break;
                area.y = way > 0 ? over->bottom() + 1 : over->y - size.y - 1;
            }
            // Shifted more than three label heights, it would no longer seem to belong to its
            // point.
            if (_usable.intersection(area) != area || std::abs(area.center().y - point.y) > 3 * size.y) continue;
            if (is_covered(area, _blocked) || find_over(area)) continue;
            _placed.push_back(area);
            return area;
        }
    return {};
}

} // namespace kt
