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
    std::vector<Rect> taken = _placed;
    taken.insert(taken.end(), avoided.begin(), avoided.end());
    for (const int way : {0, 1, -1}) // level with its point, if it can be, else below or above
        for (const double x : {point.x + GAP, point.x - GAP - size.x}) {
            Rect area{x, point.y - size.y / 2, size.x, size.y};
            for (int pass = 0; way != 0 && pass < 8; ++pass) {
                const auto over = std::ranges::find_if(taken, [&](const Rect& r) { return r.overlaps(area); });
                if (over == taken.end()) break;
                area.y = way > 0 ? over->bottom() + 1 : over->y - size.y - 1;
            }
            if (_usable.intersection(area) != area || std::abs(area.center().y - point.y) > 3 * size.y) continue;
            if (is_covered(area, _blocked) || is_covered(area, taken)) continue;
            _placed.push_back(area);
            return area;
        }
    return {};
}

} // namespace kt
