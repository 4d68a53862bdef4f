/*
 * Mends ships by one pulse of a remote module and by shield that returns over time.
 * ai_remote_reps() picks a target and switches modules on, _remote_repair() does a pulse on it,
 * and apply_regen() leaves stacks on the target that _tick_regen() pays out until they run out.
 * Healing by the player's ship is reported to the host at twice its amount.
 */
#include "engine/base/text.h"
#include "sim/effects.h"
#include "sim/host.h"
#include "sim/ship.h"

// What ships mend on each other, at once and over time.
namespace kt {

static constexpr std::string_view FOR_REPAIRS = "by repairing allies";

void Ship::make_whole() {
    shield = max_shield;
    armor = max_armor;
    hull = max_hull;
    cap = max_cap;
}

bool Ship::_remote_repair(ModuleState& module) {
    Ship* target = target_of(module);
    if (!target) return false;
    const ModuleDef& row = *module.row;
    // Out of range also sets the ramp back to 0, so it has to be built up anew.
    if (surface_distance_to(*target) > module_stat(row, Stat::RANGE)) {
        notify("%s: target out of range", row.name);
        _cool(module);
        return false;
    }
    const double amount = module_stat(row, Stat::AMOUNT) * (1 + _ramp_up(module, *target));
    if (row.hot > 0)
        target->apply_regen({id(), module.idx}, module_stat(row, Stat::HOT),
                            to_int(std::round(module_stat(row, Stat::STACKS))), module_stat(row, Stat::HOT_TIME), this);
    const bool shields = row.repairs == Layer::SHIELD;
    double& layer = shields ? target->shield : target->armor;
    // Healing ends at the maximum: an amount of 50 on a shield of 970 out of 1000 heals 30, and
    // the host is told 60.
    const double healed = std::min(amount, std::max(0.0, (shields ? target->max_shield : target->max_armor) - layer));
    layer += healed;
    Effects::spark(parent(), target->global_position(), row.color, 0.6 * target->radius);
    if (SimHost* host = players_host(); host && healed > 0) host->earn_license(to_int64(healed * 2), FOR_REPAIRS);
    return true;
}

void Ship::apply_regen(const SourceKey& key, double per_stack, int max_stacks, double duration, Ship* source) {
    if (dead) return;
    auto entry = std::ranges::find(regen, key, &RegenStack::key);
    if (entry == regen.end()) entry = regen.insert(entry, {.key = key});
    // One more stack a call, up to a limit of at least 1. The new time holds for the whole entry,
    // old stacks included.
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
        // Time after the end isn't paid: with 0.1 s left, a step of 0.5 s adds 0.1 s.
        entry.waited += std::min(delta, std::max(entry.t, 0.0));
        entry.t -= delta;
        // An entry that ends is paid at once, or its last part of a tick would be lost.
        if (entry.waited < CORRODE_TICK && entry.t > 0) continue;
        const double healed = std::min(entry.hps * entry.n * entry.waited, std::max(0.0, max_shield - shield));
        shield += healed;
        entry.waited = 0;
        SimHost* host = SimHost::current();
        if (healed > 0 && host && entry.src && entry.src->is_player && entry.src.get() != this)
            host->earn_license(to_int64(healed * 2), FOR_REPAIRS);
    }
    std::erase_if(regen, [](const RegenStack& entry) { return entry.t <= 0; });
}

void Ship::ai_remote_reps(const std::vector<Ship*>& friends) {
    for (ModuleState& module : modules) {
        if (module.kind != ModuleKind::REMOTE) continue;
        const double range = module_stat(module.row, Stat::RANGE);
        Ship* neediest = nullptr;
        // Allies at 90% or more are left alone; below that the lowest share wins, and the first
        // one on a tie.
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
        // Set on each call, so a running module moves over to whoever is worst off now.
        module.target = neediest;
    }
}

} // namespace kt
