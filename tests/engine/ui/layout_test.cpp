/*
 * Checks how containers measure their content and share out room, mostly by comparing rectangles
 * with numbers worked out by hand. Minimum sizes go up from the content to its containers, and
 * positions and sizes come back down. Some results are read at once and others after wait(), which
 * gives the layout a frame to settle. The last test has no numbers of its own: it makes random
 * changes to two equal windows, one step by step and one in a single go, and expects the same
 * rectangles.
 */
#include <cstring>

#include "engine/base/random.h"
#include "engine/ui/box.h"
#include "engine/ui/center.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/flow.h"
#include "engine/ui/grid.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll.h"
#include "tests/engine/ui/player.h"

namespace kt {

using Layout = Player;

// A child with a fixed minimum and no content, so that the sums in the tests depend on no font.
// The parent owns it, and the reference lasts as long as the child stays in the tree.
static Control& block(Control& parent, double width, double height) {
    auto& made = parent.add<ColorRect>();
    made.set_custom_minimum({width, height});
    return made;
}

// The root is 1280 x 800, so the anchors meet at (640, 400) and the offsets make a rectangle from
// (590, 390) to (610, 410). A minimum of 60 x 50 is 40 wider and 30 higher than that. Growing to
// the end keeps the corner at 590, to the beginning gives 590 - 40 = 550, and both ways 590 - 20 =
// 570.
TEST_F(Layout, SurplusOverTheAnchorsGoesTheWayItGrows) {
    const struct {
        Grow grow;
        Rect expected;
    } cases[] = {
        {Grow::END, {590, 390, 60, 50}},
        {Grow::BEGIN, {550, 360, 60, 50}},
        {Grow::BOTH, {570, 375, 60, 50}},
    };
    for (const auto& c : cases) {
        auto& control = root.add<Control>();
        control.set_anchors(0.5, 0.5, 0.5, 0.5);
        control.set_offsets(-50, -10, -30, 10);
        control.set_grow(c.grow, c.grow);
        const AnchorSpec before = control.anchor_spec();
        control.set_custom_minimum({60, 50});
        EXPECT_EQ(control.rect(), c.expected);
        EXPECT_EQ(control.anchor_spec(), before) << "growth never rewrites the offsets";
        control.set_custom_minimum({0, 0});
        EXPECT_EQ(control.rect(), (Rect{590, 390, 20, 20})) << "down again, to the offsets' rectangle";
    }
}

TEST_F(Layout, WhatIsTooLargeForTheMiddleIsDrawnSmallerUntilThereIsRoom) {
    auto& center = root.add<Center>();
    auto& panel = block(center, 400, 200);
    auto& sheet = block(center, 400, 100);
    // An expanding child takes the whole room and not the middle, even where that is narrower than
    // its minimum of 400.
    sheet.expand = true;
    const struct {
        Vec2 room;
        // In a room 200 wide the panel of 400 x 200 is seen at half its size, 200 x 100, and
        // stands at y = (300 - 100) / 2 = 100. The first room comes again at the end, to show that
        // the scale goes back up.
        Rect panel, sheet; // as they are seen
    } cases[] = {
        {{600, 300}, {100, 50, 400, 200}, {0, 0, 600, 300}},
        {{200, 300}, {0, 100, 200, 100}, {0, 0, 200, 300}},
        {{600, 100}, {200, 0, 200, 100}, {0, 0, 600, 100}},
        {{600, 300}, {100, 50, 400, 200}, {0, 0, 600, 300}},
    };
    for (const auto& [room, middle, whole] : cases) {
        center.set_size(room);
        wait();
        EXPECT_EQ(panel.canvas_rect(), middle) << room.x << " x " << room.y;
        EXPECT_EQ(sheet.canvas_rect(), whole) << room.x << " x " << room.y;
    }
}

TEST_F(Layout, ASizeThatWasSetStaysUntilItIsShrunk) {
    auto& panel = root.add<Panel>(FlatStyle{});
    auto& content = block(panel, 100, 40);
    int resizes = 0;
    panel.resized.connect(&root, [&] { ++resizes; });
    panel.set_grow(Grow::BOTH, Grow::END);
    panel.set_position({300, 200});
    panel.set_size({160, 20});
    // The width of 160 is more than the content needs and stays; the height of 20 is raised to the
    // content's 40.
    EXPECT_EQ(panel.rect(), (Rect{300, 200, 160, 40})) << "never below its minimum";
    EXPECT_EQ(resizes, 2) << "told from inside the setter";
    content.set_custom_minimum({60, 10});
    wait();
    // Smaller content alone takes nothing back from a size that was set; that needs shrink().
    EXPECT_EQ(panel.size(), (Vec2{160, 40}));
    panel.shrink();
    // The panel reached from 300 to 460 with its middle at 380, so at a width of 60 it begins at
    // 350.
    EXPECT_EQ(panel.rect(), (Rect{350, 200, 60, 10})) << "growing both ways it keeps its middle";
}

TEST_F(Layout, SizesCanBeReadInTheCallThatBuiltTheContent) {
    auto& panel = root.add<Panel>(FlatStyle{.margin = 8});
    panel.hide();
    auto& row = panel.add<Row>(6);
    block(row, 30, 10);
    block(row, 50, 20);
    // Across, 8 + 30 + 6 + 50 + 8 = 102; down, 8 + 20 + 8 = 36. Nothing has waited for a frame,
    // and the panel is hidden, yet both sizes have to be right.
    EXPECT_EQ(panel.minimum_size(), (Vec2{102, 36}));
    EXPECT_EQ(panel.size(), (Vec2{102, 36}));
}

TEST_F(Layout, WhatWasMeasuredBeforehandTakesTheTextSizesItFinds) {
    Theme large;
    large.set(ControlKind::LABEL, SizeItem::FONT, 26);
    root.set_theme(std::move(large));
    // Measured without a parent, so the theme of the root can't have reached it yet. A width
    // remembered from here would be wrong once the label is in the tree.
    auto made = std::make_unique<Label>("Range");
    const double before = made->minimum_size().x;
    // Taken before the pointer is moved away; the label itself stays where it is in memory.
    Label& label = *made;
    root.add_node(std::move(made));
    // The new font size is twice the 13 of before. Widths needn't grow by exactly that factor, so
    // 1.8 is enough.
    EXPECT_GT(label.minimum_size().x, 1.8 * before);
}

// Of the 320, two gaps of 10 leave 300 for the three visible blocks. With minimums of 50, 150 and
// 10 there are 90 to spare. A child whose share would be below its minimum gets the minimum, and
// the others divide what is left: with equal stretch the second keeps 150, and the remaining 150
// make 75 for each neighbour.
TEST_F(Layout, SpareRoomIsSharedByStretchAndNobodyGetsLessThanItsMinimum) {
    auto& row = root.add<Row>(10);
    row.set_size({320, 20});
    Control* blocks[] = {&block(row, 50, 5), &block(row, 150, 5), &block(row, 10, 5)};
    // A hidden child takes up neither its width nor a gap.
    block(row, 40, 5).hide();
    const struct {
        double stretch[3]; // 0 doesn't expand
        double widths[3];
    } cases[] = {
        {{0, 0, 0}, {50, 150, 10}},
        {{0, 0, 1}, {50, 150, 100}},
        {{1, 0, 2}, {50, 150, 100}}, // a third of 150 is 50 and a bit less than that would not do
        {{1, 1, 1}, {75, 150, 75}}, // the second needs more than its third
    };
    for (const auto& c : cases) {
        for (int i = 0; i < 3; ++i) {
            blocks[i]->expand = c.stretch[i] > 0;
            // Not expanding is told by the flag alone, so the stretch is kept at 1 or more.
            blocks[i]->stretch = std::max(c.stretch[i], 1.0);
        }
        wait();
        for (int i = 0; i < 3; ++i) EXPECT_DOUBLE_EQ(blocks[i]->size().x, c.widths[i]);
    }
    for (Control* child : blocks) child->expand = false;
    row.pack = Align::END;
    wait();
    // The group is 50 + 10 + 150 + 10 + 10 = 230 wide and begins at 90, which puts the last block
    // at 90 + 220.
    EXPECT_EQ(blocks[2]->position().x, 310) << "a group without an expanding child stands at the end";
}

TEST_F(Layout, AGridIsAsWideAsItsWidestCells) {
    auto& grid = root.add<Grid>(2, 5, 3);
    grid.set_size({200, 0});
    block(grid, 20, 10);
    auto& wide = block(grid, 60, 4);
    auto& below = block(grid, 40, 8);
    // The columns are 40 and 60 wide with 5 between them, the rows 10 and 8 high with 3 between
    // them.
    EXPECT_EQ(grid.minimum_size(), (Vec2{105, 21}));
    wide.expand = true;
    wait();
    // One expanding cell widens its whole column: 200 - 40 - 5 = 155. The cell also takes the full
    // height of its row, 10 instead of its own 4.
    EXPECT_EQ(wide.rect(), (Rect{45, 0, 155, 10}));
    EXPECT_EQ(below.rect(), (Rect{0, 13, 40, 8}));
}

// Height depends on width here, so the width has to be settled before the flow and the text can
// tell their heights. At 100 two blocks fit side by side (40 + 10 + 40 = 90), and five blocks make
// three rows. At 600 they stand in one row, and the text needs one line.
TEST_F(Layout, WrappedContentSetsTheHeightOfItsWindow) {
    auto& window = root.add<Panel>(FlatStyle{});
    window.set_offsets(0, 0, 100, 0);
    auto& column = window.add<Column>(0);
    auto& flow = column.add<Flow>(10, 5);
    for (int i = 0; i < 5; ++i) block(flow, 40, 10);
    auto& text = column.add<Label>("a wrapped text that needs several lines at this width");
    text.set_wrap(Wrap::WORDS);
    wait();
    EXPECT_EQ(flow.size().y, 3 * 10 + 2 * 5);
    const double line = Font::regular().line_height(13);
    EXPECT_GT(text.size().y, 2 * line);
    EXPECT_EQ(window.size().y, flow.size().y + text.size().y);
    window.set_offsets(0, 0, 600, 0);
    wait();
    EXPECT_EQ(window.size().y, 10 + std::ceil(line)) << "and it comes down again";
}

TEST_F(Layout, AScrollValueSurvivesARefillInOneFrame) {
    auto& scroll = root.add<Scroll>();
    scroll.set_size({200, 100});
    auto& list = scroll.add<Column>(2);
    // The list is empty for a moment in between. If the scroll value were fitted to the content
    // right then, it would fall to 0.
    const auto fill = [&](int rows) {
        list.remove_children();
        for (int i = 0; i < rows; ++i) {
            auto& label = list.add<Label>("a text that is wrapped, so that its height follows later than its width");
            label.set_wrap(Wrap::WORDS);
        }
    };
    fill(40);
    wait();
    scroll.set_scroll({0, 900});
    wait();
    ASSERT_EQ(scroll.scroll().y, 900);
    fill(40);
    // The old rows are gone at once and not at the end of the frame, else there would be 80.
    EXPECT_EQ(list.child_count(), 40);
    wait();
    EXPECT_EQ(scroll.scroll().y, 900);
    fill(3);
    wait();
    EXPECT_LT(scroll.scroll().y, 100) << "kept in range where there is less";
}

TEST_F(Layout, AnAreaThatDoesNotScrollAcrossIsAsWideAsItsContentAndBar) {
    auto& scroll = root.add<Scroll>();
    auto& list = scroll.add<Column>();
    block(list, 288, 2000);
    // At most 12 are added for the bar.
    EXPECT_LE(scroll.minimum_size().x, 288 + 12);
    scroll.set_size({0, 100});
    wait();
    // Given a width of 0 the area falls back on its minimum, which has room for the content and
    // the bar side by side.
    EXPECT_EQ(list.size().x, 288) << "the bar takes nothing from it";
    EXPECT_EQ(scroll.minimum_size().y, 0);
}

TEST_F(Layout, AViewKeepsItsCanvasWhenTheScaleChanges) {
    auto& corner = root.add<Control>();
    corner.set_anchors(1, 1, 1, 1);
    Vec2 heard{0};
    // Reads the root's size inside the signal, because a later look couldn't tell whether the root
    // had been resized before or after the listeners were told.
    view.size_changed.connect(&root, [&] { heard = root.size(); });
    view.set_scale(1.6);
    // 1280 / 1.6 = 800 and 800 / 1.6 = 500.
    EXPECT_EQ(heard, (Vec2{800, 500})) << "told after the root has its new size";
    EXPECT_EQ(corner.canvas_rect().position(), (Vec2{800, 500}));
    view.set_scale(1);
    view.set_pixel_size(2560, 1600, 2);
    EXPECT_EQ(view.canvas_size(), (Vec2{1280, 800})) << "on a fine screen things keep their size";
    view.set_base_canvas({1280, 800});
    view.set_pixel_size(2560, 1600);
    EXPECT_EQ(view.canvas_size(), (Vec2{1280, 800}));
    // Two pixels go to one canvas unit here, so points from the window are halved.
    EXPECT_EQ(view.to_canvas({2560, 800}), (Vec2{1280, 400}));
}

// A window of nested containers and texts, the same for the same number, in which any detail can change.
class Patchwork {
public:
    Patchwork(Control& root, uint64_t seed) : window(root.add<Panel>()) {
        window.set_offsets(20, 20, 420, 300);
        _boxes.push_back(&window.add<Column>());
        Random dice(seed);
        // A new child goes into a container picked from those made so far, which nests them at
        // random. The two cases that end in continue go on with the loop and skip the push below,
        // so blocks and labels never become parents.
        for (int i = 0; i < 40; ++i) {
            Control& into = *dice.pick(_boxes);
            Control* box = nullptr;
            switch (dice.whole(0, 9)) {
            case 0: box = &into.add<Row>(); break;
            case 1: box = &into.add<Column>(); break;
            case 2: box = &into.add<Grid>(2); break;
            case 3: box = &into.add<Flow>(); break;
            case 4: box = &into.add<Panel>(); break;
            // The column inside the scroll area is what is remembered, so further children go into
            // the scrolled content.
            case 5: box = &into.add<Scroll>(ScrollMode::OFF, ScrollMode::NO_BAR).add<Column>(); break;
            case 6: block(into, dice.whole(1, 80), dice.whole(1, 30)); continue;
            default: _texts.push_back(&into.add<Label>("Pulse laser")); continue;
            }
            _boxes.push_back(box);
        }
    }

