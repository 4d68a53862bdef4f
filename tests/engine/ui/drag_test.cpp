/*
 * Drags stacks from a shelf to a hold with mouse and finger, and checks what is dropped, how each
 * drag ends and which presses still count as clicks. A source makes a StackDrag that carries its
 * own copy of the item; the hold is asked by can_drop and then given the drag by drop, while the
 * fixture listens to the view for beginnings and endings. Further tests put other controls in the
 * way: an inner view, a scroll area, and a child that passes the mouse on or stops it.
 */
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll.h"
#include "engine/ui/view_box.h"
#include "tests/engine/ui/player.h"

namespace kt {

struct StackDrag : Drag {
    std::string item;
};

// A control from which a stack is dragged.
template <class Kind> struct Source : Kind {
    using Kind::Kind;
    bool can_start_drag() const override { return true; }
    // The drag owns copies of the item and of its text as a picture, so nothing in it points back
    // to the source, which may be destroyed while the drag lasts.
    std::unique_ptr<Drag> start_drag(const Vec2&) override {
        auto drag = std::make_unique<StackDrag>();
        drag->item = item;
        drag->picture = std::make_unique<Label>(item);
        return drag;
    }
    std::string item;
};

class DragAndDrop : public Player {
protected:
    DragAndDrop() {
        shelf.set_position({100, 100});
        fill_shelf();
        hold.set_offsets(500, 100, 700, 300);
        // The test can turn the hold against all drags; otherwise the cast decides, and drop may
        // then use its result without a check.
        hold.can_drop = [this](const Vec2&, Drag& drag) { return accepts && drag.as<StackDrag>(); };
        hold.drop = [this](const Vec2&, Drag& drag) { dropped = drag.as<StackDrag>()->item; };
        view.drag_began.connect(&root, [this](Drag& drag) { began = drag.as<StackDrag>()->item; });
        view.drag_ended.connect(&root, [this](Drag&, DragEnd end) { ends.push_back(end); });
    }
    // Replaces the tiles by new ones at the same places. "iron" covers 100 to 160 both ways, and
    // the point 190, 130 lies on "laser".
    void fill_shelf() {
        shelf.remove_children();
        for (const char* item : {"iron", "laser"}) {
            auto& tile = shelf.add<Source<Panel>>();
            tile.item = item;
            tile.set_custom_minimum({60, 60});
            tile.pointer_input.connect(&tile, [this](InputEvent& event) {
                // The press is used but the release only counted, so clicks tells whether a
                // release still reached the tile.
                if (event.is_press(MouseButton::LEFT)) event.use();
                if (event.is_release(MouseButton::LEFT)) ++clicks;
            });
        }
        wait();
    }

