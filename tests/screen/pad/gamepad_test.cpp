/*
 * Drives the game with simulated pad, mouse and key input and checks what follows in flight, in
 * windows, lists and menus, and in the station. Much of it turns on Gamepad::active: take_pad
 * begins a test with the pad, and two mouse moves hand control back to the mouse. Input is mostly
 * followed by step, run_for or settle before a check, because focus, scrolling and held directions
 * need time to take effect. The ScreenFit tests at the end need no running game and go through
 * tables of plain values.
 */
#include "screen/core/places.h"
#include "screen/pad/gamepad.h"

#include <map>
#include <set>

#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/check_box.h"
#include "engine/ui/column_list.h"
#include "engine/ui/number_box.h"
#include "engine/ui/panel.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/row_list.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "game/core/camera_rig.h"
#include "game/core/weapon_groups.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/sites/site_manager.h"
#include "game/travel.h"
#include "screen/core/widgets.h"
#include "screen/core/window_bar.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/ship_panel.h"
#include "screen/hud/tactical_overlay.h"
#include "screen/pad/pad_cursor.h"
#include "screen/pad/pad_focus.h"
#include "screen/pad/pad_screen.h"
#include "screen/pad/pad_ship.h"
#include "screen/pad/pad_stops.h"
#include "screen/pad/screen_fit.h"
#include "screen/station/station_interior.h"
#include "screen/windows/handbook.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/mission_window.h"
#include "screen/windows/probe_scanner.h"
#include "screen/windows/ship_tree_window.h"
#include "screen/windows/star_map.h"
#include "screen/windows/station_panel.h"
#include "tests/engine/ui/find.h"
#include "tests/screen/blank_window.h"
#include "tests/screen/pad/pad_test.h"

