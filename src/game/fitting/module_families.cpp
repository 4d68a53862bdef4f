/*
 * Sorts modules into families, limits how many of a family a plan may hold, and rates a module
 * within its family. The table FAMILIES carries the first two: a row has the limit and a test, and
 * in_family and family_max look the row up by the number of the family. family_value rates
 * weapons, area weapons, remote repairers and miners by what they do on the hull, and everything
 * else by price. Except for miners, the rated ones lose worth when their size doesn't suit the
 * hull.
 */
#include "game/fitting/module_families.h"

#include <cstdlib>

#include "data/data.h"

namespace kt {

// ---- who belongs where

static constexpr int NO_LIMIT = 99;

// The test is a plain function pointer, which is why the rows use template instances and lambdas
// without captures.
struct FamilyRow {
    ModuleFamily family;
    int most;
    bool (*has)(const ModuleDef& m);
};

template <ModuleKind KIND> static bool is(const ModuleDef& m) { return m.kind == KIND; }
template <WeaponType TYPE> static bool fires(const ModuleDef& m) {
    return m.kind == ModuleKind::WEAPON && m.wtype == TYPE;
}
template <EwarEffect EFFECT> static bool jams(const ModuleDef& m) {
    return m.kind == ModuleKind::EWAR && m.effect == EFFECT;
}
template <AoeType TYPE> static bool blasts(const ModuleDef& m) { return m.kind == ModuleKind::AOE && m.aoe == TYPE; }
// Leaves out repairers with `hot` or `ramp_max`, which have families of their own in REMOTE_REGEN
// and REMOTE_BEAM.
template <Layer LAYER> static bool mends(const ModuleDef& m) {
    return m.kind == ModuleKind::REMOTE && m.repairs == LAYER && !m.hot && !m.ramp_max;
}
// A module with resistances on both layers passes for both, and so belongs to S_HARD and A_HARD
// alike.
template <Layer LAYER> static bool hardens(const ModuleDef& m) {
    return m.kind == ModuleKind::HARDENER && m.resist[LAYER] != ByDamage();
}
template <Layer LAYER> static bool protects(const ModuleDef& m) {
    return m.kind == ModuleKind::PASSIVE && m.resist[LAYER] != ByDamage() && !m.dc;
}
// Takes any value but 0 as an effect, also a negative one or a factor below 1. A column tested
// this way must hold 0, not 1, where the module does nothing.
template <double ModuleDef::*COLUMN> static bool adds(const ModuleDef& m) {
    return m.kind == ModuleKind::PASSIVE && m.*COLUMN != 0;
}
// Asks for more than 1, so neither an unset 0 nor a neutral 1 nor a penalty such as 0.8 counts.
template <double ModuleDef::*COLUMN> static bool raises(const ModuleDef& m) {
    return m.kind == ModuleKind::PASSIVE && m.*COLUMN > 1;
}

using F = ModuleFamily;
using M = ModuleDef;
// Rows must follow the order of ModuleFamily. Families may overlap: W_ANY takes all weapons, STRIP
// all miners, and PROP also what PROP_AB takes. A passive module that raises damage and also has a
// tracking factor goes to TENH and not to DMG_AMP.
static constexpr FamilyRow FAMILIES[] = {
    {F::W_ANY, NO_LIMIT, is<ModuleKind::WEAPON>},
    {F::W_LASER, NO_LIMIT, fires<WeaponType::LASER>},
    {F::W_RAIL, NO_LIMIT, fires<WeaponType::RAIL>},
    {F::W_CONDUIT, NO_LIMIT, fires<WeaponType::CONDUIT>},
    {F::W_CORROSION, NO_LIMIT, fires<WeaponType::CORROSION>},
    {F::AOE_SHOCK, NO_LIMIT, blasts<AoeType::SHOCK>},
    {F::AOE_BOMB, NO_LIMIT, blasts<AoeType::BOMB>},
    {F::REMOTE_SHIELD, NO_LIMIT, mends<Layer::SHIELD>},
    {F::REMOTE_ARMOR, NO_LIMIT, mends<Layer::ARMOR>},
    {F::REMOTE_REGEN, NO_LIMIT, [](const M& m) { return m.kind == ModuleKind::REMOTE && m.hot > 0; }},
    {F::REMOTE_BEAM, NO_LIMIT, [](const M& m) { return m.kind == ModuleKind::REMOTE && m.ramp_max > 0; }},
    {F::MINER, NO_LIMIT, [](const M& m) { return m.kind == ModuleKind::MINER && !m.id.starts_with("strip"); }},
    {F::STRIP, NO_LIMIT, is<ModuleKind::MINER>},
    {F::SIEGE, 1, is<ModuleKind::SIEGE>},
    {F::PROBE, 1, is<ModuleKind::LAUNCHER>},
    {F::PROP, 1, is<ModuleKind::PROP>},
    {F::PROP_AB, 1, [](const M& m) { return m.kind == ModuleKind::PROP && !m.scram_stops; }},
    {F::WEB, 1, jams<EwarEffect::WEB>},
    {F::SCRAM, 1, jams<EwarEffect::SCRAM>},
    {F::POINT, 1, jams<EwarEffect::POINT>},
    {F::PAINT, 1, jams<EwarEffect::PAINT>},
    {F::DAMP, 1, jams<EwarEffect::DAMP>},
    {F::TDISRUPT, 1, jams<EwarEffect::TDISRUPT>},
    {F::NEUT, 2, jams<EwarEffect::NEUT>},
    {F::JAM, 2, jams<EwarEffect::JAM>},
    {F::NOS, 2, jams<EwarEffect::NOS>},
    {F::BOOSTER, 2, is<ModuleKind::BOOSTER>},
    {F::REPAIRER, 2, is<ModuleKind::REPAIRER>},
    {F::TCOMP, 2, is<ModuleKind::TCOMP>},
    {F::CAPBOOSTER, 1, is<ModuleKind::CAPBOOSTER>},
    {F::MJD, 1, is<ModuleKind::JUMP>},
    {F::S_HARD, 4, hardens<Layer::SHIELD>},
    {F::A_HARD, 2, hardens<Layer::ARMOR>},
    {F::S_AMP, 4, protects<Layer::SHIELD>},
    {F::A_MEMB, 2, protects<Layer::ARMOR>},
    {F::DC, 1, [](const M& m) { return m.kind == ModuleKind::PASSIVE && m.dc; }},
    {F::PLATE, 3, adds<&M::armor_add>},
    {F::EXTENDER, 3, adds<&M::shield_add>},
    {F::BULKHEAD, 2, adds<&M::hull_hp_mult>},
    {F::DMG_AMP, NO_LIMIT, [](const M& m) { return raises<&M::damage_mult>(m) && !m.tracking_mult; }},
    {F::TENH, 2, adds<&M::tracking_mult>},
    {F::AOE_AMP, NO_LIMIT, raises<&M::aoe_damage_mult>},
    {F::DRONE_AMP, NO_LIMIT, adds<&M::drone_damage_mult>},
    {F::DRONE_DUR, 1, adds<&M::drone_hp_mult>},
    {F::DRONE_MINE, NO_LIMIT, adds<&M::drone_mining_mult>},
    {F::OMNI, 2, adds<&M::drone_tracking_mult>},
    {F::DRONE_LINK, 1, adds<&M::drone_control_add>},
    {F::MINE_UPG, NO_LIMIT, adds<&M::mining_mult>},
    {F::CARGO, NO_LIMIT, raises<&M::cargo_mult>},
    {F::WARP, 1, adds<&M::warp_mult>},
    {F::SCAN, 1, adds<&M::scan_mult>},
    {F::CAP_RECH, 2, adds<&M::cap_regen_mult>},
    {F::CAP_BAT, 1, adds<&M::cap_add>},
    {F::SENSOR, 1, raises<&M::lock_range_mult>},
    {F::RELAY, 2, adds<&M::shield_regen_mult>},
};

// Runs at compile time. Without it, a row out of place would quietly give a family the limit and
// the test of another, since row_of goes by position alone.
static constexpr bool stands_in_order() {
    for (size_t i = 0; i < std::size(FAMILIES); ++i)
        if (FAMILIES[i].family != static_cast<F>(i)) return false;
    return std::size(FAMILIES) == static_cast<size_t>(F::COUNT);
}
static_assert(stands_in_order());

// The family has to be a real one: COUNT would index past the end.
static const FamilyRow& row_of(F family) { return FAMILIES[static_cast<size_t>(family)]; }

bool in_family(F family, const M& module) { return row_of(family).has(module); }

F family_group(F family) { return family == F::PROP_AB ? F::PROP : family == F::STRIP ? F::MINER : family; }

int family_max(F group) { return row_of(group).most; }

// Rests on the order of the enum: everything up to STRIP is rated by performance. A family put in
// before STRIP joins them and then needs a case in family_value.
bool is_stat_family(F family) { return family <= F::STRIP; }

// ---- what a module is worth

int planner_size(const HullDef& hull) {
    // Asked before the category, because a dreadnought gets 3 while other capital hulls end at 2
    // below.
    if (GameData::is_dreadnought(hull)) return 3;
    switch (hull.category) {
    case HullCategory::FRIGATES:
    case HullCategory::DESTROYERS: return 0;
    case HullCategory::CRUISERS:
    case HullCategory::BATTLECRUISERS:
    case HullCategory::INDUSTRIAL: return 1;
    case HullCategory::BATTLESHIPS:
    case HullCategory::CAPITALS:
    case HullCategory::OTHER: break;
    }
    return 2;
}

// The share of its worth that a module has on a hull so many sizes away.
static double size_factor(ModuleSize size, int hull_size) {
    static constexpr double FACTORS[] = {1, 0.45, 0.2, 0.1};
    // The distance must be 0 to 3, so modules without a size have to be sorted out by the caller.
    // Two sizes away, up or down, leaves 0.2 of the worth.
    return FACTORS[std::abs(static_cast<int>(size) - hull_size)];
}

static double size_factor(const M& module, const HullDef& hull) {
    return module.size == ModuleSize::NONE ? 1 : size_factor(module.size, planner_size(hull));
}

// A repairer without a size is a medium one, and every capital hull takes the largest.
static double remote_size_factor(const M& module, const HullDef& hull) {
    const ModuleSize size = module.size == ModuleSize::NONE ? ModuleSize::MEDIUM : module.size;
    const double factor = size_factor(size, hull.category == HullCategory::CAPITALS ? 3 : planner_size(hull));
    // Squared, so a wrong size costs a repairer more than a weapon: one size away leaves 0.45 *
    // 0.45, about 0.2.
    return factor * factor;
}

// Compares modules of one family on one hull; across families the numbers have different units.
// The cases go by the kind of the module, and what reaches the last line is taken for a remote
// repairer, so the module must belong to the family.
double family_value(F family, const M& module, const HullDef& hull) {
    if (!is_stat_family(family)) return module.price;
    const auto a_second = [&](Stat stat) {
        // The floor of 0.01 keeps a module without a cycle time from dividing by zero. A yield of
        // 60 with a cycle of 5 is worth 12.
        return GameData::module_stat(hull, module, stat) /
               std::max(0.01, GameData::module_stat(hull, module, Stat::CYCLE));
    };
    if (module.kind == ModuleKind::WEAPON) {
        const DpsPair dps = GameData::weapon_dps(hull, module);
        // The mean of base and top damage, so ramping weapons get credit for half their gain: 100
        // and 200 make 150, and one size away 67.5.
        return (dps.base + dps.top) / 2 * size_factor(module, hull);
    }
    if (module.kind == ModuleKind::AOE) return a_second(Stat::DAMAGE) * size_factor(module, hull);
    if (module.kind == ModuleKind::MINER) return a_second(Stat::YIELD);
    return GameData::remote_hps(hull, module).top * remote_size_factor(module, hull);
}

} // namespace kt
