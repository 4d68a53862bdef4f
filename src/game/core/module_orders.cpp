/*
 * Turns a wish about several targets or modules into single lock, unlock and toggle orders through
 * `g.ship_orders`. Toggling flips a module, so `active` is looked at first and only modules in the
 * wrong state are touched.
 */
#include "game/core/module_orders.h"

#include "engine/scene/task.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "sim/ship.h"

namespace kt {

static constexpr double LOOK_AGAIN = 0.2; // seconds

void activate_on(SpaceGame& g, SpaceObject* target, const std::vector<int>& slots) {
    if (!ok(g.player) || !ok(target) || !g.player->is_locked(target)) return;
    g.player->active_target = target;
    for (const int slot : slots)
        if (slot < static_cast<int>(g.player->modules.size()) && !g.player->modules[slot].active)
            g.ship_orders.toggle_module(slot);
}

Task lock_then_activate(SpaceGame& g, Ref<SpaceObject> target, ModuleKind kind) {
    // The wait also ends when the lock is broken off or the target is gone; `activate_on` asks for
    // the lock again and then does nothing.
    g.ship_orders.lock(target);
    while (ok(target) && ok(g.player) && g.player->is_locking(target)) co_await seconds(LOOK_AGAIN);
    if (!ok(g.player)) co_return;
    // Collected after the wait, since modules may have been switched on meanwhile.
    std::vector<int> slots;
    for (const ModuleState& module : g.player->modules)
        if (module.row && module.kind == kind && !module.active) slots.push_back(module.idx);
    activate_on(g, target, slots);
}

void unlock_all(SpaceGame& g, const SpaceObject* keep) {
    if (!ok(g.player)) return;
    // A copy, so that the loop doesn't depend on lists that unlocking may change.
    std::vector<Ref<SpaceObject>> targets = g.player->locked;
    for (const PendingLock& lock : g.player->locking) targets.push_back(lock.object);
    for (const Ref<SpaceObject>& target : targets)
        if (target != keep) g.ship_orders.unlock(target);
}

void deactivate_all(SpaceGame& g) {
    if (!ok(g.player)) return;
    for (size_t slot = 0; slot < g.player->modules.size(); ++slot)
        if (g.player->modules[slot].active) g.ship_orders.toggle_module(static_cast<int>(slot));
}

} // namespace kt
