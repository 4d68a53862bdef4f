#pragma once

#include <span>
#include <vector>

#include "engine/base/math.h"

namespace kt {

bool is_covered(const Rect& area, std::span<const Rect> by); // in part, by any of them

// Places for labels beside points on the screen, so that none covers another.
class LabelPlaces {
public:
    LabelPlaces(const Vec2& screen, std::vector<Rect> blocked);
    // The area of a label of this size beside a point, clear of the avoided areas too; without width where there is no
    // room.
    Rect place(const Vec2& point, const Vec2& size, std::span<const Rect> avoided = {});
    bool has_label(const Rect& area) const { return is_covered(area, _placed); }

private:
    Rect _usable;
    std::vector<Rect> _blocked, _placed;
};

} // namespace kt
