/*
 * Builds the information page of one module, from its general facts to the notes below its
 * figures. InfoPage::_module runs the sequence: it clears the page with begin, writes the sections
 * in reading order and hands the result over with open, so the other writers here must run between
 * those two. The figures go through ModuleRows, which works out a number twice, once from the
 * module's definition and once for the flown hull with its passives, and lets InfoPage colour the
 * difference. Without a hull the second number is dropped and the notes about the player's ship
 * are left out.
 */
#include <algorithm>

#include "data/module_kinds.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/rich_text.h"
#include "game/core/figures.h"
#include "game/core/ship_record.h"
#include "game/game.h"
#include "game/sites/site_data.h"
#include "screen/hud.h"
#include "screen/windows/info_page.h"
#include "sim/ship.h"

namespace kt {

// Speeds are held in game units a second; multiplying by this gives the metres a second that the
// rows print.
static constexpr double M = GameData::UNIT_M;

// ---- the table of figures: the catalogue's, and beside them those on the player's ship

// Writes the rows of one module. `cost` is for what is better when it is smaller.
class ModuleRows {
public:
    // Keeps references, so the page, the module and the ship must all outlive this object. _module
    // builds it as a temporary for the length of one call.
    ModuleRows(InfoPage& page, const ModuleDef& module, const InfoPage::OnShip& ship)
        : page(page), module(module), ship(ship) {}

    double base(Stat stat) const { return module.stat(stat); }
    // Also called when no ship is flown. The result then goes unused, because InfoPage::compared
    // leaves out the second figure when the ship's id is empty.
    double flown(Stat stat) const { return GameData::module_stat(ship.hull, module, stat, ship.passives); }
    // `less` says that a smaller number is the better one. It changes only the colour of the
    // ship's figure, not the figure itself.
    void both(std::string_view label, double base, double flown, std::string_view format, bool less = false) const {
        page.compared(label, base, flown, format, ship.id(), less);
    }
    // The factor scales both sides alike, so it changes the unit shown and not which side is
    // better.
    void row(std::string_view label, Stat stat, std::string_view format, double factor = 1) const {
        both(label, base(stat) * factor, flown(stat) * factor, format);
    }
    void cost(std::string_view label, Stat stat, std::string_view format) const {
        both(label, base(stat), flown(stat), format, true);
    }
    // Has no `less`, so a longer distance on the ship is coloured as an improvement.
    void dist(std::string_view label, Stat stat) const {
        page.compared_distance(label, base(stat), flown(stat), ship.id());
    }
    // For stats stored as fractions: 0.6 is shown as 60%. A format passed in must write its
    // percent sign twice.
    void percent(std::string_view label, Stat stat, std::string_view format = "%.0f%%") const {
        row(label, stat, format, 100);
    }
    // For stats stored as multipliers, where 1 means no change: 1.15 is shown as +15%.
    void gain(std::string_view label, Stat factor) const {
        both(label, (base(factor) - 1) * 100, (flown(factor) - 1) * 100, "+%.0f%%");
    }
    // One figure for each unit of another: damage a second, hit points for capacitor.
    void ratio(std::string_view label, Stat stat, Stat per, std::string_view format, double factor = 1,
               bool less = false) const {
        // The divisor is held at 0.01 or more, so a module that costs no capacitor or has no cycle
        // time doesn't divide by zero. 120 damage over a 4 s cycle gives 30 a second; a factor of
        // 60 would make that 1800 a minute.
        both(label, base(stat) * factor / std::max(base(per), 0.01), flown(stat) * factor / std::max(flown(per), 0.01),
             format, less);
    }

