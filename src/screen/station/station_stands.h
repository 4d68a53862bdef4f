#pragma once

#include <string_view>
#include <vector>

#include "screen/station/station_plan.h"

namespace kt {

class StationInterior;

// A terminal of the station's services, or a kiosk of its trade row.
struct StandDef {
    std::string_view title, description;
    StandPlace place;
    Color color;
    std::string_view service; // the window that it opens, by its name in the window bar
    void (*use)(StationInterior& interior) = nullptr; // what it does instead
    std::string_view vendor; // only of kiosks
};
const std::vector<StandDef>& station_stands(); // the terminals first
Bounds air_around(const StandDef& stand); // as far as the lamp of its screen lights the room

inline constexpr double STAND_SPOT = 1.1; // metres in front of it one stands to use it
// The lamp of its screen, which brightens for whoever can use it.
inline constexpr double STAND_LIGHT = 3.5; // metres that it reaches
inline constexpr double STAND_CALM = 0.8, STAND_BRIGHT = 1.8; // energy
inline constexpr Vec3 STAND_LAMP{0, 1.6, -0.6};

} // namespace kt
