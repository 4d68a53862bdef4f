/*
 * Holds the texts for fleet orders and turns a fleet pilot's record into JSON and back. ShipShares
 * keeps a ship's condition as parts of its maxima. Loading doesn't take the file at its word:
 * names of unknown systems are replaced, shares are clamped and missing orders get defaults. Both
 * directions must use the same keys and the same order of values.
 */
#include "game/fleet/alt_record.h"

#include <nlohmann/json.hpp>

#include "data/data.h"
#include "game/core/pilot_creator.h"
#include "game/core/saved_records.h"
#include "sim/ship.h"

namespace kt {

const ByEnum<FleetMode, OrderText> MODES{
    {{"Follow", "Stay with you: warp, jump, dock and undock when you do. Fights back if shot."},
     {"Assist", "Follow you and attack hostiles, picked by their Assist focus (default: your target)."},
     {"Mine", "Mine the nearest asteroid into their own cargo hold; follows you once the hold is full."},
     {"Hold", "Stay where they are. Fights back if shot."}}};

const ByEnum<FleetFocus, OrderText> FOCUS{
    {{"Your target", "Shoot whatever you have as your active target, else whoever is shooting the fleet."},
     {"Fleet attackers", "Shoot ships that are shooting anyone in the fleet."},
     {"Closest", "Shoot the nearest hostile ship."},
     {"EWAR first", "Shoot ships running webs, scramblers, dampeners, neuts or jammers first."},
     {"Lowest HP", "Finish off the hostile with the least shield + armor + hull left."},
     {"Highest HP", "Hit the hostile with the most shield + armor + hull left."},
     {"Smallest", "Shoot the lightest hull first (frigates before cruisers)."},
     {"Largest", "Shoot the heaviest hull first."}}};

// ---- what is left of a ship

ShipShares ShipShares::of(const Ship& ship) {
    // Dividing by at least 1 gives a ship without, say, any shield a share of 0 instead of a
    // division by zero.
    const auto share = [](double left, double most) { return left / std::max(most, 1.0); };
    return {share(ship.shield, ship.max_shield), share(ship.armor, ship.max_armor), share(ship.hull, ship.max_hull),
            share(ship.cap, ship.max_cap)};
}

// Needs the maxima of the ship to be set already. Shares carry over to other maxima: 500 of 1000
// is saved as 0.5 and comes back as 600 on a ship that now has 1200.
void ShipShares::apply_to(Ship& ship) const {
    ship.shield = ship.max_shield * clamp01(shield);
    ship.armor = ship.max_armor * clamp01(armor);
    // At least 1 point of hull is left, so a share of 0 doesn't bring back a ship with no hull.
    ship.hull = std::max(1.0, ship.max_hull * clamp01(hull));
    ship.cap = ship.max_cap * clamp01(cap);
}

// ---- files

Json to_save(const AltRecord& pilot) {
    Json saved{{"id", pilot.id},
               {"pilot", PilotCreator::to_save(pilot.pilot)},
               {"ship", pilot.ship},
               {"cargo_ore", to_save(pilot.cargo_ore)},
               {"cargo_items", to_save(pilot.cargo_items)},
               {"system", pilot.system},
               {"docked", pilot.docked},
               {"station", pilot.station},
               {"home_station", pilot.home_station},
               {"home_system", pilot.home_system},
               {"destination", pilot.destination},
               {"mode", text_of(pilot.mode)},
               {"focus", text_of(pilot.focus)},
               {"pos", pilot.pos ? place_to_save(*pilot.pos) : Json::array()},
               {"hp", Json::array()}};
    // The order shield, armor, hull, cap is what alt_from_save reads by index. A record without
    // shares keeps the empty list from above.
    if (pilot.hp) saved["hp"] = Json{pilot.hp->shield, pilot.hp->armor, pilot.hp->hull, pilot.hp->cap};
    if (!pilot.arrive.empty()) saved["arrive"] = pilot.arrive;
    return saved;
}

AltRecord alt_from_save(const Json& saved) {
    // The station is left out here, because its default is the home station, which has to be read
    // first.
    AltRecord pilot{.id = json_int(saved, "id"),
                    .pilot = PilotCreator::from_save(json_at(saved, "pilot")),
                    .ship = json_int(saved, "ship"),
                    .cargo_ore = _int_dict(json_at(saved, "cargo_ore")),
                    .cargo_items = _int_dict(json_at(saved, "cargo_items")),
                    .system = json_text(saved, "system"),
                    .docked = json_flag(saved, "docked", true),
                    .home_station = json_text(saved, "home_station", "Meridian Trade Hub"),
                    .home_system = json_text(saved, "home_system"),
                    .destination = json_text(saved, "destination"),
                    .mode = from_text<FleetMode>(json_text(saved, "mode")),
                    .focus = from_text<FleetFocus>(json_text(saved, "focus")),
                    .pos = place_from_save(json_at(saved, "pos")),
                    .arrive = json_text(saved, "arrive")};
    // The home system is mended before the current one, which may fall back on it below.
    if (!GameData::SYSTEMS.has(pilot.home_system)) pilot.home_system = "Halcyon";
    if (!GameData::SYSTEMS.has(pilot.destination)) pilot.destination.clear();
    pilot.station = json_text(saved, "station", pilot.home_station);
    // A pilot in an unknown system is brought home and docked, whatever station the file names.
    if (!GameData::SYSTEMS.has(pilot.system)) {
        pilot.system = pilot.home_system;
        pilot.station = pilot.home_station;
        pilot.docked = true;
    }
    // Has to follow the check of the system, which may have docked the pilot: a position in space
    // would then belong to a place they have left.
    if (pilot.docked) pilot.pos.reset();
    if (pilot.mode == FleetMode::NONE) pilot.mode = FleetMode::FOLLOW;
    if (pilot.focus == FleetFocus::NONE) pilot.focus = FleetFocus::LEADER;
    // Any length but 4 leaves the shares unset, which covers the empty list that to_save writes
    // for a pilot without them.
    if (const Json& hp = json_list(saved, "hp"); hp.size() == 4)
        pilot.hp = {clamp01(as_real(hp[0])), clamp01(as_real(hp[1])), clamp01(as_real(hp[2])), clamp01(as_real(hp[3]))};
    return pilot;
}

} // namespace kt
