/*
 * Checks the camera that circles a ship, first alone and then inside a running game. The tests on
 * the bare rig build a small tree, set the wanted angles and distance and let frames pass until
 * the camera has settled. The later ones use GameTest and look at how rocks, stations, planets and
 * the ship's own hull shorten the distance or turn the view. In both, target_dist is what was
 * asked for, and dist or away() is what the camera has reached, so a check of the latter needs
 * frames to pass first.
 */
#include <gtest/gtest.h>

#include "engine/scene/actions.h"
#include "engine/scene/tree.h"
#include "game/core/camera_rig.h"
#include "game/star_system.h"
#include "sim/stargate.h"
#include "tests/game/game_test.h"

using namespace kt;

// The members are built in the order they stand in, so the tree exists before its root gets the
// ship and the rig.
struct CameraRigTest : testing::Test {
    Tree tree;
    Ref<Node3D> ship = tree.root().add<Node3D>();
    CameraRig& rig = tree.root().add<CameraRig>();

    // Frames have a fixed length and a begun one is run in full, so run(0.01) is one frame of 1/60
    // s.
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

    // The yaw was 0 and a drag of -100 adds 0.6 rad, so the camera stands sin(0.6) * 45, about
    // 25.4, to the side of the place it keeps.
    ship->remove();
    rig.rotate_by({-100, 0});
    run(0.1);
    EXPECT_EQ(rig.position(), Vec3(650000, -20, 7)) << "it stays where its target was lost";
    EXPECT_NEAR(rig.camera.position().x, std::sin(0.6) * 45, 1e-6);
}

TEST_F(CameraRigTest, ItsTargetStandsWhereThePictureIsFree) {
    rig.target = ship;
    // On a canvas of 100 by 200 the ship moves only in height: 0.3 puts it at y = 60 and 0.7 at y
    // = 140, while x stays 50.
    for (const double middle : {0.5, 0.3, 0.7}) {
        rig.middle = middle;
        run(3);
        const Vec2 at = rig.camera.to_canvas(ship->position(), Vec2(100, 200));
        EXPECT_NEAR(at.x, 50, 0.1);
        EXPECT_NEAR(at.y, 200 * middle, 0.1);
    }
}

TEST_F(CameraRigTest, ZoomsWithinLimitsThatASetDistanceIgnores) {
    for (int i = 0; i < 100; ++i) rig.zoom_in();
    run(2);
    EXPECT_NEAR(away(), 6, 0.01);
    for (int i = 0; i < 100; ++i) rig.zoom_out();
    EXPECT_EQ(rig.target_dist, 8000);
    // A set distance passes the limit of 8000 and is reached within 0.1 s, whereas the zoom above
    // was given 2 s to glide.
    rig.set_distance(9000);
    run(0.1);
    EXPECT_NEAR(away(), 9000, 1e-6);
}

TEST_F(CameraRigTest, AWarpShakesItUntilItsEndOrThatOfTheShip) {
    // Compares the position before and after one frame exactly, so it tells a shake only while
    // nothing else moves the camera. That is why time runs before each use.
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

    // warp_fx is still 1 here, so the loss of the ship alone has to end the shake and bring the
    // field of view back from 90 to 65.
    ship->remove();
    run(3);
    EXPECT_FALSE(shakes());
    EXPECT_NEAR(rig.camera.fov, 65, 0.1);
}

