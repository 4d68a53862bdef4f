#include "sim/host.h"
#include "sim/ship.h"

// How pirates fight.
namespace kt {

static constexpr double THINK_GAP = 0.5;
static constexpr double IDLE_RANGE = 500, IDLE_SPEED = 0.35;

// All others are enemies, so what counts is the order: the player, the rest of the fleet, attackers, NPC pilots.
Ship* Ship::_choose_victim(double reach) const {
    const auto within = [this](const Ship& ship, double range) { return surface_distance_to(ship) < range; };
    SimHost* host = SimHost::current();
    Ship* player = host ? host->player_ship() : nullptr;
    Ship* attacker = ok(aggressor) ? aggressor.get() : nullptr;

    if (drone_hater && attacker && attacker->kind == ObjectKind::DRONE && within(*attacker, reach)) return attacker;
    if (ok(player) && !player->dead && !player->out_of_play() && !player->is_warping()) {
        const bool attacked = attacker && (attacker == player || attacker->controller() == player);
        if (within(*player, attacked ? 2 * reach : reach)) return player;
    }
    if (host)
        if (Ship* pilot = host->nearest_fleet_pilot(*this, reach)) return pilot;
    if (attacker && attacker != player && within(*attacker, 2 * reach)) return attacker;
    return host ? host->nearest_npc_pilot(*this, reach) : nullptr;
}

void Ship::_fly_as_pirate(double delta) {
    ai_timer -= delta;
    if (ai_timer > 0) return;
    ai_timer = THINK_GAP;
    const double reach = std::max(stats->aggro, std::min(weapon_reach(), lock_range()));
    if (Ship* victim = _choose_victim(reach))
        _fight(*victim);
    else
        _idle();
}

void Ship::_fight(Ship& victim) {
    speed_fraction = 1;
    nav = Nav::ORBIT;
    nav_target = &victim;
    nav_range =
        stats->orbit > 0 ? stats->orbit * GameData::weapon_range_class(stats) : std::max(150.0, 0.6 * weapon_reach());
    const bool aims = is_locked(&victim);
    if (aims) {
        _aim_at(victim);
    } else {
        if (std::ssize(locked) > stats->max_locks) free_lock(); // both are on others by now
        try_lock(victim, 1); // until it stands, the old one is shot at
    }
    if (!ok(active_target)) return;
    for (ModuleState& module : modules)
        if (!module.active && module.kind != ModuleKind::REMOTE) switch_on(module);
    SimHost* host = SimHost::current();
    if (host && aims && !npc_drone_bay.empty()) host->npc_launch(*this, victim);
}

// Lets go of the lock that is one too many. What worked on it goes on against the victim, at its own pace.
void Ship::_aim_at(Ship& victim) {
    active_target = &victim;
    if (static_cast<int>(locked.size()) <= stats->max_locks) return;
    const Ref<SpaceObject> old = locked.front() == &victim ? locked.back() : locked.front();
    for (ModuleState& module : modules)
        if (module.needs_target() && old && module.target == old) module.target = &victim;
    unlock(old);
}

void Ship::_idle() {
    unlock_all();
    for (ModuleState& module : modules)
        if (module.active && module.kind == ModuleKind::AOE && module.row->aoe == AoeType::SHOCK) switch_off(module);
    SimHost* host = SimHost::current();
    if (host && !drones_out.empty()) host->npc_recall(*this);
    if (!ok(ai_anchor)) return;
    nav = Nav::ORBIT;
    nav_target = ai_anchor;
    nav_range = IDLE_RANGE;
    speed_fraction = IDLE_SPEED;
}

} // namespace kt
