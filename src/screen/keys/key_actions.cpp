/*
 * Turns an action id or an input event into a call on the game or the HUD. Both entry points end
 * in run_first, which puts a predicate to the fixed table and then to the window rows:
 * run_key_action compares ids, run_key asks Controls whether the event presses them. Before that,
 * run_key tries the numbered ids of modules, weapon groups and pilots, so these win where a key is
 * also bound to something else. The result says that an action was found, not that it had any
 * effect.
 */
#include "screen/keys/key_actions.h"

#include "data/data.h"
#include "engine/base/text.h"
#include "game/core/weapon_groups.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "game/travel.h"
#include "screen/hud.h"
#include "screen/hud/tactical_overlay.h"
#include "screen/keys/controls.h"
#include "screen/window_list.h"

namespace kt {

namespace {

struct KeyAction {
    std::string_view id;
    void (*run)(SpaceGame& g, Hud& hud);
};

// Where a key is bound to several of these actions, the first one gets it.
constexpr KeyAction KEY_ACTIONS[] = {
    {"stop", [](SpaceGame& g, Hud&) { g.ship_orders.stop(); }},
    {"approach", [](SpaceGame& g, Hud&) { g.ship_orders.approach(g.ship_orders.selected); }},
    {"orbit", [](SpaceGame& g, Hud&) { g.ship_orders.orbit(g.ship_orders.selected); }},
    {"keep_range", [](SpaceGame& g, Hud&) { g.ship_orders.keep_distance(g.ship_orders.selected); }},
    {"warp", [](SpaceGame& g, Hud&) { g.ship_orders.warp(g.ship_orders.selected); }},
    {"action", [](SpaceGame& g, Hud&) { g.ship_orders.use(g.ship_orders.selected); }},
    {"lock", [](SpaceGame& g, Hud&) { g.ship_orders.lock(g.ship_orders.selected); }},
    {"drones_recall", [](SpaceGame& g, Hud&) { g.drones->recall(); }},
    {"drones_launch", [](SpaceGame& g, Hud&) { g.drones->launch_all(); }},
    {"drones_order", [](SpaceGame& g, Hud&) { g.drones->smart_order(); }},
    {"cycle_target", [](SpaceGame& g, Hud&) { g.ship_orders.cycle_target(); }},
    {"autopilot", [](SpaceGame& g, Hud&) { g.travel.toggle_autopilot(); }},
    {"tactical", [](SpaceGame&, Hud& hud) { hud.tactical->toggle(); }},
    {"siege", [](SpaceGame& g, Hud&) { g.ship_orders.toggle_siege(); }},
    {"undock", [](SpaceGame& g, Hud&) { g.travel.undock(); }},
    {"deselect",
     [](SpaceGame& g, Hud& hud) {
         // One press does one thing: the selection is dropped only when close_windows() returns
         // false.
         if (!hud.close_windows()) g.ship_orders.selected = nullptr;
     }},
};

// The first one whose id suits; those of windows come last. False without any.
template <class Suits> bool run_first(Hud& hud, const Suits& suits) {
    if (const auto* action = std::ranges::find_if(KEY_ACTIONS, suits, &KeyAction::id);
        action != std::end(KEY_ACTIONS)) {
        action->run(*hud.game, hud);
        return true;
    }
    for (const WindowRow& row : window_list()) {
        // A window row without an action has no id to match, so it is passed over before the
        // predicate is asked.
        if (row.action.empty() || !suits(row.action)) continue;
        hud.toggle_window(row);
        return true;
    }
    return false;
}

} // namespace

bool run_key_action(Hud& hud, std::string_view id) {
    return run_first(hud, [&](std::string_view known) { return known == id; });
}

bool run_key(Hud& hud, const InputEvent& event) {
    SpaceGame& game = *hud.game;
    const auto pressed = [&](std::string_view id) { return Controls::instance->pressed(event, id); };
    // Builds ids like "group_3" from 1 upwards, so the lowest number wins if several of a series
    // share the key.
    const auto number_of = [&](std::string_view series, int count) { // 0 for none of them
        for (int number = 1; number <= count; ++number)
            if (pressed(strf("%s_%d", series, number))) return number;
        return 0;
    };
    for (const Slot type : GameData::SLOT_TYPES) {
        const int number = number_of(text_of(type), 8);
        if (number == 0) continue;
        // Keys count from 1 and slot_of from 0, so number 3 asks for index 2. A negative slot
        // toggles nothing, yet the key still counts as used and does not go on to groups, pilots
        // or windows.
        if (const int slot = game.ship_orders.slot_of(type, number - 1); slot >= 0)
            game.ship_orders.toggle_module(slot);
        return true;
    }
    if (const int group = number_of("group", WeaponGroups::COUNT)) {
        WeaponGroups::fire(game, group);
        return true;
    }
    if (const int pilot = number_of("pilot", 6)) {
        game.fleet->switch_index(pilot - 1);
        return true;
    }
    return run_first(hud, pressed);
}

} // namespace kt
