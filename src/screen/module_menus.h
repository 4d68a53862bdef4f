#pragma once

#include <string>

namespace kt {

class SpaceGame;

// The key of a slot as a token, "{@high_1}"; "passive" for one that has none. `Hud::show_module_menu` opens the menu itself.
std::string _module_key(const SpaceGame& g, int slot);

} // namespace kt
