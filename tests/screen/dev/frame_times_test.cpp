/*
 * Checks stats_of() with the times 1 to 100, handed over longest first, so that the percentiles
 * are wrong unless they are put in order.
 */
#include "screen/dev/frame_times.h"

#include <gtest/gtest.h>
#include <numeric>

namespace kt {

TEST(FrameTimes, TellTheUsualAndTheWorst) {
    std::vector<double> times(100);
    std::iota(times.rbegin(), times.rend(), 1); // 100 to 1
    const TimeStats stats = stats_of(times);
    EXPECT_DOUBLE_EQ(stats.average, 50.5);
    // Place 95 of the sorted times, counted from 0, holds 96.
    EXPECT_EQ(stats.p95, 96);
    EXPECT_EQ(stats.p99, 100);
    EXPECT_EQ(stats.longest, 100);
    EXPECT_EQ(stats_of({7}).p99, 7);
    EXPECT_EQ(stats_of({}).longest, 0);
}

} // namespace kt
