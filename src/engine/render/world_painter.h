#pragma once

#include <cstdint>
#include <glm/mat4x4.hpp>
#include <memory>
#include <vector>

#include "engine/render/gl_program.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

namespace kt {

class Camera;
class GpuStore;
class Light;
class ModelNode;
class Particles;
class World3D;
struct Environment;
struct RenderStats;

// What a copy of a mesh brings along: its transform relative to the eye, its colour, the lights near it.
struct MeshCopy {
    float rows[3][4];
    glm::vec4 tint;
    glm::vec4 look; // metallic, roughness, emission, lit; lit below 0 leaves all to the corners
    uint8_t lights[8];
};

// A camera's picture reduced to numbers. Everything is relative to the eye; the axes are the world's.
struct Eye {
    Eye(const Camera& camera, int width, int height);

    // Whether a ball may be in the picture.
    bool sees(const Vec3& center, double radius) const;
    // Its radius on the picture, in pixels.
    double pixels(const Vec3& center, double radius) const;
    // Depth runs from 1 at the near plane towards 0: single floats are finest there, where things are far apart.
    glm::mat4 to_clip() const;

    Vec3 position, right, up, back;
    Vec2 half; // extent at distance 1
    double near_plane, far_plane;
    int width, height;
};

// Draws the meshes, particles and lights of a world: in as few calls as there are kinds of things in view.
class WorldPainter {
public:
    WorldPainter(GpuStore& store, RenderStats& stats, bool log_depth, bool software);
    ~WorldPainter();

    // Finds what is in view. The two drawing steps follow; the sky belongs between them.
    void prepare(World3D& world, const Eye& eye);
    void draw_solid() { _draw(_solid); }
    void draw_clear() { _draw(_clear); }

private:
    // One mesh surface that waits to be drawn, with `count` copies from `first` on.
    struct Item {
        uint64_t key;
        const Mesh* mesh;
        const Material* material; // null for a plain one: all of it is in the copies
        uint32_t first, count;
        uint8_t level, surface;
        uint8_t program; // below `KINDS`; custom shaders come after
        Blend blend;
        Faces faces;
    };
    struct NearLight {
        Vec3 at;
        double range, strength;
    };
    enum Kind : uint8_t { PLAIN = 0, POINT_LIGHTS = 1, DETAIL = 2, KINDS = 4 };

    void _find_lights(World3D& world);
    void _add(const ModelNode& node);
    void _add(const Particles& cloud);
    void _add_surfaces(const Mesh& mesh, int level, const ModelNode* node, const Material* material, uint32_t first,
                       uint32_t count, double depth);
    void _pick_lights(const Vec3& center, double radius, uint8_t (&lights)[8]) const;
    void _draw(std::vector<Item>& items);
    void _draw_batch(const Item& item, uint32_t first, uint32_t count);
    GlProgram& _use(const Item& item);

    GpuStore& _store;
    RenderStats& _stats;
    const bool _software;
    std::vector<std::unique_ptr<GlProgram>> _programs;
    uint32_t _copy_buffer = 0;

    // Of the picture being drawn; kept between pictures so that nothing is allocated.
    const Eye* _eye = nullptr;
    const Environment* _environment = nullptr;
    uint64_t _stamp = 0;
    std::vector<Item> _solid, _clear;
    std::vector<MeshCopy> _copies, _sorted;
    std::vector<const Light*> _points;
    std::vector<NearLight> _near;
    std::vector<glm::vec4> _light_at, _light_color, _light_cone;
    std::vector<glm::vec3> _sun_way, _sun_color;
    int _unflushed = 0; // triangles
};

} // namespace kt
