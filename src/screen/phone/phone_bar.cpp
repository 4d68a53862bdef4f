/*
 * Builds the bar and keeps it up to date. ready() stacks the status row, the modules and the tabs,
 * and fills the pointers that both refreshes use, so it must run before them. The refreshes are
 * split by cost: refresh_texts() measures and rewrites the labels, while refresh_pictures() lets
 * the gauges compare their state and redraw only after a change. Presses go through the shell to
 * the game's orders, the sheets and the HUD's menus.
 */
#include "screen/phone/phone_bar.h"

#include <cmath>

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/object_menus.h"
#include "screen/phone/phone_layout.h"
#include "screen/phone/phone_look.h"
#include "screen/phone/phone_modules.h"
#include "screen/phone/phone_sheets.h"
#include "screen/phone/phone_shell.h"
#include "screen/ship_menus.h"
#include "sim/ship.h"

namespace kt {

static constexpr double NAME_SIZE = 13;

PhoneBar::PhoneBar(PhoneShell& shell) : Panel(phone_panel(PHONE_BAR)), _shell(shell) {}

void PhoneBar::ready() {
    auto& rows = add<Column>(0);
    _add_status(rows);
    modules = &rows.add<PhoneModules>(_shell);
    _add_tabs(rows);
}

void PhoneBar::_add_status(Node& parent) {
    auto& row = parent.add<Row>(6);
    row.set_custom_minimum({0, PhoneLayout::STATUS});
    _gauges = &row.add<PhoneGauges>(_shell);
    const auto button = [&](std::string_view text, const Vec2& size, double font, auto press) -> Button& {
        Button& made = phone_button(row, text, press, size);
        made.set_font_size(font);
        // phone_button() lets its buttons grow. These keep their width, so that the column with
        // the selection gets what the row has to spare.
        made.expand = false;
        made.align = Align::CENTER;
        return made;
    };
    // Starts empty, as refresh_texts() writes both of its lines: the pace and the share of full
    // speed.
    _speed = &button("", {78, 38}, 12, [this] { _cycle_speed(); });
    auto& selection = row.add<Column>(0);
    selection.expand = true;
    selection.align = Align::CENTER;
    _name = &selection.add<Label>("", NAME_SIZE, Color(0.92, 0.95, 0.98));
    _place = &selection.add<Label>("", 11, PHONE_HEADING);
    for (Label* line : {_name, _place}) line->set_overflow(Overflow::ELLIPSIS);
    button("Actions", {76, 38}, 13, [this] { _menu_selected(); });
    row.add<Control>().mouse = MouseFilter::IGNORE; // keeps the last button off the edge
}

void PhoneBar::_add_tabs(Node& parent) {
    FlatStyle off, on;
    on.background = {0.12, 0.2, 0.28};
    auto& row = parent.add<Row>(0);
    // The handlers keep a reference to the entry, which works because the table outlives the
    // buttons. Filling _tabs in the same order lets light_tab() match them by index.
    for (const PhoneSheets::Tab& tab : PhoneSheets::TABS) {
        Button& button =
            phone_button(row, tab.label, [this, &tab] { _shell.sheets->toggle(tab.id); }, {0, PhoneLayout::TABS});
        button.set_toggles(true);
        button.set_font_size(16);
        button.set_look(StyleItem::NORMAL, off);
        button.set_look(StyleItem::HOVER, off);
        button.set_look(StyleItem::PRESSED, on);
        button.set_look(ColorItem::TEXT, {0.7, 0.78, 0.86});
        button.set_look(ColorItem::TEXT_HOVER, {0.7, 0.78, 0.86});
        button.set_look(ColorItem::TEXT_PRESSED, PHONE_ACTIVE);
        button.on_draw([&button](Canvas& canvas) {
            // A strip along the upper edge, 12 short of either side: on a button 100 wide it runs
            // from 12 to 88.
            if (button.is_on()) canvas.rect({12, 0, button.size().x - 24, 3}, PHONE_ACTIVE);
        });
        _tabs.push_back(&button);
    }
}

void PhoneBar::light_tab(std::string_view open) {
    // Sets every tab, not just one, so the former tab goes dark and an id that matches none leaves
    // all dark.
    for (size_t i = 0; i < _tabs.size(); ++i) _tabs[i]->set_on_quietly(PhoneSheets::TABS[i].id == open);
}

// ---- what the buttons do

double next_speed(double fraction) {
    // Rounding absorbs small deviations: 0.52 gives 10.4, hence 10, and counts as half. Presses
    // lead from 1 to 0.5, to 0.25 and back to 1, which also follows any other fraction.
    const double steps = std::round(fraction * 20); // of 5 %
    return steps == 20 ? 0.5 : steps == 10 ? 0.25 : 1;
}

void PhoneBar::_cycle_speed() {
    SpaceGame& game = *_shell.inner_game;
    if (game.refused(game.ship_orders.command_refusal())) return;
    game.ship_orders.set_speed(next_speed(game.player->speed_fraction));
    // The button shows the new speed at once instead of at the next regular refresh.
    refresh_texts();
}

void PhoneBar::_menu_selected() {
    SpaceGame& game = *_shell.inner_game;
    if (game.refused(game.ship_orders.command_refusal())) return;
    if (!ok(game.ship_orders.selected)) return game.msg("Tap something in space (or the overview) first");
    // Comes after both checks, so a press that leads to no menu leaves an open sheet alone.
    _shell.sheets->close();
    const Camera& camera = game.camera_rig->camera;
    const Vec3 place = game.ship_orders.selected->global_position();
    Hud& hud = *_shell.hud();
    // A point behind the camera has no useful place on the canvas, so the menu then opens in the
    // middle of the HUD.
    open_object_menu(hud, game.ship_orders.selected,
                     camera.is_behind(place) ? hud.size() / 2.0 : camera.to_canvas(place));
}

// ---- what it tells

// A long name is cut, the distance behind it never. That of a station stands alone where there is no room for more.
static std::string selection_text(const SpaceGame& game, double room) {
    // Captured by reference below: once the distance is filled in, fits() reserves room for it
    // too. Until then it measures the text alone.
    std::string away;
    const auto fits = [&](const std::string& text) { return Font::regular().width(text + away, NAME_SIZE) <= room; };
    if (!ok(game.ship_orders.selected)) {
        if (!game.is_docked()) return "Nothing selected";
        const std::string docked = "Docked: " + game.pilot.station;
        return fits(docked) ? docked : game.pilot.station;
    }
    std::string name = game.ship_orders.selected->display_name;
    if (!ok(game.player)) return name;
    away = "  ·  " + GameData::fmt_dist(game.player->surface_distance_to(*game.ship_orders.selected));
    if (fits(name)) return name + away;
    // Drops one character at a time from the end, "Asteroid…" then "Asteroi…", and stops at one
    // character even if that is still too wide.
    int length = char_count(name);
    while (length > 1 && !fits(first_chars(name, length) + "…")) --length;
    return first_chars(name, length) + "…" + away;
}

void PhoneBar::refresh_texts() {
    const SpaceGame& game = *_shell.inner_game;
    if (ok(game.player)) {
        const Ship& ship = *game.player;
        const auto speed = to_int64(length(ship.velocity) * GameData::UNIT_M);
        const std::string pace = ship.nav == Nav::WARPING ? "WARP" : thousands(speed) + " m/s";
        _speed->set_text(strf("%s\n%d%%", pace, std::lround(ship.speed_fraction * 100)));
    }
    // The room is the label's present width, so the name is cut anew at each refresh.
    _name->set_text(selection_text(game, _name->size().x));
    _place->set_text(strf("%s %.1f", game.pilot.system, game.star_system.security()));
}

void PhoneBar::refresh_pictures() {
    _gauges->refresh();
    modules->refresh_pictures();
}

// ---- the gauges

namespace {

// Pointers to members let one loop read every layer from whichever ship is flown.
struct GaugeRow {
    std::string_view letter;
    double Ship::*value;
    double Ship::*most;
    Color color;
};
constexpr GaugeRow LAYERS[] = {{"S", &Ship::shield, &Ship::max_shield, {0.35, 0.65, 1.0}},
                               {"A", &Ship::armor, &Ship::max_armor, {0.95, 0.6, 0.3}},
                               {"H", &Ship::hull, &Ship::max_hull, {0.85, 0.85, 0.85}},
                               {"C", &Ship::cap, &Ship::max_cap, {1.0, 0.85, 0.35}}};
// Index of "C" in LAYERS, to be changed with the order there. refresh() uses it to keep the
// capacitor from turning red.
constexpr size_t CAPACITOR = 3;
// The track is 196 - 34 - 20 = 142 wide and ends at 162, before the percentage at 166. Four steps
// of 10 from y = 4 fit into the 46 of the status row.
constexpr double WIDTH = 196, TRACK = 20, TRACK_WIDTH = WIDTH - 34 - TRACK, STEP = 10;

} // namespace

PhoneGauges::PhoneGauges(PhoneShell& shell) : _shell(shell) {
    set_custom_minimum({WIDTH, PhoneLayout::STATUS});
    on_right_click(*this, [this] { open_ship_menu(*_shell.hud()); });
}

void PhoneGauges::refresh() {
    const Ship* ship = _shell.inner_game->player;
    std::array<Gauge, 4> now;
    // Without a ship the loop doesn't run, and all gauges show 0 % with an empty track.
    for (size_t i = 0; ok(ship) && i < now.size(); ++i) {
        // The lower bound avoids a division by zero where a ship has none of a layer.
        const double share = clamp01(ship->*LAYERS[i].value / std::max(ship->*LAYERS[i].most, 0.001));
        // Rounding up to whole steps hides tiny changes from the comparison below, yet keeps a
        // sliver visible: a share of 0.002 gives 0.284, drawn as 1, beside 0 %. A quarter exactly
        // already counts as low.
        now[i] = {.percent = static_cast<int>(std::lround(share * 100)),
                  .length = share > 0.001 ? std::ceil(share * TRACK_WIDTH) : 0,
                  .low = share <= 0.25 && i != CAPACITOR};
    }
    if (now == _gauges) return;
    _gauges = now;
    redraw();
}

void PhoneGauges::draw(Canvas& canvas) {
    double y = 4;
    for (size_t i = 0; i < _gauges.size(); ++i, y += STEP) {
        const auto& [percent, length, low] = _gauges[i];
        const Color& color = LAYERS[i].color;
        canvas.text({7, y + 9}, LAYERS[i].letter, 11, color);
        canvas.rect({TRACK, y + 1, TRACK_WIDTH, 7}, {0.14, 0.16, 0.2});
        // A low layer moves 60 % of the way to red but keeps a hint of its own colour.
        if (length > 0) canvas.rect({TRACK, y + 1, length, 7}, low ? color.lerp({1, 0.2, 0.15}, 0.6) : color);
        canvas.text({WIDTH - 30, y + 9}, strf("%d%%", percent), 11, {0.85, 0.9, 0.95}, Align::END, 28);
    }
}

} // namespace kt
