/*
 * Turns the fitted modules of the flown ship into a row of square buttons and keeps that row in
 * step with the game. refresh() may first group the weapons, then takes a snapshot of ship, fit
 * and groups, and _rebuild() runs only when it differs from the one in _shown. The layout of the
 * shell depends on whether the strip is visible, so a change of that ends in lay_out().
 */
#include "screen/phone/phone_modules.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/margin.h"
#include "game/core/weapon_groups.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/save_file.h"
#include "screen/hud.h"
#include "screen/hud/module_button.h"
#include "screen/phone/phone_layout.h"
#include "screen/phone/phone_shell.h"
#include "sim/ship.h"

namespace kt {

static constexpr double SIDE = 58; // of a button

PhoneModules::PhoneModules(PhoneShell& shell) : Scroll(ScrollMode::NO_BAR, ScrollMode::OFF), _shell(shell) {
    name = "PhoneModules";
    set_custom_minimum({0, PhoneLayout::MODULES});
    hide();
}

void PhoneModules::ready() { _row = &add<Margin>(Sides(6, 0, 6, 0)).add<Row>(6); }

std::string PhoneModules::ship_key(const SpaceGame& game) {
    return game.save_file.character == "main" ? strf("%d", game.pilot.ship)
                                              : strf("%s:%d", game.save_file.character, game.pilot.ship);
}

// Once for each ship, also by the player's own hand: whoever takes the groups apart wants none.
void PhoneModules::_group_weapons() {
    SpaceGame& game = *_shell.inner_game;
    const std::string ship = ship_key(game);
    if (_shell.settings.grouped.contains(ship)) return;
    // Groups that exist already only mark the ship as done. Without any, doubles are grouped in
    // space; if that does nothing, the ship stays unmarked and the next refresh tries again.
    const bool in_space = ok(game.player) && !game.is_docked();
    if (!WeaponGroups::any_groups(game) && !(in_space && WeaponGroups::group_doubles(game))) return;
    _shell.settings.grouped.insert(ship);
    _shell.settings.save();
}

PhoneModules::Contents PhoneModules::_contents() {
    SpaceGame& game = *_shell.inner_game;
    // Docked or without a ship the snapshot is empty, which makes _rebuild() remove the buttons
    // and hide the strip.
    if (!ok(game.player) || game.is_docked()) return {};
    Contents now{.ship = game.player->id()};
    for (const ModuleState& module : game.player->modules) {
        // Empty slots go in as null, so that an index in either vector is the slot's number.
        now.fit.push_back(module.row);
        now.groups.push_back(WeaponGroups::group_of(game, module.idx));
    }
    return now;
}

void PhoneModules::refresh() {
    _group_weapons();
    Contents now = _contents();
    if (now == _shown) return;
    _shown = std::move(now);
    _rebuild();
}

void PhoneModules::_rebuild() {
    SpaceGame& game = *_shell.inner_game;
    _buttons.clear();
    _row->remove_children();
    const auto add_button = [&](std::vector<int> slots, int group, const std::string& tooltip) {
        auto& button = _row->add<ModuleButton>(*_shell.hud(), std::move(slots), group);
        button.set_custom_minimum({SIDE, SIDE});
        button.align = Align::CENTER;
        button.set_tooltip(tooltip);
        _buttons.push_back(&button);
    };
    const int slot_count = static_cast<int>(_shown.groups.size());
    for (int group = 1; slot_count && group <= WeaponGroups::COUNT; ++group) {
        std::vector<int> slots = WeaponGroups::slots_in(game, group);
        // A group may name slots that this ship lacks or has empty: with four slots, {1, 3, 6}
        // loses 6, and 3 too if nothing is fitted there.
        std::erase_if(slots, [&](int slot) { return slot >= slot_count || !_shown.fit[slot]; });
        if (slots.empty()) continue;
        add_button(std::move(slots), group, strf("Group %d: %s", group, WeaponGroups::describe(game, group)));
    }
    for (int slot = 0; slot < slot_count; ++slot) {
        const ModuleDef* module = _shown.fit[slot];
        if (!module || module->kind == ModuleKind::PASSIVE || _shown.groups[slot]) continue;
        add_button({slot}, 0, GameData::item_name(module->id));
    }
    // The layout depends on whether the strip shows, not on how many buttons it has.
    if (visible() == !_buttons.empty()) return;
    set_visible(!_buttons.empty());
    _shell.lay_out();
}

void PhoneModules::refresh_pictures() {
    if (!visible()) return;
    for (ModuleButton* button : _buttons) button->refresh();
}

} // namespace kt
