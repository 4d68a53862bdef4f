#pragma once

#include <optional>

#include "data/vocab.h"
#include "game/core/records.h"

namespace kt {

class Ship;

// What a fleet pilot does while somebody else is flown.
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

// A choice as the player reads it.
struct OrderText {
    std::string_view label, tip;
};
extern const ByEnum<FleetMode, OrderText> MODES;
extern const ByEnum<FleetFocus, OrderText> FOCUS;

// How much of a ship is left, in shares of 1.
struct ShipShares {
    double shield = 1, armor = 1, hull = 1, cap = 1;

    static ShipShares of(const Ship& ship);
    void apply_to(Ship& ship) const; // its hull keeps at least one point
};

// One of the player's pilots whom the player doesn't fly now. What they own is the character's: the ship, too.
struct AltRecord {
    int id = 0;
    Person pilot;
    int ship = 0; // uid of the ship that they fly, and nobody else
    ItemCounts cargo_ore, cargo_items;
    std::string system;
    bool docked = true;
    std::string station; // in space, that of the last dock
    std::string home_station = "Meridian Trade Hub", home_system = "Halcyon";
    std::string destination;
    FleetMode mode = FleetMode::FOLLOW;
    FleetFocus focus = FleetFocus::LEADER;
    std::optional<Vec3> pos; // in space; without one they appear beside a station
    std::optional<ShipShares> hp; // without them the ship has the damage that its own record tells
    std::string arrive; // the system that they have just jumped from, until they have a place in the next
    int slot = 0; // how many ships of the fleet circled the player before theirs

    bool follows() const { return mode == FleetMode::FOLLOW || mode == FleetMode::ASSIST; }
};

Json to_save(const AltRecord& pilot);
AltRecord alt_from_save(const Json& saved); // accepts anything; id and ship are as they stand there

} // namespace kt
