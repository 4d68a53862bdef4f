/*
 * Shows the aids for pad players above the game: a frame or a cursor on an overlay, a hint in a
 * free corner, and a list of module slots while a trigger is held. refresh() drives all of it. It
 * compares the present state with what was last shown, kept in _marks, _selects, _taken and
 * _slots_text, and redraws or rewrites just the parts that differ. The slot list asks
 * PadShip::chord, the same function that serves the button presses, so both follow one mapping.
 */
#include "screen/pad/pad_screen.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/column_list.h"
#include "engine/ui/panel.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/view.h"
#include "game/core/ship_record.h"
#include "game/core/weapon_groups.h"
#include "game/game.h"
#include "screen/core/placement.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/hud/feed.h"
#include "screen/hud/raid_frame.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "screen/pad/pad_cursor.h"
#include "screen/pad/pad_focus.h"
#include "screen/pad/pad_ship.h"
#include "sim/ship.h"

namespace kt {

static constexpr int LAYER = 110; // above the windows and the developer console
static constexpr Color AMBER{1.0, 0.85, 0.35}, HELD{0.5, 1.0, 0.6};
static constexpr double KEYS = 20; // height of the pictures of buttons
static constexpr Vec2 HINT_SIZE{220, 76};
static constexpr double SLOTS_FLOOR = 196; // above the bottom of the screen, where the ship panel leaves room

// All the controls made here ignore the mouse, so they don't take clicks from what lies under
// them, and the three outer ones stay hidden until refresh() shows them.
PadScreen::PadScreen(Gamepad& pad) : _pad(pad) {
    _hint = &add<RichText>();
    _hint->set_layer(LAYER);
    _hint->mouse = MouseFilter::IGNORE;
    _hint->text_align = Align::END;
    _hint->set_look(SizeItem::NORMAL_FONT, 12);
    _hint->set_look(ColorItem::TEXT, {0.75, 0.87, 0.95, 0.85});
    _hint->set_look(ColorItem::SHADOW, {0, 0, 0, 0.9});
    _hint->set_look(SizeItem::SHADOW_X, 1);
    _hint->set_look(SizeItem::SHADOW_Y, 1);
    _hint->hide();

    _slots = &add<Panel>(framed({0.03, 0.05, 0.07, 0.92}, C_GOLD.with_alpha(0.7)));
    _slots->set_layer(LAYER);
    _slots->mouse = MouseFilter::IGNORE;
    _slots->set_anchors(0.5, 1, 0.5, 1);
    // Anchored to the middle of the bottom edge, the panel grows to both sides and upwards, so a
    // longer list doesn't run down into the ship panel.
    _slots->set_grow(Grow::BOTH, Grow::BEGIN);
    _slots->hide();
    _slots_label = &_slots->add<RichText>();
    _slots_label->mouse = MouseFilter::IGNORE;
    _slots_label->wraps = false;
    _slots_label->set_fits_content(true);

    _overlay = &add<Control>();
    _overlay->mouse = MouseFilter::IGNORE;
    _overlay->fill_parent();
    _overlay->set_layer(LAYER);
    _overlay->set_floating(true); // dialogs float, too, and have a focus
    _overlay->on_draw([this](Canvas& canvas) { _draw(canvas); });
    _overlay->hide();
}

void PadScreen::ready() {
    // The services start one after the other.
    call_later([this] {
        // New bindings or button pictures can leave the text itself unchanged. Emptying
        // _slots_text forces the next comparison to fail, as slots_text always returns at least a
        // heading, and the label is then built with the new pictures.
        Controls::instance->changed.connect(this, [this] {
            _write_hint();
            _slots_text.clear();
        });
        _write_hint();
    });
}

void PadScreen::refresh() {
    const bool on = Gamepad::active && Gamepad::game();
    _overlay->set_visible(on);
    if (!on) {
        _hint->hide();
        _taken.clear(); // or it would stay hidden where nothing else moves
        _slots->hide();
        return;
    }
    // _draw reads nothing but _marks, so the overlay needs a redraw just when these differ.
    if (const Marks now = _marks_now(); now != _marks) {
        _marks = now;
        _overlay->redraw();
    }
    // The third line of the hint depends on this flag, so the hint is written again when it flips.
    const bool selects = !Gamepad::game()->is_docked() && !Gamepad::hud().overview_list->has_focus();
    if (selects != _selects) {
        _selects = selects;
        _write_hint();
    }
    _place_hint();
    _show_slots();
}

// ---- the frame of the focus and the cursor

PadScreen::Marks PadScreen::_marks_now() const {
    const View& view = Gamepad::game_view();
    Marks marks{.points = _pad.cursor->is_on(), .held = _pad.cursor->is_held()};
    // Cursor and frame exclude each other: while the cursor is on, the focus area keeps its
    // starting value and _draw skips it.
    if (marks.points) {
        marks.cursor = view.to_window(_pad.cursor->at());
    } else if (const Control* focus = _pad.focus->focused(); focus && focus->kind() != ControlKind::MENU) {
        // The area is widened by 2 on each side before the conversion, so the frame stands clear
        // of the control. Converting both corners carries the size along: in a view scaled by 1.5,
        // a control 100 wide becomes 104 and then 156 in the window.
        const Rect area = focus->canvas_rect().grown(2);
        const Vec2 from = view.to_window(area.position()), to = view.to_window({area.right(), area.bottom()});
        marks.focus = {from.x, from.y, to.x - from.x, to.y - from.y};
    }
    return marks;
}

void PadScreen::_draw(Canvas& canvas) const {
    if (_marks.focus.w > 0) canvas.frame(_marks.focus, AMBER.with_alpha(0.95), 2);
    if (!_marks.points) return;
    static constexpr double RADIUS = 9, TICK_FROM = 5, TICK_TO = 14;
    const Color& color = _marks.held ? HELD : AMBER;
    canvas.disc(_marks.cursor, RADIUS, {0, 0, 0, 0.35});
    canvas.circle(_marks.cursor, RADIUS, 24, color, 2);
    // Four ticks run from 5 to 14 out of the centre, so they cross the ring at 9 and leave the
    // point itself open.
    for (const Vec2& way : {Vec2(-1, 0), Vec2(1, 0), Vec2(0, -1), Vec2(0, 1)})
        canvas.line(_marks.cursor + way * TICK_FROM, _marks.cursor + way * TICK_TO, color, 2);
}

// ---- which buttons do what

void PadScreen::_write_hint() {
    Controls& controls = *Controls::instance;
    std::string text = "{@gp_menu} menu · {@gp_windows} windows\n"
                       "{@gp_context} actions · {@gp_cursor} cursor";
    if (_selects) text += "\n{@gp_prev}{@gp_next} select · {@gp_confirm} lock";
    controls.rich(*_hint, text, KEYS, controls.pad_style());
}

void PadScreen::_place_hint() {
    const Hud& hud = Gamepad::hud();
    // The feed is always in the list, so a _taken that refresh() has emptied never equals it, and
    // the hint is placed again once the pad is active.
    std::vector<Rect> taken{hud.feed->rect()};
    for (const auto& [key, panel] : hud.places->draggables)
        if (panel && panel->shown()) taken.push_back(panel->canvas_rect());
    if (hud.raid_frame->shown()) taken.push_back(hud.raid_frame->canvas_rect());
    // The search for a corner is skipped while nothing has moved.
    if (taken == _taken) return;
    _taken = std::move(taken);
    // When no corner has room the hint is hidden, and it is tried again as soon as one of the
    // taken areas changes.
    const auto at = free_corner(HINT_SIZE, hud.size(), _taken);
    _hint->set_visible(at.has_value());
    if (at) _hint->set_offsets(at->x, at->y, at->x + HINT_SIZE.x, at->y + HINT_SIZE.y);
}

// ---- the slots of a held trigger

std::string PadScreen::slots_text(SpaceGame& game, Slot type) {
    // Groups replace the plain slots for the high slots alone, and just when at least one group
    // exists; chord() makes the same choice.
    const bool groups = type == Slot::HIGH && WeaponGroups::any_groups(game);
    std::string text;
    for (int button = 0; button < static_cast<int>(Controls::QUICK.size()); ++button) {
        const std::string_view action = Controls::QUICK[static_cast<size_t>(button)];
        const auto [group, slot] = PadShip::chord(game, type, button);
        if (group) {
            // A group without weapons still gets a row, marked "(empty)", while empty slots are
            // left out below.
            const std::string weapons = WeaponGroups::describe(game, group);
            text += strf("\n{@%s} group %d  %s", action, group, weapons.empty() ? "(empty)" : weapons);
        } else if (slot >= 0 && slot < static_cast<int>(game.flown().fitting.size()) &&
                   !game.flown().fitting[slot].empty()) {
            // Reached only for an index inside the fitting with a module in it; chord() gives -1
            // for a button with nothing to work.
            text += strf("\n{@%s} %s", action, GameData::item_name(game.flown().fitting[slot]));
        }
    }
    if (groups) return "WEAPON GROUPS  {@gp_mod_high}" + text;
    if (text.empty()) text = strf("\n(no %s modules fitted)", text_of(type));
    // The pictures mirror slots_held: the low slots need both triggers.
    const char* triggers = type == Slot::HIGH  ? "{@gp_mod_high}"
                           : type == Slot::MID ? "{@gp_mod_mid}"
                                               : "{@gp_mod_mid}{@gp_mod_high}";
    return strf("%s SLOTS  %s%s", to_upper(text_of(type)), triggers, text);
}

void PadScreen::_show_slots() {
    SpaceGame& game = *Gamepad::game();
    // Docked or without a living ship no trigger counts, which also keeps slots_text from reading
    // a fitting that isn't there.
    const std::optional<Slot> type = game.is_docked() || !ok(game.player) ? std::nullopt : PadShip::slots_held();
    _slots->set_visible(type.has_value());
    if (!type) return;
    std::string text = slots_text(game, *type);
    // Called at every refresh while a trigger is held, so the rich text is built again just when a
    // row has changed.
    if (text == _slots_text) return;
    _slots_text = std::move(text);
    Controls::instance->rich(*_slots_label, _slots_text, KEYS, Controls::instance->pad_style());
    // Top and bottom offsets are equal, which fixes the bottom edge 196 above the screen's and
    // leaves the height to the content.
    _slots->set_offsets(0, -SLOTS_FLOOR, 0, -SLOTS_FLOOR);
}

} // namespace kt