namespace kt {

class GamepadTest : public PadTest {
protected:
    // Keeps the order of the rows and leaves out those without an object, so the indexes match the
    // steps that the shoulder buttons take through the list.
    std::vector<SpaceObject*> overview() {
        std::vector<SpaceObject*> objects;
        for (const auto& row : hud().overview_list->rows())
            if (row->object) objects.push_back(row->object->as<SpaceObject>());
        return objects;
    }
};

TEST_F(GamepadTest, CountsFromItsFirstPressToTheNextKeyOrMove) {
    // The rows build on each other, as the state carries over. A stick at 0.3 leaves it off and
    // -0.5 turns it on; a motion of (3, 2) is too short to end it, and one of 90 from device -2
    // doesn't count. A motion of 5 ends it, a button brings it back, and a key ends it again.
    const struct {
        const char* what;
        InputEvent event;
        bool active;
    } cases[] = {
        {"a stick at rest", {.kind = InputKind::PAD_AXIS, .axis = PadAxis::LEFT_X, .value = 0.3}, false},
        {"a push", {.kind = InputKind::PAD_AXIS, .axis = PadAxis::LEFT_X, .value = -0.5}, true},
        {"a knock", {.kind = InputKind::MOUSE_MOTION, .relative = {3, 2}}, true},
        {"the layer's own mouse", {.kind = InputKind::MOUSE_MOTION, .device = -2, .relative = {90, 0}}, true},
        {"a move", {.kind = InputKind::MOUSE_MOTION, .relative = {5, 0}}, false},
        {"a button", {.kind = InputKind::PAD_BUTTON, .pad_button = PadButton::A}, true},
        {"a key", {.kind = InputKind::KEY, .pressed = true, .physical = Key::F9, .key = Key::F9}, false},
    };
    for (const auto& [what, event, active] : cases) {
        app().send(event);
        step();
        EXPECT_EQ(Gamepad::active, active) << what;
    }
}

TEST_F(GamepadTest, FliesSelectsAndLocks) {
    undock();
    run_for(1);
    pad(PadButton::UP);
    EXPECT_THAT(last_message(), StartsWith("Select something first"));
    EXPECT_TRUE(shows("LB / RB: select · Y: menu")) << "the overview doesn't speak of a double click";
    const auto objects = overview();
    // The steps below expect the first, the second and the last object, which are three different
    // ones only if there are more than two.
    ASSERT_GT(objects.size(), 2u);
    pad(PadButton::A);
    EXPECT_EQ(game().ship_orders.selected, objects[0]);
    hold(PadButton::RIGHT_SHOULDER);
    EXPECT_EQ(game().ship_orders.selected, objects[0]) << "a shoulder selects when it is let go";
    hold(PadButton::RIGHT_SHOULDER, false);
    EXPECT_EQ(game().ship_orders.selected, objects[1]);
    // From the second object, one step back leads to the first and the next goes round to the
    // last.
    pad(PadButton::LEFT_SHOULDER), pad(PadButton::LEFT_SHOULDER);
    EXPECT_EQ(game().ship_orders.selected, objects.back());
    const ColumnList& list = *hud().overview_list;
    EXPECT_EQ(list.row_at(list.row_rect(*list.selected()).center()), list.selected()) << "it is scrolled into view";
    // In flight the hint speaks of locking; with the focus in the overview it has to give way to
    // what the buttons do in a list.
    const auto is_told = [&] { return shows("A: approach/warp · Y: menu") && !view().shows_text(" lock"); };
    EXPECT_FALSE(is_told());
    while (!hud().overview_list->has_focus()) pad(PadButton::BACK), pad(PadButton::DOWN);
    EXPECT_TRUE(is_told()) << "with the frame in the list";
    // This B must leave the selection alone, since objects.back() is still expected after the
    // chords below. The B at the end of the test, pressed in flight, is the one that clears it.
    pad(PadButton::B);

    // While the shoulder is held, X and Y switch the damage meter and the tactical overlay, and
    // the right stick moves the camera away. Having served for that, the shoulder must not also
    // select a neighbour when it is let go.
    hold(PadButton::LEFT_SHOULDER);
    pad(PadButton::X), pad(PadButton::Y);
    const double distance = game().camera_rig->target_dist;
    push(PadAxis::RIGHT_Y, 1);
    run_for(0.2);
    push(PadAxis::RIGHT_Y, 0);
    hold(PadButton::LEFT_SHOULDER, false);
    EXPECT_TRUE(hud().dps_meter->enabled && hud().tactical->enabled);
    EXPECT_GT(game().camera_rig->target_dist, distance);
    EXPECT_EQ(game().ship_orders.selected, objects.back()) << "it had another use";

    SpaceObject& rock = nearest("asteroid");
    // At this distance the lock can succeed. The first A only begins it, hence the wait of up to
    // 20 seconds; the second A finds the rock locked and makes it the active target.
    put_near(rock, 100);
    game().ship_orders.select(&rock);
    pad(PadButton::A);
    ASSERT_TRUE(run_until([&] { return ship().is_locked(&rock); }, 20));
    pad(PadButton::A);
    EXPECT_EQ(ship().active_target, &rock);
    pad(PadButton::LEFT);
    EXPECT_EQ(ship().nav, Nav::ORBIT);
    pad(PadButton::LEFT_STICK);
    EXPECT_EQ(ship().nav, Nav::STOP);
    // At -0.4 the stick leaves the ship stopped and at -1 it takes over the steering, so a thumb
    // resting on it doesn't cancel an order.
    push(PadAxis::LEFT_Y, -0.4);
    EXPECT_EQ(ship().nav, Nav::STOP) << "hardly a push";
    push(PadAxis::LEFT_Y, -1);
    EXPECT_EQ(ship().nav, Nav::FREE);
    push(PadAxis::LEFT_Y, 0);
    pad(PadButton::B);
    EXPECT_EQ(game().ship_orders.selected, nullptr);
}

TEST_F(GamepadTest, TriggersWorkSlotsAndGroups) {
    // The first argument is the left trigger and the second the right one: left alone means the
    // mid slots, as the pull on LEFT_TRIGGER below confirms, right alone the high slots, and both
    // together the low slots.
    EXPECT_EQ(PadShip::slots_held(true, true), Slot::LOW);
    EXPECT_EQ(PadShip::slots_held(false, true), Slot::HIGH);
    EXPECT_EQ(PadShip::slots_held(true, false), Slot::MID);
    EXPECT_EQ(PadShip::slots_held(false, false), std::nullopt);

    undock();
    fly("stampede", {"siege_1", "cap_rail_1", "cap_rail_1", "cap_rail_1", "cap_rail_2", "conduit_xl_1"});
    const int mid = game().ship_orders.slot_of(Slot::MID, 0);
    // This writes to the fitting alone. The modules checked below belong to the body, which has to
    // be made anew before the booster is among them.
    game().flown().fitting[mid] = "shield_booster_1";
    game().ships.make_body();
    step();
    // The trigger counts as held somewhere above 0.6 and by 0.7. Below that, A keeps its plain
    // meaning and switches no module.
    push(PadAxis::LEFT_TRIGGER, 0.6);
    pad(PadButton::A);
    EXPECT_FALSE(ship().modules[mid].active) << "not pulled far enough";
    push(PadAxis::LEFT_TRIGGER, 0.7);
    pad(PadButton::A);
    EXPECT_TRUE(ship().modules[mid].active);
    push(PadAxis::LEFT_TRIGGER, 0);

    EXPECT_THAT(PadScreen::slots_text(game(), Slot::HIGH), HasSubstr("HIGH SLOTS"));
    EXPECT_THAT(PadScreen::slots_text(game(), Slot::LOW), EndsWith("(no low modules fitted)"));
    // Chords 0 to 3 stand for weapon groups and those from 4 on for single slots in no group. With
    // slots 1 and 2 grouped, the slots 0, 3, 4 and 5 are left, so chord 5 gives slot 3 and chord 7
    // gives slot 5.
    for (const int slot : {1, 2}) WeaponGroups::set_group(game(), slot, 1);
    EXPECT_EQ(PadShip::chord(game(), Slot::HIGH, 0).group, 1);
    EXPECT_EQ(PadShip::chord(game(), Slot::HIGH, 5).slot, 3) << "the second that is in no group";
    EXPECT_EQ(PadShip::chord(game(), Slot::HIGH, 7).slot, 5);
    EXPECT_THAT(PadScreen::slots_text(game(), Slot::HIGH), HasSubstr("{@gp_back} group 2  (empty)"));

    // The siege module sits in slot 0, which is in no group, so it is worked by the fifth chord,
    // the left stick's button. The fuel has to be in the hold before it is switched on.
    game().flown().cargo_items["siege_fuel"] = 5000;
    push(PadAxis::RIGHT_TRIGGER, 1);
    pad(PadButton::LEFT_STICK);
    EXPECT_TRUE(run_until([&] { return ship().in_siege(); }, 5));
    push(PadAxis::RIGHT_TRIGGER, 0);
    // Messages from before would spoil the count. For the next two seconds the stick asks for a
    // movement that siege mode refuses, and the refusal may be reported just once, not again in
    // every frame.
    forget_messages();
    push(PadAxis::LEFT_Y, -1);
    run_for(2);
    EXPECT_EQ(std::ranges::count_if(messages(), [](const auto& text) { return text.starts_with("Siege mode"); }), 1)
        << "a held stick is told once";
    push(PadAxis::LEFT_Y, 0);
}

// Recurses from a control through all its children and notes the focus mode and pad_clicks of each
// by its address, so that two snapshots can be compared as a whole or control by control.
static std::map<Control*, std::pair<FocusMode, bool>> marks_below(Control& below) {
    std::map<Control*, std::pair<FocusMode, bool>> marks{{&below, {below.focus_mode, below.pad_clicks}}};
    for (Control* child : below.controls()) marks.merge(marks_below(*child));
    return marks;
}

// Every window, also those that join later.
TEST_F(GamepadTest, ReachesEverythingInEveryWindow) {
    // Docked comes first because undocking happens once on the way; the second round then meets
    // the windows in space.
    for (const bool docked : {true, false}) {
        if (!docked) undock();
        hud().close_windows();
        run_for(0.5);
        for (const WindowBarEntry& entry : hud().window_bar->entries()) {
            if (entry.row->is_on) continue;
            SCOPED_TRACE(entry.name + (docked ? ", docked" : ", in space"));
            Window& opened = hud().window(*entry.row);
            // Looking the window up may leave it open, and the test is about what happens when one
            // opens while the pad is already in use. So it is closed, the pad is taken, and only
            // then is it opened.
            opened.close();
            take_pad();
            opened.open();
            settle();
            const auto open = hud().open_windows();
            ASSERT_FALSE(open.empty());
            Control& win = *open.front();
            Control* const first = layer().focus->focused();
            ASSERT_TRUE(first && first->is_inside(win));
            // A press on A right after opening must not spend anything, so the focus may not begin
            // on a control that costs.
            EXPECT_FALSE(first->costs);

            // These are the controls that the pad should be able to reach. They are listed before
            // the walk, which finds out by itself where the focus really gets to.
            const std::vector<Control*> stops = pad_stops(win);
            std::set<Control*> reached{first};
            // A search through the window by focus moves: each control found inside it is tried
            // once in all four directions. One outside is noted as reached but not followed, so a
            // way that leads out of the window and back doesn't count.
            for (std::vector<Control*> due{first}; !due.empty();) {
                Control* const from = due.back();
                due.pop_back();
                for (const Direction way : {Direction::LEFT, Direction::RIGHT, Direction::UP, Direction::DOWN}) {
                    // The move before has taken the focus elsewhere, so each direction has to
                    // start from the same control again.
                    from->grab_focus();
                    view().layout(); // the focus scrolls
                    view().move_focus(way);
                    // insert tells whether the control is new; without that condition, two
                    // neighbours would send the search back and forth for ever.
                    if (reached.insert(view().focused()).second && view().focused()->is_inside(win))
                        due.push_back(view().focused());
                }
            }
            for (const Control* stop : stops) {
                const auto* button = stop->as<Button>();
                const Rect at = stop->canvas_rect();
                EXPECT_TRUE(reached.contains(const_cast<Control*>(stop)))
                    << (button ? button->text() : typeid(*stop).name()) << " at " << at.x << ", " << at.y;
            }
            first->grab_focus();
            step();
            // The station panel is left out of the check that B closes a window. It is hidden
            // instead, so that it is not the front window when the next one is looked at.
            if (&win == hud().opened<StationPanel>()) {
                win.hide();
                continue;
            }
            pad(PadButton::B);
            EXPECT_FALSE(win.visible());
        }
    }
}

// Whoever holds a pad reads of its buttons.
TEST_F(GamepadTest, NoWindowSpeaksOfMouseAndKeys) {
    // The extra ship and the chosen tab are set up first, so that the inventory shows the line
    // about bays when its turn comes in the loop.
    hud().close_windows();
    game().ships.add("ferry_frigate"); // whose bays have a line of their own
    hud().window<InventoryWindow>().hangar_tabs->set_current(InventoryWindow::SHIP_HANGAR);
    // The search minds upper and lower case, so some words lack their first letter: "lick" finds
    // both "Click" and "click", and "heel" both "Wheel" and "wheel".
    const auto check = [&] {
        for (const auto& shown : view().texts())
            for (const std::string_view word : {"lick", "heel", "mouse", "Ctrl", "Shift", "hover"})
                EXPECT_EQ(shown.text.find(word), std::string::npos) << shown.text;
    };
    for (const WindowBarEntry& entry : hud().window_bar->entries()) {
        if (entry.row->is_on || entry.name == "Controls" || entry.name == "Controller") continue;
        SCOPED_TRACE(entry.name);
        // Each window is opened under the mouse and the pad taken afterwards, so texts written for
        // the mouse have to be replaced while the window is open.
        move({600, 300}), move({640, 300});
        hud().window(*entry.row).open();
        settle();
        take_pad();
        settle();
        check();
        hud().close_windows();
    }
    // The pad is still in use from the last round of the loop, so this is the page as a pad's
    // owner reads it: actions reached through the menu are named by gp_menu, and their keys must
    // not appear.
    const std::string handbook = Handbook::page();
    for (const char* text : {"{@gp_menu} Undock", "{@gp_menu} Windows", "{@stop}", "{@high_8}"})
        EXPECT_THAT(handbook, HasSubstr(text));
    for (const char* text : {"{#", "{@undock}", "{@map}", "mouse", "lick"}) EXPECT_THAT(handbook, Not(HasSubstr(text)));
}

// The same spot is tried with each kind of pointer: the mouse brings up a tooltip, the unseen
// pointer behind the focus must not, and the visible cursor of the pad does so again.
TEST_F(GamepadTest, NothingExplainsItselfBelowAPointerThatNobodySees) {
    hud().close_windows();
    Control& zoom = *hud().places->draggables.get("zoom");
    const Vec2 button = zoom.canvas_rect().center() - Vec2(0, 15);
    move(button);
    run_for(1);
    EXPECT_NE(view().tooltip(), "");
    take_pad();
    run_for(1);
    EXPECT_EQ(view().tooltip(), "");
    pad(PadButton::BACK);
    // This click moves the layer's pointer onto the focused control, where it then rests for a
    // second, long enough for a tooltip if one were allowed.
    pad(PadButton::X); // a click of the layer's own mouse
    run_for(1);
    EXPECT_EQ(view().tooltip(), "");
    pad(PadButton::RIGHT_STICK);
    point_at(button);
    run_for(1);
    EXPECT_TRUE(view().shows_text("D-pad")) << "the cursor is a pointer, and the text is for a pad";
}

TEST_F(GamepadTest, TheFocusStandsWhereItIsSeen) {
    take_pad();
    hud().window<StarMap>().toggle();
    settle();
    ASSERT_TRUE(hud().opened<StationPanel>());
    EXPECT_TRUE(view().shows_text("and in space")) << "at a station no menu has the autopilot";
    // BACK and RIGHT take turns, so the focus visits the open windows in turn and also moves
    // within them. It has to be somewhere visible after each press, not just at the end.
    for (int i = 0; i < 20; ++i) {
        pad(i % 2 ? PadButton::RIGHT : PadButton::BACK);
        const Control* focus = layer().focus->focused();
        ASSERT_TRUE(focus);
        EXPECT_FALSE(view().is_covered(*focus));
        // A control can be opaque itself and still not be seen, because something it lies in has
        // faded out; so the whole chain up to the root is checked.
        for (const Control* up = focus; up; up = up->above()) EXPECT_GT(up->opacity(), 0);
    }
}

TEST_F(GamepadTest, LargeTextsLeaveTheAutopilotToThePlayer) {
    undock();
    // The meter is switched on because its panel is one of the two that could collide once larger
    // text makes them grow.
    hud().dps_meter->set_enabled(true);
    for (const double scale : {1.0, 1.15, 1.3}) {
        layer().fit->set_text_scale(scale);
        run_for(1);
        EXPECT_FALSE(hud().dps_meter->panel->rect().overlaps(hud().ship_panel->rect())) << scale;
    }
}

TEST_F(GamepadTest, ConfirmingACardLeadsToWhatItIsFor) {
    hud().close_windows();
    take_pad();
    hud().window<MissionWindow>().open();
    settle();
    // The focus begins on a mission's card. A on it accepts nothing yet but moves the focus to the
    // button that does.
    pad(PadButton::A);
    const auto* accept = layer().focus->focused()->as<Button>();
    ASSERT_TRUE(accept);
    EXPECT_EQ(trimmed(accept->text()), "Accept");
    hud().window<ShipTreeWindow>().open();
    settle();
    go_to("Settler");
    const int ships = game().ships.count();
    // Four presses within a second are enough to bring up the question, but those that arrive
    // right after it appears must not answer it. Only the press after settle buys, which is why
    // the count changes by one there and not before.
    for (int presses = 0; presses < 4; ++presses) pad(PadButton::A), run_for(0.2);
    ASSERT_TRUE(view().top_popup());
    EXPECT_EQ(game().ships.count(), ships) << "nobody buys in a hurry";
    settle();
    pad(PadButton::A);
    EXPECT_EQ(game().ships.count(), ships + 1);
}

TEST_F(GamepadTest, ConfirmingACategoryLeadsToItsGoods) {
    take_pad();
    hud().open_service("Market");
    settle();
    const auto* categories = layer().focus->focused()->as<ColumnList>();
    ASSERT_TRUE(categories);
    pad(PadButton::A);
    // A on a category must do more than select it: the focus has to move into the pane to the
    // right, where the goods are.
    EXPECT_TRUE(layer().focus->focused()->is_inside(*categories->neighbor(Direction::RIGHT)));
}

TEST_F(GamepadTest, NoFirstPressIsLost) {
    // The game is saved and started again so that the very first input is an A on the start
    // screen, with no earlier press that could have set up the focus.
    game().pilot_pending = false;
    game().save();
    close();
    begins = false;
    start();
    pad(PadButton::A); // on "Play"
    settle();
    ASSERT_TRUE(layer().focus->focused());
    // Back to the mouse, which takes the focus away. The next press on the pad has to bring it
    // back without a second one.
    move({600, 300}), move({640, 300});
    pad(PadButton::DOWN);
    settle();
    ASSERT_TRUE(layer().focus->focused());
    EXPECT_TRUE(layer().focus->focused()->is_inside(*hud().opened<StationPanel>()));
}

TEST_F(GamepadTest, TheMouseFindsEverythingAsItWas) {
    hud().close_windows();
    hud().window<InventoryWindow>().toggle();
    settle();
    // Taken before the pad is, as the state to return to. The check that the marks differ in pad
    // mode shows that there is something to restore.
    const auto before = marks_below(hud());
    take_pad();
    pad(PadButton::BACK);
    settle();
    ASSERT_TRUE(layer().focus->focused());
    EXPECT_NE(marks_below(hud()), before);
    move({600, 300});
    move({640, 300});
    EXPECT_FALSE(layer().focus->focused());
    for (const auto& [control, marks] : marks_below(hud())) {
        const auto old = before.find(control);
        // Controls made in the meantime have no earlier marks to compare with and pass; all others
        // must have exactly their old ones.
        EXPECT_TRUE(old == before.end() || old->second == marks);
    }
}

TEST_F(GamepadTest, TheHintIsThereWheneverAPadIs) {
    undock();
    hud().window_bar->toggle_collapsed(); // or it moves as it lists the help for pads
    run_for(10);
    // The second round shows that the hint also comes back after the mouse has made it go away.
    for (int i = 0; i < 2; ++i) {
        take_pad();
        settle();
        EXPECT_TRUE(view().shows_text(" menu · "));
        EXPECT_TRUE(view().shows_text(" lock"));
        move({600, 300}), move({640, 300});
        EXPECT_FALSE(view().shows_text(" menu · "));
    }
    game().travel.dock(nearest("station"));
    take_pad();
    settle();
    EXPECT_TRUE(view().shows_text(" menu · "));
    EXPECT_FALSE(view().shows_text(" lock") || view().shows_text("select what is around"))
        << "there is nothing to select at a station";
}

TEST_F(GamepadTest, WindowsTakeTurns) {
    undock();
    std::set<Control*> windows;
    for (Window* win : {&blank_window<1>(hud(), "ONE", 200, 150), &blank_window<2>(hud(), "TWO", 200, 150),
                        &blank_window<3>(hud(), "THREE", 200, 150)}) {
        win->open();
        windows.insert(win);
    }
    settle();
    std::set<Control*> visited;
    // Three presses for three windows: the sets are equal only if each press leads to another
    // window and none is left out.
    for (int i = 0; i < 3; ++i) {
        pad(PadButton::BACK);
        for (Control* win : windows)
            if (layer().focus->focused()->is_inside(*win)) visited.insert(win);
    }
    EXPECT_EQ(visited, windows);
    // Each B closes one window, and the focus has to be in another by the next round. Only after
    // the last one may it be gone, or the sticks would keep moving a focus instead of the ship.
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(layer().focus->focused());
        pad(PadButton::B);
        settle();
    }
    EXPECT_TRUE(hud().open_windows().empty());
    EXPECT_FALSE(layer().focus->focused()) << "the sticks fly again";

