/*
 * Turns missions and standings into JSON and back. Writing is direct, while reading treats the
 * save as doubtful: each record passes through mission_from_save(), which drops it if its type,
 * uid or systems make no sense and otherwise pulls its values into the ranges of the game. The
 * reader for each type relies on level and done being set before it runs, and the reward is
 * checked last because its limits follow from the other fields. Missions::from_save() finally
 * makes the uids unique, since fights and lookups go by them.
 */
#include <algorithm>
#include <nlohmann/json.hpp>
#include <optional>

#include "data/data.h"
#include "game/missions/mission_data.h"
#include "game/missions/missions.h"

// Missions and standings in the save file.
namespace kt {

// Far enough below the largest int (about 2.1 billion) that from_save() can add 1 to a loaded uid
// and hand out more without overflow.
static constexpr int MOST_UIDS = 1'000'000'000;
static constexpr double FARTHEST_BEACON = 160000; // from the sun; offers stay within it
static constexpr Vec3 USUAL_BEACON{60000, 0, 60000};

// Common fields first, then those of the type; the last branch covers mining. The offer's key
// isn't written here, because accept() has moved it to _taken, which is saved on its own.
static Json to_save(const Mission& mission) {
    Json saved{{"type", text_of(mission.type)},
               {"level", mission.level},
               {"station", mission.station},
               {"system", mission.system},
               {"region", MissionData::region(mission)},
               {"done", mission.done},
               {"standing", MissionData::STANDING_GAIN[mission.level]},
               {"title", mission.title},
               {"reward", mission.reward},
               {"uid", mission.uid}};
    if (mission.type == MissionType::COMBAT) {
        saved["target_sys"] = mission.target_sys;
        saved["faction"] = mission.faction;
        saved["force"] = Json::array();
        for (const ForceEntry& entry : mission.force) saved["force"].push_back(Json::array({entry.tier, entry.count}));
        saved["left"] = mission.left;
        saved["pos"] = {mission.pos.x, mission.pos.y, mission.pos.z};
    } else if (mission.type == MissionType::COURIER) {
        saved["dest_station"] = mission.dest_station;
        saved["dest_sys"] = mission.dest_sys;
        saved["jumps"] = mission.jumps;
    } else {
        saved["ore"] = mission.ore;
        saved["units"] = mission.units;
    }
    return saved;
}

// One that the system has: else nobody could ever dock there.
static std::string mended_station(const std::string& saved, std::string_view system) {
    // An unknown name becomes the first station of the system. A system without stations keeps the
    // saved name, as it has no first one to fall back on.
    const auto& stations = GameData::SYSTEMS[system].stations;
    return stations.empty() || stations.has(saved) ? saved : std::string(stations[0]);
}

// Returns false only for an unknown target system; other bad values are replaced. Needs
// mission.level as a valid index and mission.done as saved.
static bool read_fight(Mission& mission, const Json& saved) {
    mission.target_sys = json_text(saved, "target_sys");
    if (!GameData::SYSTEMS.has(mission.target_sys)) return false;
    mission.faction = json_text(saved, "faction");
    if (!GameData::FACTIONS.has(mission.faction)) mission.faction = GameData::system_faction(mission.target_sys);
    // The force is rebuilt from the usual one of the level, and the save can only set each count
    // to the usual number or one more. With a usual count of 3, a saved 9 becomes 4, a saved 0
    // becomes 3, and a tier missing from the save stays at 3.
    for (const ForceEntry& usual : MissionData::COMBAT_FORCES[mission.level]) {
        int& count = mission.force.emplace_back(usual).count;
        for (const Json& entry : json_list(saved, "force"))
            if (entry.is_array() && entry.size() == 2 && as_text(entry[0]) == usual.tier)
                count = to_int(std::clamp<double>(as_int64(entry[1]), usual.count, usual.count + 1));
    }
    const int all = MissionData::force_size(mission);
    // A missing count means that the whole force is left. For a force of 5, a saved 7 becomes 5.
    mission.left = mission.done ? 0 : std::clamp(json_int(saved, "left", all), 0, all);
    // From here done follows from left, so the two can't disagree: a record with left at 0 counts
    // as won even if its flag says otherwise.
    mission.done = mission.left == 0;
    const Json& pos = json_list(saved, "pos");
    mission.pos = pos.size() == 3 ? Vec3(as_real(pos[0]), as_real(pos[1]), as_real(pos[2])) : USUAL_BEACON;
    // Written as a negated "less than" so that a NaN coordinate fails as well: comparisons with
    // NaN are false, and the usual place is taken.
    if (!(length(mission.pos) < FARTHEST_BEACON)) mission.pos = USUAL_BEACON;
    return true;
}

// The system is checked before the station, because mended_station() looks up the stations of that
// system.
static bool read_delivery(Mission& mission, const Json& saved) {
    mission.dest_sys = json_text(saved, "dest_sys");
    if (!GameData::SYSTEMS.has(mission.dest_sys)) return false;
    mission.dest_station = mended_station(json_text(saved, "dest_station"), mission.dest_sys);
    mission.jumps = std::clamp(json_int(saved, "jumps", 1), 1, MissionData::FARTHEST);
    return true;
}

static bool read_ore(Mission& mission, const Json& saved) {
    mission.ore = json_text(saved, "ore");
    if (!GameData::ORES.has(mission.ore)) return false;
    // The upper limit depends on level and ore, so both must be known by now. A missing amount
    // starts as 100 before it is held to the limits.
    mission.units =
        std::clamp(json_int(saved, "units", 100), 10, MissionData::ore_units(mission.level, mission.ore, 1.2));
    return true;
}

// None for a record that can't be a mission. Numbers are held to what agents offer.
static std::optional<Mission> mission_from_save(const Json& saved) {
    Mission mission;
    mission.type = from_text<MissionType>(json_text(saved, "type"));
    // Negative and missing uids both end up as -1, which the test below rejects; 0 is accepted.
    mission.uid = std::clamp(json_int(saved, "uid", -1), -1, MOST_UIDS);
    mission.system = json_text(saved, "system");
    if (mission.uid < 0 || !GameData::SYSTEMS.has(mission.system)) return {};
    // Must come before the readers below: level is an index into the tables of forces and standing
    // gains.
    mission.level = std::clamp(json_int(saved, "level", 1), 1, 3);
    mission.station = mended_station(json_text(saved, "station"), mission.system);
    mission.title = json_text(saved, "title", "Mission");
    mission.done = json_flag(saved, "done");
    const bool usable = mission.type == MissionType::COMBAT    ? read_fight(mission, saved)
                        : mission.type == MissionType::COURIER ? read_delivery(mission, saved)
                        : mission.type == MissionType::MINING  ? read_ore(mission, saved)
                                                               : false;
    if (!usable) return {};
    // Worked out from the mended fields, so an altered reward can't exceed what this very mission
    // would pay at the highest standing, nor fall below the lower limit.
    const double base = MissionData::base_reward(mission);
    mission.reward = std::clamp(json_int64(saved, "reward"), MissionData::reward(base, 1, 0),
                                MissionData::reward(base, 0, MissionData::STANDING_MAX));
    return mission;
}

Json Missions::to_save() const {
    Json missions = Json::array();
    // The qualified name is needed because inside the class to_save means the member without
    // parameters.
    for (const Mission& mission : active) missions.push_back(kt::to_save(mission));
    return {{"active", std::move(missions)},
            {"taken", _taken},
            {"standing", standing},
            {"next_uid", _next_uid},
            {"completed", completed}};
}

// Replaces the whole state, so everything is cleared first. _fights isn't touched:
// on_enter_system() builds it from the new list. A record that can't be read is skipped and the
// others still load.
void Missions::from_save(const Json& saved) {
    static constexpr double MOST = MissionData::STANDING_MAX;
    active.clear();
    _taken.clear();
    standing.clear();
    _next_uid = std::clamp(json_int(saved, "next_uid", 1), 1, MOST_UIDS);
    completed = std::max(json_int(saved, "completed"), 0);
    for (const auto& [region, value] : json_object(saved, "standing").items())
        standing[region] = std::clamp(as_real(value), -MOST, MOST);
    for (const Json& key : json_list(saved, "taken")) _taken.insert(as_text(key));
    for (const Json& entry : json_list(saved, "active"))
        if (auto mission = mission_from_save(entry)) {
            // Keeps the next uid above all loaded ones: with next_uid at 3 and a mission of uid 7
            // it becomes 8.
            _next_uid = std::max(_next_uid, mission->uid + 1);
            active.push_back(std::move(*mission));
        }
    // A second pass, because only now is _next_uid above every loaded uid, so a replacement can't
    // match a later mission. With uids 4 and 4 and the next at 5, the first keeps 4, the second
    // gets 5, and the next becomes 6.
    std::set<int> uids;
    for (Mission& mission : active)
        if (!uids.insert(mission.uid).second) uids.insert(mission.uid = _next_uid++);
    changed();
}

} // namespace kt
