/*
 * Thin wrappers that give the model builders one vocabulary for meshes and materials, with `part`
 * hanging each finished piece under a root that then owns it.
 */
#include "sim/mesh_gen.h"

namespace kt {

ModelNode& MeshGen::part(Node& root, MeshRef mesh, const Vec3& position, const Vec3& rotation, MaterialRef material,
                         const Vec3& scale) {
    auto& made = root.add<ModelNode>(std::move(mesh), std::move(material));
    made.set_position(position);
    made.set_rotation_deg(rotation);
    made.set_scale(scale);
    return made;
}

MeshRef MeshGen::box(double x, double y, double z) { return Mesh::box(x, y, z); }

MeshRef MeshGen::cyl(double top_radius, double bottom_radius, double height, int segments) {
    return Mesh::cylinder(top_radius, bottom_radius, height, segments);
}

MeshRef MeshGen::prism(double x, double y, double z) { return Mesh::prism(x, y, z); }

MeshRef MeshGen::sphere(double radius, int segments) {
    // Half as many rings as segments keeps the facets even, but never fewer than 4: 12 segments
    // get 6 rings, while 6 get 4 instead of 3.
    return Mesh::sphere(radius, segments, std::max(4, segments / 2));
}

MaterialRef MeshGen::mat(const Color& color, double metallic, double roughness) {
    return lit_material(color, metallic, roughness);
}

MaterialRef MeshGen::glow(const Color& color, double energy) { return glow_material(color, energy); }

} // namespace kt
