/*
 * These tests cover pictures in memory: saving and reading them as PNG, blending, resizing and
 * cropping, and the noise function as well. Pictures are small and mostly of plain colours, so
 * that single pixels can be compared with values worked out by hand.
 */
#include "engine/render/image.h"

#include <gtest/gtest.h>

#include "engine/render/noise.h"
#include "tests/engine/base/temp_folder.h"

using namespace kt;

TEST(Image, APngKeepsEveryPixel) {
    const TempFolder folder;
    Image image(3, 2, {1, 0, 0, 0.2});
    image.set_pixel(2, 1, {0, 0.6, 1});
    ASSERT_TRUE(image.save_png(folder.path / "a.png"));
    const Image read = Image::load(folder.path / "a.png");
    ASSERT_EQ(read.width(), 3);
    // Exact comparison works as 0.2 and 0.6 are 51 and 153 of 255, which eight bits hold without
    // rounding.
    EXPECT_EQ(read.pixel(0, 0), Color(1, 0, 0, 0.2));
    EXPECT_EQ(read.pixel(2, 1), Color(0, 0.6, 1));
}

TEST(Image, WhatIsNoPictureGivesAnEmptyOne) {
    EXPECT_TRUE(Image::load("/nowhere.png").empty());
    // The last of these has a proper signature and header but breaks off in the data after them.
    for (const std::string& bytes : {std::string(), std::string("GIF89a"), Image(9, 9).to_png().substr(0, 40)})
        EXPECT_TRUE(Image::from_png(bytes).empty());
}

TEST(Image, OneIsLaidOverAnotherByItsAlpha) {
    Image below(4, 4, {0, 0, 1}), clear(4, 4);
    const Image over(2, 2, {1, 0, 0, 0.4});
    // Only one pixel of the upper picture falls inside; the rest is cut off at the edge.
    below.blend(over, 3, 3);
    EXPECT_EQ(below.pixel(3, 3), Color(0.4, 0, 0.6));
    EXPECT_EQ(below.pixel(2, 2), Color(0, 0, 1));
    // Shifted by -1, the upper picture's pixel (1, 1) lands on (0, 0). Over a clear pixel the red
    // stays full and isn't darkened by its alpha.
    clear.blend(over, -1, -1);
    EXPECT_EQ(clear.pixel(0, 0), Color(1, 0, 0, 0.4));
}

TEST(Image, ResizingMixesAndCroppingCuts) {
    Image image(8, 8, {1, 1, 1});
    for (int y = 0; y < 8; ++y)
        for (int x = 0; x < 4; ++x) image.set_pixel(x, y, {0, 0, 0});
    const Image small = image.resized(4, 4);
    EXPECT_LT(small.pixel(0, 0).r, 0.05);
    EXPECT_GT(small.pixel(3, 3).r, 0.95);
    // Row 0 of the part lies above the image and comes out clear. Its columns are x = 3 and 4, the
    // last black and the first white one.
    const Image part = image.cropped(3, -1, 2, 2);
    EXPECT_EQ(part.pixel(0, 0), Color(0, 0, 0, 0));
    EXPECT_EQ(part.pixel(0, 1), Color(0, 0, 0));
    EXPECT_EQ(part.pixel(1, 1), Color(1, 1, 1));
}

TEST(Noise, IsSmoothAndRepeats) {
    const Noise noise(7, 0.5, 3);
    double low = 1, high = -1, steepest = 0, last = noise.at({0, 0.3, 0.7});
    // The walk covers 200 units in steps of 0.01, so a change of 0.06 between two steps means a
    // slope of 6 per unit.
    for (int i = 1; i < 20000; ++i) {
        const double now = noise.at({i * 0.01, 0.3, 0.7});
        low = std::min(low, now), high = std::max(high, now);
        steepest = std::max(steepest, std::abs(now - last));
        last = now;
    }
    EXPECT_LT(low, -0.5);
    EXPECT_GT(high, 0.5);
    EXPECT_LT(steepest, 0.06);
    EXPECT_EQ(noise.at({3, 4, 5}), Noise(7, 0.5, 3).at({3, 4, 5}));
    EXPECT_NE(noise.at({3, 4, 5}), Noise(8, 0.5, 3).at({3, 4, 5}));
}
