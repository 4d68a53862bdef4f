#pragma once

#include "engine/render/material.h"

namespace kt {

// What is behind everything. The slow `nebula.glsl` paints the far background once, whenever a parameter changed; the
// quick `stars.glsl` adds the fine points every frame at full resolution. The parameters are uniforms of both.
struct Sky {
    ShaderParameters parameters;
};

} // namespace kt
