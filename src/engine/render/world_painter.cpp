/*
 * Draws a world's meshes with OpenGL in instanced batches, one picture at a time. A prepare call
 * has a DrawPlan sort out the world, renders a depth map for each light that the plan lists for
 * shadows, and uploads the data of the copies. draw_solid and draw_clear then walk the plan's
 * batches, choosing a program and setting its uniforms before the draw. Eye and world are kept by
 * pointer, so both must outlive those two steps.
 */
#include "engine/render/world_painter.h"

#include <epoxy/gl.h>

#include <cstddef>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/clock.h"
#include "engine/render/gpu_store.h"
#include "engine/render/renderer.h"
#include "engine/render/world_3d.h"

namespace kt {

namespace {

constexpr int FLUSH_AFTER = 10000, SHADOW_SIZE = 1024, SHADOW_MAPS = 2;
// Used both as sampler values and as offsets from GL_TEXTURE0. SHADOWS and MIRROR are bound along
// with a picture's uniforms, not per material, so they have to stay bound through its batches.
enum Unit { PICTURE, NORMALS, SHADOWS, MIRROR };

// Feeds an attribute once per instance, not per vertex. GL ties it to the array buffer and vertex
// array bound at this moment, so both must be bound before. Bytes are not normalised: 7 arrives as
// 7.0.
void copy_part(uint32_t place, int size, GLenum type, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribDivisor(place, 1);
    glVertexAttribPointer(place, size, type, false, sizeof(MeshCopy), reinterpret_cast<const void*>(offset));
}

// Alpha is blended apart from colour. With MIX, half cover over half cover gives 0.5 + 0.5 * (1 -
// 0.5) = 0.75.
void blend_as(Blend blend) {
    if (blend == Blend::NONE) return glDisable(GL_BLEND);
    glEnable(GL_BLEND);
    // The picture's alpha tells how much of it covers what lies below; light that is only added covers nothing.
    if (blend == Blend::MIX)
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
}

} // namespace

WorldPainter::WorldPainter(GpuStore& store, RenderStats& stats, bool log_depth, bool software)
    : _store(store), _stats(stats), _log_depth(log_depth), _software(software) {
    std::vector<std::string> defines;
    if (log_depth) defines.emplace_back("LOG_DEPTH");
    const std::string vertex[] = {"mesh_vertex.glsl"},
                      common[] = {"surface_common.glsl", "lamps.glsl", "mesh_fragment.glsl"},
                      held[] = {"surface_common.glsl", "held_fragment.glsl"};
    // Versions 2 and 6 would be shadows without lamps: _program doesn't ask for them, and their
    // slots stay null.
    for (const int version : {0, 1, 3, 4, 5, 7}) {
        std::vector<std::string> words = defines;
        if (version & 1) words.emplace_back("LAMPS");
        if (version & 2) words.emplace_back("SHADOWS");
        if (version & 4) words.emplace_back("PICTURES");
        _common[version] = std::make_unique<GlProgram>(vertex, common, words);
    }
    defines.emplace_back("PICTURES");
    for (const bool mirror : {false, true}) {
        std::vector<std::string> words = defines;
        words.emplace_back("HELD_LIGHT");
        if (mirror) words.emplace_back("MIRROR");
        _held[mirror] = std::make_unique<GlProgram>(vertex, held, words);
    }
    const std::string plain[] = {"surface_common.glsl", "plain_fragment.glsl"};
    _plain = std::make_unique<GlProgram>(vertex, plain, defines);
    // _program finds these by shader->index, which therefore has to equal the shader's place in
    // all().
    for (const SurfaceShader* shader : SurfaceShader::all()) {
        const std::string files[] = {"surface_common.glsl", "surface_begin.glsl", "noise.glsl", shader->file,
                                     "surface_end.glsl"};
        _custom.push_back(std::make_unique<GlProgram>(vertex, files, defines));
    }
    const std::string nothing[] = {"shadow_fragment.glsl"};
    // Built without LOG_DEPTH even where the others have it; the matrix in _draw_shadows allows
    // for that.
    _shadow = std::make_unique<GlProgram>(vertex, nothing);
    glGenBuffers(1, &_copy_buffer);
    if (software) _plan.most_lamps = 4; // each costs as much as all else that a surface needs
}

WorldPainter::~WorldPainter() {
    glDeleteBuffers(1, &_copy_buffer);
    glDeleteTextures(1, &_shadow_maps);
    glDeleteFramebuffers(1, &_shadow_buffer);
}

// The new picture number makes the programs' stamps stale, so _program sets their uniforms again.
// Emptying _to_shadow matters to mirrored pictures: their lamps then get the version without
// shadows.
void WorldPainter::_begin(const World3D& world, const Eye& eye) {
    _eye = &eye;
    _environment = &world.environment;
    ++_picture;
    _plan.make(world, eye);
    _to_shadow.clear();
}

void WorldPainter::prepare_mirrored(const World3D& world, const Eye& eye) {
    _begin(world, eye);
    _is_mirrored = true;
    _mirror = 0;
    _send(_plan);
}

// _is_mirrored is reset before the shadow maps are drawn because _draw_batch takes the winding
// from it. The plan's copies are sent last, as _draw_shadows fills the same buffer with its own.
// Shadows leave their framebuffer and viewport set, so the caller has to choose the picture's
// target before draw_solid.
void WorldPainter::prepare(const World3D& world, const Eye& eye, uint32_t mirror) {
    _begin(world, eye);
    _is_mirrored = false;
    _mirror = mirror;
    _stats.objects += _plan.objects();
    if (!_plan.lights().shadows.empty()) _draw_shadows(world);
    _send(_plan);
}

// Draws issued earlier still use the old contents, so one buffer can serve several shadow maps in
// a row.
void WorldPainter::_send(const DrawPlan& plan) {
    glBindBuffer(GL_ARRAY_BUFFER, _copy_buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(plan.copies().size() * sizeof(MeshCopy)),
                 plan.copies().data(), GL_STREAM_DRAW);
}

void WorldPainter::_make_shadow_maps() {
    glGenTextures(1, &_shadow_maps);
    glBindTexture(GL_TEXTURE_2D_ARRAY, _shadow_maps);
    glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_DEPTH_COMPONENT32F, SHADOW_SIZE, SHADOW_SIZE, SHADOW_MAPS, 0,
                 GL_DEPTH_COMPONENT, GL_FLOAT, nullptr);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // Sampling yields the result of a comparison, not a depth: a point passes if its depth is at
    // least the stored one, as nearer means greater here.
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_COMPARE_FUNC, GL_GEQUAL);
    _store.count(_shadow_maps, uint64_t{SHADOW_SIZE} * SHADOW_SIZE * SHADOW_MAPS * 4);
    glGenFramebuffers(1, &_shadow_buffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _shadow_buffer);
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
}

