/*
 * Sends messages through game().msg and reads what became of them from the plates under the hud's
 * feed, oldest first. Simulated time drives the fading, so the waits decide which plates are still
 * there. A plate is judged by its text, by its opacity as it ages, and by its tint, whose alpha
 * drops to zero where it would cover a window.
 */
#include "screen/hud/feed.h"
#include "tests/screen/blank_window.h"
#include "tests/screen/screen_test.h"

#include "engine/ui/box.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_text.h"
#include "screen/hud.h"

namespace kt {

// The text on the plate of a message.
template <class Text> static Text* text_on(const std::unique_ptr<Node>& plate) {
    return plate->children().front()->as<Text>();
}

TEST_F(ScreenTest, TheFeedKeepsTheLastEightMessagesForAWhile) {
    Column& feed = *Hud::instance->feed;
    for (int i = 1; i <= 10; ++i) game().msg(strf("%d", i));
    ASSERT_EQ(feed.child_count(), 8);
    EXPECT_EQ(text_on<Label>(feed.children().front())->text(), "3");
    EXPECT_EQ(text_on<Label>(feed.children().back())->text(), "10");

    // The waits add up for the oldest plate: whole after 6.9 s, about half faded after 7.75 s,
    // gone after 8.55 s.
    run_for(6.9);
    auto& oldest = *feed.children().front()->as<Control>();
    EXPECT_EQ(oldest.opacity(), 1);
    run_for(0.85);
    EXPECT_NEAR(oldest.opacity(), 0.5, 0.1);
    run_for(0.8);
    EXPECT_EQ(feed.child_count(), 0);
}

TEST_F(ScreenTest, TheFeedCountsWhatIsSaidAgain) {
    Column& feed = *Hud::instance->feed;
    for (const char* text : {"Rail off", "Rail off", "Rail off", "Rail", "Rail off"}) game().msg(text);
    std::vector<std::string> lines;
    for (const auto& plate : feed.children())
        if (const auto* line = text_on<Label>(plate)) lines.push_back(line->text());
    // A repeat counts on the newest line alone, so the last "Rail off" starts afresh once "Rail"
    // stands between.
    EXPECT_THAT(lines, testing::ElementsAre("Rail off  x3", "Rail", "Rail off"));
}

TEST_F(ScreenTest, OnlyTheNewestMessageStandsBeforeWindows) {
    Window& win = blank_window(hud(), "NOTES");
    win.open();
    run_for(0.2); // until it has its place
    game().msg("Rail off");
    game().msg("Rail on");
    // Steps one frame first so that the tints follow the latest change. The pair is the second
    // newest line, then the newest, so the feed must hold two.
    const auto seen = [&] {
        step();
        const auto& lines = hud().feed->controls();
        return std::pair(lines[lines.size() - 2]->tint().a > 0, lines.back()->tint().a > 0);
    };
    EXPECT_EQ(seen(), std::pair(true, true));
    win.set_position(hud().feed->position() + Vec2(0, 60));
    EXPECT_EQ(seen(), std::pair(false, true));
    win.hide();
    EXPECT_EQ(seen(), std::pair(true, true));
}

TEST_F(ScreenTest, AMessageThatGoesOnCountingDoesNotCoverAWindowForLong) {
    Window& win = blank_window(hud(), "NOTES");
    win.open();
    run_for(0.2);
    win.set_position(hud().feed->rect().position() + Vec2(0, 100));
    const auto seen_after = [&](int times, std::string_view text, const Color& color) {
        // Four seconds is less than a line's life, so the later call with 3 goes on counting the
        // same line, up to four.
        for (int i = 0; i < times; ++i) game().msg(text, color), run_for(4);
        return hud().feed->controls().back()->tint().a > 0;
    };
    EXPECT_TRUE(seen_after(1, "+250 Ferrite", MsgColor::NEUTRAL));
    EXPECT_FALSE(seen_after(3, "+250 Ferrite", MsgColor::NEUTRAL));
    EXPECT_TRUE(seen_after(4, "Your hold is full", MsgColor::WARNING)) << "each press is told why not";
}

TEST_F(ScreenTest, OnlyMessagesWithKeysAreMarkup) {
    Column& feed = *Hud::instance->feed;
    game().msg("[b]loud[/b]");
    EXPECT_EQ(text_on<Label>(feed.children().back())->text(), "[b]loud[/b]");
    game().msg("Press {@stop} to [b]stop[/b]");
    // The kind of node tells the two apart: plain messages get a Label, those with a key in braces
    // a RichText.
    ASSERT_TRUE(text_on<RichText>(feed.children().back()));
    EXPECT_THAT(text_on<RichText>(feed.children().back())->plain_text(),
                AllOf(StartsWith("Press "), EndsWith(" to stop")));
}

} // namespace kt
