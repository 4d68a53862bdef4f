/*
 * Draws a model into a square picture on the processor alone. The node tree is first flattened
 * into a list of corners, three to a triangle, already turned and lit. These are then measured,
 * scaled to fit and painted triangle by triangle onto a grid finer than the picture, where the
 * nearest surface wins each dot. Only when all triangles are in are the dots averaged into pixels,
 * with the uncovered share becoming transparency.
 */
#include "assets/hulls/painter.h"

#include <glm/gtc/packing.hpp>
#include <glm/matrix.hpp>

#include "engine/render/mesh_shapes.h"
#include "engine/render/model_node.h"

namespace kt {

namespace {

constexpr int FINE = 4; // dots across a pixel
constexpr double YAW = 147, PITCH = 38; // degrees by which the model is turned
constexpr double MARGIN = 0.02; // the share of the picture's width that stays clear on each side

struct Corner {
    Vec3 at; // x to the right, y up, z towards the eye
    Vec3 light; // what the eye gets from it
};
struct Dot {
    // Stands for a dot that no triangle has reached; covered() tests for this same value, so real
    // depths have to stay above it.
    double depth = -1e9;
    Vec3 light{0};
    bool covered() const { return depth > -1e9; }
};

// A bright sun over the left shoulder, a blue one from behind on the right, the sky, and an edge that shows the darkest
// hull before a dark window.
Vec3 reflected(const MeshVertex& vertex, const Vec3& normal, const Vec3& tint) {
    const Vec3 paint =
        tint * Vec3(glm::unpackHalf1x16(vertex.r), glm::unpackHalf1x16(vertex.g), glm::unpackHalf1x16(vertex.b));
    // Unlit paint skips the lamps. The cap keeps one very bright corner from flooding its triangle
    // when fill() blends the corners.
    if (!vertex.lit) return glm::min(paint, Vec3(1.2));
    static const Vec3 SUN = normalized({-0.45, 0.75, 0.6}), BACK = normalized({0.9, 0.25, -0.2});
    // The direction halfway between the sun and the eye, which looks along z: a surface facing
    // this way mirrors the sun into the eye.
    static const Vec3 BETWEEN = normalized(SUN + Vec3(0, 0, 1));
    const double sun = std::max(dot(normal, SUN), 0.0), back = std::max(dot(normal, BACK), 0.0);
    const double polish = 1 - vertex.roughness / 255.0;
    const Vec3 shine = Vec3(0.5 * polish * std::pow(std::max(dot(normal, BETWEEN), 0.0), 20));
    const Vec3 sky = glm::mix(Vec3(0.16, 0.18, 0.24), Vec3(0.5, 0.55, 0.65), 0.5 + 0.5 * normal.y);
    const double glow = vertex.emission / 255.0 * MAX_EMISSION;
    // Nothing where the surface faces the eye (normal.z = 1), full strength where it is seen
    // edge-on (normal.z = 0).
    const Vec3 edge = Vec3(0.16, 0.2, 0.26) * std::pow(1 - std::max(normal.z, 0.0), 3);
    return paint * (sky + Vec3(2.3, 2.2, 2.05) * sun + Vec3(0.5, 0.7, 1.0) * back + glow) + shine + edge;
}

// The transform already holds the placement of the node itself. For the root, paint_model passes
// only the turn, so the root's own placement is left out.
void collect(const Node& node, const glm::dmat4& transform, std::vector<Corner>& corners) {
    if (const auto* model = node.as<ModelNode>(); model && model->mesh) {
        const MeshGeometry& geometry = model->mesh->geometry();
        const glm::dmat3 axes(transform);
        for (const auto& surface : geometry.surfaces) {
            const auto number = static_cast<size_t>(surface.number);
            // A surface's own entry in the model comes first, then the material of the whole
            // model, then that of the mesh. A missing or null entry falls through to the next.
            const bool dressed = number < model->surfaces.size() && model->surfaces[number];
            const Material* material = dressed           ? model->surfaces[number].get()
                                       : model->material ? model->material.get()
                                                         : surface.material.get();
            // Blended surfaces are left out, since a dot keeps only its nearest light and they
            // would hide what lies behind them.
            if (material && material->blend != Blend::NONE) continue;
            const Vec3 tint = material ? Vec3(to_linear(material->color, material->energy)) : Vec3(1);
            for (uint32_t i = 0; i < surface.index_count; ++i) {
                const MeshVertex& vertex = geometry.vertices[geometry.indices[surface.first_index + i]];
                const Vec3 at(transform * glm::dvec4(position_of(vertex), 1));
                corners.push_back({at, reflected(vertex, turned_normal(axes, normal_of(vertex)), tint)});
            }
        }
    }
    for (const auto& child : node.children()) {
        // A child that has no place in space hands its parent's transform on to its own children.
        const auto* placed = child->as<Node3D>();
        collect(*child, placed ? transform * placed->local_transform() : transform, corners);
    }
}

class Painting {
public:
    explicit Painting(int pixels) : _pixels(pixels), _width(pixels * FINE) {
        _dots.resize(static_cast<size_t>(_width) * static_cast<size_t>(_width));
    }

