#pragma once

#include <cstdint>

#include "engine/render/draw_list.h"
#include "engine/render/gl_program.h"

namespace kt {

class GpuStore;
struct RenderStats;

// Draws the controls of a view over whatever is in its picture.
class CanvasPainter {
public:
    CanvasPainter(GpuStore& store, RenderStats& stats);
    ~CanvasPainter();

    // Into the bound frame buffer. `scale` is the number of pixels a canvas unit.
    void draw(const DrawList& list, int width, int height, double scale, bool upside_down);

private:
    GpuStore& _store;
    RenderStats& _stats;
    GlProgram _program;
    uint32_t _layout = 0, _vertices = 0, _indices = 0;
};

} // namespace kt