    void change(Random& dice) {
        // Both picks are made whichever case follows. What is drawn from the dice depends on
        // nothing in the layout, so two equal windows with equal dice get the same changes,
        // whether or not frames pass in between.
        Control& box = *dice.pick(_boxes);
        Label& text = *dice.pick(_texts);
        switch (dice.whole(0, 8)) {
        case 0: box.set_visible(!box.visible()); break;
        case 1: text.set_visible(!text.visible()); break;
        case 2:
            text.set_text(std::string(dice.whole(0, 12), 'w') + " laser of " + std::to_string(dice.whole(1, 999)));
            break;
        case 3: text.set_wrap(dice.chance(0.5) ? Wrap::WORDS : Wrap::OFF); break;
        case 4: text.set_font_size(dice.whole(9, 20)); break;
        case 5: box.expand = !box.expand; break;
        case 6: box.set_custom_minimum({dice.whole(0, 90), dice.whole(0, 60)}); break;
        case 7: window.set_offsets(20, 20, dice.whole(100, 700), 300); break;
        case 8: text.raise(); break;
        }
    }

    // The window comes first, then containers and texts in the order they were made. Controls that
    // aren't shown are left out, so a difference in visibility makes the lists differ too.
    std::vector<Rect> places() const {
        std::vector<Rect> places{window.rect()};
        for (const auto& group : {std::vector<Control*>(_boxes), {_texts.begin(), _texts.end()}})
            for (const Control* control : group)
                if (control->shown()) places.push_back(control->rect());
        return places;
    }