    for (Control* win : windows) win->show();
    settle();
    // open_windows lists the front window first, so back() is the one behind all others. Opening
    // it again has to bring it to the front along with the focus.
    hud().open_windows().back()->open();
    settle();
    EXPECT_TRUE(layer().focus->focused()->is_inside(*hud().open_windows().front())) << "it was behind the others";
}

TEST_F(GamepadTest, TypingIsBegunAndEndedOnPurpose) {
    Window& win = blank_window(hud(), "NOTES");
    auto& field = win.controls().front()->add<TextField>();
    take_pad();
    win.open();
    settle();
    // The focus alone doesn't begin typing, so that passing over a field with the stick doesn't
    // get stuck in it; A does.
    field.grab_focus();
    pad(PadButton::A);
    EXPECT_TRUE(field.editing());
    // Elsewhere a key ends the use of the pad, as F9 does in the first test. While a field is
    // being edited it must not.
    key(Key::A);
    type("a");
    EXPECT_TRUE(Gamepad::active && field.editing()) << "a handheld's keyboard types with keys";
    // The first B only ends the typing and the second closes the window. What was typed stays in
    // the field.
    pad(PadButton::B);
    EXPECT_TRUE(win.visible() && !field.editing());
    pad(PadButton::B);
    EXPECT_FALSE(win.visible());
    EXPECT_EQ(field.text(), "a");
}

