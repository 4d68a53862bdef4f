/*
 * Flattens a tree of nodes into triangles, then reduces triangles to boxes per floor cell. The
 * first step carries the product of the transforms down the tree; the second samples points on
 * each face, so large faces reach all the cells they cross and not just those of their corners.
 */
#include "screen/station/ship_faces.h"

#include <algorithm>
#include <map>

#include "engine/render/mesh_shapes.h"
#include "engine/render/model_node.h"

namespace kt {

static void add_faces(const Node& node, const glm::dmat4& above, std::vector<Face>& faces) {
    const auto* placed = node.as<Node3D>();
    // A hidden node takes its whole subtree with it.
    if (placed && !placed->visible()) return;
    const glm::dmat4 transform = placed ? above * placed->local_transform() : above;
    if (const auto* model = node.as<ModelNode>(); model && model->mesh && model->casts_shadow) {
        const MeshGeometry& geometry = model->mesh->geometry(1);
        const auto corner = [&](size_t index) {
            return Vec3(transform * glm::dvec4(position_of(geometry.vertices[geometry.indices[index]]), 1));
        };
        for (size_t i = 0; i + 2 < geometry.indices.size(); i += 3)
            faces.push_back({corner(i), corner(i + 1), corner(i + 2)});
    }
    for (const auto& child : node.children()) add_faces(*child, transform, faces);
}

std::vector<Face> model_faces(const Node& model) {
    std::vector<Face> faces;
    add_faces(model, glm::dmat4(1), faces);
    return faces;
}

std::vector<Bounds> boxes_around(const std::vector<Face>& faces, const Vec2& cell, double below) {
    constexpr double STEP = 0.5; // between the points that are looked at
    std::map<std::pair<int, int>, Bounds> cells;
    for (const auto& [a, b, c] : faces) {
        // A longest side of 1.2 from `a` gives ceil(2.4) = 3 rows, 0.4 apart. Both ends are
        // included, so the corners count too. The lower limits of 1 prevent a division by zero
        // where corners coincide.
        const double rows = std::ceil(std::max(length(b - a), length(c - a)) / STEP);
        for (double row = 0; row <= rows; ++row) {
            const Vec3 from = lerp(a, b, row / std::max(rows, 1.0)), to = lerp(a, c, row / std::max(rows, 1.0));
            const double steps = std::max(std::ceil(length(to - from) / STEP), 1.0);
            for (double step = 0; step <= steps; ++step) {
                const Vec3 at = lerp(from, to, step / steps);
                // floor keeps the cells on both sides of 0 apart: with a cell of 1, -0.3 falls
                // into -1 and 0.3 into 0. A cell without points gets no box.
                if (at.y < below) cells[{to_int(std::floor(at.x / cell.x)), to_int(std::floor(at.z / cell.y))}].add(at);
            }
        }
    }
    std::vector<Bounds> boxes;
    for (const auto& [place, box] : cells) boxes.push_back(box);
    return boxes;
}

} // namespace kt
