/*
 * Builds the sentences that the player reads about a mission. describe() words an offer from its
 * own fields alone, while status() words a mission already taken and so also looks at where the
 * pilot is and how much ore is held. Both choose by mission type and give an empty text for a
 * mission without one. goal_system() tells which system matters next, and changes its answer when
 * a fight is won.
 */
#include <cmath>

#include "data/data.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/missions/mission_data.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/sites/site_data.h"

// What a mission's card says.
namespace kt {

// A won fight falls through to the last line and leads back to the agent's system, as mining does
// from the start. The result refers to a string inside the mission, so it must not be kept longer
// than the mission.
const std::string& Missions::goal_system(const Mission& mission) {
    if (mission.type == MissionType::COMBAT && !mission.done) return mission.target_sys;
    return mission.type == MissionType::COURIER ? mission.dest_sys : mission.system;
}

static std::string describe_fight(const Mission& offer) {
    std::vector<std::string> ships;
    for (const ForceEntry& entry : offer.force) ships.push_back(counted(entry.count, entry.tier));
    // The security figure is given only when the fight is in another system than the agent.
    const std::string place = offer.target_sys == offer.system ? strf("here in %s", offer.target_sys)
                                                               : strf("in %s (%.1f), next door", offer.target_sys,
                                                                      GameData::SYSTEMS[offer.target_sys].sec);
    return strf("Destroy a %s force (%s) at a beacon %s, then return here.", SiteData::faction_name(offer.faction),
                joined(ships, ", "), place);
}

std::string Missions::describe(const Mission& offer) {
    switch (offer.type) {
    case MissionType::COMBAT: return describe_fight(offer);
    case MissionType::COURIER:
        return strf("Carry a sealed package to %s in %s (%s through high-sec). Lost if your ship is destroyed.",
                    offer.dest_station, offer.dest_sys, counted(offer.jumps, "jump"));
    case MissionType::MINING:
        // Volume is rounded up, so that the space named is enough. The small subtraction absorbs
        // floating-point error: a product of 15.0000000001 shows as 15 instead of 16, while 15.2
        // still shows as 16.
        return strf("Deliver %s units of %s (%s m3) to this station, from your cargo hold or item hangar.",
                    thousands(offer.units), offer.ore,
                    thousands(to_int64(std::ceil(offer.units * GameData::item_volume(offer.ore) - 1e-6))));
    case MissionType::NONE: break;
    }
    return "";
}

std::string Missions::status(const Mission& mission) const {
    const std::string agent = strf("%s (%s)", mission.station, mission.system);
    switch (mission.type) {
    case MissionType::COMBAT:
        if (mission.done) return strf("Pirates destroyed. Return to %s to turn in.", agent);
        // The hint about the beacon is added only in the target system, the one where
        // _add_beacon() puts it.
        return strf("%s left at the beacon in %s.", counted(mission.left, "hostile"), mission.target_sys) +
               (mission.target_sys == game.pilot.system ? " Warp to the \"Mission:\" beacon in the overview." : "");
    case MissionType::COURIER: return strf("Package aboard. Dock at %s in %s.", mission.dest_station, mission.dest_sys);
    case MissionType::MINING:
        // What is held is capped at what is asked: 250 units held for a mission of 100 read as 100
        // / 100. The explicit type is there because the two numbers differ in type.
        return strf("%s / %s %s (cargo + hangar). Turn in at %s.",
                    thousands(std::min<long long>(_ore_held(mission), mission.units)), thousands(mission.units),
                    mission.ore, agent);
    case MissionType::NONE: break;
    }
    return "";
}

} // namespace kt
