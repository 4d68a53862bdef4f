/*
 * Works out damage and repair rates for special weapons and remote repairers, and writes the texts
 * that show them. Most figures come from module_stat, which takes the hull and the fit's passives
 * into account. The rates are pairs, for the first cycle and for full ramp or stacks, and the
 * weapon text prints the same pair that weapon_dps returns.
 */
#include "data/data.h"
#include "data/module_kinds.h"
#include "engine/base/text.h"

// Area weapons, ramping weapons, corrosion, remote repair and siege: their rates and their texts.
namespace kt {

// Small targets take less from a bomb: with a sig of 200, a radius of 50 and paint of 1.2 give
// 0.3, unless the minimum is higher. A module without sig does full damage, which also avoids
// dividing by 0.
double GameData::aoe_sig_mult(ModuleRef module, double target_radius, double paint) {
    if (!module || module->sig <= 0) return 1;
    return std::clamp(target_radius * paint / module->sig, AOE_MIN_SIG_MULT, 1.0);
}

// A row without stacks counts as one. The hull's bonus applies before rounding, so 2 stacks at
// 1.25 make 2.5 and thus 3.
int GameData::dot_stacks(HullRef hull, ModuleRef module) {
    if (!module) return 1;
    const double stacks = module->stacks == 0 ? 1 : module->stacks;
    return std::max(1, to_int(round_half_away(stacks * module_hull_mult(hull, module, Stat::STACKS))));
}

bool GameData::is_capital_weapon(ModuleRef module) {
    return module && module->size == ModuleSize::CAPITAL && MODULE_KINDS[module->kind].damages;
}

// ---- rates

static constexpr double SHORTEST_CYCLE = 0.01;

// The floor on the cycle prevents a division by 0. Ramping 100 damage every 4 s with a ramp_max of
// 0.5 gives 25 and 37.5. Once dot and stacks are both above 0, ramp_max is ignored.
DpsPair GameData::dps_pair(double damage, double cycle, double ramp_max, double dot, double stacks, double dot_time) {
    const double seconds = std::max(cycle, SHORTEST_CYCLE);
    const double base = damage / seconds;
    if (dot <= 0 || stacks <= 0) return {base, base * (1 + ramp_max)};
    // Stacks add up only while the next hit comes before they run out.
    const double standing = seconds <= dot_time ? stacks : std::min(1.0, dot_time / seconds);
    // 20 damage every 5 s with a dot of 3, 4 stacks and 10 s gives 4 and 16. If a stack lasts only
    // 2 s, it stands 0.4 of the time, and the top is 5.2.
    return {base, base + dot * standing};
}

// The charge scales the hit and the corrosion by separate factors; without one both are 1.
DpsPair GameData::weapon_dps(HullRef hull, ModuleRef module, const PassiveBonuses& passives, AmmoRef charge) {
    const auto stat = [&](Stat which) { return module_stat(hull, module, which, passives); };
    const double damage = stat(Stat::DAMAGE) * (charge ? charge->damage_mult : 1);
    if (!is_dot_weapon(module)) return dps_pair(damage, stat(Stat::CYCLE), stat(Stat::RAMP_MAX));
    const double dot = stat(Stat::DOT) * (charge ? charge->dot_mult : 1);
    return dps_pair(damage, stat(Stat::CYCLE), 0, dot, dot_stacks(hull, module), stat(Stat::DOT_TIME));
}

DpsPair GameData::remote_hps(HullRef hull, ModuleRef module, const PassiveBonuses& passives) {
    if (!module) return {};
    const auto stat = [&](Stat which) { return module_stat(hull, module, which, passives); };
    const double base = stat(Stat::AMOUNT) / std::max(stat(Stat::CYCLE), SHORTEST_CYCLE);
    // The row decides between ramp and regeneration. Without either, stacks stay 0 and both
    // numbers are equal.
    if (module->ramp_max > 0) return {base, base * (1 + stat(Stat::RAMP_MAX))};
    return {base, base + stat(Stat::HOT) * round_half_away(stat(Stat::STACKS))};
}

// ---- texts

std::string GameData::aoe_desc(ModuleRef module, HullRef hull, const PassiveBonuses& passives) {
    if (!module) return "";
    const auto stat = [&](Stat which) { return module_stat(hull, module, which, passives); };
    const std::string head = strf("%d dmg (%s) / %.1fs to everything within %s %s", round_half_away(stat(Stat::DAMAGE)),
                                  profile_text(dmg_profile(*module)), stat(Stat::CYCLE), fmt_dist(stat(Stat::RADIUS)),
                                  AOE_TYPES[module->aoe].where);
    if (module->aoe != AoeType::BOMB) return strf("%s  ·  %.0f cap", head, stat(Stat::CAP));
    return strf("%s  ·  range %s  ·  full damage on %s+ hulls  ·  %.1f cap", head, fmt_dist(stat(Stat::RANGE)),
                fmt_dist(module->sig), stat(Stat::CAP));
}

std::string GameData::special_weapon_desc(ModuleRef module, HullRef hull, const PassiveBonuses& passives) {
    if (!module) return "";
    const auto stat = [&](Stat which) { return module_stat(hull, module, which, passives); };
    const auto percent = [&](Stat which) { return round_half_away(stat(which) * 100); };
    const std::string shares = profile_text(dmg_profile(*module));
    // No charge is passed, so the text shows the weapon's own rate.
    const DpsPair dps = weapon_dps(hull, module, passives);
    // Rounded for display only; the DPS uses the exact damage.
    const double damage = round_half_away(stat(Stat::DAMAGE));
    if (is_dot_weapon(module))
        return strf("%d dmg / %.1fs + Corrosion %.1f dmg/s per stack (max %d, %.0fs)  ·  %s\n"
                    "DPS %.1f on the first hit -> %.1f at full stacks  ·  range %s  ·  %.1f cap",
                    damage, stat(Stat::CYCLE), stat(Stat::DOT), dot_stacks(hull, module), stat(Stat::DOT_TIME), shares,
                    dps.base, dps.top, fmt_dist(stat(Stat::OPTIMAL)), stat(Stat::CAP));
    return strf("%d dmg / %.1fs, ramps +%d%% per cycle to +%d%%  ·  %s\n"
                "DPS %.1f base -> %.1f at full ramp  ·  optimal %s + %s falloff  ·  %.1f cap",
                damage, stat(Stat::CYCLE), percent(Stat::RAMP_STEP), percent(Stat::RAMP_MAX), shares, dps.base, dps.top,
                fmt_dist(stat(Stat::OPTIMAL)), fmt_dist(stat(Stat::FALLOFF)), stat(Stat::CAP));
}

// Reads the row directly, so no hull or passive bonus shows here.
std::string GameData::siege_desc(ModuleRef module) {
    if (!module) return "";
    return strf("x%.1f capital weapon damage · x%.2f capital tracking · locks you in place for %.0fs · "
                "%d fuel blocks + %.0f cap per cycle",
                module->damage_mult, module->tracking_mult, module->cycle, SIEGE.fuel, module->cap);
}

} // namespace kt
