/*
 * Works out what a module's numbers come to on a given hull with given upgrades, and where the
 * module may be fitted. ModuleDef::stat reads the raw field behind a Stat; module_stat multiplies
 * it by the hull's factor and by the product that passive_bonuses gathered, with passive_for_stat
 * choosing which product applies. A field of 0 means that the module does not touch that stat, so
 * factors read it as 1. The slot and hull rules at the end are independent of the numbers and
 * accept a null module.
 */
#include "data/data.h"
#include "data/module_kinds.h"

namespace kt {

// Reads the field through a table of member pointers that is built at compile time and indexed by
// Stat.
double ModuleDef::stat(Stat column) const {
    static constexpr auto COLUMNS = [] {
        using M = ModuleDef;
        // Entries that no set call fills have to stay null, because the lookup takes null for "no
        // such field" and answers 0. A new Stat therefore reads as 0 until it gets its own set
        // call.
        ByEnum<Stat, double M::*> made;
        const auto set = [&made](Stat stat, double M::*member) { made.values[static_cast<size_t>(stat)] = member; };
        set(Stat::SPEED_MULT, &M::speed_mult), set(Stat::DAMAGE_MULT, &M::damage_mult);
        set(Stat::RANGE_MULT, &M::range_mult), set(Stat::TRACKING_MULT, &M::tracking_mult);
        set(Stat::MINING_MULT, &M::mining_mult), set(Stat::CAP_REGEN_MULT, &M::cap_regen_mult);
        set(Stat::LOCK_RANGE_MULT, &M::lock_range_mult), set(Stat::WARP_MULT, &M::warp_mult);
        set(Stat::CARGO_MULT, &M::cargo_mult), set(Stat::DRONE_DAMAGE_MULT, &M::drone_damage_mult);
        set(Stat::DRONE_HP_MULT, &M::drone_hp_mult), set(Stat::DRONE_SPEED_MULT, &M::drone_speed_mult);
        set(Stat::DRONE_TRACKING_MULT, &M::drone_tracking_mult), set(Stat::DRONE_RANGE_MULT, &M::drone_range_mult);
        set(Stat::DRONE_MINING_MULT, &M::drone_mining_mult), set(Stat::AOE_DAMAGE_MULT, &M::aoe_damage_mult);
        set(Stat::AOE_RADIUS_MULT, &M::aoe_radius_mult), set(Stat::HULL_HP_MULT, &M::hull_hp_mult);
        set(Stat::SHIELD_REGEN_MULT, &M::shield_regen_mult), set(Stat::SCAN_MULT, &M::scan_mult);
        set(Stat::SHIELD_ADD, &M::shield_add), set(Stat::ARMOR_ADD, &M::armor_add), set(Stat::CAP_ADD, &M::cap_add);
        set(Stat::WARP_STAB_ADD, &M::warp_stab_add), set(Stat::DRONE_CONTROL_ADD, &M::drone_control_add);
        set(Stat::CYCLE, &M::cycle), set(Stat::CAP, &M::cap), set(Stat::DAMAGE, &M::damage);
        set(Stat::OPTIMAL, &M::optimal), set(Stat::FALLOFF, &M::falloff), set(Stat::TRACKING, &M::tracking);
        set(Stat::SPEED, &M::speed), set(Stat::RADIUS, &M::radius), set(Stat::SIG, &M::sig);
        set(Stat::RAMP_STEP, &M::ramp_step), set(Stat::RAMP_MAX, &M::ramp_max), set(Stat::DOT, &M::dot);
        set(Stat::STACKS, &M::stacks), set(Stat::DOT_TIME, &M::dot_time), set(Stat::YIELD, &M::yield);
        set(Stat::RANGE, &M::range), set(Stat::AMOUNT, &M::amount), set(Stat::STRENGTH, &M::strength);
        set(Stat::HOT, &M::hot), set(Stat::HOT_TIME, &M::hot_time), set(Stat::JUMP, &M::jump);
        set(Stat::COOLDOWN, &M::cooldown), set(Stat::PROBES, &M::probes), set(Stat::SCAN_STRENGTH, &M::scan_strength);
        return made;
    }();
    const auto member = COLUMNS[column];
    return member ? this->*member : 0;
}

// An area weapon whose type needs no target aims at nothing, whatever its kind's row says. The
// kind is tested first, so aoe is used as an index for area weapons alone.
AimsAt ModuleDef::aims_at() const {
    const bool around = kind == ModuleKind::AOE && !GameData::AOE_TYPES[aoe].needs_target;
    return around ? AimsAt::NOTHING : MODULE_KINDS[kind].aims_at;
}

// The factors stand first in the list of stats.
static constexpr bool is_factor(Stat stat) { return stat <= Stat::SCAN_MULT; }
// Turns an unset field into the neutral factor; without it one upgrade that leaves a stat alone
// would wipe out the whole product.
static constexpr double factor(double value) { return value == 0 ? 1 : value; }

// Names the upgrade factor that scales a stat of this kind of module. Some stats share one: damage
// over time grows with DAMAGE_MULT, falloff with RANGE_MULT. NONE means that no passive upgrade
// touches the stat.
Stat GameData::passive_for_stat(ModuleKind kind, Stat stat) {
    switch (kind) {
    case ModuleKind::WEAPON:
        switch (stat) {
        case Stat::DAMAGE:
        case Stat::DOT: return Stat::DAMAGE_MULT;
        case Stat::OPTIMAL:
        case Stat::FALLOFF: return Stat::RANGE_MULT;
        case Stat::TRACKING: return Stat::TRACKING_MULT;
        default: return Stat::NONE;
        }
    case ModuleKind::AOE:
        return stat == Stat::DAMAGE ? Stat::AOE_DAMAGE_MULT : stat == Stat::RADIUS ? Stat::AOE_RADIUS_MULT : Stat::NONE;
    case ModuleKind::MINER: return stat == Stat::YIELD ? Stat::MINING_MULT : Stat::NONE;
    default: return Stat::NONE;
    }
}

// Applies the hull's factor first, then the limit on electronic warfare, then the passive
// upgrades. A turret with an optimal of 10, a hull factor of 1.2 and a RANGE_MULT of 1.1 ends at
// 13.2.
double GameData::module_stat(HullRef hull, ModuleRef module, Stat stat, const PassiveBonuses& passives) {
    if (!module) return 0;
    double value = module->stat(stat);
    // The hull strengthens the part of the factor beyond 1, not the factor itself: 1.3 with a hull
    // multiplier of 1.5 gives 1 + 0.3 x 1.5 = 1.45. An unset factor comes out as 1 and not 0,
    // which is why this stands before the test for zero.
    if (module->kind == ModuleKind::TCOMP && is_factor(stat))
        return 1 + (factor(value) - 1) * hull_mult(hull, Bonus::TCOMP_STRENGTH);
    if (value == 0) return 0;
    value *= module_hull_mult(hull, module, stat);
    // The limit comes after the hull's bonus, so that no bonus can lift the strength past it.
    if (stat == Stat::STRENGTH && EWAR_EFFECTS[module->effect].takes_share) value = std::min(value, EWAR_MAX_STRENGTH);
    // Kinds without a matching upgrade look up Stat::NONE here, so PassiveBonuses has to answer 1
    // for it or their stats would change.
    return value * passives[passive_for_stat(module->kind, stat)];
}

// ---- passive upgrades

double GameData::fit_bonus(const FitRows& fit, Stat key) {
    // Starts from the neutral value of the way the stat combines: factors of 1.1 and 1.2 give
    // 1.32, while additions of 100 and 50 give 150.
    double total = is_factor(key) ? 1 : 0;
    for (const ModuleDef* module : fit) {
        if (module->kind != ModuleKind::PASSIVE) continue;
        const double value = module->stat(key);
        if (is_factor(key))
            total *= factor(value);
        else
            total += value;
    }
    return total;
}

PassiveBonuses GameData::passive_bonuses(const FitRows& fit) {
    PassiveBonuses bonuses;
    for (const ModuleDef* module : fit) {
        if (module->kind != ModuleKind::PASSIVE) continue;
        // The index is cast straight to a Stat, so this counts on the factors standing first in
        // the enum.
        for (int i = 0; i < PassiveBonuses::COUNT; ++i) {
            const auto key = static_cast<Stat>(i);
            bonuses.multiply(key, factor(module->stat(key)));
        }
    }
    return bonuses;
}

// ---- slots

Slot GameData::module_slot(ModuleRef module) {
    // A null module has no slot. Otherwise the module's own slot wins, and its kind's row fills in
    // when it names none.
    if (!module) return Slot::NONE;
    if (module->slot != Slot::NONE) return module->slot;
    return MODULE_KINDS[module->kind].slot;
}

// Lists high slots, then mid, then low: a hull with 2, 1 and 1 gives HIGH, HIGH, MID, LOW. Without
// a hull there are no slots.
std::vector<Slot> GameData::slot_layout(HullRef hull) {
    std::vector<Slot> layout;
    if (!hull) return layout;
    layout.insert(layout.end(), hull->high, Slot::HIGH);
    layout.insert(layout.end(), hull->mid, Slot::MID);
    layout.insert(layout.end(), hull->low, Slot::LOW);
    return layout;
}

// A null module fits anywhere. capital_only is tested first and settles the matter, so dread_only
// has no effect on a module that has both. Among the dread_only ones, siege modules are the
// stricter case, since supercarriers may carry the rest.
bool GameData::module_fits_hull(ModuleRef module, HullRef hull) {
    if (!module) return true;
    if (module->capital_only) return hull && hull->category == HullCategory::CAPITALS;
    if (!module->dread_only) return true;
    return is_dreadnought(hull) || (module->kind != ModuleKind::SIEGE && is_supercarrier(hull));
}

// Tests the flags in the same order as module_fits_hull, so that the label agrees with the rule;
// change the two together.
std::string_view GameData::fits_label(ModuleRef module) {
    if (!module) return "";
    if (module->capital_only) return "Capital hulls only";
    if (!module->dread_only) return "";
    return module->kind == ModuleKind::SIEGE ? "Dreadnoughts only" : "Dreadnoughts and supercarriers";
}

} // namespace kt
