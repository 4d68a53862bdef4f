/*
 * Two lights made for bosses: a sphere that rises, then bursts or fades and removes itself, and a
 * flat glare that faces the camera.
 */
#include "raids/boss_light.h"

#include "sim/effects.h"

namespace kt {

static const SurfaceShader GLARE("flare.glsl", Blend::ADD, Faces::BOTH);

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

void Shell::_end(double strength, double size, double seconds) {
    // The shell is removed once its strength is gone, so don't count on it after `burst` or
    // `fade`. A burst falls from 3 to 0 in 0.9 seconds while it grows to 1.7 times its radius.
    tween().value(strength, 0, seconds, [this](double left) { set("strength", left); }).then([this] { remove(); });
    tween().value(
        _r, size * _r, seconds, [this](double r) { set_scale(r); }, Ease::OUT_CUBIC);
}

Glare::Glare(const Color& color, double r) : ModelNode(Mesh::quad(), shader_material(GLARE, color)) {
    casts_shadow = false;
    material->faces_camera = true;
    material->energy = 0.85;
    material->parameters.set("seed", 1.0);
    set_scale(r);
}

} // namespace kt
