/*
 * Moves the pilots who aren't flown between their records and their ships in the world. A pilot in
 * space has a body in `live`; before a body is taken in, its position and condition go to the
 * record, and a spawn builds a new body from there. Docking and undocking with the player rest on
 * these two steps, while a jump only rewrites records. So a jump has to be noted first, then the
 * old system left, which empties `live`, and then the new one entered, which fills it again.
 */
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/station_key.h"
#include "game/death.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/sites/places.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/structures.h"
#include "sim/stargate.h"

// Where the pilots are: in space, at stations, on the way to another system, and at home after a loss.
namespace kt {

// ---- ships come and go

OwnedShip& Fleet::_ship_for(Pilot& pilot) {
    if (OwnedShip* ship = game.ships.find(pilot.ship)) return *ship;
    // A record whose uid finds no ship gets a starter at the pilot's berth, so callers can rely on
    // a ship. The berth is read from the record, which has to name the right place by now.
    OwnedShip& ship = game.ships.add_starter(_berth(pilot));
    pilot.ship = ship.uid;
    return ship;
}

FleetShip& Fleet::_spawn(Pilot& pilot, const Vec3& at) {
    // Ships that are gone are dropped before the rank is taken: with two left and one gone, the
    // new ship gets rank 2, not 3.
    std::erase_if(live, [](const auto& ship) { return !ok(ship); });
    pilot.rank = static_cast<int>(live.size());
    auto& ship = game.star_system.world.add<FleetShip>(*this, pilot.id);
    ship.setup_fleet_ship(pilot, _ship_for(pilot));
    ship.set_position(at);
    live.push_back(ship);
    return ship;
}

// Ships that are dead or have no record are passed over, so those records keep what they last
// held.
void Fleet::_note_live() const {
    for (const FleetShip* ship : live) {
        Pilot* pilot = ok(ship) && !ship->dead ? find(ship->pilot_id) : nullptr;
        if (!pilot) continue;
        pilot->place = ship->position();
        pilot->condition = ShipShares::of(*ship);
    }
}

void Fleet::_take_in(FleetShip& ship) {
    // Has to come before the erase: it reads from `live`, and this ship's last position and
    // condition would be lost.
    _note_live();
    std::erase(live, &ship);
    ship.remove_quietly();
}

// ---- stations

// At the station that the record names, else at another in that system, else at home.
StationKey Fleet::_berth(const Pilot& pilot) const {
    if (game.structures.stands(pilot.here())) return pilot.here();
    // The system's first station will do when the named one doesn't stand.
    if (const SystemDef* system = GameData::SYSTEMS.find(pilot.system); system && system->stations.size() > 0)
        return station_key(pilot.system, system->stations[0]);
    const StationKey home = station_key(pilot.home_system, pilot.home_station);
    // The last resort is the base of a newly made Pilot, which isn't checked.
    return game.structures.stands(home) ? home : Pilot().base();
}

void Fleet::_dock(Pilot& pilot, const SpaceObject& station) {
    pilot.dock_at(station.display_name);
    // These are shares, so 1 is full. Armor and hull damage stays, and a record without a
    // condition has nothing to fill.
    if (pilot.condition) pilot.condition->shield = pilot.condition->cap = 1;
    game.stores.unload(pilot);
}

// Followers warp only to where the player is or goes. They land a little later than the player, who docks or jumps at
// once: nobody is left behind for that.
static bool catches_up(const Ship& ship) { return ship.nav == Nav::WARP_ALIGN || ship.is_warping(); }

void Fleet::_dock_followers(const SpaceObject& station) {
    int docked = 0;
    // Goes over a copy, because `_take_in` erases from `live` inside the loop.
    for (const Ref<FleetShip>& ship : std::vector(live)) {
        Pilot* pilot = ok(ship) && !ship->dead ? find(ship->pilot_id) : nullptr;
        if (!pilot || !pilot->follows()) continue;
        const bool near = distance(ship->position(), station.position()) <= StarSystem::GRID_RANGE;
        // Near the station a follower docks even if its warp is blocked. Farther away it must be
        // aligning or in warp already, with nothing to stop it.
        if (!near && (!catches_up(*ship) || ship->warp_blocked())) continue;
        // Taken in first: this writes the ship's current shares to the record, and `_dock` then
        // fills shield and cap. The other way round, the old shares would overwrite the full ones.
        _take_in(*ship);
        _dock(*pilot, station);
        ++docked;
    }
    if (docked == 0) return;
    note(strf("%s docked with you", counted(docked, "fleet pilot")));
    changed();
    game.goods_changed();
}

void Fleet::_undock_followers() {
    SpaceObject* station = game.star_system.find(_dock_name, ObjectKind::STATION);
    if (!station) return;
    int undocked = 0;
    for (const auto& pilot : others) {
        const bool here = pilot->docked && pilot->system == game.pilot.system && pilot->station == _dock_name;
        if (!here || !pilot->follows()) continue;
        // Unannounced, so that one note and one save after the loop cover the whole group.
        undock_pilot(*pilot, station, false);
        ++undocked;
    }
    if (undocked == 0) return;
    note(strf("%s undocked with you", counted(undocked, "fleet pilot")));
    game.save();
}

void Fleet::undock(int id) {
    if (Pilot* pilot = find(id)) undock_pilot(*pilot);
}

void Fleet::undock_pilot(Pilot& pilot, SpaceObject* station, bool announce) {
    // Only the player's system has bodies in space, so a pilot docked elsewhere stays docked.
    if (!pilot.docked || pilot.system != game.pilot.system) return;
    if (!station) station = game.star_system.find(pilot.station, ObjectKind::STATION);
    // The station has to be found before `docked` is cleared, or the pilot would be neither docked
    // nor in a ship.
    if (!station) return;
    pilot.docked = false;
    const Vec3 out = -station->forward();
    // The ship appears 70 off the station's surface, with a scatter that keeps pilots who undock
    // together apart. At a station of radius 200 that is 270 from the centre, before the scatter.
    FleetShip& ship =
        _spawn(pilot, station->position() + out * (station->radius + 70) + dice().flat_direction(0.3) * 25.0);
    ship.set_orientation(look_along(out));
    ship.velocity = out * (0.6 * ship.max_speed());
    changed();
    if (!announce) return;
    note(strf("%s undocked from %s", pilot_name(pilot), station->display_name));
    game.save_goods(); // their ship is no longer here
}

void Fleet::leave_station(const std::string& system, const std::string& station) {
    // Being docked here and living here are checked apart, since a pilot may do one without the
    // other. System and station of the home change together, so they still name one place.
    for (const auto& pilot : others) {
        if (pilot->docked && pilot->system == system && pilot->station == station) undock_pilot(*pilot);
        if (pilot->home_system != system || pilot->home_station != station) continue;
        pilot->home_system = Pilot().home_system;
        pilot->home_station = Pilot().home_station;
    }
}

// ---- other systems

void Fleet::jump_followers(const std::string& to, const std::string& from) {
    int jumped = 0;
    for (const FleetShip* ship : live) {
        Pilot* pilot = ok(ship) && !ship->dead ? find(ship->pilot_id) : nullptr;
        if (!pilot || !pilot->follows() || !ok(game.player)) continue;
        const bool near = distance(ship->position(), game.player->position()) <= StarSystem::GRID_RANGE;
        if (!near && !catches_up(*ship)) continue;
        // Unlike docking, a jump leaves a blocked ship behind even when it is near. The check
        // comes after the range check, so only those who would have come are reported.
        if (ship->warp_blocked()) {
            note(strf("%s is warp disrupted and stays behind in %s", pilot_name(*pilot), from), MsgColor::WARNING);
            continue;
        }
        // Only the record changes here. The body stays in the old system until `on_leave_system`
        // removes it, and `came_from` later puts the pilot at the gate.
        pilot->system = to;
        pilot->came_from = from;
        ++jumped;
    }
    if (jumped > 0) note(strf("%s %s with you", counted(jumped, "fleet pilot"), jumped == 1 ? "jumps" : "jump"));
}

void Fleet::on_leave_system() {
    // Before the bodies go, as they hold the latest positions. Pilots who jump get a place from
    // the old system noted too, but their `came_from` overrules it on arrival.
    _note_live();
    for (FleetShip* ship : live)
        if (ok(ship)) ship->remove_quietly();
    live.clear();
}

Vec3 Fleet::_place(const std::optional<Vec3>& last, const std::string& from) const {
    // Who came through a gate starts near the one that leads back, 120 to 260 off its surface:
    // with a gate of radius 50, that is 170 to 310 from its centre.
    if (const SpaceObject* gate = from.empty() ? nullptr : game.star_system.gate_to(from)) {
        const Vec3 way = dice().flat_direction(0.2);
        const double away = dice().range(120, 260);
        return gate->position() + way * (gate->radius + away);
    }
    const bool gone = last && is_far(*last) && !in_raid; // the arena that was there
    // With `from` set but no gate back, the noted place belongs to another system, so it doesn't
    // count. Then a spot beside a station or gate is taken, or the origin if there is neither.
    if (last && from.empty() && !gone) return *last;
    const SpaceObject* place = game.star_system.first(ObjectKind::STATION);
    if (!place) place = game.star_system.first(ObjectKind::GATE);
    return place ? beside(*place) : Vec3(0);
}

void Fleet::on_enter_system(const std::string& system) {
    // `came_from` is used up by the spawn, so the next time this system is entered, the noted
    // place counts again.
    for (const auto& pilot : others)
        if (!pilot->docked && pilot->system == system)
            _spawn(*pilot, _place(pilot->place, std::exchange(pilot->came_from, "")));
    changed();
}

void Fleet::start() {
    // Moved out of the record, since the flown pilot's place is told by the ship itself.
    const auto place = std::exchange(game.pilot.place, std::nullopt);
    const bool flew = place && !is_far(*place); // an arena isn't there any more
    if (flew && ok(game.player)) game.player->set_position(*place);
    // Starts from the present state, so that being docked already doesn't pass for a change that
    // followers should copy.
    _remember_dock();
}

void Fleet::_remember_dock() {
    _was_docked = game.is_docked();
    _dock_name = game.pilot.station;
}

// ---- a pilot's ship is lost

void Fleet::on_ship_lost(FleetShip& ship) {
    // Leaves the list before anything else, so no later step notes the wreck's position or
    // condition in the record.
    std::erase(live, &ship);
    Pilot* pilot = find(ship.pilot_id);
    if (!pilot) return;
    const SpaceGame::ActionClaim claim(game);
    // Type and contents are read before `lose`, which ends the ship's record that `lost` points
    // to.
    const OwnedShip* lost = game.ships.find(pilot->ship);
    const std::string hull = lost ? lost->type : "wren", also = also_lost(game, pilot->ship);
    game.ships.lose(pilot->ship);

    // Two steps: the first moves the record home, and the second has `_berth` check from there
    // whether that station stands, and pick another if it doesn't.
    pilot->go_to(station_key(pilot->home_system, pilot->home_station));
    pilot->go_to(_berth(*pilot));
    pilot->docked = true;
    pilot->ship = 0;
    // Place and condition belonged to the lost ship; kept, they would pass its damage on to the
    // new one.
    pilot->place.reset();
    pilot->condition.reset();
    pilot->mode = FleetMode::FOLLOW;
    // After the move and the cleared uid, so that the starter is added where the pilot wakes up.
    _ship_for(*pilot);

    const std::string name = pilot_name(*pilot);
    note(strf("%s's %s was destroyed! They wake up in a fresh %s at %s.%s", name, GameData::item_name(hull),
              GameData::item_name("wren"), pilot->station, also),
         {1.0, 0.3, 0.25});
    // Paid for the hull that was lost, not for the new one; a payout of zero makes no entry.
    if (const long long payout = insurance(hull); payout > 0)
        game.account.receive(payout, strf("Insurance payout (%s)", name));
    changed();
    game.save_goods(); // their ship is another one
}

} // namespace kt
