/*
 * Moves the player between dock, open space and other systems, and leads the autopilot along the
 * route. Both ways of docking tie the ship up first and then show the station; undocking puts the
 * ship outside and then places it. A change of system is a coroutine that keeps the game busy
 * while the view is covered, and swaps the system in between. Arrival computes the route anew, and
 * update() reads it to queue the jump through the next gate.
 */
#include "game/travel.h"

#include <cmath>

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "galaxy/routes.h"
#include "game/charges.h"
#include "game/core/camera_rig.h"
#include "game/core/jump_drive.h"
#include "game/core/station_key.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "sim/ship.h"
#include "sim/stargate.h"

namespace kt {

// The player's ship must exist here: _tie_up() and change_system() test it with ok() before they
// let this run.
void Travel::calm_ship() {
    Ship& ship = *_game.player;
    ship.abort_warp();
    ship.stop();
    ship.velocity = Vec3(0);
    ship.unlock_all();
}

// The ship is docked now, and idle.
void Travel::_tie_up(SpaceObject& station) {
    // The pilot is docked before base() is read, so that the flown ship is filed under this
    // station and not the previous one.
    _game.ships.aboard = true;
    docked_at = station;
    _game.pilot.dock_at(station.display_name);
    _game.flown().loc = _game.pilot.base();
    _game.ship_orders.drop();
    _game.drones->scoop_all("docking");
    // Without a ship in space the docking still counts; just the steps that touch the ship itself
    // are left out.
    if (!ok(_game.player)) return;
    calm_ship();
    Ship& ship = *_game.player;
    for (ModuleState& module : ship.modules) ship.switch_off(module);
    ship.ewar.clear();
    ship.corrosion.clear();
    ship.set_visible(false);
    ship.set_position(station.position());
}

void Travel::_show_dock(SpaceObject& station) {
    // Runs before the event, so that whoever listens to it finds the rescued goods and ships
    // already here.
    _fetch_stranded();
    _game.camera_rig->target = station;
    _game.camera_rig->set_distance(DOCKED_VIEW);
    _game.events.docked(true);
}

void Travel::stay_docked(SpaceObject& station) {
    _tie_up(station);
    _show_dock(station);
    _game.save();
}

void Travel::dock(SpaceObject& station, bool announce) {
    _tie_up(station);
    // unload() has to stand first in the condition: behind announce it would be skipped on a
    // silent docking.
    if (_game.stores.unload(_game.pilot) && announce) _game.msg("Cargo items moved to your hangar");
    _show_dock(station);
    if (announce) _game.msg(strf("Docked at %s", _game.pilot.station), MsgColor::INFO);
    _game.save();
}

// Treats a place as gone when it belongs to the current system but no station of that name is
// found there. Goods, parked ships and industry jobs are moved to the pilot's station, so
// _tie_up() must have set that before. Places in other systems are left alone, as their stations
// can't be looked up from here.
void Travel::_fetch_stranded() {
    std::set<std::string> gone;
    // This test also notes the name for the message. It therefore comes last in each condition
    // below, or an empty hangar would get its station mentioned.
    const auto is_stranded = [&](const StationKey& loc) {
        const std::string_view station = station_of(loc);
        if (system_of(loc) != _game.pilot.system || _game.star_system.find(station, ObjectKind::STATION)) return false;
        gone.emplace(station);
        return true;
    };
    // The goods are summed apart first, because hangar() may add an entry to the very container
    // that erase_if is walking. 5 units at one lost station and 7 at another arrive as 12.
    ItemCounts goods;
    std::erase_if(_game.stores.hangars, [&](const auto& place) {
        if (place.second.empty() || !is_stranded(place.first)) return false;
        for (const auto& [item, count] : place.second) goods[item] += count;
        return true;
    });
    for (const auto& [item, count] : goods) _game.stores.hangar()[item] += count;
    // A ship that a fleet pilot flies keeps its place, even if that is gone.
    for (const auto& ship : _game.ships)
        if (!ship->loc.empty() && _game.fleet->flown_by(ship->uid).empty() && is_stranded(ship->loc))
            ship->loc = _game.pilot.base();
    // The job's system needs no change, since a stranded place is by definition in the pilot's
    // current system.
    for (IndustryJob& job : _game.industry.jobs)
        if (!job.place.empty() && is_stranded(station_key(job.system, job.place))) job.place = _game.pilot.station;
    if (gone.empty()) return;
    _game.msg(strf("What you had at %s, now gone, was brought to %s.",
                   joined(std::vector(gone.begin(), gone.end()), ", "), _game.pilot.station),
              MsgColor::INFO);
}

// The pilot's station name is left as it is, and undock() still reads it for its message. The
// docked state is cleared before the event goes out, so listeners already find the ship in space.
void Travel::into_space() {
    _game.ships.board_flown();
    _game.ships.aboard = true;
    _game.pilot.docked = false;
    docked_at = nullptr;
    _game.player->set_visible(true);
    _game.ships.watch();
    _game.events.docked(false);
}

Refusal Travel::undock_refusal() const {
    if (!_game.is_docked()) return "You are in space";
    return _game.busy() || !ok(_game.player) ? "Not now: wait until you have arrived" : "";
}

void Travel::undock() {
    if (undock_refusal()) return;
    const SpaceGame::ActionClaim claim(_game);
    // Must be read before into_space(), which sets docked_at to null. If the station has vanished,
    // the first one in the system stands in; with none at all the ship stays where it is.
    const SpaceObject* station = ok(docked_at) ? docked_at.get() : _game.star_system.first(ObjectKind::STATION);
    into_space();
    Ship& ship = *_game.player;
    ship.speed_fraction = 1;
    if (station) {
        const Vec3 out = -station->forward();
        // Places the ship 60 beyond the station's radius and 10 below its centre line: at a radius
        // of 200 it starts 260 out.
        ship.set_position(station->position() + out * (station->radius + 60) - UP * 10.0);
        ship.set_orientation(look_along(out));
        ship.velocity = out * ship.max_speed() * 0.8;
        ship.nav = Nav::FREE;
        ship.free_dir = out;
        _game.camera_rig->stand_beside(out);
    }
    _game.msg(strf("Undocked from %s", _game.pilot.station));
    _game.charges.warn_of_those_ashore();
    _game.save();
}

// ---- to another system

void Travel::jump(Stargate& gate) { change_system(_game, gate.destination, true); }

// The name is taken by value because the coroutine outlives the call: jump() passes the
// destination of a gate that belongs to the system being left.
Task Travel::change_system(SpaceGame& game, std::string system, bool by_gate) {
    if (game.busy()) co_return;
    // Lives in the coroutine's frame, so the game stays busy across both waits and a second call
    // returns at once. It is released on the early return too.
    const SpaceGame::BusyClaim claim(game);
    game.msg(strf(by_gate ? "Jumping to %s..." : "Jump drive engaged: %s...", system), MsgColor::INFO);
    co_await game.cover(1, 0.45);
    const bool jumps = ok(game.player); // it may have been destroyed meanwhile
    if (jumps) game.travel._arrive(system, by_gate);
    co_await game.cover(0, 0.7);
    // Checked after the cover is lifted, or the view would stay covered when the ship was lost.
    if (!jumps) co_return;

    game.msg(strf("Entered %s (security %.1f)", game.pilot.system, game.star_system.security()),
             GameData::sec_color(game.star_system.security()));
    if (game.star_system.security() < 0.5)
        game.msg("Warning: low-security space. Pirates are active here.", MsgColor::ERROR);
    game.save();
}

void Travel::_arrive(const std::string& system, bool by_gate) {
    // A copy, because pilot.system names the new system after enter(), while the gate back is
    // looked up by the old one.
    const std::string from = _game.pilot.system;
    _game.drones->scoop_all("jump");
    calm_ship();
    _game.player->ewar.clear();
    if (by_gate)
        _game.fleet->jump_followers(system, from);
    else if (_game.fleet->any_in_space())
        _game.msg(strf("Fleet pilots can't follow a jump drive; they stay in %s", from), MsgColor::WARNING);

    _game.star_system.enter(system);
    if (!by_gate) {
        _game.player->set_position(_game.jump->arrival_point());
    } else if (const SpaceObject* gate = _game.star_system.gate_to(from)) {
        // The arrival gate is the one that leads back. The ship appears 150 beyond its radius in a
        // random, nearly flat direction, so arrivals don't all land on one point.
        _game.player->set_position(gate->position() + dice().flat_direction(0.2) * (gate->radius + 150));
        _game.camera_rig->show(*gate, _game.player->position());
    }
    _game.camera_rig->target = _game.player;
    // Needs the new system in pilot.system, so it can't move above enter().
    if (renew_route()) _game.msg("You have arrived at your destination", MsgColor::DESTINATION);
}

// ---- the way to the destination

void Travel::update() {
    if (!autopilot) return;
    // The route includes the current system, so fewer than two entries means there is no further
    // gate to fly to.
    if (route.size() < 2) {
        autopilot = false;
        return;
    }
    // A pending order or a warp under way is left to finish; without this the jump order would be
    // given anew on each update.
    const bool on_its_way = _game.player->nav == Nav::WARP_ALIGN || _game.player->nav == Nav::WARPING;
    if (_game.ship_orders.pending.type != PendingAction::NONE || on_its_way) return;
    // The order is queued here and not carried out. If no gate is found the autopilot stays on and
    // looks again at the next update.
    if (Stargate* gate = next_gate()) _game.ship_orders.pending = {PendingAction::JUMP, gate};
}

static std::vector<std::string> way_between(std::string_view from, std::string_view to) {
    const auto found = Routes::find(from, to);
    return {found.begin(), found.end()};
}

void Travel::set_destination(const std::string& system) {
    // The gate to which the autopilot flies may not be on the new way.
    if (autopilot && _game.ship_orders.pending.type == PendingAction::JUMP) _game.ship_orders.pending = {};
    if (system == _game.pilot.system) {
        _game.pilot.destination.clear();
        route.clear();
        autopilot = false;
        return _game.msg("Destination cleared");
    }
    _game.pilot.destination = system;
    // The autopilot keeps its state: if it is on, the next update() heads for the first gate of
    // this new route.
    route = way_between(_game.pilot.system, _game.pilot.destination);
    _game.msg(strf("Destination set: %s (%s)", _game.pilot.destination, counted(std::ssize(route) - 1, "jump")),
              MsgColor::DESTINATION);
}

// The way is searched anew instead of dropping its first entry, so it also holds after a jump
// drive has left the old route. The result is kept in a variable because the destination it
// depends on is cleared before the return.
bool Travel::renew_route() {
    const bool there = _game.pilot.destination == _game.pilot.system;
    if (there) {
        _game.pilot.destination.clear();
        autopilot = false;
    }
    route = _game.pilot.destination.empty() ? std::vector<std::string>()
                                            : way_between(_game.pilot.system, _game.pilot.destination);
    return there;
}

// Entry 0 is the current system: on the route A, B, C the ship in A needs the gate to B.
Stargate* Travel::next_gate() const { return route.size() < 2 ? nullptr : _game.star_system.gate_to(route[1]); }

void Travel::toggle_autopilot() {
    if (_game.pilot.destination.empty() || route.size() < 2) {
        autopilot = false;
        return _game.msg("Set a destination on the map first {@map}", MsgColor::WARNING);
    }
    autopilot = !autopilot;
    // Otherwise the ship would still carry out the last jump order after the autopilot was
    // switched off.
    if (!autopilot) _game.ship_orders.pending = {};
    if (autopilot && _game.pilot.docked) return _game.msg("Autopilot will engage when you undock");
    _game.msg(autopilot ? "Autopilot engaged" : "Autopilot disengaged", MsgColor::INFO);
}

} // namespace kt
