#pragma once

#include <string>

namespace kt {

class Hud;
class SpaceGame;

// What a right click offers on a module or weapon group of the flown ship.
void open_module_menu(Hud& hud, int slot);
void open_group_menu(Hud& hud, int group);

// The key of a slot as a token, "{@high_1}"; "passive" for one that has none.
std::string module_key(const SpaceGame& g, int slot);

} // namespace kt
