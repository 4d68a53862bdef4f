/*
 * Checks that a seed gives the same numbers each time, that whole numbers reach both ends of their
 * range and that random directions have length one. The first test compares exact values, the
 * others draw without a chosen seed and allow for chance.
 */
#include "engine/base/random.h"

#include <gmock/gmock.h>

using namespace kt;
using testing::ElementsAre;

// Worlds and shops are drawn from these numbers: with other ones, every planet of a running game would move.
TEST(Random, GivesTheSameNumbersForEver) {
    Random random(42);
    // Braces evaluate their elements from left to right, so the three draws have a certain order.
    EXPECT_THAT((std::vector{random.bits(), random.bits(), random.bits()}),
                ElementsAre(3270867926u, 1795671209u, 1924641435u));
    random.seed(7);
    EXPECT_THAT((std::vector{random.real(), random.real(), random.real()}),
                ElementsAre(0.29650168656371534, 0.9781919633969665, 0.40990554774180055));
    // The same seed again, so the draws can be compared: 0.2965 of the way through six numbers
    // from 1 is 2, and through -2 to 3 it is about -0.517.
    random.seed(7);
    EXPECT_THAT((std::vector{random.whole(1, 6), random.whole(1, 6), random.whole(1, 6)}), ElementsAre(2, 6, 3));
    random.seed(7);
    EXPECT_THAT((std::vector{random.range(-2, 3), random.range(-2, 3), random.range(-2, 3)}),
                ElementsAre(-0.5174915668362501, 2.890959818123598, 0.04952773918619524));

    EXPECT_EQ(text_hash(""), 2166136261u);
    EXPECT_EQ(text_hash("Kestrune"), 2839450842u);
    EXPECT_EQ(text_hash("Größe|poi"), 1855357606u);
}

TEST(Random, WholeNumbersReachBothEnds) {
    Random random;
    int seen[4] = {};
    for (int i = 0; i < 4000; ++i) ++seen[random.whole(-1, 2) + 1];
    // Each of the four numbers is due 1000 times with a spread of about 27, so 150 leaves ample
    // room for chance.
    for (const int count : seen) EXPECT_NEAR(count, 1000, 150);
    // An upper end below the lower one gives the lower one.
    EXPECT_EQ(random.whole(5, 4), 5);
    // The whole span holds more numbers than an int can count, so its size must be computed in a
    // wider type.
    const int any = random.whole(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
    EXPECT_NE(any, random.whole(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

TEST(Random, DirectionsAreUnitVectorsAsFlatAsAskedFor) {
    Random random;
    for (const double flatness : {0.0, 0.7, 1.0}) {
        double highest = 0;
        for (int i = 0; i < 2000; ++i) {
            const Vec3 direction = random.direction(flatness);
            EXPECT_NEAR(length(direction), 1, 1e-9);
            highest = std::max(highest, std::abs(direction.y));
        }
        // A flatness of 0.7 allows heights up to 0.3, and 1 leaves only the horizontal plane.
        EXPECT_NEAR(highest, 1 - flatness, 0.01);
    }
}
