/*
 * Decides what a player sees first: the creation of a pilot, the choice of a character, or the
 * game at once. Each way ends in the same welcome message, which waits until the screen before it
 * has finished. The two functions that open screens also serve callers later in the game, so they
 * pause and resume only as their case needs.
 */
#include "screen/first_screens.h"

#include "engine/app.h"
#include "engine/base/text.h"
#include "engine/scene/tree.h"
#include "engine/ui/rich_text.h"
#include "game/core/characters.h"
#include "game/game.h"
#include "game/pilot.h"
#include "screen/hud.h"
#include "screen/pad/gamepad.h"
#include "screen/windows/character_select.h"
#include "screen/windows/handbook.h"
#include "screen/windows/pad_help.h"
#include "screen/windows/pilot_screen.h"

namespace kt {

// Once the first screens are over: by then it is known whether the player holds a pad.
static void welcome(Hud& hud, bool first_time) {
    const std::string& name = hud.game->pilot.who.name;
    const char* help = hud.on_phone      ? "More > Help has the handbook"
                       : Gamepad::active ? "{@gp_menu} Windows > Help has the handbook"
                                         : "Press {@help} for the handbook";
    // The message is rich text, so a name with markup in it has to be escaped.
    hud.game->msg(strf("Welcome to the Kestrune, %s. %s.", name.empty() ? "pilot" : RichText::escape(name), help),
                  MsgColor::INFO);
    if (!first_time) return;
    if (Gamepad::active)
        hud.window<PadHelp>().open();
    else
        hud.window<Handbook>().open();
}

void show_first_screens(Hud& hud, bool loaded) {
    const App& app = *App::instance();
    const bool by_script = app.has_argument("--autotest");
    if (hud.game->pilot_pending && (!by_script || app.has_argument("--charcreate"))) {
        open_pilot_screen(hud);
    } else if (auto* screen = Characters::show_at_start(*hud.game) ? open_character_select(hud) : nullptr) {
        screen->finished.connect(&hud, [&hud] { welcome(hud, false); });
    } else {
        // Also reached when the choice of characters was due but couldn't open because the game
        // was busy.
        welcome(hud, !loaded && !by_script);
    }
}

CharacterSelect* open_character_select(Hud& hud) {
    if (auto* open = hud.find("CharacterSelect")) return open->as<CharacterSelect>();
    if (hud.game->busy()) return nullptr; // a switch would undo a death
    auto& screen = hud.add<CharacterSelect>(hud);
    // Remembers the earlier state, so that closing the screen in a game that was already paused
    // leaves it paused.
    const bool was_paused = std::exchange(hud.tree()->paused, true);
    screen.finished.connect(&hud, [&hud, was_paused] { hud.tree()->paused = was_paused; });
    return &screen;
}

PilotScreen& open_pilot_screen(Hud& hud, bool editing, std::function<void(const Person&)> done) {
    // Only a new pilot pauses the game and gets the welcome. Editing, or making a record for a
    // caller that passes `done`, returns the bare screen.
    const bool is_new = !editing && !done;
    auto& screen = hud.add<PilotScreen>(hud, editing, std::move(done));
    if (!is_new) return screen;
    hud.tree()->paused = true;
    screen.finished.connect(&hud, [&hud] {
        hud.tree()->paused = false;
        welcome(hud, true);
    });
    return screen;
}

} // namespace kt
