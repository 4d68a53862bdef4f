/*
 * Keeps the weapon groups of the flown ship in `g.ships.weapon_groups`, under its uid. An entry
 * remembers the module as well as the group and holds only while that module is still in the slot;
 * `group_of` checks this, and the other functions read groups through it. `put` changes one slot
 * without saving, so that functions that regroup many slots save once at the end.
 */
#include "game/core/weapon_groups.h"

#include "data/module_kinds.h"
#include "engine/base/text.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "sim/ship.h"

namespace kt {

static int slot_count(const SpaceGame& g) { return static_cast<int>(g.flown().fitting.size()); }

bool WeaponGroups::groupable(const SpaceGame& g, int slot) {
    // High slots come first in a fit, so the limit is their number in the hull, or the length of
    // the fit where that is shorter.
    if (slot < 0 || slot >= std::min(slot_count(g), GameData::SHIPS[g.flown().type].high)) return false;
    const ModuleDef* module = GameData::MODULES.find(g.flown().fitting[slot]);
    return module && module->kind != ModuleKind::LAUNCHER;
}

// Reading also tidies up: when the module was swapped or taken out, the old entry is erased and
// the slot counts as ungrouped. That is why the game isn't const here.
int WeaponGroups::group_of(SpaceGame& g, int slot) {
    auto& groups = g.ships.weapon_groups[g.pilot.ship];
    const auto entry = groups.find(slot);
    if (entry == groups.end()) return 0;
    if (groupable(g, slot) && entry->second.module == g.flown().fitting[slot]) return entry->second.group;
    groups.erase(entry);
    return 0;
}

// Puts a slot into a group, or into none for 0. The caller saves.
static void put(SpaceGame& g, int slot, int group) {
    auto& groups = g.ships.weapon_groups[g.pilot.ship];
    if (group >= 1 && group <= WeaponGroups::COUNT && WeaponGroups::groupable(g, slot))
        groups[slot] = {group, g.flown().fitting[slot]};
    else
        groups.erase(slot);
}

void WeaponGroups::set_group(SpaceGame& g, int slot, int group) {
    put(g, slot, group);
    g.save();
}

// Group 0 gives the slots that can be grouped but aren't.
std::vector<int> WeaponGroups::slots_in(SpaceGame& g, int group) {
    std::vector<int> slots;
    for (int slot = 0; slot < slot_count(g); ++slot)
        if (groupable(g, slot) && group_of(g, slot) == group) slots.push_back(slot);
    return slots;
}

std::vector<int> WeaponGroups::ungrouped(SpaceGame& g) { return slots_in(g, 0); }

bool WeaponGroups::any_groups(SpaceGame& g) {
    for (int slot = 0; slot < slot_count(g); ++slot)
        if (group_of(g, slot)) return true;
    return false;
}

void WeaponGroups::clear(SpaceGame& g) {
    g.ships.weapon_groups.erase(g.pilot.ship);
    g.save();
}

void WeaponGroups::group_all(SpaceGame& g) {
    g.ships.weapon_groups.erase(g.pilot.ship);
    // With the old groups erased, `ungrouped` lists every groupable slot. The list is complete
    // before the loop starts, so `put` can't disturb it.
    for (const int slot : ungrouped(g))
        if (MODULE_KINDS[GameData::MODULES[g.flown().fitting[slot]].kind].damages) put(g, slot, 1);
    g.save();
}

void WeaponGroups::group_by_type(SpaceGame& g) {
    g.ships.weapon_groups.erase(g.pilot.ship);
    std::vector<std::string> types;
    for (const int slot : ungrouped(g)) {
        const std::string& module = g.flown().fitting[slot];
        const auto type = std::ranges::find(types, module);
        // The place of a type in `types` gives its group: modules A, B, A go into 1, 2, 1. A new
        // type is found at the end, which is the very place it gets when it is added below.
        put(g, slot, static_cast<int>(type - types.begin()) + 1); // the fifth type and later ones get no group
        if (type == types.end()) types.push_back(module);
    }
    g.save();
}

bool WeaponGroups::group_doubles(SpaceGame& g) {
    std::vector<std::string> modules;
    for (int slot = 0; slot < slot_count(g); ++slot)
        if (groupable(g, slot)) modules.push_back(g.flown().fitting[slot]);
    std::ranges::sort(modules);
    // Sorting has put equal modules side by side, so one look at neighbours finds a double. Groups
    // that already exist are left as they are.
    if (std::ranges::adjacent_find(modules) == modules.end() || any_groups(g)) return false;
    group_by_type(g);
    return true;
}

std::string WeaponGroups::describe(SpaceGame& g, int group) {
    OrderedMap<std::string, int> counts;
    for (const int slot : slots_in(g, group)) ++counts[g.flown().fitting[slot]];
    std::vector<std::string> parts;
    for (const auto& [module, count] : counts)
        parts.push_back((count > 1 ? strf("%dx ", count) : "") + GameData::item_name(module));
    return joined(parts, ", ");
}

// Brings the whole group into one state. If at least one module is off, those that are off are
// switched on; only when all are running are they switched off. With one of three running, the
// first call starts the other two and the next stops all three.
void WeaponGroups::fire(SpaceGame& g, int group) {
    if (!g.can_command()) return;
    const std::vector<int> slots = slots_in(g, group);
    if (slots.empty())
        return g.msg(strf("Weapon group %d is empty: set groups up in the Fitting window", group), MsgColor::WARNING);
    const auto& modules = g.player->modules;
    // Settled before the loop, because switching modules changes what this looks at.
    const bool on = std::ranges::any_of(slots, [&](int slot) { return !modules[slot].active; });
    const Ref<SpaceObject> aimed_at = g.player->active_target;
    Refusal refusal;
    for (const int slot : slots) {
        if (modules[slot].active == on) continue;
        if (ok(aimed_at)) g.player->active_target = aimed_at; // a gun before it may have turned to the selected ship
        const Refusal answer = g.ship_orders.switch_module(slot);
        // Only the first refusal is kept, for a single message; the remaining slots still get
        // their turn.
        if (!refusal) refusal = answer;
    }
    if (refusal) g.msg(refusal.text, MsgColor::WARNING);
}

} // namespace kt
