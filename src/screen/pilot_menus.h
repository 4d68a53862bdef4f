#pragma once

namespace kt {

class Hud;
class SpaceObject;

// What the player can ask of a pilot of the fleet, as a menu of its own.
void open_pilot_menu(Hud& hud, int id);
// The same in the open menu of an object in space, when that is a pilot's ship.
void add_pilot_items(Hud& hud, const SpaceObject& object);

} // namespace kt
