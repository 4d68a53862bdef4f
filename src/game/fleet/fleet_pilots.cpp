/*
 * Brings pilots into the fleet and lets them go. Each way in ends in add_pilot(), which creates
 * the ship and the Pilot and docks both at the flown pilot's base. add_with_ship() comes before it
 * to charge for a copy or settle for a free ship, and import_pilot() before that to turn away
 * pilots who are already in the fleet. Exporting and retiring share _write_file(); retiring then
 * frees the ship and moves its cargo to the hangar.
 */
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/core/station_key.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/pilot_files.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"

// Pilots join: new ones, clones, and pilots from files. Those who retire leave a file behind.
namespace kt {

// ---- joining

Pilot* Fleet::add_pilot(const Person& record, const ShipRecord* copied) {
    if (game.refused(join_refusal())) return nullptr;
    const SpaceGame::ActionClaim claim(game);
    const StationKey base = game.pilot.base();
    OwnedShip& ship = copied ? game.ships.add(copied->type, copied->fitting, base) : game.ships.add_starter(base);
    if (copied) ship.drones = copied->drones;

    // The roster holds pointers, so this reference and the returned pointer stay good when
    // `others` grows, until the pilot is removed.
    Pilot& pilot = *others.emplace_back(std::make_unique<Pilot>());
    pilot.id = _next_id++;
    pilot.who = record;
    pilot.ship = ship.uid;
    pilot.go_to(base);
    pilot.dock_at(pilot.station);
    note(strf("%s joins your fleet, docked at %s in %s. The Fleet window {@fleet} switches pilots.", pilot_name(pilot),
              pilot.station, with_article(Ships::label(ship))));
    game.save_goods();
    changed();
    return &pilot;
}

Refusal Fleet::join_refusal() const { return is_full() ? strf("Your fleet is full (%d pilots)", MAX_PILOTS) : ""; }

Refusal Fleet::copy_refusal(const ShipRecord& ship) const {
    if (ship.type.empty()) return "no ship on file";
    const std::string hull = GameData::item_name(ship.type);
    // The license comes before the price, so a player who lacks both hears about the license.
    if (!game.licenses.may_fly(ship.type))
        return {strf("you don't hold the license for the %s", hull), Refusal::LICENSE};
    const long long cost = copy_cost(ship);
    if (game.account.credits < cost) return {strf("a copy of the %s costs %s", hull, credits(cost)), Refusal::MONEY};
    return {};
}

Pilot* Fleet::add_with_ship(const Person& record, const ShipRecord& ship, std::string_view why) {
    // Asked before paying: add_pilot() asks again, but by then the money for the copy would be
    // gone.
    if (game.refused(join_refusal())) return nullptr;
    const SpaceGame::ActionClaim claim(game);
    if (const Refusal refusal = copy_refusal(ship)) {
        // There is room, as checked above, so add_pilot() returns a pilot that can be
        // dereferenced.
        Pilot* pilot = add_pilot(record);
        note(strf("%s flies a free %s instead (%s)", pilot_name(*pilot), GameData::item_name("wren"), refusal.text),
             MsgColor::WARNING);
        return pilot;
    }
    // A copy that costs nothing leaves no entry in the journal.
    if (const long long cost = copy_cost(ship); cost > 0)
        game.account.pay(cost, strf("%s for %s: copy of %s", why, record.name, GameData::item_name(ship.type)));
    return add_pilot(record, &ship);
}

ShipRecord Fleet::active_ship_spec() const {
    return {.type = game.flown().type, .fitting = game.flown().fitting, .drones = game.drones->with_launched()};
}

std::string Fleet::next_clone() const {
    std::vector<std::string> names{game.pilot.who.name};
    for (const auto& pilot : others) names.push_back(pilot->who.name);
    // The list holds the names as stored, while name_of() turns an empty one into "Pilot" as the
    // base for the clone's name.
    return clone_name(name_of(game.pilot.id), names);
}

bool Fleet::in_fleet(const Person& record) const {
    // Name and birth together identify a person. A missing birth counts as 0, so two records of
    // the same name without one are the same person.
    const auto same = [&](const Person& other) {
        return other.name == record.name && other.born.value_or(0) == record.born.value_or(0);
    };
    return same(game.pilot.who) || std::ranges::any_of(others, [&](const auto& pilot) { return same(pilot->who); });
}

void Fleet::import_pilot(const Person& record, const ShipRecord& ship) {
    if (in_fleet(record) || game.refused(join_refusal())) return;
    add_with_ship(record, ship, "Brought in");
}

// ---- files and leaving

bool Fleet::_write_file(int id) const {
    const Pilot& pilot = this->pilot(id);
    PilotCandidate leaving{pilot.who, {}};
    // pilot() returns game.pilot itself for the flown one, so comparing addresses is enough. Their
    // ship is described from its current state, the others' from their records.
    if (&pilot == &game.pilot)
        leaving.ship = active_ship_spec();
    else
        leaving.ship = {.type = ship(pilot).type, .fitting = ship(pilot).fitting, .drones = ship(pilot).drones};
    return !PilotFiles::write(leaving).empty();
}

void Fleet::export_pilot(int id) {
    const std::string name = name_of(id);
    if (_write_file(id))
        note(strf("Saved %s to a pilot file. Load them into any save with Add pilot > Load from a save.", name));
    else
        note(strf("%s could not be saved to a pilot file. Is the disk full?", name), MsgColor::ERROR);
}

void Fleet::retire(int id) {
    const auto found = std::ranges::find(others, id, [](const auto& pilot) { return pilot->id; });
    // The flown pilot isn't in `others` and so can't retire; neither can one who is in space.
    if (found == others.end() || !(*found)->docked) return;
    const SpaceGame::ActionClaim claim(game);
    // Must come before the erase: _write_file() looks the pilot up by id, and once they are off
    // the roster pilot() would return the flown one, who would end up in the file.
    const bool kept = _write_file(id);
    // Taken out of the list first, because the pilot's data is needed down to the last note.
    const std::unique_ptr<Pilot> pilot = std::move(*found);
    others.erase(found);

    const StationKey berth = _berth(*pilot);
    OwnedShip& ship = this->ship(*pilot);
    ship.loc = berth;
    // The ship outlives its pilot, so the damage noted with the pilot moves to the ship's record.
    if (pilot->condition) {
        ship.armor = pilot->condition->armor;
        ship.hull = pilot->condition->hull;
    }
    // exchange() empties the hold while the loop runs over what was in it, so nothing is counted
    // twice. Units add to the hangar's: 20 there and 5 here make 25.
    for (ItemCounts* store : {&ship.cargo_ore, &ship.cargo_items})
        for (const auto& [item, units] : std::exchange(*store, {})) game.stores.hangar()[item] += units;
    const bool near = berth == game.pilot.base();
    note(strf("%s retired. %s%s", pilot_name(*pilot),
              near ? "Their ship and cargo are in your hangar."
                   : strf("Their ship stays at %s, their cargo is in your hangar.", station_of(berth)),
              kept ? " You can bring them back later: Add pilot > Load from a save." : ""));
    game.save_goods();
    changed();
}

} // namespace kt
