#include <glm/geometric.hpp>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "sim/asteroid.h"
#include "sim/corrosion.h"
#include "sim/effects.h"
#include "sim/host.h"
#include "sim/ship.h"

namespace kt {

static constexpr double CRIT_CHANCE = 0.02, CRIT_FACTOR = 3;
static constexpr std::string_view FOR_REPAIRS = "by repairing allies";

static double halved_by(double times) { return std::exp2(-times * times); } // one half where `times` is 1

// The ship that a module is aimed at, if it can still be reached.
Ship* Ship::_target_ship(const ModuleState& module) const {
    Ship* target = ok(module.target) ? module.target->as_ship() : nullptr;
    return target && !target->dead && !target->out_of_play() ? target : nullptr;
}

// ---- turrets

bool Ship::_shoot(ModuleState& module) {
    Ship* target = _target_ship(module);
    if (!target) return false;
    const ModuleDef& row = *module.row;
    const double away = surface_distance_to(*target);
    const double optimal = wstat(module, Stat::OPTIMAL), falloff = wstat(module, Stat::FALLOFF);
    if (away > optimal + 2 * falloff) {
        _notify("%s: target out of range", row.name);
        if (is_player && combat_log) combat_log->no_fire(*this, *target, row.name, away, optimal, falloff);
        _cool(module);
        return false;
    }
    AmmoRef charge;
    if (SimHost* hold = _hold()) {
        const WeaponType burns = GameData::weapon_ammo_type(row);
        if (burns != WeaponType::NONE && !(charge = hold->consume_ammo(burns))) {
            _notify("%s: out of ammo - move %s into your cargo hold", row.name, charge_words(burns));
            return false;
        }
    }
    if (row.missile) return Corrosion::fire(*this, module, *target, charge);

    const double ramp = _ramp_up(module, *target);
    const double range_factor = away <= optimal ? 1 : halved_by((away - optimal) / falloff);
    const Vec3 way = target->global_position() - global_position();
    const double apart = std::max(length(way), 1.0);
    const Vec3 drift = target->velocity - velocity, sight = normalized(way);
    const double angular = length(drift - sight * glm::dot(drift, sight)) / apart;
    const double tracking = mstat(row, Stat::TRACKING), paint = target->paint_mult();
    const double chance = range_factor * halved_by(angular / std::max(tracking * paint, 0.001));
    const bool hits = dice().real() < chance;

    Color color = row.color;
    double width = radius < 8 ? 0.3 : 0.6;
    if (ramp > 0) {
        color = color.lerp({1.0, 0.95, 0.8}, std::clamp(ramp / 2.5, 0.0, 0.7));
        width *= 1 + 0.35 * ramp;
    }
    if (!hits) {
        if (combat_log)
            combat_log->miss(*this, *target, row.name, range_factor, chance / std::max(range_factor, 1e-9),
                             {away, optimal, falloff, angular, tracking, paint});
        Effects::beam_flash(parent(), *this, *target, visual_dice().direction() * (3 * target->radius + 5), color,
                            width, 0.25);
        if (is_player && combat_fx) combat_fx->miss(*target);
        return true;
    }

    const double roll = dice().range(0.75, 1.25);
    const bool crit = dice().chance(CRIT_CHANCE);
    const double damage = mstat(row, Stat::DAMAGE) * (1 + ramp) * _ammo_mult(charge, &AmmoDef::damage_mult) * roll *
                          (crit ? CRIT_FACTOR : 1);
    if (combat_log)
        combat_log->hit(this, *target, row.name,
                        {.roll = roll, .crit = crit, .ramp = ramp, .ammo = charge, .chance = chance});
    Effects::beam_flash(parent(), *this, *target, Vec3(0), color, width, 0.25);
    Effects::spark(parent(), target->global_position() + scatter() * (0.5 * target->radius), color,
                   0.8 * target->radius);
    target->_crit_shot = crit;
    target->take_damage(damage, this, GameData::weapon_profile(row, charge));
    target->_crit_shot = false;
    return true;
}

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
    module.ramp = std::min(ramp + mstat(module.row, Stat::RAMP_STEP), mstat(module.row, Stat::RAMP_MAX));
    return ramp;
}

// ---- mining

bool Ship::_start_mining(const ModuleState& module) {
    if (!ok(module.target)) return false;
    if (surface_distance_to(*module.target) > mstat(module.row, Stat::RANGE)) {
        _notify("%s: asteroid out of range", module.row->name);
        return false;
    }
    if (const SimHost* hold = _hold(); hold && hold->cargo_free() < 1) {
        _notify("Cargo hold is full");
        return false;
    }
    return true;
}

