#pragma once

#include "engine/scene/tree.h"
#include "engine/ui/view.h"
#include "game/core/game.h"
#include "screen/hud/hud.h"
#include "screen/windows/pilot_screen.h"
#include "sim/ship.h"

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

// In a new ship of that hull, undamaged, where the last one was.
inline Ship& fly(SpaceGame& game, std::string_view hull, const Fit& fit = {}) {
    const Vec3 place = game.player->position();
    game._load_active(game.add_ship_instance(hull, fit));
    game.create_player_ship();
    game.player->set_position(place);
    game.player->set_visible(!game.docked);
    return *game.player;
}

} // namespace kt
