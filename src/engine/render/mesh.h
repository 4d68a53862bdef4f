#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/render/bounds.h"
#include "engine/render/material.h"

namespace kt {

class Mesh;
using MeshRef = std::shared_ptr<const Mesh>;

// One building block of a model.
struct MeshPart {
    MeshRef mesh;
    Vec3 position{0};
    Vec3 rotation{0}; // degrees: about z first, then x, then y
    MaterialRef material;
    Vec3 scale{1};
};

// What the renderer sends to the graphics card.
struct MeshVertex {
    float x, y, z;
    uint32_t normal; // three signed numbers of ten bits
    uint16_t u, v; // half floats, as are the colours
    uint16_t r, g, b, a;
    uint8_t metallic, roughness, emission, lit;
};

// The triangles of a mesh at one level of detail.
struct MeshGeometry {
    struct Surface {
        uint32_t first_index = 0, index_count = 0;
        MaterialRef material; // null where the vertices carry it
        int number = 0; // the same at every level of detail
    };
    std::vector<MeshVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Surface> surfaces;
    // The colours of its corners are the light that falls there, reckoned beforehand. It has one level of detail.
    bool holds_light = false;

    int triangles() const { return static_cast<int>(indices.size() / 3); }
};

// A shape, described rather than drawn: its triangles are made when somebody needs them, as many as its size on the
// screen is worth. Shapes never change and are shared; asking twice for the same shape gives the same mesh.
//
// All shapes are centred on their origin.
class Mesh {
public:
    static MeshRef box(double x, double y, double z);
    static MeshRef prism(double x, double y, double z); // its base at -y, its apex centred at +y
    // Closed at both ends; a cone where one radius is 0.
    static MeshRef cylinder(double top_radius, double bottom_radius, double height, int segments = 12);
    static MeshRef sphere(double radius, int segments = 12, int rings = 6, double height = 0); // height 0 gives a ball
    static MeshRef capsule(double radius, double height, int segments = 16); // `height` with its caps
    static MeshRef torus(double inner_radius, double outer_radius, int rings = 64, int segments = 12); // lies flat
    static MeshRef quad(double width = 2, double height = 2); // in the plane z = 0, seen from +z
    // Three corners a triangle, counter-clockwise seen from outside. Smooth where corners meet, unless `flat`.
    static MeshRef triangles(std::span<const Vec3> corners, bool flat = false);
    // The triangles of `shape`, each corner moved; the same corner must always give the same result.
    static MeshRef displaced(const Mesh& shape, const std::function<Vec3(const Vec3&)>& move);

    // Many parts as one mesh, drawn at once. Everything that doesn't move by itself belongs into it.
    static MeshRef merged(std::vector<MeshPart> parts);
    // Finished triangles, as model files have them. Surfaces keep their materials.
    static MeshRef from_geometry(MeshGeometry geometry);
    // The same mesh with the middle of its box at the origin.
    static MeshRef centered(const MeshRef& mesh);

    const Bounds& bounds() const { return _bounds; }
    double reach() const { return _reach; } // the radius of the ball around `bounds().center()` that holds all

    // 0 is the full mesh, 1 and 2 are coarser, 3 is a dot of 8 triangles.
    static constexpr int LEVELS = 4;
    const MeshGeometry& geometry(int level = 0) const;
    // The level that suits a radius on the screen, in pixels.
    int level_for(double pixels) const {
        return pixels > 80 || holds_light() ? 0 : pixels > 20 ? 1 : pixels > 5 ? 2 : 3;
    }
    bool holds_light() const { return _holds_light; }

    ~Mesh();
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    // For the renderer alone.
    struct Gpu {
        uint32_t vertex_array = 0, vertices = 0, indices = 0, renderer = 0;
    };
    mutable Gpu gpu[LEVELS];

private:
    enum class Kind { BOX, PRISM, CYLINDER, SPHERE, CAPSULE, TORUS, QUAD, FIXED, MERGED };
    struct Spec {
        Kind kind = Kind::FIXED;
        double a = 0, b = 0, c = 0;
        int segments = 0, rings = 0;
    };

    explicit Mesh(const Spec& spec) : _spec(spec) {}
    static MeshRef _shared(const Spec& spec);
    static std::shared_ptr<Mesh> _finished(std::unique_ptr<Mesh> mesh);
    MeshGeometry _build(int level) const;
    MeshGeometry _shape(double pixels) const;
    MeshGeometry _parts_at(int level) const;

    static std::unordered_map<std::string, std::weak_ptr<const Mesh>>& _shapes();
    static std::string _key(const Spec& spec);

    Spec _spec;
    std::vector<MeshPart> _parts;
    Bounds _bounds;
    double _reach = 0;
    bool _holds_light = false;
    mutable std::unique_ptr<MeshGeometry> _levels[LEVELS];
};

} // namespace kt
