#pragma once

#include <string_view>
#include <vector>

namespace kt {

class Hud;
class Ship;
class SpaceObject;

// What the player can ask of drones, as menus of their own.
void open_bay_menu(Hud& hud, std::string_view drone); // of those in the bay
void open_drone_menu(Hud& hud, const std::vector<Ship*>& drones); // of one or several in space
// The same in the open menu of the player's ship and of an object in space, flight included.
void add_drone_orders(Hud& hud);
void add_drone_items(Hud& hud, SpaceObject& object);

} // namespace kt
