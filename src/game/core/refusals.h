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
Refusal market_refusal(const SpaceGame& g); // the player's own structures have no market
Refusal buy_refusal(const SpaceGame& g, std::string_view id, long long count = 1); // also blueprints
Refusal sell_refusal(const SpaceGame& g, std::string_view id);
Refusal sell_ore_refusal(const SpaceGame& g); // all ore in the hold

// ---- the flown ship while docked
Refusal refit_refusal(const SpaceGame& g); // any change of its fit
Refusal fit_refusal(const SpaceGame& g, std::string_view module); // also before one lies in the hangar
Refusal repair_refusal(const SpaceGame& g);

// ---- owned ships, by uid; `SpaceGame::bay_refusal` is about loading one into a ship bay
Refusal board_refusal(const SpaceGame& g, int uid);
Refusal sell_ship_refusal(const SpaceGame& g, int uid);
Refusal unload_bay_refusal(const SpaceGame& g, int uid);

// ---- goods
Refusal move_refusal(const SpaceGame& g, std::string_view from, std::string_view to, std::string_view id);
// Only whether there is a place for such an item, whatever the drone bay of the flown ship takes and has room for.
Refusal place_refusal(const SpaceGame& g, std::string_view from, std::string_view to, std::string_view id);
Refusal jettison_refusal(const SpaceGame& g);

} // namespace kt
