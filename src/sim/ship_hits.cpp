/*
 * Resolves a weapon cycle, from the check of target and range to the damage dealt. _shoot() tests
 * range before it takes a charge, then passes missiles to Corrosion and turret shots to
 * _fire_turret(), with the odds that _aim() worked out. _fire_turret() rolls hit, spread and crit
 * and calls the target's take_damage(). The ramp is kept in the module between cycles and grows as
 * long as the target stays the same.
 */
#include <glm/geometric.hpp>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "sim/corrosion.h"
#include "sim/effects.h"
#include "sim/host.h"
#include "sim/ship.h"

namespace kt {

static constexpr double CRIT_CHANCE = 0.02, CRIT_FACTOR = 3;

// Falls off with the square: 0 gives 1, 1 gives 0.5 and 2 gives 0.0625.
static double halved_by(double times) { return std::exp2(-times * times); } // one half where `times` is 1

// The ship that a module is aimed at, if it can still be reached.
Ship* Ship::target_of(const ModuleState& module) const {
    Ship* target = ok(module.target) ? module.target->as_ship() : nullptr;
    return target && !target->dead && !target->out_of_play() ? target : nullptr;
}

Ship::Aim Ship::_aim(const Ship& target, double optimal, double falloff, double tracking) const {
    const double away = surface_distance_to(target);
    const Vec3 way = target.global_position() - global_position();
    const Vec3 drift = target.velocity - velocity, sight = normalized(way);
    // Drift along the line of sight is removed, and the sideways rest over the distance is the
    // angular speed: 200 across at 1000 is 0.2 radians per second. The floor of 1 guards against
    // ships in the same spot.
    const double angular = length(drift - sight * glm::dot(drift, sight)) / std::max(length(way), 1.0);
    const double paint = target.paint_mult();
    // With optimal 10 and falloff 5, the factor is 0.5 at 15 and 0.0625 at 20, where _shoot()
    // stops firing. With no falloff, _shoot() turns back anything beyond optimal, so the division
    // is not reached.
    return {.range_factor = away <= optimal ? 1 : halved_by((away - optimal) / falloff),
            .tracking_factor = halved_by(angular / std::max(tracking * paint, 0.001)),
            .facts = {away, optimal, falloff, angular, tracking, paint}};
}

bool Ship::_shoot(ModuleState& module) {
    Ship* target = target_of(module);
    if (!target) return false;
    const ModuleDef& row = *module.row;
    const double away = surface_distance_to(*target);
    const double optimal = loaded_stat(module, Stat::OPTIMAL), falloff = loaded_stat(module, Stat::FALLOFF);
    if (away > optimal + 2 * falloff) {
        notify("%s: target out of range", row.name);
        if (is_player && combat_log) combat_log->no_fire(*this, *target, row.name, away, optimal, falloff);
        _cool(module);
        return false;
    }
    AmmoRef charge;
    if (SimHost* host = players_host()) {
        const WeaponType burns = GameData::weapon_ammo_type(row);
        // Comes after the range check, so a refused shot burns nothing. Ships without a player's
        // host fire with an empty charge.
        if (burns != WeaponType::NONE && !(charge = host->consume_ammo(burns))) {
            notify("%s: out of ammo - move %s into your cargo hold", row.name, _charge_words(burns));
            return false;
        }
    }
    if (row.missile) return Corrosion::fire(*this, module, *target, charge);
    _fire_turret(module, *target, charge, _aim(*target, optimal, falloff, module_stat(row, Stat::TRACKING)));
    return true;
}

void Ship::_fire_turret(ModuleState& module, Ship& target, AmmoRef charge, const Aim& aim) {
    const ModuleDef& row = *module.row;
    // Taken before the hit roll, so a miss builds up the ramp as well.
    const double ramp = _ramp_up(module, target);
    const bool hits = dice().real() < aim.chance();

    Color color = row.color;
    double width = radius < 8 ? 0.3 : 0.6;
    if (ramp > 0) {
        color = color.lerp({1.0, 0.95, 0.8}, std::clamp(ramp / 2.5, 0.0, 0.7));
        width *= 1 + 0.35 * ramp;
    }
    if (!hits) {
        if (combat_log) combat_log->miss(*this, target, row.name, aim.range_factor, aim.tracking_factor, aim.facts);
        Effects::beam_flash(parent(), *this, target, visual_dice().direction() * (3 * target.radius + 5), color, width,
                            0.25);
        if (is_player && combat_fx) combat_fx->miss(target);
        return;
    }

    const double roll = dice().range(0.75, 1.25);
    const bool crit = dice().chance(CRIT_CHANCE);
    // Base 100 with ramp 0.5, a neutral charge, roll 1.1 and a crit gives 100 * 1.5 * 1.1 * 3 =
    // 495.
    const double damage = module_stat(row, Stat::DAMAGE) * (1 + ramp) *
                          GameData::charge_mult(charge, &AmmoDef::damage_mult) * roll * (crit ? CRIT_FACTOR : 1);
    // Logged before the damage is dealt, since take_damage() may log the target's death.
    if (combat_log)
        combat_log->hit(this, target, row.name,
                        {.roll = roll, .crit = crit, .ramp = ramp, .ammo = charge, .chance = aim.chance()});
    Effects::beam_flash(parent(), *this, target, Vec3(0), color, width, 0.25);
    Effects::spark(parent(), target.global_position() + scatter() * (0.5 * target.radius), color, 0.8 * target.radius);
    target.take_damage({damage, this, GameData::weapon_profile(row, charge), crit});
}

// A point in a cube, not a sphere; halved by the caller, it lies up to about 0.87 radii from the
// centre.
Vec3 Ship::scatter() {
    Vec3 offset;
    for (int axis = 0; axis < 3; ++axis) offset[axis] = visual_dice().range(-1, 1);
    return offset;
}

// The ramp that this cycle works with. It grows for the next one.
double Ship::_ramp_up(ModuleState& module, const Ship& target) {
    if (!GameData::is_ramp_weapon(module.row)) return 0;
    if (module.ramp_tgt != target.id()) {
        module.ramp = 0;
        module.ramp_tgt = target.id();
    }
    module.idle = 0;
    const double ramp = module.ramp;
    // With a step of 0.1 and a maximum of 0.25, successive cycles work with 0, 0.1, 0.2, 0.25 and
    // 0.25.
    module.ramp = std::min(ramp + module_stat(module.row, Stat::RAMP_STEP), module_stat(module.row, Stat::RAMP_MAX));
    return ramp;
}

} // namespace kt
