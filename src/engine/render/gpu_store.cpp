/*
 * Keeps textures, meshes and light targets on the graphics card and adds up the bytes they take
 * there. Textures and meshes are uploaded when first asked for: each carries the id of the store
 * that holds it, and another id means that it has to be made anew. `begin_frame` frees what the
 * garbage bin collected and lets go of light targets that nobody asked for lately. Sizes are filed
 * under OpenGL names, so a name must leave the tables when it is deleted, as OpenGL may give it
 * out again. The renderer's context has to be current throughout.
 */
#include "engine/render/gpu_store.h"

#include <epoxy/gl.h>

#include <cstddef>

#include "engine/render/gl_program.h"
#include "engine/render/gpu_garbage.h"
#include "engine/render/renderer.h"

namespace kt {

namespace {

constexpr int GLOW_STEPS = 5;
// Counted up before use, so the first store gets 1 and 0 stays free to mean none.
uint32_t last_id = 0;

void set_filters(GLenum kind, GLenum smaller, GLenum wrap) {
    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, static_cast<int>(smaller));
    glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(kind, GL_TEXTURE_WRAP_S, static_cast<int>(wrap));
    glTexParameteri(kind, GL_TEXTURE_WRAP_T, static_cast<int>(wrap));
}

void corner_part(uint32_t place, int size, GLenum type, bool unit, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, size, type, unit, sizeof(MeshVertex), reinterpret_cast<const void*>(offset));
}

} // namespace

GpuStore::GpuStore() : _id(++last_id), _white(std::make_unique<Texture>(Image(1, 1, {1, 1, 1}))) {
    take_gpu_garbage(_id); // from now on garbage is ours
}

// The white texture goes before the last `begin_frame`, which can then free its names too. Handing
// the bin to 0 afterwards makes it ignore textures and meshes that outlive the store.
GpuStore::~GpuStore() {
    for (LightTarget& target : _targets) _free(target);
    _white.reset();
    begin_frame();
    take_gpu_garbage(0);
}

void GpuStore::begin_frame() {
    ++_frame;
    const GpuGarbage garbage = take_gpu_garbage(_id);
    for (const uint32_t name : garbage.textures) _forget(_textures, name);
    for (const uint32_t name : garbage.buffers) _forget(_buffers, name);
    const auto count = [](const auto& list) { return static_cast<int>(list.size()); };
    glDeleteTextures(count(garbage.textures), garbage.textures.data());
    glDeleteFramebuffers(count(garbage.frame_buffers), garbage.frame_buffers.data());
    glDeleteVertexArrays(count(garbage.vertex_arrays), garbage.vertex_arrays.data());
    glDeleteBuffers(count(garbage.buffers), garbage.buffers.data());
    std::erase_if(_targets, [this](LightTarget& target) {
        // A target last used in frame 10 survives frames 11 and 12 and goes at the start of 13.
        const bool unused = _frame > target.last_frame + 2;
        if (unused) _free(target);
        return unused;
    });
}

void GpuStore::_forget(std::unordered_map<uint32_t, uint64_t>& sizes, uint32_t name) {
    const auto found = sizes.find(name);
    if (found == sizes.end()) return;
    _memory -= found->second;
    sizes.erase(found);
}

void GpuStore::count(uint32_t name, uint64_t bytes) {
    // An earlier size is taken off first, so a texture resized under the same name isn't counted
    // twice.
    _forget(_textures, name);
    _textures[name] = bytes;
    _memory += bytes;
}

void GpuStore::free_texture(uint32_t name) {
    _forget(_textures, name);
    glDeleteTextures(1, &name);
}

void GpuStore::bind(int unit, const Texture* texture) {
    if (!texture) texture = _white.get();
    glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(unit));
    const bool known = texture->gpu.renderer == _id;
    if (known) glBindTexture(GL_TEXTURE_2D, texture->gpu.name);
    if (texture->is_target()) {
        // The white texture stands in. It is no target itself, so this goes only one level deep.
        if (!known) bind(unit, nullptr); // nothing was drawn into it yet
    } else if (!known || texture->gpu.version != texture->version()) {
        _upload(*texture);
    }
}

