/*
 * Flies one drone, whoever owns it. setup_drone has to run before the first frame, as it fixes the
 * numbers from the owner's stats and fills the hull that the rest reads. Each frame moves the
 * drone, regenerates its shield and lets _think turn the standing order into a way home, a fight,
 * mining or a guard circle; an order that can't go on becomes the idle one. A single timer paces
 * shots, pulses, repairs and ore. Coming home, dying and going adrift are reported to the manager,
 * which keeps the lists.
 */
#include "game/fleet/drone.h"

#include "data/data.h"
#include "engine/base/random.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet_msg.h"
#include "sim/asteroid.h"
#include "sim/effects.h"
#include "sim/helm.h"
#include "sim/host.h"
#include "sim/mesh_gen.h"

namespace kt {

static constexpr double SCOOP_RANGE = 25; // from its owner's surface
static constexpr double TRY_AGAIN = 0.2, TRY_MINING_AGAIN = 0.5; // seconds, while the target is too far away
static constexpr double LINGERS = 0.75; // seconds by which its electronic warfare outlives a cycle
static constexpr ByEnum<DroneSize, double> INERTIA{{0.7, 1.0, 1.5, 1.5}}; // seconds

// A random first wait keeps drones that are launched together from firing in step.
Drone::Drone(Drones& manager) : timer(dice().range(0.2, 0.8)), _manager(manager) { kind = ObjectKind::DRONE; }

void Drone::setup_drone(DroneRef drone, Ship& owner) {
    // Read once, at launch: if the owner's stats or bonus change later, a drone that is already
    // out keeps these numbers.
    const auto flown = [&](Stat stat) { return GameData::drone_stat(owner.stats, drone, stat, owner.bonus); };
    owner_ship = owner;
    dd = drone.get();
    drone_id = dd->id;
    _damage = flown(Stat::DAMAGE);
    _optimal = flown(Stat::OPTIMAL);
    _falloff = flown(Stat::FALLOFF);
    _tracking = flown(Stat::TRACKING);
    _yield = flown(Stat::YIELD);
    _repair = flown(Stat::AMOUNT);
    _reach = GameData::weapon_range_class(owner.stats);

    // Has to be filled before _hull, whose cls points into this string.
    _class = GameData::drone_class_label(drone);
    _hull = {.id = dd->id,
             .name = dd->name,
             .cls = _class,
             .speed = flown(Stat::SPEED),
             .inertia = INERTIA[dd->size],
             .shield = flown(Stat::SHIELD),
             .armor = flown(Stat::ARMOR),
             .hull = flown(Stat::HULL),
             .cap = 100,
             .cap_regen = 100,
             .lock_range = 1e9,
             .radius = dd->radius};
    // Points into the drone itself, so the hull description lives as long as the drone does.
    stats = &_hull;
    ship_id = drone_id;
    display_name = dd->name;
    radius = dd->radius;
    faction = owner.faction;
    set_fit({});
    _set_model(MeshGen::drone_model(drone, faction));
}

DroneRole Drone::role() const { return dd->role; }

std::string Drone::_whose() const { return is_players() ? "yours" : owner_ship->display_name + "'s"; }

// ---- orders

void Drone::command(DroneOrder given, SpaceObject* at) {
    Escort::command(given, at);
    // The mining beam stays between cycles, so a change of order has to take it down.
    if (given != DroneOrder::MINE) _drop_beam();
}

std::string Drone::order_label() const {
    const bool mends = role() == DroneRole::REPAIR;
    switch (order) {
    case DroneOrder::ENGAGE:
        if (mends) return "Repairing";
        return ok(target) ? "Engaging " + target->display_name : "Engaging";
    case DroneOrder::MINE: {
        const auto* rock = ok(target) ? target->as<Asteroid>() : nullptr;
        return rock ? "Mining " + rock->ore : "Mining";
    }
    case DroneOrder::RETURN: return "Returning";
    default: return mends && ok(owner_ship) && _needs_repair(*owner_ship) ? "Repairing" : "Idle";
    }
}

// ---- the frame

void Drone::update(double delta) {
    if (dead) return;
    if (_is_adrift()) {
        // Told as not destroyed: the player gets no message, and another ship keeps the drone
        // among those it owns.
        _manager.on_lost(*this, false);
        return remove_quietly();
    }
    _update_nav(delta);
    _tick_ewar(delta);
    _regenerate_shield(delta);
    _think(delta);
    _update_engines();
}

void Drone::_think(double delta) {
    timer -= delta;
    // Beyond the distance at which _shoot holds its fire: 60 for an optimal of 40 and a falloff of
    // 10. From there, and on the way home, max_speed() is multiplied by _reach.
    const bool far =
        order == DroneOrder::ENGAGE && ok(target) && surface_distance_to(*target) > _optimal + 2 * _falloff;
    _transit = far || order == DroneOrder::RETURN ? _reach : 1;
    if (order == DroneOrder::RETURN) {
        if (!_flies_home(SCOOP_RANGE)) return;
        _manager.on_scooped(*this);
        return remove_quietly();
    }
    if (order == DroneOrder::ENGAGE) {
        const bool fights = role() == DroneRole::COMBAT || role() == DroneRole::EWAR;
        // Null for a role that can't fight or a target that can't be attacked. The order then
        // becomes IDLE, and _guard runs in this same frame.
        Ship* enemy = fights ? attackable(owner_ship, target) : nullptr;
        if (enemy && _loses_contact(delta, owner_ship->drone_range())) return;
        if (enemy) return _fight(*enemy);
        command(DroneOrder::IDLE);
    }
    if (order == DroneOrder::MINE) {
        auto* rock = role() == DroneRole::MINING && ok(target) ? target->as<Asteroid>() : nullptr;
        if (rock && rock->amount <= 0) rock = nullptr;
        if (rock && _loses_contact(delta, owner_ship->drone_range())) return;
        if (rock) return _mine(*rock);
        command(DroneOrder::IDLE);
    }
    _guard();
}

// Half a point of slack: of 200 armor, 199.5 is left alone and 199.4 is mended.
bool Drone::_needs_repair(const Ship& ship) { return ship.armor < ship.max_armor - 0.5; }

void Drone::_guard() {
    Helm::orbit(*this, *owner_ship, 18 + 4 * radius, 0.8);
    if (role() != DroneRole::REPAIR || timer > 0 || !_needs_repair(*owner_ship)) return;
    // Spent even when the owner is out of reach. While nothing needs repair the timer runs on
    // below zero, so the first pulse after damage comes without a wait.
    timer = dd->cycle;
    if (surface_distance_to(*owner_ship) > dd->range) return;
    owner_ship->armor = std::min(owner_ship->max_armor, owner_ship->armor + _repair);
    Effects::beam_flash(parent(), *this, *owner_ship, Vec3(0), dd->color, 0.15, 0.6);
}

// ---- fighting

void Drone::_fight(Ship& enemy) {
    const double reach = role() == DroneRole::COMBAT ? _optimal : dd->range;
    // Circles at 60% of its reach within limits: a reach of 50 gives 30, and one of 10 gives 8
    // instead of 6.
    Helm::orbit(*this, enemy, std::clamp(0.6 * reach, 8.0, 200 * _reach));
    if (timer > 0) return;
    const double away = surface_distance_to(enemy);
    if (role() == DroneRole::COMBAT) return _shoot(enemy, away);
    timer = dd->cycle;
    if (away > dd->range) return;
    // It lasts longer than a cycle, so the next pulse renews it before it runs out.
    enemy.apply_ewar(dd->effect, SourceKey(id()), dd->strength, dd->cycle + LINGERS, this);
    Effects::beam_flash(parent(), *this, enemy, Vec3(0), GameData::EWAR_EFFECTS[dd->effect].color, 0.08, 0.5);
}

void Drone::_shoot(Ship& enemy, double away) {
    if (away > _optimal + 2 * _falloff) {
        // No shot was fired, so this costs a short wait and not a whole cycle.
        timer = TRY_AGAIN;
        return;
    }
    timer = dd->cycle;
    const Aim aim = _aim(enemy, _optimal, std::max(_falloff, 1.0), _tracking);
    // With a chance of 0.7, a roll below 0.7 hits. Hit or miss, the cycle is already spent.
    if (dice().real() >= aim.chance()) {
        if (combat_log) combat_log->miss(*this, enemy, dd->name, aim.range_factor, aim.tracking_factor, aim.facts);
        Effects::beam_flash(parent(), *this, enemy, visual_dice().direction() * (2 * enemy.radius + 4), dd->color, 0.12,
                            0.2);
        return;
    }
    const double roll = dice().range(0.8, 1.2);
    if (combat_log) combat_log->hit(this, enemy, dd->name, {.roll = roll, .chance = aim.chance()});
    Effects::beam_flash(parent(), *this, enemy, Vec3(0), dd->color, 0.12, 0.2);
    Effects::spark(parent(), enemy.global_position() + scatter() * (0.4 * enemy.radius), dd->color,
                   std::max(1.5, 0.4 * enemy.radius));
    // Comes last, so that the log and the effects still see the enemy as it was before this
    // damage.
    enemy.take_damage({_damage * roll, this, GameData::dmg_profile(*dd)});
}

void Drone::die(Ship* killer) {
    // Keeps a second call from reporting the same loss again.
    if (dead) return;
    _manager.on_lost(*this, true);
    Ship::die(killer);
}

// ---- mining

void Drone::_drop_beam() {
    if (_beam) _beam->remove();
}

void Drone::_mine(Asteroid& rock) {
    Helm::orbit(*this, rock, 0.5 * dd->range);
    const bool reaches = surface_distance_to(rock) <= dd->range;
    if (!reaches) _drop_beam();
    if (reaches && !_beam) _beam = Effects::persistent_beam(parent(), *this, rock, dd->color, 0.08);
    if (timer > 0) return;
    timer = reaches ? dd->cycle : TRY_MINING_AGAIN;
    // The rock loses what _deliver returns, not what was dug: if the hold takes 25 of 40 units, 25
    // leave the rock.
    if (reaches) rock.mined(_deliver(rock, rock.units_in(_yield, faction == ShipFaction::CAPSULEER)));
}

long long Drone::_deliver(const Asteroid& rock, long long units) {
    SimHost* host = SimHost::current();
    // Without a host the ore counts as taken, and the rock still shrinks. A yield of zero leaves
    // here, too, before it could pass for a full hold.
    if (!host || units <= 0) return units;
    if (faction == ShipFaction::CAPSULEER) host->on_mined(*owner_ship, rock.ore, units);
    if (!is_players()) return units;
    const long long taken = host->add_ore(rock.ore, units);
    if (taken > 0) {
        host->msg(strf("+%s %s (drone)", thousands(taken), rock.ore), FleetColor::MINING);
    } else {
        host->msg("Cargo hold is full - your mining drones are returning", MsgColor::WARNING);
        // A partial load doesn't send it home. The next cycle that finds no room at all does.
        command(DroneOrder::RETURN);
    }
    return taken;
}

} // namespace kt
