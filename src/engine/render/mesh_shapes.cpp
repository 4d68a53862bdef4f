/*
 * Turns measures into triangles, and triangles into fewer triangles. The shape functions lay out
 * vertices in faces or in rows, join them counter-clockwise seen from outside and end in
 * `finished`, which puts everything into one surface without a material. `free_triangles` does the
 * same for loose corners, joining those that are equal. `thinned` and `dot` start from finished
 * geometry instead: one merges vertices within a grid of cells, the other replaces the whole by
 * eight triangles. The vertex helpers pack and unpack positions and normals for all of them.
 */
#include "engine/render/mesh_shapes.h"

#include <array>
#include <cstring>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/packing.hpp>
#include <glm/matrix.hpp>
#include <unordered_map>

namespace kt {

namespace {

// Texture corners in the order top left, bottom left, bottom right, top right, with v growing
// downwards. Faces that use it must list their corners in the same order.
constexpr Vec2 SQUARE[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};

// A flat face, its corners counter-clockwise seen from outside.
void add_face(MeshGeometry& to, std::span<const Vec3> corners, std::span<const Vec2> uv) {
    // The first three corners give the normal, so they must not lie on one line.
    const Vec3 normal = normalized(glm::cross(corners[1] - corners[0], corners[2] - corners[0]));
    const auto first = static_cast<uint32_t>(to.vertices.size());
    for (size_t i = 0; i < corners.size(); ++i) to.vertices.push_back(mesh_vertex(corners[i], normal, uv[i]));
    // A fan around the first corner, which needs a convex outline: four corners give 0, 1, 2 and
    // 0, 2, 3.
    for (uint32_t i = 2; i < corners.size(); ++i)
        to.indices.insert(to.indices.end(), {first, first + i - 1, first + i});
}

MeshGeometry finished(MeshGeometry geometry) {
    geometry.surfaces = {{0, static_cast<uint32_t>(geometry.indices.size()), nullptr, 0}};
    return geometry;
}

// A circle's point; the last is exactly the first again.
Vec2 around(int i, int segments) {
    // Without the remainder, the sine of a full turn would be slightly off 0. `free_triangles`
    // compares positions byte by byte and would leave a slit along the seam of a displaced shape.
    const double angle = TAU * (i % segments) / segments;
    return {std::cos(angle), std::sin(angle)};
}

// Joins neighbouring rows of `columns` + 1 points each, the first row on top. Rows without radius leave no triangles.
void join_rows(MeshGeometry& to, uint32_t first, int rows, int columns, bool point_above, bool point_below) {
    // One point more than columns: the seam is stored twice, as its texture coordinate is 0 on one
    // side and 1 on the other.
    const auto width = static_cast<uint32_t>(columns + 1);
    for (int row = 0; row + 1 < rows; ++row) {
        for (uint32_t column = 0; column < width - 1; ++column) {
            const uint32_t a = first + static_cast<uint32_t>(row) * width + column, b = a + width;
            // This triangle has two corners in the upper row, the next one two in the lower row.
            // Where that row is a single point, the triangle would have no area. A sphere of 12
            // segments and 6 rings keeps 120 of 144.
            if (row > 0 || !point_above) to.indices.insert(to.indices.end(), {a, b, a + 1});
            if (row + 2 < rows || !point_below) to.indices.insert(to.indices.end(), {a + 1, b, b + 1});
        }
    }
}

} // namespace

Vec3 position_of(const MeshVertex& vertex) { return {vertex.x, vertex.y, vertex.z}; }

void set_position(MeshVertex& vertex, const Vec3& position) {
    vertex.x = static_cast<float>(position.x);
    vertex.y = static_cast<float>(position.y);
    vertex.z = static_cast<float>(position.z);
}

// Ten bits an axis make steps of 1/511, so what comes back is only roughly of unit length.
Vec3 normal_of(const MeshVertex& vertex) { return Vec3(glm::unpackSnorm3x10_1x2(vertex.normal)); }
void set_normal(MeshVertex& vertex, const Vec3& normal) {
    vertex.normal = glm::packSnorm3x10_1x2(glm::vec4(normal, 0));
}

MeshVertex mesh_vertex(const Vec3& position, const Vec3& normal, const Vec2& uv) {
    // White, half rough and lit: the look of a vertex until a material is baked into it.
    const uint16_t one = glm::packHalf1x16(1);
    MeshVertex vertex{
        .r = one, .g = one, .b = one, .a = one, .metallic = 0, .roughness = 128, .emission = 0, .lit = 255};
    set_position(vertex, position);
    set_normal(vertex, normal);
    vertex.u = glm::packHalf1x16(static_cast<float>(uv.x));
    vertex.v = glm::packHalf1x16(static_cast<float>(uv.y));
    return vertex;
}

Vec3 turned_normal(const glm::dmat3& axes, const Vec3& normal) {
    // The cofactors turn normals as the inverse transpose does, and also where an axis has no length.
    const Vec3 turned = glm::cross(axes[1], axes[2]) * normal.x + glm::cross(axes[2], axes[0]) * normal.y +
                        glm::cross(axes[0], axes[1]) * normal.z;
    // The cofactors are the inverse transpose times the determinant, so a mirroring transform
    // flips their sign and is turned back here. With a scale of (2, 1, 1) the normal (1, 1, 0)
    // becomes (1, 2, 0) before it is normalized.
    return normalized(glm::determinant(axes) < 0 ? -turned : turned);
}

void add_surface(MeshGeometry& to, const std::vector<uint32_t>& indices, const MaterialRef& material) {
    // The number is the place in the list, so callers that need equal numbers at every level must
    // add their surfaces in the same order, empty ones too.
    to.surfaces.push_back({static_cast<uint32_t>(to.indices.size()), static_cast<uint32_t>(indices.size()), material,
                           static_cast<int>(to.surfaces.size())});
    to.indices.insert(to.indices.end(), indices.begin(), indices.end());
}

int enough_segments(int wanted, double pixels) {
    // The full level asks with 1e9 pixels and gets just what was wanted.
    if (pixels > 1e6) return wanted;
    // So many that the flat pieces stay within half a pixel of the circle.
    const double needed = PI / std::acos(1 - 0.5 / std::max(pixels, 1.0));
    // The middle of a flat piece lies r * (1 - cos(PI / n)) inside the circle. A radius of 80
    // pixels needs 29 pieces, 20 needs 15 and 5 needs 7. There are never more than wanted, and the
    // floor of 4 applies only where at least 4 were wanted.
    return std::min(wanted, std::max(4, static_cast<int>(std::ceil(needed))));
}

MeshGeometry box_shape(const Vec3& size) {
    MeshGeometry box;
    const Vec3 half = size * 0.5;
    for (int axis = 0; axis < 3; ++axis) {
        for (const double side : {1.0, -1.0}) {
            // Every side face stands upright, seen from outside.
            Vec3 out(0), up(0);
            out[axis] = side;
            // For the top and bottom, y points along `out` and the cross product below would
            // vanish, so z serves as their upward direction.
            up[axis == 1 ? 2 : 1] = axis == 1 ? -side : 1;
            const Vec3 right = glm::cross(up, out);
            // Top left, bottom left, bottom right, top right, to match `SQUARE`. Each face gets
            // four vertices of its own, 24 in all, since the normals differ at the edges.
            const Vec3 corners[4] = {(out - right + up) * half, (out - right - up) * half, (out + right - up) * half,
                                     (out + right + up) * half};
            add_face(box, corners, SQUARE);
        }
    }
    return finished(std::move(box));
}

MeshGeometry prism_shape(const Vec3& size) {
    MeshGeometry prism;
    const Vec3 h = size * 0.5;
    // Index 0 is the end at +z, index 1 the one at -z; the ridge runs between them above x = 0.
    const Vec3 left[2] = {{-h.x, -h.y, h.z}, {-h.x, -h.y, -h.z}}, right[2] = {{h.x, -h.y, h.z}, {h.x, -h.y, -h.z}};
    const Vec3 top[2] = {{0, h.y, h.z}, {0, h.y, -h.z}};
    constexpr Vec2 corner[3] = {{0.5, 0}, {0, 1}, {1, 1}};
    add_face(prism, std::array{top[0], left[0], right[0]}, corner);
    // Seen from behind, left and right change places, so their order is swapped to keep the face
    // counter-clockwise.
    add_face(prism, std::array{top[1], right[1], left[1]}, corner);
    add_face(prism, std::array{top[1], left[1], left[0], top[0]}, SQUARE);
    add_face(prism, std::array{top[0], right[0], right[1], top[1]}, SQUARE);
    add_face(prism, std::array{left[0], left[1], right[1], right[0]}, SQUARE);
    return finished(std::move(prism));
}

MeshGeometry cylinder_shape(double top_radius, double bottom_radius, double height, int segments) {
    MeshGeometry cylinder;
    // How far the side's normal tilts upwards: a cone from radius 1 to 0 over a height of 2 gives
    // 0.5, at right angles to its side. The lower limit avoids a division by 0 for a flat one.
    const double slope = (bottom_radius - top_radius) / std::max(height, 1e-9);
    for (const int row : {0, 1}) {
        const double radius = row == 0 ? top_radius : bottom_radius, y = row == 0 ? height / 2 : -height / 2;
        for (int i = 0; i <= segments; ++i) {
            const Vec2 at = around(i, segments);
            // The angle starts at +z and runs towards +x, which is counter-clockwise seen from
            // above.
            cylinder.vertices.push_back(mesh_vertex({at.y * radius, y, at.x * radius},
                                                    normalized(Vec3(at.y, slope, at.x)),
                                                    {static_cast<double>(i) / segments, row}));
        }
    }
    for (uint32_t i = 0; i < static_cast<uint32_t>(segments); ++i) {
        const uint32_t below = i + static_cast<uint32_t>(segments) + 1;
        // Where the top is a point, i and i + 1 fall together and this triangle would have no
        // area; the next line does the same for the bottom.
        if (top_radius > 0) cylinder.indices.insert(cylinder.indices.end(), {i, below, i + 1});
        if (bottom_radius > 0) cylinder.indices.insert(cylinder.indices.end(), {i + 1, below, below + 1});
    }
    for (const double side : {1.0, -1.0}) {
        const double radius = side > 0 ? top_radius : bottom_radius;
        // A pointed end has no lid.
        if (radius <= 0) continue;
        std::vector<Vec3> rim;
        std::vector<Vec2> uv;
        for (int i = 0; i < segments; ++i) {
            const Vec2 at = around(i, segments);
            // `side` mirrors the rim of the lower lid, so that it runs counter-clockwise seen from
            // below. The lids have vertices of their own because their normals differ from the
            // side's.
            rim.emplace_back(at.y * radius * side, side * height / 2, at.x * radius);
            uv.emplace_back(at.y * 0.5 + 0.5, at.x * 0.5 + 0.5);
        }
        add_face(cylinder, rim, uv);
    }
    return finished(std::move(cylinder));
}

MeshGeometry sphere_shape(double radius, double height, int segments, int rings) {
    MeshGeometry sphere;
    // With a single ring both rows would be poles, and `join_rows` would leave no triangles.
    rings = std::max(rings, 2);
    for (int row = 0; row <= rings; ++row) {
        const double angle = PI * row / rings;
        // The sine of PI is not exactly 0 in floating point, so the poles are set to 0 to bring
        // each into one point.
        const double y = std::cos(angle), out = row == 0 || row == rings ? 0 : std::sin(angle);
        for (int i = 0; i <= segments; ++i) {
            const Vec2 at = around(i, segments);
            // For a stretched sphere the normal is not the direction from the centre: each axis is
            // weighted by the other's radius. With radius 1 and height 4, halfway between pole and
            // equator it points along (2, 1), sideways and up, while the position lies along (1,
            // 2).
            const Vec3 normal(at.y * out * height / 2, y * radius, at.x * out * height / 2);
            sphere.vertices.push_back(
                mesh_vertex({at.y * out * radius, y * height / 2, at.x * out * radius}, normalized(normal),
                            {static_cast<double>(i) / segments, static_cast<double>(row) / rings}));
        }
    }
    join_rows(sphere, 0, rings + 1, segments, true, true);
    return finished(std::move(sphere));
}

MeshGeometry capsule_shape(double radius, double height, int segments) {
    // A sphere cut at its middle, with the halves pushed apart.
    const int quarter = std::max(segments / 4, 2);
    MeshGeometry capsule;
    // Not negative as long as the height is at least twice the radius, which `Mesh::capsule` sees
    // to.
    const double straight = height / 2 - radius;
    for (int row = 0; row < 2 * quarter + 2; ++row) {
        const bool upper = row <= quarter;
        // The rows `quarter` and `quarter` + 1 both lie at a right angle to the axis, one pushed
        // up and one down, and the band between them is the straight wall. With 16 segments there
        // are 10 rows, and the wall lies between rows 4 and 5.
        const double angle = PI / 2 * (upper ? row : row - 1) / quarter;
        const double y = std::cos(angle), out = row == 0 || row == 2 * quarter + 1 ? 0 : std::sin(angle);
        for (int i = 0; i <= segments; ++i) {
            const Vec2 at = around(i, segments);
            const Vec3 normal(at.y * out, y, at.x * out);
            const Vec3 position = normal * radius + Vec3(0, upper ? straight : -straight, 0);
            // v follows the height rather than the angle, so a texture runs evenly along the
            // straight wall.
            capsule.vertices.push_back(
                mesh_vertex(position, normal, {static_cast<double>(i) / segments, 0.5 - position.y / height}));
        }
    }
    join_rows(capsule, 0, 2 * quarter + 2, segments, true, true);
    return finished(std::move(capsule));
}

MeshGeometry torus_shape(double inner_radius, double outer_radius, int rings, int segments) {
    MeshGeometry torus;
    // The tube's centre line and its radius: 0.8 and 1 give 0.9 and 0.1. The absolute value keeps
    // the tube the right way out if the radii come swapped.
    const double middle = (inner_radius + outer_radius) / 2, thick = std::abs(outer_radius - inner_radius) / 2;
    for (int ring = 0; ring <= rings; ++ring) {
        const Vec2 at = around(ring, rings);
        for (int i = 0; i <= segments; ++i) {
            const Vec2 side = around(i, segments);
            // The first factor of `side` leads away from the axis, the second upwards, so the
            // tube's circle stands upright at each ring.
            const Vec3 normal(at.y * side.x, side.y, at.x * side.x);
            torus.vertices.push_back(
                mesh_vertex(Vec3(at.y, 0, at.x) * middle + normal * thick, normal,
                            {static_cast<double>(ring) / rings, static_cast<double>(i) / segments}));
        }
    }
    // Both directions close on themselves, so no row is a point and no triangle is left out.
    join_rows(torus, 0, rings + 1, segments, false, false);
    return finished(std::move(torus));
}

MeshGeometry quad_shape(double width, double height) {
    MeshGeometry quad;
    const double x = width / 2, y = height / 2;
    add_face(quad, std::array{Vec3(-x, y, 0), Vec3(-x, -y, 0), Vec3(x, -y, 0), Vec3(x, y, 0)}, SQUARE);
    return finished(std::move(quad));
}

MeshGeometry free_triangles(std::span<const Vec3> corners, bool flat) {
    MeshGeometry mesh;
    std::unordered_map<std::string, uint32_t> known;
    std::vector<Vec3> normals;
    // One or two corners left over at the end are ignored.
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        // Not made a unit vector: larger triangles weigh more.
        const Vec3 normal = glm::cross(corners[i + 1] - corners[i], corners[i + 2] - corners[i]);
        // A triangle without area has no direction to give to its corners.
        if (length(normal) == 0) continue;
        for (size_t k = i; k < i + 3; ++k) {
            const MeshVertex vertex = mesh_vertex(corners[k], flat ? normalized(normal) : Vec3(0), {});
            // The bytes before `u` are the position and the packed normal. Smooth corners carry a
            // zero normal here and join wherever their positions agree; flat ones join only if
            // their faces point the same way too.
            const std::string key(reinterpret_cast<const char*>(&vertex), offsetof(MeshVertex, u));
            const auto [at, is_new] = known.emplace(key, static_cast<uint32_t>(mesh.vertices.size()));
            // Both lists grow together, as one index serves for both.
            if (is_new) mesh.vertices.push_back(vertex), normals.emplace_back(0);
            normals[at->second] += normal;
            mesh.indices.push_back(at->second);
        }
    }
    // Smooth corners get the mean of the triangles around them, weighted by area; for flat ones
    // the sum keeps the direction of the face.
    for (size_t i = 0; i < normals.size(); ++i) set_normal(mesh.vertices[i], normalized(normals[i]));
    return finished(std::move(mesh));
}

