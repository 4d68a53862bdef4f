/*
 * Turns the percentages that a hull lists as bonuses, together with its size class, into factors
 * on ship and module stats, and words the bonuses for display. `module_hull_mult` is where both
 * meet: it multiplies the bonus factor, chosen by the kind of module, with the size factor. The
 * bonus side ends in `hull_mult`, which reads a missing bonus as 1, so the helpers can multiply
 * keys freely and use `Bonus::NONE` for "nothing applies".
 */
#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

// clang-format off
constinit const ByEnum<Bonus, std::string_view> GameData::HULL_BONUS_LABELS{{
    "pulse laser damage", "pulse laser optimal & falloff", "pulse laser tracking", "pulse laser rate of fire",
    "pulse laser capacitor use", "rail driver damage", "rail driver optimal & falloff", "rail driver tracking",
    "rail driver rate of fire", "rail driver capacitor use", "conduit beam damage", "conduit beam optimal & falloff",
    "conduit beam tracking", "conduit beam rate of fire", "conduit beam capacitor use", "conduit beam max ramp",
    "conduit beam ramp per cycle", "corrosion launcher damage (impact & Corrosion)", "corrosion launcher range",
    "corrosion launcher rate of fire", "corrosion launcher capacitor use", "Corrosion damage per stack",
    "Corrosion max stacks", "Corrosion duration", "turret damage", "turret optimal & falloff", "turret tracking",
    "turret rate of fire", "turret capacitor use", "mining yield", "mining beam range", "mining beam capacitor use",
    "shield booster amount", "armor repairer amount", "shield HP", "armor HP", "hull HP", "capacitor capacity",
    "capacitor recharge", "max speed", "cargo hold", "lock range", "warp speed", "propulsion capacitor use",
    "stasis webifier range", "warp scrambler & disruptor range", "dampener, painter & tracking disruptor range",
    "dampener, painter & tracking disruptor strength", "energy neutralizer drain",
    "energy neutralizer & nosferatu range", "tracking computer effect", "drone damage",
    "drone shield, armor & hull HP", "drone max speed", "drone tracking", "drone optimal range", "mining drone yield",
    "repair drone amount", "drone control range", "area weapon damage", "area weapon blast radius",
    "area weapon rate of fire", "area weapon capacitor use", "bomb launcher range", "shockwave emitter damage",
    "shockwave radius", "shockwave emitter rate of fire", "shockwave emitter capacitor use", "bomb damage",
    "bomb blast radius", "bomb launcher range", "bomb launcher rate of fire", "bomb launcher capacitor use",
    "flight frigate damage", "flight frigate shield, armor & hull HP", "flight frigate max speed",
    "remote shield booster amount", "remote armor repairer amount", "remote repairer range",
    "remote repairer capacitor use", "regeneration per stack", "regeneration max stacks", "regeneration duration",
    "mending beam max ramp", "mending beam ramp per cycle"
}};
// clang-format on

// What a percentage of a bonus does.
enum class Effect : uint8_t { RAISES, LOWERS_USE, SHORTENS_CYCLE };
// Built at compile time from the endings of the bonus keys. The ending of a new key therefore
// decides how its percentage works: `_cap` lowers use, `_rof` shortens the cycle, and anything
// else raises the stat.
static constexpr auto EFFECTS = [] {
    ByEnum<Bonus, Effect> made;
    for (size_t i = 0; i < made.values.size(); ++i) {
        const std::string_view key = text_of(static_cast<Bonus>(i));
        made.values[i] = key.ends_with("_cap")   ? Effect::LOWERS_USE
                         : key.ends_with("_rof") ? Effect::SHORTENS_CYCLE
                                                 : Effect::RAISES;
    }
    return made;
}();

// The first entry with the key counts; a second one for the same key would be ignored here, though
// `hull_bonus_lines` would still print it. No hull and no such bonus both give 0.
double GameData::hull_pct(HullRef hull, Bonus key) {
    if (hull)
        for (const HullBonus& bonus : hull->bonuses)
            if (bonus.key == key) return bonus.percent;
    return 0;
}

