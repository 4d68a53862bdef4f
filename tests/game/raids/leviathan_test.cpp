/*
 * Tests the carrier's beam, first as plain geometry and then in the fight, along with its repair
 * drones, its frenzy and a whole fight won by following the calls. The tests of the fight start
 * from a boss that the fixture has already reached, and read its phase text and messages to know
 * where they are.
 */
#include "game/raids/leviathan.h"

#include "tests/game/raids/siege_test.h"

namespace kt {
namespace {

TEST(Sweep, CatchesWhoIsInTheRingWhereTheBeamPoints) {
    static constexpr double R = 90; // of the carrier
    // The ring goes from 300 to 3500 beyond the hull, and the beam reaches between 13 and 15
    // degrees to either side. Bearings turn from +x to +z, so -z is 270. Those of 350 and 180
    // check the wrap: 350 is just 10 degrees from 0. Height doesn't count.
    const struct {
        Vec3 offset;
        double bearing; // degrees
        bool caught;
    } cases[] = {
        {{1000, 0, 0}, 0, true},      {{1000, 0, 0}, 13, true},    {{1000, 0, 0}, 15, false},
        {{1000, 0, 0}, 350, true},    {{0, 0, -1000}, 270, true},  {{1000, 400, 0}, 0, true},
        {{R + 299, 0, 0}, 0, false},  {{R + 301, 0, 0}, 0, true},  {{R + 3499, 0, 0}, 0, true},
        {{R + 3501, 0, 0}, 0, false}, {{-1000, 0, -1}, 180, true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Leviathan::is_swept(c.offset, R, radians(c.bearing)), c.caught) << c.offset.x << " " << c.bearing;
}

class LeviathanTest : public SiegeTest {
protected:
    LeviathanTest() { reach("leviathan"); }
};

TEST_F(LeviathanTest, TheSweepSparesWhoIsUnderTheHull) {
    const auto sweeps = [&] { return phase() == "Broadside Sweep!"; };
    ASSERT_TRUE(run_until(sweeps, 20));
    const Vec3 place = boss().position();
    for (Ship* member : raids().members()) {
        toughen(*member);
        // Everybody goes under the hull first; then the player alone is moved out to 1500, into
        // the ring.
        member->set_position(Leviathan::below_hull(place, boss().radius, member->position(), member->radius));
    }
    leave_group_for(place + Vec3(1500, 0, 0));
    std::map<Ship*, int> swept;
    while (sweeps()) {
        step();
        // Shields are refilled each frame, so every hit is judged by itself. Being counted once
        // means that the beam doesn't strike again while it passes over the ship.
        for (Ship* member : raids().members())
            if (lost(*member) > 0.05) ++swept[member]; // its guns take less
    }
    EXPECT_THAT(swept, testing::ElementsAre(testing::Pair(&ship(), 1)));
    EXPECT_LT(distance(boss().position(), place), 40) << "it stands still meanwhile";
}

TEST_F(LeviathanTest, HalfBeatenItIsRepairedAndThenItRages) {
    // Skips through the fight, with a frame after each skip, until the news has been announced.
    const auto beat_until = [&](std::string_view news) {
        while (!was_told(news)) fight().dev_skip(), step();
    };
    beat_until("Repair drones");
    EXPECT_EQ(last_message(),
              "Repair drones: Six repair drones head for the carrier: each that arrives repairs it 5%.");
    // One for the carrier and one for each of the six drones.
    EXPECT_EQ(bars().size(), 7);
    step();
    const double before = boss().hp_frac();
    // Put where it was heading, the drone arrives in the next frame: a carrier at 0.50 goes to
    // 0.55, and the drone's bar disappears.
    helpers("Repair Drone").front()->set_position(boss().position());
    step();
    EXPECT_NEAR(boss().hp_frac(), before + 0.05, 0.005);
    EXPECT_EQ(bars().size(), 6);

    beat_until("HIVE FRENZY");
    EXPECT_EQ(phase(), "HIVE FRENZY");
}

TEST_F(LeviathanTest, AGroupThatFollowsTheCallsWins) {
    EXPECT_TRUE(win()) << last_message();
    // Winning isn't enough: it has to happen before the boss gets that far.
    EXPECT_FALSE(was_told("ENRAGED"));
}

} // namespace
} // namespace kt
