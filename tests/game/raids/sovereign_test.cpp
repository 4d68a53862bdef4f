/*
 * Plays the brood fight with a lone pilot and checks what runs on a clock: pods that launch
 * cruisers when a 30 s countdown ends, and acid zones and frigate swarms that come with time
 * alone. The tests stop just before and just after each deadline, so a change of timing in the
 * fight shows up here.
 */
#include "game/raids/sovereign.h"

#include "tests/game/raids/boss_test.h"

namespace kt {
namespace {

class SovereignTest : public BossTest {
protected:
    SovereignTest() { meet_alone("brood"); }
    std::vector<Ship*> pods() { return helpers("Hatchery Pod"); }
};

TEST_F(SovereignTest, EachPodThatIsLeftLaunchesTwoCruisers) {
    ship().invulnerable = true;
    wear_down(0.5);
    EXPECT_EQ(last_message(), "Hatchery pods! Four hatchery pods launch cruisers in 30 s: kill them.");
    EXPECT_EQ(phase(), "Hatchery pods launch in 30s (4 left)");
    EXPECT_EQ(fight().bars().size(), 5);
    kill(*pods()[0]);
    run_for(29);
    EXPECT_EQ(phase(), "Hatchery pods launch in 1s (3 left)");
    EXPECT_EQ(pirates_of("hive", "cruiser"), 0);
    // 29 + 1.1 s passes the 30 s countdown. Three of the four pods are left, so 3 * 2 = 6 cruisers
    // come.
    run_for(1.1);
    EXPECT_TRUE(was_told("The pods launched: Hive cruisers join the fight."));
    EXPECT_EQ(pirates_of("hive", "cruiser"), 6);
    EXPECT_TRUE(pods().empty());
}

TEST_F(SovereignTest, PodsThatDieInTimeLaunchNothing) {
    ship().invulnerable = true;
    wear_down(0.5);
    run_for(20);
    wear_down(0.5);
    EXPECT_EQ(phase(), "Hatchery pods launch in 30s (8 left)") << "the second clutch gives the first more time";
    for (Ship* pod : pods()) kill(*pod);
    step();
    EXPECT_EQ(phase(), "Hatchery pods destroyed.");
    run_for(31);
    EXPECT_EQ(pirates_of("hive", "cruiser"), 0);
}

TEST_F(SovereignTest, SwarmsAndAcidComeByThemselves) {
    ship().invulnerable = true;
    // The acid comes between 7.9 and 8.1 s, the first swarm of three between 11.8 and 12.1 s, and
    // just one more swarm within the next 30 s.
    run_for(7.9);
    EXPECT_TRUE(fight().zones.empty());
    run_for(0.2);
    EXPECT_EQ(fight().zones.size(), 2);
    run_for(3.7);
    EXPECT_EQ(pirates_of("hive", "frigate"), 0);
    run_for(0.3);
    EXPECT_TRUE(was_told("Brood swarm"));
    EXPECT_EQ(pirates_of("hive", "frigate"), 3);
    run_for(30);
    EXPECT_EQ(pirates_of("hive", "frigate"), 6);
}

TEST_F(SovereignTest, IsLostWhenThePodsLaunch) {
    wear_down(0.5);
    raids().follow_calls(true); // with empty guns
    game().flown().cargo_items.clear();
    expect_defeat("The pods launched");
}

} // namespace
} // namespace kt
