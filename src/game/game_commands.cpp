/*
 * Turns the player's orders into state on the flown ship: a navigation mode with its target, range
 * and speed, a lock, a pending action or a switched module. An order first has to pass
 * can_command(), and many then pass a refusal check that can tell the player why not, so a denied
 * order leaves the course as it was. Steering clears `pending` and `autopilot`, because an earlier
 * errand would otherwise still be waiting behind the new course.
 */
#include "engine/base/text.h"
#include "game/core/module_orders.h"
#include "game/core/refusals.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/pilot.h"
#include "sim/ship.h"

// What the player orders the ship to do in space. Orders that come while docked or busy are ignored without a message.
namespace kt {

bool SpaceGame::can_command() const { return ok(player) && !pilot.docked && !busy(); }

// An object that fails ok() is ignored, so the earlier selection stays.
void SpaceGame::select(SpaceObject* object) {
    if (ok(object)) selected = object;
}

// The shared core of approach, orbit and keep range. It returns true only when the order was
// given, so the callers announce nothing after a refusal. refused() comes last in the condition
// because it may speak, and it shouldn't while docked or busy.
bool SpaceGame::_steer(Nav nav, SpaceObject* object, double range) {
    if (!can_command() || !ok(object) || refused(steer_refusal(*this))) return false;
    pending = {};
    autopilot = false;
    player->nav = nav;
    player->nav_target = object;
    player->nav_range = range;
    player->speed_fraction = 1;
    static constexpr double PATIENCE = 60; // seconds
    // Only a hint: the order stands. With a top speed of 200, sixty seconds cover 12000, so a
    // target 15000 away brings the message if MIN_WARP is smaller than that. Nothing closer than
    // MIN_WARP brings it, however slow the ship is.
    if (player->surface_distance_to(*object) > std::max(Ship::MIN_WARP, PATIENCE * player->max_speed()))
        msg("That is far away: warp there {@warp} instead", MsgColor::WARNING);
    return true;
}

void SpaceGame::cmd_approach(SpaceObject* object) {
    if (_steer(Nav::APPROACH, object, 0)) msg(strf("Approaching %s", object->display_name));
}

void SpaceGame::cmd_orbit(SpaceObject* object, double range) {
    if (_steer(Nav::ORBIT, object, range))
        msg(strf("Orbiting %s at %s", object->display_name, GameData::fmt_dist(range)));
}

void SpaceGame::cmd_keep(SpaceObject* object, double range) {
    if (_steer(Nav::KEEP_RANGE, object, range))
        msg(strf("Keeping %s from %s", GameData::fmt_dist(range), object->display_name));
}

void SpaceGame::cmd_warp(SpaceObject* object, double land) {
    if (!can_command() || !ok(object)) return;
    // Where steering is allowed, the pending action is dropped before the warp itself is checked,
    // so a refused warp cancels it too. Where steering is refused, it is kept.
    if (!steer_refusal(*this)) pending = {};
    if (refused(warp_refusal(*this, *object))) return;
    player->command_warp(*object, land);
    msg(strf("Aligning to warp: %s", object->display_name), MsgColor::INFO);
}

void SpaceGame::cmd_lock(SpaceObject* object) {
    // refused() is called for its message alone; its result isn't needed.
    if (can_command() && ok(object)) refused(player->start_lock(object));
}

void SpaceGame::cmd_unlock(SpaceObject* object) {
    if (can_command()) player->unlock(object);
}

// Only a locked object can become the active target. On false the old target stays.
bool SpaceGame::aim_at(SpaceObject* object) {
    if (!ok(player) || !player->is_locked(object)) return false;
    player->active_target = object;
    return true;
}

// Docks, jumps or loots, whatever suits the object. An order given in warp is carried out after the landing.
void SpaceGame::cmd_action(SpaceObject* object) {
    // Nothing is carried out here: the action is only noted in `pending`, and a newer one replaces
    // it.
    if (!can_command() || !ok(object) || refused(action_refusal(*this, *object))) return;
    if (object->kind == ObjectKind::STATION) {
        pending = {PendingAction::DOCK, object};
        msg(strf("Docking at %s", object->display_name));
    } else if (object->kind == ObjectKind::GATE) {
        pending = {PendingAction::JUMP, object};
        msg(strf("Heading to %s", object->display_name));
    } else {
        // Whatever is neither a station nor a gate ends up here, so action_refusal has to turn
        // away what can't be looted.
        pending = {PendingAction::LOOT, object};
    }
}

void SpaceGame::cmd_stop() {
    if (!can_command()) return;
    pending = {};
    // std::exchange hands back the old value, so the message appears only if the autopilot was on.
    if (std::exchange(autopilot, false)) msg("Autopilot disengaged");
    player->stop();
}

void SpaceGame::cmd_free_fly(const Vec3& direction) {
    if (!can_command() || refused(steer_refusal(*this))) return;
    pending = {};
    autopilot = false;
    player->nav = Nav::FREE;
    player->free_dir = normalized(direction);
    // A ship that is nearly at rest gets full speed, or the new direction would hardly show: 0.03
    // becomes 1, while 0.3 is kept.
    if (player->speed_fraction < 0.05) player->speed_fraction = 1;
}

void SpaceGame::set_speed_fraction(double fraction) {
    if (!can_command()) return;
    player->speed_fraction = fraction;
    // Raising the speed of a stopped ship sends it straight ahead: 0.5 switches it to free flight
    // along its nose, 0.01 leaves it stopped.
    if (player->nav != Nav::STOP || fraction <= 0.01) return;
    player->nav = Nav::FREE;
    player->free_dir = player->forward();
}

// Miners who are attacked lock and select the pirate, but the rock is still their active target. What aims at ships then
// means the pirate, and afterwards the mining beam the rock.
static void aim_at_selected(const SpaceGame& g, const ModuleState& module) {
    Ship& ship = *g.player;
    const bool mines = module.kind == ModuleKind::MINER;
    if (module.active || !module.row || !(mines || _aims_at_ships(*module.row)) || !ship.is_locked(g.selected)) return;
    const auto is_rock = [](const SpaceObject& object) { return object.kind == ObjectKind::ASTEROID; };
    // The target changes only from one kind to the other. With a rock active and a locked pirate
    // selected, a gun gets the pirate; with a pirate active and a locked rock selected, the miner
    // gets the rock. Without an active target nothing is chosen here.
    if (!ok(ship.active_target) || is_rock(*ship.active_target) == mines) return;
    if (mines ? is_rock(*g.selected) : g.drones->attackable(g.selected) != nullptr) ship.active_target = g.selected;
}

// Needs a living `player`, which the caller has to check. A slot out of range gives an empty
// Refusal, so nothing happens and nothing is said.
Refusal SpaceGame::switch_module(int slot) {
    if (slot < 0 || slot >= static_cast<int>(player->modules.size())) return {};
    aim_at_selected(*this, player->modules[slot]);
    return player->toggle_module(slot);
}

void SpaceGame::toggle_module(int slot) {
    if (!can_command()) return;
    const bool fits = slot >= 0 && slot < static_cast<int>(player->modules.size());
    // A launcher isn't toggled but raises an event. `fits` is tested first because it guards the
    // index; a bad slot goes on to switch_module, which ignores it.
    if (fits && player->modules[slot].kind == ModuleKind::LAUNCHER) return events.probes_wanted();
    refused(switch_module(slot));
}

void SpaceGame::toggle_siege() {
    if (!can_command()) return;
    const auto siege = std::ranges::find(player->modules, ModuleKind::SIEGE, &ModuleState::kind);
    if (siege == player->modules.end()) return msg("No Siege module fitted (dreadnoughts only)", MsgColor::WARNING);
    toggle_module(siege->idx);
}

// Finds the slot with the given number among those of its type, counted from 0. In a layout A, A,
// B, number 1 of A is index 1, number 0 of B is index 2, and number 1 of B gives -1. `number` goes
// down only where the type matches.
int SpaceGame::slot_index(Slot type, int number) const {
    const std::vector<Slot> layout = GameData::slot_layout(flown().type);
    for (int i = 0; i < static_cast<int>(layout.size()); ++i)
        if (layout[i] == type && number-- == 0) return i;
    return -1;
}

void SpaceGame::cycle_target() {
    if (!can_command() || player->locked.empty()) return;
    const auto& locked = player->locked;
    const auto active = std::ranges::find(locked, player->active_target);
    // After the last lock it starts again at the first, as it does when the active target isn't
    // locked. The test for end() has to come first, since there is nothing beyond end() to step
    // to.
    player->active_target = active == locked.end() || active + 1 == locked.end() ? locked.front() : *(active + 1);
}

} // namespace kt
