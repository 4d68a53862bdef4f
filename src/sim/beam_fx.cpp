/*
 * Draws beams between two nodes, as a thin core with a wide halo around it. Effects::make_beam()
 * builds the beam, and beam_flash() or persistent_beam() then sets how long it lasts. From there
 * BeamFX::update() follows both ends, corrects the thickness for distance and sets the brightness,
 * until the beam removes itself.
 */
#include <glm/geometric.hpp>

#include "engine/render/camera.h"
#include "engine/render/world_3d.h"
#include "sim/effects.h"

namespace kt {

static const SurfaceShader GLOW("beam.glsl", Blend::ADD);

BeamFX::BeamFX() {
    casts_shadow = false;
    set_updating();
}

void BeamFX::update(double delta) {
    // A beam can't outlast either end, so a persistent one stops here too.
    if (!src || !dst || !src->in_tree() || !dst->in_tree()) return remove();
    t += delta;
    // A persistent beam doesn't age; it lasts until an end goes or something else removes it.
    life -= persistent ? 0 : delta;
    if (life <= 0) return remove();
    const Vec3 from = src->global_position(), to = dst->global_position() + dst_offset;
    Effects::place_beam(*this, from, to);
    const auto [thickness, strength] = _seen(from, to);
    // Has to follow place_beam(), which resets the thickness to 1 and puts the length into y.
    set_scale({thickness, scale().y, thickness});
    // A persistent beam pulses between 0.25 and 0.85, while a flash fades evenly from 1 to 0 over
    // its life.
    const double alpha = strength * (persistent ? 0.55 + 0.3 * std::sin(17 * t) : life / max_life);
    // Core and halo have separate materials, so both need the new value.
    bmat->color.a = static_cast<float>(alpha);
    gmat->parameters.set("fade", alpha);
}

// A beam far away still covers a pixel. Further out, where ships can't be seen any more, it fades.
BeamFX::Seen BeamFX::_seen(const Vec3& from, const Vec3& to) const {
    static constexpr double CLEAR = 10000;
    const World3D* world = World3D::of(*this);
    const Camera* camera = world ? world->camera() : nullptr;
    if (!camera) return {};
    const Vec3 eye = camera->global_position();
    const double nearest = std::min({distance(eye, from), distance(eye, to), distance(eye, (from + to) * 0.5)});
    // Width of the core on screen. At 0.1 pixels the beam is made 8 times as thick, with 20 as the
    // limit. Strength is full up to 10000 units from the nearest of the three points, half at
    // 15000 and zero at 20000.
    const double pixels = 2 * mesh->bounds().max.x * camera->pixels_per_unit(nearest);
    return {std::clamp(0.8 / std::max(pixels, 1e-6), 1.0, 20.0), std::clamp(2 - nearest / CLEAR, 0.0, 1.0)};
}

void Effects::place_beam(Node3D& mesh, const Vec3& a, const Vec3& b) {
    const double length = distance(a, b);
    // Ends that nearly coincide give no direction, and the division below would fail, so the mesh
    // is hidden instead.
    mesh.set_visible(length >= 0.001);
    if (!mesh.visible()) return;
    const Vec3 y = (b - a) / length, x = any_perpendicular(y);
    // The cylinder is one unit long along y, so turning y towards b and scaling it by the length
    // spans the gap from the midpoint.
    mesh.set_orientation(glm::quat_cast(glm::dmat3(x, y, glm::cross(x, y))));
    mesh.set_scale({1, length, 1});
    mesh.set_position((a + b) * 0.5);
}

BeamFX* Effects::make_beam(Node* parent, Node3D& src, Node3D& dst, const Color& color, double width) {
    // Null when neither end is in sight, so callers must check the result.
    if (!in_sight(parent, src.global_position()) && !in_sight(parent, dst.global_position())) return nullptr;
    auto beam = std::make_unique<BeamFX>();
    beam->src = src, beam->dst = dst;
    beam->mesh = Mesh::cylinder(0.45 * width, 0.45 * width, 1, 6);
    beam->material = beam->bmat = additive(color.lerp({1, 1, 1}, 0.35), 2.5);
    beam->gmat = shader_material(GLOW, color);
    beam->gmat->energy = 1.5;
    beam->gmat->parameters.set("fade", 1.0);
    beam->add<ModelNode>(Mesh::cylinder(2.4 * width, 2.4 * width, 1, 12), beam->gmat).casts_shadow = false;
    auto& made = static_cast<BeamFX&>(parent->add_node(std::move(beam)));
    // Places the beam at once instead of leaving it unplaced until the next update.
    made.update(0);
    return &made;
}

void Effects::beam_flash(Node* parent, Node3D& src, Node3D& dst, const Vec3& offset, const Color& color, double width,
                         double life) {
    BeamFX* beam = make_beam(parent, src, dst, color, width);
    if (!beam) return;
    beam->dst_offset = offset;
    beam->life = beam->max_life = life;
    // Repeated because make_beam() placed the beam before the offset and life were known.
    beam->update(0);
}

BeamFX* Effects::persistent_beam(Node* parent, Node3D& src, Node3D& dst, const Color& color, double width) {
    BeamFX* beam = make_beam(parent, src, dst, color, width);
    if (beam) beam->persistent = true;
    return beam;
}

} // namespace kt
