/*
 * Tests the fight in the raid "hollow_sun": the overheating at half strength with its coolant
 * barges, the torpedo that brands a ship, and the ray that corrodes armor. Where a single blow is
 * measured, the test runs until shortly before it, gives the ships fresh shields and then runs
 * just past it, so that other fire hardly counts.
 */
#include "game/raids/ignis.h"

#include "tests/game/raids/boss_test.h"

namespace kt {
namespace {

class IgnisTest : public BossTest {
protected:
    std::vector<Ship*> barges() { return helpers("Coolant Barge"); }
    // Null while no ship is branded, and again after the torpedo has hit.
    Ship* branded() { return fight<Ignis>().branded; }
};

TEST_F(IgnisTest, TheReactorIsVentedForEachBargeThatIsLeft) {
    meet_alone("hollow_sun");
    ship().invulnerable = true;
    wear_down(0.5);
    EXPECT_EQ(phase(), "REACTOR OVERHEAT: 4 coolant barges, vents in 40s");
    EXPECT_TRUE(boss().is_immune());
    kill(*barges()[0]);
    kill(*barges()[0]);
    // With the 0.3 seconds below this passes the 40 seconds of the countdown. The ship has to be
    // vulnerable by then, or it would lose nothing.
    run_for(39.8);
    ship().invulnerable = false;
    toughen(ship());
    run_for(0.3);
    EXPECT_TRUE(was_told("VENT: 2 coolant barges left: the dreadnought vents its reactor"));
    EXPECT_GT(lost(ship()), 0.2);
    EXPECT_FALSE(boss().is_immune());
    EXPECT_TRUE(barges().empty());
}

TEST_F(IgnisTest, WithoutBargesTheReactorCoolsDown) {
    meet_alone("hollow_sun");
    ship().invulnerable = true;
    wear_down(0.5);
    // The loop runs over a copy of the list, so killing doesn't disturb it.
    for (Ship* barge : barges()) kill(*barge);
    step();
    EXPECT_EQ(last_message(), "Ignis cools down: Its armor shutters are open again.");
    EXPECT_FALSE(boss().is_immune());
    // Runs past the time when the vent would have come.
    run_for(40);
    EXPECT_FALSE(was_told("VENT"));
}

TEST_F(IgnisTest, ATorpedoHurtsThoseAroundItsTarget) {
    meet("hollow_sun", 5);
    // Ends the test if nobody is branded, since the pointer is followed next.
    ASSERT_TRUE(run_until([&] { return branded() != nullptr; }, 11));
    Ship& carrier = *branded();
    EXPECT_TRUE(was_told(strf("TORPEDO LOCK on %s", raids().member_name(carrier))));
    EXPECT_NE(&carrier, fight().fixate(boss())) << "it has enough to bear";
    run_for(6.8);
    int place = 0;
    for (Ship* member : raids().members()) {
        // The first of the others stands 200 away, the second 2000, the third 3000, so just one is
        // near enough to be hurt.
        if (member != &carrier)
            member->set_position(carrier.position() + Vec3(++place == 1 ? 200 : 1000 * place, 0, 0));
        toughen(*member);
    }
    run_for(0.3);
    EXPECT_EQ(branded(), nullptr);
    // lost() fills the shield again, so it can be asked once and the result has to be kept.
    const double own = lost(carrier);
    EXPECT_GT(own, 0.02);
    place = 0;
    for (Ship* member : raids().members()) {
        if (member == &carrier) continue;
        // The members come in the same order as above, so the first is again the near one.
        if (++place == 1)
            EXPECT_GT(lost(*member), 1.5 * own); // the boss may have shot the carrier, too
        else
            EXPECT_LT(lost(*member), 0.04);
    }
}

TEST_F(IgnisTest, TheBrandedShipLeavesAndTheOthersMakeRoom) {
    meet("hollow_sun", 5);
    ASSERT_TRUE(run_until([&] { return branded() != nullptr; }, 11));
    Ship& carrier = *branded();
    // Anyone but the carrier: the second member if the carrier is the first, otherwise the first.
    Ship& friendly = *raids().members()[&carrier == raids().members()[0] ? 1 : 0];
    friendly.set_position(carrier.position() + Vec3(100, 0, 0));
    // No frame passes between asking for the two posts, so both distances are from where the
    // carrier still stands.
    const Vec3 flees_to = *fight().post_for(carrier, 0).pos, makes_room = *fight().post_for(friendly, 1).pos;
    EXPECT_NEAR(distance(flees_to, carrier.position()), 600, 1);
    EXPECT_NEAR(distance(makes_room, carrier.position()), 520, 1);
}

TEST_F(IgnisTest, ItsRayEatsIntoTheArmor) {
    meet_alone("hollow_sun");
    ship().invulnerable = true;
    run_for(3.1);
    EXPECT_EQ(ship().corrosion_stacks(), 1);
    // At one every three seconds, 36.1 seconds would make 12 stacks; they end at ten.
    run_for(33);
    EXPECT_EQ(ship().corrosion_stacks(), 10);
    // Out of the ray's reach, where the stacks wear off.
    ship().set_position(boss().position() + Vec3(0, 0, 9500));
    run_for(12.1);
    EXPECT_EQ(ship().corrosion_stacks(), 0);
}

TEST_F(IgnisTest, IsLostWhenTheBargesLive) {
    meet_alone("hollow_sun");
    ship().invulnerable = true;
    wear_down(0.5);
    // Invulnerable until a second before the vent, so that nothing else kills the ship first.
    run_for(39);
    ship().invulnerable = false;
    ship().shield = 0; // as it is after half a fight
    expect_defeat("VENT: 4 coolant barges left");
}

} // namespace
} // namespace kt
