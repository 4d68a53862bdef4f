/*
 * Lights that bosses wear, as nodes that animate themselves with tweens. A Shell and a RoseWindow
 * start dark or closed and come up in ready; burst, fade, flare and cool each play an ending and
 * then remove the node, so it must not be used once they have run out.
 */
#include "game/raids/boss_light.h"

#include "engine/render/light.h"
#include "sim/effects.h"

namespace kt {

static const SurfaceShader GLARE("flare.glsl", Blend::ADD, Faces::BOTH),
    ROSE("rose_window.glsl", Blend::ADD, Faces::BOTH), CORONA("corona.glsl", Blend::ADD, Faces::BOTH);

Shell::Shell(const SurfaceShader& shader, const Color& color, double r)
    : ModelNode(Effects::unit_sphere(64, 32), shader_material(shader, color)), _r(r) {
    casts_shadow = false;
    set_scale(r);
    set("strength", 0.0);
}

void Shell::ready() {
    tween().value(0, 1, 1.2, [this](double strength) { set("strength", strength); });
}

void Shell::burst() { _end(3, 1.7, 0.9); }
void Shell::fade() { _end(1, 1, 2); }

// Both tweens take equally long, so a shell has its final size when it is removed: a burst goes
// from strength 3 to 0 in 0.9 seconds while it grows to 1.7 times `_r`.
void Shell::_end(double strength, double size, double seconds) {
    tween().value(strength, 0, seconds, [this](double left) { set("strength", left); }).then([this] { remove(); });
    tween().value(
        _r, size * _r, seconds, [this](double r) { set_scale(r); }, Ease::OUT_CUBIC);
}

static constexpr double CLOSE = 1.5; // radii within which a light dims, or it would be all that one sees

Glare::Glare(const Color& color, double r) : ModelNode(Mesh::quad(), shader_material(GLARE, color)) {
    casts_shadow = false;
    material->faces_camera = true;
    material->fades_within = CLOSE;
    material->energy = 0.85;
    material->parameters.set("seed", 1.0);
    set_scale(r);
}

// ---- the rose window

RoseWindow::RoseWindow(const Color& color) : ModelNode(Mesh::quad(), shader_material(ROSE, color)) {
    static constexpr double R = 330;
    casts_shadow = false;
    material->parameters.set("open", 0.0);
    set_scale(R);
}

void RoseWindow::ready() {
    tween().value(
        0, 1, 2.5, [this](double share) { material->parameters.set("open", share); }, Ease::OUT_CUBIC);
}

void RoseWindow::face(const Vec3& singer, const Vec3& listener) {
    // With the singer at the origin and the listener at (0, 0, 500) the window stands at (0, 0,
    // -90). The two must not share one place, or there is no direction to normalize.
    set_position(singer - normalized(listener - singer) * 90.0);
    look_at(listener);
}

void RoseWindow::flare() {
    tween().value(2.5, 0, 1.4, [this](double energy) { material->energy = energy; }).then([this] { remove(); });
}

// ---- the reactor

ReactorFire::ReactorFire(const Color& color)
    : _flames(add<ModelNode>(Mesh::quad(), shader_material(CORONA))), _glare(add<Glare>(color)),
      _light(add<Light>(Light::Kind::POINT, color, 0, 1500)) {
    _flames.casts_shadow = false;
    _flames.material->faces_camera = true;
    _flames.material->fades_within = CLOSE;
}

// Values are set outright and not added up, so any heat may follow any other; at 0.5 the flames
// get a scale of 4 * 80 = 320.
void ReactorFire::burn(double heat) {
    static constexpr double RADII = 4; // from the middle of the corona's square to its side
    _flames.set_scale(RADII * lerp(50, 110, heat));
    _flames.material->color = Color(1.0, 0.25, 0.05).lerp({1.0, 0.85, 0.6}, heat);
    _flames.material->energy = lerp(0.5, 3, heat);
    _glare.set_scale(lerp(100, 700, heat));
    _glare.material->energy = lerp(1, 6, heat);
    _light.energy = lerp(0.5, 6, heat);
}

// Heat 0 is still a small fire, with the flames at an energy of 0.5; remove puts it out.
void ReactorFire::cool(double heat) {
    tween().value(heat, 0, 1, [this](double left) { burn(left); }).then([this] { remove(); });
}

} // namespace kt
