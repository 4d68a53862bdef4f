/*
 * Works the mission window with mouse and touch, and checks after each click that the text on
 * screen and the lists of missions have changed with it.
 */
#include "screen/windows/mission_window.h"

#include "game/missions/missions.h"
#include "tests/screen/screen_test.h"

namespace kt {

TEST_F(ScreenTest, TheAgentsOfficeFollowsEveryClickAtOnce) {
    Missions& missions = *game().missions;
    hud().close_windows();
    hud().window<MissionWindow>().open();
    EXPECT_TRUE(shows("AGENT OFFICE · Meridian Trade Hub"));
    // Counted before the press, since accepting must take exactly one offer off the list.
    const size_t offers = missions.offers_here().size();
    move(place_of("Accept", &hud().window<MissionWindow>()));
    press(), release();
    EXPECT_TRUE(app().view().shows_text("ACTIVE MISSIONS  (1 / 5)"));
    EXPECT_EQ(missions.offers_here().size(), offers - 1);

    EXPECT_TRUE(app().view().shows_text("new offers in 30 min"));
    // One second more than a minute, so the countdown falls from 30 to 29 min.
    run_for(61);
    EXPECT_TRUE(app().view().shows_text("new offers in 29 min"));
    click(place_of("Abandon", &hud().window<MissionWindow>()));
    EXPECT_TRUE(app().view().shows_text("None. Accept a mission"));

    undock();
    EXPECT_TRUE(shows("Dock at an NPC station"));
    EXPECT_FALSE(shows("AVAILABLE HERE"));
}

TEST_F(ScreenTest, ATapOnAMissionOpensItsMenu) {
    hud().close_windows();
    hud().window<MissionWindow>().open();
    // With this set, the click acts as a tap and brings up a menu to choose from.
    finger = true;
    click(place_of("+0.15 standing"));
    choose("Accept");
    EXPECT_EQ(game().missions->active.size(), 1u);
}

} // namespace kt
