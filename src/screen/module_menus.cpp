#include "screen/module_menus.h"

#include "engine/base/text.h"
#include "game/charges.h"
#include "game/core/module_orders.h"
#include "game/core/weapon_groups.h"
#include "game/fitting/workbench.h"
#include "game/flight_orders.h"
#include "game/game.h"
#include "game/stores.h"
#include "screen/hud.h"
#include "screen/windows/info_page.h"
#include "screen/windows/weapon_groups_window.h"
#include "sim/ship.h"

// The menus of a fitted module and of a weapon group.
namespace kt {

std::string _module_key(const SpaceGame& g, int slot) {
    const std::vector<Slot> layout = GameData::slot_layout(g.flown().type);
    if (slot < 0 || slot >= static_cast<int>(layout.size())) return "passive";
    const Slot type = layout[slot];
    if (type == Slot::LOW) {
        const auto& modules = g.player->modules;
        const bool fitted = slot < static_cast<int>(modules.size()) && modules[slot].row;
        if (!fitted || modules[slot].kind == ModuleKind::PASSIVE) return "passive";
    }
    return strf("{@%s_%d}", text_of(type), std::count(layout.begin(), layout.begin() + slot + 1, type));
}

static void add_charges(Hud& hud, const ModuleDef& module) {
    SpaceGame& game = *hud.game;
    const WeaponType type = GameData::weapon_ammo_type(module);
    if (type == WeaponType::NONE) return;
    hud.menu_separator();
    const AmmoRef loaded = game.charges.next(type);
    for (const std::string_view id : GameData::ammo_of_type(type)) {
        const bool in_use = loaded && loaded->id == id;
        const long long left = game.stores.count(Store::HOLD, id);
        hud.menu_item(
            strf("%s %s  (%s in cargo)", in_use ? "Loaded:" : "Load", GameData::item_name(id), thousands(left)),
            [&game, id] { game.charges.load(id); }, left > 0 && !in_use);
    }
}

static bool aims_at(const ModuleDef& module, const SpaceObject& object) {
    const AimsAt wanted = module.aims_at();
    return (wanted == AimsAt::ROCK && object.kind == ObjectKind::ASTEROID) ||
           (wanted == AimsAt::ENEMY && object.kind == ObjectKind::SHIP);
}

static void add_targets(Hud& hud, std::string_view verb, const ModuleDef& module, const std::vector<int>& slots) {
    SpaceGame& game = *hud.game;
    for (const Ref<SpaceObject>& target : game.player->locked) {
        if (!ok(target) || !aims_at(module, *target)) continue;
        hud.menu_item(strf("%s on %s", verb, target->display_name),
                      [&game, target, slots] { activate_on(game, target, slots); });
    }
}

static void add_info(Hud& hud, std::string_view id) {
    hud.menu_info([&hud, id] { hud.info_page().show_item(id); });
}

void Hud::show_module_menu(int slot) {
    if (!ok(game->player) || slot < 0 || slot >= static_cast<int>(game->player->modules.size())) return;
    const ModuleState& state = game->player->modules[slot];
    if (!state.row) return;
    const ModuleDef& module = *state.row;
    menu_begin(module.name);
    dev_subject.item = module.id;
    if (game->is_docked()) {
        menu_item("Unfit", [this, slot] { Workbench(*game).take_out(slot); });
    } else if (module.kind == ModuleKind::PASSIVE) {
        menu_item("Passive - always on", {}, false);
    } else {
        menu_item(strf("%s %s", state.active ? "Deactivate" : "Activate", _module_key(*game, slot)),
                  [this, slot] { game->flight_orders.toggle_module(slot); });
        if (!state.active) add_targets(*this, "Activate", module, {slot});
        menu_separator();
        menu_item(
            "Deactivate all modules", [this] { deactivate_all(*game); },
            std::ranges::any_of(game->player->modules, &ModuleState::active));
    }
    add_charges(*this, module);
    add_info(*this, module.id);
    menu_popup();
}

void Hud::show_group_menu(int group) {
    const std::vector<int> slots = WeaponGroups::slots_in(*game, group);
    if (!ok(game->player) || slots.empty()) return;
    const auto& modules = game->player->modules;
    const ModuleDef& first = *modules[slots.front()].row;
    menu_begin(strf("Weapon group %d", group));
    if (!game->is_docked()) {
        const bool idle = std::ranges::any_of(slots, [&](int slot) { return !modules[slot].active; });
        menu_item(strf("%s group {@group_%d}", idle ? "Activate" : "Deactivate", group),
                  [this, group] { WeaponGroups::fire(*game, group); });
        if (idle) add_targets(*this, "Activate group", first, slots);
        menu_separator();
        for (const int slot : slots)
            menu_item(strf("%s %s %s", modules[slot].active ? "Deactivate" : "Activate", modules[slot].row->name,
                           _module_key(*game, slot)),
                      [this, slot] { game->flight_orders.toggle_module(slot); });
    }
    add_charges(*this, first);
    menu_separator();
    menu_item("Set up weapon groups...", [this] { window<WeaponGroupsWindow>().open(); });
    add_info(*this, first.id);
    menu_popup();
}

} // namespace kt
