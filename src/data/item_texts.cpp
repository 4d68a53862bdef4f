/*
 * Turns catalogue rows into the lines a player reads about an item. item_desc starts from a bare
 * id, tries the tables one after another and passes modules to module_page, charges to ammo_desc
 * and drones to drone_desc. module_desc switches on the module's kind and leaves the longer texts
 * to helpers such as remote_desc and passive_desc. Most module and drone figures come from
 * module_stat and drone_stat, which take the hull and the passives, so one row can read
 * differently from ship to ship. No state is kept here: a call builds its string and returns it.
 */
#include "data/data.h"
#include "data/module_kinds.h"
#include "data/production.h"
#include "engine/base/text.h"

// The catalogue's rows as texts for the player. Lines about modules put two spaces around their dots, all others one.
namespace kt {

// Rounding matters because factors are stored as doubles: 1.15 - 1 comes out a hair under 0.15,
// and times 100 that is 14.99..., which this brings back to 15.
static double whole_percent(double fraction) { return round_half_away(fraction * 100); }

// ---- modules

std::string GameData::passive_desc(const ModuleDef& module) {
    // The order of these rows is the order of the parts in the text. A new multiplier needs a row
    // here, or the player never sees it in this line.
    static constexpr struct {
        Stat factor;
        std::string_view label;
    } FACTORS[] = {{Stat::CARGO_MULT, "cargo"},
                   {Stat::SPEED_MULT, "max speed"},
                   {Stat::DAMAGE_MULT, "weapon damage"},
                   {Stat::RANGE_MULT, "weapon range"},
                   {Stat::TRACKING_MULT, "tracking"},
                   {Stat::MINING_MULT, "mining yield"},
                   {Stat::CAP_REGEN_MULT, "cap recharge"},
                   {Stat::LOCK_RANGE_MULT, "lock range"},
                   {Stat::WARP_MULT, "warp speed"},
                   {Stat::SCAN_MULT, "probe scan strength"},
                   {Stat::DRONE_DAMAGE_MULT, "drone damage"},
                   {Stat::DRONE_HP_MULT, "drone HP"},
                   {Stat::DRONE_SPEED_MULT, "drone speed"},
                   {Stat::DRONE_TRACKING_MULT, "drone tracking"},
                   {Stat::DRONE_RANGE_MULT, "drone optimal range"},
                   {Stat::DRONE_MINING_MULT, "mining drone yield"},
                   {Stat::AOE_DAMAGE_MULT, "area weapon damage"},
                   {Stat::AOE_RADIUS_MULT, "blast radius"},
                   {Stat::HULL_HP_MULT, "hull HP"},
                   {Stat::SHIELD_REGEN_MULT, "shield regeneration"}};
    std::vector<std::string> parts;
    // A stat of 0 means the module does not touch that factor, so it is skipped before 1 is
    // subtracted; otherwise it would read as -100%. A factor of 1.15 on cargo gives "+15% cargo",
    // 0.9 gives "-10% cargo".
    for (const auto& [factor, label] : FACTORS)
        if (const double value = module.stat(factor); value != 0)
            parts.push_back(strf("%+d%% %s", whole_percent(value - 1), label));
    // The flat bonuses follow the same rule, 0 being "none". Their plus sign is part of the text,
    // so these lines are worded for positive amounts.
    if (module.armor_add != 0) parts.push_back(strf("+%d armor HP", module.armor_add));
    if (module.shield_add != 0) parts.push_back(strf("+%d shield HP", module.shield_add));
    if (module.cap_add != 0) parts.push_back(strf("+%d capacitor", module.cap_add));
    if (module.warp_stab_add != 0) parts.push_back(strf("+%d warp core strength", module.warp_stab_add));
    if (module.drone_control_add != 0)
        parts.push_back(strf("+%s drone control range", fmt_dist(module.drone_control_add)));
    if (module.has_resist()) parts.push_back(resist_desc(module));
    return joined(parts, " · ");
}

// Builds the line in steps: the plain repair first, then the stacking regeneration, the ramp and
// the rate, each added just when the module has it.
static std::string remote_desc(const ModuleDef& module, HullRef hull, const PassiveBonuses& passives) {
    const auto stat = [&](Stat which) { return GameData::module_stat(hull, module, which, passives); };
    // Tested on the module's own row, not on the adjusted stat, so hull and passives change the
    // numbers but not which parts appear.
    const bool stacks = module.hot != 0;
    std::string text =
        strf("+%d %s to a locked friendly ship / %.0fs  ·  range %s  ·  %d cap", stat(Stat::AMOUNT),
             text_of(module.repairs), stat(Stat::CYCLE), GameData::fmt_dist(stat(Stat::RANGE)), stat(Stat::CAP));
    if (stacks)
        text += strf("  ·  each cycle adds %.0f shield/s regeneration for %.0fs, stacking to %d", stat(Stat::HOT),
                     stat(Stat::HOT_TIME), round_half_away(stat(Stat::STACKS)));
    if (module.ramp_max != 0)
        text += strf("  ·  ramps +%d%% per cycle on one target, up to +%d%%", whole_percent(stat(Stat::RAMP_STEP)),
                     whole_percent(stat(Stat::RAMP_MAX)));
    const DpsPair rate = GameData::remote_hps(hull, module, passives);
    // The rate is left out when stacking or ramping gains 0.1 HP/s or less, since both numbers
    // would look alike. With a base of 40 and a top of 100 it reads "40 HP/s, 100 at full ramp". A
    // module with both effects is labelled by its stacks.
    if (rate.top > rate.base + 0.1)
        text += strf("  ·  %.0f HP/s, %.0f at full %s", rate.base, rate.top, stacks ? "stacks" : "ramp");
    return text;
}

// An empty module gives an empty text. The hull may be empty too, as when module_page asks for the
// catalogue text, so code here must test it before relying on it.
std::string GameData::module_desc(ModuleRef module, HullRef hull, const PassiveBonuses& passives) {
    if (!module) return "";
    const auto stat = [&](Stat which) { return module_stat(hull, module, which, passives); };
    const auto dist = [&](Stat which) { return fmt_dist(stat(which)); };
    // Read ahead of the switch because most kinds print them; kinds without a use for them ignore
    // the values.
    const double cycle = stat(Stat::CYCLE), cap = stat(Stat::CAP);

    switch (module->kind) {
    case ModuleKind::WEAPON:
        // Weapons that deal damage over time or ramp up have figures the plain damage line cannot
        // show, so they leave before it.
        if (is_dot_weapon(module) || is_ramp_weapon(module)) return special_weapon_desc(module, hull, passives);
        return strf("%d dmg / %.1fs  ·  optimal %s + %s falloff  ·  %.1f cap  ·  %s", stat(Stat::DAMAGE), cycle,
                    dist(Stat::OPTIMAL), dist(Stat::FALLOFF), cap, profile_text(dmg_profile(*module)));
    case ModuleKind::MINER: return strf("%d m3 / %.0fs  ·  range %s", stat(Stat::YIELD), cycle, dist(Stat::RANGE));
    case ModuleKind::BOOSTER: return strf("+%d shield / %.0fs  ·  %d cap", stat(Stat::AMOUNT), cycle, cap);
    case ModuleKind::REPAIRER: return strf("+%d armor / %.0fs  ·  %d cap", stat(Stat::AMOUNT), cycle, cap);
    case ModuleKind::PROP:
        return strf("+%d%% max speed  ·  %d cap / %.0fs", (module->speed_mult - 1) * 100, cap, module->cycle);
    case ModuleKind::CAPBOOSTER:
        return strf("+%d capacitor / %.0fs  ·  1 Cap Booster Charge per cycle", stat(Stat::AMOUNT), cycle);
    case ModuleKind::JUMP:
        return strf("jumps %s ahead after a %.0fs spool  ·  %.0fs recharge  ·  %d cap", dist(Stat::JUMP), cycle,
                    stat(Stat::COOLDOWN), cap);
    case ModuleKind::AOE: return aoe_desc(module, hull, passives);
    case ModuleKind::REMOTE: return remote_desc(*module, hull, passives);
    case ModuleKind::SIEGE: return siege_desc(module);
    case ModuleKind::LAUNCHER:
        return strf("%d scan probes  ·  x%.2f scan strength  ·  opens the scanner", module->probes,
                    module->scan_strength);
    case ModuleKind::HARDENER: return strf("while active: %s  ·  %.0f cap / %.0fs", resist_desc(*module), cap, cycle);
    case ModuleKind::PASSIVE: return passive_desc(*module);

    case ModuleKind::TCOMP: {
        // A blank module filled with just the three adjusted multipliers lets passive_desc do the
        // wording. Fields left at 0 print nothing, so another bonus on this kind of module shows
        // up only if it is copied here as well.
        ModuleDef flown;
        flown.damage_mult = stat(Stat::DAMAGE_MULT);
        flown.range_mult = stat(Stat::RANGE_MULT);
        flown.tracking_mult = stat(Stat::TRACKING_MULT);
        return strf("while active: %s  ·  %.0f cap / %.0fs", passive_desc(flown), cap, cycle);
    }

    case ModuleKind::EWAR: {
        // These two effects keep their strength in AMOUNT, the others in STRENGTH. Reading the
        // wrong stat would put a wrong number into the effect text.
        const bool drains = module->effect == EwarEffect::NEUT || module->effect == EwarEffect::NOS;
        const double strength = stat(drains ? Stat::AMOUNT : Stat::STRENGTH);
        std::string effect = ewar_effect_text(module->effect, strength);
        // The comparison by ship class depends on the weight of the webbing ship, so it is added
        // only when there is a hull.
        if (module->effect == EwarEffect::WEB && hull)
            effect += strf(" (heavier than the target: stronger; %s)", web_vs_classes(strength, hull));
        return strf("%s  ·  range %s  ·  %.0f cap / %.0fs", effect, dist(Stat::RANGE), cap, cycle);
    }

    case ModuleKind::NONE: break;
    }
    // Reached by NONE, and by a kind that has no case above.
    return "";
}

// The catalogue page of a module: a head line with slot, kind and any restrictions, then the
// module_desc text without a hull. Rarity is tested first because RARITIES has no row for NONE.
static std::string module_page(const ModuleDef& module) {
    std::string head = strf("%s module · %s", GameData::SLOT_NAMES[GameData::module_slot(module)],
                            MODULE_KINDS[module.kind].short_name);
    if (module.dread_only) head += " · " + to_lower(GameData::fits_label(module));
    if (module.rarity != Rarity::NONE) head += strf(" · %s (loot only)", GameData::RARITIES[module.rarity].name);
    return head + "\n" + GameData::module_desc(module);
}

// ---- charges and drones

std::string GameData::ammo_desc(AmmoRef charge) {
    if (!charge) return "";
    // Fuel and booster charges deal no damage, so they return a fixed line here. The weapon types
    // break out to the shared text about modifiers and damage.
    switch (charge->wtype) {
    case WeaponType::SIEGE: return strf("Siege fuel · %d blocks per siege cycle", SIEGE.fuel);
    case WeaponType::CAPBOOSTER: return "Capacitor booster charge · 1 per cycle";
    case WeaponType::JUMP: return "Jump fuel · burned per light-year by capital jump drives";
    case WeaponType::LASER:
    case WeaponType::RAIL:
    case WeaponType::CONDUIT:
    case WeaponType::CORROSION:
    case WeaponType::BOMB:
    case WeaponType::NONE: break;
    }
    // Here a factor of 1 means "no change", unlike in passive_desc, where 0 marks an unused one.
    // The small tolerance below keeps floating-point noise from printing as "+0%". A damage factor
    // of 1.2 with a range factor of 0.8 gives "+20% damage · -20% range".
    const struct {
        double factor;
        std::string_view label;
    } modifiers[] = {{charge->damage_mult, "damage"},
                     {charge->range_mult, "range"},
                     {charge->radius_mult, "blast radius"},
                     {charge->dot_mult, "Corrosion damage"}};
    std::vector<std::string> parts;
    for (const auto& [factor, label] : modifiers)
        if (std::abs(factor - 1) > 1e-6) parts.push_back(strf("%+d%% %s", whole_percent(factor - 1), label));
    return strf("%s ammo · %s · %s damage", capitalized(text_of(charge->wtype)),
                parts.empty() ? "no modifiers" : joined(parts, " · "), profile_text(dmg_profile(charge->id)));
}

// Puts a line for the drone's role above a base line that all roles share. A drone without a role
// gets the base line alone, an empty reference an empty text.
std::string GameData::drone_desc(DroneRef drone, HullRef hull, const PassiveBonuses& passives) {
    if (!drone) return "";
    const auto stat = [&](Stat which) { return drone_stat(hull, drone, which, passives); };
    const auto whole = [&](Stat which) { return round_half_away(stat(which)); };
    const double hp = stat(Stat::SHIELD) + stat(Stat::ARMOR) + stat(Stat::HULL);
    // Taken straight from the row, so hull and passives do not alter it. Combat and mining drones
    // divide by it below and need a cycle above 0.
    const double cycle = drone->cycle;
    const std::string base =
        strf("%s Mbit · %s m3 · %d m/s · %d HP", thousands(to_int64(drone->bandwidth)),
             thousands(to_int64(drone->volume)), round_half_away(stat(Stat::SPEED) * UNIT_M), round_half_away(hp));
    switch (drone->role) {
    case DroneRole::COMBAT:
        // The DPS uses the unrounded damage: 50.4 damage every 4 s shows as "50 dmg" but 12.6 DPS,
        // not 12.5.
        return strf("%d dmg / %.1fs (%.1f DPS) · %s · optimal %s · tracking %.2f\n%s", whole(Stat::DAMAGE), cycle,
                    stat(Stat::DAMAGE) / cycle, profile_text(dmg_profile(*drone)), fmt_dist(stat(Stat::OPTIMAL)),
                    stat(Stat::TRACKING), base);
    case DroneRole::MINING:
        // Yield per cycle becomes yield per minute: 20 m3 every 30 s is 20 * 60 / 30 = 40 m3 /
        // min.
        return strf("%d m3 / %.0fs (%.0f m3 / min)\n%s", whole(Stat::YIELD), cycle, stat(Stat::YIELD) * 60 / cycle,
                    base);
    case DroneRole::EWAR: return strf("%s on its target\n%s", ewar_effect_text(drone->effect, drone->strength), base);
    case DroneRole::REPAIR: return strf("+%d armor / %.0fs to your ship\n%s", whole(Stat::AMOUNT), cycle, base);
    case DroneRole::NONE: break;
    }
    return base;
}

// ---- any item

std::string GameData::item_desc(std::string_view id) {
    if (const OreDef* ore = ORES.find(id))
        return strf("Ore · %.2f m3 per unit · %.1f CR per unit", ore->volume, ore->price);
    if (const ModuleDef* module = MODULES.find(id)) return module_page(*module);
    if (const AmmoDef* charge = AMMO.find(id))
        return strf("%s\n%s · %.2f m3 each", ammo_desc(charge), charge->desc, charge->volume);
    if (const DroneDef* drone = DRONES.find(id))
        return strf("%s · goes in a drone bay%s\n%s\n%s", drone_class_label(drone),
                    is_fighter(drone) ? " · carriers and supercarriers only" : "", drone->desc, drone_desc(drone));
    // The price comes from the item index in sell_price, so the text shows the same figure as
    // other callers of that method.
    if (ITEMS.has(id)) return strf("Salvage · sells for %s CR", thousands(sell_price(id)));
    // The kit's structure must name a row of STRUCTURES, whose description is printed below the
    // kit's own line.
    if (const KitDef* kit = KITS.find(id))
        return strf("Anchoring kit · %s m3 · anchor in %s\n%s", thousands(to_int64(kit->volume)), ANCHOR_SPACE_LABEL,
                    STRUCTURES[kit->structure].desc);
    if (const HullDef* hull = SHIPS.find(id)) return strf("%s · %s", hull->cls, hull->desc);
    if (const MaterialDef* material = Production::MATERIALS.find(id))
        return strf("Refined material · from %s ore · %d CR per unit · used in manufacturing", material->ore,
                    material->price);
    // The product's name is looked up in the item index; a product missing there would appear as
    // its raw id.
    if (const BlueprintDef* blueprint = Production::blueprints().find(id))
        return strf("Blueprint · makes %s x %s per run · buy once, unlocked for good%s", thousands(blueprint->per_run),
                    item_name(blueprint->product), blueprint->rare ? " · rare" : "");
    return "";
}

} // namespace kt
