/*
 * Drives the windows that the bar lists through the ways a player reaches them: a press in the
 * bar, a key, a pad, and a drag with the mouse. The fixture walks the window list once docked and
 * once in space and hands each listed row to a check, with the other windows closed first. Single
 * tests then cover what the walk leaves out: a window with nothing in it, a press held across
 * undocking, a row that is a switch, and the place and size a window keeps.
 */
#include "screen/window_list.h"

#include "engine/ui/button.h"
#include "screen/hud/dps_meter.h"
#include "screen/windows/compare_window.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/station_panel.h"
#include "tests/screen/pad/pad_test.h"

namespace kt {

class WindowListTest : public PadTest {
protected:
    // Each window that the bar lists, docked and then in space.
    void for_each_window(const std::function<void(const WindowRow& row)>& look) {
        // The tests begin docked, so the docked pass has to come first; after the walk the ship is
        // left in space.
        for (const bool docked : {true, false}) {
            if (!docked) undock();
            for (const WindowRow& row : window_list()) {
                // Whether a row is listed depends on the state of the HUD, so it is asked anew in
                // each pass. Rows with is_on are skipped, as they switch something on and off.
                if (row.is_on || !row.is_listed(hud())) continue;
                SCOPED_TRACE(strf("%s%s", row.title, docked ? ", docked" : ", in space"));
                hud().close_windows();
                settle();
                look(row);
            }
        }
    }
    bool is_open(const WindowRow& row) {
        const Window* window = hud().made(row);
        return window && window->shown();
    }
    // Turns the bar to its top, then looks down its middle line in steps of 5 for a button with
    // exactly this text, and turns the wheel one notch further after each failed pass. It clicks
    // the first match and returns; after 30 passes without one the test fails.
    void click_in_bar(std::string_view name) {
        const Rect bar = hud().window_bar->panel->canvas_rect();
        move(bar.center());
        turn_wheel(MouseButton::WHEEL_UP, 30);
        for (int i = 0; i < 30; ++i) {
            for (double y = bar.y; y < bar.bottom(); y += 5) {
                const Control* at = view().control_at({bar.center().x, y});
                const auto* button = at ? at->as<Button>() : nullptr;
                if (button && button->text() == name) return click({bar.center().x, y});
            }
            // The pointer goes back over the bar so that the wheel turns the bar and nothing else.
            move(bar.center());
            turn_wheel(MouseButton::WHEEL_DOWN);
        }
        ADD_FAILURE() << name << " isn't in the bar";
    }
};

TEST_F(WindowListTest, EveryWindowOpensInTheBarAndClosesInItsTitle) {
    for_each_window([&](const WindowRow& row) {
        if (!is_open(row)) click_in_bar(row.name);
        for (const std::string_view partner : row.beside) EXPECT_TRUE(window_row(partner)) << partner;
        // Inside the lambda an ASSERT leaves just this row; the walk goes on with the next one.
        ASSERT_TRUE(is_open(row));
        const Window& window = *hud().made(row);
        // The intersection equals the window's own rectangle only when the window lies wholly
        // inside. With a HUD 1000 wide, a window from 900 to 1100 would be cut to 900 to 1000 and
        // differ.
        EXPECT_EQ(hud().own_rect().intersection(window.rect()), window.rect()) << "it reaches over the edge";
        if (row.stays) return;
        click(place_of(" X ", &window));
        EXPECT_FALSE(is_open(row));
    });
}

TEST_F(WindowListTest, AnEmptiedComparisonIsMinimizedAndRestoredInTheBar) {
    auto& comparison = hud().window<CompareWindow>();
    comparison.open(); // the list has it only with something to compare
    settle();
    // The window starts open with nothing to compare, so the first press has to hide it and the
    // second has to bring it back, which needs its row to stay listed meanwhile.
    for (const bool open : {false, true}) {
        click_in_bar("COMPARE");
        EXPECT_EQ(comparison.shown(), open);
    }
}

TEST_F(WindowListTest, APressThatBeganAtTheStationOpensNoneOfItsWindowsInSpace) {
    click(place_of("Station", hud().window_bar->panel)); // and minimizes it
    // The pointer still rests on the Station button. Press and release are sent apart so that
    // undocking falls between them, and the release must not count as a press in space.
    press();
    undock();
    release();
    settle();
    EXPECT_FALSE(hud().window<StationPanel>().shown());
}

TEST_F(WindowListTest, EveryWindowFitsAHandheldWithLargeText) {
    view().set_scale(1.3);
    for_each_window([&](const WindowRow& row) {
        Window& window = hud().window(row);
        window.open();
        settle();
        EXPECT_EQ(hud().own_rect().intersection(window.rect()), window.rect());
    });
}

TEST_F(WindowListTest, EveryKeyOfAWindowOpensItAndEscapeClosesIt) {
    for_each_window([&](const WindowRow& row) {
        // A row without a key has nothing to test, so its window is merely opened.
        if (row.action.empty()) return hud().window(row).open();
        ASSERT_TRUE(Controls::definition(row.action));
        const auto bound = Controls::instance->key_events(row.action);
        ASSERT_FALSE(bound.empty());
        // All windows were closed before this row, so the key opens, closes and opens again. The
        // third press leaves the window open for Escape to close.
        for (const bool open : {true, false, true}) {
            key(bound.front().key);
            EXPECT_EQ(is_open(row), open);
        }
        key(Key::ESCAPE);
        EXPECT_FALSE(is_open(row));
    });
}

TEST_F(WindowListTest, APadOpensAndClosesEveryWindow) {
    for_each_window([&](const WindowRow& row) {
        if (row.stays) return; // open all the time
        take_pad();
        choose_from_start("Windows...");
        press_on(row.name);
        EXPECT_TRUE(is_open(row));
        pad(PadButton::B);
        settle();
        EXPECT_FALSE(is_open(row));
    });
}

TEST_F(WindowListTest, TheBarSwitchesTheDamageMeterOnAndOff) {
    undock();
    for (const bool on : {true, false}) {
        click_in_bar("DPS meter");
        EXPECT_EQ(hud().dps_meter->enabled, on);
    }
}

// Docking makes it wider.
TEST_F(WindowListTest, AMovedInventoryStaysAsItWasLeft) {
    // Opens the window and gives it half a second to take its final rectangle before that is read.
    const auto opened = [&]() -> Window& {
        auto& window = hud().window<InventoryWindow>();
        window.open();
        run_for(0.5);
        return window;
    };
    undock();
    const Vec2 title = opened().position() + Vec2(40, 15);
    drag(title, title + Vec2(400, 0)); // to the edge
    const Rect put = opened().rect();
    dock();
    const Rect wide = opened().rect();
    EXPECT_GT(wide.w, put.w);
    EXPECT_EQ(hud().own_rect().intersection(wide), wide);
    restart();
    // The docked place outlives a restart, and the place in space is kept apart from it: after
    // undocking the narrower rectangle from before is back.
    EXPECT_EQ(opened().rect(), wide);
    undock();
    EXPECT_EQ(opened().rect(), put);

    // Two units inside the left border, where a drag resizes. Pulling it 50 to the left adds 50 to
    // the width.
    const Vec2 edge = opened().position() + Vec2(2, 200);
    drag(edge, edge - Vec2(50, 0));
    const Rect sized = opened().rect();
    EXPECT_EQ(sized.w, put.w + 50);
    dock();
    run_for(0.5);
    undock();
    run_for(0.5);
    // Reads the existing window without calling opened(), since that would open it again and hide
    // a failure to restore the size by itself.
    EXPECT_EQ(hud().made<InventoryWindow>()->rect(), sized) << "while it stayed open";
}

} // namespace kt
