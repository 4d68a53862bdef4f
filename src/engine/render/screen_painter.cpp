#include "engine/render/screen_painter.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/render/environment.h"
#include "engine/render/gpu_store.h"
#include "engine/render/renderer.h"
#include "engine/render/world_painter.h"

namespace kt {

namespace {

constexpr size_t GLOW_STEPS = 5, KEPT_GLOWS = 4;

} // namespace

ScreenPainter::ScreenPainter(GpuStore& store, RenderStats& stats, bool software)
    : _store(store), _stats(stats), _cube_size(software ? 512 : 1024) {
    glGenVertexArrays(1, &_no_corners);
    glGenFramebuffers(1, &_cube_buffer);
    glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    // Compiled now rather than in the middle of a jump.
    const Sky common;
    _program({"cube_begin.glsl", "noise.glsl", common.background, "cube_end.glsl"});
    _program({"sky_begin.glsl", "noise.glsl", common.stars, "sky_end.glsl"});
    _program({"glow_pick.glsl"});
    _program({"glow_blur.glsl"});
    for (const ToneCurve tone : {ToneCurve::LINEAR, ToneCurve::FILMIC, ToneCurve::ACES})
        for (const bool glow : {false, true}) _tone_program({.tone = tone, .glow = glow});
}

ScreenPainter::~ScreenPainter() {
    for (const Painted& painted : _skies) glDeleteTextures(1, &painted.cube);
    for (const GlowSteps& glow : _glows) {
        for (const GlowStep& step : glow.steps) {
            glDeleteTextures(1, &step.texture);
            glDeleteFramebuffers(1, &step.frame_buffer);
        }
    }
    glDeleteFramebuffers(1, &_cube_buffer);
    glDeleteVertexArrays(1, &_no_corners);
}

GlProgram& ScreenPainter::_program(std::vector<std::string> files, std::vector<std::string> defines) {
    std::string key;
    for (const auto* list : {&files, &defines})
        for (const std::string& word : *list) key += word + " ";
    for (const Known& known : _programs)
        if (known.key == key) return *known.program;
    const std::string vertex[] = {"screen_vertex.glsl"};
    _programs.push_back({key, std::make_unique<GlProgram>(vertex, files, defines)});
    return *_programs.back().program;
}

GlProgram& ScreenPainter::_tone_program(const Environment& environment) {
    std::vector<std::string> words;
    if (environment.tone == ToneCurve::ACES) words.emplace_back("ACES");
    if (environment.tone == ToneCurve::FILMIC) words.emplace_back("FILMIC");
    if (environment.glow) words.emplace_back("GLOW");
    return _program({"tone.glsl"}, words);
}

void ScreenPainter::_cover() {
    glBindVertexArray(_no_corners);
    glDisable(GL_CULL_FACE);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++_stats.draw_calls;
    ++_stats.triangles;
}

void ScreenPainter::prepare(const std::shared_ptr<Sky>& sky) {
    std::erase_if(_skies, [](const Painted& painted) {
        if (painted.sky.expired()) glDeleteTextures(1, &painted.cube);
        return painted.sky.expired();
    });
    auto painted = std::ranges::find_if(_skies, [&](const Painted& each) { return each.sky.lock() == sky; });
    if (painted == _skies.end()) {
        uint32_t cube = 0;
        glGenTextures(1, &cube);
        glBindTexture(GL_TEXTURE_CUBE_MAP, cube);
        for (GLenum face = 0; face < 6; ++face)
            glTexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, 0, GL_RGBA16F, _cube_size, _cube_size, 0, GL_RGBA,
                         GL_HALF_FLOAT, nullptr);
        glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        _skies.push_back({sky, cube, sky->parameters.version() - 1});
        painted = _skies.end() - 1;
    }
    if (painted->version == sky->parameters.version()) return;
    painted->version = sky->parameters.version();
    _paint_cube(*sky, painted->cube);
}

void ScreenPainter::_paint_cube(const Sky& sky, uint32_t cube) {
    GlProgram& program = _program({"cube_begin.glsl", "noise.glsl", sky.background, "cube_end.glsl"});
    if (!program.works()) return;
    program.use();
    _store.apply(sky.parameters, program, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, _cube_buffer);
    glViewport(0, 0, _cube_size, _cube_size);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    // How OpenGL lays the six pictures: middle, right and up of each.
    constexpr glm::vec3 faces[6][3] = {
        {{1, 0, 0}, {0, 0, -1}, {0, -1, 0}}, {{-1, 0, 0}, {0, 0, 1}, {0, -1, 0}}, {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}},
        {{0, -1, 0}, {1, 0, 0}, {0, 0, -1}}, {{0, 0, 1}, {1, 0, 0}, {0, -1, 0}},  {{0, 0, -1}, {-1, 0, 0}, {0, -1, 0}}};
    for (GLenum face = 0; face < 6; ++face) {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, cube, 0);
        program.set("face_middle", faces[face][0]);
        program.set("face_right", faces[face][1]);
        program.set("face_up", faces[face][2]);
        _cover();
    }
}

