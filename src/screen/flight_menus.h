#pragma once

namespace kt {

class Hud;
class SpaceObject;

// What the player can ask of a frigate of the flight, as a menu of its own.
void open_flight_menu(Hud& hud, int slot);
// The same of the whole flight, in the open menu of the player's ship and of an object in space.
void add_flight_orders(Hud& hud);
void add_flight_items(Hud& hud, SpaceObject& object);

void open_flight_fitting(Hud& hud, int slot);

} // namespace kt
