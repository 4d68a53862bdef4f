#pragma once

#include <cstdint>
#include <memory>

#include "engine/render/draw_list.h"
#include "engine/render/image.h"

namespace kt {

class CanvasPainter;
struct Environment;
struct Eye;
class GpuStore;
struct LightTarget;
class ScreenPainter;
class View;
class World3D;
class WorldPainter;

// What a frame cost.
struct RenderStats {
    int draw_calls = 0;
    int triangles = 0;
    int objects = 0; // meshes in view
    uint64_t video_memory = 0; // bytes in textures, meshes and frame buffers
};

// Draws views: the 3D world first, the canvas over it. Make one as soon as an OpenGL context is current; it compiles
// every shader there and then.
class Renderer {
public:
    Renderer();
    ~Renderer();
    static Renderer* instance(); // null without a window
    bool in_software() const { return _software; } // true when the processor does the drawing

    // Frees what is gone and starts to count anew.
    void begin_frame();
    // Draws into the window's own frame buffer or into a texture, which gets the view's size. Inner views come before
    // the view that shows them.
    void draw(View& view, const DrawList& canvas, Texture* target = nullptr);
    Image read_back(); // the picture that was drawn last; waits for it
    void wait(); // until everything so far is drawn

    RenderStats stats() const; // the cost of the frame so far
    const RenderStats& last_frame() const { return _last; }

private:
    void _draw_world(World3D& world, const View& view, uint32_t frame_buffer, bool upside_down);
    void _draw_light(const LightTarget& into, const Environment& environment, const Eye& eye, bool transparent);
    uint32_t _draw_mirrored(const World3D& world, const Eye& eye, bool fine);

    const bool _software;
    RenderStats _stats, _last;
    std::unique_ptr<GpuStore> _store;
    std::unique_ptr<WorldPainter> _world;
    std::unique_ptr<ScreenPainter> _screen;
    std::unique_ptr<CanvasPainter> _canvas;
    // Where the last picture is.
    uint32_t _last_buffer = 0;
    int _last_width = 0, _last_height = 0;
};

} // namespace kt
