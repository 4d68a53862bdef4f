#pragma once

#include <string>
#include <string_view>

#include "sim/refusal.h"

namespace kt {

class SpaceGame;
class SpaceObject;

// Why the player may not do something now. The commands of `SpaceGame` ask this, and so does whatever offers one. Whether
// there is anything to sell, fit or move isn't asked here: nobody offers an empty stack.

// ---- trade

// ---- the flown ship while docked

// ---- owned ships, by uid; `SpaceGame::bay_refusal` is about loading one into a ship bay

// ---- goods
Refusal move_refusal(const SpaceGame& g, std::string_view from, std::string_view to, std::string_view id);
// Only whether there is a place for such an item, whatever the drone bay of the flown ship takes and has room for.
Refusal place_refusal(const SpaceGame& g, std::string_view from, std::string_view to, std::string_view id);
Refusal jettison_refusal(const SpaceGame& g);

} // namespace kt
