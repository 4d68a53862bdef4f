/*
 * Uploads the vertices and indices of a draw list to two buffers and draws its commands in their
 * order, each cut to its own clip. The constructor makes the buffers and describes the vertex
 * layout once; `draw` fills them anew on each call. Both need a current OpenGL context, and so
 * does the destructor. Drawing goes to whatever frame buffer is bound, and the counts go to the
 * shared statistics.
 */
#include "engine/render/canvas_painter.h"

#include <epoxy/gl.h>

#include <cmath>
#include <cstddef>
#include <string>

#include "engine/render/gpu_store.h"
#include "engine/render/image.h"
#include "engine/render/renderer.h"

namespace kt {

static const std::string VERTEX[] = {"canvas_vertex.glsl"}, FRAGMENT[] = {"canvas_fragment.glsl"};

CanvasPainter::CanvasPainter(GpuStore& store, RenderStats& stats)
    : _store(store), _stats(stats), _program(VERTEX, FRAGMENT) {
    glGenVertexArrays(1, &_layout);
    glGenBuffers(1, &_vertices);
    glGenBuffers(1, &_indices);
    glBindVertexArray(_layout);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    // The vertex array remembers this binding, so `draw` gets the index buffer by binding the
    // array. It doesn't remember the binding of GL_ARRAY_BUFFER, which `draw` therefore sets
    // itself.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    const auto part = [](uint32_t place, int size, GLenum type, bool unit, size_t offset) {
        glEnableVertexAttribArray(place);
        // Ties the attribute to the buffer bound to GL_ARRAY_BUFFER at this moment, so the
        // vertices have to be bound before.
        glVertexAttribPointer(place, size, type, unit, sizeof(DrawVertex), reinterpret_cast<const void*>(offset));
    };
    part(0, 2, GL_FLOAT, false, offsetof(DrawVertex, x));
    part(1, 2, GL_FLOAT, false, offsetof(DrawVertex, u));
    // Normalized: a byte of 255 reaches the shader as 1.0.
    part(2, 4, GL_UNSIGNED_BYTE, true, offsetof(DrawVertex, color));
}

CanvasPainter::~CanvasPainter() {
    glDeleteBuffers(1, &_vertices);
    glDeleteBuffers(1, &_indices);
    glDeleteVertexArrays(1, &_layout);
}

void CanvasPainter::draw(const DrawList& list, int width, int height, double scale, bool upside_down) {
    if (list.commands.empty()) return;
    // Later commands lie over earlier ones, without depth. These states are not put back at the
    // end, apart from the scissor test.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // Takes colors with alpha multiplied in, which the fragment shader has to deliver.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_SCISSOR_TEST);
    glBindVertexArray(_layout);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.vertices.size() * sizeof(DrawVertex)),
                 list.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.indices.size() * sizeof(uint32_t)),
                 list.indices.data(), GL_STREAM_DRAW);
    _program.use();
    // Canvas units to the two units of clip space: at 800 pixels and scale 2 the canvas is 400
    // units wide, and 400 * 0.005 = 2.
    _program.set("to_clip", glm::vec2(2 * scale / width, 2 * scale / height));
    _program.set("up", upside_down ? -1.0f : 1.0f);
    _program.set("picture", 0);
    for (const DrawCommand& command : list.commands) {
        // Edges are rounded one by one, not the size, so clips that touch on the canvas also touch
        // in pixels. Clamping keeps them in the picture.
        const int left = static_cast<int>(std::lround(std::clamp(command.clip.x * scale, 0.0, width * 1.0)));
        const int right = static_cast<int>(std::lround(std::clamp(command.clip.right() * scale, 0.0, width * 1.0)));
        const int top = static_cast<int>(std::lround(std::clamp(command.clip.y * scale, 0.0, height * 1.0)));
        const int bottom = static_cast<int>(std::lround(std::clamp(command.clip.bottom() * scale, 0.0, height * 1.0)));
        // A clip turned inside out would give a negative size, which glScissor refuses with an
        // error.
        if (left >= right || top >= bottom || command.index_count == 0) continue;
        // OpenGL counts from the bottom: in a picture 600 high, a clip from 100 to 150 starts at
        // 450. Upside down, the top counts as it is.
        glScissor(left, upside_down ? top : height - bottom, right - left, bottom - top);
        _store.bind(0, command.texture.get());
        _program.set("multiplied", command.texture && command.texture->is_target() ? 1 : 0);
        glDrawElements(GL_TRIANGLES, static_cast<int>(command.index_count), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(command.first_index * sizeof(uint32_t)));
        ++_stats.draw_calls;
        _stats.triangles += static_cast<int>(command.index_count / 3);
    }
    // The scissor test also cuts glClear, so leaving it on would spoil the next clearing of a
    // frame buffer.
    glDisable(GL_SCISSOR_TEST);
}

} // namespace kt
