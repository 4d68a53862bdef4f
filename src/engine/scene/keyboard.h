#pragma once

#include <string>
#include <string_view>

#include "engine/scene/input.h"

namespace kt {

// A key's name, after what a US keyboard prints on it: "A", "F1", "Space", "BracketLeft", "Pad1". Empty without one.
std::string_view key_name(Key key);
Key key_named(std::string_view name); // `NONE` when no key has this name

// The capital letter or the sign that the player's own keyboard prints on a key; 0 for keys without one.
char32_t printed_on(Key key);
// Named as the key that prints it in the US, else by its number: "A", "Semicolon", "U00C4".
std::string sign_name(char32_t sign);

} // namespace kt
