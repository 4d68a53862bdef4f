/*
 * Writes a pilot with their ship to a small JSON file, and finds pilots in such files and in whole
 * saves. read checks the size, parses the text and hands it to pilots_in, which tells the two
 * formats apart by their keys. Ships from either pass through clean_ship, which keeps just what a
 * copy needs. Failures give an empty list or path, not an exception from the file calls. copy_cost
 * and clone_name give the price and the name of a copy.
 */
#include "game/fleet/pilot_files.h"

#include <map>
#include <nlohmann/json.hpp>

#include "data/data.h"
#include "engine/base/text.h"
#include "game/core/pilot_creator.h"
#include "game/core/saved_records.h"
#include "game/pilot.h"
#include "game/ships.h"

namespace kt {

static constexpr std::string_view ENDING = ".json";
static constexpr uintmax_t LARGEST = 64 << 20; // bytes; no save comes near that

// ---- writing

Path PilotFiles::folder() { return user_folder() / "pilots"; }

std::string PilotFiles::file_name(const Person& pilot) {
    std::string name;
    // Goes by code points, not bytes, so an accented letter becomes one underscore. "Mara Quell"
    // without a birth time gives "Mara_Quell_0.json"; the time sets pilots apart whose names come
    // out alike.
    for (const char32_t c : code_points(pilot.name.empty() ? "pilot" : pilot.name)) {
        const bool plain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
        name += plain ? static_cast<char>(c) : '_';
    }
    return strf("%s_%d%s", name, pilot.born.value_or(0), ENDING);
}

Path PilotFiles::write(const PilotCandidate& candidate) {
    const ShipRecord& ship = candidate.ship;
    Json document{{"kt_pilot", 1}, {"pilot", PilotCreator::to_save(candidate.pilot)}, {"ship", Json::object()}};
    // Without a type the ship stays an empty object, which stands for no ship.
    if (!ship.type.empty())
        document["ship"] = {{"type", ship.type}, {"fitting", ship.fitting}, {"drones", to_save(ship.drones)}};
    std::error_code error;
    // The error isn't looked at here: if the folder can't be made, the write below fails and the
    // path comes back empty.
    std::filesystem::create_directories(folder(), error);
    Path file = folder() / file_name(candidate.pilot);
    return write_file_for_good(file, json_to_text(document)) ? file : Path();
}

// ---- reading

std::vector<Path> PilotFiles::known() {
    std::vector<Path> files;
    for (const Path& place : {user_folder(), folder()})
        for (const std::string& name : list_files(place, ENDING)) files.push_back(place / name);
    return files;
}

std::vector<PilotCandidate> PilotFiles::read(const Path& file) {
    std::error_code error;
    // Asked before the file is read, so one that is too large never gets into memory.
    const uintmax_t size = std::filesystem::file_size(file, error);
    if (error || size > LARGEST) return {};
    Json document;
    const auto text = read_file(file);
    return text && parse_json(*text, document) ? pilots_in(document) : std::vector<PilotCandidate>();
}

static ShipRecord clean_ship(const Json& saved) {
    // Takes over type, fitting and drones alone; uid and damage stay at their defaults. The fit is
    // brought to the hull's length: with 5 slots, 3 saved entries gain two empty ones and 8 lose
    // the last three.
    const auto owned = ship_from_save(saved);
    if (!owned) return {};
    ShipRecord ship{.type = owned->type, .fitting = owned->fitting, .drones = owned->drones};
    ship.fitting.resize(GameData::slot_layout(ship.type).size());
    return ship;
}

std::vector<PilotCandidate> PilotFiles::pilots_in(const Json& document) {
    const auto pilot_of = [](const Json& owner) { return PilotCreator::from_save(json_at(owner, "pilot")); };
    if (!document.is_object()) return {};
    // An exported file holds one pilot. Anything else must have "system" or "ships" to pass as a
    // save.
    if (document.contains("kt_pilot")) return {{pilot_of(document), clean_ship(json_at(document, "ship"))}};
    if (!document.contains("system") && !document.contains("ships")) return {};

    // Ships by uid, to match them with their pilots. These point into the document, which mustn't
    // change meanwhile; of two ships with the same uid the later one counts.
    std::map<int, const Json*> ships;
    for (const Json& ship : json_list(document, "ships"))
        if (ship.is_object()) ships[json_int(ship, "uid")] = &ship;
    const auto ship_of = [&](const Json& owner, std::string_view key) {
        const auto found = ships.find(json_int(owner, key));
        return found == ships.end() ? nullptr : found->second;
    };
    const Json* flown = ship_of(document, "active_ship");
    // Stands in when the active ship isn't in the list: the type and fit are then taken from the
    // top level of the save.
    const Json unlisted{{"type", json_at(document, "ship_type")}, {"fitting", json_at(document, "fitting")}};
    // The save's own character comes first, then the alts in their saved order.
    std::vector<PilotCandidate> pilots{{pilot_of(document), clean_ship(flown ? *flown : unlisted)}};
    for (const Json& entry : json_list(json_at(document, "multibox"), "alts")) {
        if (!entry.is_object()) continue;
        const Json* ship = ship_of(entry, "ship");
        // A pilot whose ship isn't found is still offered, with a ship that has no type.
        pilots.push_back({pilot_of(entry), ship ? clean_ship(*ship) : ShipRecord()});
    }
    return pilots;
}

// ---- copies

long long copy_cost(const ShipRecord& ship) {
    // No ship costs nothing, and ids that aren't in the tables add nothing. A hull at 1000 with
    // modules at 200 and 300 and 5 drones at 10 comes to 1550.
    if (ship.type.empty()) return 0;
    long long cost = GameData::SHIPS[ship.type].price;
    for (const std::string& id : ship.fitting)
        if (const ModuleDef* module = GameData::MODULES.find(id)) cost += module->price;
    for (const auto& [id, count] : ship.drones)
        if (const DroneDef* drone = GameData::DRONES.find(id)) cost += drone->price * count;
    return cost;
}

std::string clone_name(const std::string& name, const std::vector<std::string>& taken) {
    static constexpr std::string_view SUFFIXES[] = {" II", " III", " IV", " V", " VI", " VII", " VIII", " IX", " X"};
    std::string family = name;
    // Cuts a number off first, so a copy of "Mara Quell II" becomes "Mara Quell III" and not "Mara
    // Quell II II". The space in each suffix keeps " II" from matching the end of " VII".
    for (const std::string_view suffix : SUFFIXES) {
        if (!name.ends_with(suffix)) continue;
        family.resize(name.size() - suffix.size());
        break;
    }
    for (const std::string_view suffix : SUFFIXES) {
        // The family name is shortened, never the number: if names could have 20 characters, "
        // VIII" would leave 15 for the family.
        const int room = PilotCreator::NAME_MOST - static_cast<int>(suffix.size());
        std::string next = first_chars(family, room) + std::string(suffix);
        if (std::ranges::find(taken, next) == taken.end()) return next;
    }
    return family;
}

} // namespace kt
