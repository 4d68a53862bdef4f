/*
 * Checks the helpers for vectors, rotations, colours, rectangles, easing and time where they are
 * most likely to slip: zero lengths, numbers out of range, malformed text and rounding. The last
 * test takes the shared clock over and must release it again, or later code would see time
 * standing still.
 */
#include "engine/base/math.h"

#include <gtest/gtest.h>
#include <limits>

#include "engine/base/clock.h"

using namespace kt;

namespace {

void expect_near(const Vec3& a, const Vec3& b) { EXPECT_LT(distance(a, b), 1e-9) << a.x << " " << a.y << " " << a.z; }

} // namespace

TEST(LookAlong, PointsTheNoseAnywhere) {
    // Straight up, straight down and a hair beside it are the hard cases, as the up direction then
    // says nothing about the roll.
    for (const Vec3& direction : {Vec3(0, 0, -5), Vec3(3, 4, 12), Vec3(0, 2, 0), Vec3(0, -1, 0), Vec3(1e-9, 1, 0)}) {
        const Quat turn = look_along(direction);
        expect_near(turn * FORWARD, normalized(direction));
        EXPECT_NEAR(glm::length(turn), 1, 1e-12);
        // The top may lean as far as the horizon but not below it, so nothing flies upside down.
        EXPECT_GE((turn * UP).y, -1e-9);
    }
    EXPECT_EQ(look_along(Vec3(0)), Quat(1, 0, 0, 0));
}

TEST(RotationDeg, TurnsAboutZThenXThenY) {
    expect_near(rotation_deg({0, 90, 0}) * Vec3(1, 0, 0), {0, 0, -1});
    // In the opposite order, y first, the same vector would end at -1, 0, 0.
    expect_near(rotation_deg({90, 90, 90}) * Vec3(1, 0, 0), {1, 0, 0}); // to y, to z, to x
}

TEST(Vectors, WithoutLengthDoNoHarm) {
    EXPECT_EQ(normalized(Vec3(0)), Vec3(0));
    EXPECT_EQ(normalized(Vec2(0)), Vec2(0));
    EXPECT_EQ(length(any_perpendicular(Vec3(0))), 1);
}

TEST(ToInt, CutsAndClamps) {
    EXPECT_EQ(to_int(-2.9), -2);
    EXPECT_EQ(to_int(1e10), std::numeric_limits<int>::max());
    EXPECT_EQ(to_int(-1e10), std::numeric_limits<int>::min());
    // NaN lies in no range, so clamping alone would not catch it.
    EXPECT_EQ(to_int(std::nan("")), 0);
    EXPECT_EQ(to_int64(9.3e18), std::numeric_limits<long long>::max());
}

TEST(Color, ReadsAndWritesHtml) {
    const Color none(0, 0, 0, 0);
    EXPECT_EQ(Color::from_html("#ff8000", none), Color(1, 128 / 255.0, 0));
    EXPECT_EQ(Color::from_html("FF800080", none).a, static_cast<float>(128 / 255.0));
    // Half of 255 is 127.5 and rounds up to 128, which is 80 in hex. The alpha is not written.
    EXPECT_EQ(Color(1, 0.5, 0, 0.5).html(), "#ff8000");
    for (const char* text : {"", "#", "ff80", "#ff80zz", "#ff8000000"}) EXPECT_EQ(Color::from_html(text, none), none);
    EXPECT_EQ(Color::from_hsv(1 / 3.0, 1, 1).html(), "#00ff00");
    // The largest part is 0.8, or 204 (cc), and half the saturation leaves 0.4, or 102 (66), for
    // red.
    EXPECT_EQ(Color::from_hsv(0.5, 0.5, 0.8).html(), "#66cccc");
}

TEST(Rect, CutsOffWhatLiesOutsideAndNothingElse) {
    const Rect whole{0, 0, 1, 1}, inside{0.1, 0.1, 0.2, 0.2}; // 0.1 + 0.2 - 0.1 is a little more than 0.2
    EXPECT_EQ(whole.intersection(inside), inside);
    // From -2 to 0.5 in height only 0 to 0.5 remains, and from 0.5 to 4.5 in width only the part
    // up to 1.
    EXPECT_EQ(whole.intersection({0.5, -2, 4, 2.5}), Rect(0.5, 0, 0.5, 0.5));
    EXPECT_EQ(whole.intersection({2, 0, 1, 1}).w, 0);
}

TEST(Ease, StartsAtZeroAndEndsAtOne) {
    for (const Ease kind : {Ease::LINEAR, Ease::OUT_QUAD, Ease::OUT_CUBIC, Ease::OUT_EXPO, Ease::SMOOTH}) {
        EXPECT_EQ(ease(kind, -1), 0);
        EXPECT_EQ(ease(kind, 2), 1);
        EXPECT_GE(ease(kind, 0.5), 0.5);
    }
}

TEST(Clock, MovesOnlyByHandOnceTakenOver) {
    Clock::take_over(1'000'000'000.5);
    const int64_t before = Clock::ticks_msec();
    // 600 steps of a sixtieth make 10 seconds, and the rounding of each step must not add up to a
    // lost millisecond.
    for (int i = 0; i < 600; ++i) Clock::advance(1 / 60.0);
    EXPECT_EQ(Clock::ticks_msec(), before + 10000);
    EXPECT_NEAR(Clock::unix_time(), 1'000'000'010.5, 1e-6);
    Clock::release();
    // After the release, time may not jump back behind what was advanced by hand.
    EXPECT_GE(Clock::ticks_msec(), before + 10000);
    EXPECT_GT(Clock::unix_time(), 1.7e9);
    EXPECT_EQ(Clock::local_time(1'000'000'000).year, 2001);
    // Year and second are the same in every time zone here, so the test does not depend on where
    // it runs.
    EXPECT_EQ(Clock::local_time(1'000'000'000).second, 40);
}
