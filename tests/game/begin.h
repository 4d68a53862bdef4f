#pragma once

#include "core/game.h"
#include "core/pilot_screen.h"
#include "engine/ui/view.h"
#include "hud/hud.h"

namespace kt {

// Plays on at once, where a player would first choose who they are or make a pilot.
inline void begin(SpaceGame& game) {
    if (auto* screen = game.hud->find("PilotCreator")) screen->as<PilotScreen>()->_close();
    if (auto* screen = game.hud->find("CharacterSelect")) {
        screen->remove();
        game.tree()->paused = false;
    }
    game.hud->close_windows(); // the handbook that welcomes a new pilot
}

} // namespace kt
