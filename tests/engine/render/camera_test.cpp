/*
 * These tests check the camera's projection against its own inverse and against canvas places that
 * can be worked out by hand. The fixture turns the camera and puts it hundreds of thousands of
 * units from the origin, so lost precision shows. Offsets in the camera's frame become global
 * points through at(), and these go on to to_canvas and is_behind or, by way of an Eye, to the
 * clip matrix and the test for visibility.
 */
#include "engine/render/camera.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "engine/render/eye.h"

using namespace kt;

// Far from the centre, looking to the side, slightly down.
struct CameraTest : testing::Test {
    CameraTest() {
        camera.set_position({650000, 1200, -420000});
        camera.set_rotation_deg({-20, 70, 0});
    }
    // The camera looks along its own -z, so the distance ahead is negated: at(0, 0, 5) is the
    // local point (0, 0, -5).
    Vec3 at(double right, double up, double ahead) const { return camera.to_global({right, up, -ahead}); }

    Camera camera;
    const Vec2 canvas{1280, 800};
};

TEST_F(CameraTest, APointAndItsPlaceOnTheCanvasLieOnOneRay) {
    for (const bool across : {false, true}) {
        camera.fov_is_across = across;
        for (const Vec3& point : {at(0, 0, 5), at(2, 1, 5), at(-30, 4, 60), at(900, -700, 280000)}) {
            const Vec2 place = camera.to_canvas(point, canvas);
            const Vec3 way = normalized(point - camera.global_position());
            EXPECT_LT(distance(camera.ray_direction(place, canvas), way), 1e-9);
        }
    }
    // Canvas y grows downwards from the top, so a point above the middle (640, 400) has a y below
    // 400.
    const Vec2 upper_right = camera.to_canvas(at(1, 1, 5), canvas);
    EXPECT_GT(upper_right.x, 640);
    EXPECT_LT(upper_right.y, 400);
}

TEST_F(CameraTest, TheFieldOfViewSpansTheHeightOrTheWidth) {
    // At 90 degrees half the view has a tangent of 1: 10 up at 10 ahead lies just on the upper
    // edge.
    camera.fov = 90;
    EXPECT_NEAR(camera.to_canvas(at(0, 10, 10), canvas).y, 0, 1e-6);
    camera.fov_is_across = true;
    EXPECT_NEAR(camera.to_canvas(at(10, 0, 10), canvas).x, 1280, 1e-6);
    // 90 degrees across span 20 units at a distance of 10, and 1280 / 20 = 64.
    EXPECT_NEAR(camera.pixels_per_unit(10, canvas), 64, 1e-9);
}

TEST_F(CameraTest, PointsBehindAreKnown) {
    EXPECT_TRUE(camera.is_behind(at(0, 0, -5)));
    EXPECT_FALSE(camera.is_behind(at(0, 0, 5)));
}

TEST_F(CameraTest, DepthsStayApartFromTheNearPlaneToTheFarthestPlanet) {
    const glm::mat4 to_clip = Eye(camera, 1280, 800).to_clip();
    const auto depth = [&](double ahead) { // as the card reckons it
        // The camera's place is subtracted in doubles, before the cast: near 650000 single floats
        // are 1/16 apart.
        const glm::vec4 place = to_clip * glm::vec4(glm::vec3(at(0, 0, ahead) - camera.global_position()), 1);
        return place.z / place.w;
    };
    // Depth runs backwards, from 1 at the near plane towards 0 far away, so the nearer of two
    // points has the greater value.
    EXPECT_NEAR(depth(0.5), 1, 1e-5);
    EXPECT_GT(depth(4000000), 0);
    for (const double ahead : {0.5, 40.0, 1000.0, 280000.0, 3900000.0}) EXPECT_GT(depth(ahead), depth(ahead * 1.00001));
}

TEST_F(CameraTest, WhatIsOutsideOfThePictureIsNotSeen) {
    const Eye eye(camera, 1280, 800);
    const struct {
        double right, up, ahead, radius;
        bool seen;
    } cases[] = {
        {0, 0, 100, 1, true},    {0, 0, -100, 1, false},  {0, 0, -100, 101, true}, // around the eye
        {101, 0, 100, 1, true},  {105, 0, 100, 1, false}, {105, 0, 100, 5, true},   {0, -63, 100, 1, true},
        {0, -67, 100, 1, false}, {0, 0, 4.1e6, 1, false}, {0, 0, 4.1e6, 2e5, true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(eye.sees(at(c.right, c.up, c.ahead) - eye.position, c.radius), c.seen)
            << c.right << " " << c.up << " " << c.ahead << " " << c.radius;
}
