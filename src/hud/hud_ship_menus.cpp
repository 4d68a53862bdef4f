/*
 * Defines five menu methods of Hud with empty bodies; calling them changes nothing.
 */
#include "hud/hud.h"

namespace kt {

void Hud::_ship_menu() {}

void Hud::_module_menu(int) {}

void Hud::_owned_ship_menu(int) {}

void Hud::_hangar_menu(std::string_view) {}

void Hud::_buy_module_menu(std::string_view) {}

} // namespace kt
