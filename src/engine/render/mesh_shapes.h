#pragma once

#include <span>

#include "engine/render/mesh.h"

// How the triangles of each shape are made, thinned out and measured. Only `Mesh` needs this, and
// who paints triangles without a graphics card.
namespace kt {

inline constexpr double MAX_EMISSION = 16;

Vec3 position_of(const MeshVertex& vertex);
Vec3 normal_of(const MeshVertex& vertex);
void set_position(MeshVertex& vertex, const Vec3& position);
void set_normal(MeshVertex& vertex, const Vec3& normal);
MeshVertex mesh_vertex(const Vec3& position, const Vec3& normal, const Vec2& uv);
// A normal after its surface was turned, scaled unevenly or mirrored.
Vec3 turned_normal(const glm::dmat3& axes, const Vec3& normal);

void add_surface(MeshGeometry& to, const std::vector<uint32_t>& indices, const MaterialRef& material);

// As many as a circle of this radius needs to look round, at most `wanted`.
int enough_segments(int wanted, double pixels);

MeshGeometry box_shape(const Vec3& size);
MeshGeometry prism_shape(const Vec3& size);
MeshGeometry cylinder_shape(double top_radius, double bottom_radius, double height, int segments);
MeshGeometry sphere_shape(double radius, double height, int segments, int rings);
MeshGeometry capsule_shape(double radius, double height, int segments);
MeshGeometry torus_shape(double inner_radius, double outer_radius, int rings, int segments);
MeshGeometry quad_shape(double width, double height);
MeshGeometry free_triangles(std::span<const Vec3> corners, bool flat);

// Fewer triangles: corners that share a cell of this size meet in one point. Sharp edges stay sharp.
MeshGeometry thinned(const MeshGeometry& full, double cell);
// Eight triangles of the box's size and the mesh's average colour.
MeshGeometry dot(const MeshGeometry& full, const Bounds& bounds);

} // namespace kt
