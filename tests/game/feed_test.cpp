/*
 * Checks the HUD's message feed through the running game: how many lines it holds, when they fade
 * and go, and which messages are laid out as rich text.
 */
#include "tests/game/game_test.h"

#include "engine/ui/box.h"
#include "engine/ui/label.h"
#include "engine/ui/rich_text.h"

namespace kt {

TEST_F(GameTest, TheFeedKeepsTheLastEightMessagesForAWhile) {
    Column& feed = *game().hud->msg_box;
    for (int i = 1; i <= 10; ++i) game().msg(strf("%d", i));
    ASSERT_EQ(feed.child_count(), 8);
    EXPECT_EQ(feed.children().front()->as<Label>()->text(), "3");
    EXPECT_EQ(feed.children().back()->as<Label>()->text(), "10");

    run_for(6.9);
    auto& oldest = *feed.children().front()->as<Label>();
    EXPECT_EQ(oldest.opacity(), 1);
    // The line is still opaque at 6.9 s, about half faded at 7.75 s and gone by 8.55 s, so the
    // fade lies between those times.
    run_for(0.85);
    EXPECT_NEAR(oldest.opacity(), 0.5, 0.1);
    run_for(0.8);
    EXPECT_EQ(feed.child_count(), 0);
}

TEST_F(GameTest, OnlyMessagesWithKeysAreMarkup) {
    Column& feed = *game().hud->msg_box;
    game().msg("[b]loud[/b]");
    EXPECT_EQ(feed.children().back()->as<Label>()->text(), "[b]loud[/b]");
    game().msg("Press {@stop} to [b]stop[/b]");
    ASSERT_TRUE(feed.children().back()->as<RichText>());
    EXPECT_THAT(feed.children().back()->as<RichText>()->plain_text(),
                AllOf(StartsWith("Press "), EndsWith(" to stop")));
}

} // namespace kt
