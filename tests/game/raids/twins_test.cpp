/*
 * Checks the fight against two galleons that protect each other when close and must die within 15
 * s of one another. The fixture wins its way to the fight, and the tests then move or kill one
 * twin directly and read the effect from damage shares, phase text and messages.
 */
#include "game/raids/twins.h"

#include "tests/game/raids/siege_test.h"

namespace kt {
namespace {

class TwinsTest : public SiegeTest {
protected:
    TwinsTest() { reach("twins"); }
    Twins& twins() { return fight<Twins>(); }
};

TEST_F(TwinsTest, CloseTogetherTheyShareTheirShields) {
    // The link ends between 1580 and 1600, measured from centre to centre. Linked, a twin takes
    // 0.2 * 0.7 = 0.14 of a hit, otherwise 0.7.
    const struct {
        double apart, taken;
        const char* line;
    } cases[] = {
        {1580, 0.2 * 0.7, "Shield link: 80% less damage. Pull them apart!  You: team "},
        {1600, 0.7, "Kill both galleons within 15 s of each other.  You: team "},
    };
    for (const auto& c : cases) {
        twins().vesper->set_position(twins().morrow->position() + Vec3(c.apart, 0, 0));
        step();
        EXPECT_NEAR(taken(*twins().morrow), c.taken, 0.001);
        EXPECT_NEAR(taken(*twins().vesper), c.taken, 0.001);
        EXPECT_THAT(phase(), StartsWith(c.line));
    }
    EXPECT_TRUE(was_told("SHIELD LINK"));
}

// Who is told to shoot the other galleon stays where he is: the jump brought it to him.
TEST_F(TwinsTest, AJumpSwapsTheTargetsOfTheTeams) {
    EXPECT_TRUE(run_until([&] { return was_told("Jump Swap"); }, 61));
    EXPECT_THAT(phase(), EndsWith("You: team 2 (Morrow)."));
    // The phase text would begin with "Shield link" if the teams had dragged the twins together
    // after the swap.
    for (int i = 0; i < 40; ++i) {
        run_for(1);
        EXPECT_THAT(phase(), StartsWith("Kill both")) << i;
    }
}

TEST_F(TwinsTest, OneAloneBringsTheOtherBack) {
    kill(*twins().morrow);
    EXPECT_EQ(last_message(), "Morrow falls: Kill the other twin within 15 s!");
    run_for(5);
    EXPECT_EQ(phase(), "Vesper is beaming its twin's crew aboard: kill it within 10s or the twin is back");
    run_for(10.1);
    EXPECT_TRUE(was_told("Recrewed"));
    ASSERT_TRUE(twins().morrow);
    EXPECT_NEAR(twins().morrow->hp_frac(), 0.4, 0.01);

    // This time the second kill comes after 14 s, inside the 15 s window, so the fight ends.
    kill(*twins().vesper);
    run_for(14);
    kill(*twins().morrow);
    step();
    EXPECT_EQ(raids().state, RaidState::INTERMISSION);
}

TEST_F(TwinsTest, ALeechMineDrainsWhomeverItReaches) {
    run_for(12.1);
    EXPECT_EQ(bars().back(), "Leech Mine");
    const Ref<Ship> mine = helpers("Leech Mine").front();
    double left = 1;
    const std::vector<Ship*> group = raids().members(); // of this frame
    // The cap is refilled before each step, so left shows the loss of a single frame. The loop
    // stops once the mine is gone, which leaves the value of the ship it reached.
    for (Ship* ship : group) {
        if (!Fight::alive(mine)) break;
        mine->set_position(ship->position());
        ship->cap = ship->max_cap;
        step();
        left = ship->cap / ship->max_cap;
    }
    EXPECT_LT(left, 0.71);
}

TEST_F(TwinsTest, AGroupThatFollowsTheCallsWins) {
    EXPECT_TRUE(win()) << last_message();
    EXPECT_FALSE(was_told("ENRAGED"));
}

} // namespace
} // namespace kt
