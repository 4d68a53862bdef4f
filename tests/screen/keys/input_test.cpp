/*
 * Checks what keys and mouse do in the running game, from the event to the ship, the camera and
 * the windows. Tests send a press or a move and then read the ship's flight mode, the last message
 * or the camera's angle. Many first bring the ship into a state that the input must change, since
 * a stop proves nothing on a ship that already stands still.
 */
#include "tests/screen/screen_test.h"

#include "engine/render/camera.h"
#include "engine/ui/check_box.h"
#include "engine/ui/option_list.h"
#include "game/core/camera_rig.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "screen/hud/overview.h"
#include "screen/windows/industry_window.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/overview_editor.h"
#include "screen/windows/station_panel.h"
#include "tests/engine/ui/find.h"

namespace kt {

struct InputTest : ScreenTest {
    // Puts the pointer at the point where most mouse tests begin, so that a press without a move
    // lands there.
    InputTest() { move({640, 300}); }
};

TEST_F(InputTest, KeysWorkTheSlotsTheyStandFor) {
    undock();
    SpaceObject& rock = nearest("asteroid");
    put_near(rock, 50);
    // The laser needs a locked target in reach, so without the rock the key would have nothing to
    // switch on.
    ASSERT_TRUE(lock(rock));
    key(Key::F2); // the mining laser
    EXPECT_TRUE(ship().modules[1].active);
    EXPECT_FALSE(ship().modules[0].active);
    // Shift+F2 stands for the second slot of another row. It must not fall through to plain F2,
    // which would switch the laser off again.
    key(Key::F2, true); // an empty slot
    EXPECT_TRUE(ship().modules[1].active);
    forget_messages();
    key(Key::F7); // a slot that this hull doesn't have
    EXPECT_THAT(messages(), testing::IsEmpty());
}

TEST_F(InputTest, KeysFlyToWhatIsSelected) {
    undock();
    SpaceObject& gate = nearest("gate");
    game().ship_orders.select(&gate);
    // The gate stays selected through all cases, and each order replaces the one before it. The
    // autopilot ignores the selection and asks for a destination.
    const struct {
        const char* action;
        std::string says;
    } cases[] = {
        {"approach", "Approaching " + gate.display_name},
        {"orbit", "Orbiting " + gate.display_name + " at 500 m"},
        {"keep_range", "Keeping 2,500 m from " + gate.display_name},
        {"warp", "Aligning to warp: " + gate.display_name},
        {"action", "Heading to " + gate.display_name},
        {"autopilot", "Set a destination on the map first {@map}"},
    };
    for (const auto& c : cases) {
        const auto bound = Controls::instance->key_events(c.action);
        ASSERT_FALSE(bound.empty());
        key(bound[0].key, bound[0].shift, bound[0].ctrl);
        EXPECT_EQ(last_message(), c.says);
    }
    EXPECT_TRUE(was_told("That is far away: warp there"));
    key(Key::ESCAPE);
    EXPECT_FALSE(game().ship_orders.selected);
}

TEST_F(InputTest, EveryActionInSpaceDoesSomething) {
    // Counts the presses that reach the game stage without being used by anyone before it.
    struct LastToHear : Node {
        LastToHear() { listen(InputStage::GAME); }
        void input(InputEvent& event, InputStage) override { unused += event.pressed; }
        int unused = 0;
    };
    auto made = std::make_unique<LastToHear>();
    const LastToHear& last = *made;
    game().add_node(std::move(made), 0);
    key(Key::Z);
    // Shows that the counter works: Z is bound to nothing yet, so the press must get through.
    ASSERT_EQ(last.unused, 1);
    for (const ActionDef& action : Controls::ACTIONS) {
        if (action.context != BindingContext::SPACE) continue;
        // Binding Z to the next action takes it from the last one, so a press tests one action at
        // a time.
        Controls::instance->bind(Controls::action(action.id), 0, {.key = Key::Z});
        key(Key::Z);
        // The count stays at 1 from the first press, so any rise means that this action let its
        // key pass unused.
        EXPECT_EQ(last.unused, 1) << action.label;
        // A window opened by one action could swallow the key meant for the next.
        hud().close_windows();
    }
}

TEST_F(InputTest, SpaceStopsTheShipWhateverWasUsedLast) {
    undock();
    auto& window = hud().window<OverviewEditor>();
    window.open();
    run_for(0.3);
    auto& order = *find_shown<OptionList>(window, "Distance");
    auto& planets = *find_shown<CheckBox>(window, "Planets");
    // These widgets could keep the keyboard focus after a click, and Space would then press them
    // instead of stopping the ship.
    const struct {
        const char* what;
        std::function<void()> use;
    } cases[] = {
        {"a list",
         [&] {
             click(order);
             click(order.menu().position() + order.menu().item_rect(1).center());
             EXPECT_EQ(order.text(), "Name");
         }},
        {"a box",
         [&] {
             const bool before = planets.is_on();
             click(planets);
             EXPECT_NE(planets.is_on(), before);
         }},
        {"a button", [&] { click(*find_shown<Button>(window, "Show none")); }},
        {"a row", [&] { click(place_of("Mining", &window)); }},
        {"a tab", [&] { click(place_of("Combat", hud().overview)); }},
        {"a page",
         [&] {
             auto& industry = hud().window<IndustryWindow>();
             industry.open();
             click(place_of("Refinery", &industry));
             EXPECT_FALSE(app().view().focused()) << "it would turn with the arrow keys";
         }},
    };
    for (const auto& c : cases) {
        game().ship_orders.approach(&nearest("gate"));
        c.use();
        // The click itself must not touch the flight; otherwise the stop below could come from it
        // and not from the key.
        EXPECT_EQ(ship().nav, Nav::APPROACH) << c.what;
        key(Key::SPACE);
        EXPECT_EQ(ship().nav, Nav::STOP) << c.what;
    }
}

TEST_F(InputTest, SpaceOpensNoServiceAgain) {
    auto& inventory = hud().window<InventoryWindow>();
    click(place_of("INVENTORY", &hud().window<StationPanel>()));
    ASSERT_TRUE(inventory.visible());
    // If the clicked entry still had the focus, Space would press it a second time.
    key(Key::SPACE);
    EXPECT_TRUE(inventory.visible());
}

TEST_F(InputTest, ADragTurnsTheCameraAndAClickDoesNot) {
    undock();
    SpaceObject& gate = nearest("gate");
    game().ship_orders.select(&gate);
    const double yaw = game().camera_rig->yaw;
    for (const MouseButton which : {MouseButton::LEFT, MouseButton::RIGHT}) {
        game().camera_rig->yaw = yaw;
        move({640, 300});
        press(which);
        // A drag begins 5 pixels from the press: at 644 the camera still rests, at 645 it turns.
        move({644, 300});
        EXPECT_EQ(game().camera_rig->yaw, yaw);
        move({645, 300});
        EXPECT_NE(game().camera_rig->yaw, yaw);
        // Coming back to the start doesn't make it a click again.
        move({640, 300}); // still a drag
        release(which);
        const double turned = game().camera_rig->yaw;
        move({700, 300});
        EXPECT_EQ(game().camera_rig->yaw, turned);
    }
    // A click without a drag on empty space must not clear the selection.
    press(MouseButton::LEFT); // on nothing
    release(MouseButton::LEFT);
    EXPECT_EQ(game().ship_orders.selected, &gate);
    const double away = game().camera_rig->target_dist;
    press(MouseButton::WHEEL_UP);
    EXPECT_LT(game().camera_rig->target_dist, away);
}

TEST_F(InputTest, ADoubleClickFliesThere) {
    // Here the second argument marks a double click. In the station there is nowhere to fly, so
    // this has to pass without effect.
    press(MouseButton::LEFT, true); // docked
    release(MouseButton::LEFT);
    undock();
    ship().nav = Nav::STOP;
    press(MouseButton::LEFT);
    release(MouseButton::LEFT);
    EXPECT_EQ(ship().nav, Nav::STOP);
    press(MouseButton::LEFT, true);
    EXPECT_EQ(ship().nav, Nav::FREE);
}

TEST_F(InputTest, AShipThatFliesAwayUnderADoubleClickIsNotFollowedIntoOpenSpace) {
    undock();
    game().ship_orders.stop();
    Ship& other = game().pirates.add("fb_skiff");
    // Puts the other ship 100 along the ray through the pointer, or as far behind the camera, and
    // confirms through pick() that it is or isn't under the pointer.
    const auto fly_to_pointer = [&](bool there) {
        const Camera& camera = game().camera_rig->camera;
        const Vec3 way = camera.ray_direction({640, 300}) * 100.0;
        other.set_position(camera.global_position() + (there ? way : -way));
        step();
        EXPECT_EQ(hud().pick({640, 300}) == &other, there);
    };
    for (const bool there : {true, false}) {
        // Time passes so that the clicks of one round don't pair with those of the next.
        run_for(0.5);
        game().ship_orders.selected = nullptr;
        // In the first round the ship is there for the first click and gone for the second; in the
        // second round it is the other way round. Either way it ends up selected and the player's
        // ship stays put.
        for (const bool now : {there, !there}) {
            fly_to_pointer(now);
            press(MouseButton::LEFT), release(MouseButton::LEFT);
        }
        EXPECT_EQ(ship().nav, Nav::STOP);
        EXPECT_TRUE(game().ship_orders.selected == &other) << "also where the first click has just missed it";
    }
    run_for(0.5);
    fly_to_pointer(true);
    const double yaw = game().camera_rig->yaw;
    press(MouseButton::LEFT), release(MouseButton::LEFT);
    fly_to_pointer(false);
    // The move of 60 pixels is far beyond the drag threshold, so this press is a drag although it
    // follows a click closely.
    press(MouseButton::LEFT), move({700, 300}), release(MouseButton::LEFT);
    EXPECT_NE(game().camera_rig->yaw, yaw) << "the second press may turn the camera";
}

} // namespace kt
