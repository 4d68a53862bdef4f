/*
 * Fills the HUD panel for the selected object from one table of commands. `ready` builds the
 * labels and a button for each table entry, so it has to run before `refresh`, which writes the
 * object's name and facts and hides the buttons whose test fails. Buttons and table share their
 * index: `_buttons[i]` belongs to `COMMANDS[i]`. A press looks up the selection at that moment,
 * not the object that the last refresh showed.
 */
#include "screen/hud/selected_panel.h"

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "game/travel.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/object_menus.h"
#include "screen/pad/gamepad.h"
#include "sim/asteroid.h"
#include "sim/ship.h"
#include "sim/stargate.h"

namespace kt {

namespace {

bool can_be_approached(const Ship&, const SpaceObject& object) { return !object.is_world(); }
// A lock still in progress counts too, so "Unlock" replaces "Lock" as soon as locking starts and
// the two are never offered together.
bool is_aimed_at(const Ship& ship, const SpaceObject& object) {
    return ship.is_locked(&object) || ship.is_locking(&object);
}
// One function for each kind, so that its address fits `Command::offered`; the ship is there only
// for that signature.
template <ObjectKind KIND> bool is(const Ship&, const SpaceObject& object) { return object.kind == KIND; }

// Plain function pointers keep the table `constexpr`, so its lambdas can't capture and get all
// they need as arguments. `offered` takes references and needs a living ship and object; `run`
// gets a pointer as it is at the press.
struct Command {
    std::string_view caption;
    bool (*offered)(const Ship& ship, const SpaceObject& object);
    void (*run)(SpaceGame& g, SpaceObject* object);
};
// The order here is the order of the buttons, four to a row. The tests are independent of each
// other: a gate offers both "Jump" and "Set Dest.".
constexpr Command COMMANDS[] = {
    {"Approach", can_be_approached, [](SpaceGame& g, SpaceObject* object) { g.ship_orders.approach(object); }},
    {"Orbit", can_be_approached, [](SpaceGame& g, SpaceObject* object) { g.ship_orders.orbit(object); }},
    {"Keep Range", can_be_approached, [](SpaceGame& g, SpaceObject* object) { g.ship_orders.keep_distance(object); }},
    {"Warp To",
     [](const Ship& ship, const SpaceObject& object) { return ship.surface_distance_to(object) > Ship::MIN_WARP; },
     [](SpaceGame& g, SpaceObject* object) { g.ship_orders.warp(object); }},
    {"Lock", [](const Ship& ship, const SpaceObject& object) { return object.lockable && !is_aimed_at(ship, object); },
     [](SpaceGame& g, SpaceObject* object) { g.ship_orders.lock(object); }},
    {"Unlock", is_aimed_at, [](SpaceGame& g, SpaceObject* object) { g.ship_orders.unlock(object); }},
    {"Dock", is<ObjectKind::STATION>, [](SpaceGame& g, SpaceObject* object) { g.ship_orders.use(object); }},
    {"Jump", is<ObjectKind::GATE>, [](SpaceGame& g, SpaceObject* object) { g.ship_orders.use(object); }},
    {"Loot", is<ObjectKind::WRECK>, [](SpaceGame& g, SpaceObject* object) { g.ship_orders.use(object); }},
    {"Set Dest.", is<ObjectKind::GATE>,
     [](SpaceGame& g, SpaceObject* object) {
         // The object may have gone between the last refresh and the press. This entry reads the
         // object itself, where the others hand it on to the ship's orders, so it checks first.
         if (ok(object)) g.travel.set_destination(object->as<Stargate>()->destination);
     }},
};

std::string facts(const Ship& own, const SpaceObject& object) {
    std::string text = strf("%s  ·  %s", object.type_label(), GameData::fmt_dist(own.surface_distance_to(object)));
    // The lower bound keeps a layer with a maximum of 0 from dividing by zero: 0 of 0 gives 0%, 30
    // of 120 gives 25%.
    const auto percent = [](double points, double most) { return 100 * clamp01(points / std::max(most, 0.001)); };
    // The no-break spaces tie the three layers into one piece, so that word wrapping moves them to
    // the next line together.
    if (const Ship* ship = object.as_ship())
        text += strf("  ·  %d m/s  ·  S\u00a0%d%%\u00a0A\u00a0%d%%\u00a0H\u00a0%d%%",
                     length(ship->velocity) * GameData::UNIT_M, percent(ship->shield, ship->max_shield),
                     percent(ship->armor, ship->max_armor), percent(ship->hull, ship->max_hull));
    if (const auto* rock = object.as<Asteroid>()) text += "  ·  " + counted(rock->amount, "unit");
    return text;
}

} // namespace

void SelectedPanel::ready() {
    static constexpr double WIDTH = 380, BUTTON_WIDTH = 84;
    set_anchors(1, 0, 1, 0);
    // Both anchors are at the top right corner, so the panel runs from 390 to 10 left of it. Top
    // and bottom offsets are equal, which leaves the height to the content.
    set_offsets(-10 - WIDTH, 10, -10, 10);
    auto& column = add<Column>();
    add_label(column, "SELECTED ITEM", 11, C_ACCENT);
    _name = &add_label(column, "", 15, {1, 1, 1});
    _facts = &add_label(column, "", 12, C_DIM);
    _name->set_overflow(Overflow::ELLIPSIS);
    _facts->set_wrap(Wrap::WORDS);
    _facts->set_text_align(Align::BEGIN, Align::BEGIN);
    auto& grid = column.add<Grid>(4);
    for (const Command& command : COMMANDS) {
        // Capturing `command` by reference works because the table is static and outlives the
        // buttons.
        Button& button = add_button(
            grid, command.caption, [this, &command] { command.run(*_hud.game, _hud.game->ship_orders.selected); },
            BUTTON_WIDTH);
        button.mouse = MouseFilter::PASS; // a right click is for the whole panel
        _buttons.push_back(&button);
    }
    on_right_click(*this, [this] { open_object_menu(_hud, _hud.game->ship_orders.selected); });
    _hud.places->make_draggable(*this, "selected");
}

static std::string how_to_select() {
    const Controls& controls = *Controls::instance;
    return Gamepad::active ? controls.button_use({"gp_prev", "gp_next"}, "select what is around you")
                           : controls.worded("Click a bracket or overview entry");
}

void SelectedPanel::refresh() {
    const SpaceGame& game = *_hud.game;
    // Docked or without a ship, nothing counts as selected. So wherever `object` is set below,
    // `game.player` can be dereferenced.
    const SpaceObject* object = game.is_docked() || !ok(game.player) ? nullptr : game.ship_orders.selected.get();
    if (!ok(object)) object = nullptr;
    // Its numbers grow and shrink. A line that they needed once stays, so that the buttons don't move under a hand.
    const uint64_t id = object ? object->id() : 0;
    // This has to come before the new text and before `_shown` changes: it takes the height
    // reached so far as the least for the same object. Facts that wrapped to two lines keep that
    // height when they shrink to one; another object starts again from 0.
    _facts->set_custom_minimum({0, id == _shown ? _facts->minimum_size().y : 0});
    _shown = id;
    _name->set_text(object ? object->display_name : "No object selected");
    _facts->set_text(object ? facts(*game.player, *object) : game.is_docked() ? "" : how_to_select());
    // Without an object the test isn't called, as there may be no ship to pass to it.
    for (size_t i = 0; i < _buttons.size(); ++i)
        _buttons[i]->set_visible(object && COMMANDS[i].offered(*game.player, *object));
}

} // namespace kt