TEST_F(GamepadTest, ANumberRunsFasterAndFasterWhileADirectionIsHeld) {
    Window& win = blank_window(hud(), "ORDER");
    auto& list = add_scroll_area(*win.controls().front(), {200, 100}); // which has nothing above the number
    auto& units = list.add<NumberBox>(1, 1952);
    take_pad();
    win.open();
    settle();
    units.field().grab_focus();
    pad(PadButton::A);
    hold(PadButton::UP);
    // After one second the number is still below 10, and after four it is above 83, so the steps
    // have to grow while the button is held.
    run_for(1);
    EXPECT_LT(units.value(), 10) << "small numbers can be met";
    run_for(3);
    hold(PadButton::UP, false);
    const double held = units.value();
    EXPECT_GT(held, 83);
    // Nothing may run on after the button is let go: the value noted before this second is the one
    // that the next press adds 1 to.
    run_for(1);
    pad(PadButton::UP);
    EXPECT_EQ(units.value(), held + 1) << "a press is one step";
    // Pushed up, the stick gets the same acceleration. Twelve seconds are more than it needs, so
    // this also checks that the number stops at its upper limit.
    push(PadAxis::LEFT_Y, -1);
    run_for(12);
    push(PadAxis::LEFT_Y, 0);
    EXPECT_EQ(units.value(), 1952) << "and so with the stick";
}

