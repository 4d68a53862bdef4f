#include "tests/game/game_test.h"
#include "tests/game/own_structure.h"

namespace kt {

TEST_F(GameTest, ExperienceEarnsTheLowestMissingLicence) {
    SpaceGame& g = game();
    g.earn_license(500000, "from bounties");
    EXPECT_TRUE(was_told("Frontier Line Destroyer License earned from bounties - you can now buy and fly those hulls"));
    EXPECT_TRUE(g.has_license("frontier:2"));
    EXPECT_EQ(g.license_xp["frontier"], 90000);

    // Bought out of order, the battlecruisers are skipped.
    g.credits = 1200000;
    g.buy_license("frontier:3");
    EXPECT_EQ(g.credits, 0);
    EXPECT_EQ(g.next_license("frontier"), "frontier:4");
    g.earn_license(30000000);
    EXPECT_EQ(g.next_license("frontier"), "");
    EXPECT_EQ(g.license_xp["frontier"], 30090000 - 3500000 - 15000000) << "goes on growing";
}

TEST_F(GameTest, LicencesAreSoldAtStations) {
    SpaceGame& g = game();
    EXPECT_FALSE(g.hull_unlocked("mule"));
    EXPECT_TRUE(g.hull_unlocked("finch"));
    g.buy_license("prospector:2");
    EXPECT_EQ(last_message(), "Not enough credits for the Prospector Line Cruiser license");
    g.credits = 400000;
    undock();
    g.buy_license("prospector:2");
    EXPECT_EQ(last_message(), "Dock at an NPC station to buy ship licenses");
    dock();
    const Ref<SpaceObject> station = std::exchange(g.docked_station, own_structure(g, "outpost"));
    g.buy_license("prospector:2");
    EXPECT_EQ(g.credits, 400000) << "nor do the player's own sell any";
    g.docked_station = station;
    g.buy_license("prospector:2");
    EXPECT_EQ(g.credits, 50000);
    EXPECT_TRUE(g.hull_unlocked("mule"));
    forget_messages();
    g.buy_license("prospector:2");
    EXPECT_TRUE(messages().empty()) << "held already";
}

} // namespace kt
