// What the system tells a window, as SDL hands it on.

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/base/clock.h"
#include "engine/scene/actions.h"
#include "engine/ui/slider.h"
#include "engine/ui/view.h"
#include "tests/engine/keep_drivers.h"

using namespace kt;

// Feeds SDL events to an App that runs offscreen and looks at what it makes of them. One app lasts
// for the whole suite, so controls, held keys and connections that a test leaves behind would
// reach the next one.
struct WindowTest : testing::Test {
    static void SetUpTestSuite() {
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // an offscreen window never has the focus
        // Read while the App is made, so it is set for just that moment; the clock then starts at
        // 1.7e9.
        setenv("SOURCE_DATE_EPOCH", "1700000000", 1);
        app = std::make_unique<App>(App::Options{.mode = App::Mode::OFFSCREEN, .arguments = {"--size=90x60"}});
        unsetenv("SOURCE_DATE_EPOCH");
        keep_drivers();
    }
    static void TearDownTestSuite() { app.reset(); }

    // Queues the event and lets the app read it at once, together with whatever was queued before.
    static void tell(SDL_Event event) {
        SDL_PushEvent(&event);
        app->step();
    }
    static inline std::unique_ptr<App> app;
};

TEST_F(WindowTest, SizeAndDateOfAnOffscreenRunComeFromOutside) {
    EXPECT_EQ(app->view().canvas_size(), (Vec2{90, 60}));
    EXPECT_NEAR(Clock::unix_time(), 1.7e9, 60);
    EXPECT_GT(app->screen_size().x, 90);
    EXPECT_GT(app->screen_size().y, 60);
}

TEST_F(WindowTest, WhatIsHeldIsLetGoWithTheFocus) {
    auto& slider = app->view().root().add<Slider>();
    slider.set_size({80, 20});
    app->step();
    tell({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .state = SDL_PRESSED, .x = 40, .y = 10}});
    tell({.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = {SDL_SCANCODE_W, SDLK_w, 0, 0}}});
    EXPECT_TRUE(Actions::is_down(Key::W));
    const double value = slider.value();
    EXPECT_GT(value, 0);
    app->capture_pointer(true);

    // No release comes for the key or the button, so the loss of the focus itself must end the
    // key, the capture and the drag.
    tell({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
    EXPECT_FALSE(Actions::is_down(Key::W));
    EXPECT_FALSE(app->pointer_captured());
    tell({.motion = {.type = SDL_MOUSEMOTION, .x = 70, .y = 10}});
    EXPECT_EQ(slider.value(), value) << "nobody drags it any more";
    slider.remove();
}

TEST_F(WindowTest, APointerOutsideOfItPointsAtNothing) {
    auto& slider = app->view().root().add<Slider>();
    slider.set_size({80, 20});
    tell({.motion = {.type = SDL_MOUSEMOTION, .x = 40, .y = 1}});
    EXPECT_TRUE(slider.hovered());
    // No motion to a place outside is sent here, so this event alone has to end the hovering.
    tell({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_LEAVE}});
    EXPECT_FALSE(slider.hovered());
    slider.remove();
}

TEST_F(WindowTest, WhatIsReadLateIsAsItHappened) {
    // Queues without a step, so that events of different moments are read in one go.
    const auto keep = [](SDL_Event event) { SDL_PushEvent(&event); };
    Actions::add("launch");
    Actions::add_event("launch", {.kind = InputKind::KEY, .key = Key::F, .shift = true});
    auto& slider = app->view().root().add<Slider>();
    slider.set_offsets(30, 0, 80, 20);
    int turns = 0;
    slider.pointer_input.connect(&slider, [&](InputEvent& event) { turns += event.is_press(MouseButton::WHEEL_UP); });
    app->send({.kind = InputKind::MOUSE_MOTION, .device = -1, .canvas = {-1, -1}}); // as a pad hides the pointer

    keep({.key = {.type = SDL_KEYDOWN, .keysym = {SDL_SCANCODE_LSHIFT, SDLK_LSHIFT, KMOD_LSHIFT, 0}}});
    // The key carries its own modifiers. Asking for the state of shift at the time of reading
    // could miss it, as shift goes up within the same step.
    keep({.key = {.type = SDL_KEYDOWN, .keysym = {SDL_SCANCODE_F, SDLK_f, KMOD_LSHIFT, 0}}});
    keep({.key = {.type = SDL_KEYUP, .keysym = {SDL_SCANCODE_LSHIFT, SDLK_LSHIFT, 0, 0}}});
    // The wheel brings its own position, which is inside the slider; the last one the app was sent
    // is -1, -1 and would miss it.
    tell({.wheel = {.type = SDL_MOUSEWHEEL, .y = 1, .mouseX = 40, .mouseY = 10}});
    EXPECT_TRUE(Actions::held("launch"));
    EXPECT_EQ(turns, 1);

    keep({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 40, .y = 10}});
    tell({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
    EXPECT_FALSE(Actions::is_down(MouseButton::LEFT));
    slider.remove();
}

TEST_F(WindowTest, APhonesBackKeyIsAKey) {
    const SDL_Keysym back{SDL_SCANCODE_AC_BACK, SDLK_AC_BACK, 0, 0};
    tell({.key = {.type = SDL_KEYDOWN, .state = SDL_PRESSED, .keysym = back}});
    EXPECT_TRUE(Actions::is_down(Key::BACK));
    tell({.key = {.type = SDL_KEYUP, .state = SDL_RELEASED, .keysym = back}});
}

TEST_F(WindowTest, APadMayComeAndGo) {
    Actions::add("fire");
    Actions::add_event("fire", {.kind = InputKind::PAD_BUTTON, .pad_button = PadButton::A});
    int pads = 0;
    app->pad_connected.connect(&app->services(), [&](int) { ++pads; });
    app->pad_disconnected.connect(&app->services(), [&](int) { --pads; });
    const int place = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 6, 15, 0);
    ASSERT_GE(place, 0) << SDL_GetError();
    app->step();
    EXPECT_EQ(pads, 1);
    // The place is a device index, which SDL turns into an instance id; the joystick is found by
    // that just when the app has opened it.
    SDL_JoystickSetVirtualButton(SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(place)), 0, SDL_PRESSED);
    app->step();
    EXPECT_TRUE(Actions::held("fire"));
    // Button 0 is still pressed, so the loss of the pad has to let go of it.
    SDL_JoystickDetachVirtual(place);
    app->step();
    EXPECT_EQ(pads, 0);
    EXPECT_FALSE(Actions::held("fire"));
    // The functions refer to pads, a local, while the app and its signals outlive the test.
    app->pad_connected.disconnect(&app->services());
    app->pad_disconnected.disconnect(&app->services());
}
