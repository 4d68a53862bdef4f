/*
 * Gives the traits that modules of one kind share as a constexpr table with one row per
 * ModuleKind, so that code looks a trait up by indexing MODULE_KINDS with the kind. The rows are
 * defaults and not the last word: a module's own slot goes before the row's, and
 * ModuleDef::aims_at overrules the row for some area weapons. Since the lookup goes by position, a
 * compile-time check ties the order of the rows to the enumerators.
 */
#pragma once

#include "data/rows.h"

namespace kt {

// What all modules of a kind have in common.
struct ModuleKindDef {
    // Repeats the row's own place in the table, which is what lets the check below notice a row
    // that was inserted or moved out of step with the enum.
    ModuleKind kind = ModuleKind::NONE;
    std::string_view name, short_name;
    std::string_view category; // of the market
    // PASSIVE, SIEGE and REMOTE leave this out and so go into low slots; changing the default
    // moves all three.
    Slot slot = Slot::LOW; // unless a module names its own
    // For AOE the row's ENEMY holds just for the types that need a target; ModuleDef::aims_at
    // answers NOTHING for the others.
    AimsAt aims_at = AimsAt::NOTHING;
    bool damages = false; // the others that aim hold a beam on their target
    bool at_once = false; // all of a cycle's work is done at its start
    // Does not follow from aims_at: TCOMP has it and aims at nothing, while MINER aims at a rock
    // and lacks it.
    bool attacks = false; // ships that fly themselves run it against an enemy
    Color color{0.6, 0.6, 0.6}; // of its button
};

// clang-format off
inline constexpr ByEnum<ModuleKind, ModuleKindDef> MODULE_KINDS{{
    {.kind = ModuleKind::WEAPON, .name = "Turret", .short_name = "Weapon", .category = "Turrets", .slot = Slot::HIGH,
     .aims_at = AimsAt::ENEMY, .damages = true, .at_once = true, .attacks = true, .color = {1.0, 0.4, 0.3}},
    {.kind = ModuleKind::AOE, .name = "Area weapon", .short_name = "Area weapon", .category = "Area weapons",
     .slot = Slot::HIGH, .aims_at = AimsAt::ENEMY, .damages = true, .at_once = true, .attacks = true,
     .color = {1.0, 0.75, 0.2}},
    {.kind = ModuleKind::MINER, .name = "Mining beam", .short_name = "Miner", .category = "Mining lasers",
     .slot = Slot::HIGH, .aims_at = AimsAt::ROCK, .color = {0.4, 1.0, 0.6}},
    {.kind = ModuleKind::LAUNCHER, .name = "Probe launcher", .short_name = "Launcher", .category = "Launchers",
     .slot = Slot::HIGH},
    {.kind = ModuleKind::PROP, .name = "Propulsion", .short_name = "Prop", .category = "Propulsion", .slot = Slot::MID,
     .color = {1.0, 0.85, 0.35}},
    {.kind = ModuleKind::BOOSTER, .name = "Shield booster", .short_name = "Booster", .category = "Shield boosters",
     .slot = Slot::MID, .at_once = true, .color = {0.4, 0.7, 1.0}},
    {.kind = ModuleKind::REPAIRER, .name = "Armor repairer", .short_name = "Repairer", .category = "Armor repairers",
     .slot = Slot::MID, .at_once = true, .color = {0.4, 0.7, 1.0}},
    {.kind = ModuleKind::EWAR, .name = "Electronic warfare", .short_name = "Electronic warfare",
     .category = "Electronic warfare", .slot = Slot::MID, .aims_at = AimsAt::ENEMY, .at_once = true, .attacks = true},
    {.kind = ModuleKind::TCOMP, .name = "Turret support (active)", .short_name = "Turret support",
     .category = "Turret support", .slot = Slot::MID, .attacks = true, .color = {0.85, 0.6, 1.0}},
    {.kind = ModuleKind::HARDENER, .name = "Resistance hardener (active)", .short_name = "Active resistance",
     .category = "Resistance hardeners", .slot = Slot::MID},
    {.kind = ModuleKind::CAPBOOSTER, .name = "Capacitor booster (active)", .short_name = "Capacitor booster",
     .category = "Capacitor boosters", .slot = Slot::MID, .at_once = true},
    {.kind = ModuleKind::JUMP, .name = "Micro jump drive (active)", .short_name = "Micro jump drive",
     .category = "Micro jump drives", .slot = Slot::MID},
    {.kind = ModuleKind::PASSIVE, .name = "Passive upgrade", .short_name = "Passive", .category = "Upgrades"},
    {.kind = ModuleKind::SIEGE, .name = "Siege module (active)", .short_name = "Siege module",
     .category = "Siege modules", .color = {1.0, 0.55, 0.2}},
    {.kind = ModuleKind::REMOTE, .name = "Remote repairer (heals a locked friendly ship)", .short_name = "Remote",
     .category = "Remote repairers", .aims_at = AimsAt::FRIEND, .at_once = true, .color = {0.45, 1.0, 0.65}},
}};
// clang-format on

static_assert(
    [] {
        // Counts along with the rows, so the first is compared with enumerator 0, the second with
        // 1 and so on. A kind added to the middle of the enum without its row in the same place
        // stops the build here.
        size_t place = 0;
        return std::ranges::all_of(
            MODULE_KINDS, [&](const ModuleKindDef& row) { return row.kind == static_cast<ModuleKind>(place++); });
    }(),
    "the rows stand in the order of ModuleKind");

} // namespace kt
