/*
 * Plays a pointer over the interface and checks who gets its events: a control, a control in an
 * inner view, or the game beneath. The fixture puts a counting node into the view, which hears
 * what the controls let through, and can build a window that is dragged and resized through its
 * own callback. Tests place controls, wait for the layout, send motion and presses, then compare
 * counters, values and rectangles. Time matters in many of them, since presses that follow quickly
 * are treated as belonging together; waits of a second keep one case apart from the next.
 */
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/label.h"
#include "engine/ui/option_list.h"
#include "engine/ui/panel.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/scroll.h"
#include "engine/ui/slider.h"
#include "engine/ui/view_box.h"
#include "tests/engine/ui/player.h"

namespace kt {

// What reaches the game below the interface.
class GameBelow : public Node {
public:
    GameBelow() { listen(InputStage::GAME); }
    int presses = 0, releases = 0, motions = 0;
    // Set by presses alone, so that it can still be read after the release.
    bool doubled = false;
    // Where the last event was, of whatever kind, on the canvas of the view this node is in.
    Vec2 at{0};

protected:
    void input(InputEvent& event, InputStage) override {
        at = event.canvas;
        if (event.kind == InputKind::MOUSE_MOTION) ++motions;
        if (event.kind != InputKind::MOUSE_BUTTON) return;
        // The condition picks which of the two counters is raised.
        ++(event.pressed ? presses : releases);
        if (event.pressed) doubled = event.double_click;
    }
};

class Mouse : public Player {
protected:
    // Stands in the view and not under the root, as it is no control.
    GameBelow& game = view.add<GameBelow>();

