/*
 * Collects the names of graphics objects whose owners are gone until the one renderer that owns
 * the bin takes them. The lock guards both the owner's number and the lists. Names from another
 * renderer are dropped, since the same number may mean something else in the present context.
 */
#include "engine/render/gpu_garbage.h"

#include <mutex>
#include <utility>

namespace kt {

namespace {

struct Bin {
    std::mutex lock;
    uint32_t renderer = 0; // the renderer that gave these names
    GpuGarbage garbage;
};

// Never destroyed: static textures die after it would have.
Bin& bin() {
    static Bin& made = *new Bin;
    return made;
}

void put(std::vector<uint32_t>& list, uint32_t name) {
    if (name) list.push_back(name);
}

} // namespace

void drop_gpu_texture(uint32_t renderer, uint32_t texture, uint32_t frame_buffer) {
    if (!renderer) return;
    const std::scoped_lock hold(bin().lock);
    if (renderer != bin().renderer) return;
    put(bin().garbage.textures, texture);
    put(bin().garbage.frame_buffers, frame_buffer);
}

void drop_gpu_mesh(uint32_t renderer, uint32_t vertex_array, uint32_t vertices, uint32_t indices) {
    if (!renderer) return;
    const std::scoped_lock hold(bin().lock);
    if (renderer != bin().renderer) return;
    put(bin().garbage.vertex_arrays, vertex_array);
    put(bin().garbage.buffers, vertices);
    put(bin().garbage.buffers, indices);
}

GpuGarbage take_gpu_garbage(uint32_t renderer) {
    const std::scoped_lock hold(bin().lock);
    // A new owner starts with empty lists. With 0 as the owner later drops are ignored, as the
    // functions above turn 0 away.
    if (renderer != bin().renderer) {
        bin().renderer = renderer;
        bin().garbage = {};
    }
    return std::exchange(bin().garbage, {});
}

} // namespace kt