TEST_F(GamepadTest, AHeldDirectionRunsToTheEndOfItsList) {
    Window& win = blank_window(hud(), "LISTS");
    auto& column = win.controls().front()->add<Column>();
    auto& rows = column.add<RowList>();
    // A list of rows, a scrolled column of buttons and a single button lie below one another, so a
    // held DOWN has two borders that it could wrongly run across.
    auto& scroll = add_scroll_area(column, {200, 200});
    auto& cards = scroll.add<Column>();
    for (int i = 0; i < 20; ++i) rows.add_row(strf("row %d", i)), add_button(cards, strf("card %d", i), [] {});
    add_button(column, "below", [] {});
    rows.set_custom_minimum({200, 100});
    take_pad();
    win.open();
    settle();
    rows.grab_focus();
    // Asking for the row after none gives the first one, so the counts below start at row 0.
    rows.select(rows.next_row(nullptr, 1));
    const auto hold_down = [&](double seconds) {
        hold(PadButton::DOWN);
        run_for(seconds);
        hold(PadButton::DOWN, false);
    };
    const auto row = [&] { return rows.selected()->text(0); };
    const auto text = [&] {
        const auto* button = view().focused()->as<Button>();
        return button ? button->text() : "";
    };

    // One second makes six steps, from row 0 to row 6. The second that follows without a press
    // must add none.
    hold_down(1);
    run_for(1);
    EXPECT_EQ(row(), "row 6") << "in the rhythm of the stick, until it is let go";
    // The press itself makes one step, from row 6 to row 7. The menu then interrupts it, and the
    // button, though still down when the menu has closed, must not start running again.
    hold(PadButton::DOWN);
    hud().menu->begin("MENU");
    hud().menu->add_item("nothing", [] {});
    hud().menu->popup();
    run_for(1);
    hud().menu->close();
    run_for(1);
    hold(PadButton::DOWN, false);
    EXPECT_EQ(row(), "row 7") << "a menu ends it";

    // Five seconds are plenty for the twelve rows left. At the last one the focus stays in the
    // list, although the button is still held.
    hold_down(5);
    EXPECT_TRUE(rows.has_focus());
    EXPECT_EQ(row(), "row 19");
    // This new press steps over the border to card 0 and goes no further in its five seconds. It
    // takes another press to run through the cards, and that one in turn stops at card 19, before
    // the button below.
    hold_down(5);
    EXPECT_EQ(text(), "card 0") << "another press leaves the list, and runs through no other";
    hold_down(5);
    EXPECT_EQ(text(), "card 19");
    pad(PadButton::DOWN);
    EXPECT_EQ(text(), "below");
}

