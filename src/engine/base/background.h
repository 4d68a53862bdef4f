#pragma once

#include <functional>

namespace kt {

// Runs work beside the game, on a few threads of its own, in the order of asking. The work may touch nothing that the
// game can change meanwhile. At the program's end what has not begun is dropped.
void in_background(std::function<void()> work);

// While it is held nothing begins, and what was under way has ended. The app holds it at its end, because the work may
// use static objects, which go next. The next app, or whoever asks for more work, lets it go on.
void hold_background(bool on);

} // namespace kt