    Panel& window;

private:
    // The controls belong to the tree; these pointers are good until the window is removed.
    std::vector<Control*> _boxes;
    std::vector<Label*> _texts;
};

// One window gets a frame after each of its 40 changes, the other takes the same 40 before its
// next frame. A stale size or position left over from a step in the first would show as a
// difference. The seed is in the message, so that a failure can be repeated.
TEST_F(Layout, LaysOutAndDrawsChangesAsIfAllWereNew) {
    for (uint64_t seed = 1; seed <= 30; ++seed) {
        Patchwork changed(root, seed), fresh(root, seed);
        Random dice(seed), again(seed);
        for (int i = 0; i < 40; ++i) {
            changed.change(dice);
            wait();
        }
        for (int i = 0; i < 40; ++i) fresh.change(again);
        wait();
        ASSERT_EQ(changed.places(), fresh.places()) << "seed " << seed;

        // Both windows lie at the same place, so one has to go before the drawing of the other can
        // be examined.
        fresh.window.remove();
        wait();
        const auto drawn = view.draw().vertices;
        // Going to another scale and back is meant to have everything made anew. The vertices are
        // then compared byte by byte, without tolerance.
        view.set_scale(2);
        wait();
        view.set_scale(1);
        wait();
        const auto& anew = view.draw().vertices;
        ASSERT_EQ(drawn.size(), anew.size());
        EXPECT_EQ(std::memcmp(drawn.data(), anew.data(), drawn.size() * sizeof(DrawVertex)), 0) << "seed " << seed;
        // Leaves the root without either window for the next seed.
        changed.window.remove();
    }
}

} // namespace kt