void ScreenPainter::draw_sky(const std::shared_ptr<Sky>& sky, const Eye& eye) {
    const auto painted = std::ranges::find_if(_skies, [&](const Painted& each) { return each.sky.lock() == sky; });
    const std::string stars = sky->stars.empty() ? "no_stars.glsl" : sky->stars;
    GlProgram& program = _program({"sky_begin.glsl", "noise.glsl", stars, "sky_end.glsl"});
    if (painted == _skies.end() || !program.works()) return;
    program.use();
    _store.apply(sky->parameters, program, 1);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_CUBE_MAP, painted->cube);
    program.set("painted", 0);
    program.set("middle", glm::vec3(-eye.back));
    program.set("right", glm::vec3(eye.right * eye.half.x));
    program.set("up", glm::vec3(eye.up * eye.half.y));
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
    glDepthMask(false);
    glDepthRange(0, 0); // as far as can be
    _cover();
    glDepthRange(0, 1);
    glDepthMask(true);
    glBindTexture(GL_TEXTURE_CUBE_MAP, 0);
}

const std::vector<ScreenPainter::GlowStep>& ScreenPainter::_glow_steps(int width, int height) {
    const auto known =
        std::ranges::find_if(_glows, [&](const GlowSteps& g) { return g.width == width && g.height == height; });
    if (known != _glows.end()) return known->steps;
    if (_glows.size() >= KEPT_GLOWS) {
        for (const GlowStep& step : _glows.front().steps) {
            glDeleteTextures(1, &step.texture);
            glDeleteFramebuffers(1, &step.frame_buffer);
        }
        _glows.erase(_glows.begin());
    }
    GlowSteps& made = _glows.emplace_back(GlowSteps{width, height, {}});
    for (size_t i = 0; i < GLOW_STEPS; ++i) {
        const int part = 4 << i;
        GlowStep step{0, 0, std::max(width / part, 1), std::max(height / part, 1)};
        glGenTextures(1, &step.texture);
        glBindTexture(GL_TEXTURE_2D, step.texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA16F, step.width, step.height, 0, GL_RGBA, GL_HALF_FLOAT, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glGenFramebuffers(1, &step.frame_buffer);
        glBindFramebuffer(GL_FRAMEBUFFER, step.frame_buffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, step.texture, 0);
        made.steps.push_back(step);
    }
    return made.steps;
}

uint32_t ScreenPainter::_glow(const LightTarget& picture, const Environment& environment) {
    const auto& steps = _glow_steps(picture.width, picture.height);
    glActiveTexture(GL_TEXTURE0);
    const auto draw = [&](GlProgram& program, uint32_t from, int width, int height, const GlowStep& to) {
        glBindFramebuffer(GL_FRAMEBUFFER, to.frame_buffer);
        glViewport(0, 0, to.width, to.height);
        glBindTexture(GL_TEXTURE_2D, from);
        program.set("picture", 0);
        program.set("pixel", glm::vec2(1.0f / static_cast<float>(width), 1.0f / static_cast<float>(height)));
        _cover();
    };
    glDisable(GL_BLEND);
    GlProgram& pick = _program({"glow_pick.glsl"});
    pick.use();
    pick.set("threshold", static_cast<float>(environment.glow_threshold));
    pick.set("bloom", static_cast<float>(environment.bloom));
    draw(pick, picture.texture, picture.width, picture.height, steps[0]);

    GlProgram& blur = _program({"glow_blur.glsl"});
    blur.use();
    blur.set("strength", 1.0f);
    for (size_t i = 1; i < steps.size(); ++i)
        draw(blur, steps[i - 1].texture, steps[i - 1].width, steps[i - 1].height, steps[i]);
    // Back up: each step adds its wider and fainter glow to the one below.
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE);
    blur.set("strength", 0.8f);
    for (size_t i = steps.size() - 1; i > 0; --i)
        draw(blur, steps[i].texture, steps[i].width, steps[i].height, steps[i - 1]);
    glDisable(GL_BLEND);
    return steps[0].texture;
}

void ScreenPainter::finish(const LightTarget& picture, const Environment& environment, uint32_t frame_buffer,
                           bool upside_down) {
    glDisable(GL_DEPTH_TEST);
    const uint32_t glow = environment.glow ? _glow(picture, environment) : 0;
    glBindFramebuffer(GL_FRAMEBUFFER, frame_buffer);
    glViewport(0, 0, picture.width, picture.height);
    glDisable(GL_BLEND);
    GlProgram& program = _tone_program(environment);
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
