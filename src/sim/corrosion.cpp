/*
 * Fires canisters that follow one target and leave corrosion on it besides a direct hit.
 * Corrosion::fire() fixes the figures at launch and hands the canister to the ship's parent node.
 * Canister::update() then steers it until it strikes, loses its target or runs out of life, and
 * just the strike has an effect on the target.
 */
#include "sim/corrosion.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "sim/effects.h"
#include "sim/host.h"
#include "sim/projectiles.h"

namespace kt {

static constexpr ByEnum<ModuleSize, double> CANISTER_SIZE{{0.8, 1.1, 1.5, 2.4}};

// The charge is supplied by the caller, and its multipliers go into the damage and the corrosion
// separately.
bool Corrosion::fire(Ship& ship, const ModuleState& module, Ship& target, AmmoRef charge) {
    if (!ship.parent() || !ok(&target)) return false;
    const ModuleDef& row = *module.row;
    auto canister = std::make_unique<Canister>();
    canister->shooter = ship;
    canister->target = target;
    // Names ship and module as the source, so canisters from the same module arrive under the same
    // key.
    canister->key = {ship.id(), module.idx};
    canister->dmg = ship.module_stat(row, Stat::DAMAGE) * GameData::charge_mult(charge, &AmmoDef::damage_mult);
    canister->dot = ship.module_stat(row, Stat::DOT) * GameData::charge_mult(charge, &AmmoDef::dot_mult);
    canister->stacks = GameData::dot_stacks(ship.stats, row);
    canister->dot_time = ship.module_stat(row, Stat::DOT_TIME);
    canister->profile = GameData::weapon_profile(row, charge);
    canister->speed = (row.speed > 0 ? row.speed : 120) * GameData::weapon_range_class(ship.stats);
    // An optimal of 2400 at speed 120 gives 31 seconds, against 20 for the straight flight.
    canister->life = ship.loaded_stat(module, Stat::OPTIMAL) * 1.5 / std::max(canister->speed, 1.0) + 1;
    canister->color = row.color;
    canister->size = CANISTER_SIZE[row.size == ModuleSize::NONE ? ModuleSize::MEDIUM : row.size];
    canister->weapon = &row;
    canister->set_position(muzzle(ship, target.global_position()));
    ship.parent()->add_node(std::move(canister));
    return true;
}

Canister::Canister() { set_updating(); }

void Canister::update(double delta) {
    if (done) return;
    const SimHost* host = SimHost::current();
    // Losing the target ends the flight without any effect; there is no last position to strike,
    // as a bomb has.
    if (!host || host->busy() || !ok(target) || target->dead || target->is_warping() || target->out_of_play())
        return free_later();
    life -= delta;
    const Vec3 way = target->global_position() - position();
    const double rest = length(way);
    // Tested before life, so a canister that arrives in its last step still strikes. It also
    // catches a distance of 0 before the division below.
    if (rest <= speed * delta + 0.7 * target->radius)
        _impact();
    else if (life <= 0)
        free_later();
    else
        fly_on(*this, way / rest, speed * delta);
}

void Canister::_impact() {
    done = true;
    Effects::spark(parent(), target->global_position() + Ship::scatter() * (0.4 * target->radius), color,
                   std::max(1.2, 0.5 * target->radius));
    // Applied before the direct damage, which may destroy the target. The roll below varies the
    // direct hit but not the corrosion.
    target->apply_corrosion(key, dot, stacks, dot_time, profile, shooter);
    if (Ship::combat_log && weapon) Ship::combat_log->hit(shooter, *target, strf("%s canister", weapon->name), {});
    const double roll = dice().range(0.9, 1.1);
    target->take_damage({dmg * roll, shooter, profile});
    free_later();
}

} // namespace kt
