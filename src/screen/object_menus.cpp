/*
 * Builds the right-click menu for an object in space, and the one for empty space that developers
 * get. open_object_menu selects the object, hands the player's own frigates and drones to their
 * own menus, and otherwise lets each add_ helper append what applies to the target. The menu may
 * stay open while the game goes on, so callbacks hold a Ref or an id and what may have changed is
 * checked again when an entry is chosen. The order of the helper calls is the order of the
 * entries.
 */
#include "screen/object_menus.h"

#include <set>

#include "engine/base/text.h"
#include "engine/scene/task.h"
#include "game/core/camera_rig.h"
#include "game/core/module_orders.h"
#include "game/core/weapon_groups.h"
#include "game/fleet/drones.h"
#include "game/fleet/flight_frigate.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/structures.h"
#include "game/travel.h"
#include "screen/context_menu.h"
#include "screen/dev/dev_console.h"
#include "screen/drone_menus.h"
#include "screen/flight_menus.h"
#include "screen/hud.h"
#include "screen/module_menus.h"
#include "screen/pilot_menus.h"
#include "screen/windows/info_page.h"
#include "screen/windows/questions.h"
#include "sim/ship.h"
#include "sim/stargate.h"

namespace kt {

using Target = Ref<SpaceObject>;

// ---- a locked target

static bool serves_against(const ModuleState& module, const SpaceObject& target) {
    // Empty slots have no row. After this check an asteroid needs a module that aims at rock and a
    // ship one that aims at enemies; for anything else the answer is false.
    if (!module.row) return false;
    const AimsAt aims_at = module.row->aims_at();
    return target.kind == ObjectKind::ASTEROID ? aims_at == AimsAt::ROCK : target.as_ship() && aims_at == AimsAt::ENEMY;
}

// Looks at the module again at the moment of the click. It may have stopped since the menu opened,
// and toggle_module would then start it; the ship may also have changed and have fewer slots.
static void switch_off(SpaceGame& game, int slot) {
    const bool runs =
        ok(game.player) && slot < static_cast<int>(game.player->modules.size()) && game.player->modules[slot].active;
    if (runs) game.ship_orders.toggle_module(slot);
}

// Needs a living player ship, which is dereferenced at once; open_object_menu calls this only for
// a target that the ship has locked.
static void add_target_items(Hud& hud, const Target& target) {
    SpaceGame* const game = hud.game;
    const Ship& ship = *game->player;
    if (ship.active_target != target)
        hud.menu->add_item("Make active target", [game, target] { game->ship_orders.aim_at(target); });
    std::vector<int> idle, idle_ewar;
    std::set<int> listed; // groups: like their button in the module bar, one entry is for all of their weapons
    for (const ModuleState& module : ship.modules) {
        const int group = WeaponGroups::group_of(*game, module.idx);
        // Group 0 means that the module is in none and stands for itself. For a real group,
        // insert() fails from its second weapon on, so the group is listed once.
        if (group && !listed.insert(group).second) continue;
        std::vector<int> off, on;
        for (const int slot : group ? WeaponGroups::slots_in(*game, group) : std::vector{module.idx}) {
            const ModuleState& each = ship.modules[slot];
            // A module busy with another target goes into neither list, so no entry here takes it
            // away from that target.
            if (!serves_against(each, *target) || (each.active && each.target != target)) continue;
            (each.active ? on : off).push_back(slot);
        }
        if (off.empty() && on.empty()) continue;
        const std::string name = group ? strf("%s ({@group_%d})", WeaponGroups::describe(*game, group), group)
                                       : strf("%s (%s)", module.row->name, module_key(*game, module.idx));
        // "Deactivate" appears only when nothing is left to start. With two weapons off and one
        // on, the entry says "Activate" and covers just the two.
        if (off.empty())
            hud.menu->add_item("Deactivate " + name, [game, on] {
                for (const int slot : on) switch_off(*game, slot);
            });
        else
            hud.menu->add_item("Activate " + name, [game, target, off] { activate_on(*game, target, off); });
        // Gathers the idle slots for the two collective entries below. The module that brought up
        // the group decides for all of its slots which list they join.
        std::ranges::copy(off, std::back_inserter(module.kind == ModuleKind::EWAR ? idle_ewar : idle));
    }
    // With a single slot the entry above already does the same, so a collective one needs at least
    // two.
    const auto all = [&](std::string_view text, const std::vector<int>& slots) {
        if (slots.size() > 1) hud.menu->add_item(text, [game, target, slots] { activate_on(*game, target, slots); });
    };
    all(target->as_ship() ? "Activate all weapons" : "Activate all mining lasers", idle);
    all("Activate all electronic warfare", idle_ewar);
    hud.menu->add_separator();
}

static void add_lock_items(Hud& hud, const Target& target) {
    SpaceGame* const game = hud.game;
    const Ship& ship = *game->player;
    hud.menu->add_separator();
    if (ship.is_locked(target)) {
        hud.menu->add_item("Unlock target", [game, target] { game->ship_orders.unlock(target); });
        if (ship.locked.size() > 1)
            hud.menu->add_item("Unlock all other targets", [game, target] { unlock_all(*game, target); });
    } else if (ship.is_locking(target)) {
        // The same unlock order serves for a finished lock and for one still under way.
        hud.menu->add_item("Cancel lock", [game, target] { game->ship_orders.unlock(target); });
    } else {
        hud.menu->add_item("Lock target", [game, target] { game->ship_orders.lock(target); });
        // Mining needs a fitted miner that is not running; without one, only the plain lock is
        // offered.
        const bool can_mine = std::ranges::any_of(ship.modules, [](const ModuleState& module) {
            return module.row && module.kind == ModuleKind::MINER && !module.active;
        });
        if (can_mine && target->kind == ObjectKind::ASTEROID)
            hud.menu->add_item("Lock and mine",
                               [game, target] { lock_then_activate(*game, target, ModuleKind::MINER); });
    }
}

// ---- flying there, and what can be done there

static void add_steering_items(Hud& hud, const Target& target) {
    SpaceGame* const game = hud.game;
    // Objects that count as worlds get no approach, orbit or range entries, only the warps further
    // down.
    if (!target->is_world()) {
        hud.menu->add_item("Approach", [game, target] { game->ship_orders.approach(target); });
        // Distances are in game units of 10 m: 500 m is 50, 1 km is 100, and the 10 km of the warp
        // entry below is 1000.
        static constexpr std::pair<std::string_view, double> ORBITS[] = {
            {"Orbit at 500 m", 50}, {"Orbit at 1 km", 100}, {"Orbit at 2,500 m", 250}};
        for (const auto& [text, range] : ORBITS)
            hud.menu->add_item(text, [game, target, range] { game->ship_orders.orbit(target, range); });
        static constexpr std::pair<std::string_view, double> RANGES[] = {{"Keep at range 1 km", 100},
                                                                         {"Keep at range 5 km", 500}};
        for (const auto& [text, range] : RANGES)
            hud.menu->add_item(text, [game, target, range] { game->ship_orders.keep_distance(target, range); });
    }
    // No warp is offered at the minimum distance or closer, measured by surface_distance_to.
    if (!ok(game->player) || game->player->surface_distance_to(*target) <= Ship::MIN_WARP) return;
    hud.menu->add_item("Warp to 0 m", [game, target] { game->ship_orders.warp(target); });
    hud.menu->add_item("Warp to within 10 km", [game, target] { game->ship_orders.warp(target, 1000); });
}

static void add_visit_items(Hud& hud, const Target& target) {
    SpaceGame* const game = hud.game;
    const auto action = [&](std::string_view text) {
        hud.menu->add_item(text, [game, target] { game->ship_orders.use(target); });
    };
    if (target->kind == ObjectKind::STATION) action("Dock");
    if (Structures::type_of(target)) {
        // A refusal puts its reason into the text and greys the entry out, so players see why it
        // cannot be done.
        const Refusal why = game->structures.unanchor_refusal(target);
        hud.menu->add_item(
            why ? strf("Unanchor (%s)", why.text) : "Unanchor (kit back to cargo)",
            [&hud, target] { ask_to_unanchor(hud, target); }, !why);
    }
    if (const auto* gate = target->as<Stargate>()) {
        action("Jump");
        // The destination is taken now, so the callback does not have to reach for the gate later.
        hud.menu->add_item(strf("Set destination: %s", gate->destination),
                           [game, to = gate->destination] { game->travel.set_destination(to); });
    }
    if (target->kind == ObjectKind::WRECK) action("Loot");
}

static void add_capsuleer_items(Hud& hud, const SpaceObject& object) {
    const Capsuleers& capsuleers = *hud.game->capsuleers;
    const CapsuleerPilot* pilot = capsuleers.pilot_of(object);
    if (!pilot) return;
    // The callback keeps the pilot's id and looks it up again when chosen, since a pointer might
    // no longer hold by then. If the pilot is not found, no page opens.
    hud.menu->add_item(strf("Pilot info: %s [%s]", pilot->name, pilot->corp->id), [&hud, &capsuleers, id = pilot->id] {
        if (const CapsuleerPilot* shown = capsuleers.find_pilot(id)) hud.info_page().show_pilot(*shown);
    });
    hud.menu->add_separator();
}

void open_object_menu(Hud& hud, SpaceObject* object, std::optional<Vec2> at) {
    if (!ok(object) || hud.game->is_docked()) return;
    // Comes before the branches, so that an own frigate or drone is selected too although its menu
    // is built elsewhere.
    hud.game->ship_orders.select(object);
    if (const auto* frigate = object->as<FlightFrigate>(); frigate && frigate->is_players())
        return open_flight_menu(hud, frigate->slot);
    if (Ship* ship = object->as_ship();
        ship && object->kind == ObjectKind::DRONE && ship->controller() == hud.game->player)
        return open_drone_menu(hud, {ship});

    const Target target = object;
    hud.menu->begin(object->display_name);
    hud.menu->subject.object = target;
    hud.menu->subject.pos = object->global_position();
    // Both this and the lock entries read the player's ship without checking it, so the ok() here
    // and further down must stay.
    if (ok(hud.game->player) && hud.game->player->is_locked(object)) add_target_items(hud, target);
    add_drone_items(hud, *object);
    add_pilot_items(hud, *object);
    add_capsuleer_items(hud, *object);
    add_steering_items(hud, target);
    add_visit_items(hud, target);
    if (object->lockable && ok(hud.game->player)) add_lock_items(hud, target);
    // The target can vanish while the menu is open, so it is checked before it is dereferenced.
    hud.menu->add_info([&hud, target] {
        if (ok(target)) hud.info_page().show_object(*target);
    });
    hud.menu->popup(at);
}

// ---- empty space

// The point that a developer means by pointing at nothing: level with the ship, or else as far away as the ship is.
static Vec3 pointed_at(const SpaceGame& game, const Vec2& at) {
    const Camera& camera = game.camera_rig->camera;
    const Vec3 eye = camera.global_position(), ship = game.player->global_position(), ray = camera.ray_direction(at);
    const double away = distance(eye, ship);
    // A nearly level ray would meet the ship's plane very far off or never, hence the limit on
    // ray.y. With the eye 100 above the ship, 150 away from it, and ray.y at -0.5, level is -100 /
    // -0.5 = 200, which is below 4 * 150, so that point is used. With ray.y at 0.5 it is -200,
    // behind the camera, and the ship's distance of 150 is used instead.
    if (std::abs(ray.y) > 0.01)
        if (const double level = (ship.y - eye.y) / ray.y; level > 0 && level < 4 * away) return eye + ray * level;
    return eye + ray * away;
}

void open_space_menu(Hud& hud, const Vec2& at) {
    if (!hud.game->can_command() || !hud.console->dev_mode()) return;
    hud.menu->begin("Space");
    hud.menu->subject.pos = pointed_at(*hud.game, at);
    hud.menu->popup(at);
}

} // namespace kt
