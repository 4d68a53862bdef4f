/*
 * Settles how damage divides among the damage types for modules, charges, drones and whole
 * factions. Raw figures pass through damage_shares, which turns them into parts of 1. An item
 * without figures of its own gets a stand-by profile by its kind. profile_text makes the result
 * readable.
 */
#include <algorithm>
#include <map>

#include "data/data.h"
#include "data/module_kinds.h"
#include "engine/base/text.h"

namespace kt {

DamageProfile GameData::damage_shares(const DamageProfile& raw) {
    const double total = raw.sum();
    // Written this way round so that a total that is not a number also ends here, like zero.
    if (!(total > 0)) return OMNI;
    DamageProfile shares;
    // An em of 2 and a kinetic of 6 become 0.25 and 0.75.
    for (const DamageType type : DMG_TYPES) shares[type] = std::max(0.0, raw[type]) / total;
    return shares;
}

// What deals damage without saying which.
static constexpr DamageProfile SLUGS{.thermal = 0.4, .kinetic = 0.6};

// The first rule that fits decides: the module's own figures, then laser, then area damage, then
// slugs. An all-zero profile means that the module doesn't say.
DamageProfile GameData::dmg_profile(const ModuleDef& module) {
    if (module.dmg != DamageProfile()) return damage_shares(module.dmg);
    if (module.wtype == WeaponType::LASER) return {.em = 0.6, .thermal = 0.4};
    if (module.kind == ModuleKind::AOE) return {.explosive = 1};
    return SLUGS;
}

DamageProfile GameData::dmg_profile(const DroneDef& drone) {
    return drone.dmg == DamageProfile() ? SLUGS : damage_shares(drone.dmg);
}

DamageProfile GameData::dmg_profile(std::string_view item) {
    if (const ModuleDef* module = MODULES.find(item)) return dmg_profile(*module);
    if (const AmmoDef* charge = AMMO.find(item))
        return charge->dmg == DamageProfile() ? SLUGS : damage_shares(charge->dmg);
    if (const DroneDef* drone = DRONES.find(item)) return dmg_profile(*drone);
    return OMNI;
}

// The loaded charge decides if it names its damage; otherwise the module does.
DamageProfile GameData::weapon_profile(ModuleRef module, AmmoRef charge) {
    if (charge && charge->dmg != DamageProfile()) return damage_shares(charge->dmg);
    return module ? dmg_profile(*module) : OMNI;
}

std::string GameData::profile_text(const DamageProfile& profile, bool long_names) {
    std::vector<DamageType> types;
    for (const DamageType type : DMG_TYPES)
        if (profile[type] > 0) types.push_back(type);
    // Largest share first; equal shares keep the order of DMG_TYPES.
    std::ranges::stable_sort(types, [&](DamageType a, DamageType b) { return profile[a] > profile[b]; });
    std::vector<std::string> parts;
    for (const DamageType type : types)
        parts.push_back(
            strf("%s %d%%", (long_names ? DMG_NAMES : DMG_SHORT)[type], round_half_away(profile[type] * 100)));
    return joined(parts, " · ");
}

// Worked out on the first call for a faction and kept. The reference stays good, because a map
// doesn't move its entries when others are added.
const DamageProfile& GameData::faction_damage(std::string_view faction) {
    static std::map<std::string, DamageProfile, std::less<>> known;
    if (const auto found = known.find(faction); found != known.end()) return found->second;
    DamageProfile sum;
    for (const HullDef& hull : SHIPS) {
        if (!hull.npc || hull.faction != faction) continue;
        for (const ModuleDef* module : FitRows(hull.fit)) {
            if (!MODULE_KINDS[module->kind].damages) continue;
            // Weighs each weapon by damage per second. 50 damage every 2 seconds count as 25,
            // which as slugs add 10 thermal and 15 kinetic. A cycle of 0 is taken as 1, and very
            // short ones as 0.1.
            const double rate = module->damage / std::max(0.1, module->cycle == 0 ? 1 : module->cycle);
            const DamageProfile shares = dmg_profile(*module);
            for (const DamageType type : DMG_TYPES) sum[type] += rate * shares[type];
        }
    }
    // A faction without armed ships has a sum of zero and so gets OMNI.
    return known.emplace(faction, damage_shares(sum)).first->second;
}

} // namespace kt
