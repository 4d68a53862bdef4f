/*
 * Lists every place in a station where something can be used, and works out the box of air that
 * the lamp of one such place lights. The list is put together on the first call, terminals before
 * kiosks, and the same vector is handed out from then on, so references to its entries stay good.
 * An entry has either a window's name in `service` or a function in `use`.
 */
#include "screen/station/station_stands.h"

#include "game/game.h"
#include "screen/station/station_interior.h"
#include "screen/station/vendors.h"

namespace kt {

// In degrees. The rows at x -13.2 and 13.2 use opposite turns, so that they face each other.
static constexpr double TO_SPACE = 0, TO_RIGHT = -90, TO_LEFT = 90, TO_CONCOURSE = 180; // yaw

const std::vector<StandDef>& station_stands() {
    static const std::vector<StandDef> stands = [] {
        std::vector<StandDef> all = {
            {"MARKET", "Buy and sell", {{-13.2, 5}, TO_RIGHT}, {0.35, 0.85, 1.0}, "Market"},
            {"SHIPYARD", "Your ships, buy new hulls", {{-13.2, 13}, TO_RIGHT}, {0.5, 1.0, 0.6}, "Shipyard"},
            {"FITTING", "Fit modules to your ship", {{-13.2, 21}, TO_RIGHT}, {1.0, 0.8, 0.35}, "Fitting"},
            {"REPAIR", "Repair shield, armor and hull", {{13.2, 5}, TO_LEFT}, {1.0, 0.5, 0.4}, "Repair"},
            {"INDUSTRY", "Blueprints, jobs, refining", {{13.2, 13}, TO_LEFT}, {0.85, 0.6, 1.0}, "Industry"},
            {"ITEM HANGAR",
             "Inventory: hangar and cargo",
             {{13.2, 21}, TO_LEFT},
             {0.6, 0.9, 0.9},
             "",
             [](StationInterior& i) { i.open_inventory(); }},
            {"AGENTS",
             "Missions (high-sec stations)",
             {{-11, 29.2}, TO_SPACE},
             {1.0, 0.85, 0.4},
             "",
             [](StationInterior& i) { i.open_missions(); }},
            {"STATION SERVICES", "Station name, undock and walk", {{-5, 29.2}, TO_SPACE}, {0.45, 0.8, 0.95}, "Station"},
            {"NAVIGATION",
             "Star map and routes",
             {{5, 29.2}, TO_SPACE},
             {0.6, 0.75, 1.0},
             "",
             [](StationInterior& i) { i.open_map(); }},
            {"BOARDING RAMP",
             "Board or leave your ship",
             {{-7, -8}, TO_CONCOURSE},
             {0.5, 0.85, 1.0},
             "",
             [](StationInterior& i) { i.board_or_leave(); }},
            {"UNDOCK",
             "Board your ship and launch",
             {{7, -8}, TO_CONCOURSE},
             {0.4, 1.0, 0.75},
             "",
             [](StationInterior& i) { i.undock(); }},
        };
        // Each kiosk opens the same window, so `use` stays null and the vendor's key alone tells
        // them apart. They go in last, so a new kiosk moves no terminal's index.
        for (const VendorRow& row : VENDORS)
            all.push_back({row.title, row.description, {row.at, TO_SPACE}, row.color, "Market", nullptr, row.key});
        return all;
    }();
    return stands;
}

// The box reaches 3 metres from the lamp across and along, then is cut to the room the stand is
// in, so that it does not pass through a wall. The room's box is flat, and only the top is lifted
// by 5 metres, after the cut.
Bounds air_around(const StandDef& stand) {
    constexpr double SEEN = 3; // metres; farther away its light is too weak to see
    const bool in_hangar = stand.place.at.y < DOOR.y;
    const double x = (in_hangar ? HANGAR_W : CONC_W) / 2;
    // STAND_LAMP.z is -0.6, so its negative puts the lamp 0.6 metres in front of the stand.
    const Vec3 lamp = stand.place.in_front(-STAND_LAMP.z), reach(SEEN, 0, SEEN);
    const Bounds room{{-x, 0, in_hangar ? HANGAR_Z0 : HANGAR_Z1 + 1}, {x, 0, in_hangar ? HANGAR_Z1 : CONC_Z1}};
    return {glm::max(lamp - reach, room.min), glm::min(lamp + reach, room.max) + UP * 5.0};
}

} // namespace kt
