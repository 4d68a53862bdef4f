/*
 * Chooses the next step of a working NPC ship each time its brain thinks. _work() first ends a
 * stay that is over, then sees to an anchor and hands over to the method for the pilot's role.
 * Those methods wait for nothing: each call gives one order, such as to come closer or to lock,
 * and returns, and the next call judges the situation afresh. To move on, they just set another
 * anchor.
 */
#include <algorithm>

#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/people/capsuleer_brain.h"
#include "game/people/capsuleers.h"
#include "game/pirates.h"
#include "game/star_system.h"
#include "sim/asteroid.h"
#include "sim/helm.h"
#include "sim/ship.h"

// How NPC pilots earn their money before the player's eyes.
namespace kt {

// With a thought every half second this comes to one hit in about 167 seconds.
static constexpr double HUNT_WARP_CHANCE = 0.003; // at each thought
static constexpr int MOST_HUNTERS = 2; // at once after the player
static constexpr double BELT_SIZE = 3000; // units from its middle

// Miners and ratters without a belt, and explorers without a site, fall back to a planet or gate.
// Hunters have no such fallback. The result may be null.
SpaceObject* CapsuleerBrain::pick_anchor() const {
    using enum ObjectKind;
    const bool at_belts = pilot.role == PilotRole::MINER || pilot.role == PilotRole::RATTER;
    SpaceObject* found = nullptr;
    if (at_belts) found = _all.random_object({BELT});
    if (pilot.role == PilotRole::EXPLORER) found = _all.random_object({SITE});
    if (pilot.role == PilotRole::HUNTER) return _all.random_object({GATE, BELT});
    return found ? found : _all.random_object({PLANET, GATE});
}

void CapsuleerBrain::_work(double seconds) {
    // A miner with a hold of 500 leaves at 490. Work is stopped before the journey is planned, as
    // modules and locks would otherwise stay on.
    if (pilot.t <= 0 || (pilot.role == PilotRole::MINER && pilot.cargo >= 0.98 * pilot.hold)) {
        _stop_work();
        return _all.head_to_station(pilot);
    }
    if (!ok(anchor)) anchor = pick_anchor();
    // Without any place the ship gets no order now, and the next thought looks again.
    if (!ok(anchor)) return;
    switch (pilot.role) {
    case PilotRole::MINER: return _mine(*anchor);
    case PilotRole::RATTER: return _rat(*anchor, seconds);
    case PilotRole::HUNTER: return _hunt(*anchor, seconds);
    default: return _explore(*anchor, seconds);
    }
}

// ---- miners leave half of the ore to others

// The cycle that is under way takes some more.
static bool is_worth(const Asteroid& rock) { return ok(&rock) && 3 * rock.amount > 2 * rock.max_amount; }

// The belt limits which rocks count, but the nearest is measured from the ship. A rock that held
// 900 counts only while more than 600 are left. Null when there is none.
Asteroid* CapsuleerBrain::_nearest_rock(const SpaceObject& belt) const {
    Asteroid* nearest = nullptr;
    double least = 0;
    for (SpaceObject* object : _game.star_system.objects()) {
        if (object->kind != ObjectKind::ASTEROID || distance(object->position(), belt.position()) > BELT_SIZE) continue;
        auto* found = static_cast<Asteroid*>(object);
        const double away = distance(object->position(), _ship.position());
        if (!is_worth(*found) || (nearest && away >= least)) continue;
        nearest = found;
        least = away;
    }
    return nearest;
}

void CapsuleerBrain::_mine(SpaceObject& belt) {
    // A rock is kept from thought to thought until it is no longer worth it, so the ship doesn't
    // hop between rocks as distances change.
    if (!rock || !is_worth(*rock)) {
        _stop_work(); // the beams would go on
        if (_ship.surface_distance_to(belt) > 4000) return void(_move_to(belt, 200));
        rock = _nearest_rock(belt);
        if (!rock) {
            // This belt has just yielded nothing, so a hit means that another one has ore. The new
            // anchor is drawn at random among the belts; with no hit the miner goes home with what
            // it has.
            const bool any = std::ranges::any_of(_game.star_system.belts, [&](const Ref<SpaceObject>& other) {
                return ok(other) && _nearest_rock(*other);
            });
            if (any) return void(anchor = pick_anchor());
            return _all.head_to_station(pilot);
        }
    }
    const auto miner = std::ranges::find(_ship.modules, ModuleKind::MINER, &ModuleState::kind);
    // The first miner module sets the range for all, and 900 stands in when there is none. Mining
    // starts within 80 percent of it, 720 for 900.
    const double range = miner == _ship.modules.end() ? 900 : _ship.module_stat(miner->row, Stat::RANGE);
    if (_ship.surface_distance_to(*rock) > 0.8 * range) return void(_move_to(*rock));
    _ship.stop();
    // Until the lock holds, each thought ends here and no beam is switched on.
    if (!_ship.is_locked(rock)) return void(_ship.try_lock(*rock));
    _ship.active_target = rock.get();
    for (ModuleState& module : _ship.modules)
        if (module.kind == ModuleKind::MINER && !module.active) _ship.switch_on(module);
    if (!_ship.npc_drone_bay.empty()) _game.drones->npc_mine(_ship, *rock);
}

// ---- the others

void CapsuleerBrain::_rat(SpaceObject& place, double seconds) {
    if (_ship.surface_distance_to(place) > 6000) return void(_move_to(place, 300));
    if (Ship* prey = _game.pirates.nearest(_ship, 9000)) {
        // Idle time counts only near the anchor and without prey, so any prey starts the 45
        // seconds again.
        idle = 0;
        return _fight(*prey);
    }
    _stop_work();
    idle += seconds;
    // The orbit is ordered only from a standstill, so one under way isn't begun anew at each
    // thought.
    if (_ship.nav == Nav::STOP) Helm::orbit(_ship, place, 600, 0.4);
    if (idle <= 45) return;
    idle = 0;
    anchor = pick_anchor();
}

void CapsuleerBrain::_hunt(SpaceObject& place, double seconds) {
    if (_may_hunt() && dice().chance(HUNT_WARP_CHANCE)) {
        Ship& player = *_game.player;
        // The count covers live NPC ships that already have the player as active target. The warp
        // command stands last in the condition because it acts, and must not be given unless the
        // rest holds.
        const auto hunters = std::ranges::count_if(_all.live_ships(),
                                                   [&](const Ship* other) { return other->active_target == &player; });
        if (_ship.surface_distance_to(player) > 6000 && hunters < MOST_HUNTERS && _ship.command_warp(player, 150))
            return;
    }
    // Unlike in _rat(), the flight counts too: after 35 seconds on the way the hunter moves on as
    // soon as it arrives.
    idle += seconds;
    if (_ship.surface_distance_to(place) > 3000) return void(_move_to(place, 200));
    if (idle <= 35) return;
    idle = 0;
    using enum ObjectKind;
    anchor = _all.random_object({GATE, BELT, PLANET, SITE});
}

void CapsuleerBrain::_explore(SpaceObject& place, double seconds) {
    idle += seconds;
    if (_ship.surface_distance_to(place) > 2500) return void(_move_to(place, 300));
    if (idle <= 50) return;
    idle = 0;
    anchor = _all.random_object({ObjectKind::SITE, ObjectKind::PLANET});
    // A stay brings 5000 to 60000 with a chance of 0.3, about 9750 on average.
    if (dice().chance(0.3)) pilot.wallet += dice().whole(5000, 60000);
}

} // namespace kt
