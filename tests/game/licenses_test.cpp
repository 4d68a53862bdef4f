/*
 * Checks the two ways to a ship licence: experience, which is spent on the next missing licence of
 * a line, and credits, which work at an NPC station. Both feed the same set of licences, which
 * decides what next() returns and which hulls may_fly() allows.
 */
#include "game/account.h"
#include "game/licenses.h"
#include "game/travel.h"
#include "tests/game/game_test.h"
#include "tests/game/own_structure.h"

namespace kt {

TEST_F(GameTest, ExperienceEarnsTheLowestMissingLicence) {
    SpaceGame& g = game();
    g.licenses.earn(500000, "from bounties");
    EXPECT_TRUE(was_told("Frontier Line Destroyer License earned from bounties - you can now buy and fly those hulls"));
    EXPECT_TRUE(g.licenses.has("frontier:2"));
    EXPECT_EQ(g.licenses.experience["frontier"], 90000);

    // Bought out of order, the battlecruisers are skipped.
    g.account.credits = 1200000;
    // Buying takes credits and leaves the 90000 experience alone, which is why that amount turns
    // up again in the last sum.
    g.licenses.buy("frontier:3");
    EXPECT_EQ(g.account.credits, 0);
    EXPECT_EQ(g.licenses.next("frontier"), "frontier:4");
    g.licenses.earn(30000000, "from missions");
    EXPECT_EQ(g.licenses.next("frontier"), "");
    EXPECT_EQ(g.licenses.experience["frontier"], 30090000 - 3500000 - 15000000) << "goes on growing";
}

TEST_F(GameTest, LicencesAreSoldAtStations) {
    SpaceGame& g = game();
    EXPECT_FALSE(g.licenses.may_fly("mule"));
    EXPECT_TRUE(g.licenses.may_fly("finch"));
    g.licenses.buy("prospector:2");
    EXPECT_EQ(last_message(), "Not enough credits for the Prospector Line Cruiser license");
    g.account.credits = 400000;
    undock();
    g.licenses.buy("prospector:2");
    EXPECT_EQ(last_message(), "Dock at an NPC station to buy ship licenses");
    dock();
    // Swaps the dock for the player's own outpost without flying there; the station is kept so
    // that it can be put back for the purchase that works.
    const Ref<SpaceObject> station = std::exchange(g.travel.docked_at, own_structure(g, "outpost"));
    g.licenses.buy("prospector:2");
    EXPECT_EQ(g.account.credits, 400000) << "nor do the player's own sell any";
    g.travel.docked_at = station;
    g.licenses.buy("prospector:2");
    // 400000 - 350000 = 50000.
    EXPECT_EQ(g.account.credits, 50000);
    EXPECT_TRUE(g.licenses.may_fly("mule"));
    forget_messages();
    g.licenses.buy("prospector:2");
    EXPECT_TRUE(messages().empty()) << "held already";
}

} // namespace kt
