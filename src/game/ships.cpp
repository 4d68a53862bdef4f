/*
 * Keeps the player's ships as records and gives the flown one its body in space. Where a ship is
 * follows from its `bay` if another carries it, from its pilot if somebody flies it, and from its
 * own `loc` otherwise. Loading a bay, unloading it, boarding and selling first ask a refusal and
 * touch the records only when there is none. A change of ship notes the old body's damage,
 * switches `pilot.ship` and then builds the new body from the record that this names. Loading a
 * save makes the uids unique before it looks for the active ship, since lookups go by uid.
 */
#include "game/ships.h"

#include <nlohmann/json.hpp>

#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/core/figures.h"
#include "game/core/pilot_creator.h"
#include "game/core/saved_records.h"
#include "game/core/station_key.h"
#include "game/death.h"
#include "game/fitting/slots.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/travel.h"
#include "sim/ship.h"

namespace kt {

static constexpr int MAX_NAME = 32;
static constexpr int MOST_UIDS = 1'000'000'000; // more is damage

// Numbers come from `next_uid`, which only grows here, so a ship added later never takes the
// number of one that was sold. The records are held by pointer, so the returned reference stays
// good while `_all` grows, until the ship is removed. An empty `loc` means the pilot's base.
OwnedShip& Ships::add(std::string_view type, const Fit& fit, const StationKey& loc) {
    auto ship = std::make_unique<OwnedShip>();
    ship->uid = next_uid++;
    ship->type = type;
    ship->fitting = fit;
    ship->loc = loc.empty() ? _game.pilot.base() : loc;
    hull_history.emplace(type);
    return *_all.emplace_back(std::move(ship));
}

OwnedShip& Ships::add_starter(const StationKey& loc) { return add("wren", PilotCreator::STARTER_FIT, loc); }

// Searches owned ships only. The frigates in a ship's `flight` draw on the same numbers when a
// save is loaded, but they aren't found here.
OwnedShip* Ships::find(int uid) const {
    const auto found = std::ranges::find(_all, uid, [](const auto& ship) { return ship->uid; });
    return found == _all.end() ? nullptr : found->get();
}

std::string Ships::label(const ShipRecord& ship) {
    const std::string hull = GameData::item_name(ship.type);
    return ship.name.empty() ? strf("%s #%d", hull, ship.uid) : strf("%s (%s)", ship.name, hull);
}

// Braces go first, then the outer blanks, then whatever is beyond 32 characters, so neither braces
// nor leading blanks use up the length. If nothing remains, `label` falls back on the hull and the
// uid. An unknown uid changes nothing.
void Ships::rename(int uid, std::string_view name) {
    OwnedShip* ship = find(uid);
    if (!ship) return;
    // Names stand in messages, where a brace would begin the picture of a key.
    ship->name = first_chars(trimmed(replaced(std::string(name), "{", "")), MAX_NAME);
    _game.station_changed();
}

void Ships::lose(int uid) {
    remove(uid);
    weapon_groups.erase(uid);
}

void Ships::remove(int uid) {
    // One pass takes the ship and those in its bays; `bay_refusal` keeps bays from being nested,
    // so there is no deeper level. Without the test of `uid`, a call with 0 would also take every
    // ship that is in no bay, because their `bay` is 0.
    std::erase_if(_all, [uid](const auto& ship) { return ship->uid == uid || (uid && ship->bay == uid); });
}

// ---- where they are

StationKey Ships::place_of(const OwnedShip& ship) const {
    // The order matters: a carried or flown ship may still hold an old `loc`, which counts only
    // for one that is parked.
    if (ship.bay) return "";
    if (ship.uid == _game.pilot.ship) return _game.pilot.docked ? _game.pilot.here() : "";
    const Pilot* other = _game.fleet->pilot_of(ship.uid);
    if (!other) return ship.loc;
    return other->docked ? other->here() : "";
}

// A ship in space has the place "", so being docked is asked first: while the player flies, no
// ship is here.
bool Ships::is_here(const OwnedShip& ship) const { return _game.pilot.docked && place_of(ship) == _game.pilot.here(); }

std::vector<OwnedShip*> Ships::here() const {
    std::vector<OwnedShip*> here;
    for (const auto& ship : _all)
        if (is_here(*ship)) here.push_back(ship.get());
    return here;
}

std::string Ships::where(const OwnedShip& ship) const {
    if (ship.uid == _game.pilot.ship)
        return _game.pilot.docked ? strf("docked at %s (you're flying it)", _game.pilot.station)
                                  : "in space (you're flying it)";
    // `place_of` gives "" both for carried ships and for those in space, so the bay has to be told
    // apart before the place is asked.
    if (ship.bay) {
        const OwnedShip* hauler = find(ship.bay);
        return "in the ship bay of " + (hauler ? label(*hauler) : "a hauler");
    }
    const StationKey loc = place_of(ship);
    if (!loc.empty()) return strf("at %s (%s)", station_of(loc), system_of(loc));
    const Pilot* other = _game.fleet->pilot_of(ship.uid);
    return other ? "in space in " + other->system : "somewhere unknown";
}

// ---- ship bays

std::vector<OwnedShip*> Ships::carried_by(int hauler) const {
    std::vector<OwnedShip*> carried;
    for (const auto& ship : _all)
        if (ship->bay == hauler) carried.push_back(ship.get());
    return carried;
}

Refusal Ships::bay_refusal(const OwnedShip* ship, const OwnedShip* hauler) const {
    if (!ship || !hauler || ship == hauler) return "Pick a ship and a hauler";
    const std::string name = label(*ship), carrier = label(*hauler);
    const int bays = GameData::ship_bays(hauler->type);
    if (bays <= 0) return carrier + " has no ship bays";
    if (!_game.pilot.docked) return "Dock to load ships into ship bays";
    // The hauler may be the ship that the player flies, as that is here while docked. The ship to
    // be loaded may not.
    if (!is_here(*hauler)) return carrier + " isn't at this station";
    if (!is_here(*ship) || ship->uid == _game.pilot.ship)
        return name + " must be parked in this station's ship hangar (not the ship you fly)";
    // A ship whose pilot is docked at this station counts as here, so the test above doesn't stop
    // it.
    if (!_game.fleet->flown_by(ship->uid).empty()) return "Another of your pilots is flying " + name;
    // Only ships with empty bays go into a bay. `remove` relies on this when it looks just one
    // level deep.
    if (!carried_by(ship->uid).empty()) return strf("Unload %s's own ship bays first", name);
    // An entry of the flight with a uid other than 0 is a frigate; the uid itself serves as the
    // condition.
    if (std::ranges::any_of(ship->flight, &ShipRecord::uid)) return strf("Unload %s's flight hangar first", name);
    const int size = GameData::ship_bay_size(hauler->type);
    if (GameData::hull_size(ship->type) > size)
        return strf("%s only carries %s-size ships or smaller", carrier, to_lower(GameData::LICENSE_SIZES[size]));
    // With 2 bays and 1 ship carried, 1 >= 2 is false and another fits; with 2 carried it is
    // refused.
    if (static_cast<int>(carried_by(hauler->uid).size()) >= bays)
        return strf("%s's %d ship bays are full", carrier, bays);
    return {};
}

bool Ships::load_bay(int uid, int hauler_uid) {
    OwnedShip* ship = find(uid);
    const OwnedShip* hauler = find(hauler_uid);
    // The refusal also covers ships that weren't found, so both pointers can be used below.
    if (_game.refused(bay_refusal(ship, hauler))) return false;
    // A ship has either a place or a bay. `unload_bay` does the reverse.
    ship->loc.clear();
    ship->bay = hauler_uid;
    // The new ship already counts, since its `bay` is set: the first one into two bays reads 1/2.
    _game.msg(strf("%s loaded into %s's ship bays (%d/%d)", label(*ship), label(*hauler), carried_by(hauler_uid).size(),
                   GameData::ship_bays(hauler->type)),
              MsgColor::INFO);
    _game.station_changed();
    return true;
}

Refusal Ships::unload_bay_refusal(int uid) const {
    const OwnedShip* ship = find(uid);
    if (!ship || !ship->bay) return "It is in no ship bay";
    const OwnedShip* hauler = find(ship->bay);
    // When the hauler no longer exists, any station will do; otherwise the ship could never be
    // taken out again.
    if (_game.is_docked() && (!hauler || is_here(*hauler))) return {};
    return strf("Dock the hauler carrying %s to unload it", label(*ship));
}

bool Ships::unload_bay(int uid) {
    OwnedShip* ship = find(uid);
    if (!ship || !ship->bay || _game.refused(unload_bay_refusal(uid))) return false;
    ship->bay = 0;
    ship->loc = _game.pilot.here();
    _game.msg(strf("%s unloaded into the ship hangar at %s", label(*ship), _game.pilot.station), MsgColor::INFO);
    _game.station_changed();
    return true;
}

// ---- the flown ship

void Ships::make_body() {
    // The fitting is put in order first, because `setup` below builds the body from it.
    _put_fit_in_order();
    // The former body leaves the world before the new one takes its place as the player.
    if (_game.player && !_game.player->removed) _game.player->vanish();
    const OwnedShip& ship = _game.flown();
    auto& body = _game.star_system.world.add<Ship>();
    body.is_player = true;
    body.setup(ship.type, ShipFaction::PLAYER, ship.fitting);
    body.display_name = "Your " + GameData::item_name(ship.type);
    body.died.connect(&_game, [&game = _game](Ship& dead, Ship* killer) { on_ship_died(game, dead, killer); });
    _game.player = body;
    // This reads the radius of `_game.player`, so the new body has to be set up and stored by now.
    watch();
    _game.events.ship_changed();
}

void Ships::watch() {
    _game.camera_rig->target = _game.player;
    _game.camera_rig->set_distance(7 * _game.player->radius);
}

// Fits the record to the hull's present slots without losing a module. Those already in a slot of
// their kind stay; the others wait until all of these are placed, so they can't take a slot that a
// later entry keeps. With 4 slots and 5 old entries, the fifth has no slot at its index and waits;
// it then gets a free slot of its own or goes to the hangar. Modules that don't suit the hull go
// there at once, and entries that are no module are dropped.
void Ships::_put_fit_in_order() {
    OwnedShip& ship = _game.flown();
    const std::vector<Slot> layout = GameData::slot_layout(ship.type);
    const Fit old = std::exchange(ship.fitting, Fit(layout.size()));
    std::vector<std::string> homeless;
    for (size_t i = 0; i < old.size(); ++i) {
        if (!GameData::is_module(old[i])) continue;
        if (!GameData::module_fits_hull(old[i], ship.type))
            ++_game.stores.hangar()[old[i]];
        else if (i < layout.size() && layout[i] == GameData::module_slot(old[i]))
            ship.fitting[i] = old[i];
        else
            homeless.push_back(old[i]);
    }
    for (const std::string& id : homeless) {
        const int slot = free_slot(ship.type, ship.fitting, id);
        if (slot >= 0)
            ship.fitting[slot] = id;
        else
            ++_game.stores.hangar()[id];
    }
}

void Ships::note_damage() {
    // Without a living body the record keeps what was noted last.
    if (!_game.player || _game.player->removed) return;
    const ShipShares left = ShipShares::of(*_game.player);
    OwnedShip& ship = _game.flown();
    // Only armor and hull are kept, as shares from 0 to 1, so they hold whatever the ship's
    // highest values are.
    ship.armor = clamp01(left.armor);
    ship.hull = clamp01(left.hull);
}

// ---- changing ships

// What keeps the pilot from doing anything with a ship in the hangar here.
Refusal Ships::_hangar_refusal(int uid) const {
    if (!_game.is_docked()) return "Dock to change ships";
    if (_game.busy()) return "Not now: wait until you have arrived";
    // This comes before the test of the place, since a ship whose pilot is docked here would pass
    // that one.
    if (const std::string pilot = _game.fleet->flown_by(uid); !pilot.empty())
        return strf("%s is flying that ship. Switch to them (Fleet window, {@fleet}) to change ships.", pilot);
    const OwnedShip* ship = find(uid);
    if (!ship) return "You no longer have that ship";
    if (!is_here(*ship)) return strf("%s isn't in this station's ship hangar: it's %s", label(*ship), where(*ship));
    return {};
}

Refusal Ships::board_refusal(int uid) const {
    if (uid == _game.pilot.ship && aboard) return "You are aboard";
    return _hangar_refusal(uid);
}

// Choosing the ship already flown only steps back aboard. For another one, the refusal is asked
// last, so the player gets no message when not docked, busy or without such a ship.
void Ships::board(int uid) {
    if (uid == _game.pilot.ship) return board_flown();
    OwnedShip* ship = find(uid);
    if (!_game.pilot.docked || _game.busy() || !ship || _game.refused(board_refusal(uid))) return;

    // Both lines are about the ship being left, so they must run before `pilot.ship` changes. Its
    // `loc` begins to count once nobody flies it.
    note_damage();
    _game.flown().loc = _game.pilot.here();
    _game.pilot.ship = uid;
    make_body();
    // `make_body` gives an undamaged body; the shares noted in the record bring the old damage
    // back.
    ShipShares::noted_in(_game.flown()).apply_to(*_game.player);

    // The new body stands at the origin and has the camera on it. While docked it is hidden and
    // moved to the station, and the camera looks at the station instead.
    _game.player->set_visible(false);
    if (ok(_game.travel.docked_at)) {
        _game.player->set_position(_game.travel.docked_at->position());
        _game.camera_rig->target = _game.travel.docked_at;
    }
    _game.camera_rig->set_distance(std::max(Travel::DOCKED_VIEW, 30 * _game.player->radius));
    // `board_flown` does nothing for a pilot who is aboard, so the flag is cleared to get its
    // message and its signal.
    aboard = false;
    board_flown();
}

void Ships::leave() {
    if (!_game.pilot.docked || _game.busy() || !aboard) return;
    aboard = false;
    _game.msg(strf("You step out of your %s onto the dock.", label(_game.flown())), MsgColor::INFO);
    _game.station_changed();
}

void Ships::board_flown() {
    if (!_game.pilot.docked || _game.busy() || aboard) return;
    aboard = true;
    _game.msg(strf("You board your %s.", label(_game.flown())), MsgColor::INFO);
    _game.station_changed();
}

// ---- selling

long long Ships::sell_price(const OwnedShip& ship) const { return GameData::SHIPS[ship.type].price / 2; }

Refusal Ships::sell_refusal(int uid) const {
    if (uid == _game.pilot.ship) return "You fly this ship: board another one to sell it";
    if (const Refusal no = _game.trade.market_refusal()) return no;
    if (const Refusal no = _hangar_refusal(uid)) return no;
    if (carried_by(uid).empty()) return {};
    // `_hangar_refusal` has already turned away an unknown uid, so the ship is found here.
    return strf("Unload %s's ship bays before selling it", label(*find(uid)));
}

void Ships::sell(int uid) {
    OwnedShip* ship = find(uid);
    if (!_game.pilot.docked || _game.busy() || uid == _game.pilot.ship || !ship || _game.refused(sell_refusal(uid)))
        return;
    // Taken now, because `lose` destroys the record and the last message still needs the name.
    const std::string name = label(*ship);

    // Everything aboard is moved out before the record goes. An empty entry in the fitting is a
    // free slot and adds nothing.
    for (const ItemCounts* store : {&ship->cargo_ore, &ship->cargo_items, &ship->drones})
        for (const auto& [id, count] : *store) _game.stores.add(Store::HANGAR, id, count);
    for (const std::string& id : ship->fitting)
        if (!id.empty()) _game.stores.add(Store::HANGAR, id, 1);
    _game.flights->release_all(*ship);

    const long long price = sell_price(*ship);
    _game.account.receive(price, "Sold ship: " + name);
    lose(uid);
    _game.msg(strf("Sold %s for %s. Its modules and drones were moved to your hangar.", name, credits(price)),
              MsgColor::TRADE);
    _game.station_changed();
}

// ---- files

// What lies in the hold of a ship that somebody flies stands with its pilot.
void Ships::to_save(Json& save) const {
    Json& list = save["ships"] = Json::array();
    for (const auto& ship : _all) {
        // The namespace is spelled out because the bare name would find this class's own method.
        Json& saved = list.emplace_back(kt::to_save(*ship));
        const bool flown = ship->uid == _game.pilot.ship;
        // Replaces the drones of the record with those that the drones' manager reports for the
        // flown ship.
        if (flown) saved["drones"] = kt::to_save(_game.drones->with_launched());
        if (flown || _game.fleet->pilot_of(ship->uid))
            for (const char* key : {"cargo_ore", "cargo_items"}) saved.erase(key);
    }
    save["ship_type"] = _game.flown().type; // for programs that know one ship only
    save["fitting"] = _game.flown().fitting;
    save["active_ship"] = _game.pilot.ship;
    save["next_ship_uid"] = next_uid;
    save["hull_history"] = hull_history;
    save["weapon_groups"] = kt::to_save(weapon_groups);
    save["aboard"] = aboard;
}

void Ships::from_save(const Json& save) {
    _all.clear();
    hull_history = {"wren"};
    // A missing or damaged number is brought into range. The limit also leaves room to add 1 to
    // any accepted uid without overflow.
    next_uid = std::clamp(json_int(save, "next_ship_uid"), 1, MOST_UIDS);
    std::set<int> taken;
    std::vector<ShipRecord*> unnumbered;
    // Keeps a uid that is in range and not yet taken, and sets the others aside until all ships
    // are read, so that a new number can't collide with a later one. If the save has 3, 3 and 0
    // with `next_ship_uid` 2, the first keeps 3 and `next_uid` becomes 4; the others then get 4
    // and 5.
    const auto number = [&](ShipRecord& ship) {
        if (ship.uid <= 0 || ship.uid > MOST_UIDS || !taken.insert(ship.uid).second) return unnumbered.push_back(&ship);
        next_uid = std::max(next_uid, ship.uid + 1);
    };
    for (const Json& saved : json_list(save, "ships")) {
        auto ship = ship_from_save(saved);
        if (!ship) continue;
        number(*ship);
        for (ShipRecord& frigate : ship->flight)
            if (!frigate.type.empty()) number(frigate);
        // Only the pointer moves, not the record, so the addresses in `unnumbered` stay good.
        _all.push_back(std::move(ship));
    }
    for (ShipRecord* ship : unnumbered) ship->uid = next_uid++;

    // Falls back on the first ship, and then on one built from the single-ship keys, so there is
    // always a flown ship after loading. An unknown hull or one for NPCs becomes a "wren".
    OwnedShip* ship = find(json_int(save, "active_ship"));
    if (!ship && !_all.empty()) ship = _all.front().get();
    if (!ship) {
        const std::string hull = GameData::current_hull(json_text(save, "ship_type"));
        const bool flyable = GameData::SHIPS.has(hull) && !GameData::SHIPS[hull].npc;
        ship = &add(flyable ? hull : "wren", fit_from_save(json_at(save, "fitting")));
        ship->loc.clear();
    }
    // The flown ship can't lie in a hauler; with a bay set, `place_of` would never find it at a
    // station.
    ship->bay = 0;
    _game.pilot.ship = ship->uid;

    // Old hull names are translated first, and hulls that the game no longer knows are left out.
    for (const Json& hull : json_list(save, "hull_history")) {
        const std::string id = GameData::current_hull(as_text(hull));
        if (GameData::SHIPS.has(id)) hull_history.insert(id);
    }
    for (const auto& owned : _all)
        for (std::string& id : GameData::ship_ancestors(owned->type)) hull_history.insert(std::move(id));

    weapon_groups = groups_from_save(json_at(save, "weapon_groups"));
    aboard = json_flag(save, "aboard", true);
}

} // namespace kt
