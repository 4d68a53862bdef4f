#pragma once

#include <vector>

#include "engine/render/bounds.h"
#include "engine/render/still_light.h"

// The rooms that every station has for people on foot, as data: a hangar, open to space, and behind its bulkhead a
// concourse. All lengths are metres, the floor is at height 0, and space lies towards -z. What players see, what stops
// them and the light all come from here.
namespace kt {

inline constexpr double HANGAR_W = 64, HANGAR_Z0 = -72, HANGAR_Z1 = -2, HANGAR_H = 26;
inline constexpr double CONC_W = 28, CONC_Z1 = 30, CONC_H = 7;
inline constexpr Vec3 PAD{0, 0, -38}; // the landing pad's middle
inline constexpr double PAD_RADIUS = 17, PAD_FOOT = 17.5, PAD_HEIGHT = 0.3;
inline constexpr Vec2 DOOR{0, HANGAR_Z1 + 0.5}; // the middle of the doorway between the rooms, across and along them

enum class RoomLook { FLOOR, DECK, WALL, TRIM, PAINT, FREIGHT, CEILING, KIOSK, KIOSK_BACK, COUNT };

// A box of the building, and what it is good for.
struct RoomBox {
    enum Use : uint8_t { SHOWN = 1, SOLID = 2, SHADES = 4, ALL = 7 };
    Bounds box;
    RoomLook look = RoomLook::TRIM;
    uint8_t use = ALL;
};
const std::vector<RoomBox>& room_boxes(); // without the terminals and kiosks

// A round plinth in the concourse, under the hologram.
inline constexpr Vec2 PLINTH{0, 16};
inline constexpr double PLINTH_TOP = 1.6, PLINTH_FOOT = 1.9, PLINTH_HEIGHT = 0.8;

// A box that glows by itself.
struct RoomGlow {
    Vec3 at, size;
    Color color;
    double energy;
};
std::vector<RoomGlow> room_glows();

inline constexpr Color ROOM_AMBIENT{0.36, 0.42, 0.5};
inline constexpr double ROOM_AMBIENT_ENERGY = 0.8;
// The walls hold the light of all lamps. These light what moves, too.
std::vector<StillLight::Lamp> room_lamps();
// What tubes, rings and lines shed on the walls and floors beside them.
std::vector<StillLight::Lamp> room_gleams();

// A terminal or kiosk as it stands: in its own frame it faces -z.
struct StandPlace {
    Vec2 at;
    double yaw; // degrees
    Bounds turned(const Bounds& own) const; // into the station's frame
    Vec3 in_front(double metres) const; // on the floor
};
inline constexpr Bounds STAND_DESK{{-0.65, 0, -0.3}, {0.65, 1.05, 0.3}}, STAND_BACK{{-0.8, 0, 0.32}, {0.8, 2.6, 0.44}},
    STAND_SOLID{{-0.8, 0, -0.3}, {0.8, 2.6, 0.7}};

// Where a floor is higher than the rooms' own.
double ground_height(const Vec2& at);

} // namespace kt