void WorldPainter::_draw_shadows(const World3D& world) {
    if (!_shadow_maps) _make_shadow_maps();
    glBindFramebuffer(GL_FRAMEBUFFER, _shadow_buffer);
    glViewport(0, 0, SHADOW_SIZE, SHADOW_SIZE);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_GEQUAL);
    // Depth falls from 1 near to 0 far, so 0 is the empty map and the greater value wins.
    glClearDepth(0);
    for (const Light* light : _plan.lights().shadows) {
        // Layers and matrices grow in step: the first light gets layer 0, the second layer 1. The
        // plan may list no more than SHADOW_MAPS lights.
        const auto layer = static_cast<int>(_to_shadow.size());
        glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, _shadow_maps, 0, layer);
        glClear(GL_DEPTH_BUFFER_BIT);
        const Eye spot(*light, SHADOW_SIZE);
        _shadow_plan.make_shadows(world, spot);
        _send(_shadow_plan);
        _shadow->use();
        _shadow->set("to_clip", spot.to_clip());
        for (const MeshBatch& batch : _shadow_plan.solid()) _draw_batch(batch);
        // From a point of the picture to its place on the map; depths are kept as they were drawn.
        const double low = _log_depth ? 0.5 : 0;
        // Written by columns. x and y go from -1..1 to 0..1. Depth stays as it is, unless the
        // driver maps it from -1..1 itself: then 0.2 becomes 0.6 here too. The translation is
        // needed because points come relative to the eye: with the eye at x = 10 and the light at
        // 4, a point at 1 lies 7 from the light.
        const glm::mat4 to_map(0.5, 0, 0, 0, 0, 0.5, 0, 0, 0, 0, 1 - low, 0, 0.5, 0.5, low, 1);
        _to_shadow.push_back(to_map * glm::translate(spot.to_clip(), glm::vec3(_eye->position - spot.position)));
    }
}

