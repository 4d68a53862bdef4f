#pragma once

#include "engine/scene/node.h"

namespace kt {

// Plays the game by a script, takes pictures and ends the program.
class Autotest : public Node {};

} // namespace kt
