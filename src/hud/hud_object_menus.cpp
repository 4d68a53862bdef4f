/*
 * Answers requests for the menus in space by doing nothing.
 */
#include "hud/hud.h"

namespace kt {

void Hud::show_context(SpaceObject*, std::optional<Vec2>) {}

void Hud::show_space_menu(const Vec2&) {}

} // namespace kt
