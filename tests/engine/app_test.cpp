/*
 * Drives a headless App with made-up input and checks which input stages hear an event and in what
 * order, how large windows and their contents become, and how the program is asked to end. The
 * fixture adds a listener to the app's services, which writes the name of each stage into a shared
 * list. A key press sends an event, steps the app and takes the list away, so the next expectation
 * starts with an empty one. Tests that need a window or special arguments build an App of their
 * own.
 */
#include <SDL_hints.h>
#include <csignal>
#include <gmock/gmock.h>
#include <map>
#include <optional>

#include "engine/app.h"
#include "engine/scene/actions.h"
#include "engine/ui/button.h"
#include "engine/ui/text_field.h"
#include "engine/ui/view.h"
#include "tests/engine/keep_drivers.h"

using namespace kt;
using testing::ElementsAre;

// Writes down what it hears and uses the events of one stage.
struct Listener : Node {
    explicit Listener(std::vector<std::string>& heard) : heard(heard) {
        // The map is both the list of stages to listen to and their names, so a stage left out of
        // it is not heard here.
        for (const auto& [stage, name] : NAMES) listen(stage);
    }
    void input(InputEvent& event, InputStage stage) override {
        heard.emplace_back(NAMES.at(stage));
        // The name is written down first, so the stage that stops an event still appears, as the
        // last in the list.
        if (stage == uses) event.use();
    }
    static inline const std::map<InputStage, const char*> NAMES{
        {InputStage::CAPTURE, "capture"}, {InputStage::PAD, "pad"},         {InputStage::SHELL, "shell"},
        {InputStage::TOOLS, "tools"},     {InputStage::POINTER, "pointer"}, {InputStage::WINDOWS, "windows"},
        {InputStage::GAME, "game"},
    };
    // Shared with the fixture and the button's handler, so stages and controls appear in one
    // common order.
    std::vector<std::string>& heard;
    // While empty it equals no stage, and events pass on untouched.
    std::optional<InputStage> uses;
};

struct AppTest : testing::Test {
    App app{{.mode = App::Mode::HEADLESS}};
    std::vector<std::string> heard;
    // Needs the app and the list to exist already, so these three members must keep their order.
    Listener& listener = app.services().add<Listener>(heard);

    std::vector<std::string> press(Key key) {
        app.send({.kind = InputKind::KEY, .pressed = true, .physical = key, .key = key});
        // The list is taken only after the step, and the exchange leaves it empty for the next
        // press.
        app.step();
        return std::exchange(heard, {});
    }
};

TEST_F(AppTest, AKeyPressMeetsEveryStageUntilSomebodyUsesIt) {
    auto& button = app.view().root().add<Button>("Undock");
    button.key_input.connect(&button, [this](InputEvent& event) {
        heard.emplace_back("control");
        if (event.is_key(Key::ENTER)) event.use();
    });
    // Without focus the button hears nothing. Focus puts it between tools and windows, and since
    // it uses ENTER, windows and game miss that key.
    EXPECT_THAT(press(Key::U), ElementsAre("capture", "pad", "shell", "tools", "windows", "game"));
    app.view().set_focus(&button);
    EXPECT_THAT(press(Key::U), ElementsAre("capture", "pad", "shell", "tools", "control", "windows", "game"));
    EXPECT_THAT(press(Key::ENTER), ElementsAre("capture", "pad", "shell", "tools", "control"));
    listener.uses = InputStage::PAD;
    EXPECT_THAT(press(Key::U), ElementsAre("capture", "pad"));
}

TEST_F(AppTest, ACapturedPointerBelongsToWhoeverCapturedIt) {
    // The root takes the mouse, so a motion that is not captured stops after the tools. Capturing
    // adds the pointer stage, where the motion ends, while keys go their usual way to the game.
    app.view().root().mouse = MouseFilter::STOP;
    app.step();
    const auto move = [this] {
        app.send({.kind = InputKind::MOUSE_MOTION, .relative = {5, 0}});
        app.step();
        return std::exchange(heard, {});
    };
    EXPECT_THAT(move(), ElementsAre("capture", "pad", "shell", "tools"));
    app.capture_pointer(true);
    EXPECT_TRUE(app.pointer_captured());
    EXPECT_THAT(move(), ElementsAre("capture", "pad", "shell", "tools", "pointer"));
    EXPECT_THAT(press(Key::W), ElementsAre("capture", "pad", "shell", "tools", "windows", "game"));
    app.capture_pointer(false);
    EXPECT_FALSE(app.pointer_captured());
    EXPECT_THAT(move(), ElementsAre("capture", "pad", "shell", "tools"));
}

