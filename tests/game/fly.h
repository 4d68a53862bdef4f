#pragma once

#include "game/game.h"
#include "sim/ship.h"

namespace kt {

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
