#pragma once

#include <string>

namespace kt {

class SpaceGame;
class SpaceObject;

// The player's anchored structures.
class Structures {
public:
    static void spawn_all(SpaceGame&) {} // those of the current system
    static void tick(SpaceGame&, double /* delta */) {}
    static std::string dock_refusal(const SpaceObject&) { return ""; } // "" for everything that is no structure
};

} // namespace kt