// The same 25% gives 1.25 for a stat that it raises, 0.75 for capacitor use and 1 / 1.25 = 0.8 for
// a cycle time.
double GameData::hull_mult(HullRef hull, Bonus key) {
    const double part = hull_pct(hull, key) / 100;
    // Leaves before `EFFECTS` is indexed, so `Bonus::NONE`, which the helpers below pass for stats
    // without a bonus, needs no row there.
    if (part == 0) return 1;
    switch (EFFECTS[key]) {
    // The floor keeps a bonus above 100% from turning capacitor use into a gain.
    case Effect::LOWERS_USE: return std::max(0.0, 1 - part);
    // The percentage is meant for the rate of fire, so the time between shots shrinks by its
    // inverse: 100% halves the cycle, it doesn't bring it to zero.
    case Effect::SHORTENS_CYCLE: return 1 / (1 + part);
    case Effect::RAISES: break;
    }
    return 1 + part;
}

std::vector<std::string> GameData::hull_bonus_lines(HullRef hull) {
    std::vector<std::string> lines;
    if (!hull) return lines;
    for (const auto& [key, percent] : hull->bonuses) {
        // True when exactly one of the two holds. A capacitor use bonus of 20 reads "-20%" and one
        // of -20 reads "+20%", while a speed bonus of -10 reads "-10%". Rate of fire keeps its
        // plus sign, because the label names the rate and not the cycle.
        const bool lowers = (EFFECTS[key] == Effect::LOWERS_USE) != (percent < 0);
        // The sign is already chosen, so the number goes in without its own.
        lines.push_back(strf("%s%d%% %s", lowers ? "-" : "+", std::abs(percent), HULL_BONUS_LABELS[key]));
    }
    return lines;
}

std::string GameData::hull_bonus_desc(HullRef hull) { return joined(hull_bonus_lines(hull), " · "); }

// ---- size classes

double GameData::class_range(HullRef hull, RangeColumn column) {
    // Weapons, locks, drone control, shockwaves, electronic warfare.
    static constexpr ByEnum<HullCategory, std::array<double, 5>> CLASS_RANGE{{
        {1.0, 0.8, 1.0, 1.0, 1.0}, // frigates
        {1.3, 0.85, 1.0, 1.0, 1.44}, // destroyers
        {1.7, 0.7, 1.0, 1.0, 2.08}, // cruisers
        {2.2, 0.8, 1.0, 1.0, 3.0}, // battlecruisers
        {3.0, 0.85, 1.0, 1.0, 4.33}, // battleships
        {8.7, 2.3, 4.0, 5.6, 6.25}, // capitals
        {1.0, 1.25, 1.0, 1.0, 1.0}, // industrial
    }};
    // `OTHER` has no row in the table and must not reach the lookup. It counts as 1, like a
    // frigate's weapon range.
    if (!hull || hull->category == HullCategory::OTHER) return 1;
    return CLASS_RANGE[hull->category][static_cast<size_t>(column)];
}

// Without a hull there is no range at all, so the answer is 0, where the factor functions would
// give 1.
double GameData::base_lock_range(HullRef hull) { return hull ? hull->lock_range * lock_range_class(hull) : 0; }

double GameData::cargo_hold(HullRef hull, const FitRows& fit) {
    // The fit's factor and the hull's bonus multiply: 1.1 from each gives 1.21 times the hold.
    return hull ? hull->cargo * fit_bonus(fit, Stat::CARGO_MULT) * hull_mult(hull, Bonus::CARGO) : 0;
}

// ---- modules

// The bonuses that a family of weapons takes for the stats that all weapons share.
struct FamilyKeys {
    // Keys left at `NONE` become a factor of 1 in `hull_mult`, which is what lets a family be an
    // empty row.
    Bonus damage = Bonus::NONE, range = Bonus::NONE, tracking = Bonus::NONE, rof = Bonus::NONE, cap = Bonus::NONE;

    // Damage over time follows the damage key, and optimal and falloff share one range key, so one
    // bonus moves both stats of a pair.
    constexpr Bonus of(Stat stat) const {
        switch (stat) {
        case Stat::DAMAGE:
        case Stat::DOT: return damage;
        case Stat::OPTIMAL:
        case Stat::FALLOFF: return range;
        case Stat::TRACKING: return tracking;
        case Stat::CYCLE: return rof;
        case Stat::CAP: return cap;
        default: return Bonus::NONE;
        }
    }
};

