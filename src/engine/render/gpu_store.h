#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/render/image.h"
#include "engine/render/mesh.h"

namespace kt {

class GlProgram;
class ShaderParameters;

// A smaller copy of what is bright in a picture.
struct GlowStep {
    uint32_t texture = 0, frame_buffer = 0;
    int width = 0, height = 0;
};

// A picture of light rather than of colours: what a 3D world is drawn into before it is made fit for a screen.
struct LightTarget {
    uint32_t frame_buffer = 0; // has several samples a pixel, if asked for
    uint32_t depth = 0, samples_buffer = 0;
    uint32_t flat_buffer = 0; // draws into `texture`; the same as `frame_buffer` without samples
    uint32_t texture = 0;
    std::vector<GlowStep> glow; // the first has a quarter of the picture's size, each other half of the last
    int width = 0, height = 0, samples = 1;
    uint64_t last_frame = 0;
};

// What the graphics card keeps for us: sent on first use, freed when its owner is gone.
class GpuStore {
public:
    GpuStore();
    ~GpuStore();

    void begin_frame(); // frees what is gone

    void bind(int unit, const Texture* texture); // null binds a white one
    uint32_t frame_buffer(Texture& target, int width, int height);
    const Mesh::Gpu& mesh(const Mesh& mesh, int level);
    // A target of this size; the same one until the next picture asks for it.
    const LightTarget& light_target(int width, int height, int samples);
    // Sets the uniforms; textures take the units from `first_unit` on.
    void apply(const ShaderParameters& parameters, const GlProgram& program, int first_unit);

    uint64_t memory() const { return _memory; }
    // Count and free textures that were made elsewhere.
    void count(uint32_t name, uint64_t bytes);
    void free_texture(uint32_t name);

private:
    void _upload(const Texture& texture);
    uint32_t _light_texture(int width, int height);
    uint32_t _frame_buffer_of(uint32_t texture);
    void _free(LightTarget& target);
    void _forget(std::unordered_map<uint32_t, uint64_t>& sizes, uint32_t name);

    uint32_t _id; // the number of this renderer, noted in everything it made
    uint64_t _frame = 0, _memory = 0;
    std::unordered_map<uint32_t, uint64_t> _textures, _buffers; // bytes by name
    std::deque<LightTarget> _targets; // they stay where they are
    std::unique_ptr<Texture> _white;
};

} // namespace kt
