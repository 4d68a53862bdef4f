/*
 * These tests move a cloud of particles through time and count and measure those alive. The
 * fixture's cloud has 20 particles that live for 2 seconds, and the numbers in the cases follow
 * from that. Settings are changed before the first advance, so that they apply from the first
 * particle on.
 */
#include "engine/render/particles.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>

using namespace kt;

struct ParticlesTest : testing::Test {
    void run(double seconds) {
        // Time passes in frames of 1/60 second, as in a running game, not in one leap.
        for (int frame = 0; frame < seconds * 60; ++frame) cloud.advance(1.0 / 60);
    }
    int alive() const { return static_cast<int>(cloud.alive().size()); }

    Particles cloud{Mesh::quad(), additive_material({1, 1, 1}), 20, 2};
};

TEST_F(ParticlesTest, ABurstStartsAtOnceAndIsGoneAfterALifetime) {
    cloud.one_shot = true, cloud.explosiveness = 1;
    cloud.advance(0.01);
    EXPECT_EQ(alive(), 20);
    // That makes 1.91 seconds, just short of the lifetime; the next run brings it to 2.11.
    run(1.9);
    EXPECT_EQ(alive(), 20);
    run(0.2);
    EXPECT_EQ(alive(), 0);
}

TEST_F(ParticlesTest, AStreamFollowsOnAndRunsDryWhenItIsStopped) {
    run(1);
    // Twenty births spread over 2 seconds are 10 per second. Later on as many die as are born, and
    // the number stays near 20.
    EXPECT_NEAR(alive(), 10, 1);
    run(9);
    EXPECT_NEAR(alive(), 20, 1);
    cloud.emitting = false;
    run(2.1);
    EXPECT_EQ(alive(), 0);
}

TEST_F(ParticlesTest, TheyFlyWithinTheirConeAndSlowDown) {
    cloud.one_shot = true, cloud.explosiveness = 1;
    cloud.direction = {0, 1, 0}, cloud.spread = 30;
    cloud.speed_min = 2, cloud.speed_max = 4, cloud.damping_min = cloud.damping_max = 2;
    cloud.advance(0.001);
    for (const auto& each : cloud.alive()) {
        // The spread is measured from the axis to the side, so y is at least cos(30); the extra
        // hundredth of a degree is for rounding.
        EXPECT_GE(normalized(each.velocity).y, std::cos(radians(30.01)));
        EXPECT_GE(length(each.velocity), 1.99);
    }
    // Damping takes 2 per second, so the fastest are down to 4 - 2 * 1.951 = 0.1. The slowest
    // stopped after one second and must not have gained speed backwards since.
    run(1.95);
    for (const auto& each : cloud.alive()) EXPECT_LT(length(each.velocity), 0.2); // stands still, never turns back
}

TEST_F(ParticlesTest, TheyStayBehindUnlessTheyTravelWithTheirSource) {
    for (const bool travels : {false, true}) {
        Particles trail(Mesh::quad(), additive_material({1, 1, 1}), 20, 2);
        trail.in_own_frame = travels;
        trail.speed_min = trail.speed_max = 0;
        trail.set_position({100, 0, 0});
        trail.advance(0.5);
        // Without speed the particles stay where they were born: at 0 in the source's own frame,
        // at 100 in the world's.
        EXPECT_EQ(trail.reach().center().x, travels ? 0 : 100);
    }
}

TEST_F(ParticlesTest, TheirColourPassesThroughAllThree) {
    cloud.colors[0] = {1, 1, 1}, cloud.colors[1] = {1, 0, 0}, cloud.colors[2] = {0, 0, 0, 0};
    EXPECT_EQ(cloud.color_at(0), Color(1, 1, 1));
    // The colours stand at 0, a half and 1 of the lifetime, so a quarter is midway between the
    // first two.
    EXPECT_EQ(cloud.color_at(0.25), Color(1, 0.5, 0.5));
    EXPECT_EQ(cloud.color_at(1), Color(0, 0, 0, 0));
}