TEST_F(GamepadTest, APressOnWhatIsScrolledAwayShowsItAgainAndMeetsNothingElse) {
    Window& win = blank_window(hud(), "GOODS", 400, 400);
    auto& column = win.controls().front()->add<Column>();
    auto& scroll = add_scroll_area(column, {300, 100});
    auto& cards = scroll.add<Column>();
    auto& rows = column.add<RowList>();
    rows.set_custom_minimum({300, 100});
    std::vector<std::string> met;
    for (int i = 0; i < 20; ++i) {
        auto& card = cards.add<Panel>();
        card.set_custom_minimum({300, 40});
        // Each card writes its name down when a click reaches it, as the rows do below, so met
        // tells which control was really hit and not just which had the focus.
        card.pointer_input.connect(&card, [&met, i](const InputEvent& event) {
            if (event.kind == InputKind::MOUSE_BUTTON && event.pressed) met.push_back(strf("card %d", i));
        });
        rows.add_row(strf("row %d", i));
    }
    rows.row_pressed.connect(&rows, [&](ListRow& row, const Vec2&, MouseButton) { met.push_back(row.text(0)); });
    take_pad();
    win.open();
    settle();
    // Half a second after the stick is let go, the list is at rest; a press during the movement
    // would meet a different place.
    const auto scroll_away = [&] {
        push(PadAxis::RIGHT_Y, 1);
        run_for(1);
        push(PadAxis::RIGHT_Y, 0);
        run_for(0.5);
    };

    rows.grab_focus();
    // The list has the focus but no selected row to aim at, so the click must not land on
    // whichever row happens to be there.
    pad(PadButton::X);
    EXPECT_THAT(met, testing::IsEmpty()) << "no row is selected";
    rows.select(rows.next_row(nullptr, 1));
    const struct {
        Control& focus;
        std::string name;
    } cases[] = {{*cards.controls().front(), "card 0"}, {rows, "row 0"}};
    for (const auto& c : cases) {
        c.focus.grab_focus();
        for (const auto button : {PadButton::A, PadButton::X, PadButton::Y}) {
            if (&c.focus == &rows && button == PadButton::A) continue; // which needs no click
            // Scrolled away, the focused control is no longer where a click would go. The first
            // press may therefore only bring it back into view, and the second, half a second
            // later, has to hit it.
            scroll_away();
            met.clear();
            pad(button);
            EXPECT_THAT(met, testing::IsEmpty()) << c.name;
            run_for(0.5);
            pad(button);
            EXPECT_FALSE(met.empty()) << c.name;
            // One press may be noted more than once, but each note has to name the focused card or
            // the selected row, never a neighbour under the same spot.
            EXPECT_THAT(met, testing::Each(c.name));
        }
    }
}

