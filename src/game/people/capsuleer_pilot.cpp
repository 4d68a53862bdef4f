/*
 * Picks hull, modules and drones for an NPC pilot from its role and tier, and derives the hold and
 * mining rate that its unseen life runs on. refit() draws a hull and calls equip(), which needs a
 * hull and does the rest. Only the hull is left to chance; the fit and drones follow from hull,
 * role and tier. Tiers must lie between 0 and 3, because they index tables directly. Ids that the
 * game data doesn't know are passed over or leave a slot empty.
 */
#include <algorithm>
#include <map>

#include "data/data.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/people/capsuleer_pilot.h"

// What NPC pilots fly.
namespace kt {

using List = std::vector<std::string_view>;

// The outer index is the number behind the role, so the rows must keep the order of PilotRole, and
// a new role needs a row of four tiers. The table is static, which keeps the returned reference
// valid.
static const List& hulls_of(PilotRole role, int tier) {
    static const std::vector<List> HULLS[] = {
        {{"wren", "prospect"},
         {"mule", "mattock", "prospect", "tender"},
         {"sledge", "burrow", "mattock", "tender"},
         {"burrow", "sledge", "quarry"}},
        {{"burro"}, {"packhorse", "burro"}, {"courier", "strongbox", "packhorse"}, {"atlas", "strongbox", "mammoth"}},
        {{"hornet", "ember", "quill", "lancer", "gnat", "squib", "bellows", "mildew", "jackal", "glint", "twilight",
          "dirk", "osprey", "aloe", "chamomile", "willow", "candle"},
         {"brand",  "halberd",  "bastion",     "corona", "longbow", "harrier",  "drover", "shepherd",
          "petard", "mortar",   "thunderhead", "anvil",  "canker",  "crucible", "fester", "outrider",
          "lumen",  "dusk",     "gladius",     "merlin", "comfrey", "lavender", "arnica", "calendula",
          "hussar", "meridian", "claymore",    "birch",  "lantern", "linden",   "torch"},
         {"aegis",      "warden",    "rampart", "vanguard",  "inferno", "bulwark", "tempest", "gale",
          "blaze",      "corral",    "barrage", "smelter",   "miasma",  "ranger",  "aurora",  "penumbra",
          "broadsword", "peregrine", "yarrow",  "echinacea", "umbra",   "falcon",  "rowan",   "beacon"},
         {"monolith", "sovereign", "pyre", "ballista", "paladin", "marshal", "matriarch", "bombard", "foundry",
          "pestilence", "warhound", "radiance", "totality", "warhammer", "harpy", "valerian", "feverfew", "cedar",
          "lighthouse"}},
        {{"dart", "hornet", "halberd"},
         {"warden", "harrier", "specter", "drover"},
         {"gale", "blaze", "tempest", "vanguard"},
         {"marshal", "ballista", "gale"}},
        {{"nomad"}, {"nomad", "specter"}, {"specter"}, {"specter"}}};
    return HULLS[static_cast<int>(role)][static_cast<size_t>(tier)];
}

void CapsuleerPilot::refit(Random& random) {
    ship = nullptr;
    // If no hull of the pilot's tier is known, the next lower tier is tried, down to 0. equip()
    // still goes by the pilot's own tier, not by the one the hull came from.
    for (int from = tier; from >= 0 && !ship; --from) {
        std::vector<const HullDef*> known;
        for (const std::string_view id : hulls_of(role, from))
            if (const HullDef* hull = GameData::SHIPS.find(id)) known.push_back(hull);
        if (!known.empty()) ship = random.pick(known);
    }
    // This is the last resort when no tier offers a known hull, as equip() reads the hull at once.
    if (!ship) ship = GameData::SHIPS.find("wren");
    equip();
}

void CapsuleerPilot::equip() {
    fit = pilot_fit(ship, role, tier);
    drones = pilot_drones(ship, role, tier);
    // The rows are read from the new fit, so this must follow pilot_fit(); hold and mining both
    // depend on it.
    const FitRows rows(fit);
    hold = GameData::cargo_hold(ship, rows);
    mining = 0;
    for (const ModuleDef* module : rows)
        if (module->kind == ModuleKind::MINER)
            mining += GameData::module_stat(ship, module, Stat::YIELD) / std::max(module->cycle, 1.0);
}

// ---- fits

// The size of a hull's weapons, by its category.
static std::string_view size_of(HullRef hull) {
    using enum HullCategory;
    // Whatever is in none of the five categories named here counts as "xl".
    if (hull->category == FRIGATES || hull->category == DESTROYERS) return "s";
    if (hull->category == CRUISERS || hull->category == BATTLECRUISERS) return "m";
    return hull->category == BATTLESHIPS ? "l" : "xl";
}

static bool is_area_hull(HullRef hull) {
    return hull->cls.starts_with("Blast") || hull->cls.starts_with("Shockwave") || hull->cls.starts_with("Bombardment");
}

static std::string main_weapon(HullRef hull, int tier, int grade) {
    static constexpr std::string_view RAILS[] = {"rail_1", "rail_1", "rail_2", "rail_2"},
                                      LASERS[] = {"pulse_laser_1", "pulse_laser_2", "pulse_laser_2", "heavy_beam_1"};
    // Main weapons go up to "l" only, so the biggest hulls take that size.
    const std::string_view size = size_of(hull) == "xl" ? "l" : size_of(hull);
    if (hull->cls.starts_with("Conduit")) return strf("conduit_%s_%d", size, grade);
    if (hull->cls.starts_with("Corrosion")) return strf("corrosion_%s_%d", size, grade);
    // Class and line decide first. Hulls that neither settles are split by the hash of their id,
    // so the same hull gets the same kind of gun each time.
    const std::string_view line = GameData::ship_line(hull->id);
    const bool rails = hull->cls.find("Rail") != hull->cls.npos || line == "longshot" ||
                       (hull->cls.find("Laser") == hull->cls.npos && line != "solar" && text_hash(hull->id) % 2 == 0);
    return std::string((rails ? RAILS : LASERS)[tier]);
}

// The list must not be empty, because pilot_fit() takes the slot number modulo its size. Haulers
// therefore return one empty id, which leaves their high slots empty.
static std::vector<std::string> high_list(HullRef hull, PilotRole role, int tier) {
    const int grade = tier >= 2 ? 2 : 1;
    if (role == PilotRole::HAULER) return {""};
    if (role == PilotRole::MINER) {
        const bool strips = std::ranges::any_of(List{"Barge", "Exhumer", "Capital"}, [&](std::string_view word) {
            return hull->cls.find(word) != hull->cls.npos;
        });
        // At tier 0 even a barge gets the plain miner; the class matters from tier 1 on.
        return {tier < 1 ? "miner_1" : strips ? "strip_miner" : "miner_2"};
    }
    const std::string weapon = main_weapon(hull, tier, grade);
    const std::string_view line = GameData::ship_line(hull->id);
    // Support hulls carry three repairers and one weapon in every four high slots, whatever the
    // role, unless a miner or hauler flies them.
    if (line == "mender" || line == "grove" || line == "kindle") {
        const std::string_view family = line == "grove"                   ? "regen_%s_%d"
                                        : line == "kindle"                ? "mendbeam_%s_%d"
                                        : hull->cls.starts_with("Shield") ? "remote_shield_%s_%d"
                                                                          : "remote_armor_%s_%d";
        const std::string_view size = size_of(hull);
        // The biggest hulls get grade 1 at any tier, and a large grade 2 repairer instead of the
        // weapon: for "kindle" three mendbeam_xl_1 and one mendbeam_l_2.
        const std::string repairer = strf(family, size, size == "xl" ? 1 : grade);
        return {repairer, repairer, repairer, size == "xl" ? strf(family, "l", 2) : weapon};
    }
    if (is_area_hull(hull)) {
        static constexpr std::string_view SIZES[] = {"s", "m", "l", "l"};
        // The size follows the tier here, not the hull: tier 1 gives shock_m_1, tier 2 shock_l_2.
        const std::string shock = strf("shock_%s_%d", SIZES[tier], grade),
                          bomb = strf("bomb_%s_%d", SIZES[tier], grade);
        if (hull->cls.starts_with("Shockwave")) return {shock};
        // The order shows in the fit: five high slots at tier 1 become bomb, bomb, shock, bomb,
        // bomb.
        return tier == 0 ? std::vector{shock, bomb} : std::vector{bomb, bomb, shock};
    }
    return {weapon};
}

// Order is priority, since a hull with few slots only gets the head of the list. A hunter with two
// mid slots has the scrambler and the web, if both are known mid modules.
static List mid_list(PilotRole role, int tier) {
    const bool good = tier >= 2;
    if (role == PilotRole::HUNTER)
        return {"warp_scrambler_1",
                good ? "stasis_web_2" : "stasis_web_1",
                tier >= 1 ? "mwd_1" : "afterburner_1",
                "shield_booster_1",
                good ? "shield_hardener_multi_2" : "shield_hardener_multi_1",
                "tracking_computer_1",
                "shield_extender_1"};
    // Ratters of tier 0 share the general list at the end with miners, haulers and explorers.
    if (role == PilotRole::RATTER && tier >= 1)
        return {"shield_booster_1",
                "afterburner_1",
                tier == 3 ? "tracking_computer_2" : "tracking_computer_1",
                good ? "target_painter_1" : "shield_extender_1",
                good ? "shield_hardener_multi_2" : "shield_hardener_multi_1",
                "shield_booster_1"};
    return {"shield_booster_1", "afterburner_1", "shield_extender_1",
            "sensor_booster_1", "cap_battery_1", "shield_booster_1"};
}

static List low_list(HullRef hull, PilotRole role, int tier) {
    const bool good = tier >= 2;
    const std::string_view plate = good ? "armor_plate_2" : "armor_plate_1";
    // Area hulls are tested before the role, so their list holds for whoever flies them.
    if (is_area_hull(hull))
        return {
            good ? "aoe_amp_2" : "aoe_amp_1", plate, "cap_recharger_1", "aoe_amp_1", "armor_rep_1", "cap_recharger_1"};
    if (role == PilotRole::MINER)
        return {good ? "mining_upgrade_2" : "mining_upgrade_1", "mining_upgrade_1", "armor_plate_1",
                "cargo_expander_1"};
    if (role == PilotRole::HAULER) return {"cargo_expander_1", "cargo_expander_1", "armor_plate_1", "warp_rig_1"};
    if (role == PilotRole::EXPLORER) return {"warp_rig_1", "overdrive_1", "cap_recharger_1"};
    return {good ? "damage_amp_2" : "damage_amp_1",
            good ? "damage_control_2" : "damage_control_1",
            plate,
            "armor_rep_1",
            tier == 3 ? "tracking_enhancer_2" : "tracking_enhancer_1",
            "tracking_comp_1",
            "damage_amp_1",
            "cap_recharger_1"};
}

// Each slot starts one entry further in its list than the one before. High slots take what stands there; the others pass
// over modules that belong elsewhere.
Fit pilot_fit(HullRef hull, PilotRole role, int tier) {
    const auto high = high_list(hull, role, tier);
    const List mid = mid_list(role, tier), low = low_list(hull, role, tier);
    // One counter for each kind of slot, indexed by the number behind Slot.
    int filled[] = {0, 0, 0};
    Fit fit;
    for (const Slot slot : GameData::slot_layout(hull)) {
        const int number = filled[static_cast<int>(slot)]++;
        if (slot == Slot::HIGH) {
            const std::string& id = high[static_cast<size_t>(number) % high.size()];
            // An unknown high module leaves its slot empty; no other entry is tried.
            fit.push_back(GameData::is_module(id) ? id : "");
            continue;
        }
        const List& list = slot == Slot::MID ? mid : low;
        std::string_view found;
        for (size_t i = 0; i < list.size() && found.empty(); ++i) {
            // In a list of six, the second slot tries entries 1, 2, 3, 4, 5 and then 0. If entry 1
            // doesn't belong here it takes entry 2, and the third slot, which starts there, takes
            // the same module again.
            const std::string_view id = list[(static_cast<size_t>(number) + i) % list.size()];
            if (GameData::is_module(id) && GameData::module_slot(id) == slot) found = id;
        }
        // Empty results are stored too, so the fit keeps one entry for each slot in the order of
        // the layout.
        fit.emplace_back(found);
    }
    return fit;
}

std::vector<std::string> pilot_drones(HullRef hull, PilotRole role, int tier) {
    const double bandwidth = GameData::drone_bandwidth(hull), bay = GameData::drone_bay(hull);
    const int most = GameData::max_drones(hull), grade = tier >= 2 ? 2 : 1;
    if (bandwidth < 5 || bay < 5 || role == PilotRole::HAULER || role == PilotRole::EXPLORER) return {};
    // The bandwidth share of one drone sets the size: 125 for five is 25 and gives heavy ones, 50
    // gives medium and 25 light. The floor of 1 avoids a division by zero.
    const double each = bandwidth / std::max(most, 1);
    const std::string id = role == PilotRole::MINER ? strf("drone_mining_%d", grade)
                                                    : strf("drone_%s_%d",
                                                           each >= 25   ? "heavy"
                                                           : each >= 10 ? "medium"
                                                                        : "light",
                                                           grade);
    const DroneDef* drone = GameData::DRONES.find(id);
    if (!drone) return {};
    // The scarcer of bandwidth and bay decides. With bandwidth 50 and bay 30, drones that take 10
    // of each allow min(5, 3) = 3, and never more than the hull's maximum. The result repeats the
    // id once for each drone.
    const double fits = std::min(bandwidth / drone->bandwidth, bay / drone->volume);
    return std::vector<std::string>(static_cast<size_t>(std::min(most, static_cast<int>(fits))), id);
}

} // namespace kt
