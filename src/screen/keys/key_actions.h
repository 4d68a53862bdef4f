#pragma once

#include <string_view>

namespace kt {

class Hud;
struct InputEvent;

// Does what the key of this action does, whether it has a key or not. Modules, groups and pilots go by their numbers
// and are none of these. False when there is no such action.
bool run_key_action(Hud& hud, std::string_view action);

// The same for a pressed key, or a button of the mouse that the player bound, modules and all. False when it means
// nothing here.
bool run_key(Hud& hud, const InputEvent& event);

} // namespace kt
