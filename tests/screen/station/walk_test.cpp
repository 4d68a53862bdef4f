/*
 * Checks walking about the station in two ways: with keys and mouse against the whole screen, and
 * with a bare body stepped against the boxes of the rooms. On the screen B begins and ends a walk,
 * and the game needs a step or some time before it shows what a key did. The walks go in straight
 * lines, first across and then along, so most of them stop at {0, -5} to get through the doorway
 * before they turn aside. The bare body finds its own way and needs no game.
 */
#include "engine/ui/panel.h"
#include "engine/ui/text_field.h"
#include "game/core/camera_rig.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/travel.h"
#include "screen/hud/feed.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/ship_panel.h"
#include "screen/station/station_plan.h"
#include "screen/station/station_stands.h"
#include "screen/windows/market_window.h"
#include "screen/windows/station_panel.h"
#include "tests/game/own_structure.h"
#include "tests/screen/station/walk.h"

namespace kt {

TEST_F(WalkTest, AWaypointLeadsThroughTheDoorwayToItsKiosk) {
    walk().waypoint_to("blueprint", "pulse_laser_1"); // nobody sells that
    EXPECT_EQ(walk().waypoint, "");
    walk().waypoint_to("module", "miner_1");
    EXPECT_EQ(last_message(), strf("Waypoint: OUTFITTER for %s. Walk the station ({@walk_toggle}) to follow it.",
                                   GameData::item_name("miner_1")));
    // Opened only so that the start of the walk has windows to close.
    for (const char* window : {"Market", "Missions"}) hud().open_service(window);
    press(Key::B);
    ASSERT_TRUE(walk().active);
    EXPECT_TRUE(hud().open_windows().empty()) << "nothing hides the way";
    EXPECT_TRUE(walk().waypoint_route().by_door);
    // Two legs: 7.5 to the doorway and from there slantwise to the kiosk, 20.5 across and 2.5
    // along, about 28.2 together.
    EXPECT_NEAR(walk().waypoint_route().length, 7.5 + std::hypot(20.5, 2.5), 0.1);

    walk_to({0, -5});
    // Past the doorway the kiosk can be reached directly, so the route no longer leads by the
    // door.
    EXPECT_FALSE(walk().waypoint_route().by_door);
    EXPECT_FALSE(walk().at_vendor("module"));
    walk_to({-20.5, -5});
    EXPECT_TRUE(was_told("Arrived at OUTFITTER"));
    // Arriving uses the waypoint up, and asking for the same goods again only gives a message.
    EXPECT_EQ(walk().waypoint, "");
    EXPECT_EQ(near(), "OUTFITTER");
    EXPECT_TRUE(walk().at_vendor("module"));
    EXPECT_FALSE(walk().at_vendor("ammo"));
    walk().waypoint_to("module", "miner_1");
    EXPECT_EQ(last_message(), "You're at the OUTFITTER: buy it here.");
    press(Key::B); // back to the station's window
    // Being at a vendor takes an ongoing walk, not just the place where the pilot last stood.
    EXPECT_FALSE(walk().at_vendor("module"));
}

TEST_F(WalkTest, WhoeverRunsByAKioskAndUsesItStopsThere) {
    press(Key::B);
    walk_to({0, -5});
    // Stops short of the kiosk at -20.5, so that the rest of the way is run with both keys held
    // down.
    walk_to({-12, -5});
    key(Key::SHIFT, true);
    key(Key::A, true);
    ASSERT_TRUE(run_until([&] { return near() == "OUTFITTER"; }, 10));
    const Vec2 there = walk().place();
    press(Key::E);
    run_for(1);
    // A whole second with the run and the walk key still down must not move the pilot while the
    // kiosk is in use.
    EXPECT_EQ(walk().place(), there);
    press(Key::ESCAPE);
    run_for(1);
    EXPECT_LT(walk().place().x, there.x - 2) << "the keys are still held";
}

TEST_F(WalkTest, WhatStaysWhenAWalkEndsIsAsItWas) {
    game().begin_as("Ada", {}, "");
    undock();
    // Changes the character while the game runs. A new one still waits for its pilot and has to be
    // begun before time goes on.
    const auto play = [&](std::string id) {
        Characters::switch_to(game(), std::move(id));
        step(), step();
        if (game().pilot_pending) begin(game());
        run_for(1);
    };
    play("");
    press(Key::B);
    ASSERT_TRUE(walk().active);
    // The change comes in the midst of a walk, to somebody who is in space: the view must show the
    // world again.
    play("main");
    ASSERT_FALSE(game().is_docked());
    EXPECT_TRUE(app().view().shows_world) << "the next character's space";

    const Vec2 middle = app().view().canvas_size() / 2.0;
    for (const MouseButton button : {MouseButton::LEFT, MouseButton::RIGHT}) {
        move(middle);
        // The button goes down in space and up during the walk that the docking starts. The camera
        // in space must not go on turning with the pointer as if it were still held.
        Hands::press(button);
        move(middle + Vec2(50, 0));
        dock();
        run_for(0.5);
        EXPECT_TRUE(walk().active);
        release(button);
        undock();
        run_for(1);
        const double yaw = game().camera_rig->yaw;
        move(middle + Vec2(150, 0));
        EXPECT_EQ(game().camera_rig->yaw, yaw) << "no button is held any more";
    }
}

// The habit outlasts undocking and even a restart of the game. Only ending the walk with B breaks
// it, and the last dock then shows the station's window instead.
TEST_F(WalkTest, WhoeverWalkedOnceWalksAgainAtTheNextDock) {
    press(Key::B);
    walk_to({0, -5});
    walk_to({7, -6});
    ASSERT_EQ(near(), "UNDOCK");
    press(Key::E);
    EXPECT_FALSE(game().is_docked());
    EXPECT_FALSE(walk().active);
    dock();
    // The walk begins when the screen follows the docking, which takes a step.
    step();
    EXPECT_TRUE(walk().active);
    EXPECT_NEAR(walk().place().y, -6, 1); // where they stood
    restart();
    step();
    EXPECT_TRUE(walk().active);
    press(Key::B);
    undock();
    dock();
    step();
    EXPECT_FALSE(walk().active);
}

TEST_F(WalkTest, TheRampLeadsOnAndOffTheShip) {
    press(Key::B);
    walk_to({0, -5});
    walk_to({-7, -6});
    ASSERT_EQ(near(), "BOARDING RAMP");
    // The same key at the same place does both, so the pilot needn't move in between.
    press(Key::E);
    EXPECT_FALSE(game().ships.aboard);
    press(Key::E);
    EXPECT_TRUE(game().ships.aboard);
}

TEST_F(WalkTest, KeysOfTheShipOnlyMoveThePilot) {
    press(Key::B);
    // Only messages caused by the keys below may count.
    forget_messages();
    const Vec2 before = walk().place();
    hold(Key::W, 1);
    // One second at walking speed; the margin leaves room for starting and stopping.
    EXPECT_NEAR(distance(Vec3(walk().place(), 0), Vec3(before, 0)), StationInterior::WALK_SPEED, 0.6);
    for (const Key which : {Key::Q, Key::S, Key::A, Key::D, Key::R, Key::F1, Key::SPACE}) press(which);
    EXPECT_THAT(messages(), testing::IsEmpty());
    EXPECT_TRUE(walk().active);
    // Undocking is the exception: this key works on foot as well.
    press(Key::U);
    EXPECT_FALSE(game().is_docked());
}

TEST_F(WalkTest, AMouseButtonThatIsBoundWorksLikeAKey) {
    const auto bind = [](std::string_view id, MouseButton button) {
        Controls::instance->bind(Controls::action(id), 0, {.kind = InputKind::MOUSE_BUTTON, .button = button});
    };
    bind("walk_toggle", MouseButton::MIDDLE);
    bind("camera_view", MouseButton::X1);
    bind("run", MouseButton::X2);
    click({640, 300}, MouseButton::MIDDLE);
    ASSERT_TRUE(walk().active);
    // Once with the pointer captured and once after Escape has freed it, since clicks have to
    // reach the action in both cases.
    for (const bool free : {false, true}) { // the pointer
        if (free) press(Key::ESCAPE);
        EXPECT_EQ(app().pointer_captured(), !free);
        const bool before = walk().first_person;
        click({640, 300}, MouseButton::X1);
        EXPECT_NE(walk().first_person, before) << free;
    }
    const Vec2 from = walk().place();
    // Held down during the whole walk, as a key for running would be. More than 1.2 times the
    // walking speed shows that it took effect.
    Hands::press(MouseButton::X2);
    hold(Key::W, 1);
    release(MouseButton::X2);
    EXPECT_GT(length(walk().place() - from), StationInterior::WALK_SPEED * 1.2);
    click({640, 300}, MouseButton::MIDDLE);
    EXPECT_FALSE(walk().active);
}

TEST_F(WalkTest, MessagesStandBesideThePilot) {
    for (const Vec2 pixels : {Vec2(985, 615), Vec2(1280, 800)}) {
        app().view().set_pixel_size(to_int(pixels.x), to_int(pixels.y));
        press(Key::B);
        const Vec2 screen = hud().size();
        const Rect messages = hud().feed->rect();
        // A fifth of the height to the left of the middle is kept for the pilot: on 1280 by 800
        // the messages must end before 640 - 160 = 480.
        EXPECT_LT(messages.right(), screen.x / 2 - screen.y / 5) << "where their left arm is";
        EXPECT_GT(messages.w, 200);
        press(Key::B);
        // After the walk the feed is back above the ship's panel and doesn't cover it.
        EXPECT_LE(hud().feed->rect().bottom(), hud().ship_panel->rect().y);
    }
    app().view().set_pixel_size(1080, 1920); // a screen that stands upright has no room there
    press(Key::B);
    EXPECT_GT(hud().feed->rect().w, 100);
}

TEST_F(WalkTest, ThePointerIsFreeWhileAWindowIsOpen) {
    press(Key::B);
    EXPECT_TRUE(app().pointer_captured());
    walk().open_service("Station");
    step();
    EXPECT_FALSE(app().pointer_captured());
    // The first Escape closes the window and gives the pointer back to the walk; the second frees
    // it without ending the walk.
    press(Key::ESCAPE);
    EXPECT_FALSE(hud().opened<StationPanel>());
    EXPECT_TRUE(app().pointer_captured()); // as it was before
    press(Key::ESCAPE);
    EXPECT_FALSE(app().pointer_captured());
    EXPECT_TRUE(walk().active);
}

TEST_F(WalkTest, TheStationsNameIsReadBesideThePilotsPanelWithLargeTexts) {
    app().view().set_pixel_size(985, 615);
    visit("Galis Gate");
    game().travel.dock(*game().star_system.find("Galis Gate Reliquary Exchange", ObjectKind::STATION));
    press(Key::B);
    run_for(1);
    EXPECT_GT(place_of("Galis Gate Reliquary Exchange  ·  Galis Gate").x, hud().location->rect().right());
}

// What stops the pilot is the focus of the search field, not the open window: the same key moves
// them again once the field has let go.
TEST_F(WalkTest, WhoeverTypesStandsStill) {
    press(Key::B);
    walk().open_service("Market");
    hud().window<StationMarket>().search->grab_focus();
    const Vec2 before = walk().place();
    hold(Key::W, 1);
    EXPECT_EQ(walk().place(), before);
    hud().window<StationMarket>().search->release_focus();
    hold(Key::W, 1);
    EXPECT_NE(walk().place(), before); // windows don't stop anybody
}

// Two full speeds at right angles would add up to 1.41 times one of them, well above the limit of
// 1.1.
TEST_F(WalkTest, TwoKeysAreNoFasterThanOne) {
    press(Key::B);
    walk_to({0, -12});
    const Vec2 before = walk().place();
    key(Key::S, true);
    hold(Key::D, 1);
    key(Key::S, false);
    EXPECT_LT(length(walk().place() - before), StationInterior::WALK_SPEED * 1.1);
}

TEST_F(WalkTest, NobodyStandsInsideTheirShip) {
    press(Key::B);
    walk_to({0, -5});
    hold(Key::W, 9); // under the small ship, as far as its keel
    const double keel = walk().place().y;
    EXPECT_LT(keel, PAD.z + 10);
    fly("leviathan"); // fills the pad, a metre and a half above the floor
    run_for(1);
    // The ship was changed while the pilot stood beneath it, so they have to be put outside the
    // pad.
    EXPECT_GT(walk().place().y, PAD.z + PAD_RADIUS);
    hold(Key::W, 9);
    // The large hull stops them earlier than the keel of the small one did, but still within the
    // pad, as its rim is above their head.
    EXPECT_GT(walk().place().y, keel + 3);
    EXPECT_LT(walk().place().y, PAD.z + PAD_RADIUS);
}

TEST_F(WalkTest, APlayersOwnStationSellsNothing) {
    press(Key::B);
    // Read at a station that sells, so that the other text further down is known to come from the
    // change of station.
    EXPECT_EQ(walk().terminals()[0].desc, "Buy and sell");
    press(Key::B);
    undock();
    dock();
    // Set directly, past the usual docking; the walk takes its terminals from where the pilot is
    // docked when it begins.
    game().travel.docked_at = own_structure(game(), "outpost");
    game().pilot.station = "Home"; // as if it were one
    press(Key::B);
    EXPECT_EQ(walk().terminals()[0].desc, "Structure overview");
    walk_to({0, -5});
    walk_to({-20.5, -3}); // where the kiosk would be
    EXPECT_EQ(near(), "");
    walk().waypoint_to("module", "miner_1");
    EXPECT_EQ(walk().waypoint, "");
}

// Puts a walker among the solid things of the station without a screen: boxes of the rooms, stands
// turned to their places, and the round foot of the plinth.
static Walker body_in_station() {
    Walker body;
    for (const RoomBox& box : room_boxes())
        if (box.use & RoomBox::SOLID && box.box.max.y > 0 && box.box.min.y < Walker::HEIGHT)
            body.walls.push_back(box.box);
    for (const StandDef& stand : station_stands()) body.walls.push_back(stand.place.turned(STAND_SOLID));
    body.discs = {{PLINTH, PLINTH_FOOT}};
    body.place({0, 6});
    return body;
}

TEST(Walker, FindsTheWayAroundWhateverStandsThere) {
    const struct {
        Vec2 to;
        double away; // from there, where it ends
    } cases[] = {
        {{0, 3}, 0},       {{0, 22}, 0}, // beyond the plinth
        {{-20.5, -4}, 0}, // a kiosk in the other room
        {{10, -45}, 0}, // within the railing, which is open on one side
        {{-13.2, 5}, 1.2}, // in a terminal
        {{0, -200}, 130}, // in space
    };
    // `away` is for goals where nobody can stand: in the terminal the way may end up to 1.2 from
    // the goal, and the check allows 1.51.
    for (const auto& [to, away] : cases) {
        Walker body = body_in_station();
        // Counts over all corners, so the whole way has 60 seconds and a body that gets stuck ends
        // the loop.
        double seconds = 0;
        for (const Vec2& corner : body.way_to(to))
            for (; length(corner - body.at) > 0.3 && seconds < 60; seconds += 1.0 / 60)
                body.step(normalized(corner - body.at) * StationInterior::WALK_SPEED, 1.0 / 60);
        EXPECT_LT(seconds, 60) << to.x << " " << to.y;
        // Each corner counts as reached at 0.3, so the body stops that far from the last one; 0.01
        // is for rounding.
        EXPECT_LE(length(to - body.at), away + 0.31) << to.x << " " << to.y;
    }
}

// An hour of running against everything that there is.
TEST(Walker, NobodyLeavesTheRoomsOrGetsStuck) {
    Walker body = body_in_station();
    // The fixed seed gives the same run each time, so a failure can be repeated.
    Random random(1);
    for (int turn = 0; turn < 3600; ++turn) {
        const double way = random.range(0, TAU);
        const Vec2 before = body.at;
        double moved = 0;
        for (int i = 0; i < 60; ++i) {
            body.step(Vec2(std::cos(way), std::sin(way)) * StationInterior::RUN_SPEED, 1.0 / 60);
            // The farthest point counts, as a body may slide along something and come back.
            moved = std::max(moved, length(body.at - before));
            // The hangar and the hall before the door differ in width, so the side of the door
            // decides which limit holds.
            const bool hangar = body.at.y < DOOR.y, inside = std::abs(body.at.x) < (hangar ? HANGAR_W : CONC_W) / 2;
            ASSERT_TRUE(inside && body.at.y > HANGAR_Z0 - 1 && body.at.y < CONC_Z1) << body.at.x << " " << body.at.y;
            ASSERT_TRUE(
                std::ranges::all_of(body.walls,
                                    [&](const Bounds& wall) {
                                        // Measured at a height of 1 from the middle of the body,
                                        // which may come no closer than its radius; 0.03 is
                                        // tolerated.
                                        return wall.distance_to({body.at.x, 1, body.at.y}) > Walker::RADIUS - 0.03;
                                    }))
                << body.at.x << " " << body.at.y;
        }
        if (moved > 0.05) continue;
        // Standing still is no failure when the way led straight into a corner. Half a second in
        // the opposite direction must then get the body away.
        for (int i = 0; i < 30; ++i)
            body.step(Vec2(-std::cos(way), -std::sin(way)) * StationInterior::RUN_SPEED, 1.0 / 60);
        ASSERT_GT(length(body.at - before), 0.05) << "stuck at " << before.x << " " << before.y;
    }
}

TEST_F(WalkTest, TheCameraStaysOutOfWalls) {
    press(Key::B);
    Random random(2);
    for (int turn = 0; turn < 60; ++turn) {
        // Turns the view at random in each round, so the camera gets close to walls from many
        // sides while the pilot walks.
        InputEvent motion{.kind = InputKind::MOUSE_MOTION};
        motion.relative = {random.range(-900, 900), random.range(-500, 500)};
        app().send(motion);
        key(Key::W, true);
        for (int i = 0; i < 60; ++i) {
            // Looked at after every step, because the camera could pass through a wall and be out
            // again by the end of the round.
            step();
            const Vec3 eye = walk().camera_place();
            for (const RoomBox& box : room_boxes()) {
                if (!(box.use & RoomBox::SOLID)) continue;
                ASSERT_GT(box.box.distance_to(eye), 0.05) << eye.x << " " << eye.y << " " << eye.z;
            }
        }
        key(Key::W, false);
    }
}

} // namespace kt
