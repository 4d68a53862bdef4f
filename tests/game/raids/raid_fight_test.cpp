/*
 * Checks the rules a fight is built on: timers, phase floors, damage by share, enrage, strength
 * estimates, targeting and cleanup. The timer test drives a bare fight by setting its clock. The
 * others run in an arena whose fight has been replaced with a calm one; they change state directly
 * and call step() where the fight has to notice it in its next frame.
 */
#include "game/raids/fight.h"

#include "game/account.h"
#include "game/fleet/drones.h"
#include "game/star_system.h"
#include "tests/game/raids/raid_test.h"

namespace kt {

// What all fights are made of.
class RaidFightTest : public RaidTest {
protected:
    RaidFightTest() { enter_calm_fight(); }
    Fight& fight() { return *raids().fight; }
};

// The period is 2 at a pace of 1. Each firing sets the next time from the moment of the call, so
// the late one at 9 leads to 11 and not to a burst of missed ones. The pace of 0.5 counts when the
// firing at 11 sets the next one, at 12.
TEST(RaidFight, ATimerFiresWhenAskedAndNeverCatchesUp) {
    CalmFight fight;
    const auto fires = [&](std::string_view timer, double at, double first = -1) {
        fight.t = at;
        return fight.every(timer, 2, first);
    };
    EXPECT_TRUE(fires("at once", 0, 0));
    EXPECT_FALSE(fires("at once", 1.9));
    EXPECT_TRUE(fires("at once", 2));

    EXPECT_FALSE(fires("later", 0));
    EXPECT_TRUE(fires("later", 9)) << "it was due three times";
    EXPECT_FALSE(fires("later", 10));
    fight.pace = 0.5;
    EXPECT_FALSE(fires("later", 10.9)) << "a new pace counts from the next time on";
    EXPECT_TRUE(fires("later", 11));
    EXPECT_TRUE(fires("later", 12));
}

TEST_F(RaidFightTest, NoHitSkipsAPhase) {
    std::vector<int> begun;
    fight().floors = {{0.6, [&] { begun.push_back(60); }}, {0.3, [&] { begun.push_back(30); }}};
    const auto hit = [&](double share) {
        boss().take_damage({share * boss().hp_total(), &ship()});
        return boss().hp_frac();
    };
    EXPECT_NEAR(hit(0.3), 0.7, 1e-9);
    EXPECT_NEAR(hit(5), 0.6, 1e-9);
    EXPECT_TRUE(begun.empty()) << "before the next frame";
    step();
    EXPECT_EQ(begun, std::vector{60});
    // This brings the boss back to 0.9. The same huge hit now passes the used floor at 0.6 and is
    // stopped by the one at 0.3.
    boss().heal_frac(0.3);
    EXPECT_NEAR(hit(5), 0.3, 1e-9) << "a floor holds once";
    boss().take_damage({1e12, &ship()});
    EXPECT_TRUE(fight().done);
}

TEST_F(RaidFightTest, HitsAreSharesOfTheVictimAndGrowWithTheEnrage) {
    Ship& victim = *raids().allies[0];
    victim.set_fit({}); // no resistances but those of the hull
    const double full = points(victim);
    const auto lost_by = [&](double share) {
        // A full shield before each hit makes the losses comparable.
        victim.shield = victim.max_shield;
        const double before = points(victim);
        fight().hit(&victim, share, &boss());
        return before - points(victim);
    };
    EXPECT_EQ(lost_by(0), 0);
    const double lost = lost_by(0.02);
    EXPECT_GT(lost, 0);
    EXPECT_LE(lost, 0.02 * full);
    fight().t = fight().enrage_at;
    step();
    EXPECT_TRUE(was_told("ENRAGED: Calm has run out of patience"));
    EXPECT_EQ(fight().pace, 0.6);
    EXPECT_NEAR(lost_by(0.02), 3 * lost, 1e-6);
}

TEST_F(RaidFightTest, AnUnarmedGroupStillCountsForSomething) {
    EXPECT_GT(fight().group_dps(), 1000);
    for (Ship* member : raids().members()) member->set_fit({});
    // Four unarmed ships give 160 and the player alone 150, so the estimate does not shrink with
    // the head count, and hit points derived from it stay above zero.
    EXPECT_EQ(fight().group_dps(), 160);
    for (Wingman* ally : raids().allies) ally->remove_quietly();
    EXPECT_EQ(fight().group_dps(), 150);
    EXPECT_EQ(fight().hp_for(10), 10 * fight().gdps * Fight::EFF);
}

TEST_F(RaidFightTest, WhoHasNoTargetTakesTheNearestEnemy) {
    EXPECT_EQ(fight().post_for(ship(), 0).target, &boss());
    // With a multiplier of 0 the boss cannot be hurt and is passed over as a target, which leaves
    // the two pirates.
    boss().dmg_mult = 0;
    Ship& near = fight().spawn_pirate("syn_marauder", ship().position() + Vec3(0, 0, 500));
    fight().spawn_pirate("syn_marauder", ship().position() + Vec3(0, 0, 800));
    step();
    EXPECT_EQ(fight().post_for(ship(), 0).target, &near);
    for (Ship* pirate : fight().live(fight().adds)) pirate->set_position(ship().position() + Vec3(0, 10000, 0));
    boss().set_position(ship().position() + Vec3(0, 0, 10000));
    EXPECT_EQ(fight().post_for(ship(), 0).target, nullptr);
}

TEST_F(RaidFightTest, WhatAFightBroughtGoesWithIt) {
    Ship& carrier = fight().spawn_pirate("syn_marauder", ship().position() + Vec3(0, 0, 500));
    carrier.npc_drone_bay = {"npc_raider_drone"};
    game().drones->npc_launch(carrier, ship());
    const long long credits = game().account.credits;
    fight().cleanup();
    // The raid's reward arrives in these frames. The exact sum shows that removing the pirate and
    // its drones paid nothing.
    for (int i = 0; i < 3; ++i) step();
    EXPECT_EQ(game().account.credits, credits + RaidData::RAIDS["brood"].reward) << "and no bounty";
    for (SpaceObject* object : game().star_system.objects()) {
        const Ship* left = is_far(object->position()) ? object->as_ship() : nullptr;
        EXPECT_TRUE(!left || raids().is_member(left)) << left->display_name;
    }
}

} // namespace kt
