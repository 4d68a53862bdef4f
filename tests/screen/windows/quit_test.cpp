/*
 * Asks the app to close from space, from the selection of characters and from a first start, and
 * checks when it quits and what it asks before. Closing and starting again shows whether merely
 * looking at the selection counts as play that could be lost.
 */
#include "engine/ui/button.h"
#include "engine/ui/panel.h"
#include "game/save_file.h"
#include "screen/core/window_bar.h"
#include "screen/first_screens.h"
#include "screen/windows/character_select.h"
#include "tests/engine/ui/find.h"
#include "tests/screen/screen_test.h"

namespace kt {

TEST_F(ScreenTest, WhoQuitsInSpaceIsAskedOnce) {
    undock();
    run_for(1);
    const auto ask = [&] {
        // The pause sets one request apart from the next. The two calls after it have no time
        // between them and count as one, while a second ask() with the question still open quits.
        run_for(0.5);
        for (int twice = 0; twice < 2; ++twice) app().ask_to_close(); // by a double click on the window's X
        step();
    };
    for (const Key answer : {Key::ESCAPE, Key::ENTER}) {
        ask();
        EXPECT_TRUE(shows("You are in space: ") && shows("Stay"));
        key(answer);
        EXPECT_FALSE(shows("Stay"));
        EXPECT_FALSE(app().quits());
    }
    ask();
    ask();
    EXPECT_TRUE(app().quits()) << "asked a second time";
    for (const bool held : {false, true}) { // the game, by a screen before it
        restart();
        if (held) open_character_select(hud());
        ask();
        click(place_of("Stay"));
        EXPECT_FALSE(shows("Stay"));
        ask();
        // Searched within the dialog, because the selection of characters behind it has a "Quit"
        // of its own.
        click(place_of("Quit", hud().find("QuitDialog")->as<Control>()));
        EXPECT_TRUE(app().quits());
    }
}

TEST_F(ScreenTest, WhoHasNotPlayedOnLosesNothing) {
    game().begin_as("Ada Voss", {}, "core");
    undock();
    close();
    begins = false;
    start();
    EXPECT_FALSE(game().is_docked());
    ASSERT_TRUE(hud().find("CharacterSelect"));
    run_for(5);
    EXPECT_EQ(game().save_file.quit_question(), "");
}

TEST_F(ScreenTest, EveryScreenLeadsOutOfTheGame) {
    const auto quit = [&](const Control& screen) {
        step();
        click(*find_shown<Button>(screen, "Quit"));
        EXPECT_TRUE(app().quits()) << screen.name;
    };
    quit(*hud().window_bar->panel);
    restart();
    quit(*open_character_select(hud()));
    close();
    begins = false;
    start();
    quit(*hud().find("PilotCreator")->as<Control>());
}

} // namespace kt
