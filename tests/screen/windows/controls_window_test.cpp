/*
 * Tests rebinding in the controls window, for keys and for a gamepad. A click on a slot makes the
 * window wait, the next input becomes the binding, and Controls::instance holds the result that
 * the tests read back. The cases cover how a binding is taken from another action, how waiting
 * ends, which inputs are refused, and that confirming with a pad stays possible.
 */
#include "engine/ui/button.h"
#include "screen/windows/controls_window.h"
#include "tests/screen/screen_test.h"

namespace kt {

class BindingsTest : public ScreenTest {
protected:
    // The window is open when a test body starts. After a restart it has to be opened again.
    BindingsTest() { open(); }
    void open() {
        key(Key::F11);
        run_for(0.1);
    }
    ControlsWindow& window() { return hud().window<ControlsWindow>(); }
    // The binding of an action, in its first or second place.
    Vec2 slot(std::string_view label, int number = 0) {
        // The height comes from the label's own text and the side from the window's right edge:
        // place 0 lies 350 left of it, place 1 lies 174 left.
        const double right = window().canvas_rect().right();
        for (const auto& text : app().view().texts())
            if (text.text == label) return {right - 350 + 176 * number, text.at.y - 4};
        ADD_FAILURE() << label << " isn't listed";
        return {};
    }
};

TEST_F(BindingsTest, AKeyIsTakenFromOneActionForAnother) {
    click(slot("Stop ship"));
    EXPECT_TRUE(shows("Waiting for a key for: Stop ship."));
    // F1 belonged to High slot 1. Binding it here leaves that action with no key, as one key can't
    // serve both.
    key(Key::F1);
    EXPECT_TRUE(shows("Taken off: High slot 1."));
    EXPECT_EQ(Controls::instance->key_events("stop").front().key, Key::F1);
    EXPECT_TRUE(Controls::instance->key_events("high_1").empty());

    restart();
    EXPECT_EQ(Controls::instance->key_events("stop").front().key, Key::F1);
    open();
    // A right click empties a slot. The reset below then has to bring back both defaults, Space
    // here and F1 for the slot that lost it.
    click(slot("Stop ship"), MouseButton::RIGHT);
    EXPECT_TRUE(Controls::instance->key_events("stop").empty());
    click(place_of("Reset all to defaults"));
    EXPECT_EQ(Controls::instance->key_events("stop").front().key, Key::SPACE);
    EXPECT_EQ(Controls::instance->key_events("high_1").front().key, Key::F1);
}

TEST_F(BindingsTest, WaitingEndsWithoutAKey) {
    const auto waits = [&] { return shows("Waiting for a key"); };
    click(slot("Stop ship"));
    ASSERT_TRUE(waits());
    click(slot("Stop ship"));
    EXPECT_FALSE(waits()) << "by a second press";
    click(slot("Stop ship"));
    click({5, 700});
    EXPECT_FALSE(waits()) << "by a click elsewhere";
    // A click on another slot moves the waiting there instead of ending it.
    click(slot("Approach"));
    click(slot("Stop ship"));
    EXPECT_TRUE(shows("Waiting for a key for: Stop ship.")) << "one slot after the other";
    window().close();
    step();
    open();
    EXPECT_FALSE(waits()) << "by closing the window";

    click(slot("Approach"));
    // F12 is refused but the waiting goes on, which is why Ctrl can be bound next without another
    // click.
    key(Key::F12);
    EXPECT_TRUE(shows("That key always opens the developer console."));
    key(Key::CTRL);
    EXPECT_EQ(Controls::instance->key_events("approach").front().key, Key::CTRL) << "a modifier alone";
    click(slot("Approach"));
    // While a slot waits, Escape is a key like the others: it is bound and must not close the
    // window.
    key(Key::ESCAPE);
    EXPECT_EQ(Controls::instance->key_events("approach").front().key, Key::ESCAPE);
    EXPECT_TRUE(window().visible());
}

TEST_F(BindingsTest, ASticksWayIsBoundOnceItIsPushedFar) {
    window().set_tab(true);
    run_for(0.1);
    EXPECT_TRUE(shows("in windows: left")) << "who swaps Orbit and Dock swaps left and right there";
    const std::string action(Controls::PAD_ACTIONS[2].name), label(Controls::PAD_ACTIONS[2].text);
    click(slot(label, 1));
    ASSERT_TRUE(shows("Waiting for a button for:"));
    // Half way is too little to bind, so a stick that is slightly off centre can't take the slot.
    // At 0.9 the push counts, and the binding stores the direction as 1, not the measured value.
    InputEvent push{.kind = InputKind::PAD_AXIS, .axis = PadAxis::LEFT_Y, .value = 0.5};
    app().send(push);
    step();
    EXPECT_NE(Controls::instance->pad_events(action).front().axis, PadAxis::LEFT_Y);
    push.value = 0.9;
    app().send(push);
    step();
    EXPECT_EQ(Controls::instance->pad_events(action).front(),
              (ActionEvent{.kind = InputKind::PAD_AXIS, .axis = PadAxis::LEFT_Y, .value = 1}));
}

TEST_F(BindingsTest, APadIsToldToCancelOnlyWhereItCan) {
    for (const bool pad : {false, true}) {
        window().set_tab(pad);
        Gamepad::active = true;
        run_for(0.1);
        const Vec2 place = pad ? slot("Action menu / slot 4", 1) : slot("Stop ship");
        // Calls the button's handler directly, so that no mouse click comes between setting the
        // pad active and reading the hint.
        app().view().control_at(place)->as<Button>()->pressed();
        EXPECT_TRUE(shows("Waiting for a"));
        EXPECT_EQ(shows("again to cancel"), !pad) << "any button would be the new binding";
    }
}

TEST_F(BindingsTest, APadIsNeverLeftWithoutAButtonThatConfirms) {
    window().set_tab(true);
    run_for(0.1);
    const auto row = [&](std::string_view action) { return slot(Controls::display_name(action), 1); };
    click(row("gp_confirm"), MouseButton::RIGHT);
    EXPECT_TRUE(shows("\"Confirm\" always needs a button."));
    // A is the button that confirms, so giving it to Back would leave Confirm empty. The attempt
    // is refused and both keep what they had.
    click(row("gp_back"));
    pad(PadButton::A);
    EXPECT_EQ(Controls::instance->pad_events("gp_confirm").front().pad_button, PadButton::A);
    EXPECT_EQ(Controls::instance->pad_events("gp_back").front().pad_button, PadButton::B);

    // Once Confirm has moved to B, A is free for Back. In this order a swap works without a moment
    // in which nothing confirms.
    click(row("gp_confirm"));
    pad(PadButton::B);
    click(row("gp_back"));
    pad(PadButton::A);
    EXPECT_EQ(Controls::instance->pad_events("gp_confirm").front().pad_button, PadButton::B)
        << "both have changed places";
    EXPECT_EQ(Controls::instance->pad_events("gp_back").front().pad_button, PadButton::A);
}

} // namespace kt