void GpuStore::_upload(const Texture& texture) {
    auto& gpu = texture.gpu;
    const Image& image = texture.image();
    const bool is_new = gpu.renderer != _id;
    if (is_new) {
        gpu = {.renderer = _id};
        glGenTextures(1, &gpu.name);
        glBindTexture(GL_TEXTURE_2D, gpu.name);
    }
    // While the size stays, only the rows from `top` up to `bottom` are sent. With a width of 256,
    // top 10 and bottom 14 that is 4 rows, read from byte 10240 on.
    if (gpu.width == image.width() && gpu.height == image.height()) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, gpu.top, image.width(), gpu.bottom - gpu.top, GL_RGBA, GL_UNSIGNED_BYTE,
                        image.bytes().data() + static_cast<size_t>(gpu.top) * image.width() * 4);
    } else {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, image.width(), image.height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     image.bytes().data());
        gpu.width = image.width(), gpu.height = image.height();
        count(gpu.name, static_cast<uint64_t>(image.width()) * image.height() * 4);
    }
    // Pictures that keep changing, as a page of characters does, are drawn at their own size and do without copies.
    const bool still = is_new && texture.version() == 1;
    // Copies are made at the first upload only. After a later change they would still show the old
    // picture, so the filter falls back to GL_LINEAR, which reads the full size alone.
    if (still) glGenerateMipmap(GL_TEXTURE_2D);
    const bool blends = texture.repeats() && !Renderer::instance()->in_software();
    const GLenum smaller = !still ? GL_LINEAR : blends ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST;
    set_filters(GL_TEXTURE_2D, smaller, texture.repeats() ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    gpu.version = texture.version();
    gpu.top = image.height(), gpu.bottom = 0;
}

uint32_t GpuStore::frame_buffer(Texture& target, int width, int height) {
    auto& gpu = target.gpu;
    target.set_size(width, height);
    if (gpu.renderer != _id) {
        gpu = {.renderer = _id};
        glGenTextures(1, &gpu.name);
        glGenFramebuffers(1, &gpu.frame_buffer);
    }
    // New storage has undefined contents, so a resized target must be drawn afresh. The frame
    // buffer is bound only on this way; callers have to bind the returned name themselves.
    if (gpu.width != width || gpu.height != height) {
        gpu.width = width, gpu.height = height;
        glBindTexture(GL_TEXTURE_2D, gpu.name);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        set_filters(GL_TEXTURE_2D, GL_LINEAR, GL_CLAMP_TO_EDGE);
        glBindFramebuffer(GL_FRAMEBUFFER, gpu.frame_buffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, gpu.name, 0);
        count(gpu.name, static_cast<uint64_t>(width) * height * 4);
    }
    return gpu.frame_buffer;
}

// Uploads a level once and then returns the same names for as long as the record carries this
// store's id. The vertex array is left bound only after an upload, so callers can't count on that.
const Mesh::Gpu& GpuStore::mesh(const Mesh& mesh, int level) {
    Mesh::Gpu& gpu = mesh.gpu[level];
    if (gpu.renderer == _id) return gpu;
    gpu = {.renderer = _id};
    const MeshGeometry& geometry = mesh.geometry(level);
    glGenVertexArrays(1, &gpu.vertex_array);
    glGenBuffers(1, &gpu.vertices);
    glGenBuffers(1, &gpu.indices);
    // The vertex array records the index buffer and the layout of the corners, so it must be bound
    // before both are set; drawing then needs this one name alone.
    glBindVertexArray(gpu.vertex_array);
    const uint64_t vertex_bytes = geometry.vertices.size() * sizeof(MeshVertex);
    const uint64_t index_bytes = geometry.indices.size() * sizeof(uint32_t);
    glBindBuffer(GL_ARRAY_BUFFER, gpu.vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertex_bytes), geometry.vertices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, gpu.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(index_bytes), geometry.indices.data(),
                 GL_STATIC_DRAW);
    corner_part(0, 3, GL_FLOAT, false, offsetof(MeshVertex, x));
    // Three signed parts of 10 bits and one of 2 share 32 bits, and are read as -1 to 1.
    corner_part(1, 4, GL_INT_2_10_10_10_REV, true, offsetof(MeshVertex, normal));
    corner_part(2, 2, GL_HALF_FLOAT, false, offsetof(MeshVertex, u));
    corner_part(3, 4, GL_HALF_FLOAT, false, offsetof(MeshVertex, r));
    corner_part(4, 4, GL_UNSIGNED_BYTE, true, offsetof(MeshVertex, metallic));
    _buffers[gpu.vertices] = vertex_bytes;
    _buffers[gpu.indices] = index_bytes;
    _memory += vertex_bytes + index_bytes;
    return gpu;
}

