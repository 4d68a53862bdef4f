#pragma once

#include "game/game.h"
#include "game/pilot.h"
#include "game/structures.h"
#include "game/structures/structure.h"

namespace kt {

// An "outpost" or a "citadel" of the player's own in the system where they are. A test that makes it the docked station
// finds everything else as it was.
inline Structure& own_structure(SpaceGame& game, std::string_view type) {
    return game.structures.spawn({.uid = 1, .type = std::string(type), .system = game.pilot.system, .name = "Home"});
}

} // namespace kt
