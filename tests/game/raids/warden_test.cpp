/*
 * Checks the vault fight, in which the boss can't be hurt while its generators stand and is open
 * for 40 s once they are destroyed. The tests kill generators through the fixture and measure what
 * a hit really takes off. A second mechanic, the lockdown, is timed to the moment its hold falls
 * and its shells land.
 */
#include "game/raids/warden.h"

#include "tests/game/raids/boss_test.h"

namespace kt {
namespace {

class WardenTest : public BossTest {
protected:
    std::vector<Ship*> generators() { return helpers("Aegis Generator"); }
    void destroy_generators() {
        for (Ship* generator : generators()) kill(*generator);
        step();
    }
    // Offers a hit worth this share of the total and returns the share really lost: 0 behind the
    // shield, more than 0.05 of an offered 0.1 when it is down.
    double hurt_by(double share) {
        const double before = boss().hp_frac();
        boss().take_damage({share * boss().hp_total()});
        return before - boss().hp_frac();
    }
};

TEST_F(WardenTest, TheVaultIsOpenForAsLongAsItsShieldIsDown) {
    meet_alone("vault");
    ship().invulnerable = true;
    EXPECT_EQ(phase(), "Aegis shield up: 3 generators left");
    EXPECT_EQ(hurt_by(0.1), 0);
    EXPECT_TRUE(fight().bars()[0].immune);
    kill(*generators()[0]);
    // The list is built anew for each call and no longer holds the first victim, so the same index
    // finds another generator.
    kill(*generators()[0]);
    step();
    EXPECT_EQ(phase(), "Aegis shield up: 1 generator left");
    EXPECT_EQ(hurt_by(0.1), 0);

    destroy_generators();
    EXPECT_EQ(last_message(), "Aegis down! 40 seconds to hurt the vault.");
    EXPECT_EQ(phase(), "Shield down: 40s");
    EXPECT_GT(hurt_by(0.1), 0.05);
    run_for(39);
    EXPECT_GT(hurt_by(0.1), 0.05);
    run_for(1.1);
    EXPECT_EQ(hurt_by(0.1), 0);
    EXPECT_EQ(generators().size(), 3);
}

TEST_F(WardenTest, WingmenShareTheGenerators) {
    meet("vault", 5);
    std::set<Ship*> targets;
    for (int i = 0; i < 3; ++i) targets.insert(fight().post_for(*raids().members()[i], i).target);
    EXPECT_EQ(targets.size(), 3);
    EXPECT_FALSE(targets.contains(&boss()));
    destroy_generators();
    EXPECT_EQ(fight().post_for(ship(), 0).target, &boss());
}

TEST_F(WardenTest, ALockdownHoldsWhoIsNearAndShellsWhoStays) {
    meet("vault", 2);
    Ship &stays = ship(), &leaves = *raids().allies[0], &far = *raids().allies[1];
    run_for(17.8);
    // Moved only 0.2 s before the lockdown is due at about 18 s, so that it has no time to fly
    // back into reach.
    far.set_position(boss().position() + Vec3(0, 0, 6500));
    for (Ship* member : raids().members()) toughen(*member);
    run_for(0.3);
    EXPECT_TRUE(was_told("LOCKDOWN"));
    for (Ship* member : raids().members()) {
        EXPECT_EQ(member->has_ewar(EwarEffect::WEB), member != &far);
        EXPECT_EQ(member->warp_jam(), member == &far ? 0 : 2);
    }
    EXPECT_EQ(fight().zones.size(), 2);
    run_for(5.7);
    leaves.set_position(boss().position() + Vec3(0, 0, -2000));
    // The results are dropped, as only the loss over the next 0.3 s, when the shells land about 6
    // s after the lockdown, is to be compared.
    for (Ship* member : raids().members()) lost(*member);
    run_for(0.3);
    EXPECT_GT(lost(stays), 0.1);
    EXPECT_LT(lost(leaves), 0.05);
    run_for(3);
    EXPECT_FALSE(stays.has_ewar(EwarEffect::WEB));
}

TEST_F(WardenTest, IsLostWhenNobodyLeavesTheMarks) {
    meet_alone("vault");
    expect_defeat("LOCKDOWN: The vault's scramblers and webs lock you down: fly out of the artillery marks!");
}

} // namespace
} // namespace kt
