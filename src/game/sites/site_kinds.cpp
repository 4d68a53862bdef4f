/*
 * Builds the table of combat site kinds that the rest of the game reads through `SiteData::SITES`.
 * `SITES` is handed the function itself rather than a finished list, and each row it returns is
 * one kind: how hard it is, how well it hides, where it occurs and who comes in which wave.
 * `SiteManager` keeps the row's id as the type of a site, in play and in the save, and looks the
 * row up again by it. Renaming an id therefore drops the saved sites of that kind on loading, and
 * shortening a kind's waves lowers any saved progress that exceeds them.
 */
#include "game/sites/site_data.h"

namespace kt {

// `WaveEntry` holds the tier as a `string_view`, so the text has to outlive the table; these
// literals last as long as the program. A misspelt constant in a row fails to compile, where a
// misspelt literal would pass unnoticed. An entry reads as count, tier and ally, and without the
// third number the ships belong to the home faction. In the third wave of `grand_armada`, `{3,
// BATTLECRUISER}, {2, BATTLECRUISER, 2}` means three ships from home and two from the second ally,
// with none from the first.
static constexpr std::string_view FRIGATE = "frigate", DESTROYER = "destroyer", CRUISER = "cruiser",
                                  BATTLECRUISER = "battlecruiser", BATTLESHIP = "battleship", BOSS = "boss";

// clang-format off
static std::vector<SiteKind> site_kinds() {
    // Designated initialisers must follow the order of the fields in `SiteKind`, and a field left
    // out takes its default. Some rules hold across the rows. An ally number in a wave doesn't
    // exceed the row's `allies`. Hidden kinds set `sig` below 1, and a higher level has a weaker
    // one: 0.95 and 0.9 at level 1, 0.2 at level 8. As `sig` multiplies the probes' signal, 0.2
    // leaves a fifth of it. Kinds with allies also set `deep` and `max_sec`, stricter with the
    // level: 0 at level 6, -0.1 at 7 and -0.5 at 8.
    return {
        {.id = "hideaway", .name = "%s Hideaway", .level = 1, .weight = 3, .waves = {{{2, FRIGATE}}, {{3, FRIGATE}}}},
        {.id = "refuge", .name = "%s Refuge", .level = 2, .weight = 3, .waves = {{{3, FRIGATE}}, {{2, FRIGATE}, {1, DESTROYER}}, {{2, DESTROYER}}}},
        {.id = "den", .name = "%s Den", .level = 3, .weight = 2.5, .waves = {{{2, DESTROYER}, {2, FRIGATE}}, {{1, CRUISER}, {1, DESTROYER}}, {{2, CRUISER}}}},
        {.id = "rally_point", .name = "%s Rally Point", .level = 4, .weight = 2, .waves = {{{2, CRUISER}, {2, DESTROYER}}, {{1, BATTLECRUISER}, {2, CRUISER}}, {{2, BATTLECRUISER}}}},
        {.id = "haven", .name = "%s Haven", .level = 5, .weight = 1.5, .waves = {{{3, CRUISER}, {3, FRIGATE}}, {{2, BATTLECRUISER}, {1, CRUISER}}, {{1, BATTLESHIP}, {2, BATTLECRUISER}}, {{2, BATTLESHIP}}}},
        {.id = "sanctum", .name = "%s Sanctum", .level = 6, .weight = 1, .waves = {{{3, BATTLECRUISER}}, {{2, BATTLESHIP}, {2, CRUISER}}, {{3, BATTLESHIP}}}},
        {.id = "smuggler_cache", .name = "%s Smuggler Cache", .hidden = true, .level = 2, .sig = 0.8, .weight = 3, .waves = {{{3, FRIGATE}}, {{2, DESTROYER}, {1, FRIGATE}}}},
        {.id = "listening_post", .name = "Covert %s Listening Post", .hidden = true, .level = 3, .sig = 0.65, .weight = 2.5, .waves = {{{3, DESTROYER}}, {{2, CRUISER}}, {{1, CRUISER}, {2, DESTROYER}}}},
        {.id = "outpost", .name = "Hidden %s Outpost", .hidden = true, .level = 4, .sig = 0.55, .weight = 2, .waves = {{{3, CRUISER}}, {{2, BATTLECRUISER}, {2, DESTROYER}}, {{2, BATTLECRUISER}, {2, CRUISER}}}},
        {.id = "command_vault", .name = "%s Command Vault", .hidden = true, .level = 5, .sig = 0.4, .weight = 1.5, .waves = {{{3, BATTLECRUISER}}, {{2, BATTLESHIP}, {2, CRUISER}}, {{2, BATTLESHIP}, {1, BATTLECRUISER}}}},
        {.id = "warlords_lair", .name = "%s Warlord's Lair", .hidden = true, .level = 6, .sig = 0.3, .weight = 1, .waves = {{{2, BATTLECRUISER}, {3, CRUISER}}, {{3, BATTLESHIP}}, {{1, BATTLESHIP}, {1, BOSS}}}},
        {.id = "warband_muster", .name = "{f}/{a} Warband Muster", .level = 6, .weight = 1.5, .deep = 1.5, .max_sec = 0, .allies = 1, .loot_mult = 1.2, .waves = {{{4, FRIGATE}, {2, DESTROYER, 1}}, {{2, CRUISER}, {2, CRUISER, 1}, {2, DESTROYER, 1}}, {{2, BATTLECRUISER}, {1, BATTLECRUISER, 1}, {2, FRIGATE, 1}}, {{2, BATTLESHIP}, {1, BATTLESHIP, 1}}}},
        {.id = "coalition_bastion", .name = "{f}/{a} Coalition Bastion", .level = 7, .weight = 1.2, .deep = 2, .max_sec = -0.1, .allies = 1, .loot_mult = 1.4, .waves = {{{3, CRUISER}, {3, FRIGATE, 1}}, {{2, BATTLECRUISER}, {3, DESTROYER, 1}}, {{2, BATTLESHIP}, {2, CRUISER, 1}}, {{2, BATTLESHIP, 1}, {2, BATTLECRUISER}}, {{3, BATTLESHIP}, {1, BATTLESHIP, 1}}}},
        {.id = "grand_armada", .name = "Grand Armada of {f}, {a} & {b}", .level = 8, .weight = 0.8, .deep = 2.5, .max_sec = -0.5, .allies = 2, .loot_mult = 1.6, .waves = {{{4, FRIGATE}, {3, FRIGATE, 1}, {3, FRIGATE, 2}}, {{3, DESTROYER}, {2, CRUISER, 1}, {2, CRUISER, 2}}, {{3, BATTLECRUISER}, {2, BATTLECRUISER, 2}}, {{2, BATTLESHIP}, {2, BATTLESHIP, 1}}, {{2, BATTLESHIP, 2}, {2, BATTLECRUISER, 1}, {2, CRUISER}}, {{1, BOSS}, {2, BATTLESHIP, 1}}}},
        {.id = "blacksite_foundry", .name = "{a}-Guarded {f} Blacksite", .hidden = true, .level = 6, .sig = 0.3, .weight = 1.5, .deep = 1.5, .max_sec = 0, .allies = 1, .loot_mult = 1.3, .waves = {{{3, DESTROYER}, {3, FRIGATE, 1}}, {{3, CRUISER, 1}, {1, CRUISER}}, {{2, BATTLECRUISER}, {1, BATTLECRUISER, 1}}, {{2, BATTLESHIP}, {1, BATTLESHIP, 1}}}},
        {.id = "pirate_conclave", .name = "Pirate Conclave: {f}, {a} & {b}", .hidden = true, .level = 7, .sig = 0.25, .weight = 1.2, .deep = 2, .max_sec = -0.1, .allies = 2, .loot_mult = 1.5, .waves = {{{2, CRUISER}, {2, CRUISER, 1}, {2, CRUISER, 2}}, {{2, BATTLECRUISER, 1}, {3, DESTROYER, 2}}, {{2, BATTLESHIP}, {2, BATTLECRUISER, 2}}, {{2, BATTLESHIP, 1}, {1, BATTLESHIP, 2}}, {{1, BOSS, 1}, {2, BATTLESHIP}}}},
        {.id = "dreadlord_citadel", .name = "{f} Dreadlord Citadel", .hidden = true, .level = 8, .sig = 0.2, .weight = 0.8, .deep = 2.5, .max_sec = -0.5, .allies = 2, .loot_mult = 2.0, .waves = {{{3, BATTLECRUISER}, {3, CRUISER, 1}}, {{2, BATTLESHIP}, {4, DESTROYER, 2}}, {{2, BATTLESHIP, 1}, {2, BATTLECRUISER, 2}}, {{3, BATTLESHIP}, {2, CRUISER, 1}}, {{1, BOSS, 2}, {2, BATTLESHIP, 2}}, {{2, BATTLESHIP, 1}, {2, BATTLECRUISER}}, {{1, BOSS}, {1, BOSS, 1}, {2, BATTLESHIP, 2}}}},
        {.id = "supply_drop", .name = "{f} Supply Drop", .hidden = true, .level = 1, .sig = 0.95, .weight = 3, .waves = {{{2, FRIGATE}}, {{2, FRIGATE}}}},
        {.id = "wreck_field", .name = "{f} Scavenger Wreck Field", .hidden = true, .level = 1, .sig = 0.9, .weight = 2.5, .waves = {{{3, FRIGATE}}, {{1, FRIGATE}, {1, DESTROYER}}}},
        {.id = "ambush_point", .name = "{f} Ambush Point", .hidden = true, .level = 2, .sig = 0.75, .weight = 2.5, .waves = {{{4, FRIGATE}, {1, DESTROYER}}, {{2, DESTROYER}}}},
        {.id = "relay_hub", .name = "{f} Relay Hub", .hidden = true, .level = 3, .sig = 0.6, .weight = 2.5, .waves = {{{3, FRIGATE}, {2, DESTROYER}}, {{3, DESTROYER}}, {{2, CRUISER}, {2, FRIGATE}}}},
        {.id = "secret_shipyard", .name = "Secret {f} Shipyard", .hidden = true, .level = 4, .sig = 0.5, .weight = 2, .loot_mult = 1.2, .waves = {{{4, DESTROYER}}, {{2, CRUISER}, {2, DESTROYER}}, {{3, CRUISER}}, {{1, BATTLECRUISER}, {2, CRUISER}}}},
        {.id = "prison_hulk", .name = "{f} Prison Hulk", .hidden = true, .level = 4, .sig = 0.5, .weight = 1.5, .waves = {{{2, CRUISER}, {4, FRIGATE}}, {{2, BATTLECRUISER}}, {{1, BATTLECRUISER}, {3, CRUISER}}}},
        {.id = "hidden_armory", .name = "Hidden {f} Armory", .hidden = true, .level = 5, .sig = 0.38, .weight = 1.5, .loot_mult = 1.25, .waves = {{{4, CRUISER}}, {{2, BATTLECRUISER}, {3, DESTROYER}}, {{1, BATTLESHIP}, {2, BATTLECRUISER}}, {{2, BATTLESHIP}}}},
        {.id = "flagship_drydock", .name = "{f} Flagship Drydock", .hidden = true, .level = 6, .sig = 0.28, .weight = 1, .loot_mult = 1.2, .waves = {{{3, BATTLECRUISER}, {3, DESTROYER}}, {{2, BATTLESHIP}, {1, BATTLECRUISER}}, {{3, BATTLESHIP}}, {{1, BOSS}, {1, BATTLESHIP}}}},
        {.id = "smuggling_ring", .name = "{f}/{a} Smuggling Ring", .hidden = true, .level = 6, .sig = 0.32, .weight = 1.5, .deep = 1.5, .max_sec = 0, .allies = 1, .loot_mult = 1.35, .waves = {{{2, CRUISER}, {3, DESTROYER, 1}}, {{2, BATTLECRUISER, 1}, {2, CRUISER}}, {{1, BATTLESHIP}, {1, BATTLESHIP, 1}, {2, CRUISER, 1}}, {{2, BATTLESHIP, 1}}}},
        {.id = "black_fleet", .name = "{f}/{a} Black Fleet Rendezvous", .hidden = true, .level = 7, .sig = 0.24, .weight = 1.2, .deep = 2, .max_sec = -0.1, .allies = 1, .loot_mult = 1.5, .waves = {{{2, BATTLECRUISER}, {2, BATTLECRUISER, 1}}, {{2, BATTLESHIP}, {3, CRUISER, 1}}, {{2, BATTLESHIP, 1}, {2, BATTLECRUISER}}, {{1, BOSS, 1}, {2, BATTLESHIP}}}},
        {.id = "war_council", .name = "War Council of {f}, {a} & {b}", .hidden = true, .level = 8, .sig = 0.2, .weight = 0.8, .deep = 2.5, .max_sec = -0.5, .allies = 2, .loot_mult = 2.2, .waves = {{{2, BATTLESHIP}, {2, BATTLECRUISER, 1}, {3, CRUISER, 2}}, {{2, BATTLESHIP, 1}, {2, BATTLESHIP, 2}}, {{1, BOSS}, {2, BATTLESHIP, 1}}, {{1, BOSS, 1}, {2, BATTLESHIP, 2}}, {{1, BOSS, 2}, {1, BOSS}, {2, BATTLESHIP}}}},
    };
}
// clang-format on

const Table<SiteKind> SiteData::SITES{site_kinds};

} // namespace kt