MeshGeometry thinned(const MeshGeometry& full, double cell) {
    struct Cell {
        Vec3 position{0};
        int count = 0;
        // Indices into `result.vertices` and `normals`. Both faces of a thin wall may fall into
        // one cell, and a single normal for them would spoil the shading.
        std::vector<uint32_t> corners; // one for each side of an edge
    };
    // About 37 degrees.
    constexpr double SAME_SIDE = 0.8; // the cosine of the widest angle between the normals of one side
    MeshGeometry result;
    std::vector<Vec3> normals;
    std::unordered_map<uint64_t, Cell> cells;
    // For each old vertex, the new one that replaces it.
    std::vector<uint32_t> moved;
    moved.reserve(full.vertices.size());
    for (const MeshVertex& vertex : full.vertices) {
        const Vec3 at = position_of(vertex), normal = normal_of(vertex);
        // Twenty bits an axis, so three fit side by side in the key. The offset puts 0 in the
        // middle of the range: with cells of 0.5, x = 3 gives 6 + 524288. Beyond about 524288
        // cells from the origin the numbers wrap around.
        const auto part = [&](double x) { return static_cast<uint64_t>(to_int64(x / cell + (1 << 19)) & 0xfffff); };
        Cell& around = cells[part(at.x) | part(at.y) << 20 | part(at.z) << 40];
        around.position += at;
        ++around.count;
        const auto known = std::ranges::find_if(
            around.corners, [&](uint32_t corner) { return glm::dot(normal, normalized(normals[corner])) > SAME_SIDE; });
        if (known == around.corners.end()) {
            moved.push_back(static_cast<uint32_t>(normals.size()));
            around.corners.push_back(moved.back());
            normals.push_back(normal);
            // The first vertex of a side lends its colour and texture coordinates; only position
            // and normal are averaged.
            result.vertices.push_back(vertex);
        } else {
            moved.push_back(*known);
            normals[*known] += normal;
        }
    }
    for (const auto& [key, around] : cells) {
        for (const uint32_t corner : around.corners) {
            // The mean is taken over the whole cell, not over one side, so all its corners land on
            // the same point and edges stay closed.
            set_position(result.vertices[corner], around.position / static_cast<double>(around.count));
            set_normal(result.vertices[corner], normalized(normals[corner]));
        }
    }
    for (const auto& surface : full.surfaces) {
        std::vector<uint32_t> indices;
        for (uint32_t i = surface.first_index; i < surface.first_index + surface.index_count; i += 3) {
            const uint32_t a = moved[full.indices[i]], b = moved[full.indices[i + 1]], c = moved[full.indices[i + 2]];
            const Vec3 at = position_of(result.vertices[a]), b_at = position_of(result.vertices[b]),
                       c_at = position_of(result.vertices[c]);
            // Positions are compared, not indices: two corners of one cell have different indices
            // but the same place, and their triangle has shrunk to a line.
            if (at != b_at && b_at != c_at && at != c_at) indices.insert(indices.end(), {a, b, c});
        }
        // A surface that lost all its triangles is still added, which keeps the numbers of the
        // full mesh.
        add_surface(result, indices, surface.material);
    }
    return result;
}

