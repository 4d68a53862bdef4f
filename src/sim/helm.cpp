/*
 * Turns decisions about a ship into its navigation fields, its locks and its module switches. The
 * functions keep no state of their own and are meant to be called again at each look: `attack`
 * needs several calls until a lock stands, and `drive` and `defend` only touch modules whose state
 * differs from the wanted one.
 */
#include "sim/helm.h"

#include <algorithm>

#include "data/module_kinds.h"
#include "sim/ship.h"

namespace kt {

static constexpr ModuleKinds arms(ModuleKinds besides) {
    for (const ModuleKindDef& row : MODULE_KINDS)
        if (row.attacks) besides.add(row.kind);
    return besides;
}
constinit const ModuleKinds Helm::ARMS = arms({}), Helm::ARMS_AND_DRIVE = arms({ModuleKind::PROP});

static constexpr double WITHIN_REACH = 0.7; // share of its reach at which a ship circles its target

void Helm::orbit(Ship& ship, SpaceObject& around, double range, double speed_fraction) {
    ship.nav = Nav::ORBIT;
    ship.nav_target = &around;
    ship.nav_range = range;
    ship.speed_fraction = speed_fraction;
}

void Helm::close_in(Ship& ship, SpaceObject& target, double reach, double nearest, double farthest) {
    // A reach of 10000 gives 7000, or `farthest` if that is less. `nearest` must not exceed
    // `farthest`, or the clamp is undefined.
    orbit(ship, target, std::clamp(WITHIN_REACH * reach, nearest, farthest));
}

void Helm::head_for(Ship& ship, const SpaceObject& object) {
    const Vec3 way = object.global_position() - ship.global_position();
    ship.nav = Nav::FREE;
    ship.speed_fraction = 1;
    // On top of the object there is no direction to normalise, so the ship keeps its old one.
    if (length(way) >= 0.01) ship.free_dir = normalized(way);
}

void Helm::drive(Ship& ship, bool far) {
    for (ModuleState& module : ship.modules) {
        if (module.kind != ModuleKind::PROP || module.active == far) continue;
        if (!far)
            ship.switch_off(module);
        else if (ship.cap > 0.25 * ship.max_cap)
            ship.switch_on(module);
    }
}

bool Helm::attack(Ship& ship, Ship& target, ModuleKinds kinds, const std::function<bool(const SpaceObject&)>& keeps) {
    const auto stays = [&](const SpaceObject* object) {
        return !object || object == &target || (keeps && keeps(*object));
    };
    // Runs backwards because `unlock` takes entries out of the list that is being walked.
    for (int i = static_cast<int>(ship.locked.size()); i-- > 0;)
        if (const SpaceObject* object = ship.locked[i]; !stays(object)) ship.unlock(object);
    std::erase_if(ship.locking, [&](const PendingLock& lock) { return !stays(lock.object); });
    if (!ship.is_locked(&target)) {
        // What it keeps may fill all locks.
        if (!ship.try_lock(target) && std::ssize(ship.locked) >= ship.stats->max_locks) ship.free_lock();
        return false;
    }
    ship.active_target = &target;
    double spare = ship.cap;
    for (ModuleState& module : ship.modules) {
        if (!kinds.has(module.kind)) continue;
        // A module that pays later counts as free for now. With 100 left and costs of 60, 50 and
        // 30 the first and third run and the second is switched off, so the order of the modules
        // decides who goes short.
        const bool pays_soon = module.timer < 2 * THINK_GAP; // perhaps before the next look
        const double cost = pays_soon ? ship.module_stat(module.row, Stat::CAP) : 0;
        if (cost > spare) {
            ship.switch_off(module);
            continue;
        }
        spare -= cost;
        if (!module.active)
            ship.switch_on(module);
        else if (module.needs_target())
            module.target = &target;
    }
    return true;
}

void Helm::defend(Ship& ship, const Defence& habits, bool hardens) {
    for (ModuleState& module : ship.modules) {
        bool wanted = false;
        switch (module.kind) {
        case ModuleKind::BOOSTER: wanted = ship.shield < habits.boost_below * ship.max_shield; break;
        case ModuleKind::REPAIRER: wanted = ship.armor < habits.repair_below * ship.max_armor; break;
        case ModuleKind::HARDENER: wanted = hardens; break;
        default: continue;
        }
        // Past this line the module has to change. With `rests` off, one that isn't needed simply
        // runs on.
        if (wanted == module.active) continue;
        if (!wanted && habits.rests) ship.switch_off(module);
        if (wanted && ship.cap > habits.spare_cap * ship.max_cap) ship.switch_on(module);
    }
}

} // namespace kt