void WorldPainter::draw_solid() {
    glDepthMask(true);
    _draw(_plan.solid());
}

// Clear surfaces are tested against depth but don't write it, so they can't hide each other. The
// mask is set back because glClear obeys it too, and _draw_shadows clears without setting it.
void WorldPainter::draw_clear() {
    glDepthMask(false);
    _draw(_plan.clear());
    glDepthMask(true);
}

void WorldPainter::_draw(const std::vector<MeshBatch>& batches) {
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_GEQUAL);
    for (const MeshBatch& batch : batches) {
        if (_is_mirrored && batch.look.has_mirror) continue; // the floor, from below
        const GlProgram& program = _program(batch.look);
        if (!program.works()) continue;
        blend_as(batch.look.blend);
        _set_material(program, batch.look);
        _draw_batch(batch);
    }
}

void WorldPainter::_draw_batch(const MeshBatch& batch) {
    const auto& [look, depth, first, count] = batch;
    if (look.faces == Faces::FRONT)
        glEnable(GL_CULL_FACE);
    else
        glDisable(GL_CULL_FACE);
    // A mirrored look and a mirrored picture each reverse the winding; together they cancel out.
    glFrontFace(look.mirrored != _is_mirrored ? GL_CW : GL_CCW);
    glBindVertexArray(_store.mesh(*look.mesh, look.level).vertex_array);
    glBindBuffer(GL_ARRAY_BUFFER, _copy_buffer);
    // The draw call takes no first instance, so the batch's start goes into the attribute offsets,
    // which are set anew for each batch.
    const size_t start = first * sizeof(MeshCopy);
    // Three rows of four floats at bytes 0, 16 and 32: they have to come first in MeshCopy.
    for (uint32_t row = 0; row < 3; ++row) copy_part(5 + row, 4, GL_FLOAT, start + row * 4 * sizeof(float));
    copy_part(8, 4, GL_FLOAT, start + offsetof(MeshCopy, tint));
    copy_part(9, 4, GL_FLOAT, start + offsetof(MeshCopy, look));
    copy_part(10, 4, GL_UNSIGNED_BYTE, start + offsetof(MeshCopy, lamps));
    copy_part(11, 4, GL_UNSIGNED_BYTE, start + offsetof(MeshCopy, lamps) + 4);
    const auto& surface = look.mesh->geometry(look.level).surfaces[look.surface];
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<int>(surface.index_count), GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(surface.first_index * sizeof(uint32_t)),
                            static_cast<int>(count));
    const auto triangles = static_cast<int>(surface.index_count / 3 * count);
    ++_stats.draw_calls;
    _stats.triangles += triangles;
    // A software renderer starts its work at a flush; it overlaps with ours then.
    _unflushed += triangles;
    if (_software && _unflushed > FLUSH_AFTER) _unflushed = 0, glFlush();
}

