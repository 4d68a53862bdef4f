/*
 * Fills in the visual effects with bodies that draw nothing, so that the simulation can call them
 * freely. Materials and spheres are the exception: they are really made. Whatever else would be
 * returned is null.
 */
#include "engine/render/particles.h"
#include "sim/aoe.h"
#include "sim/corrosion.h"
#include "sim/effects.h"
#include "sim/mesh_gen.h"

// Bodies that do nothing, until space has its looks.
namespace kt {

BeamFX::BeamFX() = default;
void BeamFX::update(double) {}

MaterialRef Effects::additive(const Color& color, double energy) { return additive_material(color, energy); }
// Radius 1, so that whoever uses the mesh can scale it directly to the radius wanted.
MeshRef Effects::unit_sphere(int segments, int rings) { return Mesh::sphere(1, segments, rings); }
TextureRef Effects::fx_tex(std::string_view) { return nullptr; }
void Effects::place_beam(Node3D&, const Vec3&, const Vec3&) {}
// Callers must take null for "no beam" and test it before they update or keep it; the same holds
// for `persistent_beam` and `warp_tunnel`.
BeamFX* Effects::make_beam(Node*, Node3D&, Node3D&, const Color&, double) { return nullptr; }
BeamFX* Effects::persistent_beam(Node*, Node3D&, Node3D&, const Color&, double) { return nullptr; }
void Effects::beam_flash(Node*, Node3D&, Node3D&, const Vec3&, const Color&, double, double) {}
void Effects::spark(Node*, const Vec3&, const Color&, double) {}
void Effects::explosion(Node*, const Vec3&, double) {}
void Effects::impact(Node*, Ship&, double, Layer, const Vec3&, bool) {}
std::unique_ptr<Particles> Effects::warp_tunnel() { return nullptr; }

void Aoe::shockwave_fx(Node*, const Vec3&, double, const Color&, double) {}
void Aoe::burst_fx(Node*, const Vec3&, double, const Color&) {}
void Bomb::ready() {}
void Canister::ready() {}

} // namespace kt
