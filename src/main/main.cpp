// The program: a window, the player's keys, and the game in it.

#include <SDL_hints.h>
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "data/data.h"
#include "engine/app.h"
#include "engine/base/folder_lock.h"
#include "engine/base/text.h"
#include "screen/dev/autotest.h"
#include "screen/pad/screen_fit.h"
#include "screen/phone/phone_shell.h"
#include "screen/whole_game.h"

namespace kt {

// Printed by `main` before the words are checked, so --help isn't among `OPTIONS`.
static constexpr const char* HELP = R"(Kestrune: a pilot's life in a galaxy of 155 star systems.

  --size=1920x1080   opens a window of this size
  --phone            shows the game as a phone would, played with one finger
  --deck             shows large text, as on a handheld
  --no-deck          shows a window and ordinary text on a handheld, too
  --windowed         shows a window on a Steam Deck, too
  --autotest         lets the game play itself and leave pictures
  --help             shows these options and ends
)";
// As in `HELP`, and what developers say beside "--autotest".
static constexpr std::string_view OPTIONS[] = {"--phone",    "--deck",     "--no-deck",
                                               "--windowed", "--autotest", "--charcreate"};

// An unset variable fits no value, not even an empty one.
static bool environment_says(const char* name, std::string_view value) {
    const char* found = std::getenv(name);
    return found && found == value;
}

static bool has(const std::vector<std::string>& words, std::string_view word) {
    return std::ranges::find(words, word) != words.end();
}

// A slip of the finger must not look like an option that does nothing.
static void check(const std::vector<std::string>& words) {
    // Stops at the first word it doesn't know; `main` shows the message and ends with 1. What
    // follows "--size=" isn't looked at here.
    for (const std::string& word : words) {
        // Names of autotest runs count only beside "--autotest": alone, such a word is refused.
        const bool is_run = has(words, "--autotest") && Autotest::knows(word);
        if (is_run || word.starts_with("--size=") || std::ranges::find(OPTIONS, word) != std::end(OPTIONS)) continue;
        throw std::runtime_error(strf("Kestrune doesn't know the option \"%s\". --help shows those it knows.", word));
    }
}

static int run(App::Options options) {
    // Before the lock, so that a mistyped option is reported even while another game is running.
    check(options.arguments);
    // Lives until `run` returns. `app` is made later and so destroyed earlier: the lock outlasts
    // the game's shutdown.
    const FolderLock lock(user_folder());
    if (!lock.held())
        throw std::runtime_error("Kestrune is already running. Two at a time would spoil your saved games.");
    const auto given = [&](const char* argument) { return has(options.arguments, argument); };
    const bool steam_deck = environment_says("SteamDeck", "1");
    options.fullscreen = steam_deck && !given("--windowed") && !given("--no-deck");
    options.takes_focus = !given("--autotest"); // nobody is at the controls
    // A phone's window keeps its 540 by 960, and an autotest isn't maximized either.
    options.maximized = options.takes_focus && !given("--phone");
    if (given("--phone")) {
        options.size = {540, 960};
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1"); // the mouse is a finger
    }

    App app(options);
    GameData::prepare_icons();
    start_whole_game(app,
                     ScreenFit::is_handheld(options.arguments, steam_deck, app.screen_size(), PhoneShell::wanted()));
    return app.run();
}

} // namespace kt

int main(int count, char** arguments) {
    using kt::App;
    // Leaves out the program's name. With a `count` of 0 the range is empty instead of starting
    // past its end.
    const std::vector<std::string> words(arguments + std::min(count, 1), arguments + count);
    // fputs gives a negative number when it fails, so the comparison makes the exit code: 0 when
    // the help was printed, 1 when not.
    if (kt::has(words, "--help")) return std::fputs(kt::HELP, stdout) < 0;
    // A benchmark needs frames that are drawn and clocks that tell the time, also where nobody sees them.
    const bool unseen = kt::environment_says("SDL_VIDEODRIVER", "offscreen") && !kt::has(words, "bench");
    const auto mode = unseen ? App::Mode::OFFSCREEN : App::Mode::WINDOW;
    // Made outside the `try`, so that a failure can still be told with them. `run` changes a copy
    // of its own.
    const App::Options options{.mode = mode, .title = "Kestrune", .arguments = words};
    try {
        return kt::run(options);
    } catch (const std::exception& error) {
        App::tell_failure(options, error.what());
        return 1;
    }
}
