#include "engine/base/text.h"
#include "galaxy/routes.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "game/industry/industry.h"
#include "game/industry/structures.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/star_system.h"
#include "sim/ship.h"
#include "sim/space_sky.h"
#include "sim/stargate.h"
#include "sim/wreck.h"

// The game's own clock, the one pending action, and the way to the destination.
namespace kt {

void SpaceGame::update(double delta) {
    star_system.update(delta);
    account.note_adjustment();
    Industry::tick(*this);
    _report_save();

    if (can_command()) _process_pending();
    if (!can_command()) return; // it may have docked or jumped
    _process_autopilot();
    Structures::tick(*this, delta);
    pirates.update(delta);
}

void SpaceGame::_process_pending() {
    if (pending.type == PendingAction::NONE) return;
    if (!ok(pending.object)) {
        pending = {};
        return;
    }
    if (player->nav == Nav::WARP_ALIGN || player->nav == Nav::WARPING) return;
    if (player->in_siege()) {
        static constexpr std::string_view VERBS[] = {"", "dock", "jump", "move"};
        msg(strf("Siege mode: can't %s for %ds", VERBS[pending.type], std::ceil(player->siege_left())),
            MsgColor::WARNING);
        pending = {};
        autopilot = false;
        return;
    }

    SpaceObject& object = *pending.object;
    const double away = player->surface_distance_to(object);
    if (away > ACTION_RANGE) {
        if (away > Ship::MIN_WARP && player->command_warp(object)) return;
        if (player->nav == Nav::APPROACH && player->nav_target == &object) return; // at the player's speed
        player->nav = Nav::APPROACH;
        player->nav_target = object;
        player->speed_fraction = 1;
        return;
    }
    switch (std::exchange(pending, {}).type) {
    case PendingAction::DOCK:
        if (!refused(Structures::dock_refusal(object))) dock(object);
        break;
    case PendingAction::JUMP: do_jump(*object.as<Stargate>()); break;
    case PendingAction::LOOT: loot(*object.as<Wreck>()); break;
    case PendingAction::NONE: break;
    }
}

// ---- the way to the destination

void SpaceGame::_process_autopilot() {
    if (!autopilot) return;
    if (route.size() < 2) {
        autopilot = false;
        return;
    }
    const bool on_its_way = player->nav == Nav::WARP_ALIGN || player->nav == Nav::WARPING;
    if (pending.type != PendingAction::NONE || on_its_way) return;
    if (SpaceObject* gate = next_route_gate()) pending = {PendingAction::JUMP, gate};
}

std::vector<std::string> SpaceGame::find_route(std::string_view from, std::string_view to) const {
    const auto found = Routes::find(from, to);
    return {found.begin(), found.end()};
}

void SpaceGame::set_destination(const std::string& system) {
    if (system == pilot.system) {
        pilot.destination.clear();
        route.clear();
        autopilot = false;
        return msg("Destination cleared");
    }
    pilot.destination = system;
    route = find_route(pilot.system, pilot.destination);
    msg(strf("Destination set: %s (%d jumps)", pilot.destination, route.size() - 1), MsgColor::DESTINATION);
}

bool SpaceGame::_renew_route() {
    const bool there = pilot.destination == pilot.system;
    if (there) {
        pilot.destination.clear();
        autopilot = false;
    }
    route = pilot.destination.empty() ? std::vector<std::string>() : find_route(pilot.system, pilot.destination);
    return there;
}

SpaceObject* SpaceGame::next_route_gate() const { return route.size() < 2 ? nullptr : star_system.gate_to(route[1]); }

void SpaceGame::toggle_autopilot() {
    if (pilot.destination.empty() || route.size() < 2) {
        autopilot = false;
        return msg("Set a destination on the map first {@map}", MsgColor::WARNING);
    }
    autopilot = !autopilot;
    if (!autopilot) pending = {};
    if (autopilot && pilot.docked) return msg("Autopilot will engage when you undock");
    msg(autopilot ? "Autopilot engaged" : "Autopilot disengaged", MsgColor::INFO);
}

} // namespace kt
