#pragma once

#include <functional>

namespace kt {

// Runs work beside the game, on a few threads of its own, in the order of asking. The work may touch nothing that the
// game can change meanwhile. It is done while an app runs: what has not begun by its end waits for the next one.
void in_background(std::function<void()> work);

// While it is held nothing begins, and what was under way has ended. Only an app lets it go, and holds it at its end: the
// work may use static objects, which go next.
void hold_background(bool on);

} // namespace kt
