/*
 * These tests build a closed room from boxes and look at the meshes and the light that come out.
 * LitRooms is given the parts of the room first, then the boxes, and build() returns one piece of
 * geometry for each part, with light stored in the corners of its triangles. StillLight is the
 * source of that light and is also asked directly, at points on the floor.
 */
#include "engine/render/lit_rooms.h"

#include <gtest/gtest.h>

#include <glm/gtc/packing.hpp>

using namespace kt;

// A room of 20 by 5 by 20 units with a table in its middle and a lamp above that.
struct LitRoomsTest : testing::Test {
    LitRoomsTest() {
        for (const Bounds& wall : {Bounds{{-11, -1, -11}, {11, 0, 11}},
                                   {{-11, 5, -11}, {11, 6, 11}},
                                   {{-11, -1, -11}, {-10, 6, 11}},
                                   {{10, -1, -11}, {11, 6, 11}},
                                   {{-11, -1, -11}, {11, 6, -10}},
                                   {{-11, -1, 10}, {11, 6, 11}},
                                   TABLE}) {
            // Each box is entered twice: here it blocks light, and with add_box it gets surfaces
            // to be drawn.
            rooms.light.add_wall(wall);
            rooms.add_box(wall, 0);
        }
    }

    static constexpr Bounds TABLE{{-2, 0, -2}, {2, 1, 2}};
    // The two parts share an open border at x = 0, with no wall between them.
    LitRooms rooms{{{{-10, 0, -10}, {0, 5, 10}}, {{0, 0, -10}, {10, 5, 10}}}};
};

TEST_F(LitRoomsTest, WhatNobodySeesIsNotBuilt) {
    const auto pieces = rooms.build();
    EXPECT_EQ(pieces.size(), 2); // one for each part of the room
    for (const auto& piece : pieces) {
        for (const MeshVertex& corner : piece.geometry.vertices) {
            // The boxes reach out to 11, so a corner beyond the inner faces at 10 would belong to
            // a side that only shows from outside the room.
            EXPECT_LE(std::max(std::abs(corner.x), std::abs(corner.z)), 10.05);
            EXPECT_GE(corner.y, -0.05);
            EXPECT_LE(corner.y, 5.05);
        }
    }
}

TEST_F(LitRoomsTest, EvenLightNeedsFewCornersAndAShadowMore) {
    // Building again on each call is what lets the count follow changes to the light.
    const auto corners = [&] {
        size_t sum = 0;
        for (const auto& piece : rooms.build()) sum += piece.geometry.vertices.size();
        return sum;
    };
    rooms.light.gloom = 0.01;
    const size_t even = corners();
    EXPECT_LT(even, 400);
    rooms.light.add_lamp({.at = {0, 4, 0}, .energy = 2, .range = 12});
    // The lamp hangs above the table, whose shadow and the fading light need a finer net of
    // corners than even light does.
    EXPECT_GT(corners(), even * 2);
}

TEST_F(LitRoomsTest, ALampThatChangesIsHeldApartAndOnlyInItsPart) {
    const auto most = [&](int which, auto value) {
        const auto pieces = rooms.build();
        float most = 0;
        for (const MeshVertex& corner : pieces.at(which).geometry.vertices) most = std::max(most, value(corner));
        return most;
    };
    // The two kinds of light are packed differently: the still one as a half float, which may go
    // above 1, the changing one as a byte for 0 to 1.
    const auto plain = [](const MeshVertex& corner) { return glm::unpackHalf1x16(corner.r); };
    const auto changing = [](const MeshVertex& corner) { return glm::unpackUnorm1x8(corner.lit); };
    const float before = most(0, plain);
    EXPECT_EQ(most(0, changing), 0);
    rooms.add_changing({-5, 2, 0}, 8);
    EXPECT_EQ(most(0, plain), before);
    EXPECT_GT(most(0, changing), 0.5);
    // The lamp at x = -5 belongs to the part from -10 to 0. Nothing of it may get into the other
    // part, although the border is open.
    EXPECT_EQ(most(1, changing), 0);
}

TEST_F(LitRoomsTest, LampsThrowShadowsAndCornersAreGloomy) {
    const StillLight& light = rooms.light;
    const float open = light.at({6, 0.02, 0}, UP).r;
    EXPECT_LT(light.at({9.9, 0.02, 9.9}, UP).r, open * 0.7);
    rooms.light.add_lamp({.at = {0, 2, 0}, .energy = 2, .range = 12});
    EXPECT_GT(light.at({6, 0.02, 0}, UP).r, open + 0.1);
    // A ray from the lamp at height 2 over the table's edge, at x = 2 and height 1, meets the
    // floor at x = 4. So 2.5 is in shadow and 6 is not.
    EXPECT_LT(light.at({2.5, 0.02, 0}, UP).r, light.at({6, 0.02, 0}, UP).r); // the table hides the lamp
}
