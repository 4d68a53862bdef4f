/*
 * Builds the context menus for one module and for a weapon group, and names the key of a slot.
 * Each menu begins with its title, gets its entries from the shared add_ helpers and is shown by
 * popup() at the end. What is offered depends on whether the ship is docked and on which modules
 * run at that moment. The callbacks run later, when an entry is chosen, so they hold slots,
 * targets and ids by value and not references to module state.
 */
#include "screen/module_menus.h"

#include "engine/base/text.h"
#include "game/charges.h"
#include "game/core/module_orders.h"
#include "game/core/weapon_groups.h"
#include "game/fitting/workbench.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "game/stores.h"
#include "screen/context_menu.h"
#include "screen/hud.h"
#include "screen/windows/info_page.h"
#include "screen/windows/weapon_groups_window.h"
#include "sim/ship.h"

namespace kt {

std::string module_key(const SpaceGame& g, int slot) {
    const std::vector<Slot> layout = GameData::slot_layout(g.flown().type);
    if (slot < 0 || slot >= static_cast<int>(layout.size())) return "passive";
    const Slot type = layout[slot];
    // Only low slots are checked for what is fitted; a slot of another type gets its key even when
    // it is empty.
    if (type == Slot::LOW) {
        const auto& modules = g.player->modules;
        const bool fitted = slot < static_cast<int>(modules.size()) && modules[slot].row;
        if (!fitted || modules[slot].kind == ModuleKind::PASSIVE) return "passive";
    }
    // Counts the slots of this type up to and including this one, which gives the number from 1
    // that run_key looks for. If the layout starts with two high slots, slot 1 counts two of them
    // and becomes "{@high_2}".
    return strf("{@%s_%d}", text_of(type), std::count(layout.begin(), layout.begin() + slot + 1, type));
}

static void add_charges(Hud& hud, const ModuleDef& module) {
    SpaceGame& game = *hud.game;
    const WeaponType type = GameData::weapon_ammo_type(module);
    if (type == WeaponType::NONE) return;
    hud.menu->add_separator();
    const AmmoRef loaded = game.charges.next(type);
    for (const std::string_view id : GameData::ammo_of_type(type)) {
        const bool in_use = loaded && loaded->id == id;
        const long long left = game.stores.count(Store::HOLD, id);
        // The entry is greyed out when the hold has none of this ammo or when it is the loaded
        // kind. The callback keeps id as a view, so the text behind it has to outlive the menu.
        hud.menu->add_item(
            strf("%s %s  (%s in cargo)", in_use ? "Loaded:" : "Load", GameData::item_name(id), thousands(left)),
            [&game, id] { game.charges.load(id); }, left > 0 && !in_use);
    }
}

// Drones are shot from their own menu.
static bool aims_at(const ModuleDef& module, const SpaceObject& object) {
    const AimsAt wanted = module.aims_at();
    return (wanted == AimsAt::ROCK && object.kind == ObjectKind::ASTEROID) ||
           (wanted == AimsAt::ENEMY && object.kind == ObjectKind::SHIP);
}

// Adds one entry for each locked target that still exists and suits the module. The slots are
// copied into each callback, since the caller's vector is gone by the time an entry is chosen.
static void add_targets(Hud& hud, std::string_view verb, const ModuleDef& module, const std::vector<int>& slots) {
    SpaceGame& game = *hud.game;
    for (const Ref<SpaceObject>& target : game.player->locked) {
        if (!ok(target) || !aims_at(module, *target)) continue;
        hud.menu->add_item(strf("%s on %s", verb, target->display_name),
                           [&game, target, slots] { activate_on(game, target, slots); });
    }
}

static void add_info(Hud& hud, std::string_view id) {
    hud.menu->add_info([&hud, id] { hud.info_page().show_item(id); });
}

void open_module_menu(Hud& hud, int slot) {
    SpaceGame& game = *hud.game;
    if (!ok(game.player) || slot < 0 || slot >= static_cast<int>(game.player->modules.size())) return;
    const ModuleState& state = game.player->modules[slot];
    if (!state.row) return;
    const ModuleDef& module = *state.row;
    hud.menu->begin(module.name);
    hud.menu->subject.item = module.id;
    if (game.is_docked()) {
        hud.menu->add_item("Unfit", [&game, slot] { Workbench(game).take_out(slot); });
    } else if (module.kind == ModuleKind::PASSIVE) {
        hud.menu->add_item("Passive - always on", {}, false);
    } else {
        hud.menu->add_item(strf("%s %s", state.active ? "Deactivate" : "Activate", module_key(game, slot)),
                           [&game, slot] { game.ship_orders.toggle_module(slot); });
        // A running module gets no target entries; it has to be switched off first, with the entry
        // above.
        if (!state.active) add_targets(hud, "Activate", module, {slot});
        hud.menu->add_separator();
        hud.menu->add_item(
            "Deactivate all modules", [&game] { deactivate_all(game); },
            std::ranges::any_of(game.player->modules, &ModuleState::active));
    }
    add_charges(hud, module);
    add_info(hud, module.id);
    hud.menu->popup();
}

void open_group_menu(Hud& hud, int group) {
    SpaceGame& game = *hud.game;
    const std::vector<int> slots = WeaponGroups::slots_in(game, group);
    if (!ok(game.player) || slots.empty()) return;
    const auto& modules = game.player->modules;
    // The first weapon speaks for the whole group: its definition decides the targets, the ammo
    // and the info page below. This relies on slots_in naming only slots with a module fitted, as
    // row is not checked here or in the loop.
    const ModuleDef& first = *modules[slots.front()].row;
    hud.menu->begin(strf("Weapon group %d", group));
    if (!game.is_docked()) {
        // One weapon at rest is enough to count as idle. With two of three running the menu still
        // says "Activate" and lists targets; it says "Deactivate" only when all three run.
        const bool idle = std::ranges::any_of(slots, [&](int slot) { return !modules[slot].active; });
        hud.menu->add_item(strf("%s group {@group_%d}", idle ? "Activate" : "Deactivate", group),
                           [&game, group] { WeaponGroups::fire(game, group); });
        if (idle) add_targets(hud, "Activate group", first, slots);
        hud.menu->add_separator();
        // Each weapon can also be toggled by itself, without the rest of its group.
        for (const int slot : slots)
            hud.menu->add_item(strf("%s %s %s", modules[slot].active ? "Deactivate" : "Activate",
                                    modules[slot].row->name, module_key(game, slot)),
                               [&game, slot] { game.ship_orders.toggle_module(slot); });
    }
    add_charges(hud, first);
    hud.menu->add_separator();
    hud.menu->add_item("Set up weapon groups...", [&hud] { hud.window<WeaponGroupsWindow>().open(); });
    add_info(hud, first.id);
    hud.menu->popup();
}

} // namespace kt
