/*
 * Plays one pilot through undocking, a gate jump, a death and a restart, and checks at each stop
 * that the station panel and the fade agree with the state of the game. Each stage starts from
 * where the one before left the ship, so the steps can't be reordered.
 */
#include "engine/ui/color_rect.h"
#include "game/pilot.h"
#include "game/travel.h"
#include "screen/windows/station_panel.h"
#include "sim/stargate.h"
#include "tests/screen/screen_test.h"

namespace kt {

TEST_F(ScreenTest, TheScreenFollowsThePilotThroughAJumpAndADeathAndBack) {
    const auto darkness = [&] { return hud().fade_rect->color().a; };
    const auto shows_station = [&] { return hud().window<StationPanel>().visible(); };
    EXPECT_TRUE(shows_station());
    undock();
    EXPECT_FALSE(shows_station());

    Stargate& gate = nearest<Stargate>();
    const std::string to = gate.destination;
    put_near(gate, 50);
    game().travel.jump(gate);
    ASSERT_TRUE(run_until([&] { return game().pilot.system == to; }, 5));
    // Checked straight after the wait for the new system, before any more time runs: the fade has
    // to cover the moment of the change, and a second later it must be gone.
    EXPECT_EQ(darkness(), 1) << "nobody sees one system become another";
    run_for(1);
    EXPECT_EQ(darkness(), 0);
    EXPECT_TRUE(shows(to));

    ship().take_damage({1e9});
    ASSERT_TRUE(run_until([&] { return game().is_docked(); }, 5));
    EXPECT_EQ(darkness(), 1);
    run_for(1);
    EXPECT_EQ(darkness(), 0);
    EXPECT_TRUE(shows("You wake up in a fresh Settler"));
    EXPECT_TRUE(shows_station());
    restart();
    EXPECT_TRUE(shows_station());
}

} // namespace kt
