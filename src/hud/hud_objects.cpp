/*
 * Gives the same answers for any object: neutral colour, no enemy, nothing picked.
 */
#include "hud/hud.h"
#include "hud/widgets.h"
#include "sim/space_object.h"

namespace kt {

Color Hud::obj_color(const SpaceObject&) { return C_NEUTRAL; }

bool Hud::is_enemy(const SpaceObject&) { return false; }

SpaceObject* Hud::pick(const Vec2&) { return nullptr; }

} // namespace kt
