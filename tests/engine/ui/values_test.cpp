/*
 * Drives controls that hold a value, from check boxes to progress bars, and compares what they
 * then hold, show and signal. The Player fixture supplies the root they are added to and acts for
 * the user with clicks, drags, keys and pad buttons, while the tests also call setters as a
 * program would. Much of it is about which changes send a signal and how input is fitted to range
 * and step. The reading of written numbers is tested without a control.
 */
#include "engine/ui/box.h"
#include "engine/ui/check_box.h"
#include "engine/ui/number_box.h"
#include "engine/ui/option_list.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/slider.h"
#include "engine/ui/tab_bar.h"
#include "tests/engine/ui/player.h"

namespace kt {

using Values = Player;

TEST_F(Values, ProgramsSignalAsPlayersDo) {
    auto& column = root.add<Column>();
    column.set_size({300, 0});
    std::vector<std::string> heard;
    auto& box = column.add<CheckBox>("Show wrecks");
    box.toggled.connect(&root, [&](bool on) { heard.push_back(on ? "ticked" : "cleared"); });
    auto& tabs = column.add<TabBar>();
    tabs.add_tab("one"), tabs.add_tab("two");
    tabs.changed.connect(&root, [&](int tab) { heard.push_back("tab " + std::to_string(tab)); });

    box.set_on(true);
    // Sends nothing but does clear the box, which is why the click below is heard as "ticked" and
    // not "cleared".
    box.set_on_quietly(false);
    tabs.set_current(1);
    click(box);
    click(tabs.canvas_rect().position() + Vec2{5, 5});
    EXPECT_THAT(heard, testing::ElementsAre("ticked", "tab 1", "ticked", "tab 0"));
}

TEST_F(Values, ASliderIsPressedWhereItStandsToo) {
    auto& slider = root.add<Slider>(0, 1, 0.25);
    slider.set_size({300, 20});
    std::vector<double> chosen;
    slider.chosen.connect(&root, [&](double value) { chosen.push_back(value); });
    slider.set_value(0.51);
    EXPECT_THAT(chosen, testing::IsEmpty()) << "nobody has pressed it";
    // The press at 150 of 300 is reported as 0.5 though the slider already stands there; far
    // beyond the right end it gives 1.
    drag({150, 10}, {900, 300});
    slider.grab_focus();
    // Already at 1, the slider can't go further but reports the choice again; LEFT then takes one
    // step of 0.25.
    key(Key::RIGHT);
    key(Key::LEFT);
    EXPECT_THAT(chosen, testing::ElementsAre(0.5, 1, 1, 0.75));
}

TEST_F(Values, ASliderThatIsDisabledInMidDragLetsGo) {
    auto& slider = root.add<Slider>();
    slider.set_size({200, 20});
    move({50, 10});
    press();
    slider.set_disabled(true);
    // The release reaches a disabled slider, so the drag must have ended with set_disabled, or the
    // move below would still pull it.
    release();
    slider.set_disabled(false);
    const double value = slider.value();
    move({150, 10});
    EXPECT_EQ(slider.value(), value);
}

TEST_F(Values, AnOptionListThatClipsItsTextFitsANarrowColumn) {
    auto& list = root.add<OptionList>(std::vector<std::string>{"Wren", "A hull with a name far too long for a column"});
    const double whole = list.minimum_size().x;
    list.set_clip_text(true);
    EXPECT_GT(whole, 200);
    EXPECT_LT(list.minimum_size().x, 40);
}

TEST_F(Values, ATypedNumberCountsWithEnterOrWhenTheFocusGoes) {
    auto& box = root.add<NumberBox>(0, 100, 0.5);
    box.set_prefix("x ");
    // 12.3 goes to the nearest half, 12.5, while 500 and -4 go to the ends of the range. "ten" is
    // no number and leaves the box at 0, where the case before had put it.
    const struct {
        const char* typed;
        bool enter;
        double value;
        const char* shown;
    } cases[] = {{"12.3", true, 12.5, "x 12.5"},
                 {"500", false, 100, "x 100.0"},
                 {"-4", true, 0, "x 0.0"},
                 {"ten", true, 0, "x 0.0"}};
    for (const auto& c : cases) {
        box.field().grab_focus();
        type(c.typed);
        EXPECT_EQ(box.typed(), c.value) << "it can be known before it counts";
        if (c.enter)
            key(Key::ENTER);
        else
            click({900, 600});
        EXPECT_EQ(box.value(), c.value);
        EXPECT_EQ(box.field().text(), c.shown);
    }
}

TEST_F(Values, ANumberIsSteppedWithAPadWhileItIsEdited) {
    auto& list = root.add<Column>();
    auto& box = list.add<NumberBox>(0, 100, 5);
    auto& below = list.add<Button>("Buy");
    wait();
    pad(PadButton::UP); // from now on a pad is in use
    box.field().grab_focus();
    pad(PadButton::A);
    // From 0 that is 5, 10, 15 and back to 10. UP and DOWN step the number while the editing begun
    // with A lasts; after B, DOWN moves the focus instead.
    for (const PadButton step : {PadButton::UP, PadButton::UP, PadButton::UP, PadButton::DOWN}) pad(step);
    EXPECT_EQ(box.value(), 10);
    pad(PadButton::B);
    pad(PadButton::DOWN);
    EXPECT_EQ(box.value(), 10);
    EXPECT_TRUE(below.has_focus());
}

TEST_F(Values, ATypedNumberMayExceedTheRangeWhereThatIsAllowed) {
    auto& box = root.add<NumberBox>(1, 50);
    box.takes_more = true;
    const auto enter = [&](const char* number) {
        box.field().grab_focus();
        type(number);
        key(Key::ENTER);
        return box.value();
    };
    const auto step = [&](Key way) {
        box.field().grab_focus();
        key(way);
        return box.value();
    };
    EXPECT_EQ(enter("500"), 500);
    EXPECT_EQ(step(Key::UP), 500) << "a step goes no further, but it doesn't throw the number back either";
    EXPECT_EQ(step(Key::DOWN), 499);
    // Just the upper end is open; below the range a number still becomes 1.
    EXPECT_EQ(enter("-3"), 1);
    EXPECT_EQ(enter("50"), 50);
    EXPECT_EQ(step(Key::UP), 50);
}

TEST_F(Values, ANumberThatAButtonActsOnIsNeverTheLastOneInSecret) {
    auto& box = root.add<NumberBox>(1, 100);
    box.keeps_unread = true;
    box.set_prefix("runs ");
    box.set_value(100);
    int heard = 0;
    box.changed.connect(&root, [&](double) { ++heard; });
    wait();
    for (const char* left : {"", "1o"}) {
        box.field().grab_focus();
        // Removes the selected text, since typing an empty string would leave it standing.
        box.field().insert("");
        type(left);
        EXPECT_EQ(box.typed(), 0);
        click({900, 600});
        box.set_most(200); // what a window does when the stock changes
        // Neither losing the focus nor a new limit may put "runs 100" back over what couldn't be
        // read, and typed() says 0, which lies below the range.
        EXPECT_EQ(box.field().text(), left);
        EXPECT_EQ(box.typed(), 0);
    }
    box.set_most(100);
    box.field().grab_focus();
    EXPECT_EQ(box.field().selected(), "1o");
    key(Key::UP);
    EXPECT_EQ(box.typed(), 100);
    EXPECT_EQ(heard, 1) << "the button can be pressed again";
    key(Key::ENTER);
    EXPECT_EQ(box.field().text(), "runs 100");
}

TEST(Numbers, AreReadAsPeopleWriteThem) {
    constexpr double NONE = -1;
    // Where both signs occur, the last is the decimal one. A sign that repeats separates groups,
    // and the last group needs three digits, so "1,250,5" is refused.
    const struct {
        const char* written;
        // The flag of read_number chooses between these two. They differ for a single dot with
        // three digits after it: "1.250" is 1.25 as a price but 1250 units. It stays a decimal
        // point in "2573.665", with four digits before it, and in "2.125M", with a suffix.
        double price, units;
    } cases[] = {
        {"2.5", 2.5, 2.5},
        {"2,5", 2.5, 2.5},
        {",5", 0.5, 0.5},
        {"1.", 1, 1},
        {"0,125", 0.125, 0.125},
        {"1,250", 1250, 1250}, // as the game writes it
        {"1.250", 1.25, 1250},
        {"2573.665", 2573.665, 2573.665},
        {"1,250.5", 1250.5, 1250.5},
        {"1.250,50", 1250.5, 1250.5},
        {"1.250.000", 1.25e6, 1.25e6},
        {"12,50,000", 1.25e6, 1.25e6}, // in India
        {"1 250,5", 1250.5, 1250.5},
        {"1\u202F250", 1250, 1250},
        {"1'250", 1250, 1250},
        {"10k", 1e4, 1e4},
        {"2,5 M", 2.5e6, 2.5e6},
        {"2.125M", 2.125e6, 2.125e6},
        {"1,500k", 1.5e6, 1.5e6},
        {"1,250,5", NONE, NONE},
        {"1e5", NONE, NONE},
        {"-", NONE, NONE},
        {"", NONE, NONE},
    };
    for (const auto& c : cases) {
        EXPECT_DOUBLE_EQ(read_number(c.written, false).value_or(NONE), c.price) << c.written;
        EXPECT_DOUBLE_EQ(read_number(c.written, true).value_or(NONE), c.units) << c.written;
    }
}

TEST_F(Values, TwelveTabsFitANarrowPanel) {
    auto& bar = root.add<TabBar>();
    for (int i = 0; i < 12; ++i) bar.add_tab("sixteen letters" + std::to_string(i % 10));
    EXPECT_LE(bar.minimum_size().x, 364);
    bar.set_size({364, 24});
    bar.set_current(11);
    wait();
    EXPECT_TRUE(view.shows_text("sixteen letters1"));
    // The current tab shows its whole text and the others give way to it, so 300 of 364 still lies
    // on the last one.
    EXPECT_EQ(bar.tab_at({300, 10}), 11);
    int pressed_on = -1;
    bar.pointer_input.connect(&bar, [&](InputEvent& event) {
        if (event.is_press(MouseButton::RIGHT)) pressed_on = bar.tab_at(event.position);
    });
    click({300, 10}, MouseButton::RIGHT);
    EXPECT_EQ(pressed_on, 11);
    EXPECT_EQ(bar.current(), 11);
}

TEST_F(Values, AThinBarIsAsThinAsAsked) {
    auto& column = root.add<Column>(0);
    auto& bar = column.add<ProgressBar>();
    bar.set_custom_minimum({130, 5});
    bar.set_value(0.33333);
    wait();
    EXPECT_EQ(bar.size(), (Vec2{130, 5}));
    EXPECT_EQ(bar.value(), 0.333);
}

} // namespace kt
