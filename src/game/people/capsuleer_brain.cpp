/*
 * Decides what another pilot's ship does while it is in the player's system. think() goes by
 * urgency: a warp under way is left alone, then a threat is faced or fled from, and only then does
 * the pilot travel or work. The plan lives in pilot (state, route, next), which _flee() rewrites
 * so that _travel() carries the flight out, and _all takes over when the ship leaves by gate or
 * dock. Once fled is set, think() answers no more threats and heads on.
 */
#include "game/people/capsuleer_brain.h"

#include <algorithm>

#include "data/module_kinds.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/sites/places.h"
#include "game/star_system.h"
#include "sim/effects.h"
#include "sim/helm.h"
#include "sim/ship.h"
#include "sim/stargate.h"

namespace kt {

static constexpr double HUNT_GIVE_UP = 150; // seconds
static constexpr double SIGHT = 6000; // from which a hunter attacks the player

CapsuleerBrain::CapsuleerBrain(SpaceGame& game, CapsuleerPilot& pilot, Ship& ship)
    : pilot(pilot), _game(game), _all(*game.capsuleers), _ship(ship) {}

void CapsuleerBrain::think(double seconds) {
    // A warp that can't start is called off first, because a ship that is still aligning gets no
    // further than the next line.
    if (_ship.nav == Nav::WARP_ALIGN && _ship.warp_blocked()) _ship.stop();
    if (_ship.nav == Nav::WARP_ALIGN || _ship.is_warping()) return;
    pilot.t -= seconds;
    // When _face() chooses flight it returns false, so the new journey starts in this same call
    // instead of the next.
    if (Ship* threat = _threat(); threat && !fled && _face(*threat, seconds)) return;
    if (pilot.state == CapsuleerState::TRAVEL) return _travel();
    if (pilot.state == CapsuleerState::WORK) return _work(seconds);
    _all.despawn(pilot);
}

// ---- threats

bool CapsuleerBrain::_may_hunt() const {
    const Ship* player = _game.player;
    return pilot.hunts() && ok(player) && !player->out_of_play() && !player->is_warping() &&
           !is_far(player->position());
}

Ship* CapsuleerBrain::_threat() const {
    // A real attacker comes before any prey, and it is followed out to 1.6 times the lock range.
    // Without one, only a pilot who may hunt and is at work picks a target, the player within
    // SIGHT.
    Ship* attacker = _ship.aggressor;
    if (ok(attacker) && !attacker->out_of_play() && _ship.surface_distance_to(*attacker) < 1.6 * _ship.lock_range())
        return attacker;
    if (pilot.state != CapsuleerState::WORK || fled || !_may_hunt()) return nullptr;
    return _ship.surface_distance_to(*_game.player) < SIGHT ? _game.player.get() : nullptr;
}

// True means that the threat took up this turn. False means that the pilot has just decided to
// flee, and think() goes on to the journey.
bool CapsuleerBrain::_face(Ship& threat, double seconds) {
    const bool hunter = pilot.role == PilotRole::HUNTER;
    // Either layer is enough: less than half of the hull or less than a quarter of the armor.
    const bool weak = _ship.hull < 0.5 * _ship.max_hull || _ship.armor < 0.25 * _ship.max_armor;
    const bool armed =
        std::ranges::any_of(_ship.modules, [](const ModuleState& module) { return MODULE_KINDS[module.kind].damages; });
    // Hunters fight on when weak, but a ship without damaging modules flees whatever its role.
    if (!armed || (weak && !hunter)) {
        _flee();
        return false;
    }
    if (hunter && &threat == _game.player) {
        // Adds up over all turns spent against the player, so a pause in the fight doesn't start
        // the count again here.
        engaged += seconds;
        if (engaged > HUNT_GIVE_UP) {
            fled = true;
            // The attacker is forgotten and the modules are stopped before the pilot is sent home.
            _ship.aggressor = nullptr;
            _stop_work();
            _all.head_to_station(pilot);
            return true;
        }
    }
    _fight(threat);
    return true;
}

// How far its weapons reach, by the one that counts most.
double CapsuleerBrain::_reach() const {
    // The first weapon settles the matter at its optimal range. Without one a bomb comes before
    // shocks, and of several shocks the widest counts. The factors keep a margin: a radius of 5000
    // gives a reach of 4000. With none of these it is 300.
    double bombs = 0, shocks = 0;
    for (const ModuleState& module : _ship.modules) {
        if (module.kind == ModuleKind::WEAPON) return _ship.module_stat(module.row, Stat::OPTIMAL);
        if (module.kind != ModuleKind::AOE) continue;
        if (module.row->aoe == AoeType::BOMB)
            bombs = 0.7 * _ship.module_stat(module.row, Stat::RANGE);
        else
            shocks = std::max(shocks, 0.8 * _ship.module_stat(module.row, Stat::RADIUS));
    }
    return bombs > 0 ? bombs : shocks > 0 ? shocks : 300;
}

void CapsuleerBrain::_fight(Ship& target) {
    // Warping pays only beyond one and a half times the shortest warp, or beyond the weapons'
    // reach if that is longer. If the warp is refused, the ship closes in by ordinary flight.
    const double reach = _reach(), far = std::max(1.5 * Ship::MIN_WARP, reach);
    if (_ship.surface_distance_to(target) > far && _ship.command_warp(target, reach / 2)) return;
    Helm::close_in(_ship, target, reach, 60, 800 * GameData::weapon_range_class(_ship.stats));
    if (!Helm::attack(_ship, target, Helm::ARMS_AND_DRIVE, [](const SpaceObject&) { return true; })) return;
    Helm::defend(_ship, {.boost_below = 0.8, .repair_below = 0.9, .spare_cap = -1, .rests = false}, true);
    // Those who may get remote repairs: the other live ships and the player, but never the present
    // target.
    std::vector<Ship*> friends;
    for (Ship* other : _all.live_ships())
        if (other != &target) friends.push_back(other);
    if (Ship* player = _game.player; ok(player) && player != &target && !player->out_of_play())
        friends.push_back(player);
    _ship.ai_remote_reps(friends);
    if (!_ship.npc_drone_bay.empty()) _game.drones->npc_launch(_ship, target);
}

void CapsuleerBrain::_flee() {
    fled = true;
    for (ModuleState& module : _ship.modules)
        if (module.kind == ModuleKind::PROP && !module.active) _ship.switch_on(module);
    // The route starts with the system the ship is in. With stations here it is the only entry and
    // _travel() goes straight to dock; without any, a random neighbour is added, and _travel()
    // takes the gate there first.
    pilot.route = {pilot.system};
    if (pilot.system->stations.empty() && !pilot.system->links.empty())
        pilot.route.push_back(GameData::SYSTEMS.find(dice().pick(pilot.system->links)));
    pilot.next = PilotPlan::DOCK;
    pilot.state = CapsuleerState::TRAVEL;
}

void CapsuleerBrain::_stop_work() {
    for (ModuleState& module : _ship.modules) _ship.switch_off(module);
    if (!_ship.npc_drone_bay.empty()) _game.drones->npc_recall(_ship);
    _ship.unlock_all();
}

// ---- journeys

double CapsuleerBrain::_move_to(SpaceObject& object, double land) {
    // Measured before any order is given, so callers compare the distance as it was at the start
    // of this call.
    const double away = _ship.surface_distance_to(object);
    if (away > Ship::MIN_WARP && _ship.command_warp(object, land)) return away;
    // The order is renewed only if the ship isn't already approaching this object, and not within
    // the last 5 of distance.
    if (away > 5 && (_ship.nav != Nav::APPROACH || _ship.nav_target != &object)) {
        _ship.nav = Nav::APPROACH;
        _ship.nav_target = &object;
        _ship.speed_fraction = 1;
    }
    return away;
}

void CapsuleerBrain::_travel() {
    // route[0] is the present system and route[1] the next, so two entries or more mean that a
    // gate has to be taken.
    if (pilot.route.size() >= 2) {
        SpaceObject* gate = _game.star_system.gate_to(pilot.route[1]->id);
        if (!gate) return _all.despawn(pilot);
        if (_move_to(*gate) > ShipOrders::ACTION_RANGE) return;
        // Must come before the despawn, as it needs the position and radius of the ship.
        Effects::spark(&_game.star_system.world, _ship.position(), {0.6, 0.85, 1.0}, 3 * _ship.radius);
        _all.despawn(pilot);
        return _all.jump(pilot);
    }
    if (pilot.next != PilotPlan::DOCK) {
        _all.arrive(pilot);
        anchor = pick_anchor();
        return;
    }
    if (pilot.system->stations.empty()) return _all.head_to_station(pilot);
    SpaceObject* station = _game.star_system.first(ObjectKind::STATION);
    // With no station object in space the test is skipped and the pilot docks at once.
    if (station && _move_to(*station) > ShipOrders::ACTION_RANGE) return;
    _all.despawn(pilot);
    _all.dock(pilot);
}

} // namespace kt
