/*
 * Moves frigates between the pilot's owned ships and the slots of a carrier, and looks after their
 * fits and damage there. A slot is a record whose uid is 0 when it is empty. Loading moves a
 * record out of an owned ship and removes that ship, and _park goes the other way. Loading,
 * unloading and repairing need a dock and end in station_changed. Whatever works with a frigate's
 * modules goes through fit_of first, which trims the saved fit to the hull.
 */
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/fitting/workbench.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_msg.h"
#include "game/fleet/flight_frigate.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"

// The frigates on the flight deck, while the carrier is docked.
namespace kt {

int Flights::slots() const { return GameData::flight_slots(game.flown().type); }

// Only grows the list, so records beyond the hull's slot count are kept. Growing may move the
// records, so don't hold a pointer to one from before the first call.
std::vector<ShipRecord>& Flights::hangar_of(OwnedShip& ship) {
    const auto slots = static_cast<size_t>(GameData::flight_slots(ship.type));
    if (ship.flight.size() < slots) ship.flight.resize(slots);
    return ship.flight;
}

std::vector<ShipRecord>& Flights::hangar() const { return hangar_of(game.flown()); }

const ShipRecord* Flights::entry(int slot) const {
    const auto& frigates = hangar();
    return slot >= 0 && slot < std::ssize(frigates) && frigates[slot].uid ? &frigates[slot] : nullptr;
}

std::string Flights::entry_label(const ShipRecord& frigate) {
    return strf("%s #%d", GameData::item_name(frigate.type), frigate.uid);
}

int Flights::stored_count(const OwnedShip& ship) {
    return static_cast<int>(std::ranges::count_if(ship.flight, [](const ShipRecord& frigate) { return frigate.uid; }));
}

int Flights::stored_count() const { return stored_count(game.flown()); }

// ---- in and out

bool Flights::_may_load(const OwnedShip& ship) const {
    // The flown ship is the carrier itself and can't go into its own hangar. An empty flown_by
    // means that no other pilot of the fleet has the ship.
    return ship.uid != game.pilot.ship && GameData::flight_ok(ship.type) && game.ships.is_here(ship) &&
           game.fleet->flown_by(ship.uid).empty();
}

std::vector<OwnedShip*> Flights::candidates() const {
    std::vector<OwnedShip*> frigates;
    for (const auto& ship : game.ships)
        if (_may_load(*ship)) frigates.push_back(ship.get());
    return frigates;
}

// A filled slot is swapped: the new frigate goes in first, then the old one is parked as an owned
// ship.
void Flights::load_frigate(int slot, int ship_uid) {
    if (!game.is_docked()) return game.msg("Dock to load frigates into the flight hangar", MsgColor::WARNING);
    OwnedShip* ship = game.ships.find(ship_uid);
    if (slot < 0 || slot >= std::ssize(hangar()) || !ship || !_may_load(*ship)) return;
    // Only the ShipRecord part goes into the slot; the OwnedShip around it is removed next. After
    // that `ship` dangles, which is why the message reads the label from the slot.
    ShipRecord before = std::exchange(hangar()[slot], std::move(static_cast<ShipRecord&>(*ship)));
    game.ships.remove(ship_uid);
    if (before.uid) _park(std::move(before));
    game.msg(strf("%s loaded into flight slot %d", entry_label(hangar()[slot]), slot + 1), FleetColor::HANGAR);
    game.station_changed();
}

void Flights::unload_frigate(int slot) {
    if (!game.is_docked()) return game.msg("Dock to unload frigates from the flight hangar", MsgColor::WARNING);
    if (!entry(slot)) return;
    ShipRecord frigate = std::exchange(hangar()[slot], {});
    // Made before the move, which may leave the record without its type.
    const std::string label = entry_label(frigate);
    _park(std::move(frigate));
    game.msg(strf("%s moved to your ship hangar", label), FleetColor::HANGAR);
    game.station_changed();
}

// The list is taken out of the carrier before the first frigate is parked, so the carrier ends
// with no flight entries. There is no dock check, message or station_changed in here.
void Flights::release_all(OwnedShip& carrier) {
    for (ShipRecord& frigate : std::exchange(carrier.flight, {}))
        if (frigate.uid) _park(std::move(frigate));
}

// The frigate keeps its uid unless an owned ship has it already. Say frigate 7 is parked and the
// added ship gets 12: with no other ship 7 the record makes it 7 again, otherwise the frigate
// becomes 12.
void Flights::_park(ShipRecord frigate) {
    OwnedShip& ship = game.ships.add(frigate.type);
    if (game.ships.find(frigate.uid)) frigate.uid = ship.uid;
    static_cast<ShipRecord&>(ship) = std::move(frigate);
}

// ---- fits and repairs

const Fit& Flights::fit_of(int slot) {
    // The slot must be filled. The fit is rebuilt at the layout's length, and modules that don't
    // match go to the item hangar: with 5 slots and 7 saved modules, the last two always do. A
    // second call finds nothing more to move.
    ShipRecord& frigate = hangar()[slot];
    const std::vector<Slot> layout = GameData::slot_layout(frigate.type);
    const Fit old = std::exchange(frigate.fitting, Fit(layout.size()));
    for (size_t i = 0; i < old.size(); ++i) {
        if (!GameData::is_module(old[i])) continue;
        // The length test comes first, as layout[i] may not exist for a longer old fit.
        const bool fits = i < layout.size() && layout[i] == GameData::module_slot(old[i]) &&
                          GameData::module_fits_hull(old[i], frigate.type);
        if (fits)
            frigate.fitting[i] = old[i];
        else
            ++game.stores.hangar()[old[i]];
    }
    return frigate.fitting;
}

Workbench Flights::workbench(int slot) {
    // Called for its effect alone: the record has to match the hull before the workbench gets it.
    fit_of(slot);
    return {game, hangar()[slot]};
}

Ship* Flights::stat_ship(int slot) {
    // Dropped even when the slot turns out empty, so a pointer from an earlier call is dead either
    // way.
    _stat_ship.reset();
    if (!entry(slot)) return nullptr;
    _stat_ship = std::make_unique<FlightFrigate>(*this);
    _stat_ship->configure(entry(slot)->type, fit_of(slot), game.flown().type);
    return _stat_ship.get();
}

// Armor and hull are shares from 0 to 1, and no value means whole. Armor at 0.75 of 400 and hull
// at 0.5 of 200 miss 100 points each, so the price is 400 credits.
long long Flights::repair_cost() const {
    constexpr double PRICE = 2; // credits a hit point
    double missing = 0;
    for (const ShipRecord& frigate : hangar()) {
        if (!frigate.uid) continue;
        const HullDef& hull = GameData::SHIPS[frigate.type];
        missing += (1 - frigate.armor.value_or(1)) * hull.armor + (1 - frigate.hull.value_or(1)) * hull.hull;
    }
    return to_int64(PRICE * missing);
}

void Flights::repair_all() {
    const long long cost = repair_cost();
    if (cost <= 0 || !game.is_docked() || game.refused(game.account.refusal(cost))) return;
    game.account.pay(cost, "Repairs (flight)");
    for (ShipRecord& frigate : hangar()) {
        // No value counts as undamaged, so repair_cost is 0 from here on. The cost had to be
        // worked out before this.
        frigate.armor.reset();
        frigate.hull.reset();
    }
    game.msg(strf("Flight repaired for %s", credits(cost)), MsgColor::TRADE);
    game.station_changed();
}

} // namespace kt
