/*
 * Makes the models of a raid from the mesh generator's ships, stations, moons and glowing spheres.
 * The caller owns what it gets. A pylon and a drone are both an orb of the given size and color.
 */
#include "raids/raid_models.h"

#include "sim/mesh_gen.h"

namespace kt {

RaidModels::Model RaidModels::fitted(Model model, double) { return model; }
RaidModels::Model RaidModels::hull(HullRef hull, double r, const Color&) {
    return fitted(MeshGen::ship_model(hull), r);
}
RaidModels::Model RaidModels::station(double r, const Color&) { return fitted(MeshGen::station_model(), r); }
RaidModels::Model RaidModels::orb(double r, const Color& color, double energy) {
    auto root = std::make_unique<Node3D>();
    // The sphere hangs under a plain root, so the orb can be moved as one node like the other
    // models.
    MeshGen::part(*root, MeshGen::sphere(r), Vec3(0), Vec3(0), MeshGen::glow(color, energy));
    return root;
}
RaidModels::Model RaidModels::pylon(double r, const Color& color) { return orb(r, color); }
RaidModels::Model RaidModels::bastion(double r, uint32_t seed, const Color& base) {
    return MeshGen::moon_model(r, seed, base);
}
RaidModels::Model RaidModels::drone(double r, const Color& color) { return orb(r, color); }

} // namespace kt
