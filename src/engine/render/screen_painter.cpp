/*
 * Draws everything that covers the whole picture with a single triangle: skies, softened copies,
 * glow and the final step to colours. A sky has two parts: prepare paints its far part into a cube
 * texture when the parameters' version has changed, and draw_sky reads that cube each time it
 * draws the fine part. So prepare has to run before draw_sky for the cube to hold anything, and
 * before the picture's frame buffer is bound, since it binds its own. Each pass sets the program,
 * textures and blending it needs and leaves them so.
 */
#include "engine/render/screen_painter.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/render/environment.h"
#include "engine/render/eye.h"
#include "engine/render/gpu_store.h"
#include "engine/render/renderer.h"

namespace kt {

static const std::string VERTEX[] = {"screen_vertex.glsl"};
static const std::string PICK[] = {"glow_pick.glsl"}, BLUR[] = {"glow_blur.glsl"}, TONE[] = {"tone.glsl"};

ScreenPainter::ScreenPainter(GpuStore& store, RenderStats& stats, bool software)
    : _store(store), _stats(stats), _cube_size(software ? 512 : 1024), _pick(VERTEX, PICK), _blur(VERTEX, BLUR) {
    // In the order of the values of the environment's tone, which finish uses as an index into
    // _tone. A new curve needs its name in the same place here and a larger array.
    const std::string curves[] = {"LINEAR", "FILMIC", "ACES"};
    for (int curve = 0; curve < 3; ++curve) {
        const std::string words[] = {curves[curve], "GLOW"};
        // The first word alone makes the program without glow, both words the one with it:
        // {"ACES"} and {"ACES", "GLOW"}.
        for (const size_t glow : {0, 1})
            _tone[curve][glow] = std::make_unique<GlProgram>(VERTEX, TONE, std::span(words).first(1 + glow));
    }
    glGenVertexArrays(1, &_no_corners);
    glGenFramebuffers(1, &_cube_buffer);
    // Lets filtering read across the edges of cube faces, which would otherwise show as seams in
    // the sky.
    glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
}

ScreenPainter::~ScreenPainter() {
    // Deleting needs the OpenGL context to be current still.
    for (const Painted& painted : _skies) glDeleteTextures(1, &painted.cube);
    glDeleteFramebuffers(1, &_cube_buffer);
    glDeleteVertexArrays(1, &_no_corners);
}

void ScreenPainter::_cover() {
    // There are no vertex attributes: the vertex shader has to place the three corners by itself.
    // The caller sets program, textures, frame buffer and viewport first. Culling stays off
    // afterwards.
    glBindVertexArray(_no_corners);
    glDisable(GL_CULL_FACE);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++_stats.draw_calls;
    ++_stats.triangles;
}

// --- The sky

static GlProgram& compiled(std::map<std::string, GlProgram>& known, const char* begin, const std::string& file,
                           const char* end) {
    // The key is the file alone, not the pieces around it, so far and fine skies need a map each.
    // Entries of a std::map don't move when others are added, and none are erased, so the pointer
    // kept in Painted stays good.
    if (const auto found = known.find(file); found != known.end()) return found->second;
    const std::string pieces[] = {begin, "noise.glsl", file, end};
    return known.try_emplace(file, VERTEX, pieces).first->second;
}

ScreenPainter::Painted& ScreenPainter::_painted(const std::shared_ptr<Sky>& sky) {
    // An entry whose sky is gone locks to null and so never matches a living sky.
    const auto known = std::ranges::find_if(_skies, [&](const Painted& each) { return each.sky.lock() == sky; });
    if (known != _skies.end()) return *known;
    // The version starts one behind the sky's, so that the next prepare sees a difference and
    // paints the cube. Adding an entry may move the others, so a reference from an earlier call
    // must not be kept across this one.
    Painted& made = _skies.emplace_back(Painted{.sky = sky, .version = sky->parameters.version() - 1});
    made.fine = &compiled(_fine_skies, "sky_begin.glsl", sky->fine_shader, "sky_end.glsl");
    glGenTextures(1, &made.cube);
    glBindTexture(GL_TEXTURE_CUBE_MAP, made.cube);
    for (GLenum face = 0; face < 6; ++face)
        glTexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, 0, GL_RGBA16F, _cube_size, _cube_size, 0, GL_RGBA,
                     GL_HALF_FLOAT, nullptr);
    // There are no smaller copies of the cube, and the default filter would ask for them and leave
    // the texture unusable.
    glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    // Six faces with four half floats, 8 bytes, for each pixel: 48 MiB at a size of 1024, 12 MiB
    // at 512.
    _store.count(made.cube, uint64_t{6} * 8 * static_cast<uint64_t>(_cube_size * _cube_size));
    return made;
}

void ScreenPainter::prepare(const std::shared_ptr<Sky>& sky) {
    // Cubes of skies that are gone are freed first, as erasing moves the entries and would spoil
    // the reference taken below.
    std::erase_if(_skies, [this](const Painted& painted) {
        const bool gone = painted.sky.expired();
        if (gone) _store.free_texture(painted.cube);
        return gone;
    });
    Painted& painted = _painted(sky);
    if (painted.version == sky->parameters.version()) return;
    // Noted before painting, so a shader that doesn't work is not tried again until a parameter
    // changes.
    painted.version = sky->parameters.version();
    _paint_cube(*sky, painted.cube);
}

