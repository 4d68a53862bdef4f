#pragma once

#include <optional>
#include <string>

#include "data/vocab.h"
#include "engine/base/json.h"
#include "engine/base/math.h"
#include "game/core/person.h"
#include "game/core/station_key.h"

namespace kt {

class Ship;
struct ShipRecord;

// What a pilot does while somebody else is flown.
enum class FleetMode : uint8_t { FOLLOW, ASSIST, MINE, HOLD, NONE };
template <> struct Words<FleetMode> {
    static constexpr std::string_view LIST[] = {"follow", "assist", "mine", "hold"};
};

// Whom an assisting pilot shoots.
enum class FleetFocus : uint8_t { LEADER, ATTACKERS, CLOSEST, EWAR, WEAKEST, TOUGHEST, SMALLEST, LARGEST, NONE };
template <> struct Words<FleetFocus> {
    static constexpr std::string_view LIST[] = {"leader",  "attackers", "closest",  "ewar",
                                                "weakest", "toughest",  "smallest", "largest"};
};

// How much of a ship is left, in shares of 1.
struct ShipShares {
    double shield = 1, armor = 1, hull = 1, cap = 1;

    static ShipShares of(const Ship& ship);
    static ShipShares noted_in(const ShipRecord& ship); // which knows of no shield or capacitor: they are full
    void apply_to(Ship& ship) const; // its hull keeps at least one point
};

// One of the player's pilots: all that is their own, and not the character's. Another one is flown after
// `std::swap(game.pilot, other)`.
struct Pilot {
    int id = 1; // never another's
    Person who;
    int ship = 0; // uid of the ship that they fly, and nobody else
    std::string system = "Halcyon";
    bool docked = true;
    std::string station = "Meridian Trade Hub"; // in space, that of the last dock
    std::string home_station = "Meridian Trade Hub", home_system = "Halcyon";
    std::string destination;
    FleetMode mode = FleetMode::FOLLOW;
    FleetFocus focus = FleetFocus::LEADER;

    // ---- of those who aren't flown now
    std::optional<Vec3> place; // in space; without one they appear beside a station
    std::optional<ShipShares> condition; // without it the ship has the damage that its own record tells
    std::string came_from; // the system that they have just jumped from, until they have a place in the next
    int rank = 0; // how many ships of the fleet circled the player before theirs

    // What a pilot who is in a raid goes back to after it.
    struct BeforeRaid {
        Vec3 place;
        FleetMode order = FleetMode::NONE; // that waits meanwhile; none while they are flown
    };
    std::optional<BeforeRaid> before_raid;

    bool follows() const { return mode == FleetMode::FOLLOW || mode == FleetMode::ASSIST; }
    StationKey here() const { return station_key(system, station); } // while docked
    // Where goods and ships go that arrive without a place: here, or home while in space.
    StationKey base() const { return docked && !station.empty() ? here() : station_key(home_system, home_station); }
    void go_to(std::string_view key); // a station
    void dock_at(std::string_view name); // a station in their system, which is home from now on
};

// A record has a key for each field but `rank`, and tells what lies in the hold of the pilot's ship. It knows of no
// raid: who is in one has their place before it. Reading accepts anything. What a record doesn't tell of id, ship,
// home, orders, place and condition stays as it is, the rest gets its default, and who is on no map is at home.
Json to_save(const Pilot& pilot, const ShipRecord& ship);
void read_pilot(Pilot& pilot, const Json& saved);
void read_hold(ShipRecord& ship, const Json& saved); // comes to what lies there

} // namespace kt
