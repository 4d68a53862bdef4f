/*
 * Turns the player's wishes into the state of the flown ship: course, speed, warp, locks, targets
 * and modules. Most orders first ask for a reason against them, which refused() passes on.
 * Docking, jumping and looting may need a flight first, so use() only notes them in `pending`;
 * update() then warps or flies closer, call by call, and acts once the object is in range.
 * Steering by hand clears `pending`, or update() would turn the ship back to the old goal.
 */
#include "game/ship_orders.h"

#include "engine/base/text.h"
#include "game/core/camera_rig.h"
#include "game/core/ship_record.h"
#include "game/death.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/structures.h"
#include "game/travel.h"
#include "sim/ship.h"
#include "sim/sides.h"
#include "sim/stargate.h"
#include "sim/wreck.h"

namespace kt {

void ShipOrders::drop() {
    selected = nullptr;
    pending = {};
}

void ShipOrders::select(SpaceObject* object) {
    if (ok(object)) selected = object;
}

Refusal ShipOrders::command_refusal() const {
    if (_game.is_docked()) return "Undock first";
    return _game.can_command() ? "" : "Not now: wait until you have arrived";
}

bool ShipOrders::_can_order(const SpaceObject* object) const {
    return _game.can_command() &&
           !_game.refused(ok(object) ? "" : "Select something in space or in the overview first");
}

Refusal ShipOrders::steer_refusal() const {
    if (const Refusal no = command_refusal()) return no;
    if (_game.player->is_warping()) return "You are in warp";
    if (!_game.player->in_siege()) return {};
    // Rounded up, so that the last half second reads 1 and not 0.
    return strf("Siege mode: locked in place for %ds more", std::ceil(_game.player->siege_left()));
}

bool ShipOrders::_steer(Nav nav, SpaceObject* object, double range) {
    if (!_can_order(object) || _game.refused(steer_refusal())) return false;
    // Only now, when nothing can refuse the order any more, are the pending action and the
    // autopilot given up.
    pending = {};
    _game.travel.autopilot = false;
    Ship& ship = *_game.player;
    ship.nav = nav;
    ship.nav_target = object;
    ship.nav_range = range;
    ship.speed_fraction = 1;
    static constexpr double PATIENCE = 60; // seconds
    // The order stands even so; this only advises. At a top speed of 300 the way must be longer
    // than 18000, and than MIN_WARP, for the message to come.
    if (ship.surface_distance_to(*object) > std::max(Ship::MIN_WARP, PATIENCE * ship.max_speed()))
        _game.msg("That is far away: warp there {@warp} instead", MsgColor::WARNING);
    return true;
}

void ShipOrders::approach(SpaceObject* object) {
    if (!_steer(Nav::APPROACH, object, 0)) return;
    if (!object->as_ship()) _game.camera_rig->turn_to(*object, _game.player->position());
    _game.msg(strf("Approaching %s", object->display_name));
}

void ShipOrders::orbit(SpaceObject* object, double range) {
    if (_steer(Nav::ORBIT, object, range))
        _game.msg(strf("Orbiting %s at %s", object->display_name, GameData::fmt_dist(range)));
}

void ShipOrders::keep_distance(SpaceObject* object, double range) {
    if (_steer(Nav::KEEP_RANGE, object, range))
        _game.msg(strf("Keeping %s from %s", GameData::fmt_dist(range), object->display_name));
}

Refusal ShipOrders::warp_refusal(const SpaceObject& object) const {
    if (const Refusal no = steer_refusal()) return no;
    return _game.player->warp_refusal(object);
}

void ShipOrders::warp(SpaceObject* object, double land) {
    if (!_can_order(object)) return;
    // A ship that is held in siege or already in warp keeps its pending action, since this order
    // can't replace it. A refusal that concerns the target comes after this and doesn't bring the
    // action back.
    if (!steer_refusal()) pending = {};
    if (_game.refused(warp_refusal(*object))) return;
    _game.player->command_warp(*object, land);
    _game.msg(strf("Aligning to warp: %s", object->display_name), MsgColor::INFO);
}

void ShipOrders::lock(SpaceObject* object) {
    if (_can_order(object)) _game.refused(_game.player->start_lock(object));
}

void ShipOrders::unlock(SpaceObject* object) {
    if (_game.can_command()) _game.player->unlock(object);
}

bool ShipOrders::aim_at(SpaceObject* object) {
    if (!ok(_game.player) || !_game.player->is_locked(object)) return false;
    _game.player->active_target = object;
    return true;
}

Refusal ShipOrders::use_refusal(const SpaceObject& object) const {
    if (const Refusal no = command_refusal()) return no;
    switch (object.kind) {
    case ObjectKind::STATION: return Structures::dock_refusal(object);
    case ObjectKind::GATE:
    case ObjectKind::WRECK: return {};
    case ObjectKind::OBJECT:
    case ObjectKind::STAR:
    case ObjectKind::PLANET:
    case ObjectKind::BELT:
    case ObjectKind::ASTEROID:
    case ObjectKind::SHIP:
    case ObjectKind::DRONE:
    case ObjectKind::SITE:
    case ObjectKind::NONE: break;
    }
    return "Nothing to do with that object";
}

// An order given in warp is carried out after the landing.
void ShipOrders::use(SpaceObject* object) {
    if (!_can_order(object) || _game.refused(use_refusal(*object))) return;
    if (object->kind == ObjectKind::STATION) {
        pending = {PendingAction::DOCK, object};
        _game.msg(strf("Docking at %s", object->display_name));
    } else if (object->kind == ObjectKind::GATE) {
        pending = {PendingAction::JUMP, object};
        _game.msg(strf("Heading to %s", object->display_name));
    } else {
        // use_refusal() lets only stations, gates and wrecks through, so this is a wreck. update()
        // relies on that pairing when it casts the object.
        pending = {PendingAction::LOOT, object};
    }
}

void ShipOrders::stop() {
    if (!_game.can_command()) return;
    // Otherwise update() could set the ship moving again at its next call.
    pending = {};
    if (std::exchange(_game.travel.autopilot, false)) _game.msg("Autopilot disengaged");
    _game.player->stop();
}

void ShipOrders::fly_towards(const Vec3& direction) {
    if (!_game.can_command() || _game.refused(steer_refusal())) return;
    pending = {};
    _game.travel.autopilot = false;
    _game.camera_rig->keep_view(); // a pad steers by it
    Ship& ship = *_game.player;
    ship.nav = Nav::FREE;
    ship.free_dir = normalized(direction);
    // A ship at a standstill would get a course but hardly move, so it gets full speed; a chosen
    // share such as 0.5 stays.
    if (ship.speed_fraction < 0.05) ship.speed_fraction = 1;
}

void ShipOrders::set_speed(double fraction) {
    if (!_game.can_command()) return;
    Ship& ship = *_game.player;
    ship.speed_fraction = fraction;
    // A course under way just gets the new speed. Only a stopped ship needs a course as well,
    // straight ahead, and not even that when the speed is practically 0.
    if (ship.nav != Nav::STOP || fraction <= 0.01) return;
    ship.nav = Nav::FREE;
    ship.free_dir = ship.forward();
}

// Whether a module that aims like this can work on the object.
static bool suits(const SpaceGame& g, AimsAt aims_at, SpaceObject& object) {
    const Ship* ship = object.as_ship();
    switch (aims_at) {
    case AimsAt::ROCK: return object.kind == ObjectKind::ASTEROID;
    case AimsAt::ENEMY: return g.drones->attackable(&object);
    case AimsAt::FRIEND: return ship && !at_war(ShipFaction::PLAYER, *ship);
    case AimsAt::NOTHING: break;
    }
    return false;
}

// Miners who are attacked lock and select the pirate, but the rock is still their active target. What aims at ships then
// means the pirate, and afterwards the mining beam the rock. So it is with a friend who is hurt in a fight.
static void aim_at_selected(const SpaceGame& g, const ModuleState& module, AimsAt aims_at) {
    Ship& ship = *g.player;
    SpaceObject* selected = g.ship_orders.selected;
    // Switching a module off mustn't change the target. Below, the target changes only when the
    // selected object suits the module and the active one doesn't; if both suit, or neither does,
    // it stays.
    if (module.active || !ok(ship.active_target) || !ship.is_locked(selected)) return;
    if (!suits(g, aims_at, *ship.active_target) && suits(g, aims_at, *selected)) ship.active_target = selected;
}

Refusal ShipOrders::switch_module(int slot) {
    Ship& ship = *_game.player;
    if (slot < 0 || slot >= static_cast<int>(ship.modules.size())) return {};
    const ModuleState& module = ship.modules[slot];
    const AimsAt aims_at = module.row ? module.row->aims_at() : AimsAt::NOTHING;
    // Noted before the next call may change it, and put back after the switch for modules that aim
    // at friends. For the others, the target chosen there remains.
    const Ref<SpaceObject> aimed_at = ship.active_target;
    aim_at_selected(_game, module, aims_at);
    const Refusal why = ship.toggle_module(slot);
    if (aims_at == AimsAt::FRIEND) ship.active_target = aimed_at; // the guns mean the enemy
    return why;
}

void ShipOrders::toggle_module(int slot) {
    if (!_game.can_command()) return;
    // The kind is read before switch_module() checks the slot, so the range is checked here as
    // well. A slot out of range goes on to that method and ends there without a reason.
    const bool fits = slot >= 0 && slot < static_cast<int>(_game.player->modules.size());
    if (fits && _game.player->modules[slot].kind == ModuleKind::LAUNCHER) return _game.events.probes_wanted();
    _game.refused(switch_module(slot));
}

void ShipOrders::toggle_siege() {
    if (!_game.can_command()) return;
    const auto siege = std::ranges::find(_game.player->modules, ModuleKind::SIEGE, &ModuleState::kind);
    if (siege == _game.player->modules.end())
        return _game.msg("No Siege module fitted (dreadnoughts only)", MsgColor::WARNING);
    toggle_module(siege->idx);
}

// `number` counts from 0 among the slots of one type and goes down at each match. In a layout A,
// B, B, number 1 of B passes index 1 and returns 2. The result -1 means that there is none, which
// switch_module() ignores.
int ShipOrders::slot_of(Slot type, int number) const {
    const std::vector<Slot> layout = GameData::slot_layout(_game.flown().type);
    for (int i = 0; i < static_cast<int>(layout.size()); ++i)
        if (layout[i] == type && number-- == 0) return i;
    return -1;
}

void ShipOrders::cycle_target() {
    if (!_game.can_command()) return;
    if (_game.player->locked.empty()) return _game.msg("Lock a target first {@lock}", MsgColor::WARNING);
    Ship& ship = *_game.player;
    const auto active = std::ranges::find(ship.locked, ship.active_target);
    // With three locked, the first leads to the second and the third back to the first. An active
    // target that isn't in the list leads to the first too, and the test for the end keeps `active
    // + 1` from being formed then.
    const bool last = active == ship.locked.end() || active + 1 == ship.locked.end();
    ship.active_target = last ? ship.locked.front() : *(active + 1);
}

void ShipOrders::update() {
    if (pending.type == PendingAction::NONE) return;
    if (!ok(pending.object)) {
        pending = {};
        return;
    }
    Ship& ship = *_game.player;
    if (ship.nav == Nav::WARP_ALIGN || ship.nav == Nav::WARPING) return;
    if (ship.in_siege()) {
        // Indexed by the action's type, so the order has to match that of PendingAction.
        static constexpr std::string_view VERBS[] = {"", "dock", "jump", "move"};
        _game.msg(strf("Siege mode: can't %s for %ds", VERBS[pending.type], std::ceil(ship.siege_left())),
                  MsgColor::WARNING);
        pending = {};
        _game.travel.autopilot = false;
        return;
    }

    SpaceObject& object = *pending.object;
    const double away = ship.surface_distance_to(object);
    if (away > ACTION_RANGE) {
        // If the warp starts, the check of nav above holds the action until it is over; if it
        // doesn't, the ship flies there instead.
        if (away > Ship::MIN_WARP && ship.command_warp(object)) return;
        if (ship.nav == Nav::APPROACH && ship.nav_target == &object) return; // at the player's speed
        ship.nav = Nav::APPROACH;
        ship.nav_target = object;
        ship.speed_fraction = 1;
        _game.camera_rig->turn_to(object, ship.position());
        return;
    }
    // Cleared before it is carried out, so that an action is tried once, even when it is refused.
    switch (std::exchange(pending, {}).type) {
    case PendingAction::DOCK:
        // Asked again, since things may have changed on the way since use() asked.
        if (!_game.refused(Structures::dock_refusal(object))) _game.travel.dock(object);
        break;
    case PendingAction::JUMP: _game.travel.jump(*object.as<Stargate>()); break;
    case PendingAction::LOOT: take_loot(_game, *object.as<Wreck>()); break;
    case PendingAction::NONE: break;
    }
}

} // namespace kt