TEST_F(AppTest, ASizeThatIsNoneIsRefused) {
    // In turn: no value, no height, an empty height, a width of zero, a third number and a height
    // of 99999. Each must throw out of the constructor.
    for (const char* size :
         {"--size=", "--size=800", "--size=800x", "--size=0x600", "--size=800x600x2", "--size=9x99999"})
        EXPECT_THROW(App({.mode = App::Mode::HEADLESS, .arguments = {size}}), std::runtime_error) << size;
}

TEST(App, WithoutAScreenNothingIsPlayedUnseen) {
    // The environment and the hint can each lead SDL to a video driver, so all of them must go
    // before a window can fail for want of a screen.
    for (const char* screen : {"DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER"}) unsetenv(screen);
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    EXPECT_THROW(App({.mode = App::Mode::WINDOW}), std::runtime_error);
}

TEST(App, AWindowIsNoLargerThanItsScreenUnlessThePlayerSaysSo) {
    const auto height = [](std::vector<std::string> arguments) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen"); // each end of a program forgets it
        App app({.mode = App::Mode::WINDOW, .size = {540, 2000}, .arguments = std::move(arguments)});
        // Must come while the app still lives, as it holds on only to libraries that are loaded at
        // that moment.
        keep_drivers();
        return app.view().pixel_height();
    };
    // The 2000 set by the program is cut to fit the screen, but the same 2000 given as an argument
    // is kept.
    EXPECT_LT(height({}), 1000);
    EXPECT_EQ(height({"--size=540x2000"}), 2000);
}

TEST(App, FineScreensAreDrawnLarger) {
    // Screen and window both count: on 3840x2160 a window that nearly fills it gets 2, one of
    // 2000x1200 gets 1.5 and one of 800x600 gets 1.
    const struct {
        Vec2 screen, window;
        double points;
    } cases[] = {
        {{1366, 768}, {1366, 700}, 1},     {{3440, 1440}, {3440, 1440}, 1}, {{1440, 2560}, {1440, 2500}, 1},
        {{3840, 2160}, {3840, 2160}, 2},   {{3840, 2160}, {3840, 2090}, 2}, {{2880, 1620}, {2880, 1620}, 1.5},
        {{3840, 2160}, {2000, 1200}, 1.5}, {{3840, 2160}, {800, 600}, 1},
    };
    // The function takes the window first, while the table lists the screen first.
    for (const auto& [screen, window, points] : cases)
        EXPECT_EQ(App::points_per_unit(window, screen), points) << window.x << " on " << screen.x;
}

// The unreadable binding and the unknown key both carry Key::NONE, so a plain comparison would
// call them equal and hold the action down.
TEST_F(AppTest, AKeyThatNobodyKnowsTriggersNothing) {
    Actions::add("warp");
    Actions::add_event("warp", {.kind = InputKind::KEY, .key = Key::NONE}); // as an unreadable binding gives
    press(Key::NONE);
    EXPECT_FALSE(Actions::held("warp"));
}

TEST_F(AppTest, TheLetterOfAUsedKeyIsNotTyped) {
    auto& field = app.view().root().add<TextField>();
    app.view().set_focus(&field);
    // A letter comes as two events, the key and then its text, and the field must drop the text if
    // the key was used.
    const auto type = [&] {
        press(Key::M);
        app.send({.kind = InputKind::TEXT, .text = "m"});
        app.step();
    };
    listener.uses = InputStage::CAPTURE;
    type();
    EXPECT_EQ(field.text(), "");
    listener.uses.reset();
    type();
    EXPECT_EQ(field.text(), "m");

    // A keyboard on the screen types without keys.
    listener.uses = InputStage::CAPTURE;
    // ESCAPE is used like the M before, but its second event lies between it and the text, so the
    // "o" is typed and "m" becomes "mo".
    press(Key::ESCAPE);
    app.send({.kind = InputKind::KEY, .physical = Key::ESCAPE, .key = Key::ESCAPE});
    app.send({.kind = InputKind::TEXT, .text = "o"});
    listener.uses.reset();
    app.step();
    EXPECT_EQ(field.text(), "mo");
}

TEST_F(AppTest, AListenerDecidesWhetherAClosedWindowEndsTheProgram) {
    int asked = 0;
    // Bound to the listener, so removing the listener below also ends this connection.
    app.close_asked.connect(&listener, [&] { ++asked; });
    app.ask_to_close();
    EXPECT_EQ(asked, 1);
    EXPECT_FALSE(app.quits());
    // Put off until the loop of run() is going, so the signal meets a running program. It ends
    // with 0 and the count stays at 1.
    app.services().call_later([] { std::raise(SIGTERM); });
    EXPECT_EQ(app.run(), 0) << "a signal of the system asks nobody";
    EXPECT_EQ(asked, 1);
    listener.remove();
    app.step();
    // With the listener gone nobody is left to decide, so the same request now ends the program.
    app.ask_to_close();
    EXPECT_TRUE(app.quits());
}
