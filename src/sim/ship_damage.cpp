#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "sim/effects.h"
#include "sim/host.h"
#include "sim/ship.h"

namespace kt {

// Takes what it can of `amount`, which leaves the raw damage that goes through. Returns the hit points lost.
static double absorb(double& amount, double& layer, double resist) {
    const double passes = 1 - resist, before = std::max(layer, 0.0);
    if (amount * passes <= before) {
        layer = before - amount * passes;
        amount = 0;
    } else {
        amount -= before / std::max(passes, 0.0001);
        layer = 0;
    }
    return before - layer;
}

void Ship::take_damage(double amount, Ship* source, const DamageProfile& given) {
    if (dead || invulnerable || out_of_play() || !(amount >= 0)) return;
    const DamageProfile profile = given == DamageProfile() ? GameData::OMNI : given;
    const ResistTable& table = resists();
    const auto resist = [&](Layer layer) { return GameData::layer_resist(table, layer, profile); };

    LayerDamage lost;
    double rest = amount;
    lost.shield = absorb(rest, shield, resist(Layer::SHIELD));
    if (rest > 0) lost.armor = absorb(rest, armor, resist(Layer::ARMOR));
    if (rest > 0) {
        const double before = hull;
        hull -= rest * (1 - resist(Layer::HULL));
        lost.hull = std::max(0.0, before - std::max(hull, 0.0));
    }

    _show_impact(source, lost);
    if (dps_meter) dps_meter->record(*this, source, lost, profile);
    if (combat_log) combat_log->damage(*this, source, lost, profile, amount);
    if (source && faction != ShipFaction::PLAYER) aggressor = source;
    if (source && is_player) last_attacker = source;
    if (hull <= 0) die(source);
}

void Ship::_show_impact(Ship* source, const LayerDamage& lost) {
    if (lost.total() <= 0 || !SimHost::current()) return;
    if (faction != ShipFaction::PLAYER && !(source && source->faction == ShipFaction::PLAYER)) return;
    const Layer layer = lost.hull > 0 ? Layer::HULL : lost.armor > 0 ? Layer::ARMOR : Layer::SHIELD;
    if (combat_fx) {
        combat_fx->number(*this, {lost.total(), layer, is_player, _dot_tick, _crit_shot});
        if (is_player) combat_fx->incoming(source, layer);
    }
    const int64_t now = Clock::ticks_msec();
    if (_dot_tick || now < _fx_next) return;
    _fx_next = now + IMPACT_GAP;
    Vec3 direction = source ? normalized(source->global_position() - global_position()) : visual_dice().direction(0.7);
    if (direction == Vec3(0)) direction = UP;
    Effects::impact(parent(), *this, radius, layer, direction, _crit_shot);
}

// ---- damage over time

void Ship::apply_corrosion(const SourceKey& key, double per_stack, int max_stacks, double duration,
                           const DamageProfile& profile, Ship* source) {
    if (dead || out_of_play()) return;
    auto entry = std::ranges::find(corrosion, key, &CorrosionStack::key);
    if (entry == corrosion.end()) entry = corrosion.insert(entry, {.key = key});
    entry->n = std::min(entry->n + 1, std::max(1, max_stacks));
    entry->t = duration;
    entry->dps = per_stack;
    entry->profile = profile;
    entry->src = source;
}

int Ship::corrosion_stacks(const Ship* source) const {
    int most = 0;
    for (const CorrosionStack& entry : corrosion)
        if (!source || entry.src == source) most = std::max(most, entry.n);
    return most;
}

double Ship::corrosion_dps(const Ship* source) const {
    double total = 0;
    for (const CorrosionStack& entry : corrosion)
        if (!source || entry.src == source) total += entry.dps * entry.n;
    return total;
}

void Ship::_tick_corrosion(double delta) {
    if (corrosion.empty() || out_of_play()) return; // it waits for the end of a jump
    for (size_t i = 0; i < corrosion.size(); ++i) {
        CorrosionStack& entry = corrosion[i];
        entry.waited += std::min(delta, std::max(entry.t, 0.0));
        entry.t -= delta;
        if (entry.waited < CORRODE_TICK && entry.t > 0) continue;
        const double amount = entry.dps * entry.n * entry.waited;
        const DamageProfile profile = entry.profile; // a listener may change the list
        const Ref<Ship> source = entry.src;
        entry.waited = 0;
        if (amount <= 0) continue;
        _dot_tick = true;
        take_damage(amount, source, profile);
        _dot_tick = false;
        if (dead) return;
    }
    // Only now, so that the log knows the last tick for what it is.
    std::erase_if(corrosion, [](const CorrosionStack& entry) { return entry.t <= 0; });
}

// ---- death

void Ship::die(Ship* killer) {
    if (dead) return;
    dead = removed = true;
    _kill_beams();
    Effects::explosion(parent(), global_position(), 3 * radius);
    if (combat_log) combat_log->died(*this, killer);
    died.emit(*this, killer);
    free_later();
}

void Ship::remove_quietly() {
    dead = true;
    _kill_beams();
    vanish();
}

} // namespace kt
