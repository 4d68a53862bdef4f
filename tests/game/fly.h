#pragma once

#include "game/game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "sim/ship.h"

namespace kt {

// In a new ship of that hull, undamaged, where the last one was and with what lay in its hold.
inline Ship& fly(SpaceGame& game, std::string_view hull, const Fit& fit = {}) {
    const Vec3 place = game.player->position();
    OwnedShip &last = game.flown(), &next = game.ships.add(hull, fit);
    next.cargo_ore = std::exchange(last.cargo_ore, {});
    next.cargo_items = std::exchange(last.cargo_items, {});
    game.pilot.ship = next.uid;
    game.ships.make_body();
    game.player->set_position(place);
    game.player->set_visible(!game.is_docked());
    return *game.player;
}

} // namespace kt
