/*
 * Moves the player's ship between space, a station's hangar and another star system. Docking goes
 * through `_tie_up`, which changes the records and idles the ship, and then `_show_dock`, which
 * turns the camera and announces it. Undocking undoes the docked state in `_into_space` before the
 * ship is placed outside the station. `change_system` is a coroutine that waits on `cover` before
 * and after the swap, and leaves the swap itself to `_arrive`. The docked station, the pilot's
 * docked state and `ships.aboard` are shared by these steps, so their order matters.
 */
#include <cmath>

#include "engine/base/text.h"
#include "game/charges.h"
#include "game/core/camera_rig.h"
#include "game/core/jump_drive.h"
#include "game/core/refusals.h"
#include "game/core/station_key.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "sim/ship.h"
#include "sim/stargate.h"

// Docking, undocking, and the ways to another system.
namespace kt {

// Clears whatever would carry over into the next place: a warp under way, the movement order, the
// remaining velocity and the target locks. Both docking and arriving in a system rely on it.
void SpaceGame::_calm_ship() {
    player->abort_warp();
    player->stop();
    player->velocity = Vec3(0);
    player->unlock_all();
}

// The ship is docked now, and idle.
void SpaceGame::_tie_up(SpaceObject& station) {
    ships.aboard = true;
    docked_station = station;
    // The pilot's station is set before the hangar is synced, and `hangar_loc` is read for the
    // flown ship only after both.
    pilot.dock_at(station.display_name);
    _sync_hangar();
    flown().loc = hangar_loc;
    pending = {};
    selected = nullptr;
    drones->scoop_all("docking");
    // Without a live ship object the records above still change, and just the work on the object
    // is skipped.
    if (ok(player)) {
        _calm_ship();
        for (ModuleState& module : player->modules) player->switch_off(module);
        player->ewar.clear();
        player->corrosion.clear();
        player->set_visible(false);
        player->set_position(station.position());
    }
}

void SpaceGame::_show_dock(SpaceObject& station) {
    // Needs `_tie_up` to have run, because stranded goods are brought to the hangar of the station
    // where the pilot is now.
    _fetch_stranded();
    camera_rig->target = station;
    camera_rig->set_distance(DOCKED_VIEW);
    events.docked(true);
}

void SpaceGame::stay_docked(SpaceObject& station) {
    _tie_up(station);
    _show_dock(station);
    save_game();
}

void SpaceGame::dock(SpaceObject& station, bool announce) {
    _tie_up(station);
    // Counts kinds of items, not units. A hold with two kinds of goods and one kit goes from 3 to
    // 1 and gives the message; a hold with nothing but a kit stays at 1 and gives none.
    const int held = flown().cargo_items.size();
    unload_hold(pilot);
    if (announce && flown().cargo_items.size() < held) msg("Cargo items moved to your hangar");
    _show_dock(station);
    if (announce) msg(strf("Docked at %s", pilot.station), MsgColor::INFO);
    save_game();
}

void SpaceGame::unload_hold(const Pilot& docked) {
    ItemCounts& hangar = hangar_at(docked.here());
    // `docked.ship` must name a ship in `ships`, as the result is used unchecked. Kits stay
    // aboard; other items are added to what the hangar has and then erased from the hold.
    ships.find(docked.ship)->cargo_items.erase_if([&](const auto& item) {
        if (GameData::is_kit(item.first)) return false;
        hangar[item.first] += item.second;
        return true;
    });
}

void SpaceGame::drop_orders() {
    autopilot = false;
    pending = {};
    selected = nullptr;
    docked_station = nullptr;
    ships.aboard = true;
}

void SpaceGame::_fetch_stranded() {
    std::set<std::string> gone;
    const auto is_stranded = [&](const StationKey& loc) {
        const std::string_view station = station_of(loc);
        // Just the pilot's current system can be judged, since `star_system` is asked for the
        // station. Places in other systems are left as they are.
        if (system_of(loc) != pilot.system || star_system.find(station, ObjectKind::STATION)) return false;
        gone.emplace(station);
        return true;
    };
    // The goods are summed up first and stored after `erase_if` is done, so no hangar is written
    // to while the map is being walked. Two lost stations with 30 and 20 of an item give one entry
    // of 50.
    ItemCounts goods;
    std::erase_if(hangars, [&](const auto& place) {
        // Empty hangars are passed over before `is_stranded` can note their station, so the
        // message names only places that had something.
        if (place.second.empty() || !is_stranded(place.first)) return false;
        for (const auto& [item, count] : place.second) goods[item] += count;
        return true;
    });
    for (const auto& [item, count] : goods) hangar()[item] += count;
    for (const auto& ship : ships)
        if (!ship->loc.empty() && fleet->flown_by(ship->uid).empty() && is_stranded(ship->loc)) ship->loc = hangar_loc;
    if (gone.empty()) return;
    msg(strf("What you had at %s, now gone, was brought to %s.", joined(std::vector(gone.begin(), gone.end()), ", "),
             pilot.station),
        MsgColor::INFO);
}

void SpaceGame::_into_space() {
    ships.board_flown();
    ships.aboard = true;
    pilot.docked = false;
    docked_station = nullptr;
    player->set_visible(true);
    ships.watch();
    // Comes last, so that listeners find the pilot already undocked and the ship visible.
    events.docked(false);
}

void SpaceGame::undock() {
    if (undock_refusal(*this)) return;
    const ActionClaim claim(*this);
    // Picked before `_into_space` clears `docked_station`. Without a valid one the first station
    // of the system serves, and if there is none the ship isn't moved.
    const SpaceObject* station = ok(docked_station) ? docked_station.get() : star_system.first(ObjectKind::STATION);
    _into_space();
    player->speed_fraction = 1;
    if (station) {
        const Vec3 out = -station->forward();
        // Measured from the station's centre: with a radius of 500 the ship appears 560 along
        // `out` and 10 lower.
        player->set_position(station->position() + out * (station->radius + 60) - UP * 10.0);
        player->set_orientation(look_along(out));
        player->velocity = out * player->max_speed() * 0.8;
        player->nav = Nav::FREE;
        player->free_dir = out;
        camera_rig->stand_beside(out);
    }
    msg(strf("Undocked from %s", pilot.station));
    charges.warn_of_those_ashore();
    save_game();
}

// ---- to another system

void SpaceGame::do_jump(Stargate& gate) { change_system(gate.destination); }

// The strings are taken by value because the coroutine outlives the call: references to the
// caller's strings could dangle after the first wait.
Task SpaceGame::change_system(std::string system, std::string via) {
    if (busy()) co_return;
    // Lives in the coroutine's frame, so it is held across both waits and let go on any way out.
    const BusyClaim claim(*this);
    const bool by_gate = via == "gate";
    msg(strf(by_gate ? "Jumping to %s..." : "Jump drive engaged: %s...", system), MsgColor::INFO);
    co_await cover(1, 0.45);
    const bool jumps = ok(player); // it may have been destroyed meanwhile
    if (jumps) _arrive(system, by_gate);
    // Runs even if the ship was lost, so that the cover raised above is taken back before the
    // coroutine ends.
    co_await cover(0, 0.7);
    if (!jumps) co_return;

    msg(strf("Entered %s (security %.1f)", pilot.system, star_system.security()),
        GameData::sec_color(star_system.security()));
    // Tests the exact value, not the rounded one in the message: 0.48 is shown as 0.5 and still
    // brings the warning.
    if (star_system.security() < 0.5) msg("Warning: low-security space. Pirates are active here.", MsgColor::ERROR);
    save_game();
}

void SpaceGame::_arrive(const std::string& system, bool by_gate) {
    // A copy, because the name of the system left behind is needed after `enter` to find the gate
    // that leads back to it.
    const std::string from = pilot.system;
    drones->scoop_all("jump");
    _calm_ship();
    player->ewar.clear();
    if (by_gate)
        fleet->jump_followers(system, from);
    else if (fleet->any_in_space())
        msg(strf("Fleet pilots can't follow a jump drive; they stay in %s", from), MsgColor::WARNING);

    star_system.enter(system);
    if (!by_gate) {
        player->set_position(jump->arrival_point());
    } else if (const SpaceObject* gate = star_system.gate_to(from)) {
        // Puts the ship in a random direction from the gate, 150 beyond its radius: 350 from the
        // centre for a radius of 200.
        player->set_position(gate->position() + flat_direction(dice(), 0.2) * (gate->radius + 150));
    }
    camera_rig->target = player;
    if (_renew_route()) msg("You have arrived at your destination", MsgColor::DESTINATION);
}

} // namespace kt
