/*
 * Quits at once when there is nothing to ask, and otherwise leaves the quitting to the dialog's
 * confirmation.
 */
#include "screen/quit_dialog.h"

#include "engine/app.h"
#include "engine/ui/dialog.h"
#include "game/game.h"
#include "game/save_file.h"
#include "screen/hud.h"

namespace kt {

void ask_to_quit(Hud& hud) {
    static constexpr const char* NAME = "QuitDialog";
    // The name given to the dialog below is what lets a second request find it and skip the
    // question.
    const std::string question = hud.find(NAME) ? "" : hud.game->save_file.quit_question();
    if (question.empty()) return App::instance()->quit();
    auto& dialog = hud.add<Dialog>("Quit the game", question);
    dialog.name = NAME;
    dialog.ok_button().set_text("Quit");
    dialog.ok_button().costs = true;
    dialog.cancel_button().set_text("Stay");
    dialog.starts_at_cancel = true;
    dialog.confirmed.connect(&dialog, [] { App::instance()->quit(); });
    dialog.open();
}

} // namespace kt
