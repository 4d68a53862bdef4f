#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/math.h"
#include "engine/render/texture_ref.h"

namespace kt {

struct DrawVertex {
    float x, y; // canvas units
    float u, v;
    uint32_t color; // red in the lowest byte; alpha is not multiplied in
};

// A run of triangles that share a texture and a clip.
struct DrawCommand {
    TextureRef texture; // plain shapes use a white spot of the glyph atlas: they break no run
    Rect clip; // canvas units
    uint32_t first_index = 0;
    uint32_t index_count = 0;
};

// What a canvas hands to the renderer.
struct DrawList {
    std::vector<DrawVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<DrawCommand> commands;

    void clear() { vertices.clear(), indices.clear(), commands.clear(); }
};

} // namespace kt
