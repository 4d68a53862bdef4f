/*
 * Builds one row of controls for each slot type of the player's ship: buttons for modules and
 * weapon groups, small chips for passive low slots. rebuild() makes everything anew and remembers
 * the groups it used. follow_groups() compares these with the present ones and rebuilds on a
 * difference, while refresh() only updates the buttons that exist. Changes that leave the groups
 * alike need a call of rebuild().
 */
#include "screen/hud/module_bar.h"

#include "engine/base/text.h"
#include "engine/ui/image_box.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "game/core/ship_record.h"
#include "game/game.h"
#include "game/pilot.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/hud/module_button.h"
#include "screen/module_menus.h"
#include "screen/windows/weapon_groups_window.h"
#include "sim/ship.h"

namespace kt {

static constexpr double BUTTON = 46, LOW_BUTTON = 34, CHIP = 26, CAPTION = 10, CAPTION_WIDTH = 30;
static constexpr const char* EMPTY = "Empty slot: fit a module at a station";

// Icons reach nearly to the edges of their buttons.
static Theme tight_buttons() {
    Theme theme;
    for (const StyleItem item : {StyleItem::NORMAL, StyleItem::HOVER, StyleItem::PRESSED, StyleItem::DISABLED}) {
        // Starts from the standard style, so only the margin differs.
        FlatStyle style = Theme::standard_style(ControlKind::BUTTON, item);
        style.margin = 3;
        theme.set(ControlKind::BUTTON, item, style);
    }
    return theme;
}

ModuleBar::ModuleBar(Hud& hud) : _hud(hud) { set_theme(tight_buttons()); }

ModuleBar::Groups ModuleBar::_groups_now() const {
    SpaceGame& game = *_hud.game;
    // Without a live ship the groups are empty, which also differs from those of any ship that had
    // some.
    if (!ok(game.player)) return {};
    Groups groups{.ship = game.pilot.ship};
    // Groups count from 1, their places in the array from 0.
    for (int group = 1; group <= WeaponGroups::COUNT; ++group)
        groups.slots[group - 1] = WeaponGroups::slots_in(game, group);
    return groups;
}

void ModuleBar::follow_groups() {
    if (_groups_now() != _groups) rebuild();
}

void ModuleBar::refresh() {
    for (ModuleButton* button : _buttons) button->refresh();
}

void ModuleBar::rebuild() {
    remove_children();
    // These pointers lead to the children just removed.
    _buttons.clear();
    // Set before the early return, so that without a ship follow_groups() finds no difference and
    // does not rebuild again and again.
    _groups = _groups_now();
    SpaceGame& game = *_hud.game;
    if (!ok(game.player)) return;

    const std::vector<Slot> layout = GameData::slot_layout(game.flown().type);
    ByEnum<Slot, Row*> rows;
    // All rows are made first, so they stand in the order of SLOT_TYPES, and a type without slots
    // still has its caption.
    for (const Slot type : GameData::SLOT_TYPES) rows.values[static_cast<size_t>(type)] = &_add_row(type);
    ByEnum<Slot, int> counts;
    std::vector<int> chips;
    const auto& modules = game.player->modules;
    for (int slot = 0; slot < static_cast<int>(modules.size()); ++slot) {
        // Slots beyond the layout count as high slots.
        const Slot type = slot < static_cast<int>(layout.size()) ? layout[slot] : Slot::HIGH;
        // Counts every slot of its type, chips and grouped ones too. If the first low slot is
        // passive and the second active, the second's key still ends in 2.
        const int number = ++counts.values[static_cast<size_t>(type)];
        // An empty slot counts as passive, so an empty low slot becomes a chip, while an empty
        // high or mid slot keeps a button.
        const bool passive = !modules[slot].row || modules[slot].kind == ModuleKind::PASSIVE;
        const int group = type == Slot::HIGH ? WeaponGroups::group_of(game, slot) : 0;
        // A group gets one button, at its first slot: with slots 0, 1 and 2 in a group, 0 adds the
        // button and the others add nothing.
        if (type == Slot::LOW && passive)
            chips.push_back(slot);
        else if (!group)
            _add_module(*rows[type], slot, strf("%s_%d", text_of(type), number),
                        type == Slot::LOW ? LOW_BUTTON : BUTTON);
        else if (_groups.slots[group - 1].front() == slot)
            _add_group(*rows[type], group);
    }
    // Chips wait until now to stand behind the active modules of the low row.
    for (const int slot : chips) _add_chip(*rows[Slot::LOW], slot);
    refresh();
}

Row& ModuleBar::_add_row(Slot type) {
    // The texts follow the order of the Slot values.
    static constexpr ByEnum<Slot, std::string_view> HINTS{
        {"High slots: turrets & mining\nWeapon groups: right-click to set them up",
         "Mid slots: propulsion, active tank, EWAR & tracking computers",
         "Low slots: passive upgrades, always on. Armor hardeners are active"}};
    auto& row = add<Row>();
    Label& caption = add_label(row, to_upper(text_of(type)), CAPTION, GameData::SLOT_COLORS[type]);
    caption.set_custom_minimum({CAPTION_WIDTH, 0});
    caption.set_tooltip(std::string(HINTS[type]));
    if (type == Slot::HIGH) on_right_click(caption, [this] { _hud.window<WeaponGroupsWindow>().toggle(); });
    return row;
}

void ModuleBar::_add_module(Row& row, int slot, std::string key, double size) {
    const Ship& ship = *_hud.game->player;
    auto& button = row.add<ModuleButton>(_hud, std::vector{slot}, 0, std::move(key));
    button.set_custom_minimum({size, size});
    // Added before the check for an empty slot, so that refresh() reaches empty buttons too.
    _buttons.push_back(&button);
    const ModuleDef* module = ship.modules[slot].row;
    if (!module) return button.set_tooltip(EMPTY);
    button.set_tooltip(strf("%s\n%s", module->name, GameData::module_desc(*module, ship.stats, ship.bonus)));
}

void ModuleBar::_add_group(Row& row, int group) {
    // Reads _groups, which rebuild() has to set first. The button stands for all slots of the
    // group.
    auto& button = row.add<ModuleButton>(_hud, _groups.slots[group - 1], group, strf("group_%d", group));
    button.set_custom_minimum({BUTTON, BUTTON});
    button.set_tooltip(
        strf("Weapon group %d: %s\nRight-click for options", group, WeaponGroups::describe(*_hud.game, group)));
    _buttons.push_back(&button);
}

void ModuleBar::_add_chip(Row& row, int slot) {
    const ModuleDef* module = _hud.game->player->modules[slot].row;
    const Color& color = GameData::SLOT_COLORS[Slot::LOW];
    auto& chip = row.add<Panel>(module ? framed({0.08, 0.09, 0.08, 0.9}, color.with_alpha(0.45), 1)
                                       : framed({0.05, 0.06, 0.07, 0.6}, color.with_alpha(0.15), 1));
    chip.mouse = MouseFilter::PASS;
    chip.align = Align::CENTER;
    // A module without an icon shows its short name, an empty slot a dash.
    if (const TextureRef icon = module ? GameData::icon(module->id) : nullptr) {
        auto& picture = chip.add<ImageBox>(icon);
        picture.mouse = MouseFilter::IGNORE;
        picture.set_custom_minimum({CHIP, CHIP});
    } else {
        Label& name = add_label(chip, module ? module->short_name : "-", CAPTION, module ? color : C_DIM);
        name.set_text_align(Align::CENTER);
        name.set_overflow(Overflow::CLIP);
        name.set_custom_minimum({CHIP, CHIP});
    }
    // An empty slot gets no menu. Chips are not in _buttons either, so they change only with a
    // rebuild.
    if (!module) return chip.set_tooltip(EMPTY);
    chip.set_tooltip(strf("%s (passive, always on)\n%s", module->name, GameData::module_desc(*module)));
    on_right_click(chip, [this, slot] { open_module_menu(_hud, slot); });
}

} // namespace kt
