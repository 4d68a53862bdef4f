#pragma once

#include <span>

#include "data/rows.h"

// Where the rows of the large tables stand. Each function belongs to one source file, which holds nothing else:
//
//     static constexpr HullDef ROWS[] = {
//         {.id = "wren", .name = "Settler", .cls = "Frigate", .price = 0, .high = 2, .mid = 2, .low = 2, ...
//          .bonuses = {{LASER_DAMAGE, 10}, {CAP_REGEN, 10}}, .desc = "..."},
//     };
//     std::span<const HullDef> frigate_rows() { return ROWS; }
//
// The order within these files is free: HULL_ORDER and MODULE_ORDER put the rows in the order of their tables. An id
// that they don't name comes after all others.
namespace kt {

std::span<const HullDef> frigate_rows(); // data/hull_rows_frigates.cpp
std::span<const HullDef> destroyer_rows(); // data/hull_rows_destroyers.cpp
std::span<const HullDef> cruiser_rows(); // data/hull_rows_cruisers.cpp
std::span<const HullDef> battlecruiser_rows(); // data/hull_rows_battlecruisers.cpp
std::span<const HullDef> battleship_rows(); // data/hull_rows_battleships.cpp
std::span<const HullDef> capital_rows(); // data/hull_rows_capitals.cpp
std::span<const HullDef> industrial_rows(); // data/hull_rows_industrial.cpp
std::span<const HullDef> npc_hull_rows(); // data/hull_rows_pirates.cpp, in table order

std::span<const ModuleDef> weapon_rows(); // data/module_rows_weapons.cpp: turrets, launchers, area weapons
std::span<const ModuleDef> defense_rows(); // data/module_rows_defense.cpp: boosters, repairers, hardeners, resistances
std::span<const ModuleDef> remote_rows(); // data/module_rows_remote.cpp: remote repairers
std::span<const ModuleDef> support_rows(); // data/module_rows_support.cpp: all others

extern const std::span<const std::string_view> HULL_ORDER; // the player's hulls
extern const std::span<const std::string_view> MODULE_ORDER;

} // namespace kt
