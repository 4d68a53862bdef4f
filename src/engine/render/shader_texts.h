#pragma once

#include <string_view>

namespace kt {

// The text of a file in any `shaders/` folder of the program, by its name; empty when there is none.
std::string_view shader_text(std::string_view name);

} // namespace kt
