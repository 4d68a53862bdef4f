/*
 * Turns items, fits, ships, places and weapon groups into JSON and back. Writing leaves out most
 * empty optional fields, and reading gives them their defaults again. Reading checks the kind of
 * each value before using it, and small readers such as `items_from_save` serve the larger ones,
 * so their limits hold inside ships as well.
 */
#include "game/core/saved_records.h"

#include <charconv>
#include <nlohmann/json.hpp>

#include "data/data.h"
#include "game/core/weapon_groups.h"

namespace kt {

// ---- items and fits

Json to_save(const ItemCounts& items) {
    // Starts as an object, since a default `Json` is null and an empty list of items would be
    // written as that.
    Json saved = Json::object();
    for (const auto& [id, count] : items) saved[id] = count;
    return saved;
}

ItemCounts items_from_save(const Json& saved) {
    ItemCounts items;
    if (!saved.is_object()) return items;
    for (const auto& [id, value] : saved.items()) {
        const long long count = std::min(as_int64(value), MOST_UNITS);
        // Adds instead of assigning, because an old id and its present one can both stand in a
        // record: 3 under one and 2 under the other make 5.
        if (count > 0) items[GameData::current_item(id)] += count;
    }
    return items;
}

static ItemCounts drones_from_save(const Json& saved) {
    ItemCounts drones = items_from_save(saved);
    drones.erase_if([](const auto& drone) { return !GameData::is_drone(drone.first); });
    return drones;
}

Fit fit_from_save(const Json& saved) {
    // Bounds what a damaged record can make the game build; entries after the 64th are ignored.
    constexpr size_t MOST_SLOTS = 64;
    Fit fit;
    if (!saved.is_array()) return fit;
    for (const Json& value : saved) {
        const std::string id = as_text(value);
        // An unknown module still takes up its place, since the position in a fit is the slot
        // number: dropping it would move all later modules one slot forward.
        fit.push_back(GameData::is_module(id) ? id : "");
        if (fit.size() == MOST_SLOTS) break;
    }
    return fit;
}

// ---- ships

static Json entry_to_save(const ShipRecord& ship) {
    Json saved{{"uid", ship.uid}, {"type", ship.type}, {"fitting", ship.fitting}, {"drones", to_save(ship.drones)}};
    if (!ship.name.empty()) saved["name"] = ship.name;
    if (ship.armor) saved["armor"] = *ship.armor;
    if (ship.hull) saved["hull"] = *ship.hull;
    if (!ship.cargo_ore.empty()) saved["cargo_ore"] = to_save(ship.cargo_ore);
    if (!ship.cargo_items.empty()) saved["cargo_items"] = to_save(ship.cargo_items);
    return saved;
}

// Without a number there is no share, which stands for an undamaged ship. A stored 0 is kept as 0,
// and 1.4 is brought down to 1.
static std::optional<double> share_from_save(const Json& saved) {
    if (!saved.is_number()) return std::nullopt;
    return clamp01(as_real(saved, 1));
}

// False when the hull is none that a player can fly.
static bool read_entry(ShipRecord& ship, const Json& saved) {
    // The hull is translated and checked before the rest is read. On false the type has already
    // been written, so the caller must throw the record away or reset it.
    ship.type = GameData::current_hull(json_text(saved, "type"));
    const HullDef* hull = GameData::SHIPS.find(ship.type);
    if (!hull || hull->npc) return false;
    ship.uid = json_int(saved, "uid");
    ship.fitting = fit_from_save(json_at(saved, "fitting"));
    ship.drones = drones_from_save(json_at(saved, "drones"));
    ship.name = json_text(saved, "name");
    ship.armor = share_from_save(json_at(saved, "armor"));
    ship.hull = share_from_save(json_at(saved, "hull"));
    ship.cargo_ore = items_from_save(json_at(saved, "cargo_ore"));
    ship.cargo_items = items_from_save(json_at(saved, "cargo_items"));
    return true;
}

Json to_save(const OwnedShip& ship) {
    Json saved = entry_to_save(ship);
    if (!ship.loc.empty()) saved["loc"] = ship.loc;
    if (ship.bay) saved["bay"] = ship.bay;
    if (ship.flight.empty()) return saved;
    Json& flight = saved["flight"] = Json::array();
    // An empty place is written as an empty object, not skipped, so that the frigates behind it
    // keep their positions.
    for (const ShipRecord& frigate : ship.flight)
        flight.push_back(frigate.uid ? entry_to_save(frigate) : Json::object());
    return saved;
}

std::unique_ptr<OwnedShip> ship_from_save(const Json& saved) {
    auto ship = std::make_unique<OwnedShip>();
    if (!read_entry(*ship, saved)) return nullptr;
    ship->loc = json_text(saved, "loc");
    ship->bay = json_int(saved, "bay");
    for (const Json& stored : json_list(saved, "flight")) {
        ShipRecord frigate;
        // Reset completely, because a failed read leaves a type behind, and a hull that isn't
        // allowed here leaves a whole ship. The entry then counts as an empty place with uid 0.
        if (!read_entry(frigate, stored) || !GameData::flight_ok(frigate.type)) frigate = {};
        ship->flight.push_back(std::move(frigate));
    }
    return ship;
}

// ---- places

Json place_to_save(const Vec3& place) { return {place.x, place.y, place.z}; }

std::optional<Vec3> place_from_save(const Json& saved) {
    constexpr double FARTHEST = 1e7;
    if (!saved.is_array() || saved.size() != 3) return std::nullopt;
    Vec3 place;
    // Keeps each coordinate within ten million either way: 3e9 becomes 1e7.
    for (int i = 0; i < 3; ++i) place[i] = std::clamp(as_real(saved[i]), -FARTHEST, FARTHEST);
    return place;
}

// ---- weapon groups: {"<ship uid>": {"<slot>": [group, module]}}

static int whole(std::string_view text) {
    // Stays -1 when the text doesn't begin with a number. As a slot this matches nothing, since
    // `WeaponGroups::groupable` turns down slots below 0.
    int number = -1;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

Json to_save(const WeaponGroupMap& groups) {
    Json saved = Json::object();
    // JSON keys are text, so both numbers are written as such: slot 2 of ship 7 in group 1 becomes
    // {"7": {"2": [1, "pulse_laser_1"]}}.
    for (const auto& [ship, slots] : groups)
        for (const auto& [slot, entry] : slots)
            saved[std::to_string(ship)][std::to_string(slot)] = Json{entry.group, entry.module};
    return saved;
}

WeaponGroupMap groups_from_save(const Json& saved) {
    WeaponGroupMap groups;
    if (!saved.is_object()) return groups;
    for (const auto& [ship, slots] : saved.items()) {
        if (!slots.is_object()) continue;
        for (const auto& [slot, entry] : slots.items()) {
            if (!entry.is_array() || entry.size() != 2) continue;
            const int group = to_int(as_real(entry[0]));
            // Group 0 means ungrouped and is never stored, so it is dropped here along with
            // numbers that are too high.
            if (group >= 1 && group <= WeaponGroups::COUNT)
                groups[whole(ship)][whole(slot)] = {group, as_text(entry[1])};
        }
    }
    return groups;
}

} // namespace kt
