/*
 * Checks the texts and limits of electronic warfare: what each effect says it does, and how the
 * size or mass of the target changes a jam or a web.
 */
#include <gmock/gmock.h>

#include "data/data.h"

using namespace kt;

TEST(Ewar, TellsWhatAnEffectDoes) {
    using enum EwarEffect;
    const struct {
        EwarEffect effect;
        double strength;
        std::string_view text;
    } cases[] = {
        {WEB, 0.35, "-35% max speed"},
        {TDISRUPT, 0.25, "-25% turret range & tracking"},
        {DAMP, 0.3, "-30% lock range"},
        {POINT, 1, "1 warp point"},
        {POINT, 2, "2 warp points"},
        {SCRAM, 2, "2 warp points · shuts down microwarp drives"},
        {PAINT, 0.25, "+25% signature (easier to hit and lock)"},
        {NEUT, 45, "drains 45 capacitor"},
        {NOS, 30, "drains 30 capacitor into your own"},
        {JAM, 0.35, "35% chance per cycle to break all target locks (less on big hulls)"},
        {NONE, 1, ""},
    };
    // Strength is a share for some effects and a plain amount for others, so 0.35 reads as 35% but
    // 45 as 45 capacitor.
    for (const auto& c : cases) EXPECT_EQ(GameData::ewar_effect_text(c.effect, c.strength), c.text);
}

TEST(Ewar, JamsBigHullsLess) {
    const struct {
        // The chances fit a factor of sqrt(6 / radius) held between 0.2 and 1: radius 20 gives
        // 0.35 * 0.548 = 0.1917, and from 150 on it stays at 0.07. A strength of 1 still stops at
        // 0.95.
        double strength, radius, chance;
    } cases[] = {{0.35, 0, 0.35},   {0.35, 6, 0.35},   {0.35, 20, 0.1917},
                 {0.35, 150, 0.07}, {0.35, 500, 0.07}, {1, 4, 0.95}};
    for (const auto& c : cases) EXPECT_NEAR(GameData::jam_chance(c.strength, c.radius), c.chance, 1e-4);
}

TEST(StasisWeb, HoldsLightHullsBetter) {
    const struct {
        double own, target, factor;
    } cases[] = {{2, 8, 0.5}, {8, 2, 1.6}, {3, 3, 1}, {2, 0, 1.6}, {0, 2, 0.5}};
    // The factor runs from 0.5 to 1.6, and a mass of 0 on either side lands on a limit instead of
    // dividing by zero.
    for (const auto& c : cases) EXPECT_EQ(GameData::web_mass_mult(c.own, c.target), c.factor);
    EXPECT_EQ(GameData::web_strength(0.6, 8, 2), GameData::EWAR_MAX_STRENGTH);
    EXPECT_EQ(GameData::ship_mass("drone_light_1"), GameData::DEFAULT_INERTIA);
    EXPECT_EQ(GameData::class_mass("Other"), GameData::DEFAULT_INERTIA);
    EXPECT_NEAR(GameData::class_mass("Frigates"), 2.19, 0.01);
    EXPECT_NEAR(GameData::class_mass("Capitals"), 12.97, 0.01);
    EXPECT_EQ(GameData::web_vs_classes(0.5, "wren"),
              "-50% vs Frigate · -36% vs Cruiser · -26% vs Battleship · -25% vs Capital");
}