    // A window that is moved by its empty parts and resized at its right border, as the game's are.
    Panel& make_window() {
        auto& window = root.add<Panel>(FlatStyle{.margin = 8});
        window.set_offsets(100, 100, 300, 250);
        // The lambda keeps edge and held between events, which is why it is mutable. A press
        // decides once between moving and resizing, and the motions until the release follow that
        // decision, even when the pointer leaves the border.
        window.pointer_input.connect(&window, [&window, edge = false, held = false](InputEvent& event) mutable {
            if (event.is_press(MouseButton::LEFT)) {
                // The last 7 units count as the border: in a window 200 wide, a press at 195
                // resizes and one at 190 moves.
                edge = event.position.x > window.size().x - 7;
                held = true;
            } else if (event.is_release(MouseButton::LEFT)) {
                held = false;
            } else if (event.kind != InputKind::MOUSE_MOTION || !held) {
                // Other events leave here unused, such as motion with no button held or a press of
                // another button.
                return;
            } else if (edge) {
                window.set_size(window.size() + Vec2{event.relative.x, 0});
            } else {
                // Steps are added up, so the window keeps its distance from the pointer.
                window.set_position(window.position() + event.relative);
            }
            event.use();
        });
        return window;
    }
};

TEST_F(Mouse, AWindowIsMovedByItsTitleAndResizedByItsBorder) {
    Panel& window = make_window();
    window.cursor = Cursor::MOVE;
    auto& column = window.add<Column>();
    auto& title = column.add<Row>();
    title.add<Label>("STATION MARKET").expand = true;
    auto& close = title.add<Button>(" X ");
    close.pressed.connect(&window, [&] { window.hide(); });
    wait();

    move({150, 112});
    EXPECT_EQ(view.cursor(), Cursor::MOVE) << "the title lets the mouse through, and so shows what a drag would do";
    drag({150, 112}, {900, 700});
    // The pointer goes 750 across and 588 down, and so does the window from (100, 100), although
    // drag() gets there in two steps.
    EXPECT_EQ(window.rect(), (Rect{850, 688, 200, 150})) << "motion follows the press wherever the pointer is";
    // The window now ends at 850 + 200 = 1050, so 1048 is on its border. Of the motion the 72
    // across count, which makes 272, and the way up is ignored.
    drag({1048, 750}, {1120, 10});
    EXPECT_EQ(window.size(), (Vec2{272, 150}));
    drag(close.canvas_rect().center(), {300, 300});
    EXPECT_TRUE(window.visible()) << "a button acts only on a release inside";
    EXPECT_EQ(window.position(), (Vec2{850, 688})) << "and keeps its press to itself";
    EXPECT_EQ(game.presses + game.releases, 0);
    click(close);
    EXPECT_FALSE(window.visible());
}

// Raising changes the order within a layer and can't lift a panel over a higher one. The first
// panel gets above the third but stays under the second; changing the layer of the third does put
// it on top.
TEST_F(Mouse, WhoeverIsRaisedStaysInItsLayer) {
    std::vector<Panel*> panels;
    for (const int layer : {0, 1, 0}) {
        panels.push_back(&root.add<Panel>());
        panels.back()->set_offsets(100, 100, 300, 300);
        panels.back()->set_layer(layer);
    }
    panels[0]->raise();
    EXPECT_EQ(view.control_at({200, 200}), panels[1]);
    panels[1]->hide();
    EXPECT_EQ(view.control_at({200, 200}), panels[0]);
    panels[2]->set_layer(1);
    EXPECT_EQ(view.control_at({200, 200}), panels[2]);
}

TEST_F(Mouse, WhatNoControlTakesGoesToTheGameAsAWhole) {
    make_window();
    auto& shade = root.add<ColorRect>();
    shade.fill_parent();
    // It lies over the whole screen, window included, and would take every press if it didn't
    // ignore the mouse.
    shade.mouse = MouseFilter::IGNORE;
    wait();
    drag({600, 400}, {150, 150}); // turns the camera and ends over the window
    EXPECT_EQ(game.presses, 1);
    EXPECT_EQ(game.releases, 1);
    // One motion to the start, one halfway and one to the end. The last is over the window and
    // still goes to the game, which has the press.
    EXPECT_EQ(game.motions, 3);
    move({160, 160});
    EXPECT_EQ(game.motions, 3) << "a window keeps motion over it";
    turn_wheel(MouseButton::WHEEL_UP);
    EXPECT_EQ(game.presses, 1) << "over a window the wheel never zooms";
    move({600, 400});
    turn_wheel(MouseButton::WHEEL_UP);
    // A step of the wheel is sent as a press and a release, and so is counted with the presses.
    EXPECT_EQ(game.presses, 2);
}

TEST_F(Mouse, SpareButtonsPassControlsByLikeKeys) {
    Panel& window = make_window();
    auto& map = root.add<ColorRect>();
    map.set_offsets(400, 100, 500, 200);
    map.all_buttons = true;
    // Tries three buttons at one place. That all and any agree means the three are treated alike,
    // so a single answer can stand for them.
    const auto reaches_game = [&](const Vec2& at) {
        bool all = true, any = false;
        move(at);
        for (const auto button : {MouseButton::MIDDLE, MouseButton::X1, MouseButton::X2}) {
            const int before = game.presses;
            press(button), release(button);
            all &= game.presses > before;
            any |= game.presses > before;
        }
        EXPECT_EQ(all, any);
        return any;
    };
    wait();
    EXPECT_TRUE(reaches_game({200, 200})) << "over a window";
    EXPECT_FALSE(reaches_game({450, 150})) << "over what has a use for them";
    view.open_popup(window, Popup::MODAL);
    // The dialog itself lets these buttons through as long as it is a plain window; opened as a
    // modal popup it holds them back, and so does the space around it.
    EXPECT_FALSE(reaches_game({200, 200})) << "over a dialog";
    EXPECT_FALSE(reaches_game({600, 400})) << "beside it";
}

TEST_F(Mouse, TheWheelScrollsOverButtonsToo) {
    auto& scroll = root.add<Scroll>();
    scroll.set_size({200, 100});
    auto& list = scroll.add<Column>();
    int pressed = 0;
    for (int i = 0; i < 30; ++i) list.add<Button>("row").pressed.connect(&root, [&] { ++pressed; });
    wait();
    move({100, 50});
    // The pointer rests while the wheel moves the rows under it. The two presses follow quickly,
    // yet the second counts, since the wheel was turned in between.
    for (int i = 0; i < 2; ++i) press(), release(), turn_wheel(MouseButton::WHEEL_DOWN);
    EXPECT_EQ(pressed, 2) << "each press was for the row that the wheel has brought there";
    EXPECT_GT(scroll.scroll().y, 0);
    const double row_above = list.controls()[0]->canvas_rect().y;
    // The area begins at the top of the canvas, so the first row stands as far above it as the
    // list has been scrolled.
    EXPECT_EQ(row_above, -scroll.scroll().y);
}

TEST_F(Mouse, AScrollBarIsDraggedWhateverTheAreaMakesOfPresses) {
    auto& scroll = root.add<Scroll>();
    scroll.set_size({200, 100});
    scroll.add<Column>().set_custom_minimum({0, 1000});
    int bands = 0;
    // Takes the presses on the area for itself, as a list with a selection by dragging would. The
    // bar must get its press before this callback does.
    scroll.pointer_input.connect(&scroll, [&](InputEvent& event) {
        if (event.is_press(MouseButton::LEFT)) ++bands, event.use();
    });
    drag({195, 3}, {195, 300});
    // The content of 1000 in an area of 100 leaves 900 to scroll, and the drag goes far enough to
    // be stopped at that end.
    EXPECT_EQ(scroll.scroll().y, 900);
    EXPECT_EQ(bands, 0);
    click({100, 50});
    EXPECT_EQ(bands, 1);
}

// A row of a list in a window opens its menu on the release, although the press went on to the window.
TEST_F(Mouse, EveryCallbackOnTheWayOfAPressHearsTheRelease) {
    auto& row = make_window().add<Column>().add<Row>();
    row.add<Label>("Wren");
    int menus = 0;
    // Connected twice on purpose: the first callback uses the event, and the second has to hear it
    // nevertheless.
    for (int i = 0; i < 2; ++i)
        row.pointer_input.connect(&row, [&](InputEvent& event) {
            if (event.is_release(MouseButton::RIGHT)) ++menus, event.use();
        });
    click(row, MouseButton::RIGHT);
    EXPECT_EQ(menus, 2);
}

TEST_F(Mouse, ControlsThatVanishGetNoRelease) {
    auto& row = root.add<Row>();
    row.set_position({100, 100});
    int clicks = 0;
    auto& gone = row.add<Button>("sell");
    gone.pressed.connect(&root, [&] {
        ++clicks;
        // From here on the reference to the old button is dead, and the signal being sent belongs
        // to a control that has left the tree. The new button stands at the same place and must
        // not take this click as its own.
        row.remove_children(); // the list is built anew from inside the click
        row.add<Button>("sell").pressed.connect(&root, [&] { ++clicks; });
    });
    click(gone);
    EXPECT_EQ(clicks, 1);

    Control& next = *row.controls()[0];
    wait();
    move(next.canvas_rect().center());
    press();
    // The button is visible again before the release, so its visibility at that moment can't tell
    // that the press is over. Hiding has to end it.
    next.hide();
    next.show();
    release();
    EXPECT_EQ(clicks, 1) << "hidden with the button down, it has forgotten the press";
    // The release isn't handed on to the game either, which has seen no press for it.
    EXPECT_EQ(game.releases, 0);
}

TEST_F(Mouse, APressWhoseReleaseIsLostEndsWithTheNext) {
    auto& slider = root.add<Slider>();
    slider.set_size({200, 20});
    wait();
    move({50, 10});
    press();
    move({300, 300});
    // The button goes down a second time without having come up. That ends the slider's hold, and
    // the new press, out in the open, goes to the game.
    press();
    release();
    const double value = slider.value();
    move({150, 10});
    EXPECT_EQ(slider.value(), value) << "nobody holds it any more";
    press();
    view.give_up_press(); // a second finger came down
    release();
    // 150 of 200 is 0.75, with a little tolerance.
    EXPECT_NEAR(slider.value(), 0.75, 0.02) << "it stays where it was held";
    EXPECT_EQ(game.presses, 1);
    EXPECT_EQ(game.releases, 1);
    // The game has heard nothing since that press and release, so neither the later motion nor the
    // press that was given up got through to it.
    EXPECT_EQ(game.at, Vec2(300, 300));
}

// As by a second finger, by a finger that rests, or by somebody who uses the release before the controls.
TEST_F(Mouse, APressThatIsGivenUpClicksNothing) {
    struct Taker : Node {
        // Listens at an earlier stage than the controls, so a release it uses doesn't arrive at
        // the button.
        Taker() { listen(InputStage::SHELL); }
        void input(InputEvent& event, InputStage) override {
            if (takes && event.is_release(MouseButton::LEFT)) event.use();
        }
        bool takes = false;
    };
    auto& taker = view.add<Taker>();
    auto& box = root.add<ViewBox>();
    box.set_offsets(100, 100, 500, 500);
    int clicks = 0;
    // The same is tried in the outer view and in an inner one, whose canvas begins elsewhere in
    // the window.
    Control* const places[] = {&root, &box.inner().root()};
    for (Control* place : places) {
        auto& button = place->add<Button>("Dock");
        button.pressed.connect(&root, [&] { ++clicks; });
        wait();
        // The hands work in the coordinates of the window, so a point on the button's own canvas
        // has to be converted first.
        const Vec2 middle = button.view()->to_window(button.canvas_rect().center());
        move(middle);
        press();
        view.give_up_press();
        release();
        taker.takes = true;
        press();
        release();
        taker.takes = false;
        EXPECT_EQ(clicks, 0);
        EXPECT_EQ(game.presses, 0);
        // A short motion makes the view look anew for what is under the pointer. A press still
        // held somewhere would keep the button from being hovered.
        move(middle + 1.0);
        EXPECT_TRUE(button.hovered()) << "nothing is held any more";
        click(middle);
        // Reads the count and sets it back to 0 for the second place.
        EXPECT_EQ(std::exchange(clicks, 0), 1);
    }
}

TEST_F(Mouse, TwoQuickPressesAreADoubleClick) {
    const struct {
        double pause;
        Vec2 moved;
        // A mouse may stray 3 units between the clicks but not 9, while a finger may be 25 off. A
        // pause of 0.1 is quick enough and one of 0.6 isn't.
        bool expected, finger = false; // which never meets a point twice
    } cases[] = {{0.1, {3, 0}, true}, {0.6, {0, 0}, false}, {0.1, {9, 0}, false}, {0.1, {25, 0}, true, true}};
    auto& panel = make_window();
    bool doubled = false;
    panel.pointer_input.connect(&panel, [&](InputEvent& event) {
        if (event.is_press(MouseButton::LEFT)) doubled = event.double_click;
    });
    for (const auto& c : cases) {
        finger = c.finger;
        // An earlier click at the same spot, followed by a pause of 0.5, must not make the next
        // press a double one.
        click({200, 200});
        move({200, 200});
        press(), release();
        EXPECT_FALSE(doubled);
        wait(c.pause);
        move(Vec2{200, 200} + c.moved);
        press(), release();
        EXPECT_EQ(doubled, c.expected);
        wait(1);
        panel.set_position({100, 100});
    }
    for (const bool thumb : {false, true}) {
        finger = thumb;
        // The drag ends 20 units away, and the press after it is quick and back at the start. Time
        // and place would allow a double click, so the drag itself has to rule it out.
        drag({200, 200}, {200, 220});
        move({200, 200});
        press(), release();
        EXPECT_FALSE(doubled) << "a drag or a swipe is no click";
        wait(1);
    }
    // The next press waits for the end of a slow frame, also when the first one has made it slow.
    bool holds_up = false;
    panel.pointer_input.connect(&panel, [&](InputEvent& event) {
        if (holds_up && event.is_release(MouseButton::LEFT)) Clock::advance(0.6);
    });
    // In both rounds the clock jumps 0.6 between the presses, as much as the pause that was too
    // long above, once from outside and once from within the callback. The second press is a
    // double click all the same, because the time went by in a slow frame and not in the player's
    // hand.
    for (const bool by_press : {false, true}) {
        holds_up = by_press;
        for (const bool again : {false, true}) {
            press(), release();
            EXPECT_EQ(doubled, again);
            if (!by_press) Clock::advance(0.6);
        }
        wait(1);
    }
}

TEST_F(Mouse, ASecondQuickClickIsForTheSameThing) {
    auto& list = root.add<Column>(0);
    list.name = "goods"; // which tells nothing of its rows
    std::vector<std::string> goods, sold;
    // A std::function held by reference, so that the callbacks inside can call it again. Each call
    // replaces all rows, so the second press meets a new button even where the list looks the
    // same.
    std::function<void()> build = [&] {
        list.remove_children();
        for (const std::string& name : goods) {
            auto& row = list.add<Row>();
            // A row's name lets the new row be recognised as the old one. Rows of the "some" goods
            // go without a name, and then the second press is for nothing.
            if (!name.starts_with("some")) row.name = name;
            auto& sell = row.add<Button>("Sell");
            // The name is copied into the callback, because the loop's reference points into
            // goods, which the callback changes.
            sell.pressed.connect(&sell, [&, name] {
                sold.push_back(name);
                if (name != "ore") std::erase(goods, name); // of which there is plenty
                build();
            });
        }
    };
    const struct {
        // "ring" is sold out by the first press and "pearl" moves up to its place, so the second
        // press sells nothing. "ore" stays where it is and is sold twice.
        std::vector<std::string> goods, sold;
    } cases[] = {
        {{"ring", "pearl"}, {"ring"}},
        {{"ore", "pearl"}, {"ore", "ore"}},
        {{"some ring", "some pearl"}, {"some ring"}},
    };
    for (const auto& c : cases) {
        goods = c.goods;
        sold.clear();
        build();
        wait(1);
        move({10, 10});
        for (int i = 0; i < 2; ++i) press(), release();
        EXPECT_EQ(sold, c.sold);
    }
    goods = {"ring", "pearl"};
    build();
    wait(1);
    // click() pauses for 0.5 after each, so the second one is for whatever stands there by then.
    for (int i = 0; i < 2; ++i) click(Vec2(10, 10));
    EXPECT_TRUE(goods.empty()) << "each click was made on purpose";
}

// Many people press everything twice.
TEST_F(Mouse, ASecondQuickPressIsForNothingWhereTheFirstHasChangedThings) {
    // The wait keeps the first press from being paired with an earlier one. The second press can
    // land a bit lower, by slip.
    const auto press_twice = [&](const Control& control, MouseButton button = MouseButton::LEFT, double slip = 0) {
        wait(1);
        const Vec2 at = control.view()->to_window(control.canvas_rect().center());
        for (const Vec2& each : {at, at + Vec2(0, slip)}) move(each), press(button), release(button);
    };
    int pressed = 0;
    auto& box = root.add<ViewBox>();
    box.fill_parent();
    for (Control* place : {&root, &box.inner().root()}) {
        // The closing button is made last and lies on top at the same place. Once it has hidden
        // itself, the second press meets either the button beneath or empty space, and neither
        // that button nor the game may get it.
        for (const bool over_space : {false, true}) {
            auto& below = place->add<Button>("Sell");
            below.pressed.connect(&root, [&] { ++pressed; });
            below.set_visible(!over_space);
            auto& close = place->add<Button>("X");
            close.pressed.connect(&close, [&] { close.hide(); });
            press_twice(close);
            EXPECT_FALSE(close.visible());
            below.remove();
        }
        auto& card = place->add<Panel>();
        card.set_offsets(300, 300, 500, 500);
        auto& menu = place->add<PopupMenu>();
        menu.add_item("Buy", 1);
        menu.chosen.connect(&root, [&](int) { ++pressed; });
        card.pointer_input.connect(&card, [&](InputEvent& event) {
            // The menu opens with its corner 10 up and left of the pointer, so that the second
            // press falls inside it, where it must choose nothing.
            if (event.is_release(MouseButton::RIGHT)) menu.open(event.canvas - 10.0);
        });
        press_twice(card, MouseButton::RIGHT);
        EXPECT_TRUE(menu.visible());
        menu.close();
        card.hide();
    }
    finger = true;
    auto& order = root.add<OptionList>(std::vector<std::string>{"by name", "by price"}, 1);
    // The second press lands one height of the button further down, on the list that the first has
    // just opened.
    press_twice(order, MouseButton::LEFT, order.size().y);
    EXPECT_EQ(order.selected(), 1) << "the list has opened beside the finger";

    EXPECT_EQ(pressed, 0);
    EXPECT_EQ(game.presses, 0);
}

// Eight quick presses are four double clicks. Four cards in a pile are closed one after the other,
// but where a card costs, the rest of the presses in the series do nothing. With a single card the
// remaining six presses find nothing left to close, and have to be kept from the game.
TEST_F(Mouse, QuickDoubleClicksMeetOneThingAfterTheOtherUnlessThatCosts) {
    const struct {
        int cards;
        bool cost;
        int met;
        bool inner = false; // the game lies in a view of its own
    } cases[] = {{4, false, 4}, {4, true, 1}, {1, false, 1}, {1, false, 1, true}};
    for (const auto& c : cases) {
        int met = 0;
        if (c.inner) root.add<ViewBox>().fill_parent();
        auto& pile = root.add<Control>();
        pile.mouse = MouseFilter::IGNORE;
        for (int i = 0; i < c.cards; ++i) {
            auto& card = pile.add<Panel>();
            card.set_size({200, 200});
            card.costs = c.cost;
            card.pointer_input.connect(&card, [&](InputEvent& event) {
                if (event.double_click) ++met, card.hide();
            });
        }
        wait(1);
        move({100, 100});
        for (int i = 0; i < 8; ++i) press(), release(), wait(0.1);
        EXPECT_EQ(met, c.met);
        // Hidden cards are still in the tree, so the whole pile is taken out before the next case.
        pile.remove();
    }
    EXPECT_EQ(game.presses, 0) << "nor do they steer the ship, once they have closed the last window";
}

TEST_F(Mouse, BothHalvesOfADoubleClickAreForOneThingInAnInnerViewToo) {
    auto& box = root.add<ViewBox>();
    box.fill_parent();
    auto& button = box.inner().root().add<Button>("Dock");
    wait();
    // A finger, for which two presses 10 units apart can still be a double click. With a mouse the
    // distance might rule it out before the target is even considered.
    finger = true;
    const Vec2 beside = Vec2(button.size().x + 5, 5);
    // The button's right edge lies between the two points, each 5 away from it. The first round
    // begins on the button and ends beside it, so the game must hear a plain press. The second has
    // both presses beside it, and the game hears a double one.
    for (const Vec2& first : {beside - Vec2(10, 0), beside}) {
        wait(1);
        for (const Vec2& at : {first, beside}) move(at), press(), release();
        EXPECT_EQ(game.doubled, first == beside);
    }
}

TEST_F(Mouse, ATooltipComesFromTheNearestParentThatLetsTheMouseThrough) {
    auto& panel = make_window();
    panel.set_tooltip("the window");
    auto& column = panel.add<Column>();
    auto& label = column.add<Label>("Kedar Station");
    // The label doesn't take the mouse, so presses go to the window behind it, but its tooltip is
    // found all the same.
    EXPECT_EQ(label.mouse, MouseFilter::IGNORE);
    label.set_tooltip("First line\nSecond line");
    wait();
    move(label.canvas_rect().center());
    // Nothing yet: the pointer has to rest for a while first.
    EXPECT_FALSE(view.shows_text("First line"));
    wait(0.6);
    EXPECT_EQ(view.tooltip(), "First line\nSecond line");
    EXPECT_TRUE(view.shows_text("First line"));
    // Below the label but still in the window, so the next tooltip outwards is that of the window.
    move({200, 220});
    wait(0.6);
    EXPECT_EQ(view.tooltip(), "the window");
    move({700, 700});
    EXPECT_EQ(view.tooltip(), "");
}

TEST_F(Mouse, ATooltipThatCountsDownIsShownAllTheSame) {
    auto& badge = root.add<Button>("Scrambled");
    wait();
    move(badge.canvas_rect().center());
    // The text changes before every frame. If a change began the delay afresh, the tooltip would
    // not come up.
    for (int left = 40; left > 0; --left) {
        badge.set_tooltip(std::to_string(left) + " s left");
        wait();
    }
    EXPECT_EQ(view.tooltip(), "1 s left");
}

TEST_F(Mouse, HoverFollowsALayoutThatChangesUnderTheRestingPointer) {
    auto& column = root.add<Column>(0);
    auto& above = column.add<Button>("above");
    auto& below = column.add<Button>("below");
    wait();
    move(above.canvas_rect().center());
    EXPECT_TRUE(above.hovered());
    // No motion is sent after this. The lower button moves up under the pointer, and the view has
    // to notice by itself.
    above.hide();
    wait();
    EXPECT_FALSE(above.hovered());
    EXPECT_TRUE(below.hovered());
}

TEST_F(Mouse, PointsAreFoundThroughAScaledSubtreeAndAnInnerView) {
    auto& box = root.add<ViewBox>();
    box.set_offsets(100, 100, 900, 700);
    View& inner = box.inner();
    inner.set_scale(2);
    auto& layer = inner.root().add<Control>();
    layer.mouse = MouseFilter::IGNORE;
    layer.set_position({50, 50});
    layer.set_scale(1.5);
    auto& button = layer.add<Button>("Dock");
    button.set_position({20, 20});
    int clicks = 0;
    button.pressed.connect(&root, [&] { ++clicks; });
    auto& below = inner.add<GameBelow>();
    wait();
    // The box is 800 x 600, halved by the scale of 2.
    EXPECT_EQ(inner.canvas_size(), (Vec2{400, 300}));
    // The layer begins at 50 and its scale turns the button's 20 into 30, which makes 80.
    EXPECT_EQ(button.canvas_rect().position(), (Vec2{80, 80}));
    // The point (85, 85) on the inner canvas, 5 inside the button, lies at 100 + 2 * 85 = 270 in
    // the window.
    click({100 + 2 * 85, 100 + 2 * 85});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(below.presses, 0);
    click({120, 120});
    EXPECT_EQ(below.presses, 1);
    // 120 in the window is 20 into the box, and 10 at the scale of 2.
    EXPECT_EQ(below.at, (Vec2{10, 10})) << "the game below hears of it on its own canvas";
    EXPECT_EQ(inner.to_window({85, 85}), (Vec2{270, 270}));
    EXPECT_EQ(view.to_window({85, 85}), (Vec2{85, 85}));

    button.cursor = Cursor::HAND;
    move({100 + 2 * 85, 100 + 2 * 85});
    EXPECT_EQ(view.cursor(), Cursor::HAND);
    box.cursor = Cursor::MOVE;
    // The pointer hasn't moved since the last answer, so the cursor can't be one remembered from
    // the last motion.
    EXPECT_EQ(view.cursor(), Cursor::MOVE) << "a cursor of its own comes first";
}

TEST_F(Mouse, TheWheelZoomsInAnInnerViewUnlessItStandsInAWindow) {
    root.add<ViewBox>().set_size({90, 90});
    // This inner view is inside a window, which keeps the wheel from the game as it does
    // elsewhere; the other one stands free, and its wheel goes through.
    make_window().add<ViewBox>();
    move({50, 50});
    turn_wheel(MouseButton::WHEEL_UP);
    EXPECT_EQ(game.presses, 1);
    move({200, 200});
    turn_wheel(MouseButton::WHEEL_UP);
    EXPECT_EQ(game.presses, 1);
}

} // namespace kt
