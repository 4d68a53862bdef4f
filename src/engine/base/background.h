#pragma once

#include <functional>

namespace kt {

// Runs work beside the game, on a few threads of its own, in the order of asking. The work may touch nothing that the
// game can change meanwhile. At the program's end what has not begun is dropped.
void in_background(std::function<void()> work);

} // namespace kt
