/*
 * Makes meshes from descriptions and works out their triangles at each level of detail. Plain
 * shapes are looked up by their measures, so equal requests share one living mesh; fixed and
 * merged meshes are always new. All of them pass through `_finished`, which measures the full
 * level, and `geometry` later builds a missing level through `_build`. Fixed triangles are thinned
 * out, plain shapes are made again with fewer segments, and merged meshes are put together again
 * from their parts. The bounds and reach must be known before any coarser level is built, as cell
 * sizes and pixel estimates come from them.
 */
#include "engine/render/mesh.h"

#include <glm/geometric.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/packing.hpp>
#include <glm/matrix.hpp>

#include "engine/base/text.h"
#include "engine/render/gpu_garbage.h"
#include "engine/render/mesh_shapes.h"

namespace kt {

namespace {

constexpr double PIXELS[Mesh::LEVELS] = {1e9, 80, 20, 5}; // the largest radius on the screen at each level

// A part that is drawn with its material in the vertices, in one go with all others like it.
bool is_baked(const Material* material) {
    // The vertices carry only colour, metallic, roughness, emission and lit. Anything that needs a
    // texture, a shader, blending or both faces has to keep a surface of its own.
    return material && material->blend == Blend::NONE && material->faces == Faces::FRONT && !material->faces_camera &&
           !material->texture && !material->normal_map && !material->shader;
}

void bake(std::span<MeshVertex> vertices, const Material& material) {
    const glm::vec4 color = to_linear(material.color, material.energy);
    for (MeshVertex& vertex : vertices) {
        vertex.r = glm::packHalf1x16(color.r), vertex.g = glm::packHalf1x16(color.g);
        // Alpha can be fixed at 1, because only materials without blending are baked.
        vertex.b = glm::packHalf1x16(color.b), vertex.a = glm::packHalf1x16(1);
        vertex.metallic = to_byte(material.metallic), vertex.roughness = to_byte(material.roughness);
        vertex.emission = to_byte(material.emission / MAX_EMISSION), vertex.lit = material.lit ? 255 : 0;
    }
}

glm::dmat4 transform_of(const MeshPart& part) {
    // A point goes through this from the right: scaled first, then turned, then moved.
    const glm::dmat4 placed =
        glm::translate(glm::dmat4(1), part.position) * glm::mat4_cast(rotation_deg(part.rotation));
    return glm::scale(placed, part.scale);
}

// Thins the part out where `cell` is above 0.
void append(MeshGeometry& to, MeshGeometry part, const glm::dmat4& transform, double cell, const MaterialRef& material,
            std::vector<uint32_t>& baked) {
    const glm::dmat3 axes(transform);
    // A scale such as (-1, 1, 1) turns triangles inside out. Swapping their last two corners below
    // puts the outside in front again.
    const bool mirrored = glm::determinant(axes) < 0;
    for (MeshVertex& vertex : part.vertices) {
        set_position(vertex, Vec3(transform * glm::dvec4(vertex.x, vertex.y, vertex.z, 1)));
        set_normal(vertex, turned_normal(axes, normal_of(vertex)));
    }
    // Thinned after the transform, so that `cell` is measured in units of the whole mesh, whatever
    // the scale of the part.
    if (cell > 0) part = thinned(part, cell);
    const auto first = static_cast<uint32_t>(to.vertices.size());
    to.vertices.insert(to.vertices.end(), part.vertices.begin(), part.vertices.end());
    const bool in_corners = is_baked(material.get());
    if (in_corners) bake(std::span(to.vertices).subspan(first), *material);
    for (const auto& surface : part.surfaces) {
        // A part's material overrides those of its surfaces. Null means that the vertices carry
        // the look, and such triangles gather in `baked` across all parts.
        const MaterialRef look = in_corners ? nullptr : material ? material : surface.material;
        std::vector<uint32_t> separate;
        std::vector<uint32_t>& indices = look ? separate : baked;
        for (uint32_t i = 0; i < surface.index_count; i += 3) {
            const uint32_t* corner = &part.indices[surface.first_index + i];
            indices.insert(indices.end(),
                           {first + corner[0], first + corner[mirrored ? 2 : 1], first + corner[mirrored ? 1 : 2]});
        }
        // Added even if thinning left it without triangles, so that the surfaces after it keep
        // their numbers.
        if (look) add_surface(to, separate, look);
    }
}

} // namespace

MeshRef Mesh::box(double x, double y, double z) { return _shared({Kind::BOX, x, y, z}); }
MeshRef Mesh::prism(double x, double y, double z) { return _shared({Kind::PRISM, x, y, z}); }
MeshRef Mesh::cylinder(double top_radius, double bottom_radius, double height, int segments) {
    return _shared({Kind::CYLINDER, top_radius, bottom_radius, height, std::max(segments, 3)});
}
MeshRef Mesh::sphere(double radius, int segments, int rings, double height) {
    // The height is settled before the key is made, so a radius of 1 with height 0 and one with
    // height 2 are the same mesh.
    return _shared(
        {Kind::SPHERE, radius, height > 0 ? height : radius * 2, 0, std::max(segments, 3), std::max(rings, 2)});
}
MeshRef Mesh::capsule(double radius, double height, int segments) {
    return _shared({Kind::CAPSULE, radius, std::max(height, radius * 2), 0, std::max(segments, 3)});
}
MeshRef Mesh::torus(double inner_radius, double outer_radius, int rings, int segments) {
    return _shared({Kind::TORUS, inner_radius, outer_radius, 0, std::max(segments, 3), std::max(rings, 3)});
}
MeshRef Mesh::quad(double width, double height) { return _shared({Kind::QUAD, width, height, 0}); }

MeshRef Mesh::triangles(std::span<const Vec3> corners, bool flat) {
    return from_geometry(free_triangles(corners, flat));
}

MeshRef Mesh::displaced(const Mesh& shape, const std::function<Vec3(const Vec3&)>& move) {
    const MeshGeometry& geometry = shape.geometry();
    std::vector<Vec3> corners;
    corners.reserve(geometry.indices.size());
    // `triangles` joins corners again where their positions are equal, so unequal results for one
    // corner would tear the surface. Materials and texture coordinates are not carried over.
    for (const uint32_t index : geometry.indices) corners.push_back(move(position_of(geometry.vertices[index])));
    return triangles(corners);
}

MeshRef Mesh::merged(std::vector<MeshPart> parts) {
    std::unique_ptr<Mesh> mesh(new Mesh({Kind::MERGED}));
    // The parts stay with the mesh, because `_parts_at` builds the coarser levels from them.
    mesh->_parts = std::move(parts);
    return _finished(std::move(mesh));
}

MeshRef Mesh::from_geometry(MeshGeometry geometry) {
    std::unique_ptr<Mesh> mesh(new Mesh({Kind::FIXED}));
    mesh->_holds_light = geometry.holds_light;
    // With level 0 in place, `_finished` has nothing to build and only measures it.
    mesh->_levels[0] = std::make_unique<MeshGeometry>(std::move(geometry));
    return _finished(std::move(mesh));
}

MeshRef Mesh::centered(const MeshRef& mesh) {
    const Vec3 middle = mesh->bounds().center();
    if (length(middle) < 0.01) return mesh;
    MeshGeometry geometry = mesh->geometry();
    for (MeshVertex& vertex : geometry.vertices) set_position(vertex, position_of(vertex) - middle);
    return from_geometry(std::move(geometry));
}

MeshRef Mesh::_shared(const Spec& spec) {
    // The map holds weak pointers and keeps no shape alive. If the lock fails, nobody holds the
    // shape any more, and a new one takes over the same entry.
    std::weak_ptr<const Mesh>& known = _shapes()[_key(spec)];
    if (MeshRef mesh = known.lock()) return mesh;
    const MeshRef mesh = _finished(std::unique_ptr<Mesh>(new Mesh(spec)));
    known = mesh;
    return mesh;
}

std::unordered_map<std::string, std::weak_ptr<const Mesh>>& Mesh::_shapes() {
    static auto& map = *new std::unordered_map<std::string, std::weak_ptr<const Mesh>>; // outlives static meshes
    return map;
}

std::string Mesh::_key(const Spec& spec) {
    // The exact bytes of a, b and c, which lie side by side in `Spec`. The colon further down
    // keeps 1 and 26 apart from 12 and 6.
    std::string key(reinterpret_cast<const char*>(&spec.a), 3 * sizeof(double));
    key += static_cast<char>(spec.kind);
    return key + std::to_string(spec.segments) + ":" + std::to_string(spec.rings);
}

Mesh::~Mesh() {
    if (_spec.kind != Kind::FIXED && _spec.kind != Kind::MERGED) {
        const auto known = _shapes().find(_key(_spec));
        // An entry that has not expired belongs to a living mesh of the same shape and must stay.
        if (known != _shapes().end() && known->second.expired()) _shapes().erase(known);
    }
    for (const Gpu& level : gpu) drop_gpu_mesh(level.renderer, level.vertex_array, level.vertices, level.indices);
}

std::shared_ptr<Mesh> Mesh::_finished(std::unique_ptr<Mesh> mesh) {
    std::unique_ptr<MeshGeometry>& full = mesh->_levels[0];
    // `_reach` is still 0 here; `_parts_at` reads it only above level 0.
    if (!full) full = std::make_unique<MeshGeometry>(mesh->_build(0));
    for (const MeshVertex& vertex : full->vertices) mesh->_bounds.add(position_of(vertex));
    // A second pass, since the centre is settled only when every vertex is in the bounds.
    for (const MeshVertex& vertex : full->vertices)
        mesh->_reach = std::max(mesh->_reach, distance(position_of(vertex), mesh->_bounds.center()));
    // The triangles of plain shapes are seldom needed on their own.
    if (mesh->_spec.kind != Kind::FIXED && mesh->_spec.kind != Kind::MERGED) full.reset();
    return mesh;
}

const MeshGeometry& Mesh::geometry(int level) const {
    auto& made = _levels[std::clamp(level, 0, LEVELS - 1)];
    // Kept once made, so the reference stays valid as long as the mesh lives.
    if (!made) made = std::make_unique<MeshGeometry>(_build(std::clamp(level, 0, LEVELS - 1)));
    return *made;
}

MeshGeometry Mesh::_build(int level) const {
    const bool fixed = _spec.kind == Kind::FIXED, merged = _spec.kind == Kind::MERGED;
    // The other shapes go on to `_shape` even at this level, where 5 pixels ask for at most 7
    // segments around a circle.
    if (level == 3 && (fixed || merged || _spec.kind == Kind::SPHERE)) return dot(geometry(2), _bounds);
    // At the largest size of each level, a cell of 0.08 is 6.4 of 80 pixels and one of 0.2 is 4 of
    // 20.
    if (fixed) return thinned(geometry(0), _reach * (level == 1 ? 0.08 : 0.2));
    return merged ? _parts_at(level) : _shape(PIXELS[level]);
}

MeshGeometry Mesh::_parts_at(int level) const {
    MeshGeometry result;
    std::vector<uint32_t> baked;
    for (const MeshPart& part : _parts) {
        if (!part.mesh) continue;
        const glm::dmat4 transform = transform_of(part);
        double pixels = PIXELS[0];
        if (level > 0) {
            const Vec3 size = glm::abs(part.scale) * part.mesh->bounds().size();
            // Half the part's diagonal against the reach of the whole: 0.3 in a mesh of reach 10
            // gives 2.4 pixels at level 1 and 0.6 at level 2, where it is left out.
            pixels = PIXELS[level] * length(size) / 2 / std::max(_reach, 1e-9);
            // Only baked parts may be left out. One with surfaces of its own would shift the
            // numbers of those after it, and they must agree between levels.
            if (pixels < 0.7 && is_baked(part.material.get())) continue; // nobody sees it at this size
        }
        const Mesh& mesh = *part.mesh;
        const bool fixed = mesh._spec.kind == Kind::FIXED, merged = mesh._spec.kind == Kind::MERGED;
        const double cell = fixed && level > 0 ? _reach * 1.2 / PIXELS[level] : 0; // a little more than a pixel
        append(result,
               fixed    ? mesh.geometry()
               : merged ? mesh.geometry(level)
                        : mesh._shape(pixels),
               transform, cell, part.material, baked);
    }
    // The common surface comes first, be it empty; the others follow in the order of their parts.
    MeshGeometry ordered;
    // The vertices keep their order, so the indices stay right while the surfaces are rearranged.
    ordered.vertices = std::move(result.vertices);
    // This makes the common surface number 0 at every level, even if all its parts were left out.
    add_surface(ordered, baked, nullptr);
    for (const auto& surface : result.surfaces) {
        const auto begin = result.indices.begin() + surface.first_index;
        add_surface(ordered, {begin, begin + surface.index_count}, surface.material);
    }
    return ordered;
}

MeshGeometry Mesh::_shape(double pixels) const {
    const Spec& s = _spec;
    switch (s.kind) {
    case Kind::BOX: return box_shape({s.a, s.b, s.c});
    case Kind::PRISM: return prism_shape({s.a, s.b, s.c});
    case Kind::CYLINDER: return cylinder_shape(s.a, s.b, s.c, enough_segments(s.segments, pixels));
    case Kind::SPHERE:
        // Rings cover half a circle from pole to pole, so they are judged as a whole circle and
        // halved again, rounding up: 6 rings at 5 pixels ask for 12, get 7 and end as 4.
        return sphere_shape(s.a, s.b, enough_segments(s.segments, pixels),
                            (enough_segments(s.rings * 2, pixels) + 1) / 2);
    case Kind::CAPSULE: return capsule_shape(s.a, s.b, enough_segments(s.segments, pixels));
    case Kind::TORUS: {
        // The tube's radius as a share of the outer one: from 0.8 to 1 it is 0.1, so a torus of 80
        // pixels has its tube divided as a circle of 8.
        const double share = (s.b - s.a) / 2 / std::max(s.b, 1e-9);
        return torus_shape(s.a, s.b, enough_segments(s.rings, pixels), enough_segments(s.segments, pixels * share));
    }
    case Kind::QUAD: return quad_shape(s.a, s.b);
    default: return {};
    }
}

} // namespace kt
