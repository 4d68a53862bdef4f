/*
 * Runs blueprint jobs and ore refining through the industry window and checks the job list and the
 * hangar. The fixture supplies credits, one unlocked blueprint and a small stock of materials and
 * ores; tests that need more replace the hangar before they show a tab. Clicks go to texts found
 * inside this window, so a caption has to be on screen before it can be pressed.
 */
#include "engine/ui/view.h"
#include "game/account.h"
#include "game/industry.h"
#include "game/stores.h"
#include "screen/windows/industry_window.h"
#include "tests/screen/screen_test.h"

namespace kt {

class IndustryWindowTest : public ScreenTest {
protected:
    IndustryWindowTest() {
        game().account.credits = 100'000;
        game().industry.unlock("bp_slug_iron");
        // The ores lie on either side of a batch of 100: the Ferrite is enough for one, the
        // Cobaltine is one unit short.
        game().stores.hangar() = {{"mat_ferrosteel", 1600}, {"mat_cobalt", 300}, {"Ferrite", 150}, {"Cobaltine", 99}};
    }
    IndustryWindow& window() { return hud().window<IndustryWindow>(); }
    using ScreenTest::press;
    // Clicks a text of this window only. The using line keeps the base's press() within reach,
    // which this overload would otherwise hide.
    void press(std::string_view text) { click(place_of(text, &window())); }
};

TEST_F(IndustryWindowTest, JobsAreStartedWatchedAndCancelled) {
    window().show_tab(IndustryWindow::BLUEPRINTS);
    press("Start job");
    ASSERT_EQ(game().industry.jobs.size(), 1u);
    press("Jobs (1)");
    EXPECT_TRUE(shows("ACTIVE JOBS (1)"));
    press("Cancel");
    EXPECT_TRUE(game().industry.jobs.empty());
    EXPECT_TRUE(shows("ACTIVE JOBS (0)"));
}

TEST_F(IndustryWindowTest, JobsOfTwoBlueprintsAreStartedQuickly) {
    game().industry.unlock("bp_miner_1");
    game().stores.hangar() = {{"mat_ferrosteel", 100'000}, {"mat_cobalt", 100'000}};
    window().show_tab(IndustryWindow::BLUEPRINTS);
    run_for(0.5);
    // The places are noted before the first click, because a started job may change the texts that
    // are searched here.
    std::vector<Vec2> starts;
    for (const auto& shown : app().view().texts())
        if (shown.text == "Start job") starts.push_back(shown.at + Vec2(3, -3));
    ASSERT_EQ(starts.size(), 2u);
    for (const Vec2& start : starts)
        for (int i = 0; i < 2; ++i) move(start), press(), release(); // each by a double click
    // Four clicks make two jobs: the second half of a double click starts nothing more.
    ASSERT_EQ(game().industry.jobs.size(), 2u);
    EXPECT_NE(game().industry.jobs[0].blueprint, game().industry.jobs[1].blueprint);
}

TEST_F(IndustryWindowTest, ANumberIsTypedToItsEndWhateverChanges) {
    game().stores.hangar() = {{"mat_ferrosteel", 100'000}, {"mat_cobalt", 100'000}};
    window().show_tab(IndustryWindow::BLUEPRINTS);
    press("runs 1");
    // The click on the number lets typing replace it, so 2 and 5 give 25 and not 125. The changed
    // credits and the second between the digits must neither end the input nor reset it.
    for (const char* digit : {"2", "5"}) {
        type(digit);
        game().account.credits += 10; // an order is filled meanwhile
        run_for(1);
    }
    key(Key::ENTER);
    press("Start job");
    ASSERT_EQ(game().industry.jobs.size(), 1u);
    EXPECT_EQ(game().industry.jobs.front().runs, 25);
}

TEST_F(IndustryWindowTest, AJobNeedsANumberOfRuns) {
    window().show_tab(IndustryWindow::BLUEPRINTS);
    press("runs 1");
    // Deletes the only digit, so the field is empty, and neither press of the button may start a
    // job.
    key(Key::BACKSPACE);
    press("Start job");
    press("Start job");
    EXPECT_TRUE(game().industry.jobs.empty());
    EXPECT_TRUE(shows("Set the number of runs"));
}

TEST_F(IndustryWindowTest, OreIsRefinedInWholeBatches) {
    window().show_tab(IndustryWindow::REFINERY);
    run_for(0.5);
    EXPECT_EQ(std::ranges::count(app().view().texts(), "Refine", &Canvas::Text::text), 2);
    press("Refine all ore");
    // One batch of 100 is taken from 150, which leaves 50 and adds 7 ferrosteel to the 1600; the
    // 99 Cobaltine stay.
    EXPECT_EQ(game().stores.hangar().get("Ferrite"), 50);
    EXPECT_EQ(game().stores.hangar().get("Cobaltine"), 99);
    EXPECT_EQ(game().stores.hangar().get("mat_ferrosteel"), 1607);
    EXPECT_FALSE(shows("Refine all ore"));
}

TEST_F(IndustryWindowTest, InSpaceItOnlyShows) {
    undock();
    window().show_tab(IndustryWindow::BLUEPRINTS);
    // The button's text is still there in space, but pressing it has no effect.
    press("Start job");
    EXPECT_TRUE(game().industry.jobs.empty());
    EXPECT_FALSE(shows("BLUEPRINTS FOR SALE IN CORE WORLDS"));
}

} // namespace kt