// A family's bonus and the general turret bonus multiply, so 10% from each gives 1.21. The turret
// keys are applied whatever the weapon type, corrosion launchers included.
static double weapon_mult(HullRef hull, WeaponType type, Stat stat) {
    using enum Bonus;
    // The rows are looked up by `WeaponType` and must keep its order, which is why the empty ones
    // stay.
    static constexpr ByEnum<WeaponType, FamilyKeys> FAMILIES{{
        {LASER_DAMAGE, LASER_RANGE, LASER_TRACKING, LASER_ROF, LASER_CAP},
        {RAIL_DAMAGE, RAIL_RANGE, RAIL_TRACKING, RAIL_ROF, RAIL_CAP},
        {CONDUIT_DAMAGE, CONDUIT_RANGE, CONDUIT_TRACKING, CONDUIT_ROF, CONDUIT_CAP},
        {CORROSION_DAMAGE, CORROSION_RANGE, NONE, CORROSION_ROF, CORROSION_CAP},
        {}, // bombs are area weapons; the rest burns charges and is no weapon
        {},
        {},
        {},
    }};
    static constexpr FamilyKeys TURRETS{TURRET_DAMAGE, TURRET_RANGE, TURRET_TRACKING, TURRET_ROF, TURRET_CAP};
    const double shared =
        GameData::hull_mult(hull, FAMILIES[type].of(stat)) * GameData::hull_mult(hull, TURRETS.of(stat));
    // Adds a bonus that only one family has. For ramps, stacks and durations `shared` is 1,
    // because `FamilyKeys::of` knows no key for them.
    const auto own = [&](Bonus key) { return shared * GameData::hull_mult(hull, key); };
    if (type == WeaponType::CONDUIT) {
        if (stat == Stat::RAMP_MAX) return own(CONDUIT_RAMP);
        if (stat == Stat::RAMP_STEP) return own(CONDUIT_SPOOL);
    }
    if (type == WeaponType::CORROSION) {
        // The one case where three bonuses stack: corrosion damage, turret damage and damage per
        // stack at 10% each give 1.331.
        if (stat == Stat::DOT) return own(CORROSION_DOT);
        if (stat == Stat::STACKS) return own(CORROSION_STACKS);
        if (stat == Stat::DOT_TIME) return own(CORROSION_DURATION);
    }
    return shared;
}

static double aoe_mult(HullRef hull, AoeType type, Stat stat) {
    using enum Bonus;
    const bool bomb = type == AoeType::BOMB;
    // Multiplies the bonus for all area weapons with the one for this type. Every type but `BOMB`
    // takes the shockwave key.
    const auto both = [&](Bonus any, Bonus shock_key, Bonus bomb_key) {
        return GameData::hull_mult(hull, any) * GameData::hull_mult(hull, bomb ? bomb_key : shock_key);
    };
    switch (stat) {
    case Stat::DAMAGE: return both(AOE_DAMAGE, SHOCK_DAMAGE, BOMB_DAMAGE);
    case Stat::RADIUS: return both(AOE_RADIUS, SHOCK_RADIUS, BOMB_RADIUS);
    // Shockwaves have no range bonus of their own, so `NONE` leaves them with the general one.
    case Stat::RANGE: return both(AOE_RANGE, NONE, BOMB_RANGE);
    // Two rate of fire bonuses of 25% give 0.8 * 0.8 = 0.64 of the cycle.
    case Stat::CYCLE: return both(AOE_ROF, SHOCK_ROF, BOMB_ROF);
    case Stat::CAP: return both(AOE_CAP, SHOCK_CAP, BOMB_CAP);
    default: return 1;
    }
}

static double remote_mult(HullRef hull, Layer repairs, Stat stat) {
    using enum Bonus;
    // Any layer other than the shield takes the armor bonus.
    const Bonus amount = repairs == Layer::SHIELD ? REMOTE_SHIELD : REMOTE_ARMOR;
    switch (stat) {
    case Stat::AMOUNT: return GameData::hull_mult(hull, amount);
    // Regeneration takes the repair amount bonus as well as its own, so a hull with both gains
    // twice.
    case Stat::HOT: return GameData::hull_mult(hull, amount) * GameData::hull_mult(hull, REMOTE_HOT);
    case Stat::RANGE: return GameData::hull_mult(hull, REMOTE_RANGE);
    case Stat::CAP: return GameData::hull_mult(hull, REMOTE_CAP);
    case Stat::STACKS: return GameData::hull_mult(hull, REMOTE_STACKS);
    case Stat::HOT_TIME: return GameData::hull_mult(hull, REMOTE_DURATION);
    case Stat::RAMP_MAX: return GameData::hull_mult(hull, REMOTE_RAMP);
    case Stat::RAMP_STEP: return GameData::hull_mult(hull, REMOTE_SPOOL);
    default: return 1;
    }
}

