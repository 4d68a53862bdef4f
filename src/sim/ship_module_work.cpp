/*
 * Carries out what each kind of module does at the beat of its cycle. _start_cycle() is called
 * before the capacitor is charged, and its result decides whether the cycle is paid for or the
 * module switched off. Most work is done at once at the start, but a jump just spools up there and
 * happens in _micro_jump() when the cycle has run out.
 */
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "sim/aoe.h"
#include "sim/host.h"
#include "sim/ship.h"

namespace kt {

// What a module does at the start of each cycle; false switches it off, unpaid.
bool Ship::_start_cycle(ModuleState& module) {
    const ModuleDef& row = *module.row;
    switch (module.kind) {
    case ModuleKind::WEAPON: return _shoot(module);
    case ModuleKind::AOE: return Aoe::fire(*this, module);
    case ModuleKind::MINER: return _start_mining(module);
    case ModuleKind::REMOTE: return _remote_repair(module);
    case ModuleKind::EWAR: return _start_ewar(module);
    // The gain comes at the start of the cycle and is cut at the maximum: 90 of 100 plus 30 gives
    // 100.
    case ModuleKind::BOOSTER: shield = std::min(max_shield, shield + module_stat(row, Stat::AMOUNT)); return true;
    case ModuleKind::REPAIRER: armor = std::min(max_armor, armor + module_stat(row, Stat::AMOUNT)); return true;
    case ModuleKind::CAPBOOSTER:
        if (SimHost* host = players_host(); host && !host->consume_ammo(WeaponType::CAPBOOSTER)) {
            notify("%s: out of Cap Booster Charges", row.name);
            return false;
        }
        cap = std::min(max_cap, cap + module_stat(row, Stat::AMOUNT));
        return true;
    case ModuleKind::SIEGE: return _siege_cycle(module);
    case ModuleKind::JUMP:
        // Refused here before any cost, and tested again when the jump is due.
        if (has_ewar(EwarEffect::SCRAM) || in_siege()) return false;
        notify("%s spooling up: jumping %s in %ds", row.name, GameData::fmt_dist(module_stat(row, Stat::JUMP)),
               std::round(module_stat(row, Stat::CYCLE)));
        return true;
    case ModuleKind::LAUNCHER:
    case ModuleKind::PROP:
    case ModuleKind::TCOMP:
    case ModuleKind::HARDENER:
    case ModuleKind::PASSIVE:
    case ModuleKind::NONE: break; // these work by running
    }
    return true;
}

static constexpr Color SIEGE_COLOR{1.0, 0.55, 0.2}, JUMP_COLOR{0.5, 0.8, 1.0};

bool Ship::_siege_cycle(ModuleState& module) {
    if (SimHost* host = players_host()) {
        // The whole amount is counted first, so that a short supply is not partly burned.
        if (host->ammo_count(WeaponType::SIEGE) < GameData::SIEGE.fuel) {
            notify("%s: out of Siege Fuel Blocks - siege mode ended", module.row->name);
            return false;
        }
        for (int i = 0; i < GameData::SIEGE.fuel; ++i) host->consume_ammo(WeaponType::SIEGE);
    }
    // Done each cycle, not just on entry, so the ship is brought to rest again whenever siege goes
    // on.
    velocity = Vec3(0);
    if (module.started) return true; // it goes on
    Aoe::shockwave_fx(parent(), global_position(), 2.5 * radius, SIEGE_COLOR, 0.9);
    notify("Siege mode engaged: x%.1f capital weapon damage, locked in place for %ds", module.row->damage_mult,
           std::round(module_stat(module.row, Stat::CYCLE)));
    return true;
}

void Ship::_micro_jump(ModuleState& module) {
    switch_off(module);
    // Set before the test below, so a failed jump costs the full cooldown as well. _may_run()
    // reads it.
    module.ready_at = Clock::game_seconds() + module_stat(module.row, Stat::COOLDOWN);
    // A scramble or a warp may have begun while the module was spooling up.
    if (has_ewar(EwarEffect::SCRAM) || in_siege() || is_warping()) return notify("%s: jump failed", module.row->name);
    const double jump = module_stat(module.row, Stat::JUMP);
    // Follows the flight path; a ship that is nearly at rest jumps where its nose points.
    const Vec3 course = length(velocity) > 0.5 ? normalized(velocity) : forward();
    Aoe::shockwave_fx(parent(), global_position(), 3 * radius, JUMP_COLOR, 0.6);
    set_position(position() + course * jump);
    // The same effect again, now at the place of arrival.
    Aoe::shockwave_fx(parent(), global_position(), 3 * radius, JUMP_COLOR, 0.6);
    notify("%s: jumped %s", module.row->name, GameData::fmt_dist(jump));
}

} // namespace kt
