#pragma once

#include "game/people/capsuleer_brain.h"
#include "game/people/capsuleer_pilot.h"
#include "sim/ship.h"

namespace kt {

// The ship of an NPC pilot in the player's system.
class CapsuleerShip : public Ship {
public:
    CapsuleerShip(SpaceGame& game, CapsuleerPilot& pilot) : pilot_id(pilot.id), brain(game, pilot, *this) {}

    const int pilot_id; // the ship may outlast the pilot's record until the end of a frame
    CapsuleerBrain brain;
};

} // namespace kt
