/*
 * Damage runs through shield, armor and hull in that order, each layer passing on the raw
 * remainder it could not stop. Single hits and corrosion ticks both enter through take_damage(),
 * which changes the layers first, then reports to display, meter and log, and calls die() last.
 * Corrosion is held as one entry per source key; apply_corrosion() renews it and _tick_corrosion()
 * turns it into hits.
 */
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "sim/effects.h"
#include "sim/host.h"
#include "sim/ship.h"

namespace kt {

// Takes what it can of `amount`, which leaves the raw damage that goes through. Returns the hit points lost.
static double absorb(double& amount, double& layer, double resist) {
    // With amount 100, layer 30 and resist 0.5, 50 points would arrive, so the layer is emptied at
    // a price of 30 / 0.5 = 60 raw points, and 40 go on to meet the next layer's own resist.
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

void Ship::take_damage(const Hit& given) {
    // The negated comparison turns away NaN as well as negative amounts.
    if (dead || invulnerable || out_of_play() || !(given.amount >= 0)) return;
    Hit hit = given;
    if (hit.profile == DamageProfile()) hit.profile = GameData::OMNI;
    const ResistTable& table = resists();
    const auto resist = [&](Layer layer) { return GameData::layer_resist(table, layer, hit.profile); };

    LayerDamage lost;
    double rest = hit.amount;
    lost.shield = absorb(rest, shield, resist(Layer::SHIELD));
    if (rest > 0) lost.armor = absorb(rest, armor, resist(Layer::ARMOR));
    if (rest > 0) {
        const double before = hull;
        hull -= rest * (1 - resist(Layer::HULL));
        // Counts just the hull that was there: with 20 left and 50 arriving, hull becomes -30 but
        // the loss is 20.
        lost.hull = std::max(0.0, before - std::max(hull, 0.0));
    }

    _show_impact(hit, lost);
    if (dps_meter) dps_meter->record(*this, hit, lost);
    if (combat_log) combat_log->damage(*this, hit, lost);
    if (hit.source && faction != ShipFaction::PLAYER) aggressor = hit.source;
    if (hit.source && is_player) last_attacker = hit.source;
    if (hull > 0) return;
    if (combat_log) combat_log->died(*this, hit);
    die(hit.source);
}

void Ship::_show_impact(const Hit& hit, const LayerDamage& lost) {
    if (lost.total() <= 0 || !SimHost::current()) return;
    if (faction != ShipFaction::PLAYER && !(hit.source && hit.source->faction == ShipFaction::PLAYER)) return;
    const Layer layer = lost.hull > 0 ? Layer::HULL : lost.armor > 0 ? Layer::ARMOR : Layer::SHIELD;
    if (combat_fx) {
        combat_fx->number(*this, {lost.total(), layer, is_player, hit.over_time, hit.crit});
        if (is_player) combat_fx->incoming(hit.source, layer);
    }
    const int64_t now = Clock::ticks_msec();
    // Damage over time still shows its numbers above, but the impact effect is kept for direct
    // hits, at least IMPACT_GAP apart.
    if (hit.over_time || now < _fx_next) return;
    _fx_next = now + IMPACT_GAP;
    Vec3 direction =
        hit.source ? normalized(hit.source->global_position() - global_position()) : visual_dice().direction(0.7);
    if (direction == Vec3(0)) direction = UP;
    Effects::impact(parent(), *this, radius, layer, direction, hit.crit);
}

// ---- damage over time

void Ship::apply_corrosion(const SourceKey& key, double per_stack, int max_stacks, double duration,
                           const DamageProfile& profile, Ship* source) {
    if (dead || out_of_play()) return;
    auto entry = std::ranges::find(corrosion, key, &CorrosionStack::key);
    if (entry == corrosion.end()) entry = corrosion.insert(entry, {.key = key});
    // At the limit, a further application adds no stack but still renews duration, rate and
    // profile. `waited` is left alone, so reapplying does not put off the next tick.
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

// Sums over entries, where corrosion_stacks() takes the highest: 3 stacks at 4 and 2 stacks at 5
// give 22 here and 3 there. A null source counts everyone's.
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
        // Time beyond the end of the effect is not charged: with 0.2 s left and a delta of 0.5,
        // 0.2 s is added, and the expired entry pays out that last part below.
        entry.waited += std::min(delta, std::max(entry.t, 0.0));
        entry.t -= delta;
        if (entry.waited < CORRODE_TICK && entry.t > 0) continue;
        const Hit tick{.amount = entry.dps * entry.n * entry.waited,
                       .source = entry.src,
                       .profile = entry.profile,
                       .over_time = true};
        entry.waited = 0;
        if (tick.amount <= 0) continue;
        take_damage(tick);
        if (dead) return;
    }
    // Only now, so that the log knows the stacks of the last tick.
    std::erase_if(corrosion, [](const CorrosionStack& entry) { return entry.t <= 0; });
}

// ---- death

void Ship::die(Ship* killer) {
    if (dead) return;
    dead = removed = true;
    _kill_beams();
    Effects::explosion(parent(), global_position(), 3 * radius);
    // Emitted before free_later(), so that listeners still get a usable ship.
    died.emit(*this, killer);
    free_later();
}

// Leaves without explosion or `died` signal, so nobody is told of a kill.
void Ship::remove_quietly() {
    dead = true;
    _kill_beams();
    vanish();
}

} // namespace kt
