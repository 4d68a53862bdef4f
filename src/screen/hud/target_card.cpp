/*
 * Builds the panel for one target and keeps it up to date. The constructor settles the layout
 * once, for a low or a normal screen and for a ship or another object; a change of either needs a
 * new card. After that, refresh sets the frame, the lock progress or distance, and the bars. For
 * ships it also gathers what acts on them into a Badges value and rebuilds the badges only when
 * that value differs from the one last shown. A left click aims at the object and selects it.
 */
#include "screen/hud/target_card.h"

#include <cmath>

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/flow.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/hud/effect_badges.h"
#include "screen/object_menus.h"
#include "screen/window_layout.h"
#include "sim/asteroid.h"
#include "sim/ship.h"

namespace kt {

static constexpr double PADDING = 6, BETWEEN_BARS = 4;
static constexpr double ICON = 18, LOW_ICON = 17; // eight guns stand in one row of a low card
static constexpr Color THING{0.75, 0.7, 0.55}, SHIELD{0.35, 0.65, 1.0}, ARMOR{0.85, 0.6, 0.3}, HULL{0.8, 0.8, 0.8};
static constexpr Color RAMP{1.0, 0.5, 0.15}, CORROSION{0.75, 1.0, 0.2}, REGEN{0.45, 1.0, 0.45};

// The color also records the kind of object: _mark_active takes a card in C_HOSTILE for a ship, so
// THING has to differ from it.
TargetCard::TargetCard(Hud& hud, SpaceObject& object, double width)
    : _hud(hud), _object(object), _color(object.as_ship() ? C_HOSTILE : THING) {
    const bool low = hud.window_layout->is_low(); // the distance stands beside the name then
    // What is left for the content: a width of 150 gives 150 - 12 - 2 = 136.
    const double inner = width - 2 * PADDING - 2;
    set_custom_minimum({width, 0});
    _mark_active(false);
    pointer_input.connect(this, [this](InputEvent& event) { _on_press(event); });
    on_right_click(*this, [this] { open_object_menu(_hud, _object); });

    auto& column = add<Column>(2);
    column.mouse = MouseFilter::PASS;
    // On a low screen name and distance share a row of their own; otherwise the head is the column
    // itself, and they stand below each other.
    Control& head = low ? static_cast<Control&>(column.add<Row>(6)) : column;
    head.mouse = MouseFilter::PASS;
    Label& name = add_label(head, object.display_name, 12, _color);
    _distance = &add_label(head, "", 11, C_DIM);
    if (low) {
        name.expand = true;
        name.set_overflow(Overflow::ELLIPSIS);
    } else {
        name.set_wrap(Wrap::WORDS);
        name.set_max_lines(2);
        name.set_custom_minimum({inner, 0});
    }
    if (object.as_ship()) {
        // Below each other they would push the strip down over the player's ship.
        Control& bars = low ? static_cast<Control&>(column.add<Row>(BETWEEN_BARS)) : column;
        bars.mouse = MouseFilter::PASS;
        // Three bars and the two gaps between them fill the row: a card of 174 has 160 inside, so
        // each bar gets (160 - 8) / 3, about 50.7.
        const double length = low ? (inner - 2 * BETWEEN_BARS) / 3 : inner;
        // refresh finds the bars by index, so this order has to match it.
        for (const Color& color : {SHIELD, ARMOR, HULL}) _bars.push_back(&add_bar(bars, color, length));
        _badge_area = &column.add<Flow>(3, 3);
        _badge_area->set_custom_minimum({inner, 0});
        // Hidden until there is something to tell. For a ship that nothing acts on, the first
        // Badges equal the default ones, and _show_badges returns without touching the area.
        _badge_area->hide();
    } else {
        _bars.push_back(&add_bar(column, hud.obj_color(object), inner));
    }
}

void TargetCard::_on_press(InputEvent& event) {
    if (!is_click(event, MouseButton::LEFT)) return;
    event.use();
    _hud.game->ship_orders.aim_at(_object);
    _hud.game->ship_orders.select(_object);
}

// Sets the whole style anew for either state and notes the state in _active, which lets refresh
// call it only on a change.
void TargetCard::_mark_active(bool on) {
    const bool ship = _color == C_HOSTILE;
    FlatStyle style = framed({0.05, 0.05, 0.06, 0.85}, _color.with_alpha(0.4), PADDING);
    if (on) {
        style = framed(ship ? Color(0.12, 0.05, 0.05, 0.92) : Color(0.1, 0.1, 0.06, 0.92), _color, PADDING);
        style.border = 2;
    }
    set_style(style);
    _active = on;
}

// The lower limit keeps a maximum of 0 from dividing by zero: 0 of 0 gives 0.
static double share(double now, double most) { return now / std::max(most, 0.001); }

void TargetCard::refresh(const Ship& player) {
    if (const bool active = player.active_target == _object; active != _active) _mark_active(active);
    // An object still in the list of pending locks shows its progress, 0.5 as 50%. One that is not
    // found there shows its distance from the player's ship.
    const auto lock = std::ranges::find(player.locking, _object, &PendingLock::object);
    _distance->set_text(lock != player.locking.end() ? strf("Locking... %d%%", lock->progress * 100)
                                                     : GameData::fmt_dist(player.surface_distance_to(*_object)));
    // Ships have three bars, other objects one. Only an asteroid sets that one here, from the ore
    // it has left.
    if (const Ship* ship = _object->as_ship()) {
        _bars[0]->set_value(share(ship->shield, ship->max_shield));
        _bars[1]->set_value(share(ship->armor, ship->max_armor));
        _bars[2]->set_value(share(ship->hull, ship->max_hull));
        _show_badges(player, *ship);
    } else if (const auto* rock = _object->as<Asteroid>()) {
        _bars[0]->set_value(share(static_cast<double>(rock->amount), static_cast<double>(rock->max_amount)));
    }
}

// ---- what acts on a ship

static int percent(double share) { return static_cast<int>(std::lround(share * 100)); }

TargetCard::Badges TargetCard::_badges_of(const Ship& player, const Ship& target) {
    Badges badges;
    for (const ModuleState& module : player.modules) {
        if (!module.row) continue;
        // The ramp counts even while the module is not active, as long as it was built up on this
        // target. Of several modules the strongest one is shown.
        if (module.row->ramp_max > 0 && module.ramp_tgt == target.id())
            badges.ramp = std::max(badges.ramp, percent(module.ramp));
        // Each active module is listed by itself, so two equal guns give two icons.
        if (module.active && module.target == &target) badges.modules.push_back(module.row);
    }
    badges.corrosion = target.corrosion_stacks(&player);
    badges.any_corrosion = target.corrosion_stacks();
    badges.regen = target.regen_stacks();
    // Going through a fixed order makes lists with the same effects compare as equal.
    for (const EwarEffect effect : GameData::EWAR_ORDER)
        if (target.has_ewar(effect)) badges.ewar.emplace_back(effect, percent(target.ewar_total(effect)));
    return badges;
}

void TargetCard::_show_badges(const Ship& player, const Ship& target) {
    Badges badges = _badges_of(player, target);
    // refresh comes here each time, but the badges are made anew only when a number or a module
    // has changed. Figures outside Badges, such as the damage in the corrosion tooltip, are read
    // only then.
    if (badges == _badges) return;
    _badges = std::move(badges);
    // The names are bound by position, so they have to follow the order of the fields in Badges.
    // Four of them are int, and a swap among those would still compile.
    const auto& [ramp, corrosion, any_corrosion, regen, ewar, modules] = _badges;
    Flow& area = *_badge_area;
    area.remove_children();
    if (ramp > 0)
        add_text_badge(area, strf("+%d%%", ramp), RAMP,
                       strf("Ramp: your Conduit / mending beams on this target are +%d%% stronger. Switching target, "
                            "losing lock, the target leaving range or %ds without firing resets it.",
                            ramp, std::lround(GameData::RAMP_GRACE)));
    // The player's own stacks go first: with 2 of 5 the badge says 2. Only when the player has
    // none does it show the total, which then comes from others.
    if (any_corrosion > 0)
        add_text_badge(area, strf("COR %d", corrosion > 0 ? corrosion : any_corrosion), CORROSION,
                       corrosion > 0 ? strf("Corrosion: %s from you (strongest launcher), %.0f damage/s before resists",
                                            counted(corrosion, "stack"), target.corrosion_dps(&player))
                                     : strf("Corrosion: %s from other pilots", counted(any_corrosion, "stack")));
    if (regen > 0)
        add_text_badge(area, strf("REGEN %d", regen), REGEN,
                       strf("Shield regeneration: %s from regeneration projectors", counted(regen, "stack")));
    if (!ewar.empty())
        for (const EwarSummary& row : target.ewar_list()) add_ewar_badge(area, row);
    const double icon = _hud.window_layout->is_low() ? LOW_ICON : ICON;
    for (const ModuleDef* module : modules)
        add_item_icon(area, module->id, icon).set_tooltip(strf("Your %s is active on this target", module->name));
    area.set_visible(area.child_count() > 0);
}

} // namespace kt
