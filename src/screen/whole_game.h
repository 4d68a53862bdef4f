#pragma once

#include <memory>

namespace kt {

class SpaceGame;

// A game with all that shows it and takes the player's hands: what the program, its tests and its pictures run. Without a
// screen, `SpaceGame` alone plays the same.
std::unique_ptr<SpaceGame> whole_game();

} // namespace kt
