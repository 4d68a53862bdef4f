/*
 * Keeps a cloud of particles going. Each frame ages and moves those in the air and drops the old
 * ones, then works out from `_time` how many should have started since the beginning. `_emitted`
 * counts those that did, and the difference is emitted, so the rate doesn't depend on the length
 * of frames.
 */
#include "engine/render/particles.h"

#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "engine/base/random.h"

namespace kt {

Particles::Particles(MeshRef mesh, MaterialRef material, int count, double lifetime)
    : mesh(std::move(mesh)), material(std::move(material)), count(count), lifetime(lifetime) {
    set_updating();
}

Color Particles::color_at(double share) const {
    return share < 0.5 ? colors[0].lerp(colors[1], share * 2) : colors[1].lerp(colors[2], share * 2 - 1);
}

Bounds Particles::reach() const {
    Bounds bounds;
    for (const Particle& each : _particles) bounds.add(each.position);
    if (bounds.empty() || !mesh) return bounds;
    const double margin = mesh->bounds().radius() * scale_max;
    return {bounds.min - margin, bounds.max + margin};
}

void Particles::advance(double delta) {
    for (Particle& each : _particles) {
        each.age += delta;
        const double speed = length(each.velocity);
        // Damping takes off speed, not a share of it, and stops at rest: 10 with a damping of 4 is
        // 8 after half a second.
        if (speed > 0) each.velocity *= std::max(0.0, speed - each.damping * delta) / speed;
        each.position += each.velocity * delta;
    }
    std::erase_if(_particles, [this](const Particle& each) { return each.age >= lifetime; });
    if (!emitting || (one_shot && _emitted >= count) || lifetime <= 0) return;
    _time += delta;
    // The first part of each lifetime brings them all, the rest none.
    const double stretch = lifetime * (1 - clamp01(explosiveness));
    const double round = std::floor(_time / lifetime), within = _time - round * lifetime;
    // With a count of 10, a lifetime of 2 and an explosiveness of 0.5, time 2.5 is half-way
    // through the stretch of round 1, so 15 are due.
    const double share = stretch > 0 ? std::min(1.0, within / stretch) : 1;
    int due = static_cast<int>(std::ceil((round + share) * count));
    if (one_shot) due = round >= 1 ? count : std::min(due, count);
    // After a long pause nobody misses those that would be gone already.
    _emitted = std::max(_emitted, due - count);
    for (; _emitted < due; ++_emitted) _emit();
}

void Particles::_emit() {
    Random& random = visual_dice();
    const Vec3 ball = random.direction();
    // Volume grows with the cube of the radius; without the root they would crowd at the centre.
    const double depth = std::cbrt(random.real());
    const Vec3 start = ball * depth * emission_radius;
    // Evenly over the cap around the direction.
    const double cosine = random.range(std::cos(radians(std::min(spread, 180.0))), 1);
    const double turn = random.range(0, TAU), sine = std::sqrt(std::max(0.0, 1 - cosine * cosine));
    const Vec3 axis = normalized(direction), side = any_perpendicular(axis), other = glm::cross(axis, side);
    const Vec3 way = axis * cosine + (side * std::cos(turn) + other * std::sin(turn)) * sine;
    const double speed = random.range(speed_min, speed_max);
    const double damping = random.range(damping_min, damping_max);
    const double scale = random.range(scale_min, scale_max);
    Particle made{start, way * speed, damping, scale, 0};
    if (!in_own_frame) {
        const glm::dmat4& transform = global_transform();
        // The mean scale of the three axes: 1, 2 and 4 give 2.
        const double size = std::cbrt(std::abs(glm::determinant(glm::dmat3(transform))));
        made.position = to_global(start);
        // The 3x3 part leaves out the translation, which must not change a velocity.
        made.velocity = glm::dmat3(transform) * made.velocity;
        made.damping *= size;
        made.scale *= size;
    }
    _particles.push_back(made);
}

} // namespace kt
