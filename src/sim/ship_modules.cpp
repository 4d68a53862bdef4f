/*
 * Switches modules on and off and drives their cycles. Both toggle_module() and switch_on() ask
 * _may_switch_on() and then just set flags; the first cycle begins in _update_modules(), once the
 * module's timer has run out. There each due module ends its old cycle, is checked against the
 * capacitor, starts the next one and pays for it. switch_off() is the common way out, and clears
 * flags, target and beam together.
 */
#include "data/module_kinds.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "sim/effects.h"
#include "sim/host.h"
#include "sim/refusal.h"
#include "sim/ship.h"
#include "sim/sides.h"

// Switching modules and the beat of their cycles. What they do at each beat stands in ship_module_work.cpp and its
// neighbours.
namespace kt {

static constexpr Color WARNING{1.0, 0.75, 0.4};

// Uses the host untested, so a caller must know that there is one.
void Ship::_say(std::string_view text) const { players_host()->msg(text, WARNING); }

// Can be called repeatedly: the pointer is cleared, and a module without a beam is left as it is.
void Ship::_kill_beam(ModuleState& module) {
    if (module.beam) module.beam->remove();
    module.beam = nullptr;
}

void Ship::_kill_beams() {
    for (ModuleState& module : modules) _kill_beam(module);
}

// The next cycle begins no sooner for that: who switches often would shoot or repair many times in one.
void Ship::switch_off(ModuleState& module) {
    _kill_beam(module); // now: a docked ship has no later frame
    module.active = module.started = module.stopping = false;
    module.target = nullptr;
    // Kinds marked at_once keep the rest of their timer: switched off with 3 s left and on again
    // after 1 s, such a module still waits 2 s. The others start afresh.
    if (!MODULE_KINDS[module.kind].at_once) module.timer = 0;
}

void Ship::_stop_modules(ModuleKinds kinds) {
    for (ModuleState& module : modules)
        if (module.active && kinds.has(module.kind)) switch_off(module);
}

bool Ship::has_module(ModuleKinds kinds) const {
    return std::ranges::any_of(modules, [&](const ModuleState& module) { return kinds.has(module.kind); });
}

// ---- the switch

Refusal Ship::toggle_module(int slot) {
    // An invalid or empty slot is passed over without a reason given.
    if (slot < 0 || slot >= static_cast<int>(modules.size()) || !modules[slot].row) return {};
    ModuleState& module = modules[slot];
    if (!module.active) {
        Refusal why;
        if (_may_switch_on(module, &why)) _switch_on(module);
        return why;
    }
    if (!module.running(ModuleKind::SIEGE)) {
        switch_off(module);
        return {};
    }
    // A running siege is not switched off here. The flag is read by _end_cycle(), so until then a
    // second press takes the order back.
    module.stopping = !module.stopping;
    if (module.stopping)
        notify("Siege ends when this cycle does, in %ds - it can't be cut short", std::ceil(siege_left()));
    else
        notify("Siege will continue into the next cycle");
    return {};
}

// Unlike toggle_module(), this leaves a running module on and gives no reason when it fails.
bool Ship::switch_on(ModuleState& module) {
    if (module.active) return true;
    if (!module.row || !_may_switch_on(module, nullptr)) return false;
    _switch_on(module);
    return true;
}

void Ship::_switch_on(ModuleState& module) {
    if (module.kind == ModuleKind::SIEGE) stop();
    // The target is fixed at this moment; choosing another active target later does not turn a
    // running module.
    if (module.needs_target()) module.target = active_target;
    module.active = true;
    // With `started` unset, the loop does not try to end a cycle that never began. The timer is
    // left alone, so any remaining wait still counts.
    module.started = module.stopping = false;
}

// ---- whether a module may be switched on; most texts name it

bool Ship::_may_switch_on(const ModuleState& module, Refusal* why) const {
    // Holds for all kinds, so the two checks that follow need not look at warp.
    if (is_warping()) return refuse(why, [] { return "Cannot activate modules while in warp"; });
    return module.needs_target() ? _may_aim(module, why) : _may_run(module, why);
}

// Where the player gets charges that the hold lacks.
static std::string way_to(const SimHost& host, WeaponType type, std::string_view charges) {
    const std::string ashore = host.ammo_ashore(type);
    return ashore.empty() ? strf("Buy %s at a station market.", charges) : ashore;
}

// At the active target.
bool Ship::_may_aim(const ModuleState& module, Refusal* why) const {
    const ModuleDef& row = *module.row;
    const auto says = [&](std::string_view text) { return refuse(why, [&] { return strf(text, row.name); }); };
    const SpaceObject* target = ok(active_target) ? active_target.get() : nullptr;
    // The 0 without a target can't pass for being in range, because each branch refuses a missing
    // target before it compares distances.
    const double away = target ? surface_distance_to(*target) : 0;
    if (row.kind == ModuleKind::MINER) {
        if (!target || target->kind != ObjectKind::ASTEROID) return says("Lock and select an asteroid to mine");
        const double range = module_stat(row, Stat::RANGE);
        return away <= range ||
               refuse(why, [&] { return strf("Asteroid is out of mining range (%s)", GameData::fmt_dist(range)); });
    }

    const bool is_ship = target && target->as_ship();
    SimHost* host = players_host();
    // Without a player's host nothing is burned, which also keeps is_empty() from touching a null
    // host.
    const WeaponType burns = host ? GameData::weapon_ammo_type(row) : WeaponType::NONE;
    const auto is_empty = [&] { return burns != WeaponType::NONE && !host->ammo_for(burns); };
    const auto reaches = [&](double range) {
        return away <= range || refuse(why, [&] {
                   return strf("Target is too far away for %s (range %s)", row.name, GameData::fmt_dist(range));
               });
    };
    if (row.kind == ModuleKind::WEAPON) {
        if (!is_ship) return says("You need an active hostile target");
        if (is_empty())
            return refuse(why, [&] {
                return strf("No %s ammo in your cargo hold. %s", text_of(burns),
                            way_to(*host, burns, _charge_words(burns)));
            });
        // The same limit as in _shoot(), so a weapon allowed here is not turned back at once:
        // optimal 10 and falloff 5 reach to 20.
        return away <= loaded_stat(module, Stat::OPTIMAL) + 2 * loaded_stat(module, Stat::FALLOFF) ||
               says("Target is too far away for %s");
    }
    if (row.kind == ModuleKind::AOE) {
        if (!is_ship) return says("%s needs a locked ship as the active target");
        if (is_empty())
            return refuse(why, [&] { return "No bombs in your cargo hold. " + way_to(*host, burns, "bomb charges"); });
        return reaches(loaded_stat(module, Stat::RANGE));
    }
    // Only the player is held to friendly targets here; for other ships any ship will do.
    if (row.kind == ModuleKind::REMOTE && (!is_ship || (is_player && at_war(faction, *target->as_ship()))))
        return says("%s needs a locked friendly ship as the active target");
    if (!is_ship) return says("%s needs a locked ship as the active target");
    return reaches(module_stat(row, Stat::RANGE));
}

// Without a target.
bool Ship::_may_run(const ModuleState& module, Refusal* why) const {
    const ModuleDef& row = *module.row;
    const auto says = [&](std::string_view text) { return refuse(why, [&] { return strf(text, row.name); }); };
    SimHost* host = players_host();
    // False without a host, so ships of others need no charges, and the refusals below can use the
    // host freely.
    const auto lacks = [&](WeaponType charge, long long count) { return host && host->ammo_count(charge) < count; };
    switch (row.kind) {
    case ModuleKind::SIEGE:
        if (!GameData::is_dreadnought(stats)) return says("%s only works on a dreadnought");
        // A ship can run one siege module at a time; a second would burn fuel of its own.
        if (std::ranges::any_of(modules, [](const auto& m) { return m.active && m.kind == ModuleKind::SIEGE; }))
            return says("Already in siege mode");
        if (nav == Nav::WARP_ALIGN) return says("Cannot enter siege mode while aligning to warp");
        return !lacks(WeaponType::SIEGE, GameData::SIEGE.fuel) || refuse(why, [&] {
            return strf("Not enough Siege Fuel Blocks in your cargo hold (%d per cycle). %s", GameData::SIEGE.fuel,
                        way_to(*host, WeaponType::SIEGE, "them"));
        });
    case ModuleKind::PASSIVE: return says("%s is a passive module - it is always working");
    case ModuleKind::CAPBOOSTER:
        return !lacks(WeaponType::CAPBOOSTER, 1) || refuse(why, [&] {
            return "No Cap Booster Charges in your cargo hold. " + way_to(*host, WeaponType::CAPBOOSTER, "them");
        });
    case ModuleKind::PROP:
    case ModuleKind::JUMP:
        if (row.scram_stops && has_ewar(EwarEffect::SCRAM)) return says("Cannot activate %s while warp scrambled");
        if (row.kind == ModuleKind::PROP) return true;
        if (in_siege()) return says("Cannot jump while in siege mode");
        // Rounded up, so that a wait is not shown as 0: ready at 1180 and now 1150.4 leaves 29.6,
        // shown as 30.
        if (const double rest = module.ready_at - Clock::game_seconds(); rest > 0)
            return refuse(why, [&] { return strf("%s is recharging (%ds)", row.name, std::ceil(rest)); });
        return true;
    default: return true;
    }
}

std::string_view Ship::_charge_words(WeaponType type) {
    return type == WeaponType::CORROSION ? "corrosion canisters" : "rail slugs";
}

// ---- the beat

void Ship::_update_modules(double delta) {
    for (ModuleState& module : modules) {
        if (!module.row || module.kind == ModuleKind::PASSIVE) continue;
        // Also for a module that is off but still has a beam, so that the beam is cleared away.
        if (module.active || module.beam) _update_beam(module);
        // Runs on while the module is off, so the wait kept by switch_off() passes in that time
        // too.
        module.timer -= delta;
        if (!module.active) {
            // The idle time is counted here and set back to 0 by each shot, so a short pause in
            // firing does not cost the ramp.
            if (module.ramp > 0 && (module.idle += delta) > GameData::RAMP_GRACE) _cool(module);
            continue;
        }
        if (module.timer > 0) continue;
        // Skipped before the first cycle, which has nothing to finish. A false result means that
        // the module is already off.
        if (module.started && !_end_cycle(module)) continue;

        const double cost = module_stat(module.row, Stat::CAP);
        // Tested before the work and charged after it, so a refused cycle is free. A module that
        // refills the capacitor must therefore afford its own cost first: 15 does not start one
        // that costs 20.
        if (cap < cost) {
            notify("%s deactivated: not enough capacitor", module.row->name);
            switch_off(module);
        } else if (!_start_cycle(module)) {
            switch_off(module);
        } else {
            cap -= cost;
            module.started = true;
            // Set anew instead of added, so the fraction of a frame by which the last cycle ran
            // over is dropped.
            module.timer = module_stat(module.row, Stat::CYCLE);
        }
        // The work of a cycle may have killed this very ship, and its other modules must not act
        // after that.
        if (dead) return;
    }
}

void Ship::_update_beam(ModuleState& module) {
    // Kinds that deal damage get no lasting beam; turrets draw a short flash for each shot
    // instead.
    const bool wanted = module.active && ok(module.target) && !MODULE_KINDS[module.kind].damages;
    if (!wanted) return _kill_beam(module);
    if (module.beam) {
        // The beam is turned towards the new target rather than rebuilt.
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
    // _finish_mining() switches the module off when the rock or the room in the hold has run out,
    // so `active` tells whether to go on.
    case ModuleKind::MINER: _finish_mining(module); return module.active;
    // A jump is a single act: _micro_jump() switches the module off whether or not it succeeds.
    case ModuleKind::JUMP: _micro_jump(module); return false;
    case ModuleKind::SIEGE:
        // Without the order to stop, siege goes on, and _siege_cycle() takes the next load of
        // fuel.
        if (!module.stopping) return true;
        switch_off(module);
        notify("Siege mode ended - engines and warp drive back online");
        return false;
    default: return true;
    }
}

} // namespace kt
