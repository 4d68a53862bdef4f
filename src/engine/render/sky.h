#pragma once

#include <string>

#include "engine/render/material.h"

namespace kt {

// What is behind everything. A slow shader paints the far background once, whenever a parameter changed; a quick one
// adds the fine points every frame at full resolution.
//
// Both files define `vec4 sky(vec3 direction)`; the quick one may read `background`, the colour that the slow one left
// in this direction, with whatever it put into its alpha. Parameters are uniforms and shared by both.
struct Sky {
    std::string background = "nebula.glsl";
    std::string stars = "stars.glsl"; // may be empty
    ShaderParameters parameters;
};

} // namespace kt
