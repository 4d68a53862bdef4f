#pragma once

#include "engine/scene/input.h"

namespace kt {

// So far the pointer may move, in canvas units, before a click becomes a drag. A finger rolls while it rests.
inline double drag_threshold(const InputEvent& event, double of_mouse = 5) { return event.by_finger ? 10 : of_mouse; }

} // namespace kt