// The program for a look, in use and with all that holds for the whole picture.
GlProgram& WorldPainter::_program(const MeshBatch::Look& look) {
    // The same bits as in the constructor: lamps with shadows and pictures give 3 + 4 = 7.
    const int lamps = !look.has_lamps ? 0 : _to_shadow.empty() ? 1 : 3;
    GlProgram& program = look.shader        ? *_custom[static_cast<size_t>(look.shader->index)]
                         : look.is_plain    ? *_plain
                         : look.holds_light ? *_held[look.has_mirror]
                                            : *_common[lamps + (look.has_pictures ? 4 : 0)];
    program.use();
    // A program keeps its uniforms between draws, so those of the picture are set only at its
    // first batch.
    if (program.stamp != _picture) _set_picture(program, look);
    program.stamp = _picture;
    return program;
}

void WorldPainter::_set_picture(const GlProgram& program, const MeshBatch::Look& look) {
    const Environment& e = *_environment;
    program.set("to_clip", _eye->to_clip());
    program.set("fog", glm::vec4(glm::vec3(to_linear(e.fog)), e.fog_density));
    const PlanLights& lights = _plan.lights();
    program.set("suns", static_cast<int>(lights.sun_way.size()));
    program.set("sun_way", lights.sun_way);
    program.set("sun_color", lights.sun_color);
    if (look.shader) return program.set("time", static_cast<float>(Clock::game_seconds()));

    const glm::vec3 ambient = glm::vec3(to_linear(e.ambient)) * static_cast<float>(e.ambient_energy);
    glm::vec3 suns(0);
    for (const glm::vec3& sun : lights.sun_color) suns += sun;
    const auto share = static_cast<float>(e.reflection);
    program.set("ambient", ambient);
    // With ambient 0.2, suns adding up to 1 and a reflection of 0.5, low is (0.1 + 0.02) * 0.5 =
    // 0.06 and high is (0.4 + 0.14) * 0.5 = 0.27.
    program.set("mirror_low", (ambient * 0.5f + suns * 0.02f) * share);
    program.set("mirror_high", (ambient * 2.0f + suns * 0.14f) * share);
    program.set("picture", PICTURE);
    program.set("normal_picture", NORMALS);
    if (look.has_mirror) {
        program.set("mirror", MIRROR);
        program.set("mirror_pixel",
                    glm::vec2(1.0f / static_cast<float>(_eye->width), 1.0f / static_cast<float>(_eye->height)));
        glActiveTexture(GL_TEXTURE0 + MIRROR);
        glBindTexture(GL_TEXTURE_2D, _mirror);
    }
    if (!look.has_lamps) return;
    program.set("lamp_at", lights.lamp_at);
    program.set("lamp_color", lights.lamp_color);
    program.set("lamp_cone", lights.lamp_cone);
    if (_to_shadow.empty()) return;
    program.set("shadow_maps", SHADOWS);
    program.set("shadows", static_cast<int>(_to_shadow.size()));
    program.set("to_shadow", _to_shadow);
    glActiveTexture(GL_TEXTURE0 + SHADOWS);
    glBindTexture(GL_TEXTURE_2D_ARRAY, _shadow_maps);
}

void WorldPainter::_set_material(const GlProgram& program, const MeshBatch::Look& look) {
    if (_environment->fog_density > 0) {
        // Light that is only added fades away in fog, all else takes its colour.
        const float share = look.blend == Blend::ADD ? 0 : 1;
        program.set("fog_share", share);
    }
    if (!look.material) {
        if (look.is_plain) _store.bind(PICTURE, nullptr);
        return;
    }
    const Material& material = *look.material;
    if (look.shader) return _store.apply(material.parameters, program, 0);
    _store.bind(PICTURE, material.texture.get());
    _store.bind(NORMALS, material.normal_map.get());
    program.set("mirror_share", static_cast<float>(material.mirror));
    program.set("normal_strength", material.normal_map ? static_cast<float>(material.normal_strength) : 0.0f);
    program.set("tiling", static_cast<float>(material.tiling));
    program.set("tiling_in_world", material.tiling_in_world ? 1 : 0);
    // Textures repeat after whole tiles: what is left of the eye's position is small enough for single floats.
    if (material.tiling > 0) program.set("eye", glm::vec3(glm::mod(_eye->position, 1 / material.tiling)));
}

} // namespace kt