void Ship::_finish_mining(ModuleState& module) {
    auto* rock = ok(module.target) ? module.target->as<Asteroid>() : nullptr;
    if (!rock || surface_distance_to(*rock) > mstat(module.row, Stat::RANGE)) return switch_off(module);

    const OreDef* ore = GameData::ORES.find(rock->ore);
    const double volume = ore && ore->volume > 0 ? ore->volume : 1;
    const long long units = std::min(to_int64(mstat(module.row, Stat::YIELD) / volume + 1e-9), rock->amount);
    long long accepted = units;
    SimHost* host = SimHost::current();
    if (is_player && host) {
        accepted = host->add_ore(rock->ore, units);
        if (accepted > 0) host->msg(strf("+%s %s", GameData::fmt_num(accepted), rock->ore), {0.6, 1.0, 0.7});
    }
    if (faction == ShipFaction::CAPSULEER && host) host->on_mined(*this, rock->ore, accepted);
    rock->mined(accepted);
    if (rock->removed)
        _notify("The asteroid has been depleted");
    else if (accepted < units)
        _notify("Cargo hold is full - return to a station to sell your ore");
    else
        return;
    switch_off(module);
}

// ---- repairs

bool Ship::_remote_repair(ModuleState& module) {
    Ship* target = _target_ship(module);
    if (!target) return false;
    const ModuleDef& row = *module.row;
    if (surface_distance_to(*target) > mstat(row, Stat::RANGE)) {
        _notify("%s: target out of range", row.name);
        _cool(module);
        return false;
    }
    const double amount = mstat(row, Stat::AMOUNT) * (1 + _ramp_up(module, *target));
    if (row.hot > 0)
        target->apply_regen({id(), module.idx}, mstat(row, Stat::HOT), to_int(std::round(mstat(row, Stat::STACKS))),
                            mstat(row, Stat::HOT_TIME), this);
    const bool shields = row.repairs == Layer::SHIELD;
    double& layer = shields ? target->shield : target->armor;
    const double healed = std::min(amount, std::max(0.0, (shields ? target->max_shield : target->max_armor) - layer));
    layer += healed;
    Effects::spark(parent(), target->global_position(), row.color, 0.6 * target->radius);
    if (SimHost* host = _hold(); host && healed > 0) host->earn_license(to_int64(healed * 2), FOR_REPAIRS);
    return true;
}

void Ship::apply_regen(const SourceKey& key, double per_stack, int max_stacks, double duration, Ship* source) {
    if (dead) return;
    auto entry = std::ranges::find(regen, key, &RegenStack::key);
    if (entry == regen.end()) entry = regen.insert(entry, {.key = key});
    entry->n = std::min(entry->n + 1, std::max(1, max_stacks));
    entry->hps = per_stack;
    entry->t = duration;
    entry->src = source;
}

int Ship::regen_stacks() const {
    int total = 0;
    for (const RegenStack& entry : regen) total += entry.n;
    return total;
}

void Ship::_tick_regen(double delta) {
    if (regen.empty()) return;
    for (RegenStack& entry : regen) {
        entry.acc += std::min(delta, std::max(entry.t, 0.0));
        entry.t -= delta;
        if (entry.acc < CORRODE_TICK && entry.t > 0) continue;
        const double healed = std::min(entry.hps * entry.n * entry.acc, std::max(0.0, max_shield - shield));
        shield += healed;
        entry.acc = 0;
        SimHost* host = SimHost::current();
        if (healed > 0 && host && entry.src && entry.src->is_player && entry.src.get() != this)
            host->earn_license(to_int64(healed * 2), FOR_REPAIRS);
    }
    std::erase_if(regen, [](const RegenStack& entry) { return entry.t <= 0; });
}

void Ship::ai_remote_reps(const std::vector<Ship*>& friends) {
    for (ModuleState& module : modules) {
        if (module.kind != ModuleKind::REMOTE) continue;
        const double range = mstat(module.row, Stat::RANGE);
        Ship* neediest = nullptr;
        double lowest = 0.9;
        for (Ship* other : friends) {
            if (!ok(other) || other == this || other->dead || surface_distance_to(*other) > range) continue;
            const double left = module.row->repairs == Layer::SHIELD ? other->shield / std::max(1.0, other->max_shield)
                                                                     : other->armor / std::max(1.0, other->max_armor);
            if (left >= lowest) continue;
            lowest = left;
            neediest = other;
        }
        if (!neediest || cap <= 0.1 * max_cap) {
            if (module.active) switch_off(module);
            continue;
        }
        if (!module.active) _switch_on(module);
        module.target = neediest;
    }
}

} // namespace kt
