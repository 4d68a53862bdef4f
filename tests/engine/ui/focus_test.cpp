/*
 * Moves the keyboard focus through pages and small layouts and checks where it arrives. One test
 * walks the whole gallery page like a graph, and the others build just the few controls that a
 * single rule needs, give one of them the focus and push keys. A wait after building lays the
 * controls out, for the moves go by where they stand on the screen. Some tests also look at who
 * gets a key that the focus doesn't use, and at what a click does to the focus.
 */
#include <set>

#include "gallery/interface_page.h"
#include "tests/engine/ui/player.h"

namespace kt {

class Focus : public Player {};

// Goes through the tree from the top and leaves out a hidden control with all below it. One that
// is disabled or takes no focus by keys is left out alone, and its children are still looked at.
static void collect(const Control& control, std::vector<Control*>& found) {
    for (Control* child : control.controls()) {
        if (!child->visible()) continue;
        if (child->focus_mode == FocusMode::ALL && !child->disabled()) found.push_back(child);
        collect(*child, found);
    }
}

// Every kind of control answers the moves itself as long as it can use them, then lets the focus go on.
TEST_F(Focus, ReachesEveryControlByMovesAlone) {
    InterfacePage page(root);
    wait();
    std::vector<Control*> all;
    collect(root, all);
    // Keeps an empty or half-built page from passing, and makes front() below valid.
    ASSERT_GT(all.size(), 40u);
    std::set<Control*> reached{all.front()};
    // Controls whose four ways are still to be tried. One enters only when it is reached for the
    // first time, so the search must end.
    std::vector<Control*> open{all.front()};
    while (!open.empty()) {
        Control* from = open.back();
        open.pop_back();
        for (const Key way : {Key::LEFT, Key::RIGHT, Key::UP, Key::DOWN}) {
            // The push before may have led away, so each way starts from the same control again.
            from->grab_focus();
            ASSERT_TRUE(from->has_focus());
            // A control may use some pushes itself, as a slider does with its value, so it gets up
            // to 14 before it has to let go. One that keeps the focus throughout adds nothing new.
            for (int push = 0; push < 14 && from->has_focus(); ++push) key(way);
            Control* now = view.focused();
            ASSERT_NE(now, nullptr);
            if (reached.insert(now).second) open.push_back(now);
        }
    }
    for (const Control* control : all) {
        const auto* button = dynamic_cast<const Button*>(control);
        // A failure names the control by its text or else its type, and by its place, since the
        // page has many alike.
        EXPECT_TRUE(reached.contains(const_cast<Control*>(control)))
            << (button ? button->text() : typeid(*control).name()) << " at " << control->canvas_rect().x << ", "
            << control->canvas_rect().y;
    }
}

TEST_F(Focus, KeysBelongToTheGameWhileNothingHasTheFocus) {
    class Listener : public Node {
    public:
        Listener() { listen(InputStage::GAME); }
        int keys = 0;

    protected:
        // Counts presses only, not releases, and only those that are left over by the controls.
        void input(InputEvent& event, InputStage) override { keys += event.kind == InputKind::KEY && event.pressed; }
    };
    auto& game = view.add<Listener>();
    auto& row = root.add<Row>();
    int presses = 0;
    for (const char* text : {"one", "two"}) row.add<Button>(text).pressed.connect(&row, [&] { ++presses; });
    Control &one = *row.controls()[0], &two = *row.controls()[1];
    wait();
    for (const Key each : {Key::SPACE, Key::TAB, Key::ENTER, Key::UP}) key(each);
    // Without a focus even TAB, ENTER and UP, which could move or press something, go to the game.
    EXPECT_EQ(game.keys, 4);
    one.grab_focus();
    key(Key::TAB);
    EXPECT_TRUE(two.has_focus());
    key(Key::TAB, true);
    EXPECT_TRUE(one.has_focus());
    key(Key::SPACE);
    EXPECT_EQ(presses, 1);
    // Sent as an action instead of a key, in two halves, press and release; together they press
    // the button once.
    for (const bool pressed : {true, false}) // as the pad layer does
        app.send({.kind = InputKind::ACTION, .device = -1, .pressed = pressed, .text = "ui_accept"});
    wait();
    EXPECT_EQ(presses, 2);
    key(Key::UP);
    EXPECT_TRUE(one.has_focus());
    // The count is still 4, so TAB, SPACE and the useless UP were all used up by the interface.
    EXPECT_EQ(game.keys, 4) << "a move that leads nowhere doesn't steer the ship";
    key(Key::ESCAPE);
    EXPECT_EQ(game.keys, 5) << "nobody used it";

    // A control that is focused by clicks only doesn't take part in the round, so TAB is passed on
    // to the game.
    one.focus_mode = FocusMode::CLICK;
    key(Key::TAB);
    EXPECT_EQ(game.keys, 6) << "somebody who clicked a text wants the next target";
    one.focus_mode = FocusMode::ALL;

    // Points the way right back to the control itself, which must beat the button that really
    // stands there.
    one.set_neighbor(Direction::RIGHT, &one);
    key(Key::RIGHT);
    EXPECT_TRUE(one.has_focus()) << "a declared neighbour wins";
    one.hide();
    // Hiding the control drops the focus; it isn't handed to a neighbour.
    EXPECT_EQ(view.focused(), nullptr);
    two.grab_focus();
    click({900, 600});
    EXPECT_EQ(view.focused(), nullptr) << "a press elsewhere ends it";
    two.grab_focus();
    one.show();
    one.set_disabled(true);
    // The press takes the focus from the other button, though the disabled one can't have it.
    click(one);
    EXPECT_EQ(view.focused(), nullptr) << "and what is disabled takes none";
}

TEST_F(Focus, GoesFromACardToTheButtonsInItAndBack) {
    std::vector<Control*> cards, buttons;
    for (int i = 0; i < 2; ++i) {
        auto& card = root.add<Control>();
        // The first card covers 0 to 200 and the second 210 to 410, each with a button near its
        // right edge, from 150 to 195 within the card.
        card.set_offsets(210 * i, 0, 210 * i + 200, 100);
        card.focus_mode = FocusMode::ALL;
        auto& button = card.add<Button>("Sell");
        button.set_offsets(150, 60, 195, 90);
        cards.push_back(&card);
        buttons.push_back(&button);
    }
    wait();
    cards[0]->grab_focus();
    for (Control* next : {buttons[0], cards[1], buttons[1]}) {
        key(Key::RIGHT);
        EXPECT_EQ(view.focused(), next);
    }
    // Going back is no mirror of going there: from the second card the focus goes to the first
    // card, not to the button in it, although that is nearer.
    for (Control* next : {cards[1], cards[0]}) {
        key(Key::LEFT);
        EXPECT_EQ(view.focused(), next);
    }
}

TEST_F(Focus, StaysInItsWindow) {
    auto& window = root.add<Panel>();
    window.set_offsets(0, 0, 600, 200);
    // The second name uses the column that the first has just added, which works because names in
    // one declaration are set up from left to right.
    auto &top = window.add<Column>().add<Button>("top"), &end = window.controls()[0]->add<Row>().add<Button>("end");
    root.add<Button>("below").set_position({0, 300});
    end.align = Align::END;
    wait();
    top.grab_focus();
    // The second push finds nothing further down in the window and must not leave it for the
    // button at 300.
    for (int i = 0; i < 2; ++i) {
        key(Key::DOWN);
        EXPECT_TRUE(end.has_focus());
    }
}

TEST_F(Focus, FollowsItsColumnBeforeTheOneBeside) {
    auto& halves = root.add<Row>();
    halves.set_size({600, 400});
    auto &left = halves.add<Column>(), &right = halves.add<Column>();
    // Nine buttons fill the left column, so some stand nearer below the origin than the one at the
    // far end of its own column.
    for (int i = 0; i < 9; ++i) left.add<Button>("look");
    auto& origin = right.add<Button>("The last of many origins");
    // Takes up the free height and so pushes the next button to the foot.
    right.add<Spacer>();
    auto& begin = right.add<Button>("Begin");
    begin.align = Align::END;
    wait();
    origin.grab_focus();
    key(Key::DOWN);
    EXPECT_TRUE(begin.has_focus());
    key(Key::LEFT);
    EXPECT_TRUE(view.focused()->is_inside(left));
}

TEST_F(Focus, MeetsWhatCostsOnlyOnPurpose) {
    auto& column = root.add<Column>();
    auto& origin = column.add<Button>("The last of many origins");
    origin.align = Align::BEGIN;
    // The gap of 300 makes the button that costs something the nearest one below the origin.
    auto& foot = column.add<Row>(300);
    auto &quit = foot.add<Button>("Quit"), &begin = foot.add<Button>("Begin");
    quit.costs = true;
    wait();
    origin.grab_focus();
    key(Key::DOWN);
    EXPECT_TRUE(begin.has_focus()) << "which is further away";
    // A move along the row straight to it counts as purpose; only the move down from another row
    // avoids it.
    key(Key::LEFT);
    EXPECT_TRUE(quit.has_focus());
    begin.hide();
    origin.grab_focus();
    key(Key::DOWN);
    EXPECT_TRUE(quit.has_focus()) << "there is no other way to it";
}

TEST_F(Focus, FindsNothingBesideARowInTheRowsAboveIt) {
    auto& window = root.add<Column>();
    window.set_size({600, 400});
    auto &head = window.add<Row>(), &foot = window.add<Row>();
    head.add<Spacer>();
    auto &close = head.add<Button>("X"), &sell = foot.add<Button>("Sell");
    wait();
    sell.grab_focus();
    key(Key::RIGHT);
    // The button at the top stands further right, but in another row, so the move to the right
    // finds nothing. The move up finds it even though it is far to the side.
    EXPECT_TRUE(sell.has_focus());
    key(Key::UP);
    EXPECT_TRUE(close.has_focus());
}

TEST_F(Focus, PassesByWhatHasFaded) {
    auto& row = root.add<Row>();
    auto &one = row.add<Button>("one"), &faded = row.add<Button>("faded"), &two = row.add<Button>("two");
    faded.set_opacity(0);
    wait();
    one.grab_focus();
    key(Key::RIGHT);
    EXPECT_TRUE(two.has_focus());
    faded.pressed.connect(&faded, [] { ADD_FAILURE() << "nor does a press meet it"; });
    // Clicks where the faded button stands; if it were pressed, its listener would fail the test.
    click(faded);
}

TEST_F(Focus, PassesByWhatAnotherWindowCovers) {
    auto& left = root.add<Button>("left");
    auto& below = root.add<Button>("below");
    below.set_position({300, 0});
    // Added after the button, so it lies over it: the window covers 200 to 500, and the button
    // begins at 300.
    auto& window = root.add<Panel>();
    window.set_offsets(200, 0, 500, 200);
    auto& right = root.add<Button>("right");
    right.set_position({600, 0});
    wait();
    left.grab_focus();
    key(Key::RIGHT);
    EXPECT_TRUE(right.has_focus());
    // The round goes from the last to the first and then on to the last again, so TAB leaves out
    // the covered button as well.
    key(Key::TAB);
    EXPECT_TRUE(left.has_focus());
    key(Key::TAB);
    EXPECT_TRUE(right.has_focus());
    window.hide();
    key(Key::LEFT);
    EXPECT_TRUE(below.has_focus());
}

TEST_F(Focus, AButtonThatTakesNoneEndsTheTypingButForCommands) {
    auto& row = root.add<Row>();
    auto& line = row.add<TextField>();
    // Makes the field keep its focus when a button that takes none is clicked, so both halves of
    // the word end up in it.
    line.keeps_keys = true;
    auto& beside = row.add<Button>("Beside");
    auto& amount = row.add<NumberBox>(1, 100);
    auto& give = row.add<Button>("Give");
    give.focus_mode = FocusMode::NONE;
    double given = 0;
    // Reads the number at the moment of the press, so what was typed must have been taken over
    // before the signal comes.
    give.pressed.connect(&root, [&] { given = amount.value(); });
    wait();
    line.grab_focus();
    type("mon");
    click(give);
    type("ey");
    EXPECT_EQ(line.text(), "money");
    amount.field().grab_focus();
    type("25");
    click(give);
    EXPECT_EQ(given, 25) << "a number that is still being typed counts";
    EXPECT_EQ(view.focused(), nullptr) << "the next keys are the game's";
    beside.grab_focus();
    click(give);
    // A button is no typing that could end, so it keeps the focus.
    EXPECT_TRUE(beside.has_focus());
    click({900, 600});
    EXPECT_EQ(view.focused(), nullptr) << "empty ground takes it";
}

TEST_F(Focus, IsScrolledIntoView) {
    auto& scroll = root.add<Scroll>();
    scroll.set_size({200, 100});
    scroll.follows_focus = true;
    auto& list = scroll.add<Column>();
    int pressed = 0;
    for (int i = 0; i < 20; ++i) list.add<Button>("row").pressed.connect(&root, [&] { ++pressed; });
    wait();
    list.controls()[0]->grab_focus();
    for (int i = 0; i < 12; ++i) key(Key::DOWN);
    EXPECT_TRUE(list.controls()[12]->has_focus());
    const Rect row = list.controls()[12]->canvas_rect();
    EXPECT_GE(row.y, 0);
    // Half a pixel is allowed for rounding at the lower edge.
    EXPECT_LE(row.bottom(), 100.5);

    move(row.center()); // where a pad clicks, and each next row arrives
    // No wait in between: each move must have scrolled the next row under the resting pointer
    // before the next press, or that press would hit the row before or none.
    for (int i = 0; i < 3; ++i) press(), release(), key(Key::DOWN);
    EXPECT_EQ(pressed, 3) << "quick hands lose nothing";

    list.controls()[19]->grab_focus();
    wait();
    turn_wheel(MouseButton::WHEEL_UP, 30);
    // Adding a row lays the list out anew. That must not bring the focused row back into view,
    // since the wheel was turned after the focus had moved.
    list.add<Button>("one more");
    wait();
    EXPECT_EQ(scroll.scroll().y, 0) << "whoever scrolls last decides";
}

} // namespace kt