static Bonus ewar_key(EwarEffect effect, Stat stat) {
    using enum EwarEffect;
    // Answered before the effect is looked at, so an `AMOUNT` on any effect takes the neutralizer
    // bonus.
    if (stat == Stat::AMOUNT) return Bonus::NEUT_AMOUNT;
    // Lets only range and strength through, so below this line "not range" means strength.
    if (stat != Stat::RANGE && stat != Stat::STRENGTH) return Bonus::NONE;
    const bool range = stat == Stat::RANGE;
    switch (effect) {
    // Webs, scramblers, disruptors and drains have a range bonus but none for strength. The
    // effects in the last group have both.
    case WEB: return range ? Bonus::WEB_RANGE : Bonus::NONE;
    case SCRAM:
    case POINT: return range ? Bonus::SCRAM_RANGE : Bonus::NONE;
    case NEUT:
    case NOS: return range ? Bonus::NEUT_RANGE : Bonus::NONE;
    case PAINT:
    case DAMP:
    case TDISRUPT:
    case JAM: return range ? Bonus::EWAR_RANGE : Bonus::EWAR_STRENGTH;
    case NONE: break;
    }
    return Bonus::NONE;
}

// What the hull's bonuses do to the stat.
static double bonus_mult(HullRef hull, const ModuleDef& module, Stat stat) {
    // Gives 1 for any other stat. That lets the miner case multiply three of these, of which at
    // most one differs from 1.
    const auto one = [&](Stat wanted, Bonus key) { return stat == wanted ? GameData::hull_mult(hull, key) : 1; };
    switch (module.kind) {
    case ModuleKind::WEAPON: return weapon_mult(hull, module.wtype, stat);
    case ModuleKind::AOE: return aoe_mult(hull, module.aoe, stat);
    case ModuleKind::REMOTE: return remote_mult(hull, module.repairs, stat);
    case ModuleKind::EWAR: return GameData::hull_mult(hull, ewar_key(module.effect, stat));
    case ModuleKind::BOOSTER: return one(Stat::AMOUNT, Bonus::SHIELD_BOOST);
    case ModuleKind::REPAIRER: return one(Stat::AMOUNT, Bonus::ARMOR_REP);
    case ModuleKind::PROP: return one(Stat::CAP, Bonus::PROP_CAP);
    case ModuleKind::MINER:
        return one(Stat::YIELD, Bonus::MINING) * one(Stat::RANGE, Bonus::MINER_RANGE) *
               one(Stat::CAP, Bonus::MINER_CAP);
    default: return 1;
    }
}

// What the hull's size does to the stat. Mining range and the radius of a bomb are the same on every hull.
static double size_mult(HullRef hull, const ModuleDef& module, Stat stat) {
    // Only reach grows with the hull here; damage, cycle and capacitor use get 1.
    switch (module.kind) {
    case ModuleKind::WEAPON:
        return stat == Stat::OPTIMAL || stat == Stat::FALLOFF ? GameData::weapon_range_class(hull) : 1;
    case ModuleKind::AOE:
        // A bomb is thrown farther by a larger hull, while a shockwave, which starts at the ship,
        // grows in radius instead.
        if (module.aoe == AoeType::BOMB) return stat == Stat::RANGE ? GameData::weapon_range_class(hull) : 1;
        return stat == Stat::RADIUS ? GameData::shock_radius_class(hull) : 1;
    case ModuleKind::REMOTE: return stat == Stat::RANGE ? GameData::weapon_range_class(hull) : 1;
    case ModuleKind::EWAR:
        if (stat != Stat::RANGE) return 1;
        // The base factor applies on every hull. Without a hull `class_range` gives 1 and the base
        // alone remains.
        return GameData::EWAR_RANGE_BASE * GameData::class_range(hull, GameData::RangeColumn::EWAR);
    default: return 1;
    }
}

// A cruiser with a 10% web range bonus gets 1.1 * 2.08 = 2.288 times `EWAR_RANGE_BASE` on its
// web's range. No module gives 1.
double GameData::module_hull_mult(HullRef hull, ModuleRef module, Stat stat) {
    return module ? bonus_mult(hull, *module, stat) * size_mult(hull, *module, stat) : 1;
}

} // namespace kt
