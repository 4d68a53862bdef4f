#include <gtest/gtest.h>

#include "engine/scene/tree.h"
#include "game/core/camera_rig.h"

using namespace kt;

struct CameraRigTest : testing::Test {
    Tree tree;
    Ref<Node3D> ship = tree.root().add<Node3D>();
    CameraRig& rig = tree.root().add<CameraRig>();

    void run(double seconds) {
        for (double rest = seconds; rest > 0; rest -= 1.0 / 60) {
            tree.update(1.0 / 60);
            tree.finish_frame();
        }
    }
    double away() const { return distance(rig.camera.global_position(), rig.global_position()); }
};

TEST_F(CameraRigTest, CirclesWhatItFollows) {
    rig.target = ship;
    rig.yaw = 0;
    rig.rotate_by({0, 10000});
    EXPECT_DOUBLE_EQ(rig.pitch, 1.45);
    rig.pitch = 0;
    ship->set_position({650000, -20, 7});
    run(0.1);
    EXPECT_NEAR(distance(rig.camera.global_position(), Vec3(650000, -20, 7 + 45)), 0, 1e-6);
    EXPECT_NEAR(distance(rig.camera.forward(), FORWARD), 0, 1e-9);

    ship->remove();
    rig.rotate_by({-100, 0});
    run(0.1);
    EXPECT_EQ(rig.position(), Vec3(650000, -20, 7)) << "it stays where its target was lost";
    EXPECT_NEAR(rig.camera.position().x, std::sin(0.6) * 45, 1e-6);
}

TEST_F(CameraRigTest, ZoomsWithinLimitsThatASetDistanceIgnores) {
    for (int i = 0; i < 100; ++i) rig.zoom_in();
    run(2);
    EXPECT_NEAR(away(), 6, 0.01);
    for (int i = 0; i < 100; ++i) rig.zoom_out();
    EXPECT_EQ(rig.target_dist, 8000);
    rig.set_distance(9000);
    run(0.1);
    EXPECT_NEAR(away(), 9000, 1e-6);
    rig.easing = false;
    rig.zoom(0.5);
    run(0.01);
    EXPECT_NEAR(away(), 4500, 1e-6);
}

TEST_F(CameraRigTest, AWarpShakesItUntilItsEndOrThatOfTheShip) {
    const auto shakes = [&] {
        const Vec3 before = rig.camera.position();
        run(0.01);
        return rig.camera.position() != before;
    };
    rig.target = ship;
    run(1);
    EXPECT_FALSE(shakes());
    rig.warp_fx = 1;
    run(3);
    EXPECT_TRUE(shakes());
    EXPECT_NEAR(rig.camera.fov, 90, 0.1);

    ship->remove();
    run(3);
    EXPECT_FALSE(shakes());
    EXPECT_NEAR(rig.camera.fov, 65, 0.1);
}