// What lies ahead has to be seen, and who looks elsewhere wants to.
TEST_F(CameraRigTest, TurnsToWhereTheShipFliesUnlessAHandIsOnIt) {
    // The ship rests at the origin, so the goal lies exactly along FORWARD and aside() is the
    // angle between the view and the goal.
    SpaceObject goal;
    goal.set_position({0, 0, -9000});
    const auto turn = [&] { rig.turn_to(goal, ship->position()); };
    const auto aside = [&] { return std::acos(dot(rig.camera.forward(), FORWARD)); };
    const auto press = [](bool pressed) {
        Actions::track({.kind = InputKind::MOUSE_BUTTON, .pressed = pressed, .button = MouseButton::LEFT});
    };
    rig.target = ship;
    rig.pitch = 0;
    // The yaws start on both sides, dead ahead and many full turns away. Each has to end 0.16 to
    // 0.18 rad beside the goal, which is 9 to 10 degrees.
    for (const double yaw : {-3.0, -0.1, 0.0, 0.25, 2.9, 100.0}) {
        rig.yaw = yaw;
        turn();
        run(3);
        EXPECT_GT(aside(), 0.16) << "the ship hides it, from " << yaw;
        EXPECT_LT(aside(), 0.18) << "panels with large texts hide it, from " << yaw;
    }
    const double shown = rig.yaw;
    turn();
    run(1);
    EXPECT_NEAR(rig.yaw, shown, 0.01) << "it is seen already";

    // From 9000 away a radius of 8000 spans asin(8 / 9), about 1.095 rad, to each side. The view
    // stops at 0.8 of that, 0.876 rad, where the planet still fills much of the picture.
    SpaceObject planet("", ObjectKind::PLANET, 8000);
    planet.set_position({0, 0, -9000});
    rig.turn_to(planet, ship->position());
    run(2);
    EXPECT_NEAR(aside(), 0.8 * std::asin(8.0 / 9), 0.01) << "there is nothing else to be seen";

    // A turn is under way when the button goes down. The hand ends it, and a new turn_to() does
    // nothing while the button is held, so the yaw stays exactly as chosen.
    rig.yaw = 2;
    turn();
    run(0.1);
    press(true);
    rig.rotate_by({10, 0}); // by hand, which then rests
    const double chosen = rig.yaw;
    run(3);
    turn();
    run(1);
    EXPECT_EQ(rig.yaw, chosen);
    press(false);
    run(0.5);
    turn();
    run(3);
    EXPECT_LT(aside(), 0.18);

    // A new target in the middle of a turn stops it on the spot, hence the exact comparison.
    rig.yaw = 2;
    turn();
    run(0.1);
    const double left = rig.yaw;
    rig.target = tree.root().add<Node3D>();
    run(1);
    EXPECT_EQ(rig.yaw, left) << "the next ship flies elsewhere";
}

TEST_F(GameTest, TheCameraStaysOutOfRocksStationsAndHulls) {
    CameraRig& rig = *game().camera_rig;
    undock();
    fly("monolith");
    for (const char* kind : {"asteroid", "station", "planet"}) {
        SpaceObject& solid = nearest(kind);
        put_near(solid, 20);
        // Twenty drags of 60 at 0.006 rad each make 7.2 rad, a little more than a full circle, so
        // the camera tries each side of the solid.
        for (int turn = 0; turn < 20; ++turn) {
            rig.rotate_by({60, 0});
            run_for(0.5);
            EXPECT_GT(distance(rig.camera.global_position(), solid.position()), solid.radius) << kind << turn;
        }
        rig.zoom(10);
        run_for(2);
        EXPECT_NEAR(rig.dist, rig.target_dist, 1) << "it may stand behind it";
        rig.zoom(0.1);
    }
    rig.zoom(0.0001);
    run_for(2);
    const double closest = rig.dist;
    EXPECT_GT(closest, 1.4 * ship().radius) << "nor does it look out of the own hull";
    // A single step has to show. If target_dist had sunk far below the distance that the hull
    // allows, the first steps outwards would change nothing in the picture.
    rig.zoom_out();
    run_for(2);
    EXPECT_GT(rig.dist, 1.1 * closest) << "and comes away from it at once";
}