TEST_F(GamepadTest, TheStickScrollsAListInWhatHasNothingToScroll) {
    Window& win = blank_window(hud(), "PLAN", 400, 400);
    // The outer area has room for its content, a list 100 high and a button, so it has nothing to
    // scroll. The list inside holds 1000 in a height of 100.
    auto& around = add_scroll_area(*win.controls().front(), {300, 300}); // like that of every dialog
    auto& column = around.add<Column>();
    auto& list = add_scroll_area(column, {300, 100});
    list.add<Panel>().set_custom_minimum({300, 1000});
    auto& button = add_button(column, "Fit", [] {});
    take_pad();
    win.open();
    settle();
    // The focus is beside the list and not in it. The stick has to look past the outer area, which
    // can't move, and find the list that can.
    button.grab_focus();
    push(PadAxis::RIGHT_Y, 1);
    run_for(1);
    push(PadAxis::RIGHT_Y, 0);
    EXPECT_GT(list.scroll().y, 500);
}

TEST_F(GamepadTest, TheFocusStaysWhileAnAnalysisRuns) {
    undock();
    fly("wren", {"probe_launcher_1"});
    game().sites->launch_probes();
    take_pad();
    auto& scanner = hud().window<ProbeScanner>();
    scanner.open();
    settle();
    Control& analyze = *find_shown<Button>(scanner, "ANALYZE");
    analyze.grab_focus();
    pad(PadButton::A);
    run_for(1);
    // A disabled button would normally be a poor place for the focus, but losing it here would
    // mean finding the way back after each analysis. It is disabled after one second and usable
    // again after three.
    EXPECT_TRUE(analyze.disabled());
    EXPECT_TRUE(analyze.has_focus());
    run_for(2);
    EXPECT_FALSE(analyze.disabled());
    EXPECT_TRUE(analyze.has_focus());
}

TEST_F(GamepadTest, TheSecondButtonTicksABoxOnce) {
    Window& win = blank_window(hud(), "BOX");
    auto& box = win.controls().front()->add<CheckBox>("Show wrecks");
    take_pad();
    win.open();
    settle();
    box.grab_focus();
    // If the press counted both as a click and as a press on the focused control, the box would be
    // ticked and cleared at once and seem unchanged.
    pad(PadButton::X);
    EXPECT_TRUE(box.is_on());
    // X now goes through the visible cursor instead of the focus, and again has to switch the box
    // exactly once, from on to off.
    layer().cursor->set_on(true); // it points at the box
    pad(PadButton::X);
    EXPECT_FALSE(box.is_on());
}

TEST_F(GamepadTest, TheCursorPointsDragsAndStopsAtTheEdge) {
    undock();
    Window& win = blank_window(hud(), "NOTES");
    win.open();
    settle();
    const Vec2 before = win.position();
    pad(PadButton::RIGHT_STICK);
    ASSERT_TRUE(layer().cursor->is_on());
    // Three seconds towards the upper left are more than the way there, so the cursor has to stop
    // exactly in the corner and not leave the screen.
    push(PadAxis::RIGHT_X, -1), push(PadAxis::RIGHT_Y, -1);
    run_for(3);
    EXPECT_EQ(layer().cursor->at(), Vec2(0));
    push(PadAxis::RIGHT_X, 0), push(PadAxis::RIGHT_Y, 0);

    // A spot near the upper left corner of the window, by which it can be dragged.
    point_at(win.position() + Vec2(60, 15));
    hold(PadButton::A);
    // The press needs a frame of its own before the cursor moves, so that the drag begins at the
    // spot pointed at.
    step();
    push(PadAxis::RIGHT_X, -0.6);
    run_for(0.3);
    push(PadAxis::RIGHT_X, 0);
    hold(PadButton::A, false);
    step();
    EXPECT_LT(win.position().x, before.x - 20);
    EXPECT_FALSE(hud().places->is_dragged(win));
    // The drag consists of mouse events that the layer makes itself; they must not be taken for a
    // real mouse and end the use of the pad.
    EXPECT_TRUE(Gamepad::active);
}

TEST_F(GamepadTest, TheCursorEndsWithTheLastWindow) {
    for (const bool docked : {true, false}) { // the station's own stays open
        if (!docked) undock();
        for (const char* window : {"Star map", "Inventory"}) hud().open_service(window);
        settle();
        pad(PadButton::RIGHT_STICK);
        // Two windows were opened, so the cursor has to be there before each of the two presses on
        // B and be gone after the second, even if the station's own panel is still open.
        for (int i = 0; i < 2; ++i) {
            EXPECT_TRUE(layer().cursor->is_on());
            pad(PadButton::B);
            settle();
        }
        EXPECT_FALSE(layer().cursor->is_on());
    }
}

TEST_F(GamepadTest, StartOpensEverythingThatHasNoButton) {
    undock();
    pad(PadButton::START);
    choose("Text size: 100%");
    EXPECT_EQ(last_message(), "Text size 115%");
    EXPECT_EQ(view().scale(), 1.15);
    // The text size has to survive a restart. The choices go round: 100%, 115%, 130% and back to
    // 100%, which is why two more lead to a scale of 1.
    restart();
    EXPECT_EQ(view().scale(), 1.15);
    for (const char* next : {"Text size: 115%", "Text size: 130%"}) {
        pad(PadButton::START);
        choose(next);
    }
    EXPECT_EQ(view().scale(), 1);
    pad(PadButton::START);
    choose("Windows...");
    settle();
    ASSERT_TRUE(layer().focus->focused());
    EXPECT_TRUE(layer().focus->focused()->is_inside(*hud().window_bar->panel));
}

