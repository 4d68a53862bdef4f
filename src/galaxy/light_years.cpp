/*
 * Turns systems into positions in light-years, positions into distances, and distances into a
 * sorted list of neighbours for each system. The lists are worked out together at the first call
 * of `within` and never change afterwards, so a query is only a lookup and a binary search.
 */
#include "galaxy/light_years.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

Vec3 GalaxyLy::pos_ly(std::string_view system) {
    if (const Position* position = POS.find(system)) return position->at;
    // A map place of {150, -43} becomes {7.5, -2.15, 0}.
    const Vec2 map = GameData::SYSTEMS[system].map * LY_PER_MAP;
    return {map.x, map.y, 0};
}

double GalaxyLy::ly(std::string_view a, std::string_view b) {
    if (!GameData::SYSTEMS.has(a) || !GameData::SYSTEMS.has(b)) return std::numeric_limits<double>::infinity();
    return distance(pos_ly(a), pos_ly(b));
}

std::string GalaxyLy::fmt_ly(double distance) { return strf("%.1f ly", distance); }

std::span<const GalaxyLy::Near> GalaxyLy::within(std::string_view system, double range) {
    // Each system's others, sorted once: the map asks at every redraw.
    static const auto SORTED = [] {
        std::vector<std::vector<Near>> all;
        for (const SystemDef& from : GameData::SYSTEMS) {
            auto& others = all.emplace_back();
            for (const SystemDef& to : GameData::SYSTEMS)
                if (&to != &from) others.push_back({to.id, ly(from.id, to.id)});
            // Systems at equal distance stay in table order.
            std::ranges::stable_sort(others, {}, &Near::ly);
        }
        return all;
    }();
    const int number = GameData::SYSTEMS.index_of(system);
    if (number < 0) return {};
    const auto& others = SORTED[number];
    // A system exactly at `range` is included. The span points into the static lists and stays
    // valid.
    return {others.begin(), std::ranges::upper_bound(others, range, {}, &Near::ly)};
}

} // namespace kt
