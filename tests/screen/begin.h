#pragma once

#include "engine/scene/tree.h"
#include "engine/ui/view.h"
#include "game/game.h"
#include "screen/hud.h"
#include "screen/windows/pilot_screen.h"

namespace kt {

// Plays on at once, where a player would first choose who they are or make a pilot.
inline void begin(SpaceGame& game) {
    if (auto* screen = Hud::instance->find("PilotCreator")) screen->as<PilotScreen>()->close();
    if (auto* screen = Hud::instance->find("CharacterSelect")) {
        screen->remove();
        game.tree()->paused = false;
    }
    Hud::instance->close_windows(); // the handbook that welcomes a new pilot
}

} // namespace kt
