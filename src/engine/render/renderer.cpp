/*
 * Turns a view into pixels: a world with a camera is drawn as light into an off-screen target,
 * then turned into colours in the frame buffer, and the canvas goes on top. The painters work with
 * one store of GPU objects, and their counters add up to the cost of a frame. Drawing leaves
 * OpenGL state behind, so the steps here bind their frame buffer and viewport anew. The world
 * painter draws what was prepared last, so a mirror image is prepared and drawn in full before the
 * main picture is prepared.
 */
#include "engine/render/renderer.h"

#include <epoxy/gl.h>

#include <cstring>

#include "engine/render/camera.h"
#include "engine/render/canvas_painter.h"
#include "engine/render/gpu_store.h"
#include "engine/render/screen_painter.h"
#include "engine/render/world_3d.h"
#include "engine/render/world_painter.h"
#include "engine/ui/view.h"

namespace kt {

namespace {

Renderer* running = nullptr;

// Asks the driver for its name, so a context must be current. A null name counts as hardware.
bool draws_in_software() {
    const char* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    if (!name) return false;
    for (const char* known : {"llvmpipe", "softpipe", "SwiftShader"})
        if (std::strstr(name, known)) return true;
    return false;
}

} // namespace

Renderer::Renderer() : _software(draws_in_software()) {
    running = this;
    // With a depth of 0 far away, single floats are fine enough for a fly before a mountain. Where the driver
    // can't do that, the shaders write a logarithmic depth.
    const bool reversed = epoxy_gl_version() >= 45 || epoxy_has_gl_extension("GL_ARB_clip_control");
    // The usual depth range of -1 to 1 is shifted by a half on its way into the buffer, which
    // would lose the fine steps that floats have near 0.
    if (reversed) glClipControl(GL_LOWER_LEFT, GL_ZERO_TO_ONE);
    // The painters are handed the store by reference, so it is made first. Being declared before
    // them, it is also destroyed after them.
    _store = std::make_unique<GpuStore>();
    _world = std::make_unique<WorldPainter>(*_store, _stats, !reversed, _software);
    _screen = std::make_unique<ScreenPainter>(*_store, _stats, _software);
    _canvas = std::make_unique<CanvasPainter>(*_store, _stats);
}

Renderer::~Renderer() {
    // A newer renderer may have taken the place already; that one stays.
    if (running == this) running = nullptr;
}

Renderer* Renderer::instance() { return running; }

void Renderer::begin_frame() {
    // Must come before the counters are cleared and before the store starts its new frame, or the
    // last frame's cost would be lost.
    _last = stats();
    _stats = {};
    _store->begin_frame();
}

RenderStats Renderer::stats() const {
    RenderStats stats = _stats;
    stats.video_memory = _store->memory();
    return stats;
}

void Renderer::draw(View& view, const DrawList& canvas, Texture* target) {
    const int width = std::max(view.pixel_width(), 1), height = std::max(view.pixel_height(), 1);
    const uint32_t buffer = target ? _store->frame_buffer(*target, width, height) : 0;
    // Textures keep their top row first, frame buffers last.
    const bool upside_down = target;
    World3D* world = view.shows_world ? &view.world() : nullptr;
    if (world && world->camera()) {
        _draw_world(*world, view, buffer, upside_down);
    } else {
        // glClear ignores the viewport, which is set further down. The other branch needs no
        // clearing, as its last step covers the whole view.
        glBindFramebuffer(GL_FRAMEBUFFER, buffer);
        glClearColor(0, 0, 0, view.transparent ? 0 : 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glViewport(0, 0, width, height);
    _canvas->draw(canvas, width, height, view.pixels_per_unit(), upside_down);
    _last_buffer = buffer, _last_width = width, _last_height = height;
}

void Renderer::_draw_world(World3D& world, const View& view, uint32_t buffer, bool upside_down) {
    const Environment& environment = world.environment;
    const int width = std::max(view.pixel_width(), 1), height = std::max(view.pixel_height(), 1);
    const Eye eye(*world.camera(), width, height);
    // Painting the sky's cube binds a frame buffer and viewport of its own, so it can't happen
    // once the picture is being drawn.
    if (environment.sky && !view.transparent) _screen->prepare(environment.sky);
    const uint32_t mirror = environment.mirror ? _draw_mirrored(world, eye, view.samples > 1) : 0;

    const LightTarget& picture = _store->light_target(width, height, std::max(view.samples, 1));
    _world->prepare(world, eye, mirror);
    _draw_light(picture, environment, eye, view.transparent);
    _screen->finish(picture, environment, buffer, upside_down);
}

// What was prepared, with the sky behind it.
void Renderer::_draw_light(const LightTarget& into, const Environment& environment, const Eye& eye, bool transparent) {
    glBindFramebuffer(GL_FRAMEBUFFER, into.frame_buffer);
    glViewport(0, 0, into.width, into.height);
    const glm::vec4 back = transparent ? glm::vec4(0) : to_linear(environment.background.with_alpha(1));
    glClearColor(back.r, back.g, back.b, back.a);
    // Depth 0 is farthest, so nearer things have greater values.
    glClearDepth(0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    // Solid things leave their depth behind, which keeps the sky to the gaps between them. What
    // draw_clear adds has to come after the sky, or the sky would paint over it.
    _world->draw_solid();
    if (environment.sky && !transparent) _screen->draw_sky(environment.sky, eye);
    _world->draw_clear();
    if (into.samples == 1) return;
    // Brings the samples of each pixel down to one. Such a blit needs both rectangles to have the
    // same size.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, into.frame_buffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, into.flat_buffer);
    glBlitFramebuffer(0, 0, into.width, into.height, 0, 0, into.width, into.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

// Much smaller than the picture: it is seen softly. Several samples keep thin lights whole. Returns the texture, which
// lasts until the picture is drawn.
uint32_t Renderer::_draw_mirrored(const World3D& world, const Eye& eye, bool fine) {
    const Environment& environment = world.environment;
    // For an eye of 1920 by 1080 the result is 240 by 135. If fine, it is drawn at 480 by 270,
    // shrunk to 120 by 67 and spread to 240 by 135 again.
    const int width = std::max(eye.width / 8, 1), height = std::max(eye.height / 8, 1), scale = fine ? 2 : 1;
    const Eye below = eye.mirrored(*environment.mirror, width * scale, height * scale);
    const LightTarget& picture = _store->light_target(below.width, below.height, 4);
    _world->prepare_mirrored(world, below);
    _draw_light(picture, environment, below, false);
    // By way of a smaller copy: thin lights at a slant would fall apart into beads.
    const LightTarget& small = _store->light_target(std::max(width / 2, 1), std::max(height / 2, 1), 1);
    const LightTarget& soft = _store->light_target(width, height, 1);
    _screen->soften(picture, small);
    _screen->soften(small, soft);
    return soft.texture;
}

void Renderer::wait() { glFinish(); }

Image Renderer::read_back() {
    Image image(_last_width, _last_height);
    if (image.empty()) return image;
    // Only the number of the buffer is remembered, so a texture drawn into must still exist here.
    glBindFramebuffer(GL_FRAMEBUFFER, _last_buffer);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, _last_width, _last_height, GL_RGBA, GL_UNSIGNED_BYTE, image.bytes().data());
    if (_last_buffer) return image;
    const size_t row = static_cast<size_t>(_last_width) * 4;
    const auto pixels = image.bytes();
    // A window's rows arrive bottom first. Of three rows, the first and last change places and the
    // middle one stays.
    for (int top = 0, bottom = _last_height - 1; top < bottom; ++top, --bottom)
        std::swap_ranges(pixels.begin() + top * row, pixels.begin() + (top + 1) * row, pixels.begin() + bottom * row);
    return image;
}

} // namespace kt
