/*
 * Keeps a strip of buttons in step with the flown ship's modules. refresh() compares a snapshot of
 * ship, fit and groups with the one the buttons were made for, and rebuilds the whole strip when
 * they differ. refresh_pictures() is the lighter path: each button reads its own state and redraws
 * only if that has changed. Buttons remember slot numbers rather than modules, so they look the
 * modules up in the current ship at each reading.
 */
#include "input/phone_modules.h"

#include <cmath>

#include "core/game.h"
#include "core/weapon_groups.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/margin.h"
#include "input/phone_layout.h"
#include "input/phone_look.h"
#include "input/phone_shell.h"
#include "sim/ship.h"

namespace kt {

static constexpr double SIDE = 58; // of a button

PhoneModules::PhoneModules(PhoneShell& shell) : Scroll(ScrollMode::NO_BAR, ScrollMode::OFF), _shell(shell) {
    name = "PhoneModules";
    set_custom_minimum({0, PhoneLayout::MODULES});
    // _rebuild() shows the strip once it has made a button.
    hide();
}

void PhoneModules::ready() { _row = &add<Margin>(Sides(6, 0, 6, 0)).add<Row>(6); }

std::string PhoneModules::ship_key(const SpaceGame& game) {
    // Ship 3 of "main" gives "3", and ship 3 of a character "b" gives "b:3". These keys are saved
    // with the settings, so another format would make the ships already grouped look new.
    return game.char_id == "main" ? strf("%d", game.active_ship) : strf("%s:%d", game.char_id, game.active_ship);
}

// Once for each ship, when a weapon is fitted twice.
void PhoneModules::_group_weapons() {
    SpaceGame& game = *_shell.inner_game;
    std::vector<std::string> weapons;
    for (int slot = 0; slot < static_cast<int>(game.fitting.size()); ++slot)
        if (WeaponGroups::groupable(game, slot)) weapons.push_back(game.fitting[slot]);
    // adjacent_find only sees equal neighbours, so the sort is needed: gun, missile, gun becomes
    // gun, gun, missile. If no weapon is there twice, the key is not recorded, and a second one
    // fitted later still leads to grouping.
    std::ranges::sort(weapons);
    if (std::ranges::adjacent_find(weapons) == weapons.end()) return;
    const std::string key = ship_key(game);
    // Groups that exist already are left alone. Once the key is recorded, a player who dissolves
    // the groups doesn't get them back from here.
    if (_shell.settings.grouped.contains(key) || WeaponGroups::any_groups(game)) return;
    _shell.settings.grouped.insert(key);
    _shell.settings.save();
    WeaponGroups::group_by_type(game);
}

PhoneModules::Contents PhoneModules::_contents() {
    SpaceGame& game = *_shell.inner_game;
    // Empty contents have ship 0, which makes refresh() clear the strip.
    if (!ok(game.player) || game.docked) return {};
    Contents now{.ship = game.player->id()};
    for (const ModuleState& module : game.player->modules) {
        // An empty slot is kept as a null row, so that the position in the list remains the slot
        // number.
        now.fit.push_back(module.row);
        now.groups.push_back(WeaponGroups::group_of(game, module.idx));
    }
    return now;
}

void PhoneModules::refresh() {
    Contents now = _contents();
    if (now == _shown) return;
    if (now.ship) {
        _group_weapons();
        // Grouping may have changed the group numbers. With the older snapshot _rebuild() would
        // make single buttons for weapons that are now grouped, and the next refresh() would have
        // to build again.
        now = _contents();
    }
    _shown = std::move(now);
    _rebuild();
}

void PhoneModules::_rebuild() {
    SpaceGame& game = *_shell.inner_game;
    // These are bare pointers to the row's children, so they have to go together with them.
    _buttons.clear();
    _row->remove_children();
    const auto add_button = [&](std::vector<int> slots, int group, const Color& color) -> PhoneModule& {
        auto& button = _row->add<PhoneModule>(game, std::move(slots), group, color);
        _buttons.push_back(&button);
        return button;
    };
    const int slot_count = static_cast<int>(_shown.groups.size());
    // Groups count from 1, as 0 means no group; hence the `group - 1` for the color. Without a
    // ship there are no slots and the loop doesn't run.
    for (int group = 1; slot_count && group <= WeaponGroups::COUNT; ++group) {
        std::vector<int> slots = WeaponGroups::slots_in(game, group);
        // The button's constructor reads the module in its first slot, so slots that are empty or
        // beyond the snapshot must be dropped first.
        std::erase_if(slots, [&](int slot) { return slot >= slot_count || !_shown.fit[slot]; });
        if (slots.empty()) continue;
        PhoneModule& button = add_button(slots, group, WeaponGroups::COLORS[group - 1]);
        button.set_tooltip(strf("Group %d: %s", group, WeaponGroups::describe(game, group)));
        button.pressed.connect(&button, [&game, group] { WeaponGroups::fire(game, group); });
    }
    const std::vector<Slot> layout = GameData::slot_layout(game.ship_type);
    for (int slot = 0; slot < slot_count; ++slot) {
        const ModuleDef* module = game.player->modules[slot].row;
        if (!module || module->kind == ModuleKind::PASSIVE || _shown.groups[slot]) continue;
        // The layout can be shorter than the ship's list of modules; a slot past its end gets the
        // color of a high slot.
        const Slot kind = slot < static_cast<int>(layout.size()) ? layout[slot] : Slot::HIGH;
        PhoneModule& button = add_button({slot}, 0, GameData::SLOT_COLORS[kind]);
        button.set_tooltip(GameData::item_name(module->id));
        button.pressed.connect(&button, [&game, slot] { game.toggle_module(slot); });
    }
    // A new layout is needed only when the strip appears or disappears, not when its buttons
    // change.
    if (visible() == !_buttons.empty()) return;
    set_visible(!_buttons.empty());
    _shell.layout();
}

void PhoneModules::refresh_pictures() {
    if (!visible()) return;
    for (PhoneModule* button : _buttons) button->refresh();
}

// ---- a button

PhoneModule::PhoneModule(SpaceGame& game, std::vector<int> slots, int group, const Color& color)
    : _game(game), _slots(std::move(slots)), _group(group), _color(color) {
    // The first slot stands for the whole group, for the icon as well as for the charge type. Its
    // row must not be null, which _rebuild() ensures.
    const ModuleDef& module = *_game.player->modules[_slots.front()].row;
    _charge = GameData::weapon_ammo_type(module);
    set_custom_minimum({SIDE, SIDE});
    focus_mode = FocusMode::NONE;
    align = Align::CENTER;
    set_clip_text(true);
    if (const TextureRef icon = GameData::icon(module.id)) {
        set_icon(icon);
        set_icon_stretched(true);
    } else {
        set_font_size(10);
        set_text(module.short_name.empty() ? GameData::item_name(module.id) : std::string(module.short_name));
    }
}

PhoneModule::Face PhoneModule::_read() const {
    const Ship* ship = _game.player;
    // The ship may have changed since the button was made. Checking only the last slot relies on
    // the slots being in ascending order.
    if (!ok(ship) || _slots.back() >= static_cast<int>(ship->modules.size())) return {};
    if (!ship->modules[_slots.front()].row) return {};
    Face face{.fitted = true};
    if (_charge != WeaponType::NONE) face.charges = _game.ammo_count(_charge);
    for (const int slot : _slots) {
        const ModuleState& module = ship->modules[slot];
        // The first running module supplies the bar; the others of the group are not looked at
        // after it.
        if (!module.active) continue;
        const double cycle = std::max(ship->mstat(module.row, Stat::CYCLE), 0.01);
        face.active = true;
        // The bar grows as the timer falls: with a cycle of 4 and 1 left it is 50 * 0.75 = 37.5,
        // rounded to 38. Whole units keep the face equal between small steps, which saves redraws.
        face.cycle = std::round((SIDE - 8) * clamp01(1 - module.timer / cycle));
        break;
    }
    return face;
}

void PhoneModule::refresh() {
    const Face face = _read();
    if (face == _face) return;
    _face = face;
    redraw();
}

void PhoneModule::draw(Canvas& canvas) {
    Button::draw(canvas);
    if (!_face.fitted) return;
    const auto [width, height] = std::pair(size().x, size().y);
    canvas.rect({3, 2, width - 6, 3}, _color);
    if (_group) {
        const std::string count = strf("x%d", _slots.size());
        const double wide = Font::regular().width(count, 14);
        canvas.rect({width - wide - 9, 6, wide + 6, 17}, _color);
        canvas.text({width - wide - 6, 19}, count, 14, {0, 0, 0});
    }
    // At 0 the count is still drawn, in red; only a module without charges, at -1, has none.
    if (_face.charges >= 0) {
        const Color color = _face.charges == 0 ? Color(1, 0.4, 0.35) : Color(0.85, 0.95, 1);
        const std::string count = short_count(_face.charges);
        canvas.text_outline({5, height - 7}, count, 12, {0, 0, 0, 0.8}, 3);
        canvas.text({5, height - 7}, count, 12, color);
    }
    if (!_face.active) return;
    canvas.frame({1, 1, width - 2, height - 2}, PHONE_RUNNING, 3);
    if (_face.cycle > 0) canvas.rect({4, height - 5, _face.cycle, 3}, PHONE_RUNNING);
}

} // namespace kt