TEST_F(GamepadTest, ATriggerWorksLikeTheButtonInWhosePlaceItIs) {
    take_pad();
    const std::vector<ActionEvent> trigger{{.kind = InputKind::PAD_AXIS, .axis = PadAxis::LEFT_TRIGGER}};
    Actions::set_events("gp_cursor", trigger);
    // A trigger sends many values on its way down and may waver, here from 0.45 back to 0.35. As
    // each press switches the cursor on or off, a second one counted would leave it off.
    for (const double pull : {0.45, 0.35, 0.45, 0.8, 1.0}) push(PadAxis::LEFT_TRIGGER, pull);
    EXPECT_TRUE(layer().cursor->is_on()) << "one pull is one press, and a second would switch it off again";
    push(PadAxis::LEFT_TRIGGER, 0);
    Actions::set_events("gp_cursor", {});
    Actions::set_events("gp_menu", trigger);
    push(PadAxis::LEFT_TRIGGER, 0.8);
    EXPECT_TRUE(view().top_popup());
    // The trigger is still pulled at 0.8 when it gets this action. Pulling it on to 1 is no new
    // press; only after it has been let go may the next pull close the menu.
    Actions::set_events("gp_back", trigger);
    push(PadAxis::LEFT_TRIGGER, 1);
    EXPECT_TRUE(view().top_popup()) << "the pull that was bound is none yet";
    push(PadAxis::LEFT_TRIGGER, 0);
    push(PadAxis::LEFT_TRIGGER, 1);
    step();
    EXPECT_FALSE(view().top_popup()) << "also where the toolkit has the say";
}

TEST_F(GamepadTest, WalksThroughTheStation) {
    pad(PadButton::START);
    choose("Walk the station");
    settle();
    StationInterior& interior = *hud().interior;
    ASSERT_TRUE(interior.active);
    // With a control focused, the left stick would move the focus; here it has to be free for
    // walking.
    EXPECT_FALSE(layer().focus->focused());
    const Vec2 before = interior.place();
    push(PadAxis::LEFT_Y, -1);
    run_for(1);
    push(PadAxis::LEFT_Y, 0);
    EXPECT_GT(length(interior.place() - before), 1);
    const bool first_person = interior.first_person;
    pad(PadButton::X);
    EXPECT_NE(interior.first_person, first_person);
    pad(PadButton::B);
    EXPECT_FALSE(interior.active);
    EXPECT_TRUE(hud().opened<StationPanel>());
}

TEST(ScreenFit, SmallScreensGetTheHandheldLayout) {
    // Without flags the size decides: 1280 x 800 still counts as handheld, while 1281 in width or
    // 1024 in height is too much, and so is an unknown size of 0 x 0 not enough. The deck flag or
    // "--deck" makes any size handheld, "--no-deck" wins over both, and a phone never counts as
    // one.
    const struct {
        std::vector<std::string> arguments;
        bool deck;
        Vec2 screen;
        bool phone, handheld;
    } cases[] = {
        {{}, false, {1280, 800}, false, true},
        {{}, false, {1280, 720}, false, true},
        {{}, false, {1281, 720}, false, false},
        {{}, false, {1280, 1024}, false, false},
        {{}, false, {0, 0}, false, false},
        {{}, true, {1920, 1080}, false, true},
        {{"--deck"}, false, {1920, 1080}, false, true},
        {{"--deck", "--no-deck"}, true, {1280, 800}, false, false},
        {{"--deck"}, true, {1280, 800}, true, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ScreenFit::is_handheld(c.arguments, c.deck, c.screen, c.phone), c.handheld) << c.screen.x;
}

TEST(ScreenFit, ShowsWindowsWhole) {
    const Vec2 screen(1000, 600), least(200, 100);
    const struct {
        Rect window;
        Vec2 least;
        Rect fitted;
        // A window that fits stays as it is. At x 900 it would stick out, so it is centred: (1000
        // - 300) / 2 = 350. A width of 1200 shrinks to 992, which leaves a margin of 4 on both
        // sides, and its y becomes (600 - 200) / 2 = 200. The last one may not get smaller than
        // 740 in height, so it is scaled by 592 / 740 = 0.8 instead and keeps its size in the
        // rectangle.
        double scale;
    } cases[] = {
        {{10, 20, 300, 200}, least, {10, 20, 300, 200}, 1},
        {{900, 20, 300, 200}, least, {350, 20, 300, 200}, 1},
        {{-5, 500, 1200, 200}, least, {4, 200, 992, 200}, 1},
        {{100, -10, 400, 740}, {400, 740}, {100, 4, 400, 740}, 0.8},
    };
    for (const auto& c : cases) {
        const auto [rect, scale] = ScreenFit::fitted(c.window, c.least, screen);
        EXPECT_EQ(rect, c.fitted) << rect.x << " " << rect.y << " " << rect.w << " " << rect.h;
        EXPECT_DOUBLE_EQ(scale, c.scale);
    }
}

} // namespace kt
