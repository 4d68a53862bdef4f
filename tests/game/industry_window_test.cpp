/*
 * Works the industry window as a player does, by finding words on the screen and clicking them,
 * then compares what the window shows with the state of the game.
 */
#include "core/industry.h"
#include "economy/industry_ui.h"
#include "engine/ui/panel.h"
#include "engine/ui/view.h"
#include "hud/neocom.h"
#include "tests/game/game_test.h"

namespace kt {

class IndustryWindowTest : public GameTest {
protected:
    // Ferrite is enough for one batch of 100, and Cobaltine is one short of it.
    IndustryWindowTest() {
        game().credits = 100'000;
        Industry::unlock(game(), "bp_slug_iron");
        game().hangar() = {{"mat_ferrosteel", 1600}, {"mat_cobalt", 300}, {"Ferrite", 150}, {"Cobaltine", 99}};
    }
    IndustryUI& window() { return *game().hud->neocom->industry; }
    std::vector<Vec2> places_of(std::string_view text) {
        // Half a second passes first, so that the window has drawn its latest state. Words
        // elsewhere on the screen don't count.
        run_for(0.5);
        std::vector<Vec2> places;
        for (const auto& shown : app().view().texts())
            if (shown.text == text && window().win->canvas_rect().contains(shown.at)) places.push_back(shown.at);
        return places;
    }
    void press(std::string_view text) {
        const auto places = places_of(text);
        ASSERT_FALSE(places.empty()) << text;
        click(places[0] + Vec2(4, -4));
    }
    bool reads(std::string_view text) { return !places_of(text).empty(); }
};

TEST_F(IndustryWindowTest, JobsAreStartedWatchedAndCancelled) {
    window().open("blueprints");
    press("Start job");
    ASSERT_EQ(game().industry_jobs.size(), 1u);
    press("Jobs (1)");
    EXPECT_TRUE(reads("ACTIVE JOBS (1)"));
    press("Cancel");
    EXPECT_TRUE(game().industry_jobs.empty());
    EXPECT_TRUE(reads("ACTIVE JOBS (0)"));
}

TEST_F(IndustryWindowTest, OreIsRefinedInWholeBatches) {
    window().open("refinery");
    // The whole text must match, so "Refine all ore" isn't counted and each of the two ores has
    // its own button.
    EXPECT_EQ(places_of("Refine").size(), 2u);
    press("Refine all ore");
    EXPECT_EQ(game().hangar().get("Ferrite"), 50);
    EXPECT_EQ(game().hangar().get("Cobaltine"), 99);
    // One batch adds 7 to the 1,600. What is left, 50 and 99, is below a batch, so the button for
    // all ore goes away.
    EXPECT_EQ(game().hangar().get("mat_ferrosteel"), 1607);
    EXPECT_FALSE(reads("Refine all ore"));
}

TEST_F(IndustryWindowTest, InSpaceItOnlyShows) {
    undock();
    window().open("blueprints");
    // The button is still shown in space, but pressing it starts nothing.
    press("Start job");
    EXPECT_TRUE(game().industry_jobs.empty());
    EXPECT_FALSE(reads("BLUEPRINTS FOR SALE IN CORE WORLDS"));
    // Opened again without a page, a window that is already open closes.
    window().open();
    EXPECT_FALSE(window().win->visible());
}

} // namespace kt
