#pragma once

#include <cstdint>
#include <vector>

namespace kt {

// What the graphics card still holds of meshes and textures that are gone. They may go at any moment, on any thread;
// the renderer that made the names frees them before its next frame.
struct GpuGarbage {
    std::vector<uint32_t> textures, frame_buffers, vertex_arrays, buffers;
};

void drop_gpu_texture(uint32_t renderer, uint32_t texture, uint32_t frame_buffer);
void drop_gpu_mesh(uint32_t renderer, uint32_t vertex_array, uint32_t vertices, uint32_t indices);

// Takes everything of this renderer; names of renderers that are gone went with their context.
GpuGarbage take_gpu_garbage(uint32_t renderer);

} // namespace kt
