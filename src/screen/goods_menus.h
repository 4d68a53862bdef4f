#pragma once

#include <string_view>

namespace kt {

class Hud;

// What a right click offers on goods, beside the menus of the windows that list them.
void open_hangar_menu(Hud& hud, std::string_view id); // of a stack in the hangar
void open_purchase_menu(Hud& hud, std::string_view module); // of a module that the station sells

} // namespace kt
