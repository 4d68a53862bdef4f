/*
 * Checks how distances and security levels are shown.
 */
#include <gmock/gmock.h>

#include "data/data.h"

using namespace kt;

TEST(Distance, ReadsAsMetresThenKilometres) {
    const struct {
        double units;
        const char* text;
    } cases[] = {
        {0, "0 m"},      {25.55, "255 m"}, {250, "2,500 m"}, {180 * 1.4, "2,520 m"},  {999.99, "9,999 m"},
        {1000, "10 km"}, {1250, "12 km"},  {2500, "25 km"},  {12000 * 2.3, "276 km"}, {-25.55, "-255 m"},
        {-1, "-10 m"},
    };
    // A unit is ten metres, kilometres start at 1000 units, and fractions are cut towards zero:
    // 1250 reads as 12 km, -25.55 as -255 m.
    for (const auto& c : cases) EXPECT_EQ(GameData::fmt_dist(c.units), c.text);
}

TEST(Security, HasAColour) {
    EXPECT_EQ(GameData::sec_color(0.3), Color(1.0, 0.5, 0.1));
    EXPECT_EQ(GameData::sec_color(1), Color(0.3, 0.6, 1.0));
    EXPECT_EQ(GameData::sec_color(-0.5), GameData::sec_color(0));
    // Levels between two fixed colours are blended.
    const Color between = GameData::sec_color(0.4);
    EXPECT_NEAR(between.g, 0.7, 1e-6);
    EXPECT_NEAR(between.b, 0.15, 1e-6);
}
