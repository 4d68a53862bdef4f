/*
 * Plays a user of a list with three columns: rows are filled in, the pointer, a finger or keys are
 * sent through the view, and the signals of the list are written down as words with the key of the
 * row. The tests compare those words in order, since the order of selecting, pressing and
 * activating is part of what the list promises. Positions come from the list's own row rectangles,
 * so they can be asked only after a wait has laid the rows out.
 */
#include "engine/ui/column_list.h"
#include "tests/engine/ui/player.h"

namespace kt {

using testing::ElementsAre;

class ColumnListTest : public Player {
protected:
    // Built from the root of the base class, which is complete before the members here are.
    ColumnList& list = root.add<ColumnList>(3);
    std::vector<std::string> heard;

    ColumnListTest() {
        list.set_size({380, 200});
        // The first column has only a least width, while the other two share what remains as 3 to
        // 2.
        list.set_column(0, {.title = "Distance", .least = 78});
        list.set_column(1, {.title = "Name", .expand = 3, .clips = true});
        list.set_column(2, {.title = "Type", .expand = 2, .clips = true});
        list.row_selected.connect(&root, [this](ListRow& row) { heard.push_back("selected " + row.key); });
        list.row_activated.connect(&root, [this](ListRow& row) { heard.push_back("activated " + row.key); });
    }
    // Adds to the rows already there, with keys that start at 0 again, so a refill needs a clear()
    // first. The third column stays empty.
    void fill(int rows) {
        for (int i = 0; i < rows; ++i) {
            ListRow& row = list.add_row();
            row.key = std::to_string(i);
            row.set_text(0, std::to_string(i) + " km");
            row.set_text(1, "Asteroid with a long name that has no room here");
        }
        wait();
    }
    // Counts top rows only; the rows of a branch are not among them.
    Vec2 middle(int row) { return list.row_rect(*list.rows()[row]).center(); }
};

TEST_F(ColumnListTest, SharesItsWidthAmongTheColumns) {
    fill(1);
    std::vector<double> starts;
    // Differences between the headings are compared rather than places, so an inset common to all
    // of them doesn't matter.
    for (const auto& text : view.texts())
        if (text.text == "Distance" || text.text == "Name" || text.text == "Type") starts.push_back(text.at.x);
    ASSERT_EQ(starts.size(), 3u);
    EXPECT_NEAR(starts[1] - starts[0], 78, 0.5);
    // 380 less 78 leaves 302, and the second column gets 3 of 5 parts of it, 181.2.
    EXPECT_NEAR(starts[2] - starts[1], (380 - 78) * 0.6, 0.5);
}

TEST_F(ColumnListTest, ACutCellKeepsWhatStandsBehindItsDot) {
    // The third column gets 2 of 5 parts of 302, about 120.8, too little for either text. The one
    // with a dot loses its front, the one without loses its end.
    list.add_row().set_text(2, "Combat Site · Level 2");
    list.add_row().set_text(2, "Ship Electroencephalographers");
    wait();
    EXPECT_TRUE(view.shows_text("…Level 2"));
    EXPECT_TRUE(view.shows_text("Ship Elec"));
}

TEST_F(ColumnListTest, TellsInFullWhatItCuts) {
    fill(1);
    move(middle(0));
    wait(1);
    EXPECT_EQ(view.tooltip(), "Asteroid with a long name that has no room here");
    // Near the corner lies the short distance, which is not cut and so has nothing to tell.
    move(list.row_rect(*list.rows()[0]).position() + Vec2(5));
    wait(1);
    EXPECT_EQ(view.tooltip(), "");
}

TEST_F(ColumnListTest, ARowIsSelectedBeforeItsPressIsHeard) {
    fill(5);
    list.row_pressed.connect(&root, [&](ListRow& row, const Vec2& at, MouseButton button) {
        EXPECT_EQ(list.selected(), &row);
        EXPECT_EQ(list.row_at(at), &row);
        heard.push_back(button == MouseButton::RIGHT ? "menu of " + row.key : "press");
    });
    click(middle(2), MouseButton::RIGHT);
    EXPECT_THAT(heard, ElementsAre("selected 2", "menu of 2"));
    heard.clear();
    move(middle(3));
    press(), release(), press(), release();
    // The second press finds the row selected already, so "selected" comes once, and the
    // activation follows both presses.
    EXPECT_THAT(heard, ElementsAre("selected 3", "press", "press", "activated 3"));
}

TEST_F(ColumnListTest, ADoubleClickIsForOneThingAlsoWhereTheListSortsItself) {
    fill(3);
    const auto rename = [&](int row, const char* key) { list.rows()[row]->key = key; };
    move(middle(0));
    press(), release();
    // Swaps the keys as a list does that sorts itself upon a click: the row at the top now stands
    // for another thing.
    rename(0, "1"), rename(1, "0");
    list.select(list.rows()[1].get());
    press(), release();
    // Both words come from the first press and from select(). The second press falls on the same
    // place but on another thing, so it neither selects nor activates.
    EXPECT_THAT(heard, ElementsAre("selected 0", "selected 0"));

    finger = true;
    heard.clear();
    for (const int row : {0, 1, 2}) move(middle(row)), press(), release();
    EXPECT_THAT(heard, ElementsAre("selected 1", "selected 0", "selected 2")) << "rows are nearer than two taps may be";
}

TEST_F(ColumnListTest, AFingerSelectsWhereItIsLiftedWithoutHavingMoved) {
    fill(30);
    finger = true;
    move(middle(1));
    press();
    EXPECT_FALSE(list.selected()) << "it may have come to scroll";
    release();
    EXPECT_EQ(list.selected(), list.rows()[1].get());
    // Up the list and across it: the first way scrolls by 60, the second by nothing, and neither
    // selects where the finger is lifted.
    for (const Vec2 way : {Vec2(0, -60), Vec2(60, 0)}) {
        drag(middle(4), middle(4) + way);
        EXPECT_EQ(list.selected(), list.rows()[1].get());
    }
    EXPECT_EQ(list.bar().value(), 60);
}

TEST_F(ColumnListTest, ListenersMayRemoveTheRowsTheyHearOf) {
    fill(5);
    // The fixture's listener was connected first and still writes its word. After this one the row
    // is gone, so the press must not be passed on with it.
    list.row_selected.connect(&root, [&](ListRow&) { list.clear(); });
    list.row_pressed.connect(&root, [&](ListRow&, const Vec2&, MouseButton) { heard.push_back("never"); });
    click(middle(1));
    EXPECT_THAT(heard, ElementsAre("selected 1"));
    EXPECT_EQ(list.selected(), nullptr);
    EXPECT_TRUE(list.rows().empty());
}

TEST_F(ColumnListTest, ScrollAndSelectionSurviveARefresh) {
    fill(80);
    list.scroll_to(*list.rows()[60]);
    list.select(list.rows()[58].get());
    const double scroll = list.bar().value();
    EXPECT_GT(scroll, 500);
    list.rows()[58]->set_text(0, "1 m");
    list.rows().back()->remove();
    wait();
    EXPECT_EQ(list.bar().value(), scroll);
    EXPECT_EQ(list.selected()->text(0), "1 m");
    list.clear();
    fill(80);
    // The clear alone must not reset the scroll, for a list that is refreshed is empty only until
    // it is filled again. With two rows, which fit, it falls to 0.
    EXPECT_EQ(list.bar().value(), scroll);
    list.clear();
    fill(2);
    EXPECT_EQ(list.bar().value(), 0);
}

TEST_F(ColumnListTest, BranchesFoldByMarkAndKeys) {
    fill(3);
    ListRow& branch = *list.rows()[1];
    branch.add_row().key = "1/a";
    branch.add_row().key = "1/b";
    wait();
    const Rect second = list.row_rect(*branch.rows()[1]);
    EXPECT_EQ(second.y, list.row_rect(branch).y + 2 * second.h);
    // Far left on the row is the mark. It folds the branch without selecting it, as the words
    // further down begin with row 0.
    click({7, middle(1).y});
    EXPECT_TRUE(branch.collapsed());
    EXPECT_EQ(list.next_row(&branch, 1), list.rows()[2].get());
    EXPECT_EQ(list.row_rect(*branch.rows()[0]).h, 0);

    list.grab_focus();
    // RIGHT unfolds the branch and selects nothing, so the next DOWN enters it; LEFT goes from the
    // child back to its parent.
    for (const Key pressed : {Key::DOWN, Key::DOWN, Key::RIGHT, Key::DOWN, Key::LEFT, Key::ENTER}) key(pressed);
    EXPECT_THAT(heard, ElementsAre("selected 0", "selected 1", "selected 1/a", "selected 1", "activated 1"));
    branch.rows()[1]->set_visible(false);
    EXPECT_EQ(list.next_row(branch.rows()[0].get(), 1), list.rows()[2].get());
}

} // namespace kt
