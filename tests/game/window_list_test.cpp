/*
 * Goes through the window table in a running game and checks that a window opens from the bar or
 * by its key, lies within the screen and closes again. Two lookups start from a WindowRow:
 * in_bar() finds the bar entry that belongs to the row's panel, and is_open() asks that panel
 * whether it is shown. Input goes in as key presses, drags and bar entries, with some game time
 * after opening.
 */
#include "hud/window_list.h"

#include "hud/window_bar.h"
#include "tests/game/game_test.h"
#include "windows/inventory_window.h"

namespace kt {

class WindowListTest : public GameTest {
protected:
    // Compares the panel as well as the name, so an entry of the same name for another panel is
    // not taken. The pointer leads into _entries and is good only until the next call, which
    // refills it.
    const WindowBarEntry* in_bar(const WindowRow& row) {
        _entries = hud().winbar->_entries();
        const Control* panel = hud().panel_of(row);
        const auto entry = std::ranges::find_if(
            _entries, [&](const WindowBarEntry& entry) { return entry.name == row.name && entry.win == panel; });
        return entry == _entries.end() ? nullptr : &*entry;
    }
    bool is_open(const WindowRow& row) {
        const Control* panel = hud().panel_of(row);
        return panel && panel->shown();
    }

private:
    std::vector<WindowBarEntry> _entries;
};

TEST_F(WindowListTest, EveryWindowOpensFromTheBarAndClosesWithEscape) {
    for (const bool docked : {true, false}) {
        if (!docked) undock();
        for (const WindowRow& row : window_list()) {
            if (row.name.empty() || row.is_on || (row.listed && !row.listed(hud()))) continue;
            key(Key::ESCAPE);
            const WindowBarEntry* entry = in_bar(row);
            ASSERT_TRUE(entry) << row.title;
            if (!is_open(row)) entry->open();
            run_for(0.3);
            EXPECT_TRUE(is_open(row)) << row.title;
            EXPECT_TRUE(in_bar(row)) << row.title;
            const Rect area = hud().panel_of(row)->rect();
            EXPECT_EQ(hud().own_rect().intersection(area), area) << row.title << " reaches over the edge";
            key(Key::ESCAPE);
            // The row titled STATION is the exception: Escape must leave it open.
            EXPECT_EQ(is_open(row), row.title == "STATION") << row.title;
        }
    }
}

TEST_F(WindowListTest, EveryKeyOfAWindowOpensAndClosesIt) {
    undock();
    for (const WindowRow& row : window_list()) {
        if (row.action.empty()) continue;
        EXPECT_TRUE(Controls::definition(row.action)) << row.title;
        // One key does both: the first press must open the window and the second close it.
        for (const bool open : {true, false}) {
            const auto bound = Controls::instance->key_events(row.action);
            ASSERT_FALSE(bound.empty()) << row.title;
            key(bound.front().key);
            run_for(0.1);
            EXPECT_EQ(is_open(row), open) << row.title;
        }
    }
}

// Docking makes it wider.
TEST_F(WindowListTest, AMovedInventoryStaysOnTheScreenWhenItGrows) {
    undock();
    auto& window = hud().window<InventoryWindow>();
    window.open();
    run_for(0.3);
    const Vec2 title = window.position() + Vec2(40, 15);
    drag(title, title + Vec2(400, 0)); // to the edge
    ASSERT_TRUE(hud().placed("inventory"));
    dock();
    run_for(0.5);
    EXPECT_EQ(hud().own_rect().intersection(window.rect()), window.rect());
}

} // namespace kt
