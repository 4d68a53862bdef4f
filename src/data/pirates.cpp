/*
 * Describes the pirate factions, picks the modules of their ships and names those ships after
 * their electronic warfare. npc_fit chooses modules by the security of the place. From fitted
 * rows, ewar_effects draws the distinct effects in a fixed order, and the role, the full name and
 * the glossary are all built from that list, so they agree on order and wording.
 */
#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

constinit const Table<FactionDef> GameData::FACTIONS{[] {
    return std::vector<FactionDef>{
        {.id = "freebooters", .name = "Freebooters", .boss_sec = 0.6, .boss_chance = 0.05},
        {.id = "syndicate", .name = "Syndicate", .boss_sec = 0.05, .boss_chance = 0.15},
        {.id = "hive", .name = "Hive", .boss_sec = 0.1, .boss_chance = 0.12},
        {.id = "covenant", .name = "Covenant", .boss_sec = 0.1, .boss_chance = 0.12},
    };
}};

// A pirate with electronic warfare is named for what it does. The words stand in the order of EwarEffect.
static constexpr struct {
    std::string_view faction;
    // Indexed by EwarEffect, so a new effect needs a word at the same place in every row.
    ByEnum<EwarEffect, std::string_view> words;
} NPC_EWAR_WORDS[] = {
    {"syndicate", {{"Clamper", "Shackler", "Pinner", "Spotter", "Muffler", "Spoiler", "Drainer", "Jammer", "Siphon"}}},
    {"freebooters",
     {{"Tangler", "Chainer", "Harpooner", "Lookout", "Fogger", "Jinxer", "Sapper", "Blinder", "Plunderer"}}},
    {"hive", {{"Spinner", "Clutcher", "Latcher", "Marker", "Murker", "Jitter", "Leech", "Dazer", "Feeder"}}},
    {"covenant", {{"Snarer", "Binder", "Warden", "Beacon", "Shrouder", "Dazzler", "Dimmer", "Veiler", "Tither"}}},
};
// The plain names for the glossary, indexed by EwarEffect like the words above; a change in the
// enum's order has to be made in both.
static constexpr ByEnum<EwarEffect, std::string_view> NPC_EWAR_KINDS{
    {"stasis web", "warp scrambler", "warp disruptor", "target painter", "sensor dampener", "tracking disruptor",
     "energy neutralizer", "ECM jammer", "energy nosferatu"}};

// Returns ids in the order of SHIPS, or nothing when no NPC hull matches both faction and tier.
std::vector<std::string_view> GameData::faction_hulls(std::string_view faction, std::string_view tier) {
    std::vector<std::string_view> hulls;
    for (const HullDef& hull : SHIPS)
        if (hull.npc && hull.faction == faction && hull.tier == tier) hulls.push_back(hull.id);
    return hulls;
}

Fit GameData::npc_fit(HullRef hull, double security) {
    Fit fit;
    if (!hull) return fit;
    const bool ewar = npc_ewar_in(security);
    // NPC_SCRAM is left out here even if the hull lists it, so that the line after the loop alone
    // decides on it and it is never fitted twice.
    for (const std::string_view module : hull->fit)
        if (module != NPC_SCRAM && (ewar || !is_ewar_module(module))) fit.emplace_back(module);
    // Even where electronic warfare is allowed, this module goes to frigates alone, and only at a
    // security of 0 or below.
    if (ewar && hull->tier == "frigate" && security <= 0) fit.emplace_back(NPC_SCRAM);
    return fit;
}

std::vector<EwarEffect> GameData::ewar_effects(const FitRows& fit) {
    std::vector<EwarEffect> effects;
    // Looping over the effects outside and the modules inside gives the order of EWAR_ORDER, not
    // of the fit, and the break lists an effect once however many modules have it. Two webs and a
    // jammer give two effects.
    for (const EwarEffect effect : EWAR_ORDER)
        for (const ModuleDef* module : fit)
            if (is_ewar_module(module) && module->effect == effect) {
                effects.push_back(effect);
                break;
            }
    return effects;
}

std::string GameData::npc_ewar_word(std::string_view faction, EwarEffect effect) {
    for (const auto& row : NPC_EWAR_WORDS)
        if (row.faction == faction) return std::string(row.words[effect]);
    // An unknown or empty faction takes the words of the first row, so moving the rows changes
    // this fallback.
    return std::string(NPC_EWAR_WORDS[0].words[effect]);
}

std::string GameData::npc_ewar_role(HullRef hull, const FitRows& fit) {
    std::string role;
    int words = 0;
    for (const EwarEffect effect : ewar_effects(fit)) {
        // The role keeps the first two effects in EWAR_ORDER; a third ends the loop. The glossary
        // still lists them all.
        if (++words > 2) break;
        if (!role.empty()) role += "-";
        role += npc_ewar_word(hull ? hull->faction : "", effect);
    }
    return role;
}

std::string GameData::npc_ewar_name(HullRef hull, const FitRows& fit) {
    const std::string name(hull ? hull->name : "");
    const std::string role = npc_ewar_role(hull, fit);
    if (role.empty()) return name;
    // The role goes in after the first word: "Hive Drone Lord" with the role "Dazer" becomes "Hive
    // Dazer Drone Lord". The tail keeps its leading space, and a name of one word gets the role in
    // front.
    const size_t space = name.find(' ');
    if (space == std::string::npos) return role + " " + name;
    return name.substr(0, space) + " " + role + name.substr(space);
}

std::vector<std::string> GameData::npc_ewar_glossary(HullRef hull, const FitRows& fit) {
    std::vector<std::string> lines;
    for (const EwarEffect effect : ewar_effects(fit))
        lines.push_back(strf("%s: %s (%s)", npc_ewar_word(hull ? hull->faction : "", effect), NPC_EWAR_KINDS[effect],
                             EWAR_EFFECTS[effect].what));
    return lines;
}

} // namespace kt
