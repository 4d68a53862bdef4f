#pragma once

#include "sim/space_object.h"

namespace kt {

// Of the objects that count, the one whose surface is nearest to `from`; null when none is less than `range` away.
template <class Objects, class Counts>
auto nearest(const SpaceObject& from, double range, const Objects& objects, const Counts& counts) {
    std::remove_reference_t<decltype(**std::begin(objects))>* found = nullptr;
    for (const auto& object : objects) {
        if (!counts(object)) continue;
        const double away = from.surface_distance_to(*object);
        if (away >= range) continue;
        found = object;
        range = away;
    }
    return found;
}

} // namespace kt
