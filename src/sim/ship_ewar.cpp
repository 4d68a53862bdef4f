/*
 * Keeps the electronic warfare effects acting on a ship and lets its own modules put them on
 * others. _start_ewar() works out a strength and hands it to the target's apply_ewar(), which
 * keeps one entry per effect and source key; _tick_ewar() lets the entries run out. The query
 * methods combine entries of one effect by product or by sum, depending on the effect, and locks,
 * aiming and warp read the result.
 */
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "sim/host.h"
#include "sim/ship.h"

namespace kt {

// A module renews its effect once per cycle. With a cycle of 5 s the effect lasts 5.75 s, so a
// frame's delay between two cycles leaves no gap.
static constexpr double LINGERS = 0.75; // seconds by which an effect outlives its cycle
static constexpr double JAM_NOTE_GAP = 4; // seconds between two notes on a disrupted warp drive

// ---- what acts on this ship

bool Ship::has_ewar(EwarEffect effect) const {
    return std::ranges::find(ewar, effect, &EwarEntry::effect) != ewar.end();
}

// What is left of the affected value: two entries of 0.5 leave 0.5 * 0.5 = 0.25, and no entry
// leaves 1. The clamp keeps a single entry from taking more than EWAR_MAX_STRENGTH.
double Ship::ewar_mult(EwarEffect effect) const {
    double left = 1;
    for (const EwarEntry& entry : ewar)
        if (entry.effect == effect) left *= 1 - std::clamp(entry.strength, 0.0, GameData::EWAR_MAX_STRENGTH);
    return left;
}

// Paint multiplies upwards and has no upper limit here: 0.3 and 0.2 give 1.3 * 1.2 = 1.56.
double Ship::paint_mult() const {
    double factor = 1;
    for (const EwarEntry& entry : ewar)
        if (entry.effect == EwarEffect::PAINT) factor *= 1 + entry.strength;
    return factor;
}

static double summed(const std::vector<EwarEntry>& entries, EwarEffect effect) {
    double total = 0;
    for (const EwarEntry& entry : entries)
        if (entry.effect == effect) total += entry.strength;
    return total;
}

double Ship::warp_jam() const { return summed(ewar, EwarEffect::SCRAM) + summed(ewar, EwarEffect::POINT); }
// The small margin keeps rounding in the sum from blocking a ship whose stabilisers exactly match
// the jam: 2 against 2 is free, 2 against 1 is blocked.
bool Ship::warp_blocked() const { return warp_jam() > warp_stab + 0.001; }

// Turns the combined effect into one strength for display: two shares of 0.5 become 0.75, a paint
// factor of 1.56 becomes 0.56, and the rest are plain sums.
double Ship::ewar_total(EwarEffect effect) const {
    if (GameData::EWAR_EFFECTS[effect].takes_share) return 1 - ewar_mult(effect);
    return effect == EwarEffect::PAINT ? paint_mult() - 1 : summed(ewar, effect);
}

// Names come in the order of `effects`, each one once, so two ships that share a display name
// appear as one.
std::vector<std::string> Ship::ewar_sources(std::initializer_list<EwarEffect> effects) const {
    std::vector<std::string> names;
    for (const EwarEffect effect : effects)
        for (const EwarEntry& entry : ewar)
            if (entry.effect == effect && entry.src && std::ranges::find(names, entry.src->display_name) == names.end())
                names.push_back(entry.src->display_name);
    return names;
}

std::vector<EwarSummary> Ship::ewar_list() const {
    std::vector<EwarSummary> list;
    for (const EwarEffect effect : GameData::EWAR_ORDER)
        if (has_ewar(effect)) list.push_back({effect, ewar_total(effect), ewar_sources({effect})});
    return list;
}

void Ship::apply_ewar(EwarEffect effect, const SourceKey& key, double strength, double duration, Ship* source) {
    if (dead || out_of_play()) return;
    // Must be read before the entry is inserted. It limits log and message to the first entry of
    // an effect, so that renewals and further sources stay silent.
    const bool fresh = !has_ewar(effect);
    auto entry = std::ranges::find_if(ewar, [&](const EwarEntry& e) { return e.effect == effect && e.key == key; });
    if (entry == ewar.end()) entry = ewar.insert(entry, {.effect = effect, .key = key});
    entry->strength = strength;
    entry->t = duration;
    entry->src = source;
    if (source && faction != ShipFaction::PLAYER) aggressor = source;
    if (fresh && combat_log) combat_log->ewar(*this, effect, strength, source);
    if (SimHost* host = players_host(); host && fresh && source) {
        const bool holds = effect == EwarEffect::SCRAM || effect == EwarEffect::POINT || effect == EwarEffect::WEB ||
                           effect == EwarEffect::JAM;
        host->msg(strf("%s by %s: %s", GameData::EWAR_EFFECTS[effect].name, source->display_name,
                       GameData::ewar_effect_text(effect, strength)),
                  holds ? Color(1.0, 0.45, 0.4) : Color(1.0, 0.75, 0.4));
    }
    // The consequences come after the entry is stored. Losing all locks also switches off the
    // modules aimed at those targets.
    if (effect == EwarEffect::SCRAM) _scram_shutdown();
    if (effect == EwarEffect::JAM) unlock_all();
}

void Ship::_tick_ewar(double delta) {
    // Counted down before the early return, so the pause between notes runs out even when nothing
    // acts on the ship.
    _jam_note = std::max(0.0, _jam_note - delta);
    if (ewar.empty()) return;
    for (EwarEntry& entry : ewar) entry.t -= delta;
    // An effect ends with its source, not just with its time. An entry applied without a source
    // therefore goes at the next tick.
    std::erase_if(ewar, [](const EwarEntry& entry) { return entry.t <= 0 || !entry.src || entry.src->dead; });
    // Repeated each tick, so a module that got switched on during a scramble is stopped too.
    if (has_ewar(EwarEffect::SCRAM)) _scram_shutdown();
}

void Ship::_scram_shutdown() {
    for (ModuleState& module : modules) {
        if (!module.active || !module.row->scram_stops) continue;
        switch_off(module);
        notify("%s shut down: you are warp scrambled", module.row->name);
    }
}

void Ship::_note_jammed() {
    if (!is_player || _jam_note > 0) return;
    _jam_note = JAM_NOTE_GAP;
    notify("Warp drive disrupted by %s - holding alignment",
           joined(ewar_sources({EwarEffect::SCRAM, EwarEffect::POINT}), ", "));
}

// ---- what this ship does to others

bool Ship::_start_ewar(ModuleState& module) {
    Ship* target = target_of(module);
    if (!target) return false;
    const ModuleDef& row = *module.row;
    if (surface_distance_to(*target) > module_stat(row, Stat::RANGE)) {
        notify("%s: target out of range", row.name);
        return false;
    }
    double strength = 0;
    switch (row.effect) {
    case EwarEffect::NEUT:
        strength = module_stat(row, Stat::AMOUNT);
        target->cap = std::max(0.0, target->cap - strength);
        break;
    case EwarEffect::NOS: {
        strength = module_stat(row, Stat::AMOUNT);
        // Moves what the target has: wanting 50 from a capacitor of 30 takes 30. What exceeds this
        // ship's own maximum is lost.
        const double taken = std::min(strength, target->cap);
        target->cap -= taken;
        cap = std::min(max_cap, cap + taken);
        break;
    }
    case EwarEffect::JAM:
        strength = GameData::jam_chance(module_stat(row, Stat::STRENGTH), target->radius);
        // A failed jam is still a paid cycle, and it still provokes a target outside the player's
        // faction.
        if (!dice().chance(strength)) {
            if (combat_log) combat_log->jam_failed(*this, *target, row.name, strength);
            if (target->faction != ShipFaction::PLAYER) target->aggressor = this;
            return true;
        }
        break;
    case EwarEffect::WEB:
        // By id: a drone has no hull in the catalogue, and a boss weighs what its hull does.
        strength = GameData::web_strength(module_stat(row, Stat::STRENGTH), GameData::ship_mass(ship_id),
                                          GameData::ship_mass(target->ship_id));
        break;
    case EwarEffect::SCRAM:
    case EwarEffect::POINT:
    case EwarEffect::PAINT:
    case EwarEffect::DAMP:
    case EwarEffect::TDISRUPT:
    case EwarEffect::NONE: strength = module_stat(row, Stat::STRENGTH); break;
    }
    // The key joins ship and module slot, so a module renews its own entry while a second module
    // adds another.
    target->apply_ewar(row.effect, {id(), module.idx}, strength, module_stat(row, Stat::CYCLE) + LINGERS, this);
    return true;
}

} // namespace kt
