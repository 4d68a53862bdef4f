#pragma once

#include <cstdint>
#include <memory>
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
    void draw_sky(const std::shared_ptr<Sky>& sky, const Eye& eye); // where nothing is yet
    // From a finished light picture into a frame buffer.
    void finish(const LightTarget& picture, const Environment& environment, uint32_t frame_buffer, bool upside_down);

private:
    struct Painted { // a sky's far background, kept until the sky is gone
        std::weak_ptr<Sky> sky;
        uint32_t cube = 0, version = 0;
    };
    struct GlowStep { // each half as large as the one before
        uint32_t texture, frame_buffer;
        int width, height;
    };
    struct GlowSteps {
        int width, height; // of the picture
        std::vector<GlowStep> steps;
    };
    struct Known {
        std::string key;
        std::unique_ptr<GlProgram> program;
    };

    GlProgram& _program(std::vector<std::string> files, std::vector<std::string> defines = {});
    GlProgram& _tone_program(const Environment& environment);
    void _cover(); // one triangle over everything
    void _paint_cube(const Sky& sky, uint32_t cube);
    uint32_t _glow(const LightTarget& picture, const Environment& environment);
    const std::vector<GlowStep>& _glow_steps(int width, int height);

    GpuStore& _store;
    RenderStats& _stats;
    const int _cube_size;
    uint32_t _no_corners = 0; // OpenGL wants a vertex array even for none
    uint32_t _cube_buffer = 0;
    std::vector<Known> _programs;
    std::vector<Painted> _skies;
    std::vector<GlowSteps> _glows;
};

} // namespace kt
