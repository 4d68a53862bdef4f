#pragma once

#include <string>
#include <string_view>

namespace kt {

class SpaceGame;
class SpaceObject;

// Why the player may not do something now: a text for them to read, empty when they may. The commands of `SpaceGame` ask
// this, and so does whatever offers one. Whether there is anything to sell, fit or move isn't asked here: nobody offers
// an empty stack.

// ---- trade
std::string market_refusal(const SpaceGame& g); // the player's own structures have no market
std::string buy_refusal(const SpaceGame& g, std::string_view id, long long count = 1); // also blueprints
std::string sell_refusal(const SpaceGame& g, std::string_view id);
std::string sell_ore_refusal(const SpaceGame& g); // all ore in the hold

// ---- the flown ship while docked
std::string refit_refusal(const SpaceGame& g); // any change of its fit
std::string fit_refusal(const SpaceGame& g, std::string_view module); // also before one lies in the hangar
std::string repair_refusal(const SpaceGame& g);
std::string undock_refusal(const SpaceGame& g);

// ---- owned ships, by uid; `SpaceGame::bay_refusal` is about loading one into a ship bay
std::string board_refusal(const SpaceGame& g, int uid);
std::string sell_ship_refusal(const SpaceGame& g, int uid);
std::string unload_bay_refusal(const SpaceGame& g, int uid);

// ---- goods
std::string move_refusal(const SpaceGame& g, std::string_view from, std::string_view to, std::string_view id);
// Only whether there is a place for such an item, whatever the drone bay of the flown ship takes and has room for.
std::string place_refusal(const SpaceGame& g, std::string_view from, std::string_view to, std::string_view id);
std::string jettison_refusal(const SpaceGame& g);

// ---- flight
std::string steer_refusal(const SpaceGame& g); // approach, orbit, keep a distance, fly free
std::string warp_refusal(const SpaceGame& g, const SpaceObject& object);
std::string action_refusal(const SpaceGame& g, const SpaceObject& object); // dock at it, jump through it or loot it

} // namespace kt
