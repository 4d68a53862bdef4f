#pragma once

namespace kt {

class Hud;

// What a right click offers on the player's ships.
void open_ship_menu(Hud& hud); // of the flown one
void open_owned_ship_menu(Hud& hud, int uid);

} // namespace kt