    // Corners must already lie inside the grid, as paint_model's scaling puts them, because
    // nothing is clipped here.
    void fill(const Corner& a, const Corner& b, const Corner& c) {
        const double area = _side(a.at, b.at, c.at);
        // Twice the signed area, positive when the corners run counterclockwise. Dropping zero as
        // well keeps the divisions below sound.
        if (area <= 0) return; // turned away
        const Vec3 low = glm::min(a.at, glm::min(b.at, c.at)), high = glm::max(a.at, glm::max(b.at, c.at));
        // Only whole dots within the triangle's box are visited: from 3.2 to 6.7 these are 4, 5
        // and 6.
        const int left = static_cast<int>(std::ceil(low.x)), right = static_cast<int>(high.x);
        // The shares of the corners change evenly along a row.
        const double u_step = (b.at.y - c.at.y) / area, v_step = (c.at.y - a.at.y) / area;
        for (int y = static_cast<int>(std::ceil(low.y)); y <= high.y; ++y) {
            const Vec3 begin(left, y, 0);
            double u = _side(b.at, c.at, begin) / area, v = _side(c.at, a.at, begin) / area;
            for (int x = left; x <= right; ++x, u += u_step, v += v_step) {
                const double w = 1 - u - v;
                // A share of exactly 0 still counts, so triangles that meet along an edge leave no
                // gap there.
                if (u < 0 || v < 0 || w < 0) continue;
                const double depth = u * a.at.z + v * b.at.z + w * c.at.z;
                Dot& dot = _dots[_index(x, y)];
                if (depth > dot.depth) dot = {depth, u * a.light + v * b.light + w * c.light};
            }
        }
    }

    Image finish() const {
        Image image(_pixels, _pixels);
        // Dots count rows from the bottom and the image from the top: with 128 pixels, y = 0 goes
        // to row 127.
        for (int y = 0; y < _pixels; ++y)
            for (int x = 0; x < _pixels; ++x) image.set_pixel(x, _pixels - 1 - y, _pixel(x, y));
        return image;
    }

private:
    static double _side(const Vec3& a, const Vec3& b, const Vec3& at) {
        return (b.x - a.x) * (at.y - a.y) - (b.y - a.y) * (at.x - a.x);
    }
    size_t _index(int x, int y) const { return static_cast<size_t>(y * _width + x); }

    Color _pixel(int x, int y) const {
        Vec3 sum(0);
        int covered = 0;
        for (int i = 0; i < FINE * FINE; ++i) {
            const Dot& dot = _dots[_index(x * FINE + i % FINE, y * FINE + i / FINE)];
            if (!dot.covered()) continue;
            // Cut to 1 before averaging, so that one glaring dot can't outweigh the others of its
            // pixel.
            sum += glm::min(dot.light, Vec3(1));
            ++covered;
        }
        if (!covered) return {0, 0, 0, 0};
        // The colour is averaged over covered dots only, so outlines don't darken; coverage goes
        // into alpha, where 4 of 16 dots give 0.25. The power turns linear light into display
        // values.
        const Vec3 shown = glm::pow(sum / static_cast<double>(covered), Vec3(1 / 2.2));
        return {shown.r, shown.g, shown.b, static_cast<double>(covered) / (FINE * FINE)};
    }

    const int _pixels, _width;
    std::vector<Dot> _dots; // the lowest row first
};

} // namespace

Image paint_model(const Node& model, int pixels) {
    std::vector<Corner> corners;
    // The right-hand turn applies first: yaw, then pitch.
    collect(model, glm::mat4_cast(rotation_deg({PITCH, 0, 0}) * rotation_deg({0, YAW, 0})), corners);
    Bounds bounds;
    for (const Corner& corner : corners) bounds.add(corner.at);
    // For 128 pixels the grid is 512 dots wide and the model gets 491.52 of them, which leaves
    // 10.24 on each side.
    const double width = pixels * FINE, room = width * (1 - 2 * MARGIN);
    // The longer of width and height fills the room; 1e-9 keeps the division off zero for a model
    // without extent.
    const double scale = room / std::max({bounds.size().x, bounds.size().y, 1e-9});
    for (Corner& corner : corners) corner.at = (corner.at - bounds.center()) * scale + Vec3(width / 2, width / 2, 0);
    Painting painting(pixels);
    for (size_t i = 0; i + 2 < corners.size(); i += 3) painting.fill(corners[i], corners[i + 1], corners[i + 2]);
    return painting.finish();
}

} // namespace kt