uint32_t GpuStore::_light_texture(int width, int height) {
    uint32_t texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA16F, width, height, 0, GL_RGBA, GL_HALF_FLOAT, nullptr);
    set_filters(GL_TEXTURE_2D, GL_LINEAR, GL_CLAMP_TO_EDGE);
    count(texture, static_cast<uint64_t>(width) * height * 8);
    return texture;
}

uint32_t GpuStore::_frame_buffer_of(uint32_t texture) {
    uint32_t frame_buffer = 0;
    glGenFramebuffers(1, &frame_buffer);
    glBindFramebuffer(GL_FRAMEBUFFER, frame_buffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    return frame_buffer;
}

const LightTarget& GpuStore::light_target(int width, int height, int samples) {
    for (LightTarget& target : _targets) {
        if (target.width != width || target.height != height || target.samples != samples) continue;
        target.last_frame = _frame;
        return target;
    }
    LightTarget target{.width = width, .height = height, .samples = samples, .last_frame = _frame};
    for (int i = 0; i < GLOW_STEPS; ++i) {
        // A width of 1920 gives 480, 240, 120, 60 and 30. Small pictures stop at 1, as a texture
        // without size can't be drawn into.
        GlowStep& step = target.glow.emplace_back(
            GlowStep{.width = std::max(width / (4 << i), 1), .height = std::max(height / (4 << i), 1)});
        step.texture = _light_texture(step.width, step.height);
        step.frame_buffer = _frame_buffer_of(step.texture);
    }
    target.texture = _light_texture(width, height);
    // Without samples both names mean the same buffer. It is made after the glow steps because the
    // depth below is attached to whichever frame buffer was bound last.
    target.flat_buffer = target.frame_buffer = _frame_buffer_of(target.texture);
    // For OpenGL 0 asks for plain storage. Colour and depth must agree in their samples, so both
    // get this number.
    const int hardware_samples = samples > 1 ? samples : 0;
    if (samples > 1) {
        glGenRenderbuffers(1, &target.samples_buffer);
        glBindRenderbuffer(GL_RENDERBUFFER, target.samples_buffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, hardware_samples, GL_RGBA16F, width, height);
        glGenFramebuffers(1, &target.frame_buffer);
        glBindFramebuffer(GL_FRAMEBUFFER, target.frame_buffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, target.samples_buffer);
    }
    glGenRenderbuffers(1, &target.depth);
    glBindRenderbuffer(GL_RENDERBUFFER, target.depth);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, hardware_samples, GL_DEPTH_COMPONENT32F, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, target.depth);
    const uint64_t pixels = static_cast<uint64_t>(width) * height;
    // Replaces the 8 bytes a pixel that `_light_texture` noted. Depth adds 4, or with samples each
    // adds 8 for colour and 4 for depth: 4 samples make 8 + 48 = 56 bytes, about 116 MB at 1920 by
    // 1080. `_free` takes it all off with the texture.
    count(target.texture, pixels * 8 + pixels * (samples > 1 ? 12 * samples : 4));
    return _targets.emplace_back(std::move(target));
}

void GpuStore::_free(LightTarget& target) {
    for (const GlowStep& step : target.glow) {
        free_texture(step.texture);
        glDeleteFramebuffers(1, &step.frame_buffer);
    }
    free_texture(target.texture);
    glDeleteFramebuffers(1, &target.frame_buffer);
    // Without samples this name was already deleted above. The samples buffer is then 0, which
    // OpenGL ignores.
    if (target.flat_buffer != target.frame_buffer) glDeleteFramebuffers(1, &target.flat_buffer);
    glDeleteRenderbuffers(1, &target.depth);
    glDeleteRenderbuffers(1, &target.samples_buffer);
}

// Needs `program` to be in use already. Textures take one unit after another from `unit` up, even
// where the shader lacks their names, so those units must be free.
void GpuStore::apply(const ShaderParameters& parameters, const GlProgram& program, int unit) {
    for (const auto& value : parameters.values()) {
        const glm::vec4& number = value.number;
        switch (value.size) {
        case 0:
            bind(unit, value.texture.get());
            program.set(value.name, unit++);
            break;
        case 1: program.set(value.name, number.x); break;
        case 3: program.set(value.name, glm::vec3(number)); break;
        // A colour may be read with or without its alpha.
        default: program.set_color(value.name, number); break;
        }
    }
}

} // namespace kt
