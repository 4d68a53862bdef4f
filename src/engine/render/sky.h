#pragma once

#include "engine/render/material.h"

namespace kt {

// What is behind everything, from two shaders that define `vec4 sky(vec3 direction)` with the help of `noise.glsl`. The
// slow one paints the far background once, whenever a parameter changed; the quick one, which may read that as
// `background`, adds fine points every frame at full resolution. The parameters are uniforms of both.
struct Sky {
    std::string far_shader, fine_shader; // names of files in `shaders/` folders
    ShaderParameters parameters;
};

} // namespace kt
