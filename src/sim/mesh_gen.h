#pragma once

#include <memory>
#include <string_view>

#include "data/rows.h"
#include "engine/render/model_node.h"
#include "sim/ship_state.h"

namespace kt {

// Marks on finished models (`Node3D::marked`) by which others find their moving parts.
struct ModelMeta {
    static constexpr std::string_view ENGINES = "engines"; // glows that ships stretch with their speed
    static constexpr std::string_view PLUME = "plume"; // glows that came from a model file
    static constexpr std::string_view RING = "ring"; // turns slowly about its y axis
};

// Makes every 3D model: from its model file where the assets hold one, else from boxes, cylinders and spheres. Noses
// point along -z. Every call gives a model of its own.
//
// Sources by theme: mesh_gen (building blocks), mesh_gen_rocks, mesh_gen_files (models from files), mesh_gen_hulls,
// mesh_gen_drones, mesh_gen_places (stations, gates, containers, wrecks), mesh_gen_planets (moons and stars, too).
class MeshGen {
public:
    using Model = std::unique_ptr<Node3D>;

    // ---- building blocks; rotations in degrees
    static ModelNode& part(Node& root, MeshRef mesh, const Vec3& position, const Vec3& rotation, MaterialRef material,
                           const Vec3& scale = Vec3(1));
    static MeshRef box(double x, double y, double z);
    static MeshRef cyl(double top_radius, double bottom_radius, double height, int segments = 12);
    static MeshRef prism(double x, double y, double z); // its apex at +y
    static MeshRef sphere(double radius, int segments = 12);
    static MaterialRef mat(const Color& color, double metallic = 0.6, double roughness = 0.4);
    static MaterialRef glow(const Color& color, double energy = 3);

    // ---- rocks; the same seed gives the same one
    static MeshRef rock_mesh(double radius, uint32_t seed);
    static MeshRef shared_rock(uint32_t seed); // one of a few of radius 1: drawn together where many drift about
    static MeshRef asteroid_mesh(uint32_t seed); // about radius 1, from a model file; null when there are none
    static MaterialRef stone(const Color& color, double size = 1); // with the grain of a rock of this radius

    // "assets/models/<name>.glb", its engines marked; null when there is no such file.
    static Model load_glb(std::string_view name);
    static Model load_place(std::string_view name); // the same with its ring marked: its part "Ring", or all of it
    static void forget_files(); // call it when the assets have changed

    // ---- whole models
    static Model ship_model(HullRef hull);
    static Model station_model();
    static Model gate_model();
    static Model container_model();
    static Model drone_model(DroneRef drone, ShipFaction owner = ShipFaction::PLAYER);
    static Model wreck_model();
    static constexpr Color PLANET_COLORS[] = {{0.55, 0.42, 0.3}, {0.25, 0.4, 0.65}, {0.75, 0.55, 0.35},
                                              {0.6, 0.65, 0.7},  {0.4, 0.5, 0.3},   {0.7, 0.35, 0.25},
                                              {0.5, 0.45, 0.65}};
    static Model planet_model(double radius, uint32_t seed, const Color& base); // of the kind with the nearest colour
    static Model moon_model(double radius, uint32_t seed, const Color& base); // bare rock without air
    static Model star_model(double radius, const Color& color);
};

} // namespace kt
