#pragma once

#include <compare>
#include <cstdint>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <vector>

#include "engine/render/material.h"
#include "engine/render/mesh.h"

namespace kt {

class Light;
class ModelNode;
class Particles;
class World3D;
struct Eye;

// What a copy of a mesh brings along: its transform relative to the eye, its colour, the lamps near it.
struct MeshCopy {
    static constexpr int LAMPS = 8;
    static constexpr uint8_t NO_LAMP = 255;

    float rows[3][4];
    glm::vec4 tint;
    // Metallic, roughness, emission, lit. Lit below 0 leaves all to the corners; with 2 more their colours don't count.
    // Where the mesh holds its light: what shines from the one lamp there that may change.
    glm::vec4 look;
    uint8_t lamps[LAMPS]; // numbers in the list of lights; `NO_LAMP` fills the rest
};

// Copies of one surface, drawn in one call.
struct MeshBatch {
    // What the copies have in common. What takes longest to change between two batches comes first.
    struct Look {
        const SurfaceShader* shader = nullptr; // null stands for one of the renderer's own shaders
        bool is_plain = false; // it shows its colours as they are, whatever shines on it
        bool holds_light = false;
        bool has_mirror = false;
        bool has_lamps = false;
        bool has_pictures = false;
        bool mirrored = false; // its corners run clockwise, seen from outside
        Faces faces = Faces::FRONT;
        Blend blend = Blend::NONE;
        const Material* material = nullptr; // null where the copies bring their looks along
        const Mesh* mesh = nullptr;
        int level = 0;
        size_t surface = 0;
        auto operator<=>(const Look&) const = default;
    };
    Look look;
    double depth = 0;
    uint32_t first = 0, count = 1;
};

// The lights of a picture as the shaders read them. Lamps are point and spot lights.
struct PlanLights {
    std::vector<glm::vec3> sun_way, sun_color; // the way to each sun, and its colour; the one made first leads
    std::vector<glm::vec4> lamp_at; // the place of each lamp relative to the eye, and 1 / its range
    std::vector<glm::vec4> lamp_color; // its colour and, for a spot, 1 / (1 - cosine of its edge)
    std::vector<glm::vec4> lamp_cone; // a spot's axis and the cosine of its edge; -2 shines all around
    std::vector<const Light*> shadows; // the lamps that throw shadows; they are the first in the lists
};

// What of a world is in a picture, and how it is drawn in as few calls as there are kinds of things in view. Needs no
// graphics card. One plan serves picture after picture, so that nothing is allocated for them.
class DrawPlan {
public:
    int most_lamps = MeshCopy::LAMPS; // that a mesh is lit by

    void make(const World3D& world, const Eye& eye);
    // Plans what a spot light's shadows come from: solid models only, without lights.
    void make_shadows(const World3D& world, const Eye& spot);

    const std::vector<MeshBatch>& solid() const { return _solid; }
    const std::vector<MeshBatch>& clear() const { return _clear; } // what light goes through, farthest first
    const std::vector<MeshCopy>& copies() const { return _copies; }
    const PlanLights& lights() const { return _lights; }
    int objects() const { return _objects; }

private:
    struct NearLamp {
        Vec3 at;
        double range, strength;
        Vec3 axis; // of a spot; zero shines all around
        double edge; // radians from there to a spot's edge
        bool shines_on(const Vec3& way, double radius) const;
    };

    void _begin(const Eye& eye);
    void _finish();
    void _find_lights(const World3D& world);
    void _add(const ModelNode& node);
    void _add(const Particles& cloud);
    void _add(const Material* material, MeshBatch batch);
    glm::vec3 _changing_light(const Vec3& center) const;
    void _pick_lamps(const ModelNode& node, const Vec3& center, double radius, MeshCopy& copy) const;

    const Eye* _eye = nullptr;
    std::vector<MeshBatch> _solid, _clear;
    std::vector<MeshCopy> _found, _copies; // the copies as they were found, and in the order of drawing
    PlanLights _lights;
    std::vector<const Light*> _suns, _lamps;
    std::vector<NearLamp> _near;
    int _objects = 0;
};

} // namespace kt
