/*
 * Plays a raid to its end with console commands alone. It first collects the answers while the
 * finale is still closed, then unlocks it, enters, and wins fight after fight until the state is
 * WON. The order matters, because the same start command is refused before the unlock and works
 * after it.
 */
#include "screen/dev/dev_console.h"
#include "tests/game/raids/raid_test.h"
#include "tests/screen/screen_test.h"

namespace kt {

using RaidCommandTest = OnScreen<RaidTest>;

TEST_F(RaidCommandTest, TheConsoleLeadsThroughARaid) {
    std::string answer;
    DevConsole& console = *hud().console;
    console.printed.connect(&console, [&answer](std::string_view text) { answer = text; });
    const auto say = [&](std::string_view words) {
        // Without this, a command that prints nothing would seem to give the answer of the one
        // before.
        answer.clear();
        console.run(words);
        return answer;
    };
    const auto when_calm = [&] { run_until([&] { return !game().busy(); }, 10); };
    EXPECT_THAT(say("raid reset"), HasSubstr("Raid progress cleared"));
    EXPECT_THAT(say("raid"), HasSubstr("hollow_sun: Siege of the Sunforge · cleared 0 · Clear Brood Crucible, "));
    EXPECT_THAT(say("raid start hollow_sun"), HasSubstr("Clear Brood Crucible, "));
    EXPECT_THAT(say("raid start Brood"), HasSubstr("raid start <brood|vault|choir|hollow_sun>"));
    EXPECT_THAT(say("raid win"), HasSubstr("No raid fight running"));
    EXPECT_THAT(say("raid dance"), HasSubstr("raid <list|unlock|"));
    EXPECT_THAT(say("raid unlock"), HasSubstr("the finale is open"));
    EXPECT_THAT(say("raid start hollow_sun"), HasSubstr("Entering Siege of the Sunforge"));
    when_calm();
    while (raids().state != RaidState::WON) {
        EXPECT_THAT(say("raid next"), HasSubstr("Next fight starting"));
        step();
        // Taken while the fight is on, since the answers below are compared with its title.
        const std::string title = raids().fight->title();
        EXPECT_THAT(say("raid skip"), HasSubstr("Skipped ahead in " + title));
        EXPECT_THAT(say("raid win"), HasSubstr(title + " defeated"));
        step();
    }
    // A won raid has no next fight, and the command stays silent.
    EXPECT_EQ(say("raid next"), "");
}

} // namespace kt
