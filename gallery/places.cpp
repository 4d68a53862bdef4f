// Where ships go: stations, gates, wrecks, rocks and the small things around them.

#include "engine/base/random.h"
#include "gallery/in_space.h"
#include "game/structures.h"
#include "sim/asteroid.h"

namespace kt {

namespace {

// The model is taken by value and moved into the stage, so a caller has to build a new one for
// each view, even of the same station.
void draw_place(Gallery& gallery, const char* name, MeshGen::Model model, const Vec3& eye, const Vec3& at) {
    Node3D& stage = fresh_stage(gallery, 1600, 1000);
    stage.add_node(std::move(model));
    auto& camera = stage.add<Camera>();
    camera.set_position(eye);
    camera.look_at(at);
    save_stage(gallery, name);
}

void draw_drones(Gallery& gallery) {
    std::vector<Exhibit> drones;
    for (const DroneDef& drone : GameData::DRONES)
        drones.push_back({MeshGen::drone_model(drone), std::string(drone.name)});
    // This overload takes an id and a faction, where the loop above passes a whole definition.
    drones.push_back({MeshGen::drone_model("drone_light_1", ShipFaction::PIRATE), "A pirate's scout"});
    draw_sheet(gallery, "drones", std::move(drones), {.width = 360, .height = 280});
}

void draw_debris(Gallery& gallery) {
    std::vector<Exhibit> models;
    // Six wrecks and three containers make nine cells, which fill the 3 columns in three full
    // rows.
    for (int i = 0; i < 6; ++i) models.push_back({MeshGen::wreck_model(), "Wreck"});
    for (int i = 0; i < 3; ++i) models.push_back({MeshGen::container_model(), "Container"});
    draw_sheet(gallery, "wrecks", std::move(models), {.columns = 3, .width = 500, .height = 400});
}

// A miner at work.
void draw_belt(Gallery& gallery) {
    Node3D& stage = fresh_stage(gallery, 1600, 1000);
    // The fixed seed lays the belt out alike on each run. One more draw, or another order of
    // draws, would change the rocks that follow.
    Random random(3);
    for (uint32_t i = 0; i < 40; ++i) {
        // Angle and spread are polar coordinates round the origin: angle 0 with spread 90 gives x
        // = 90 and z = 0. The least spread of 90 keeps the rocks' centres away from the two ships
        // near the origin.
        const double size = random.range(12, 45), angle = random.range(0, TAU), spread = random.range(90, 900);
        auto& rock = stage.add<Asteroid>();
        // The remainder walks through the first four ores again and again, ten rocks for each, so
        // the table needs at least four rows.
        rock.setup(GameData::ORES.rows()[i % 4].id, size, i, 1000);
        rock.set_position({std::cos(angle) * spread, random.range(-120, 120), std::sin(angle) * spread});
    }
    // Only the first entry names its type, and the second is read as the same tuple. The turn is
    // in degrees.
    for (const auto& [hull, at, turn] :
         {std::tuple("quarry", Vec3(0, 0, 0), 215.0), {"finch", Vec3(30, 6, 24), 250.0}}) {
        // The cast is unchecked, so it holds only while ship models are Node3D nodes.
        auto& ship = static_cast<Node3D&>(stage.add_node(MeshGen::ship_model(hull)));
        ship.set_position(at);
        ship.set_rotation_deg({0, turn, 0});
    }
    auto& camera = stage.add<Camera>();
    camera.set_position({20, 14, 52});
    camera.look_at({4, 0, 0});
    save_stage(gallery, "belt");
}

// What a pilot sees who comes home.
void draw_harbour(Gallery& gallery) {
    const InSpace space(gallery, 1600, 900, "Halcyon", {-0.7, 0.35, 0.5});
    space.put(MeshGen::planet_model(6000, 77, MeshGen::PLANET_COLORS[1]), {9000, -1500, -14000});
    space.put(MeshGen::station_model(), {120, -10, -330}).set_rotation_deg({0, -20, 0});
    space.put(MeshGen::ship_model("pyre"), {0, 0, 0}).set_rotation_deg({4, -25, 0});
    space.put(MeshGen::ship_model("ember"), {-28, 8, -10}).set_rotation_deg({0, -30, 10});
    space.put(MeshGen::ship_model("ember"), {-16, -6, 18}).set_rotation_deg({0, -28, -8});
    space.put(MeshGen::ship_model("aviary"), {-70, -14, -170}).set_rotation_deg({0, -40, 0});
    space.put(MeshGen::ship_model("valerian"), {50, 14, -60}).set_rotation_deg({0, -30, 0});
    // The planet's centre is about 16,700 units from the origin, so the far plane has to lie well
    // beyond that, or the planet would be cut away.
    space.camera->far_plane = 1e6;
    space.camera->set_position({-30, 17, 50});
    space.camera->look_at({20, 4, -50});
    gallery.run(1); // the planet is painted beside all else
    save_stage(gallery, "harbour");
}

void draw_places(Gallery& gallery) {
    draw_place(gallery, "station", MeshGen::station_model(), {120, 70, 230}, {0, 12, 0});
    draw_place(gallery, "station_near", MeshGen::station_model(), {60, 5, 130}, {0, -12, 0});
    draw_place(gallery, "station_arm", MeshGen::station_model(), {150, 0, 10}, {90, -45, -50});
    draw_place(gallery, "gate", MeshGen::gate_model(), {110, 40, 190}, {0, 0, 0});
    draw_place(gallery, "outpost", Structures::model_for("outpost"), {50, 60, 130}, {0, 18, 0});
    draw_place(gallery, "citadel", Structures::model_for("citadel"), {110, 110, 300}, {0, 35, 0});
    draw_drones(gallery);
    draw_debris(gallery);
    draw_belt(gallery);
    draw_harbour(gallery);
}

const GalleryTopic PLACES("places", "stations, gates, rocks, wrecks and drones", draw_places);

} // namespace

} // namespace kt
