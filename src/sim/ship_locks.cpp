/*
 * Runs target locks from request to loss. A request that passes _may_lock() waits in `locking`,
 * _update_locks() advances it by a share of its lock time and moves it to `locked`, and the same
 * method later drops what is gone, unseen or too far away. unlock() also stops the modules aimed
 * at the object and picks a new active target, so a lock on an object that still exists should be
 * ended through it.
 */
#include "engine/base/text.h"
#include "sim/refusal.h"
#include "sim/ship.h"

namespace kt {

static constexpr double LOCK_TIME_SHIP = 1.6, LOCK_TIME_OTHER = 2.4;
static constexpr double KEEP_FACTOR = 1.15; // a lock holds a little beyond the range in which it can begin

static bool can_be_seen(const SpaceObject* object) {
    if (!ok(object)) return false;
    const Ship* ship = object->as_ship();
    return !ship || !ship->out_of_play();
}

// Null is ruled out first, because `locked` can hold references whose object is gone, and those
// would match it.
bool Ship::is_locked(const SpaceObject* object) const {
    return object && std::ranges::any_of(locked, [&](const auto& lock) { return lock == object; });
}

bool Ship::is_locking(const SpaceObject* object) const {
    return object && std::ranges::any_of(locking, [&](const auto& lock) { return lock.object == object; });
}

double Ship::lock_time_for(const SpaceObject& object) const {
    // The floor limits damping to a tenfold lock time. A ship damped to 0.5 needs 1.6 / 0.5 = 3.2
    // s, or 2 s if its target is painted by 1.6.
    const double damp = std::max(ewar_mult(EwarEffect::DAMP), 0.1);
    const Ship* ship = object.as_ship();
    return ship ? LOCK_TIME_SHIP / damp / ship->paint_mult() : LOCK_TIME_OTHER / damp;
}

bool Ship::_may_lock(SpaceObject* object, Refusal* why, int spare) const {
    if (!can_be_seen(object) || object == this || !object->lockable)
        return refuse(why, [] { return "Cannot lock that object"; });
    // A repeated request counts as granted, whatever the limits below say; callers test again so
    // as not to add the object twice.
    if (is_locked(object) || is_locking(object)) return true;
    if (is_warping()) return refuse(why, [] { return "Cannot lock targets while in warp"; });
    if (has_ewar(EwarEffect::JAM))
        return refuse(why, [] { return "Sensors jammed by ECM: you can't lock targets until it wears off"; });
    // Pending locks take up places too. A negative `spare` holds places back: with 5 locks and -1,
    // the fifth is refused.
    if (static_cast<int>(locked.size() + locking.size()) >= stats->max_locks + spare)
        return refuse(why, [] { return "Maximum number of targets already locked"; });
    if (surface_distance_to(*object) > lock_range())
        return refuse(why,
                      [&] { return strf("Target is out of locking range (%s)", GameData::fmt_dist(lock_range())); });
    return true;
}

Refusal Ship::start_lock(SpaceObject* object) {
    Refusal why;
    if (_may_lock(object, &why) && !is_locked(object) && !is_locking(object)) locking.push_back({object});
    return why;
}

bool Ship::try_lock(SpaceObject& object, int spare) {
    if (!_may_lock(&object, nullptr, spare)) return false;
    if (!is_locked(&object) && !is_locking(&object)) locking.push_back({&object});
    return true;
}

void Ship::unlock(const SpaceObject* object) {
    if (!is_locked(object) && !is_locking(object)) return;
    std::erase_if(locked, [&](const auto& lock) { return lock == object; });
    std::erase_if(locking, [&](const auto& lock) { return lock.object == object; });
    for (ModuleState& module : modules) {
        // Siege is left out because it ends with its cycle and not with a target.
        if (module.kind == ModuleKind::SIEGE || !(module.target == object)) continue;
        switch_off(module);
        _cool(module);
    }
    if (active_target == object) _choose_active_target();
}

// Runs through to the end, so the newest usable lock wins; without one the active target stays
// null.
void Ship::_choose_active_target() {
    active_target = nullptr;
    for (const auto& lock : locked)
        if (ok(lock)) active_target = lock;
}

void Ship::free_lock() {
    // Gives up the oldest lock but spares the active target: of A, B and C, C goes if A is active,
    // otherwise A. A single lock goes even if it is active.
    if (!locked.empty()) unlock(locked.front() == active_target ? locked.back() : locked.front());
}

void Ship::unlock_all() {
    while (!locked.empty()) {
        // unlock() does nothing for null, so an empty reference has to be popped here or the loop
        // would not end.
        if (const SpaceObject* last = locked.back())
            unlock(last);
        else
            locked.pop_back();
    }
    locking.clear();
}

void Ship::_update_locks(double delta) {
    if (!locking.empty()) {
        for (PendingLock& lock : locking) {
            if (!can_be_seen(lock.object)) {
                lock.object = nullptr;
                continue;
            }
            // Progress is a fraction, so a change in damping or paint affects just the part still
            // to come. At 3.2 s, a frame of 0.1 s adds 0.03125.
            lock.progress += delta / lock_time_for(*lock.object);
            if (lock.progress < 1) continue;
            locked.push_back(lock.object);
            if (!ok(active_target)) active_target = lock.object;
            // Marks the entry as done; erasing waits until after the loop, which would otherwise
            // lose its place.
            lock.object = nullptr;
        }
        std::erase_if(locking, [](const PendingLock& lock) { return !lock.object; });
    }
    if (!locked.empty()) {
        const double keep = lock_range() * KEEP_FACTOR;
        bool lost = false;
        // Backwards, so that removing an entry does not shift those still to be looked at.
        for (int i = static_cast<int>(locked.size()) - 1; i >= 0; --i) {
            const Ref<SpaceObject> object = locked[i];
            if (!object) {
                // With the object gone, unlock() can't find the modules aimed at it, so they are
                // swept up below by their empty target.
                locked.erase(locked.begin() + i);
                lost = true;
            } else if (!can_be_seen(object) || surface_distance_to(*object) > keep) {
                unlock(object);
            }
        }
        if (lost) { // which modules were aimed at it? Those that have nothing left to work on
            for (ModuleState& module : modules)
                if (module.active && module.needs_target() && !module.target) {
                    switch_off(module);
                    _cool(module);
                }
            if (!ok(active_target)) _choose_active_target();
        }
    }
    if (active_target && !ok(active_target)) active_target = nullptr;
}

} // namespace kt
