/*
 * Checks the arithmetic of weapons and the texts that show it: the share of a bomb's damage, rates
 * at the start and at full effect, corrosion stacks and capital weapons. The rate tests feed plain
 * numbers to dps_pair() first and then table ids to the functions for weapons and remote repair.
 * The texts at the end repeat several of those results in rounded form, so a change in the table
 * can fail both.
 */
#include <gmock/gmock.h>

#include "data/data.h"

using namespace kt;
using enum Bonus;

TEST(Bombs, SpareSmallHulls) {
    const ModuleDef bomb{.sig = 8};
    // The share is radius * paint / sig, held between 0.25 and 1. With a sig of 8, radius 5 and
    // paint 1.3 give 6.5 / 8 = 0.8125, while radius 1 would give 0.125 and is lifted to 0.25.
    const struct { double radius, paint, share; } cases[] = {{2, 1, 0.25}, {1, 1, 0.25}, {10, 1, 1}, {5, 1.3, 0.8125}};
    for (const auto& c : cases) EXPECT_DOUBLE_EQ(GameData::aoe_sig_mult(bomb, c.radius, c.paint), c.share);
    // A weapon without sig does full damage whatever the size of the hull.
    EXPECT_EQ(GameData::aoe_sig_mult("shock_s_1", 1), 1);
}

TEST(Rates, GoFromTheFirstCycleToFullSpeed) {
    // A ramp multiplies: 13 / 2 = 6.5 grows by 150% to 16.25. Stacks add: 14 / 3 plus 1.4 * 10.
    // When the cycle outlasts the effect only one stack counts, for its six seconds: (16 + 2 * 6)
    // / 8 = 3.5. A cycle of zero is treated as 0.01, which avoids dividing by zero.
    const struct {
        DpsPair rates;
        double base, top;
    } cases[] = {
        {GameData::dps_pair(13, 2, 1.5), 6.5, 16.25},
        {GameData::dps_pair(14, 3, 0, 1.4, 10, 6), 14 / 3.0, 14 / 3.0 + 14},
        {GameData::dps_pair(16, 8, 0, 2, 10, 6), 2, 3.5}, // the stack runs out before the next hit
        {GameData::dps_pair(1, 0), 100, 100},
        {GameData::weapon_dps("", "pulse_laser_1"), 14, 14},
        {GameData::weapon_dps("", "corrosion_s_1", {}, "canister_lingering"), 14 * 0.7 / 3, 14 * 0.7 / 3 + 14 * 1.12},
        {GameData::weapon_dps("", "rail_1", {}, "no such charge"), 17.5, 17.5},
        {GameData::remote_hps("", "regen_s_1"), 2.5, 16.5},
        {GameData::remote_hps("", "mendbeam_s_1"), 6, 15},
        {GameData::remote_hps("", "remote_armor_s_1"), 12.5, 12.5},
    };
    for (const auto& c : cases) {
        EXPECT_NEAR(c.rates.base, c.base, 1e-9);
        EXPECT_NEAR(c.rates.top, c.top, 1e-9);
    }
}

TEST(Corrosion, StacksFollowTheHull) {
    // Stacks come out whole: 10 * 1.25 = 12.5 becomes 13. A weapon without lasting damage reports
    // 1, not 0.
    const HullDef plain, better{.bonuses = {{CORROSION_STACKS, 20}}}, best{.bonuses = {{CORROSION_STACKS, 25}}};
    EXPECT_EQ(GameData::dot_stacks(plain, "corrosion_s_1"), 10);
    EXPECT_EQ(GameData::dot_stacks(better, "corrosion_s_1"), 12);
    EXPECT_EQ(GameData::dot_stacks(best, "corrosion_s_1"), 13);
    EXPECT_EQ(GameData::dot_stacks(best, "pulse_laser_1"), 1);
}

TEST(CapitalWeapons, AreWhatSiegeBoosts) {
    EXPECT_TRUE(GameData::is_capital_weapon("shock_c_1"));
    EXPECT_TRUE(GameData::is_capital_weapon("cap_rail_1"));
    // This module needs a capital hull but is no weapon, so being restricted to capitals is not
    // enough.
    EXPECT_FALSE(GameData::is_capital_weapon("remote_armor_xl_1"));
    EXPECT_FALSE(GameData::is_capital_weapon("pulse_laser_1"));
}

TEST(WeaponTexts, ShowWhatTheWeaponDoes) {
    // Texts show ten times the table's distance: a radius of 120 * 1.4 = 168 reads 1,680 m. No
    // hull is given, so only the general stretch applies.
    EXPECT_EQ(GameData::aoe_desc("shock_s_1"),
              "40 dmg (Kin 60% · Exp 40%) / 6.0s to everything within 1,680 m around your ship  ·  18 cap");
    EXPECT_EQ(GameData::aoe_desc("bomb_s_1"),
              "55 dmg (Exp 100%) / 5.0s to everything within 350 m at the bomb's impact "
              "point  ·  range 9,100 m  ·  full damage on 40 m+ hulls  ·  3.0 cap");
    // Same numbers as in the rate test, rounded for display: 16.25 reads 16.3.
    EXPECT_EQ(GameData::special_weapon_desc("conduit_s_1"),
              "13 dmg / 2.0s, ramps +10% per cycle to +150%  ·  Th 60% · Kin 40%\n"
              "DPS 6.5 base -> 16.3 at full ramp  ·  optimal 2,380 m + 1,540 m falloff  ·  2.0 cap");
    EXPECT_EQ(GameData::special_weapon_desc("corrosion_s_1"),
              "14 dmg / 3.0s + Corrosion 1.4 dmg/s per stack (max 10, 6s)  ·  Exp 70% · Kin 30%\n"
              "DPS 4.7 on the first hit -> 18.7 at full stacks  ·  range 5,320 m  ·  2.0 cap");
    EXPECT_EQ(GameData::siege_desc("siege_1"),
              "x2.0 capital weapon damage · x0.75 capital tracking · locks you in place for "
              "60s · 10 fuel blocks + 500 cap per cycle");
}
