/*
 * Decides whom an area weapon hits and flies the bombs that carry one. Aoe::fire() either sets off
 * a shockwave around the ship at once or launches a Bomb, which follows its target in update() and
 * bursts on arrival or when its life runs out. Both ways end in Aoe::blast() with a filled Blast,
 * which first gathers the victims and then damages them.
 */
#include "sim/aoe.h"

#include "engine/base/random.h"
#include "sim/effects.h"
#include "sim/host.h"
#include "sim/projectiles.h"
#include "sim/sides.h"

namespace kt {

static constexpr double LEAST_ROLL = 0.9, MOST_ROLL = 1.1;

// The shooter itself, whoever commands it, and whatever that one commands.
static bool is_own(Ship* shooter, Ship& victim) {
    // Once the shooter is gone, nothing counts as its own, and the choice rests on the other
    // tests.
    if (!shooter) return false;
    Ship* owner = shooter->controller();
    return &victim == shooter || (owner && (&victim == owner || victim.controller() == owner));
}

static bool can_be_reached(const Ship& ship) {
    return ok(&ship) && !ship.dead && !ship.is_warping() && !ship.out_of_play();
}

// Hulls other than ships and drones are spared. War decides next; the last rule adds neutral
// pilots to the player's victims where security is low: at 0.4 they are hit, at 0.45 they aren't.
// Without a host no place counts as lawless.
bool Aoe::can_hit(Ship* shooter, ShipFaction faction, Ship& victim) {
    if (!can_be_reached(victim) || is_own(shooter, victim)) return false;
    if (victim.kind != ObjectKind::SHIP && victim.kind != ObjectKind::DRONE) return false;
    if (at_war(faction, victim, shooter)) return true;
    const SimHost* host = SimHost::current();
    const bool lawless = host && host->sys_sec() < SAFE_SEC;
    return lawless && faction == ShipFaction::PLAYER && victim.faction == ShipFaction::CAPSULEER;
}

int Aoe::blast(const Blast& blast) {
    SimHost* host = SimHost::current();
    if (!host) return 0;
    std::vector<Ref<Ship>> victims; // chosen before any is hit: each death may change what is in space
    for (SpaceObject* object : host->space_objects()) {
        Ship* ship = ok(object) ? object->as_ship() : nullptr;
        // Measures from hull to hull. With a center_radius of 20, a radius of 100 and a ship of
        // radius 10, the ship is caught up to 130 units between the centres.
        if (!ship ||
            distance(ship->global_position(), blast.center) - ship->radius - blast.center_radius > blast.radius)
            continue;
        // The primary target skips the tests of side and kind, but it must still be reachable and
        // not the shooter's own.
        if (ship == blast.primary.get() ? can_be_reached(*ship) && !is_own(blast.shooter, *ship)
                                        : can_hit(blast.shooter, blast.faction, *ship))
            victims.emplace_back(ship);
    }
    int hits = 0;
    for (const auto& ship : victims) {
        // A victim may have gone through the death of one hit before it.
        if (!ok(ship)) continue;
        const double sig = GameData::aoe_sig_mult(blast.module, ship->radius, ship->paint_mult());
        // Rolled for each victim separately: 100 damage at a sig of 0.5 lands between 45 and 55.
        const double roll = dice().range(LEAST_ROLL, MOST_ROLL);
        if (Ship::combat_log && blast.module)
            Ship::combat_log->hit(blast.shooter, *ship, blast.module->name, {.sig = sig});
        Effects::spark(ship->parent(), ship->global_position() + Ship::scatter() * (0.4 * ship->radius),
                       {1.0, 0.7, 0.3}, std::max(1.5, 0.6 * ship->radius));
        ship->take_damage({blast.damage * sig * roll, blast.shooter, blast.profile});
        ++hits;
    }
    return hits;
}

bool Aoe::fire(Ship& ship, ModuleState& module) {
    const ModuleDef& row = *module.row;
    if (row.aoe != AoeType::SHOCK) return _launch_bomb(ship, module);
    const double radius = ship.loaded_stat(module, Stat::RADIUS);
    // The effect is drawn from the ship's centre, so the hull's radius is added to match the reach
    // that blast() measures from the hull.
    shockwave_fx(ship.parent(), ship.global_position(), radius + ship.radius, row.color);
    blast({.shooter = ship,
           .faction = ship.faction,
           .center = ship.global_position(),
           .center_radius = ship.radius,
           .radius = radius,
           .damage = ship.module_stat(row, Stat::DAMAGE),
           .module = &row,
           .profile = GameData::dmg_profile(row)});
    return true;
}

// Target and range are tested before a charge is taken, so a refused launch costs no ammunition.
bool Aoe::_launch_bomb(Ship& ship, const ModuleState& module) {
    const ModuleDef& row = *module.row;
    Ship* target = ship.target_of(module);
    if (!target || !ship.parent()) return false;
    const double range = ship.loaded_stat(module, Stat::RANGE);
    if (ship.surface_distance_to(*target) > range) {
        ship.notify("%s: target out of range", row.name);
        return false;
    }
    AmmoRef charge;
    // Without a players_host() no charge is consumed, and the bomb is launched with an empty
    // charge.
    if (SimHost* host = ship.players_host()) {
        const WeaponType burns = GameData::weapon_ammo_type(row);
        if (burns != WeaponType::NONE && !(charge = host->consume_ammo(burns))) {
            ship.notify("%s: out of bombs - move bomb charges into your cargo hold", row.name);
            return false;
        }
    }
    auto bomb = std::make_unique<Bomb>();
    // Damage, radius and side are fixed at launch, so the bomb no longer depends on the ship's
    // later state.
    bomb->charge = {
        .shooter = ship,
        .faction = ship.faction,
        .radius = ship.module_stat(row, Stat::RADIUS) * GameData::charge_mult(charge, &AmmoDef::radius_mult),
        .damage = ship.module_stat(row, Stat::DAMAGE) * GameData::charge_mult(charge, &AmmoDef::damage_mult),
        .module = &row,
        .primary = target,
        .profile = GameData::weapon_profile(row, charge)};
    bomb->aim = target->global_position();
    bomb->speed = (row.speed > 0 ? row.speed : 100) * GameData::weapon_range_class(ship.stats);
    // Leaves time for a chase: a range of 5000 at speed 200 gives 41 seconds, while the straight
    // flight takes 25. The lower bound of 1 guards the division.
    bomb->life = range * 1.6 / std::max(bomb->speed, 1.0) + 1;
    bomb->color = row.color;
    bomb->size = BOMB_SIZE[row.size == ModuleSize::NONE ? ModuleSize::MEDIUM : row.size];
    bomb->set_position(muzzle(ship, bomb->aim));
    ship.parent()->add_node(std::move(bomb));
    return true;
}

Bomb::Bomb() { set_updating(); }

void Bomb::update(double delta) {
    if (done) return;
    const SimHost* host = SimHost::current();
    // The bomb disappears here without bursting.
    if (!host || host->busy()) return free_later();
    double reach = 0;
    if (charge.primary && can_be_reached(*charge.primary)) {
        aim = charge.primary->global_position();
        reach = 0.7 * charge.primary->radius;
    } else {
        // The target is dropped for good, even if it could be reached again later; aim keeps its
        // last position.
        charge.primary = nullptr;
    }
    life -= delta;
    const Vec3 way = aim - position();
    const double rest = length(way);
    // Arrival is tested first, which also catches a distance of 0 before the division in fly_on's
    // argument.
    if (rest <= speed * delta + reach) {
        // Stops short of the centre by the reach, but never moves backwards: with a reach of 14
        // and 5 units left, the bomb stays where it is.
        set_position(aim - normalized(way) * std::min(reach, rest));
        _detonate();
    } else if (life <= 0) {
        _detonate();
    } else {
        fly_on(*this, way / rest, speed * delta);
    }
}

void Bomb::_detonate() {
    // Set before the blast, so that a further update() can't burst the bomb twice.
    done = true;
    charge.center = position();
    Aoe::burst_fx(parent(), position(), charge.radius, color);
    Aoe::blast(charge);
    free_later();
}

} // namespace kt