    Row& shelf = root.add<Row>();
    Panel& hold = root.add<Panel>();
    bool accepts = true;
    int clicks = 0;
    std::string began, dropped;
    std::vector<DragEnd> ends;
};

TEST_F(DragAndDrop, AStackIsDraggedFromAListThatIsRebuiltMeanwhile) {
    // Goes to the second tile, then 2 pixels on, which is no drag yet, then far enough to begin
    // one.
    move({190, 130});
    press();
    move({192, 130});
    EXPECT_EQ(view.drag(), nullptr) << "a trembling hand drags nothing";
    move({300, 130});
    EXPECT_EQ(began, "laser") << "every control hears of it";
    fill_shelf();
    // The tiles are panels that draw no text, so the word can come only from the picture of the
    // drag.
    EXPECT_TRUE(view.shows_text("laser")) << "the picture follows the pointer";
    move({600, 200});
    EXPECT_EQ(view.cursor(), Cursor::DRAG);
    release();
    EXPECT_EQ(dropped, "laser");
    EXPECT_THAT(ends, testing::ElementsAre(DragEnd::TAKEN));
    EXPECT_EQ(clicks, 0) << "after a drag the pressed control gets no click";
    EXPECT_FALSE(view.shows_text("laser"));
}

TEST_F(DragAndDrop, RefusedAndAbortedDragsAreToldApart) {
    accepts = false;
    drag({130, 130}, {600, 200});
    // Empty ground counts as a refusal just like a hold that says no; only the key gives ABORTED.
    drag({130, 130}, {900, 700});
    move({130, 130});
    press();
    move({600, 200});
    key(Key::ESCAPE);
    // The button is lifted after the abort, which must bring neither a drop nor a click.
    release();
    EXPECT_EQ(dropped, "");
    EXPECT_THAT(ends, testing::ElementsAre(DragEnd::REFUSED, DragEnd::REFUSED, DragEnd::ABORTED));
    drag({130, 130}, {131, 130});
    EXPECT_EQ(clicks, 1) << "a press that isn't moved is a click";
}

TEST_F(DragAndDrop, ADropMayAbortWhatIsOverOrBeginTheNextDrag) {
    // Within drop the drag already counts as taken, so giving up the press must not report a
    // second ending.
    hold.drop = [this](const Vec2&, Drag&) { view.give_up_press(); };
    drag({130, 130}, {600, 200});
    EXPECT_EQ(view.drag(), nullptr);
    hold.drop = [this](const Vec2&, Drag&) { view.start_drag(std::make_unique<StackDrag>()); };
    drag({130, 130}, {600, 200});
    // The drag begun within drop must outlive the clearing up of the one before. It has not ended,
    // so only two endings are written down.
    EXPECT_NE(view.drag(), nullptr);
    EXPECT_THAT(ends, testing::ElementsAre(DragEnd::TAKEN, DragEnd::TAKEN));
}

TEST_F(DragAndDrop, ADragInAnInnerViewIsAbortedWithTheWindows) {
    auto& box = root.add<ViewBox>();
    // The box covers the root, so the inner view has the same coordinates as the outer one, and
    // the tile is hit at 150, 450.
    box.fill_parent();
    auto& tile = box.inner().root().add<Source<Panel>>();
    tile.set_offsets(100, 400, 200, 500);
    wait();
    move({150, 450});
    press();
    move({300, 450});
    EXPECT_NE(box.inner().drag(), nullptr);
    // The inner view has a drag of its own, which the outer one must pass the abort on to.
    view.abort_drag();
    EXPECT_EQ(box.inner().drag(), nullptr);
}

TEST_F(DragAndDrop, AFingerScrollsAlongAListAndDragsAcrossIt) {
    auto& scroll = root.add<Scroll>();
    scroll.set_offsets(100, 300, 300, 400);
    auto& list = scroll.add<Column>();
    int presses = 0;
    // Far more rows than fit into a height of 100, so there is something to scroll.
    for (int i = 0; i < 20; ++i) {
        auto& row = list.add<Source<Button>>("row");
        row.pressed.connect(&row, [&] { ++presses; });
    }
    wait();
    finger = true;
    // 60 up along the list scrolls by 60. The row under the finger could be dragged too, but
    // neither a drag nor a press may come of it.
    drag({150, 380}, {150, 320});
    EXPECT_EQ(scroll.scroll().y, 60) << "the row stays under the finger";
    EXPECT_THAT(ends, testing::IsEmpty());
    EXPECT_EQ(presses, 0);
    EXPECT_EQ(view.hovered(), nullptr) << "a lifted finger points at nothing";
    // Across the list the same row is dragged instead. It ends below the hold, which reaches down
    // to 300 only, and the scroll stays where it was.
    drag({150, 380}, {600, 380});
    EXPECT_EQ(scroll.scroll().y, 60);
    EXPECT_EQ(ends.size(), 1u);
    // Two pixels from the right edge is the bar, where the same movement down turns the list
    // forward instead of back.
    drag({298, 330}, {298, 900});
    EXPECT_GT(scroll.scroll().y, 300) << "the bar goes with the finger";
    click({150, 350});
    EXPECT_EQ(presses, 1);
    // Seven pixels along the list are still a tap for a finger.
    drag({150, 350}, {150, 357});
    EXPECT_EQ(presses, 2) << "it rolls a little as it taps";
}

// A pane of a hold: a frame, a margin, and a band that is drawn over its tiles.
TEST_F(DragAndDrop, TheMarginOfAScrollAreaTakesDropsAndPresses) {
    auto& pane = root.add<Scroll>();
    pane.set_offsets(500, 400, 700, 500);
    // The margin of 20 puts the content at 520, 420, while the pane itself begins at 500, 400.
    pane.set_style({.background = {0, 0.1, 0.2}, .margin = 20});
    auto& band = pane.add<Panel>(FlatStyle{.background = {1, 1, 1, 0.1}});
    band.mouse = MouseFilter::IGNORE;
    // Keeps the band out of the layout, and IGNORE above keeps it from catching what is meant for
    // the pane.
    band.set_floating(true);
    auto& tiles = pane.add<Column>();
    int presses = 0;
    pane.pointer_input.connect(&pane, [&](InputEvent& event) {
        if (event.is_press(MouseButton::LEFT)) ++presses, event.use();
    });
    pane.can_drop = [](const Vec2&, Drag&) { return true; };
    pane.drop = [this](const Vec2&, Drag& drag) { dropped = drag.as<StackDrag>()->item; };
    // Filled twice, so that the band is also looked at after the tiles have been replaced.
    for (int i = 0; i < 2; ++i) {
        tiles.remove_children();
        for (int row = 0; row < 10; ++row) tiles.add<Label>("Ferrite").set_custom_minimum({0, 30});
        wait();
    }
    EXPECT_TRUE(band.shown()) << "it is no part of the content";
    EXPECT_EQ(tiles.canvas_rect().position(), Vec2(520, 420));
    // 200 less two margins of 20 and 11 for the bar is 149.
    EXPECT_EQ(tiles.size().x, 200 - 2 * 20 - 11) << "beside the bar";
    // Lower left in the margin, where no tile lies; the click below goes to the margin at the
    // upper right.
    drag({130, 130}, {505, 495});
    EXPECT_EQ(dropped, "iron");
    click({690, 405});
    EXPECT_EQ(presses, 1);
    pane.scroll_to(*tiles.controls().back());
    wait();
    // The pane ends at 500, and the last row stops 20 above that.
    EXPECT_EQ(tiles.controls().back()->canvas_rect().bottom(), 480) << "the margin stays free";
}

TEST_F(DragAndDrop, AControlThatLetsTheMouseThroughHandsTheQuestionOn) {
    auto& inside = hold.add<ColorRect>();
    inside.mouse = MouseFilter::PASS;
    drag({130, 130}, {600, 200});
    EXPECT_EQ(dropped, "iron");
    dropped = "";
    // The child has no can_drop of its own, so nobody takes the drag once the question ends with
    // it.
    inside.mouse = MouseFilter::STOP;
    drag({130, 130}, {600, 200});
    EXPECT_EQ(dropped, "") << "one that stops it has the last word";
}

} // namespace kt