MeshGeometry dot(const MeshGeometry& full, const Bounds& bounds) {
    const auto area = [&](uint32_t i) {
        const Vec3 a = position_of(full.vertices[full.indices[i]]);
        // Twice the area, which does no harm as only proportions count.
        return length(glm::cross(position_of(full.vertices[full.indices[i + 1]]) - a,
                                 position_of(full.vertices[full.indices[i + 2]]) - a));
    };
    // The largest surface speaks for all.
    const MeshGeometry::Surface* main = nullptr;
    // Below 0, so that even a surface without area can be chosen.
    double most = -1;
    for (const auto& surface : full.surfaces) {
        double sum = 0;
        for (uint32_t i = 0; i < surface.index_count; i += 3) sum += area(surface.first_index + i);
        if (sum > most) most = sum, main = &surface;
    }
    MeshGeometry result;
    // Without triangles the result has no surfaces at all.
    if (!main || main->index_count == 0) return result;

    double total = 0;
    std::array<double, 8> look{};
    for (uint32_t i = main->first_index; i < main->first_index + main->index_count; i += 3) {
        const MeshVertex& v = full.vertices[full.indices[i]];
        // The tiny addition keeps the total above 0 if no triangle has any area.
        const double weight = area(i) + 1e-30;
        // The first corner stands for its whole triangle. The half floats are unpacked first,
        // since their bits cannot be averaged.
        const double values[8] = {glm::unpackHalf1x16(v.r),        glm::unpackHalf1x16(v.g),
                                  glm::unpackHalf1x16(v.b),        1,
                                  static_cast<double>(v.metallic), static_cast<double>(v.roughness),
                                  static_cast<double>(v.emission), static_cast<double>(v.lit)};
        for (int k = 0; k < 8; ++k) look[k] += values[k] * weight;
        total += weight;
    }
    for (double& value : look) value /= total;

    // In this order, 0 to 2 are the positive ends of the axes and 3 to 5 the negative ones; the
    // indices below rely on it.
    constexpr Vec3 tips[6] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {-1, 0, 0}, {0, -1, 0}, {0, 0, -1}};
    for (const Vec3& tip : tips) {
        // A little less than the box: a shape seldom fills it.
        MeshVertex vertex = mesh_vertex(bounds.center() + tip * bounds.size() * 0.48, tip, {0.5, 0.5});
        vertex.r = glm::packHalf1x16(static_cast<float>(look[0]));
        vertex.g = glm::packHalf1x16(static_cast<float>(look[1]));
        vertex.b = glm::packHalf1x16(static_cast<float>(look[2]));
        vertex.metallic = static_cast<uint8_t>(look[4]), vertex.roughness = static_cast<uint8_t>(look[5]);
        // An average as well: if half the area is lit, this comes to about 127.
        vertex.emission = static_cast<uint8_t>(look[6]), vertex.lit = static_cast<uint8_t>(look[7]);
        result.vertices.push_back(vertex);
    }
    result.indices = {0, 1, 2, 1, 3, 2, 3, 4, 2, 4, 0, 2, 1, 0, 5, 3, 1, 5, 4, 3, 5, 0, 4, 5};
    // Eight triangles of three corners. The number is taken over rather than counted anew, so this
    // surface still answers to the one it stands for in the finer levels.
    result.surfaces = {{0, 24, main->material, main->number}};
    return result;
}

} // namespace kt
