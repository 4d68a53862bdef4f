/*
 * Keeps the records of the player's ships and turns the flown one into a body in space. A record's
 * place comes from one of several sources: the hauler carrying it, the pilot flying it, or its own
 * loc when it is parked, and ship_loc puts them in order. Changing ships saves the old hull's
 * damage, switches pilot.ship, builds the new body and puts the recorded damage on it. pilot.ship
 * must name an existing record throughout, because flown() follows it without a check.
 */
#include "engine/base/text.h"
#include "game/core/camera_rig.h"
#include "game/core/refusals.h"
#include "game/core/station_key.h"
#include "game/fitting/slots.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/pilot.h"
#include "sim/ship.h"

// The player's ships: where they are, who sits in which, and what is fitted in the flown one.
namespace kt {

static constexpr int MAX_NAME = 32;

// ---- places

ItemCounts& SpaceGame::hangar_at(std::string_view loc) {
    // The lookup comes first so that a key is built only for a place that has no hangar yet; such
    // a place gets an empty one.
    const auto found = hangars.find(loc);
    return found == hangars.end() ? hangars[StationKey(loc)] : found->second;
}

// Calling hangar_at for its side effect makes sure the base has a hangar entry, even an empty one.
void SpaceGame::_sync_hangar() {
    hangar_loc = pilot.base();
    hangar_at(hangar_loc);
}

// Lists the places other than the current station where the player has items or ships, sorted by
// key. The entries point into hangars and ships, so they hold only until those change.
std::vector<ElsewhereEntry> SpaceGame::elsewhere() {
    static const ItemCounts NOTHING;
    std::map<StationKey, ElsewhereEntry> places;
    // In space this stays empty, so no station is left out of the list.
    const StationKey here = pilot.docked ? pilot.here() : "";
    for (const auto& [loc, items] : hangars)
        if (loc != here && !items.empty()) places[loc].items = &items;
    for (const auto& ship : ships) {
        // The flown ship is skipped, and so are ships in a bay or in space with another pilot,
        // since ship_loc gives an empty key for them.
        const StationKey loc = ship->uid == pilot.ship ? "" : ship_loc(*ship);
        if (!loc.empty() && loc != here) places[loc].ships.push_back(ship.get());
    }
    std::vector<ElsewhereEntry> list;
    // A place with ships but no items points to the shared empty NOTHING, so readers never meet a
    // null items pointer. It is static because the list outlives this call.
    for (auto& [loc, place] : places)
        list.push_back({loc, place.items ? place.items : &NOTHING, std::move(place.ships)});
    return list;
}

// ---- records

OwnedShip& SpaceGame::add_ship_instance(std::string_view type, const Fit& fit, const StationKey& loc) {
    auto ship = std::make_unique<OwnedShip>();
    ship->uid = next_ship_uid++;
    ship->type = type;
    ship->fitting = fit;
    ship->loc = loc.empty() ? pilot.base() : loc;
    hull_history.emplace(type);
    // Records are held by unique_ptr, so pointers and references to a ship stay good when the list
    // grows and end only when that ship is erased.
    return *ships.emplace_back(std::move(ship));
}

OwnedShip* SpaceGame::find_ship(int uid) const {
    const auto found = std::ranges::find(ships, uid, [](const auto& ship) { return ship->uid; });
    return found == ships.end() ? nullptr : found->get();
}

// An unnamed ship shows its hull and uid, such as "Hull #7", and a named one shows "Name (Hull)".
std::string SpaceGame::ship_label(const ShipRecord& ship) {
    const std::string hull = GameData::item_name(ship.type);
    return ship.name.empty() ? strf("%s #%d", hull, ship.uid) : strf("%s (%s)", ship.name, hull);
}

void SpaceGame::rename_ship(int uid, std::string_view name) {
    OwnedShip* ship = find_ship(uid);
    if (!ship) return;
    // Names stand in messages, where a brace would begin the picture of a key.
    ship->name = first_chars(trimmed(replaced(std::string(name), "{", "")), MAX_NAME);
    _station_changed();
}

int SpaceGame::fitted_count(const Fit& fit) {
    return static_cast<int>(std::ranges::count_if(fit, [](const std::string& id) { return !id.empty(); }));
}

OwnedShip& SpaceGame::flown() const { return *find_ship(pilot.ship); }

// Ships carried in the bays of the lost one go with it. The test for a nonzero uid matters because
// bay 0 means not carried: without it, uid 0 would erase each ship outside a bay.
void SpaceGame::_lose_ship(int uid) {
    std::erase_if(ships, [uid](const auto& ship) { return ship->uid == uid || (uid && ship->bay == uid); });
}

// ---- where they are

StationKey SpaceGame::ship_loc(const OwnedShip& ship) const {
    // The order of these tests is the rule: a carried ship has no station of its own, and a ship
    // with a pilot is where the pilot is. The stored loc counts only for a parked ship, and an
    // empty key means in a bay or in space.
    if (ship.bay) return "";
    if (ship.uid == pilot.ship) return pilot.docked ? pilot.here() : "";
    const Pilot* other = fleet->pilot_of(ship.uid);
    if (!other) return ship.loc;
    return other->docked ? other->here() : "";
}

bool SpaceGame::ship_here(const OwnedShip& ship) const { return pilot.docked && ship_loc(ship) == pilot.here(); }

std::vector<OwnedShip*> SpaceGame::ships_here() const {
    std::vector<OwnedShip*> here;
    for (const auto& ship : ships)
        if (ship_here(*ship)) here.push_back(ship.get());
    return here;
}

std::string SpaceGame::ship_where(const OwnedShip& ship) const {
    if (ship.uid == pilot.ship)
        return pilot.docked ? strf("docked at %s (you're flying it)", pilot.station) : "in space (you're flying it)";
    if (ship.bay) {
        const OwnedShip* hauler = find_ship(ship.bay);
        return "in the ship bay of " + (hauler ? ship_label(*hauler) : "a hauler");
    }
    // For a ship in neither of the cases above, an empty key means that its pilot is in space or
    // that no place is recorded.
    const StationKey loc = ship_loc(ship);
    if (!loc.empty()) return strf("at %s (%s)", station_of(loc), system_of(loc));
    const Pilot* other = fleet->pilot_of(ship.uid);
    return other ? "in space in " + other->system : "somewhere unknown";
}

// ---- ship bays

std::vector<OwnedShip*> SpaceGame::bay_ships(int hauler) const {
    // Pass a real hauler's uid: 0 would match the ships that are not in a bay.
    std::vector<OwnedShip*> carried;
    for (const auto& ship : ships)
        if (ship->bay == hauler) carried.push_back(ship.get());
    return carried;
}

// Gives the first reason against loading, or an empty string when there is none. The null test has
// to stay first, as the later ones read both records.
std::string SpaceGame::bay_refusal(const OwnedShip* ship, const OwnedShip* hauler) const {
    if (!ship || !hauler || ship == hauler) return "Pick a ship and a hauler";
    const std::string name = ship_label(*ship), carrier = ship_label(*hauler);
    const int bays = GameData::ship_bays(hauler->type);
    if (bays <= 0) return carrier + " has no ship bays";
    if (!pilot.docked) return "Dock to load ships into ship bays";
    if (!ship_here(*hauler)) return carrier + " isn't at this station";
    if (!ship_here(*ship) || ship->uid == pilot.ship)
        return name + " must be parked in this station's ship hangar (not the ship you fly)";
    // A ship flown by another docked pilot also counts as being here, so ship_here alone would let
    // it through.
    if (!fleet->flown_by(ship->uid).empty()) return "Another of your pilots is flying " + name;
    // Together with the check that the hauler is here, which a carried ship fails, this keeps bays
    // one level deep.
    if (!bay_ships(ship->uid).empty()) return strf("Unload %s's own ship bays first", name);
    if (std::ranges::any_of(ship->flight, &ShipRecord::uid)) return strf("Unload %s's flight hangar first", name);
    const int size = GameData::ship_bay_size(hauler->type);
    if (GameData::hull_size(ship->type) > size)
        return strf("%s only carries %s-size ships or smaller", carrier, to_lower(GameData::LICENSE_SIZES[size]));
    if (static_cast<int>(bay_ships(hauler->uid).size()) >= bays)
        return strf("%s's %d ship bays are full", carrier, bays);
    return "";
}

bool SpaceGame::load_ship_bay(int uid, int hauler_uid) {
    OwnedShip* ship = find_ship(uid);
    const OwnedShip* hauler = find_ship(hauler_uid);
    if (refused(bay_refusal(ship, hauler))) return false;
    // A carried ship has its bay set and its loc empty; unload_ship_bay reverses both.
    ship->loc.clear();
    ship->bay = hauler_uid;
    // The count is taken after the bay is set, so it includes this ship: the second one loaded
    // into four bays reads 2/4.
    msg(strf("%s loaded into %s's ship bays (%d/%d)", ship_label(*ship), ship_label(*hauler),
             bay_ships(hauler_uid).size(), GameData::ship_bays(hauler->type)),
        MsgColor::INFO);
    _station_changed();
    return true;
}

bool SpaceGame::unload_ship_bay(int uid) {
    OwnedShip* ship = find_ship(uid);
    if (!ship || !ship->bay || refused(unload_bay_refusal(*this, uid))) return false;
    ship->bay = 0;
    ship->loc = pilot.here();
    msg(strf("%s unloaded into the ship hangar at %s", ship_label(*ship), pilot.station), MsgColor::INFO);
    _station_changed();
    return true;
}

// ---- the flown ship

void SpaceGame::create_player_ship() {
    // The fitting is put in order first, because the body is set up from it.
    normalize_fitting();
    if (player && !player->removed) player->vanish();
    auto& body = world->add<Ship>();
    body.is_player = true;
    body.setup(flown().type, ShipFaction::PLAYER, flown().fitting);
    body.display_name = "Your " + GameData::item_name(flown().type);
    body.died.connect(this, [this](Ship& dead, Ship* killer) { on_ship_died(dead, killer); });
    // The player reference must point to the new body before _watch_ship reads its radius and aims
    // the camera at it.
    player = body;
    _watch_ship();
    events.ship_changed();
}

void SpaceGame::_watch_ship() {
    camera_rig->target = player;
    camera_rig->set_distance(7 * player->radius);
}

// Makes the flown ship's fitting match its hull's slot layout without losing a module. Modules
// already in a slot of the right kind stay, displaced ones take a free slot, and what is left over
// or doesn't fit the hull goes to the hangar. Ids that are not modules are dropped.
void SpaceGame::normalize_fitting() {
    OwnedShip& ship = flown();
    const std::vector<Slot> layout = GameData::slot_layout(ship.type);
    const Fit old = std::exchange(ship.fitting, Fit(layout.size()));
    std::vector<std::string> homeless;
    for (size_t i = 0; i < old.size(); ++i) {
        if (!GameData::is_module(old[i])) continue;
        if (!GameData::module_fits_hull(old[i], ship.type))
            ++hangar()[old[i]];
        else if (i < layout.size() && layout[i] == GameData::module_slot(old[i]))
            ship.fitting[i] = old[i];
        else
            homeless.push_back(old[i]);
    }
    // This second pass waits until the well-placed modules are back. Each one set here also fills
    // its slot for the next call of free_slot_for, which reads the same fitting.
    for (const std::string& id : homeless) {
        const int slot = free_slot_for(id);
        if (slot >= 0)
            ship.fitting[slot] = id;
        else
            ++hangar()[id];
    }
}

int SpaceGame::free_slot_for(std::string_view module) const { return free_slot(flown().type, flown().fitting, module); }

// Damage is recorded as shares between 0 and 1, not as points, so wear_damage can apply it to
// whatever maximum the rebuilt body has.
void SpaceGame::note_damage() {
    if (!player || player->removed) return;
    const ShipShares left = ShipShares::of(*player);
    flown().armor = clamp01(left.armor);
    flown().hull = clamp01(left.hull);
}

// A ship without recorded damage counts as whole. The hull gets at least 1 point, so a recorded
// share of 0 does not bring up a body with no hull left.
void SpaceGame::wear_damage() {
    player->armor = player->max_armor * clamp01(flown().armor.value_or(1));
    player->hull = std::max(1.0, player->max_hull * clamp01(flown().hull.value_or(1)));
}

// ---- changing ships

void SpaceGame::board_ship(int uid) {
    if (uid == pilot.ship) return board_active();
    OwnedShip* ship = find_ship(uid);
    if (!pilot.docked || busy() || !ship || refused(board_refusal(*this, uid))) return;

    // Both lines must run before pilot.ship changes, because flown() still means the ship being
    // left.
    note_damage();
    flown().loc = pilot.here();
    pilot.ship = uid;
    create_player_ship();
    // The new body was just set up from its record, so its old damage is put on now.
    wear_damage();

    player->set_visible(false);
    if (ok(docked_station)) {
        player->set_position(docked_station->position());
        camera_rig->target = docked_station;
    }
    // Replaces the closer view that create_player_ship has just set through _watch_ship.
    camera_rig->set_distance(std::max(DOCKED_VIEW, 30 * player->radius));
    // Cleared so that board_active doesn't return early; it then reports the boarding and signals
    // the change.
    aboard = false;
    board_active();
}

void SpaceGame::leave_ship() {
    if (!pilot.docked || busy() || !aboard) return;
    aboard = false;
    msg(strf("You step out of your %s onto the dock.", ship_label(flown())), MsgColor::INFO);
    _station_changed();
}

void SpaceGame::board_active() {
    if (!pilot.docked || busy() || aboard) return;
    aboard = true;
    msg(strf("You board your %s.", ship_label(flown())), MsgColor::INFO);
    _station_changed();
}

// ---- selling

long long SpaceGame::ship_sell_price(const OwnedShip& ship) const { return GameData::SHIPS[ship.type].price / 2; }

void SpaceGame::sell_ship(int uid) {
    OwnedShip* ship = find_ship(uid);
    if (!pilot.docked || busy() || uid == pilot.ship || !ship || refused(sell_ship_refusal(*this, uid))) return;
    // The label is kept for the messages after _lose_ship, when the record and the ship pointer
    // are gone.
    const std::string label = ship_label(*ship);

    // Cargo, drones and fitted modules are moved out while the record still exists.
    for (const ItemCounts* store : {&ship->cargo_ore, &ship->cargo_items, &ship->drones})
        for (const auto& [id, count] : *store) inv_add("hangar", id, count);
    for (const std::string& id : ship->fitting)
        if (!id.empty()) inv_add("hangar", id, 1);
    flights->release_all(*ship);

    const long long price = ship_sell_price(*ship);
    tx(price, "Sold ship: " + label);
    _lose_ship(uid);
    weapon_groups.erase(uid);
    msg(strf("Sold %s for %s CR. Its modules and drones were moved to your hangar.", label, GameData::fmt_num(price)),
        MsgColor::TRADE);
    _station_changed();
}

} // namespace kt
