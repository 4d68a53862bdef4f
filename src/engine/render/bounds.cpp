/*
 * Grows boxes around points, other boxes and whole node trees, and tells how far a way runs before
 * it meets a box. `model_bounds` walks a subtree and multiplies the local transforms on its way
 * down, so it needs no global transforms.
 */
#include "engine/render/bounds.h"

#include <glm/common.hpp>

#include "engine/render/model_node.h"

namespace kt {

namespace {

void add_models(const Node& node, const glm::dmat4& transform, Bounds& to) {
    if (const auto* model = node.as<ModelNode>(); model && model->mesh)
        to.add(model->mesh->bounds().transformed(transform));
    for (const auto& child : node.children()) {
        // A child without a place in space hands the transform of its parent on to its own
        // children.
        const auto* placed = child->as<Node3D>();
        add_models(*child, placed ? transform * placed->local_transform() : transform, to);
    }
}

} // namespace

void Bounds::add(const Vec3& point) {
    min = glm::min(min, point);
    max = glm::max(max, point);
}

void Bounds::add(const Bounds& other) {
    // The corners of an empty box are the extreme numbers, and adding them would make the box
    // endless.
    if (other.empty()) return;
    add(other.min);
    add(other.max);
}

double Bounds::free_share(const Vec3& from, const Vec3& way) const {
    double enters = 0, leaves = 1;
    for (int i = 0; i < 3; ++i) {
        if (std::abs(way[i]) < 1e-9) {
            if (from[i] <= min[i] || from[i] >= max[i]) return 1;
            continue;
        }
        // Where the way crosses the two planes of this axis. From 0 along 10, a box from 4 to 6
        // gives 0.4 and 0.6. The way is inside while it is between the planes on all three axes; a
        // start inside gives 0.
        const double a = (min[i] - from[i]) / way[i], b = (max[i] - from[i]) / way[i];
        enters = std::max(enters, std::min(a, b));
        leaves = std::min(leaves, std::max(a, b));
        if (enters >= leaves) return 1;
    }
    return enters;
}

Bounds Bounds::transformed(const glm::dmat4& transform) const {
    if (empty()) return {};
    const Vec3 half = size() * 0.5, middle = Vec3(transform * glm::dvec4(center(), 1));
    // Absolute values add up what each turned axis reaches, so no corner sticks out. A square of
    // half size 1 turned by 45 degrees reaches about 1.41.
    const Vec3 reach = glm::abs(Vec3(transform[0])) * half.x + glm::abs(Vec3(transform[1])) * half.y +
                       glm::abs(Vec3(transform[2])) * half.z;
    return {middle - reach, middle + reach};
}

Bounds model_bounds(const Node& root) {
    Bounds bounds;
    add_models(root, glm::dmat4(1), bounds);
    return bounds;
}

} // namespace kt
