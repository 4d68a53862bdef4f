/*
 * Sends raw key and mouse events to the app and checks what they do to the ship, the selection and
 * the camera. A frame follows each event, so its effect is there when the helper returns.
 */
#include "tests/game/game_test.h"

#include "core/camera_rig.h"

namespace kt {

struct InputTest : GameTest {
    void key(Key which, bool shift = false, bool ctrl = false) {
        InputEvent event{.kind = InputKind::KEY, .pressed = true, .shift = shift, .ctrl = ctrl};
        event.physical = event.key = which;
        send(event);
        event.pressed = false;
        send(event);
    }
    void button(MouseButton which, bool pressed, bool again = false) {
        InputEvent event{.kind = InputKind::MOUSE_BUTTON, .pressed = pressed, .button = which, .double_click = again};
        event.canvas = _at;
        send(event);
    }
    // The distance is taken before the stored position changes; the other way round it would be
    // zero.
    void move(const Vec2& to) {
        InputEvent event{.kind = InputKind::MOUSE_MOTION};
        event.relative = to - _at;
        event.canvas = _at = to;
        send(event);
    }
    void send(const InputEvent& event) {
        app().send(event);
        step();
    }

private:
    // Where the pointer is taken to be before the first move; clicks land here until then.
    Vec2 _at{640, 300};
};

TEST_F(InputTest, KeysWorkTheSlotsTheyStandFor) {
    undock();
    SpaceObject& rock = nearest("asteroid");
    put_near(rock, 50);
    ASSERT_TRUE(lock(rock));
    // F2 stands for the second slot, index 1. With shift it means a slot in another row, so the
    // laser must stay on rather than be switched off.
    key(Key::F2); // the mining laser
    EXPECT_TRUE(ship().modules[1].active);
    EXPECT_FALSE(ship().modules[0].active);
    key(Key::F2, true); // an empty slot
    EXPECT_TRUE(ship().modules[1].active);
    forget_messages();
    key(Key::F7); // a slot that this hull doesn't have
    EXPECT_THAT(messages(), testing::IsEmpty());
}

TEST_F(InputTest, KeysFlyToWhatIsSelected) {
    undock();
    SpaceObject& gate = nearest("gate");
    game().select(&gate);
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
        // The key is looked up by its action, so the test holds when a default binding changes.
        const auto bound = Controls::instance->key_events(c.action);
        ASSERT_FALSE(bound.empty());
        key(bound[0].key, bound[0].shift, bound[0].ctrl);
        EXPECT_EQ(last_message(), c.says);
    }
    key(Key::ESCAPE);
    EXPECT_FALSE(game().selected);
}

TEST_F(InputTest, ADragTurnsTheCameraAndAClickDoesNot) {
    undock();
    SpaceObject& gate = nearest("gate");
    game().select(&gate);
    const double yaw = game().cam_rig->yaw;
    for (const MouseButton which : {MouseButton::LEFT, MouseButton::RIGHT}) {
        // Each button starts from the same angle, as the round before has turned the camera.
        game().cam_rig->yaw = yaw;
        move({640, 300});
        button(which, true);
        // Four pixels are still a click; the fifth makes it a drag. Once it is one, going back to
        // the start doesn't end it, but the release does.
        move({644, 300});
        EXPECT_EQ(game().cam_rig->yaw, yaw);
        move({645, 300});
        EXPECT_NE(game().cam_rig->yaw, yaw);
        move({640, 300}); // still a drag
        button(which, false);
        const double turned = game().cam_rig->yaw;
        move({700, 300});
        EXPECT_EQ(game().cam_rig->yaw, turned);
    }
    // A click that hits nothing keeps the selection.
    button(MouseButton::LEFT, true); // on nothing
    button(MouseButton::LEFT, false);
    EXPECT_EQ(game().selected, &gate);
    const double away = game().cam_rig->target_dist;
    button(MouseButton::WHEEL_UP, true);
    EXPECT_LT(game().cam_rig->target_dist, away);
}

TEST_F(InputTest, ADoubleClickFliesThere) {
    button(MouseButton::LEFT, true, true); // docked
    button(MouseButton::LEFT, false);
    undock();
    // Set by hand so that a change can be seen: a single click leaves it, and the press marked as
    // double sets the ship flying freely.
    ship().nav = Nav::STOP;
    button(MouseButton::LEFT, true);
    button(MouseButton::LEFT, false);
    EXPECT_EQ(ship().nav, Nav::STOP);
    button(MouseButton::LEFT, true, true);
    EXPECT_EQ(ship().nav, Nav::FREE);
}

} // namespace kt
