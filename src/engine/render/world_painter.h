#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/render/draw_plan.h"
#include "engine/render/eye.h"
#include "engine/render/gl_program.h"

namespace kt {

class GpuStore;
struct Environment;
struct RenderStats;

// Draws the models, particles and lights of a world.
class WorldPainter {
public:
    // `log_depth`: the driver can't keep its depth from 1 to 0. `software`: the processor does the drawing.
    WorldPainter(GpuStore& store, RenderStats& stats, bool log_depth, bool software);
    ~WorldPainter();

    // Finds what is in view and draws its shadow maps, into buffers of its own. The two steps of the picture follow; the
    // sky belongs between them. `mirror` is the texture with what the world's floor mirrors.
    void prepare(const World3D& world, const Eye& eye, uint32_t mirror = 0);
    // The same for what its floor mirrors: through a mirrored eye, and without shadows.
    void prepare_mirrored(const World3D& world, const Eye& eye);
    void draw_solid();
    void draw_clear();

private:
    void _begin(const World3D& world, const Eye& eye);
    void _draw_shadows(const World3D& world);
    void _make_shadow_maps();
    void _send(const DrawPlan& plan);
    void _draw(const std::vector<MeshBatch>& batches);
    void _draw_batch(const MeshBatch& batch);
    GlProgram& _program(const MeshBatch::Look& look);
    void _set_picture(const GlProgram& program, const MeshBatch::Look& look);
    void _set_material(const GlProgram& program, const MeshBatch::Look& look);

    GpuStore& _store;
    RenderStats& _stats;
    const bool _log_depth, _software;
    // The renderer's own shaders, by what a surface needs: 1 stands for lamps, 2 for shadows of theirs and 4 for pictures.
    std::unique_ptr<GlProgram> _common[8];
    std::unique_ptr<GlProgram> _held[2]; // for meshes that hold their light, without and with a mirror
    std::unique_ptr<GlProgram> _plain;
    std::vector<std::unique_ptr<GlProgram>> _custom;
    std::unique_ptr<GlProgram> _shadow;
    uint32_t _copy_buffer = 0;
    uint32_t _shadow_maps = 0, _shadow_buffer = 0; // made for the first light that throws some

    // What belongs to the picture being drawn.
    DrawPlan _plan, _shadow_plan;
    const Eye* _eye = nullptr;
    const Environment* _environment = nullptr;
    bool _is_mirrored = false;
    uint32_t _mirror = 0;
    std::vector<glm::mat4> _to_shadow;
    uint64_t _picture = 0; // the number of that picture
    int _unflushed = 0; // triangles since the last flush
};

} // namespace kt
