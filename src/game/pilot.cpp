#include "game/pilot.h"

#include <nlohmann/json.hpp>

#include "data/data.h"
#include "game/core/pilot_creator.h"
#include "game/core/saved_records.h"
#include "game/core/station_key.h"
#include "game/sites/places.h"
#include "sim/ship.h"

namespace kt {

ShipShares ShipShares::of(const Ship& ship) {
    const auto share = [](double left, double most) { return left / std::max(most, 1.0); };
    return {share(ship.shield, ship.max_shield), share(ship.armor, ship.max_armor), share(ship.hull, ship.max_hull),
            share(ship.cap, ship.max_cap)};
}

ShipShares ShipShares::noted_in(const ShipRecord& ship) {
    return {.armor = ship.armor.value_or(1), .hull = ship.hull.value_or(1)};
}

void ShipShares::apply_to(Ship& ship) const {
    ship.shield = ship.max_shield * clamp01(shield);
    ship.armor = ship.max_armor * clamp01(armor);
    ship.hull = std::max(1.0, ship.max_hull * clamp01(hull));
    ship.cap = ship.max_cap * clamp01(cap);
}

void Pilot::go_to(std::string_view key) {
    system = system_of(key);
    station = station_of(key);
}

void Pilot::dock_at(std::string_view name) {
    docked = true;
    station = home_station = name;
    home_system = system;
    place.reset();
}

// ---- files

Json to_save(const Pilot& pilot, const ShipRecord& ship) {
    const bool raids = pilot.before_raid && pilot.place && is_far(*pilot.place); // and didn't lose their ship there
    const auto place = raids ? pilot.before_raid->place : pilot.place;
    Json saved{{"id", pilot.id},
               {"pilot", PilotCreator::to_save(pilot.who)},
               {"ship", pilot.ship},
               {"cargo_ore", to_save(ship.cargo_ore)},
               {"cargo_items", to_save(ship.cargo_items)},
               {"system", pilot.system},
               {"docked", pilot.docked},
               {"station", pilot.station},
               {"home_station", pilot.home_station},
               {"home_system", pilot.home_system},
               {"destination", pilot.destination},
               {"mode", text_of(pilot.mode)},
               {"focus", text_of(pilot.focus)},
               {"pos", place ? place_to_save(*place) : Json::array()},
               {"hp", Json::array()}};
    if (const auto& left = pilot.condition) saved["hp"] = Json{left->shield, left->armor, left->hull, left->cap};
    if (!pilot.came_from.empty()) saved["arrive"] = pilot.came_from;
    return saved;
}

template <class E> static void read_choice(E& choice, const Json& saved, std::string_view key) {
    if (const E read = from_text<E>(json_text(saved, key)); read != E::NONE) choice = read;
}

void read_pilot(Pilot& pilot, const Json& saved) {
    pilot.id = json_int(saved, "id", pilot.id);
    pilot.who = PilotCreator::from_save(json_at(saved, "pilot"));
    pilot.ship = json_int(saved, "ship", pilot.ship);
    const std::string home = json_text(saved, "home_system"), home_station = json_text(saved, "home_station");
    if (GameData::SYSTEMS.has(home) && !home_station.empty()) {
        pilot.home_system = home;
        pilot.home_station = home_station;
    }
    pilot.system = json_text(saved, "system");
    pilot.docked = json_flag(saved, "docked", true);
    pilot.station = json_text(saved, "station", pilot.home_station);
    if (!GameData::SYSTEMS.has(pilot.system)) {
        pilot.system = pilot.home_system;
        pilot.station = pilot.home_station;
        pilot.docked = true;
    }
    pilot.destination = json_text(saved, "destination");
    if (!GameData::SYSTEMS.has(pilot.destination)) pilot.destination.clear();
    read_choice(pilot.mode, saved, "mode");
    read_choice(pilot.focus, saved, "focus");
    if (const auto place = place_from_save(json_at(saved, "pos"))) pilot.place = place;
    if (pilot.docked) pilot.place.reset();
    if (const Json& left = json_list(saved, "hp"); left.size() == 4)
        pilot.condition = {clamp01(as_real(left[0])), clamp01(as_real(left[1])), clamp01(as_real(left[2])),
                           clamp01(as_real(left[3]))};
    pilot.came_from = json_text(saved, "arrive", pilot.came_from);
}

void read_hold(ShipRecord& ship, const Json& saved) {
    for (const char* key : {"cargo_ore", "cargo_items"})
        for (const auto& [id, count] : items_from_save(json_at(saved, key)))
            (GameData::ORES.has(id) ? ship.cargo_ore : ship.cargo_items)[id] += count;
}

} // namespace kt
