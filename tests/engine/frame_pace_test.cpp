#include "engine/frame_pace.h"

#include <gtest/gtest.h>

using namespace kt;

// How many frames a second the game draws that needs 2 ms for each, on a display that makes it wait every so many
// microseconds, or never.
static double frames_per_second(int rate, int64_t display) {
    static constexpr int FRAMES = 10'000;
    FramePace pace;
    int64_t now = 0;
    for (int i = 0; i < FRAMES; ++i) {
        now += 2000;
        if (display) now += display - now % display;
        now += pace.wait(now, rate);
    }
    return FRAMES * 1e6 / static_cast<double>(now);
}

TEST(FramePace, KeepsToTheRateOfADisplayThatDoesNotWait) {
    EXPECT_NEAR(frames_per_second(60, 0), 60, 1.1);
    EXPECT_NEAR(frames_per_second(144, 0), 144, 1.1);
    EXPECT_NEAR(frames_per_second(59, 16'683), 59.94, 0.01) << "a display that waits loses no frame";
}

TEST(FramePace, GivesNothingBackAfterAPause) {
    FramePace pace;
    for (const int64_t now : {1'000'000, 9'000'000})
        for (int frame = 0; frame < 10; ++frame) {
            const int64_t wait = pace.wait(now, 99); // frames that take no time at all
            EXPECT_EQ(wait, std::max(frame - 3, 0) * 10'000) << frame;
        }
}
