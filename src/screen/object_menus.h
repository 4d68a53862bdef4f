#pragma once

#include <optional>

#include "engine/base/math.h"

namespace kt {

class Hud;
class SpaceObject;

// What a right click offers on something in space.
void open_object_menu(Hud& hud, SpaceObject* object, std::optional<Vec2> at = {});
void open_space_menu(Hud& hud, const Vec2& at); // of empty space, for developers

} // namespace kt