TEST_F(GameTest, TheCameraLooksForAFreerSideThanTheOwnHull) {
    CameraRig& rig = *game().camera_rig;
    undock();
    SpaceObject& station = nearest("station");
    put_near(station, 5);
    const Vec3 way = station.position() - ship().position();
    // The camera stands at yaw 0 on the +z side of the ship, so this angle puts it on the side of
    // the station. At half the station's radius it would be inside.
    const double into_it = std::atan2(way.x, way.z);
    rig.set_distance(0.5 * station.radius);
    rig.yaw = into_it;
    rig.warp_fx = 1;
    run_for(3);
    EXPECT_EQ(rig.yaw, into_it) << "a warp leaves it behind";
    rig.warp_fx = 0;
    run_for(6);
    EXPECT_GT(rig.dist, 0.45 * rig.target_dist);
    const double found = rig.yaw;
    run_for(3);
    EXPECT_NEAR(rig.yaw, found, 0.01) << "and rests there";

    // A drag lowers the yaw by 0.006 rad per unit, so this one leads exactly back to into_it: a
    // difference of 0.6 rad needs 100 units.
    rig.rotate_by({(rig.yaw - into_it) / 0.006, 0});
    run_for(6);
    EXPECT_NEAR(rig.yaw, into_it, 1e-6) << "a hand may look from there";
    // To see something opposite the station, the camera has to stand on the station's side again.
    // This time turn_to() has brought it there, so it may look for a freer side.
    SpaceObject ahead;
    ahead.set_position(ship().position() - way);
    rig.turn_to(ahead, ship().position());
    run_for(6);
    EXPECT_GT(rig.dist, 0.45 * rig.target_dist) << "no hand has chosen this";

    // The station is straight above the ship and the camera looks down from a pitch of 1, so a
    // turn to either side gains nothing and the yaw has to rest.
    ship().set_position(station.position() - Vec3(0, station.radius + ship().radius + 5, 0));
    rig.pitch = 1;
    const double below = rig.yaw;
    run_for(3);
    EXPECT_NEAR(rig.yaw, below, 0.01) << "no side is free";

    put_near(station, 40);
    rig.pitch = 0.22;
    rig.set_distance(station.radius);
    rig.yaw = into_it;
    run_for(3);
    EXPECT_LT(rig.dist, 0.5 * rig.target_dist);
    EXPECT_NEAR(rig.yaw, into_it, 0.01) << "the ship is small enough in this picture";
}

TEST_F(GameTest, TheCameraGlidesAroundWhatALargeShipCircles) {
    CameraRig& rig = *game().camera_rig;
    undock();
    fly("leviathan");
    SpaceObject& station = nearest("station");
    put_near(station, 25);
    rig.set_distance(7 * ship().radius);
    game().ship_orders.orbit(&station, 20);
    run_for(60);
    // The loop keeps the yaw of the frame before. The limit grows with the length of the frame and
    // amounts to 0.1 rad per second, and ASSERT ends the test at the first jerk.
    for (double passed = 0, yaw = rig.yaw; passed < 60; yaw = rig.yaw) {
        const double frame = step();
        passed += frame;
        ASSERT_LT(std::abs(rig.yaw - yaw), 0.1 * frame) << "it jerks";
        ASSERT_GT(rig.dist, 0.9 * rig.target_dist) << "it comes closer";
    }
}

TEST_F(GameTest, TheCameraFollowsThroughARockThatTheShipFliesThrough) {
    CameraRig& rig = *game().camera_rig;
    undock();
    SpaceObject& rock = nearest("asteroid");
    put_near(rock, 20);
    rig.yaw = TAU / 4; // behind the ship
    game().ship_orders.fly_towards({-1, 0, 0});
    // The ship flies along -x until it is 200 past the centre of the rock, and the distance must
    // not shrink in one of these frames.
    for (const double there = rock.position().x - 200; ship().position().x > there; step())
        ASSERT_NEAR(rig.dist, rig.target_dist, 0.01);
    for (const double away : {20, 0}) {
        put_near(rock, away);
        // Now the camera is on the other side with the ship at rest, and there the rock does
        // shorten the distance.
        rig.yaw = -TAU / 4;
        run_for(1);
        EXPECT_LT(rig.dist, rig.target_dist) << "otherwise it stays out, also from " << away;
    }
}

TEST_F(GameTest, AJourneyEndsInViewOfItsGoal) {
    // Seen means that the camera is outside the goal and that the goal's centre is within about 37
    // degrees of the view, as acos(0.8) tells.
    const auto is_seen = [&](const SpaceObject& goal) {
        const Camera& camera = game().camera_rig->camera;
        const Vec3 way = goal.position() - camera.global_position();
        return length(way) > goal.radius && dot(normalized(way), camera.forward()) > 0.8;
    };
    undock();
    for (const char* kind : {"asteroid", "gate"}) {
        SpaceObject& goal = nearest(kind);
        fly_to(goal);
        EXPECT_TRUE(is_seen(goal)) << kind;
    }
    // This is a copy, because the pilot's system changes with the journey and the gate back is
    // looked up by the old name.
    const std::string from = game().pilot.system;
    Travel::change_system(game(), nearest<Stargate>().destination, true);
    run_for(3);
    EXPECT_TRUE(is_seen(*game().star_system.gate_to(from)));
}
