/*
 * Reckons the light that falls on a point from lamps and surroundings, with boxes as the only
 * things that cast shadows, and multiplies it into the vertex colours of models. All walls and
 * lamps have to be added before hold is called, as what it writes into a mesh isn't reckoned
 * again. For each vertex, hold asks at, which adds the ambient light, lessened by _openness, to
 * the share of each lamp.
 */
#include "engine/render/still_light.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/gtc/packing.hpp>

#include "engine/render/mesh_shapes.h"
#include "engine/render/model_node.h"

namespace kt {

bool StillLight::is_solid(const Vec3& point) const {
    return std::ranges::any_of(_walls, [&](const Bounds& wall) { return wall.distance_to(point) == 0; });
}

glm::vec3 StillLight::at(const Vec3& point, const Vec3& normal) const {
    const glm::vec3 base = glm::vec3(to_linear(ambient)) * static_cast<float>(ambient_energy);
    glm::vec3 sum = base * static_cast<float>(_openness(point, normal));
    for (const Lamp& lamp : _lamps) sum += from(lamp, point, normal);
    return sum;
}

// Pictures that are laid on from three sides get coordinates from the side that a corner looks to.
static void lay_on(MeshVertex& vertex, double tiling) {
    // Uses the model's own space, so its transform doesn't change the tiling. A normal of (0, 1,
    // 0) takes x and z. When two parts are equally large, y wins over x, and z over both.
    const Vec3 at = position_of(vertex) * tiling, normal = glm::abs(normal_of(vertex));
    const Vec2 uv = normal.x > std::max(normal.y, normal.z) ? Vec2(at.z, at.y)
                    : normal.y > normal.z                   ? Vec2(at.x, at.z)
                                                            : Vec2(at.x, at.y);
    vertex.u = glm::packHalf1x16(static_cast<float>(uv.x)), vertex.v = glm::packHalf1x16(static_cast<float>(uv.y));
}

void StillLight::hold(Node3D& model, const glm::dmat4& place) const {
    const glm::dmat4 transform = place * model.local_transform();
    // A node with a material of its own is left as it is, but its children are still visited.
    if (auto* node = model.as<ModelNode>(); node && node->mesh && !node->material) {
        // Works on a copy that becomes a new mesh, so other nodes that share the old one keep it.
        MeshGeometry geometry = node->mesh->geometry();
        for (MeshVertex& vertex : geometry.vertices) {
            // Skips corners that take no light, among them those done by an earlier call, which
            // would otherwise be darkened or brightened twice.
            if (vertex.lit == 0) continue;
            const glm::vec3 light = at(Vec3(transform * glm::dvec4(position_of(vertex), 1)),
                                       turned_normal(glm::dmat3(transform), normal_of(vertex)));
            vertex.r = glm::packHalf1x16(glm::unpackHalf1x16(vertex.r) * light.r);
            vertex.g = glm::packHalf1x16(glm::unpackHalf1x16(vertex.g) * light.g);
            vertex.b = glm::packHalf1x16(glm::unpackHalf1x16(vertex.b) * light.b);
            vertex.lit = 0; // no lamp that changes shines on it
        }
        for (const auto& surface : geometry.surfaces) {
            // Each surface gets its own copy of the material, since the tiling is changed and the
            // original may be in use elsewhere.
            const MaterialRef held = std::make_shared<Material>();
            if (const Material* own = surface.material.get()) {
                *held = *own;
                held->tiling = 0;
                // Corners shared by triangles are laid on more than once, which is harmless: the
                // result depends on position and normal, not on the old coordinates.
                for (uint32_t i = 0; i < surface.index_count && own->tiling > 0; ++i)
                    lay_on(geometry.vertices[geometry.indices[surface.first_index + i]], own->tiling);
            }
            node->surfaces.resize(std::max(node->surfaces.size(), static_cast<size_t>(surface.number) + 1));
            node->surfaces[static_cast<size_t>(surface.number)] = held;
        }
        geometry.holds_light = true;
        node->mesh = Mesh::from_geometry(std::move(geometry));
    }
    for (const auto& child : model.children())
        if (auto* below = child->as<Node3D>()) hold(*below, transform);
}

// The same fading as that of lamps which shine on things that move.
glm::vec3 StillLight::from(const Lamp& lamp, const Vec3& point, const Vec3& normal) const {
    // The tube reaches half its length to either side, so its ends may be in range when its middle
    // isn't.
    if (distance(lamp.at, point) > lamp.range + length(lamp.along)) return glm::vec3(0);
    constexpr double BALL = 0.35; // what makes the edge of a shadow soft
    constexpr Vec3 ON_BALL[] = {{1, 1, 1}, {-1, 1, -1}, {1, -1, -1}, {-1, -1, 1}};
    const bool tube = lamp.along != Vec3(0);
    // One sample for each unit of the half length, within 4 and 12. A half length of 6 gives 6
    // samples, from -5/6 to 5/6 of it, each in the middle of its piece. The ball has exactly 4.
    const int count = tube ? std::clamp(static_cast<int>(length(lamp.along)), 4, 12) : 4;
    double sum = 0;
    for (int i = 0; i < count; ++i) {
        const Vec3 from = lamp.at + (tube ? lamp.along * ((i + 0.5) * 2 / count - 1) : ON_BALL[i] * BALL);
        const Vec3 way = from - point;
        const double away = length(way), share = away / lamp.range, across = glm::dot(way, normal) / away;
        if (share >= 1 || across <= 0) continue;
        // Falls smoothly to nothing at the range. At half the range, facing the lamp, 0.75 squared
        // leaves 0.5625.
        double strength = (1 - share * share) * (1 - share * share) * across;
        if (lamp.axis != Vec3(0)) {
            const double edge = std::cos(radians(lamp.cone));
            // Full strength is reached a third of the way from the edge's cosine to 1. For a cone
            // of 45 degrees that is at about 36 degrees.
            strength *= clamp01((glm::dot(way, -normalized(lamp.axis)) / away - edge) / (1 - edge) * 3);
        }
        // Too faint to see, so the costly test against every wall is spared.
        if (strength <= 0.001) continue;
        const bool free =
            std::ranges::none_of(_walls, [&](const Bounds& wall) { return wall.free_share(point, way) < 1; });
        if (free) sum += strength;
    }
    // The mean over all samples: if walls hide some of them, the point lies in the soft edge of a
    // shadow.
    return glm::vec3(to_linear(lamp.color)) * static_cast<float>(lamp.energy * sum / count);
}

// The share of the half-space above a surface that is free; near walls count in full.
double StillLight::_openness(const Vec3& point, const Vec3& normal) const {
    std::vector<const Bounds*> near;
    // Rays reach no farther than gloom, so walls beyond it can't matter.
    for (const Bounds& wall : _walls)
        if (wall.distance_to(point) < gloom) near.push_back(&wall);
    if (near.empty()) return 1;

    constexpr int RAYS = 40;
    constexpr double GOLDEN = 2.399963229728653; // an angle that never lines up
    // The normal must have length 1, or the rays would be bent and of uneven length.
    const Vec3 x = any_perpendicular(normal), y = glm::cross(normal, x);
    double sum = 0;
    for (int i = 0; i < RAYS; ++i) {
        // Spread so that each ray stands for the same share of the light.
        const double out = std::sqrt((i + 0.5) / RAYS), turn = i * GOLDEN;
        const Vec3 way =
            x * (std::cos(turn) * out) + y * (std::sin(turn) * out) + normal * std::sqrt(std::max(1 - out * out, 0.0));
        double free = 1;
        // The nearest wall decides. One that cuts a ray at half its length leaves 0.5 of that
        // ray's light.
        for (const Bounds* wall : near) free = std::min(free, wall->free_share(point, way * gloom));
        sum += free;
    }
    return sum / RAYS;
}

} // namespace kt
