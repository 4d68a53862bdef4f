/*
 * Lets the player put each weapon of the flown ship into a group, with one toggle button per group
 * and one for none. While the panel is shown, update compares the ship and its modules with those
 * listed, rebuilds the rows on a difference, and then sets the toggles from WeaponGroups. The
 * groups themselves live there and not in the panel, so a click, a key or another window all reach
 * the buttons the same way.
 */
#include "screen/windows/group_panel.h"

#include "data/data.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/core/ship_record.h"
#include "game/game.h"
#include "game/pilot.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"

namespace kt {

static constexpr double TEXT = 12, BUTTON_WIDTH = 34;

GroupPanel::GroupPanel(Hud& hud) : Column(3), _hud(hud) {
    set_updating();
    // The hint is spelled with the keys of the moment. Forgetting the ship makes the next update
    // that is shown see a difference and rebuild.
    Controls::instance->changed.connect(this, [this] { _ship = 0; }); // it names keys
}

void GroupPanel::update(double) {
    // Changes made while the panel is hidden aren't lost: _ship and _fit still hold what was
    // listed, so the comparison finds them when it is shown again.
    if (!shown()) return;
    const SpaceGame& game = *_hud.game;
    // Both are needed: two ships may have the same modules, and one ship may be refitted.
    if (game.pilot.ship != _ship || game.flown().fitting != _fit) _rebuild();
    _show_groups(); // keys and other windows change them, too
}

void GroupPanel::_rebuild() {
    SpaceGame& game = *_hud.game;
    _ship = game.pilot.ship;
    // Copied before the loop, which goes by the size of _fit; _add_weapon reads the module names
    // from it, too.
    _fit = game.flown().fitting;
    // The weapons hold pointers to buttons that are children of this panel, so both are emptied
    // together.
    _weapons.clear();
    remove_children();
    // The button pointers start as null. _add_weapon fills all of them before _show_groups uses
    // them.
    for (int slot = 0; slot < static_cast<int>(_fit.size()); ++slot)
        if (WeaponGroups::groupable(game, slot)) _weapons.push_back({slot, {}});
    if (_weapons.empty()) {
        add_label(*this, "No weapons or other high-slot modules fitted.", TEXT, C_DIM).set_wrap(Wrap::WORDS);
        return;
    }
    add_label(*this,
              _hud.on_phone ? "Each group has one button for all of its weapons."
                            : Controls::instance->spelled(
                                  "Fire the groups with {@group_1}, {@group_2}, {@group_3} and {@group_4}."),
              TEXT, C_DIM)
        .set_wrap(Wrap::WORDS);
    for (Weapon& weapon : _weapons) _add_weapon(weapon);
    auto& all = add<Row>(3);
    // These three don't set the toggles themselves; the next update does that.
    add_button(all, "All weapons: 1", [&game] { WeaponGroups::group_all(game); });
    add_button(all, "By type", [&game] { WeaponGroups::group_by_type(game); });
    add_costly_button(all, "Clear", [&game] { WeaponGroups::clear(game); });
}

// High slots come first in a fit, so the slot's place is its number.
void GroupPanel::_add_weapon(Weapon& weapon) {
    const int slot = weapon.slot;
    add_label(*this, strf("H%d  %s", slot + 1, GameData::item_name(_fit[slot])), TEXT).set_overflow(Overflow::ELLIPSIS);
    auto& row = add<Row>(3);
    // Group 0 stands for no group and gets the "-" button, hence one button more than there are
    // groups. Group 1 takes COLORS[0].
    for (int group = 0; group <= WeaponGroups::COUNT; ++group) {
        Button& button = add_button(
            row, group ? strf("%d", group) : "-",
            [this, slot, group] {
                WeaponGroups::set_group(*_hud.game, slot, group);
                // A click flips the button by itself. Reading the group back at once turns off the
                // old one, and turns the clicked one on again if it was the current group.
                _show_groups();
            },
            BUTTON_WIDTH);
        button.set_toggles(true);
        button.costs = !group;
        weapon.buttons[group] = &button;
        const Color& color = group ? COLORS[group - 1] : C_DIM;
        button.set_look(ColorItem::TEXT, color.with_alpha(0.75));
        button.set_look(ColorItem::TEXT_HOVER, color);
        button.set_look(ColorItem::TEXT_PRESSED, color);
        button.set_look(StyleItem::PRESSED, framed({0.07, 0.11, 0.14}, color, 5));
        button.set_tooltip(group ? strf("Group %d  (fire with {@group_%d})", group, group) : "Not in a group");
    }
}

void GroupPanel::_show_groups() {
    for (const Weapon& weapon : _weapons) {
        const int group = WeaponGroups::group_of(*_hud.game, weapon.slot);
        // Index and group number are the same here, so one button per weapon is on. They are set
        // quietly because a press on them would set the group again.
        for (int i = 0; i <= WeaponGroups::COUNT; ++i) weapon.buttons[i]->set_on_quietly(i == group);
    }
}

} // namespace kt
