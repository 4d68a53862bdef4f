/*
 * Builds the visible side of blasts, bombs and canisters; no damage is dealt here. A blast gets a
 * root node of its own that holds rings and a light, runs their tweens and is removed by a timer.
 * Bombs and canisters instead hang glows and a trail on themselves in ready(), so these move along
 * with them.
 */
#include "engine/base/random.h"
#include "engine/render/light.h"
#include "engine/render/particles.h"
#include "sim/aoe.h"
#include "sim/corrosion.h"
#include "sim/effects.h"

// What area weapons and canisters look like.
namespace kt {

void Aoe::shockwave_fx(Node* parent, const Vec3& position, double radius, const Color& color, double duration) {
    if (!Effects::in_sight(parent, position)) return;
    auto& root = parent->add<Node3D>();
    root.set_position(position);
    // Matches the longest tween, the fading of the waves. The tween callbacks refer to children of
    // this root, so it must not go earlier.
    root.after(1.1 * duration, [&root] { root.remove(); });

    // Two waves that lie across each other, and one that is round from everywhere.
    const Vec3 turns[] = {{90, 0, 0}, {20, visual_dice().range(0, 360), 0}, {}};
    for (const Vec3& turn : turns) {
        // The zero turn marks the round wave, which faces the camera in place of having a fixed
        // attitude.
        const bool shell = turn == Vec3(0);
        auto& wave = root.add<ModelNode>(Mesh::quad(), Effects::wave(color, shell ? 0.9 : 2));
        wave.material->faces_camera = shell;
        wave.set_rotation_deg(turn);
        wave.casts_shadow = false;
        // Size and alpha run side by side. At a radius of 200 the wave grows from 10 to 200 in the
        // given duration, and fading takes a tenth longer, so it is still faintly seen at full
        // size.
        wave.tween()
            .value(
                0.05 * radius, radius, duration, [&wave](double size) { wave.set_scale(size); }, Ease::OUT_CUBIC)
            .beside()
            .value(1, 0, 1.1 * duration, [&wave](double alpha) { wave.material->color.a = static_cast<float>(alpha); });
    }
    auto& light = root.add<Light>(Light::Kind::POINT, color, 1.5, 0.8 * radius);
    light.tween().value(1.5, 0, 0.6 * duration, [&light](double energy) { light.energy = energy; });
}

void Aoe::burst_fx(Node* parent, const Vec3& position, double radius, const Color& color) {
    // The fireball is a fifth of the radius within limits: 10 gives 4, 100 gives 20 and 300 gives
    // 40.
    Effects::explosion(parent, position, std::clamp(0.2 * radius, 4.0, 40.0));
    shockwave_fx(parent, position, radius, color, 0.45);
}

static void add_glow(Node3D& root, const MeshRef& mesh, const Color& color, double energy, const Vec3& scale) {
    auto& part = root.add<ModelNode>(mesh, Effects::additive(color, energy));
    part.set_scale(scale);
    part.casts_shadow = false;
}

// Small balls that stay behind where they were dropped.
static Particles& add_trail(Node3D& root, const Color& color, double energy, double radius, int count,
                            double lifetime) {
    auto& trail = root.add<Particles>(Mesh::sphere(radius, 6, 3), Effects::additive(color, energy), count, lifetime);
    // Sends the balls out backwards, against the direction of flight.
    trail.direction = -FORWARD;
    trail.scale_max = 1;
    trail.colors[2].a = 0;
    return trail;
}

// Reads size and color once, so they must be set before the bomb enters the tree. A bright core,
// stretched along z, sits in a faint round halo.
void Bomb::ready() {
    const MeshRef ball = Effects::unit_sphere(10, 6);
    add_glow(*this, ball, color, 4, Vec3(0.6, 0.6, 1.6) * size);
    add_glow(*this, ball, color.with_alpha(0.35), 1.2, Vec3(2.2 * size));
    Particles& trail = add_trail(*this, color.lerp({1, 1, 1}, 0.2), 2, 0.35 * size, 24, 0.5);
    trail.spread = 8;
    trail.speed_min = 2, trail.speed_max = 4;
    trail.scale_min = 0.6;
}

void Canister::ready() {
    add_glow(*this, Effects::unit_sphere(8, 5), color, 3.5, Vec3(0.45, 0.45, 1.4) * size);
    Particles& trail = add_trail(*this, color.darkened(0.2), 1.6, 0.3 * size, 18, 0.45);
    trail.spread = 14;
    trail.speed_min = 1, trail.speed_max = 3;
    trail.scale_min = 0.5;
}

} // namespace kt
