#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/render/gl_program.h"
#include "engine/render/sky.h"

namespace kt {

class GpuStore;
struct Environment;
struct Eye;
struct LightTarget;
struct RenderStats;

// What is drawn over the whole picture: the sky behind a world, the glow over it, and the step from light to colours.
class ScreenPainter {
public:
    ScreenPainter(GpuStore& store, RenderStats& stats, bool software);
    ~ScreenPainter();

    // Before the frame buffer of the picture is bound: paints the far background when it changed.
    void prepare(const std::shared_ptr<Sky>& sky);
    void draw_sky(const std::shared_ptr<Sky>& sky, const Eye& eye); // fills what nothing has covered yet
    // Draws a softer copy of a picture into another: what a polished floor shows of it.
    void soften(const LightTarget& picture, const LightTarget& into);
    // Turns a finished picture of light into colours, in a frame buffer.
    void finish(const LightTarget& picture, const Environment& environment, uint32_t frame_buffer, bool upside_down);

private:
    struct Painted { // a sky's far background, kept until the sky is gone
        std::weak_ptr<Sky> sky;
        uint32_t cube = 0, version = 0;
        GlProgram* fine = nullptr; // draws its points
    };

    void _cover(); // draws one triangle over the whole picture
    Painted& _painted(const std::shared_ptr<Sky>& sky);
    void _paint_cube(const Sky& sky, uint32_t cube);
    uint32_t _glow(const LightTarget& picture, const Environment& environment);

    GpuStore& _store;
    RenderStats& _stats;
    const int _cube_size;
    std::map<std::string, GlProgram> _far_skies, _fine_skies; // by file; compiled for the first sky that names it
    GlProgram _pick, _blur;
    std::unique_ptr<GlProgram> _tone[3][2]; // one for each tone curve, without and with glow
    uint32_t _no_corners = 0; // an empty vertex array: OpenGL draws nothing without one
    uint32_t _cube_buffer = 0;
    std::vector<Painted> _skies;
};

} // namespace kt