    InfoPage& page;
    const ModuleDef& module;
    const InfoPage::OnShip& ship;
};

static double cycles_to_full(double most, double step) { return std::ceil(most / std::max(step, 0.001) - 0.001); }

// Weapons whose damage grows: by a ramp, or by stacks on the target.
static void growing_weapon(const ModuleRows& m) {
    using enum Stat;
    const ModuleDef& module = m.module;
    // An empty hull and no passives give the catalogue's DPS. In both pairs `base` is the first
    // shot and `top` the fully grown damage.
    const DpsPair base = GameData::weapon_dps({}, module);
    const DpsPair flown = GameData::weapon_dps(m.ship.hull, module, m.ship.passives);
    m.row("Damage per shot (base)", DAMAGE, "%.1f");
    m.cost("Cycle time", CYCLE, "%.2f s");
    m.both("Base DPS (first shot)", base.base, flown.base, "%.1f");
    // weapon() lets in only ramp and corrosion weapons, so the else branch can take corrosion for
    // granted.
    if (GameData::is_ramp_weapon(module)) {
        m.percent("Ramp per cycle", RAMP_STEP, "+%.1f%%");
        m.percent("Max ramp", RAMP_MAX, "+%.0f%%");
        // The ramp adds to the first shot's damage: 10 damage with a max ramp of 1.5 ends at 10 *
        // 2.5 = 25.
        m.both("Max damage per shot", m.base(DAMAGE) * (1 + m.base(RAMP_MAX)),
               m.flown(DAMAGE) * (1 + m.flown(RAMP_MAX)), "%.1f");
        m.both("Max DPS (full ramp)", base.top, flown.top, "%.1f");
        // Whole cycles times the cycle time: a ramp of 0.05 a cycle up to 1.5 needs 30 cycles,
        // which at 2 s each is 60 s. Each side uses its own ramp and cycle, so a faster cycle on
        // the ship shortens the time.
        m.both("Time to full ramp", cycles_to_full(m.base(RAMP_MAX), m.base(RAMP_STEP)) * m.base(CYCLE),
               cycles_to_full(m.flown(RAMP_MAX), m.flown(RAMP_STEP)) * m.flown(CYCLE), "%.0f s", true);
        m.dist("Optimal range", OPTIMAL);
        m.dist("Falloff", FALLOFF);
        m.row("Tracking", TRACKING, "%.2f");
    } else {
        // The hull can change how many stacks fit on a target, so the ship's count is fetched
        // apart from the module's own `stacks`.
        const double stacks = GameData::dot_stacks(m.ship.hull, module);
        m.row("Corrosion per stack", DOT, "%.2f dmg/s");
        m.both("Max stacks", module.stacks, stacks, "%.0f");
        m.row("Stack duration", DOT_TIME, "%.1f s");
        m.both("Max DPS (full stacks)", base.top, flown.top, "%.1f");
        // Each shot adds one stack, so the time is stacks times cycle: 8 stacks at 3 s take 24 s.
        // A hull that allows more stacks can therefore show a longer time, coloured as worse,
        // beside a higher max DPS.
        m.both("Time to full stacks", module.stacks * module.cycle, stacks * m.flown(CYCLE), "%.0f s", true);
        m.dist("Range", OPTIMAL);
        // Only the hull's range factor acts on the canister's speed here; the passives are not
        // applied.
        m.both("Canister speed", module.speed * M, module.speed * M * GameData::weapon_range_class(m.ship.hull),
               "%.0f m/s");
    }
    m.cost("Capacitor per shot", CAP, "%.1f");
}

static void weapon(const ModuleRows& m) {
    using enum Stat;
    // Growing weapons get their own set of rows instead of the ones below, since a single damage
    // per second would not describe them.
    if (GameData::is_ramp_weapon(m.module) || GameData::is_dot_weapon(m.module)) return growing_weapon(m);
    m.row("Damage per shot", DAMAGE, "%.1f");
    m.cost("Cycle time", CYCLE, "%.2f s");
    m.ratio("Damage per second", DAMAGE, CYCLE, "%.1f");
    m.dist("Optimal range", OPTIMAL);
    m.dist("Falloff", FALLOFF);
    m.row("Tracking", TRACKING, "%.2f");
    m.cost("Capacitor per shot", CAP, "%.1f");
    // The factor of 1 is spelled out only to reach the last argument, which marks a lower drain as
    // better.
    m.ratio("Capacitor per second", CAP, CYCLE, "%.2f", 1, true);
}

// Shared by local and remote repair modules. The layer only goes into the labels; the amount comes
// from the same stat either way.
static void repairs(const ModuleRows& m, std::string_view layer) {
    using enum Stat;
    m.row(strf("%s repaired per cycle", layer), AMOUNT, "%.0f HP");
    m.cost("Cycle time", CYCLE, "%.1f s");
    m.ratio(strf("%s repaired per second", layer), AMOUNT, CYCLE, "%.1f HP");
}

static void remote_repairer(const ModuleRows& m) {
    using enum Stat;
    const ModuleDef& module = m.module;
    // Any layer other than the shield is labelled as armor.
    repairs(m, module.repairs == Layer::SHIELD ? "Shield" : "Armor");
    m.dist("Range", RANGE);
    m.cost("Capacitor per cycle", CAP, "%.1f");
    // The module's own value decides whether the rows appear, so a repairer with no regeneration
    // doesn't list a row of zeros.
    if (module.hot > 0) {
        m.row("Regeneration per stack", HOT, "%.1f HP/s");
        m.row("Max stacks", STACKS, "%.0f");
        m.row("Regeneration lasts", HOT_TIME, "%.0f s");
    }
    if (module.ramp_max > 0) {
        m.percent("Ramp per cycle", RAMP_STEP, "+%.0f%%");
        m.percent("Max ramp", RAMP_MAX, "+%.0f%%");
    }
    // Only for repairers whose output builds up. For the others the repaired per second row from
    // repairs() is already the lasting rate.
    if (module.hot > 0 || module.ramp_max > 0)
        m.both("Repair per second, sustained", GameData::remote_hps({}, module).top,
               GameData::remote_hps(m.ship.hull, module).top, "%.1f HP");
}

static void propulsion(const ModuleRows& m) {
    const ModuleDef& module = m.module;
    // A multiplier of 6 is shown as +500%. The same number goes in for base and ship, so the row
    // has no colour.
    const double bonus = (module.speed_mult - 1) * 100;
    m.both("Max speed bonus", bonus, bonus, "+%.0f%%");
    // Top speed has a meaning only for a given hull, so the row is left out without one and its
    // base cell stays empty. The hull's speed is multiplied by the fitted upgrades, by the hull's
    // own speed bonus and last by the module's multiplier.
    if (const HullRef hull = m.ship.hull) {
        const double speed = hull->speed * m.ship.passives[Stat::SPEED_MULT] * GameData::hull_mult(hull, Bonus::SPEED);
        m.page.row("Top speed while active", "", strf("%s m/s", whole(speed * M * module.speed_mult)));
    }
    m.cost("Capacitor per cycle", Stat::CAP, "%.1f");
    m.both("Cycle time", module.cycle, module.cycle, "%.0f s", true);
}

static void probe_launcher(const ModuleRows& m) {
    const double strength = m.module.scan_strength;
    // Two sources multiply: the scan upgrades in the current fitting and the bonus of the ship
    // type itself. A strength of 1 with factors 1.1 and 1.5 shows as x1.65 on the ship.
    const double factor =
        GameData::fit_bonus(m.page.game().flown().fitting, Stat::SCAN_MULT) * SiteData::ship_scan_bonus(m.ship.id());
    m.both("Probes", m.module.probes, m.module.probes, "%.0f");
    m.both("Scan strength", strength, strength * factor, "x%.2f");
}

// How much a web slows each class of hulls, and whatever the player aims at.
static void web_targets(const ModuleRows& m) {
    // The result depends on the player's own mass as well as the target's, so without a hull there
    // is nothing to work out.
    const HullRef hull = m.ship.hull;
    if (!hull) return;
    // Takes the web's strength on this ship and scales it by the two masses. A slowdown of 0.55 is
    // written as -55%, in the ship's column only.
    const auto against = [&](std::string_view whom, double mass) {
        const double slowed = GameData::web_strength(m.flown(Stat::STRENGTH), GameData::ship_mass(hull), mass);
        m.page.row(strf("  Effective vs %s", whom), "", strf("-%d%%", round_half_away(slowed * 100)));
    };
    // The full plural is the key for the class's mass, and the label drops its last letter:
    // "Cruisers" becomes "Cruiser". A new category has to form its plural with a plain s.
    for (const std::string_view category :
         {"Frigates", "Destroyers", "Cruisers", "Battlecruisers", "Battleships", "Capitals"})
        against(category.substr(0, category.size() - 1), GameData::class_mass(category));
    // The target is read only from a player ship that passes ok, and is itself checked the same
    // way before it is used.
    const Ship* player = m.page.game().player;
    SpaceObject* aimed_at = ok(player) ? player->active_target.get() : nullptr;
    // A target that is not a ship gives null and adds no row. The name is escaped because page
    // text is read as markup, and a bracket in a name could otherwise be taken for a tag.
    if (const Ship* target = ok(aimed_at) ? aimed_at->as_ship() : nullptr)
        against(RichText::escape(target->display_name), GameData::ship_mass(target->ship_id));
}

static void ewar(const ModuleRows& m) {
    using enum Stat;
    // The effect is the index into the table, which supplies the name, the colour and the wording
    // for the reduction row.
    const EwarEffectDef& effect = GameData::EWAR_EFFECTS[m.module.effect];
    m.page.row("Effect on target", colored(effect.name, effect.color), "");
    switch (m.module.effect) {
    case EwarEffect::WEB:
    case EwarEffect::DAMP:
    case EwarEffect::TDISRUPT: {
        // Capitalises the first letter for use as a label, so "speed" would become "Speed
        // reduction". The first character is written in place, so the effect's text must not be
        // empty.
        std::string what(effect.what);
        what[0] = to_upper(what.substr(0, 1))[0];
        m.percent(what + " reduction", STRENGTH);
        // Leaves the switch, not the function, so the other two effects still get the common rows
        // at the end. Only webs depend on mass.
        if (m.module.effect != EwarEffect::WEB) break;
        m.page.row("Mass scaling", strf("x%.1f to x%.1f", GameData::WEB_MASS_MIN, GameData::WEB_MASS_MAX),
                   "sqrt(your mass / target mass)");
        web_targets(m);
        break;
    }
    case EwarEffect::PAINT: m.percent("Signature bloom", STRENGTH, "+%.0f%%"); break;
    case EwarEffect::SCRAM:
    case EwarEffect::POINT:
        // Strength is a count of points here, so it is printed as it stands and not as a
        // percentage.
        m.row("Warp disruption strength", STRENGTH, "%.0f");
        if (m.module.effect == EwarEffect::SCRAM) m.page.row("Also", "Shuts down microwarp drives");
        break;
    // Drains work by an amount of capacitor, so this effect and the next read AMOUNT where the
    // others read STRENGTH.
    case EwarEffect::NEUT: m.row("Capacitor drained per cycle", AMOUNT, "%.0f"); break;
    case EwarEffect::NOS: m.row("Capacitor drained into yours", AMOUNT, "%.0f"); break;
    // The strength itself is shown as the chance against frigates. The battleship row puts the
    // same strength through jam_chance with a fixed radius, once for the base and once for the
    // ship.
    case EwarEffect::JAM: {
        static constexpr double BATTLESHIP_RADIUS = 25;
        m.percent("Jam chance vs frigates", STRENGTH);
        m.both("Jam chance vs battleships", GameData::jam_chance(m.base(STRENGTH), BATTLESHIP_RADIUS) * 100,
               GameData::jam_chance(m.flown(STRENGTH), BATTLESHIP_RADIUS) * 100, "%.0f%%");
        break;
    }
    case EwarEffect::NONE: break;
    }
    // Reached by every effect, since each case above ends in a break. A return in a case would
    // lose these rows.
    m.dist("Range", RANGE);
    m.cost("Cycle time", CYCLE, "%.1f s");
    m.cost("Capacitor per cycle", CAP, "%.1f");
}

static void area_weapon(const ModuleRows& m) {
    using enum Stat;
    // Everything that is not a bomb is treated as a shockwave from the player's own hull, which
    // has no launch range, no flight speed and no row for target size.
    const bool bomb = m.module.aoe == AoeType::BOMB;
    m.row("Damage per blast (each target)", DAMAGE, "%.0f");
    m.cost("Cycle time", CYCLE, "%.2f s");
    m.ratio("Damage per second (each target)", DAMAGE, CYCLE, "%.1f");
    m.dist(bomb ? "Blast radius" : "Shockwave radius (from hull)", RADIUS);
    if (bomb) {
        m.dist("Launch range", RANGE);
        m.both("Bomb speed", m.module.speed * M, m.module.speed * M * GameData::weapon_range_class(m.ship.hull),
               "%.0f m/s");
        m.page.row("Full damage on hulls of", GameData::fmt_dist(m.module.sig) + "+");
    }
    m.cost("Capacitor per cycle", CAP, "%.1f");
}

static void hardener(const ModuleRows& m) {
    // Goes through each pair of layer and damage type and shows only those the module raises, so
    // 0.3 gives one row of +30.0%. The bonus is passed for both sides, as nothing on the ship is
    // applied to it.
    for (const Layer layer : GameData::LAYERS)
        for (const DamageType type : GameData::DMG_TYPES)
            if (const double bonus = m.module.resist[layer][type] * 100; bonus > 0)
                m.both(strf("%s %s resist bonus", GameData::LAYER_NAMES[layer], GameData::DMG_NAMES[type]), bonus,
                       bonus, "+%.1f%%");
    m.cost("Cycle time", Stat::CYCLE, "%.0f s");
    m.cost("Capacitor per cycle", Stat::CAP, "%.1f");
}

static void figures(const ModuleRows& m) {
    using enum Stat;
    const ModuleDef& module = m.module;
    // Picks the rows by kind. The helpers return nothing, so `return` in front of a call just ends
    // the case; a kind that needs several rows writes them first and returns on the last.
    switch (module.kind) {
    case ModuleKind::WEAPON: return weapon(m);
    case ModuleKind::AOE: return area_weapon(m);
    case ModuleKind::MINER:
        m.row("Yield per cycle", YIELD, "%.0f m3");
        m.cost("Cycle time", CYCLE, "%.1f s");
        // Yield over cycle is a rate per second, and the 60 turns it into minutes: 50 m3 every 20
        // s is 150 m3 a minute.
        m.ratio("Yield per minute", YIELD, CYCLE, "%.0f m3", 60);
        m.dist("Range", RANGE);
        return m.cost("Capacitor per cycle", CAP, "%.1f");
    case ModuleKind::LAUNCHER: return probe_launcher(m);
    case ModuleKind::PROP: return propulsion(m);
    case ModuleKind::BOOSTER:
    case ModuleKind::REPAIRER:
        // Both kinds have the same stats and differ only in the layer they repair.
        repairs(m, module.kind == ModuleKind::BOOSTER ? "Shield" : "Armor");
        m.cost("Capacitor per cycle", CAP, "%.1f");
        return m.ratio("HP per capacitor", AMOUNT, CAP, "%.2f");
    case ModuleKind::REMOTE: return remote_repairer(m);
    case ModuleKind::EWAR: return ewar(m);
    case ModuleKind::TCOMP:
        m.gain("Turret damage", DAMAGE_MULT);
        m.gain("Turret optimal & falloff", RANGE_MULT);
        m.gain("Turret tracking", TRACKING_MULT);
        m.cost("Cycle time", CYCLE, "%.1f s");
        return m.cost("Capacitor per cycle", CAP, "%.1f");
    case ModuleKind::HARDENER: return hardener(m);
    case ModuleKind::CAPBOOSTER:
        m.row("Capacitor injected per cycle", AMOUNT, "%.0f");
        m.cost("Cycle time", CYCLE, "%.1f s");
        m.ratio("Capacitor per second", AMOUNT, CYCLE, "%.1f");
        return m.both("Charges per cycle", 1, 1, "%.0f", true);
    case ModuleKind::JUMP:
        m.dist("Jump distance", JUMP);
        m.cost("Spool-up time", CYCLE, "%.1f s");
        m.cost("Recharge time", COOLDOWN, "%.0f s");
        m.cost("Capacitor per jump", CAP, "%.0f");
        return m.page.row("Stopped by", "Warp scramblers, siege mode");
    case ModuleKind::SIEGE:
        // Read straight from the module and given for both sides, so no bonus of the ship appears
        // in these two rows.
        m.both("Capital weapon damage", module.damage_mult, module.damage_mult, "x%.2f");
        m.both("Capital weapon tracking", module.tracking_mult, module.tracking_mult, "x%.2f");
        m.cost("Cycle time (locked in place)", CYCLE, "%.0f s");
        m.cost("Capacitor per cycle", CAP, "%.0f");
        return m.both("Fuel blocks per cycle", GameData::SIEGE.fuel, GameData::SIEGE.fuel, "%.0f", true);
    case ModuleKind::PASSIVE:
        // The description is one string with its parts set apart by " · ". Each part becomes a row
        // with an empty value, so the separator here must match the one passive_desc writes.
        for (const std::string& part : split(GameData::passive_desc(module), " · ")) m.page.row(part, "");
        return;
    case ModuleKind::NONE: return;
    }
}

// ---- general facts

static void weapon_facts(InfoPage& page, const ModuleDef& module) {
    const std::string_view size = GameData::AOE_SIZES[module.size];
    // A weapon with no ammo type carries its own damage types. One that takes ammo shows the types
    // of its profile with a remark that the loaded charge decides.
    const bool loaded = GameData::weapon_ammo_type(module) != WeaponType::NONE;
    const std::string damage = damage_types(GameData::dmg_profile(module));
    // Area weapons are told apart by `aoe` and not by `wtype`, so they are finished here before
    // the weapon types below are looked at.
    if (module.kind == ModuleKind::AOE) {
        page.row("Weapon type", strf("%s %s", size, to_lower(GameData::AOE_TYPES[module.aoe].name)));
        page.row("Ammo", loaded ? "Bomb charges, 1 per launch" : "None (capacitor only)");
        page.row("Damage types", damage + (loaded ? colored("  (set by the loaded bomb)", PageColor::DIM) : ""));
        return;
    }
    // The last choice catches every other weapon type. Such a weapon still gets the "turret"
    // family in bonuses_for, which is what its text refers to.
    page.row("Weapon type", module.wtype == WeaponType::LASER     ? "Pulse laser"
                            : module.wtype == WeaponType::RAIL    ? "Rail driver"
                            : module.wtype == WeaponType::CONDUIT ? strf("%s conduit beam (ramping)", size)
                            : module.wtype == WeaponType::CORROSION
                                ? strf("%s corrosion launcher (damage over time)", size)
                                : "Untyped (only turret bonuses apply)");
    page.row("Damage types", damage + (loaded ? colored("  (set by the loaded ammo)", PageColor::DIM) : ""));
    // At most one of the two blocks is written. The step and the maximum are fractions: 0.05 and
    // 1.5 read as +5% and +150%.
    if (GameData::is_ramp_weapon(module)) {
        page.row("Ramp", strf("+%d%% damage per cycle on the same target, up to +%d%%. Resets on a new target, lost "
                              "lock, target out of range or %ds without firing",
                              round_half_away(module.ramp_step * 100), round_half_away(module.ramp_max * 100),
                              round_half_away(GameData::RAMP_GRACE)));
    } else if (GameData::is_dot_weapon(module)) {
        page.row("Ammo", "Corrosion canisters, 1 per shot");
        page.row("Corrosion", strf("Each hit adds a stack (max %d per launcher) dealing %.1f damage/s for %.0fs; new "
                                   "hits refresh all stacks. Same damage split, through resists",
                                   module.stacks, module.dot, module.dot_time));
    }
}

static void origin(InfoPage& page, const ModuleDef& module) {
    // Modules without a rarity are described by the tier derived from their id. Any tier other
    // than II or F is written as Tech I.
    if (module.rarity == Rarity::NONE) {
        const std::string_view tier = GameData::tier(module.id);
        return page.row("Tier", tier == "II" ? "Tech II" : tier == "F" ? "Faction / deadspace" : "Tech I");
    }
    const RarityDef& rarity = GameData::RARITIES[module.rarity];
    // A null result means no known faction, and the rarity then stands alone without the
    // separator.
    const FactionDef* faction = GameData::FACTIONS.find(module.loot_faction);
    page.row("Rarity", colored(rarity.name, rarity.color) + (faction ? strf("  ·  %s", faction->name) : ""));
    page.row("Found in", module.rarity == Rarity::DEADSPACE
                             ? "Combat site caches, level 4 and up"
                             : "Danger-zone combat site caches (level 6-8) and their bosses");
}

// ---- what the player's ship makes of it

// The bonuses of a hull that can act on a module, whether the hull has them or not.
static std::vector<Bonus> bonuses_for(const ModuleDef& module) {
    using enum Bonus;
    std::vector<Bonus> keys;
    // Joins a name and each part with an underscore, so "remote" and "range" look up
    // "remote_range". Combinations that come back as NONE are dropped, which lets one list of
    // parts serve weapon types that don't have every bonus.
    const auto family = [&](std::string_view name, std::initializer_list<std::string_view> parts) {
        for (const std::string_view part : parts)
            if (const Bonus key = from_text<Bonus>(strf("%s_%s", name, part)); key != NONE) keys.push_back(key);
    };
    switch (module.kind) {
    case ModuleKind::WEAPON:
        // The weapon's own type comes before the general turret bonuses, and bonus_lines keeps
        // that order on the page.
        for (const std::string_view name : {text_of(module.wtype), std::string_view("turret")})
            family(name, {"damage", "range", "tracking", "rof", "cap", "ramp", "spool", "dot", "stacks", "duration"});
        return keys;
    case ModuleKind::AOE:
        for (const std::string_view name : {std::string_view("aoe"), text_of(module.aoe)})
            family(name, {"damage", "radius", "range", "rof", "cap"});
        return keys;
    case ModuleKind::REMOTE:
        // The repaired layer is used as a part of the name, so a shield repairer doesn't list a
        // bonus to armor.
        family("remote", {text_of(module.repairs), "range", "cap", "hot", "stacks", "duration", "ramp", "spool"});
        return keys;
    case ModuleKind::MINER: return {MINING, MINER_RANGE, MINER_CAP};
    case ModuleKind::BOOSTER: return {SHIELD_BOOST};
    case ModuleKind::REPAIRER: return {ARMOR_REP};
    case ModuleKind::PROP: return {PROP_CAP, SPEED};
    case ModuleKind::TCOMP: return {TCOMP_STRENGTH};
    case ModuleKind::EWAR:
        switch (module.effect) {
        case EwarEffect::WEB: return {WEB_RANGE};
        case EwarEffect::SCRAM:
        case EwarEffect::POINT: return {SCRAM_RANGE};
        case EwarEffect::NEUT:
        case EwarEffect::NOS: return {NEUT_AMOUNT, NEUT_RANGE};
        default: return {EWAR_RANGE, EWAR_STRENGTH};
        }
    // Other kinds have no hull bonus of their own, so bonus_lines can find only fitted upgrades
    // for them.
    default: return {};
    }
}

static std::vector<std::string> bonus_lines(const ModuleDef& module, const InfoPage::OnShip& ship) {
    std::vector<std::string> lines;
    // The lines are matched to the hull's bonuses by index, so both must keep the same order and
    // length. The hull must not be null here; bonus_notes checks that before it calls.
    const std::vector<std::string> of_hull = GameData::hull_bonus_lines(ship.hull); // one for each of its bonuses
    // The outer loop is over the module's keys, so the lines follow the order of bonuses_for and
    // not that of the hull.
    for (const Bonus key : bonuses_for(module))
        for (int i = 0; i < ship.hull->bonuses.size(); ++i)
            if (ship.hull->bonuses[i].key == key) lines.push_back(colored(of_hull[i] + " (hull)", PageColor::GOLD));

    // The stats that upgrades can raise, with the word shown for each. Optimal stands for falloff
    // too, so falloff has no entry.
    static constexpr struct {
        Stat stat;
        std::string_view word;
    } UPGRADED[] = {{Stat::DAMAGE, "damage"},
                    {Stat::OPTIMAL, "optimal & falloff"},
                    {Stat::TRACKING, "tracking"},
                    {Stat::YIELD, "yield"},
                    {Stat::RADIUS, "blast radius"}};
    for (const auto& [stat, word] : UPGRADED) {
        // The module's kind takes part in the lookup because the same stat can belong to different
        // upgrades, such as turret damage and area damage. A factor of 1 means that nothing fitted
        // changes the stat.
        const double factor = ship.passives[GameData::passive_for_stat(module.kind, stat)];
        const bool blast = module.kind == ModuleKind::AOE && stat == Stat::DAMAGE;
        // Skips factors that are 1 apart from rounding. 1.21 gives "x1.21 damage (fitted
        // upgrades)".
        if (std::abs(factor - 1) > 0.001)
            lines.push_back(strf("x%.2f %s%s (fitted upgrades)", factor, blast ? "area " : "", word));
    }
    return lines;
}

// ---- notes below the figures

static std::string area_note(AoeType type) {
    const bool bomb = type == AoeType::BOMB;
    // The middle sentence holds for both types; the bomb flag fills the opening and the ending.
    // This is a format string, so a percent sign added to it would have to be doubled.
    return strf(
        "%sHits every pirate (and pilot hostile to you) in the blast. Never your own ship or drones; in high-sec "
        "(0.5+) neutral pilots are safe, in low and null-sec they get caught too and turn on you.%s",
        bomb ? "Fires at your active target; the bomb flies there and bursts on impact. "
             : "Needs no target: each cycle a shockwave bursts out from your hull. ",
        bomb ? " Bombs bigger than their victim lose damage." : "");
}

// Returns views of string literals, which stay valid for the whole run. The texts are not format
// strings, so a percent sign is written once.
static std::string_view ewar_note(EwarEffect effect) {
    switch (effect) {
    case EwarEffect::WEB:
        return "Cycles on your active target. Several webs stack (each cuts the remaining speed). Single web capped at "
               "90%.";
    case EwarEffect::SCRAM:
        return "A target can't warp while scram + disruptor points exceed its warp core strength (base 0, +1 per Warp "
               "Core Stabilizer). Scrambled ships can't run microwarp drives.";
    case EwarEffect::POINT:
        return "Longer reach than a scrambler, but only 1 point and it leaves MWDs running. Beats a ship with no Warp "
               "Core Stabilizers.";
    case EwarEffect::PAINT:
        return "Every turret firing at a painted target tracks it better, and locks on it land faster.";
    case EwarEffect::DAMP:
        return "The target's lock range shrinks and its locks take longer. Pushing a pirate outside its lock range "
               "breaks its lock.";
    case EwarEffect::TDISRUPT: return "The target's turrets lose optimal, falloff and tracking while this runs.";
    case EwarEffect::NEUT: return "Drains the target's capacitor each cycle. Ships out of capacitor can't run modules.";
    case EwarEffect::NOS:
        return "Drains the target's capacitor each cycle and feeds what it took into yours. Needs no capacitor to run.";
    case EwarEffect::JAM:
        return "Each cycle may break every lock the target holds and keep it from locking anything until the cycle "
               "ends. Frigates are easy to jam; the bigger the hull, the lower the chance.";
    case EwarEffect::NONE: break;
    }
    return "";
}

static void kind_notes(InfoPage& page, const ModuleDef& module, HullRef hull) {
    const auto note = [&](std::string_view text) { page.text(colored(text, PageColor::DIM)); };
    const auto warning = [&](std::string_view text) { page.text(colored(text, PageColor::BAD)); };
    // These notes describe the kind of module and are written with or without a ship.
    if (module.kind == ModuleKind::EWAR) note(ewar_note(module.effect));
    if (module.kind == ModuleKind::AOE) note(area_note(module.aoe));
    if (module.kind == ModuleKind::TCOMP)
        note("Active module: bonuses apply to every turret while it runs. Several stack multiplicatively.");
    if (module.kind == ModuleKind::SIEGE)
        note("While a cycle runs your ship can't move, warp, dock or jump. Switching the module off only stops the "
             "next cycle; the current one always runs to the end. Boosts capital turrets and capital area weapons.");
    if (!hull) return;
    // Siege modules are tested first to give the plainer reason. The else keeps the page to one
    // warning, while a siege module on a dreadnought still goes through the general test.
    if (module.kind == ModuleKind::SIEGE && !GameData::is_dreadnought(hull))
        warning(strf("Your %s is not a dreadnought and can't fit this.", hull->name));
    else if (!GameData::module_fits_hull(module, hull))
        warning(strf("Your %s can't fit this (%s).", hull->name, to_lower(GameData::fits_label(module))));
}

static void bonus_notes(InfoPage& page, const ModuleDef& module, const InfoPage::OnShip& ship) {
    const auto note = [&](std::string_view text) { page.text(colored(text, PageColor::DIM)); };
    // The first matching case decides the note. Resists come before passives, so a passive module
    // with resists gets the text about diminishing returns, and both come before the hull check
    // because they hold without a ship.
    if (module.has_resist())
        return note(strf("%s%s",
                         module.dc ? "Only one Damage Control counts; it is never stacking-penalized."
                                   : "Resist bonuses stack with diminishing returns: the 2nd module on the same resist "
                                     "gives 87%, the 3rd 57%, the 4th 28%.",
                         module.kind == ModuleKind::HARDENER ? " Only works while running (cycles capacitor)." : ""));
    if (module.kind == ModuleKind::PASSIVE)
        return note("Upgrades of the same kind stack multiplicatively. Hull bonuses don't change upgrade values.");
    if (!ship.hull) return;
    const std::vector<std::string> lines = bonus_lines(module, ship);
    // The heading is written only when there is something to list. Launchers and hardeners are
    // kept out of the "no hull bonus" note, since bonuses_for has no entry for either.
    if (!lines.empty()) {
        page.section(strf("Bonuses applied on your %s", ship.hull->name));
        for (const std::string& line : lines) page.text("  · " + line);
    } else if (module.kind != ModuleKind::LAUNCHER && module.kind != ModuleKind::HARDENER) {
        note(strf("Your %s has no hull bonus for this module.", ship.hull->name));
    }
}

static void slot_note(InfoPage& page, const ModuleDef& module, HullRef hull) {
    const Slot slot = GameData::module_slot(module);
    // Counts the slots of this kind that the hull has in all, not those still free.
    const auto slots = std::ranges::count(GameData::slot_layout(hull), slot);
    // Counts by id, so other modules in the same kind of slot are not included. At zero the
    // sentence about fitted ones is left out.
    const auto fitted = std::ranges::count(page.game().flown().fitting, module.id);
    page.text(strf("\nYour %s has %s.%s", hull->name, counted(slots, to_lower(GameData::SLOT_NAMES[slot])),
                   fitted ? strf(" %d of this module fitted.", fitted) : ""));
}

// ---- the page

void InfoPage::_module(const ModuleDef& module) {
    // Taken once, so the table heads, the figures and the notes all speak of the same ship.
    // ModuleRows refers to it, so it has to stay alive while figures runs.
    const OnShip ship = _flown_ship();
    const Slot slot = GameData::module_slot(module);
    const std::string_view kind = MODULE_KINDS[module.kind].name;
    // Empties the page and makes this module its subject, so nothing may be added before it.
    begin(module.id);
    section("General");
    table(2);
    row("Slot", colored(GameData::SLOT_NAMES[slot], GameData::SLOT_COLORS[slot]));
    row("Module type", module.missile ? "Launcher" : kind);
    if (const std::string_view hulls = GameData::fits_label(module); !hulls.empty())
        row("Fits", colored(hulls, PageColor::GOLD));
    if (GameData::is_capital_weapon(module)) row("Siege mode", "Damage multiplied while a Siege module runs");
    if (module.kind == ModuleKind::SIEGE)
        row("Fuel", strf("%d Siege Fuel Blocks per cycle, from your cargo hold", GameData::SIEGE.fuel));
    // The table of kinds decides which modules count as weapons, so area weapons pass here as well
    // when their kind is marked as dealing damage.
    if (MODULE_KINDS[module.kind].damages) weapon_facts(*this, module);
    origin(*this, module);
    if (module.kind == ModuleKind::CAPBOOSTER) row("Ammo", "Cap Booster Charges, 1 per cycle");
    // The hint about keys is left out on a phone.
    row("Activation",
        module.kind == ModuleKind::PASSIVE
            ? "Passive, always on"
            : strf("Active: %s slot%s", text_of(slot), _hud.on_phone ? "" : " (Controls window lists the keys)"));
    market_rows(module.id, GameData::Stock::MODULES, module.price, module.npc);

    section("Attributes");
    // The column count has to agree with the rows: with a ship the compared rows have three cells,
    // without one they have two.
    if (ship.hull)
        table(3, {"Stat", "Base", strf("On your %s", ship.hull->name)});
    else
        table(2, {"Stat", "Base"});
    figures({*this, module, ship});

    kind_notes(*this, module, ship.hull);
    bonus_notes(*this, module, ship);
    // slot_note reads the hull's name and layout, so it needs a ship.
    if (ship.hull) slot_note(*this, module, ship.hull);
    // Comes last because it moves the finished page to the HUD; a row added afterwards would not
    // be on it.
    open(module.name, strf("%s · %s", GameData::SLOT_NAMES[slot], kind), module.id);
}

} // namespace kt
