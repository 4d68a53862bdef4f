/*
 * Holds the charges, fuels and cells, and answers which of them a weapon takes. The table is
 * constinit and holds only the function that builds its rows, so it doesn't depend on the order in
 * which other globals are set up. A weapon and its charges are matched by WeaponType alone:
 * weapon_ammo_type tells whether a module needs charges, and ammo_of_type lists the fitting ones.
 */
#include "data/data.h"

namespace kt {

// clang-format off
static std::vector<AmmoDef> build_ammo() {
    using enum WeaponType;
    // The order counts: when the chosen charge isn't in the hold, the game loads the first one of
    // its type listed here, so the standard charge leads each group. Where damage is given, its
    // shares add up to 1, as in 0.75 kinetic and 0.25 explosive. A multiplier that isn't named
    // keeps the default of AmmoDef. Fuels and cells name no damage. Blueprint ids are made from
    // these ids, so renaming a charge renames its blueprint too.
    return {
        // Rail slugs.
        {.id = "slug_iron", .name = "Iron Slug", .wtype = RAIL, .price = 10, .volume = 0.01,
         .dmg = {.thermal = 0.4, .kinetic = 0.6},
         .desc = "The standard slug: a lump of iron, thrown very hard."},
        {.id = "slug_tungsten", .name = "Tungsten Slug", .wtype = RAIL, .price = 30, .volume = 0.01,
         .damage_mult = 1.25, .range_mult = 0.8, .dmg = {.kinetic = 0.75, .explosive = 0.25},
         .desc = "Heavier than iron. It hits harder, at shorter reach."},
        {.id = "slug_sabot", .name = "Sabot Slug", .wtype = RAIL, .price = 40, .volume = 0.01,
         .damage_mult = 0.85, .range_mult = 1.3, .dmg = {.thermal = 0.5, .kinetic = 0.5},
         .desc = "A slim dart in a light jacket. It reaches further for a little less damage."},
        {.id = "slug_plasma", .name = "Plasma-Core Slug", .wtype = RAIL, .price = 35, .volume = 0.01,
         .damage_mult = 1.05, .range_mult = 0.9, .dmg = {.em = 0.3, .thermal = 0.7},
         .desc = "Mostly thermal and EM damage, for burning through shields. Slightly shorter reach."},

        // Bombs.
        {.id = "bomb_concussion", .name = "Concussion Bomb", .wtype = BOMB, .price = 25, .volume = 0.05,
         .dmg = {.explosive = 1},
         .desc = "The standard bomb: one honest bang."},
        {.id = "bomb_shrapnel", .name = "Shrapnel Bomb", .wtype = BOMB, .price = 40, .volume = 0.05,
         .damage_mult = 0.8, .radius_mult = 1.35, .dmg = {.kinetic = 0.6, .explosive = 0.4},
         .desc = "A wide blast for thinning out swarms. A little weaker per hit."},
        {.id = "bomb_shaped", .name = "Shaped Charge Bomb", .wtype = BOMB, .price = 45, .volume = 0.05,
         .damage_mult = 1.3, .radius_mult = 0.65, .dmg = {.thermal = 0.3, .explosive = 0.7},
         .desc = "Puts its force into the target. It hits that one hard and splashes less."},
        {.id = "bomb_emp", .name = "EMP Bomb", .wtype = BOMB, .price = 45, .volume = 0.05,
         .damage_mult = 0.95, .dmg = {.em = 0.8, .thermal = 0.2},
         .desc = "EM damage that strips shields. A little weaker overall."},

        // Corrosion canisters.
        {.id = "canister_acid", .name = "Acid Canister", .wtype = CORROSION, .price = 18, .volume = 0.02,
         .dmg = {.kinetic = 0.3, .explosive = 0.7},
         .desc = "The standard canister. Do not open by hand."},
        {.id = "canister_lingering", .name = "Lingering Canister", .wtype = CORROSION, .price = 30, .volume = 0.02,
         .damage_mult = 0.7, .range_mult = 0.9, .dot_mult = 1.12, .dmg = {.kinetic = 0.3, .explosive = 0.7},
         .desc = "A weaker impact and a little less reach, but stronger Corrosion."},
        {.id = "canister_etching", .name = "Etching Canister", .wtype = CORROSION, .price = 32, .volume = 0.02,
         .damage_mult = 0.95, .dot_mult = 0.95, .dmg = {.em = 0.5, .explosive = 0.5},
         .desc = "Half of its damage is EM, for stripping shields. A little weaker overall."},

        // Fuels and cells.
        {.id = "siege_fuel", .name = "Siege Fuel Block", .wtype = SIEGE, .price = 400, .volume = 0.2,
         .desc = "Powers a dreadnought's siege reactor. Burned at the start of each siege cycle."},
        {.id = "jump_fuel", .name = "Jump Fuel Isotopes", .wtype = JUMP, .price = 30, .volume = 0.05,
         .desc = "Feeds capital jump drives, which burn 60 to 150 per light-year depending on the hull. "
                 "See the hull's show-info page."},
        {.id = "cap_charge", .name = "Cap Booster Charge", .wtype = CAPBOOSTER, .price = 25, .volume = 0.05,
         .desc = "A sealed capacitor cell. A capacitor booster empties one into the capacitor each cycle."},
    };
}
// clang-format on

constinit const Table<AmmoDef> GameData::AMMO{build_ammo};

// The type of charge that a module uses up, or NONE when it works without any.
WeaponType GameData::weapon_ammo_type(ModuleRef module) {
    // An NPC's module without a rarity needs no charges, whatever its type. One with a rarity goes
    // through the same test as the player's modules.
    if (!module || (module->npc && module->rarity == Rarity::NONE)) return WeaponType::NONE;
    // A type counts only if the table has a charge for it. A rail gun finds slug_iron and gives
    // RAIL; a laser finds nothing and gives NONE. Adding the first charge of a new type therefore
    // makes all player modules of that type depend on it.
    for (const AmmoDef& charge : AMMO)
        if (charge.wtype == module->wtype) return module->wtype;
    return WeaponType::NONE;
}

// The ids come in table order: BOMB gives four, starting with bomb_concussion, and LASER gives an
// empty list.
std::vector<std::string_view> GameData::ammo_of_type(WeaponType type) {
    std::vector<std::string_view> found;
    for (const AmmoDef& charge : AMMO)
        if (charge.wtype == type) found.push_back(charge.id);
    return found;
}

} // namespace kt
