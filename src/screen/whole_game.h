#pragma once

#include <memory>

namespace kt {

class App;
class SpaceGame;

// Starts a game with all that shows it and takes the player's hands, on phones in their shell: what the program, its
// tests, benchmarks and pictures call. The game is there at the end of the frame. Without a screen, `SpaceGame` alone
// plays the same.
void start_whole_game(App& app, bool handheld = false); // `handheld`: for a small screen; see `ScreenFit`

// The scene in it, for a shell that gives it a place of its own.
std::unique_ptr<SpaceGame> whole_game();

} // namespace kt
