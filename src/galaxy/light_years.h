#pragma once

#include <span>
#include <string>
#include <string_view>

#include "data/table.h"
#include "engine/base/math.h"

namespace kt {

// Where the star systems really are, in light-years, and how far apart. The map that players read spaces them evenly;
// jump ranges follow these positions.
class GalaxyLy {
public:
    struct Position {
        std::string_view id; // the system's
        Vec3 at; // x and y as on the map, z above or below the plane
    };
    static const Table<Position> POS;
    static constexpr double LY_PER_MAP = 0.05; // light-years in a map unit, for a system without a position

    static Vec3 pos_ly(std::string_view system);
    static double ly(std::string_view a, std::string_view b); // infinite when either is no system
    static std::string fmt_ly(double distance); // "2.6 ly"

    struct Near {
        std::string_view system;
        double ly;
    };
    // Every other system up to that distance, the nearest first.
    static std::span<const Near> within(std::string_view system, double range);
};

} // namespace kt
