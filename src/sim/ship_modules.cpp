#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "sim/effects.h"
#include "sim/host.h"
#include "sim/refusal.h"
#include "sim/ship.h"

// Switching modules and the beat of their cycles. What they do at each beat stands in ship_module_work.cpp and its
// neighbours.
namespace kt {

static constexpr Color WARNING{1.0, 0.75, 0.4};

double Ship::_now() { return Clock::game_seconds(); }

void Ship::_say(std::string_view text) const { _game()->msg(text, WARNING); }

void Ship::_kill_beam(ModuleState& module) {
    if (module.beam) module.beam->remove();
    module.beam = nullptr;
}

void Ship::_kill_beams() {
    for (ModuleState& module : modules) _kill_beam(module);
}

void Ship::switch_off(ModuleState& module) {
    _kill_beam(module); // now: a docked ship has no later frame
    module.active = module.started = module.stopping = false;
    module.target = nullptr;
    module.timer = 0;
}

void Ship::_stop_modules(std::initializer_list<ModuleKind> kinds) {
    for (ModuleState& module : modules)
        if (module.active && std::ranges::find(kinds, module.kind) != kinds.end()) switch_off(module);
}

// ---- the switch

// Whether all of a cycle's work is done at its start.
static bool works_at_once(ModuleKind kind) {
    constexpr ModuleKind KINDS[] = {ModuleKind::WEAPON, ModuleKind::AOE,  ModuleKind::BOOSTER,   ModuleKind::REPAIRER,
                                    ModuleKind::REMOTE, ModuleKind::EWAR, ModuleKind::CAPBOOSTER};
    return std::ranges::find(KINDS, kind) != std::end(KINDS);
}

std::string Ship::toggle_module(int slot) {
    if (slot < 0 || slot >= static_cast<int>(modules.size()) || !modules[slot].row) return "";
    ModuleState& module = modules[slot];
    if (!module.active) {
        std::string why;
        if (_may_switch_on(module, &why)) _switch_on(module);
        return why;
    }
    if (!module.running(ModuleKind::SIEGE)) {
        const double rest = works_at_once(module.kind) ? module.timer : 0;
        switch_off(module);
        module.timer = rest; // or quick fingers would shoot many times a cycle
        return "";
    }
    module.stopping = !module.stopping;
    if (!module.stopping) return "Siege will continue into the next cycle";
    return strf("Siege ends when this cycle does, in %ds - it can't be cut short", std::ceil(siege_left()));
}

bool Ship::switch_on(ModuleState& module) {
    if (module.active) return true;
    if (!module.row || !_may_switch_on(module, nullptr)) return false;
    _switch_on(module);
    return true;
}

void Ship::_switch_on(ModuleState& module) {
    if (module.kind == ModuleKind::SIEGE) stop();
    if (module.needs_target()) module.target = active_target;
    module.active = true;
    module.started = module.stopping = false;
}

bool Ship::_may_switch_on(const ModuleState& module, std::string* why) const {
    const ModuleDef& row = *module.row;
    const auto says = [&](std::string_view text) { return refuse(why, [&] { return strf(text, row.name); }); };
    const auto too_far = [&](std::string_view text, double range) {
        return refuse(why, [&] { return strf(text, row.name, GameData::fmt_dist(range)); });
    };
    if (is_warping()) return says("Cannot activate modules while in warp");

    const Ship* target = ok(active_target) ? active_target->as_ship() : nullptr;
    const double away = ok(active_target) ? surface_distance_to(*active_target) : 0;
    SimHost* host = _game();
    const WeaponType burns = host ? GameData::weapon_ammo_type(module.row) : WeaponType::NONE;
    const bool scrambled = row.scram_stops && has_ewar(EwarEffect::SCRAM);

    switch (row.kind) {
    case ModuleKind::SIEGE:
        if (!GameData::is_dreadnought(stats)) return says("%s only works on a dreadnought");
        if (std::ranges::any_of(modules, [](const auto& m) { return m.active && m.kind == ModuleKind::SIEGE; }))
            return says("Already in siege mode");
        if (nav == Nav::WARP_ALIGN) return says("Cannot enter siege mode while aligning to warp");
        if (host && host->ammo_count(WeaponType::SIEGE) < GameData::SIEGE.fuel)
            return refuse(why, [] {
                return strf(
                    "Not enough Siege Fuel Blocks in your cargo hold (%d per cycle). Buy them at a station market.",
                    GameData::SIEGE.fuel);
            });
        return true;
    case ModuleKind::PASSIVE: return says("%s is a passive module - it is always working");
    case ModuleKind::WEAPON:
        if (!target) return says("You need an active hostile target");
        if (burns != WeaponType::NONE && !host->ammo_for(burns))
            return refuse(why, [&] {
                return strf("No %s ammo in your cargo hold. Buy %s at a station market.", text_of(burns),
                            charge_words(burns));
            });
        if (away > wstat(module, Stat::OPTIMAL) + 2 * wstat(module, Stat::FALLOFF))
            return says("Target is too far away for %s");
        return true;
    case ModuleKind::AOE:
        if (row.aoe != AoeType::BOMB) return true;
        if (!target) return says("%s needs a locked ship as the active target");
        if (burns != WeaponType::NONE && !host->ammo_for(burns))
            return says("No bombs in your cargo hold. Buy bomb charges at a station market.");
        if (const double range = wstat(module, Stat::RANGE); away > range)
            return too_far("Target is too far away for %s (range %s)", range);
        return true;
    case ModuleKind::REMOTE:
    case ModuleKind::EWAR:
        if (!target)
            return says(row.kind == ModuleKind::REMOTE ? "%s needs a locked friendly ship as the active target"
                                                       : "%s needs a locked ship as the active target");
        if (const double range = mstat(module.row, Stat::RANGE); away > range)
            return too_far("Target is too far away for %s (range %s)", range);
        return true;
    case ModuleKind::PROP: return !scrambled || says("Cannot activate %s while warp scrambled");
    case ModuleKind::CAPBOOSTER:
        return !host || host->ammo_count(WeaponType::CAPBOOSTER) > 0 ||
               says("No Cap Booster Charges in your cargo hold. Buy them at a station market.");
    case ModuleKind::JUMP:
        if (scrambled) return says("Cannot activate %s while warp scrambled");
        if (in_siege()) return says("Cannot jump while in siege mode");
        if (const double rest = module.ready_at - _now(); rest > 0)
            return refuse(why, [&] { return strf("%s is recharging (%ds)", row.name, std::ceil(rest)); });
        return true;
    case ModuleKind::MINER:
        if (!ok(active_target) || active_target->kind != ObjectKind::ASTEROID)
            return says("Lock and select an asteroid to mine");
        if (const double range = mstat(module.row, Stat::RANGE); away > range)
            return refuse(why, [&] { return strf("Asteroid is out of mining range (%s)", GameData::fmt_dist(range)); });
        return true;
    case ModuleKind::LAUNCHER:
    case ModuleKind::BOOSTER:
    case ModuleKind::REPAIRER:
    case ModuleKind::TCOMP:
    case ModuleKind::HARDENER:
    case ModuleKind::NONE: break;
    }
    return true;
}

std::string_view Ship::charge_words(WeaponType type) {
    return type == WeaponType::CORROSION ? "corrosion canisters" : "rail slugs";
}

// ---- the beat

void Ship::_update_modules(double delta) {
    for (ModuleState& module : modules) {
        if (!module.row || module.kind == ModuleKind::PASSIVE) continue;
        if (module.active || module.beam) _update_beam(module);
        module.timer -= delta;
        if (!module.active) {
            if (module.ramp > 0 && (module.idle += delta) > GameData::RAMP_GRACE) _cool(module);
            continue;
        }
        if (module.timer > 0) continue;
        if (module.started && !_end_cycle(module)) continue;

        const double cost = mstat(module.row, Stat::CAP);
        if (cap < cost) {
            _notify("%s deactivated: not enough capacitor", module.row->name);
            switch_off(module);
        } else if (!_start_cycle(module)) {
            switch_off(module);
        } else {
            cap -= cost;
            module.started = true;
            module.timer = mstat(module.row, Stat::CYCLE);
        }
        if (dead) return;
    }
}

void Ship::_update_beam(ModuleState& module) {
    const bool wanted =
        module.active && ok(module.target) &&
        (module.kind == ModuleKind::MINER || module.kind == ModuleKind::EWAR || module.kind == ModuleKind::REMOTE);
    if (!wanted) return _kill_beam(module);
    if (module.beam) {
        if (module.beam->dst != module.target.get()) module.beam->dst = module.target; // pilots re-aim running modules
        return;
    }
    const bool ewar_beam = module.kind == ModuleKind::EWAR;
    module.beam = Effects::persistent_beam(
        parent(), *this, *module.target,
        ewar_beam ? GameData::EWAR_EFFECTS[module.row->effect].color : module.row->color, ewar_beam ? 0.08 : 0.2);
}

// What is done when a cycle has run out; false when no other one follows.
bool Ship::_end_cycle(ModuleState& module) {
    switch (module.kind) {
    case ModuleKind::MINER: _finish_mining(module); return module.active;
    case ModuleKind::JUMP: _micro_jump(module); return false;
    case ModuleKind::SIEGE:
        if (!module.stopping) return true;
        switch_off(module);
        _notify("Siege mode ended - engines and warp drive back online");
        return false;
    case ModuleKind::WEAPON:
    case ModuleKind::AOE:
    case ModuleKind::LAUNCHER:
    case ModuleKind::PROP:
    case ModuleKind::BOOSTER:
    case ModuleKind::REPAIRER:
    case ModuleKind::EWAR:
    case ModuleKind::TCOMP:
    case ModuleKind::HARDENER:
    case ModuleKind::CAPBOOSTER:
    case ModuleKind::PASSIVE:
    case ModuleKind::REMOTE:
    case ModuleKind::NONE: break;
    }
    return true;
}

} // namespace kt