void ScreenPainter::_paint_cube(const Sky& sky, uint32_t cube) {
    GlProgram& shader = compiled(_far_skies, "cube_begin.glsl", sky.far_shader, "cube_end.glsl");
    if (!shader.works()) return;
    shader.use();
    _store.apply(sky.parameters, shader, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, _cube_buffer);
    glViewport(0, 0, _cube_size, _cube_size);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    // How OpenGL lays the six pictures: middle, right and up of each.
    constexpr glm::vec3 faces[6][3] = {{{1, 0, 0}, {0, 0, -1}, {0, -1, 0}}, {{-1, 0, 0}, {0, 0, 1}, {0, -1, 0}},
                                       {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}},   {{0, -1, 0}, {1, 0, 0}, {0, 0, -1}},
                                       {{0, 0, 1}, {1, 0, 0}, {0, -1, 0}},  {{0, 0, -1}, {-1, 0, 0}, {0, -1, 0}}};
    // The faces come in the order of OpenGL's constants: +x, -x, +y, -y, +z, -z. Right and up are
    // the ways in which columns and rows grow, so on the first face columns run towards -z and
    // rows towards -y.
    for (GLenum face = 0; face < 6; ++face) {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, cube, 0);
        shader.set("face_middle", faces[face][0]);
        shader.set("face_right", faces[face][1]);
        shader.set("face_up", faces[face][2]);
        _cover();
    }
}

void ScreenPainter::draw_sky(const std::shared_ptr<Sky>& sky, const Eye& eye) {
    const Painted& painted = _painted(sky);
    GlProgram& shader = *painted.fine;
    if (!shader.works()) return;
    shader.use();
    _store.apply(sky->parameters, shader, 1);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_CUBE_MAP, painted.cube);
    shader.set("painted", 0);
    // These three span the view, so that the shader can make a direction for each pixel. The eye
    // looks against its back, hence the minus.
    shader.set("middle", glm::vec3(-eye.back));
    shader.set("right", glm::vec3(eye.right * eye.half.x));
    shader.set("up", glm::vec3(eye.up * eye.half.y));
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
    // The depth range below presses the triangle to depth 0. That passes only where the buffer
    // still holds the 0 it was cleared to, which is where nothing solid was drawn.
    glDepthFunc(GL_GEQUAL);
    glDepthMask(false);
    glDepthRange(0, 0); // as far as can be
    _cover();
    // Range and mask must be restored: things drawn later would all land at depth 0, and with the
    // mask off even glClear would leave the depth as it is.
    glDepthRange(0, 1);
    glDepthMask(true);
}

// --- From light to colours

// Returns the texture of what glows around everything bright.
uint32_t ScreenPainter::_glow(const LightTarget& picture, const Environment& environment) {
    // There must be at least one step, as the first takes the bright parts and also holds the
    // result. With four steps the light goes 0, 1, 2, 3 and then back 2, 1, 0.
    const auto& steps = picture.glow;
    glActiveTexture(GL_TEXTURE0);
    const auto draw = [&](const GlProgram& program, uint32_t from, int width, int height, const GlowStep& to) {
        glBindFramebuffer(GL_FRAMEBUFFER, to.frame_buffer);
        glViewport(0, 0, to.width, to.height);
        glBindTexture(GL_TEXTURE_2D, from);
        // The size of a pixel in the texture that is read, not in the one drawn into.
        program.set("pixel", glm::vec2(1.0f / static_cast<float>(width), 1.0f / static_cast<float>(height)));
        _cover();
    };
    _pick.use();
    _pick.set("picture", 0);
    _pick.set("threshold", static_cast<float>(environment.glow_threshold));
    _pick.set("bloom", static_cast<float>(environment.bloom));
    draw(_pick, picture.texture, picture.width, picture.height, steps[0]);

    _blur.use();
    _blur.set("picture", 0);
    _blur.set("strength", 1.0f);
    for (size_t i = 1; i < steps.size(); ++i)
        draw(_blur, steps[i - 1].texture, steps[i - 1].width, steps[i - 1].height, steps[i]);
    // Back up: each step adds its wider and fainter glow to the one below.
    glEnable(GL_BLEND);
    // Adds to what the way down left in each step, so nothing may be cleared in between.
    glBlendFunc(GL_ONE, GL_ONE);
    _blur.set("strength", 0.8f);
    for (size_t i = steps.size() - 1; i > 0; --i)
        draw(_blur, steps[i].texture, steps[i].width, steps[i].height, steps[i - 1]);
    glDisable(GL_BLEND);
    return steps[0].texture;
}

void ScreenPainter::soften(const LightTarget& picture, const LightTarget& into) {
    glBindFramebuffer(GL_FRAMEBUFFER, into.frame_buffer);
    glViewport(0, 0, into.width, into.height);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture.texture);
    _blur.use();
    _blur.set("picture", 0);
    _blur.set("strength", 1.0f);
    // More so from top to bottom, as polished metal does.
    _blur.set("pixel", glm::vec2(0.4f / static_cast<float>(into.width), 0.9f / static_cast<float>(into.height)));
    _cover();
}

void ScreenPainter::finish(const LightTarget& picture, const Environment& environment, uint32_t frame_buffer,
                           bool upside_down) {
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    // Comes before the frame buffer is bound, because the glow draws into buffers of its own.
    // Without glow, texture 0 is bound and the program compiled without GLOW is used.
    const uint32_t glow = environment.glow ? _glow(picture, environment) : 0;
    glBindFramebuffer(GL_FRAMEBUFFER, frame_buffer);
    glViewport(0, 0, picture.width, picture.height);
    const GlProgram& program = *_tone[static_cast<int>(environment.tone)][environment.glow ? 1 : 0];
    program.use();
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, glow);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture.texture);
    program.set("picture", 0);
    program.set("glow", 1);
    program.set("exposure", static_cast<float>(environment.exposure));
    program.set("glow_strength", static_cast<float>(environment.glow_intensity) * 0.35f);
    program.set("upside_down", upside_down ? 1 : 0);
    _cover();
}

} // namespace kt
