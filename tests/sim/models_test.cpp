/*
 * Builds models with MeshGen and checks what the rest of the game relies on: sizes in proportion
 * to the radius, the marks on engines, plumes and rings, and which meshes are shared. The first
 * tests look at generated bodies and at how DrawPlan merges equal ones. The later ones use a
 * fixture that points the asset folder at a temporary one, writes small model files there and
 * checks when a file replaces a generated body. MeshGen remembers what it found on disk, so files
 * written after a first request need forget_files before the next.
 */
#include <gmock/gmock.h>

#include "data/data.h"
#include "engine/render/camera.h"
#include "engine/render/draw_plan.h"
#include "engine/render/eye.h"
#include "engine/render/image.h"
#include "engine/render/world_3d.h"
#include "engine/scene/tree.h"
#include "engine/ui/view.h"
#include "sim/asteroid.h"
#include "sim/mesh_gen.h"
#include "tests/engine/base/temp_folder.h"
#include "tests/engine/render/small_model.h"

using namespace kt;

// The cast isn't checked, so the root of the model has to be a ModelNode itself. The pointer is
// borrowed from the node.
static const Mesh* mesh_of(const Node& model) { return model.as<ModelNode>()->mesh.get(); }

TEST(Models, EveryHullHasABodyOfItsSize) {
    for (const HullDef& hull : GameData::SHIPS) {
        const MeshGen::Model ship = MeshGen::ship_model(hull);
        const Bounds body = mesh_of(*ship)->bounds();
        // Measured from the origin and not from the middle of the box, so a body that is built off
        // centre can fail as well.
        const double reach = std::max(length(body.min), length(body.max));
        EXPECT_GT(body.size().z, 1.5 * hull.radius) << hull.id;
        EXPECT_LT(reach, 2.1 * hull.radius) << hull.id;
        // No style leaves a hole between bow and engines.
        Bounds middle;
        const MeshGeometry& geometry = mesh_of(*ship)->geometry();
        for (size_t i = 0; i < geometry.indices.size(); i += 3) {
            const auto z = [&](size_t k) { return geometry.vertices[geometry.indices[i + k]].z; };
            // Keeps the triangles that touch or cross the plane z = 0. Corners at z -1, 2 and 3
            // stay, corners at 1, 2 and 3 are skipped.
            if (std::min({z(0), z(1), z(2)}) > 0 || std::max({z(0), z(1), z(2)}) < 0) continue;
            const MeshVertex& corner = geometry.vertices[geometry.indices[i]];
            middle.add({corner.x, corner.y, 0});
        }
        EXPECT_GT(std::min(middle.size().x, middle.size().y), 0.1 * hull.radius) << hull.id;
        EXPECT_EQ(ship->marked(ModelMeta::ENGINES).size(), static_cast<size_t>(hull.model.engines)) << hull.id;
        EXPECT_TRUE(ship->marked(ModelMeta::PLUME).empty());
    }
}

TEST(Models, AHullWithoutASpecIsAWedgeWithTwoEngines) {
    const MeshGen::Model ship = MeshGen::ship_model(HullDef{.id = "plain", .radius = 4});
    const auto engines = ship->marked(ModelMeta::ENGINES);
    ASSERT_EQ(engines.size(), 2);
    // In radii of this hull that is 1.21 / 4 = 0.3025 to each side and 3.704 / 4 = 0.926 towards
    // the stern, which lies at +z. The order matters too: the engine at -x comes first.
    EXPECT_LT(distance(engines[0]->position(), {-1.21, 0, 3.704}), 1e-9);
    EXPECT_LT(distance(engines[1]->position(), {1.21, 0, 3.704}), 1e-9);
    EXPECT_EQ(engines[0]->scale(), Vec3(1, 1, 2));
}

TEST(Models, EqualOnesShareTheirMeshesButNotTheirNodes) {
    const auto a = MeshGen::ship_model("wren"), b = MeshGen::ship_model("wren");
    EXPECT_EQ(mesh_of(*a), mesh_of(*b));
    EXPECT_NE(a->marked(ModelMeta::ENGINES)[0], b->marked(ModelMeta::ENGINES)[0]);
    // Both temporary models live until the comparison is done, so equal addresses can't come from
    // a mesh that was freed and its memory used again.
    EXPECT_EQ(mesh_of(*MeshGen::gate_model()), mesh_of(*MeshGen::gate_model()));
}

TEST(Models, AHundredEqualPiratesAreAFewDrawCalls) {
    Tree tree;
    View& view = tree.root().add<View>();
    const Camera& camera = view.add<Camera>();
    for (int i = 0; i < 100; ++i) {
        auto& ship = static_cast<Node3D&>(view.add_node(MeshGen::ship_model("cutter")));
        // A grid of ten by ten, centred on the z axis: ship 37 gets x = 7 * 12 - 54 = 30 and, by
        // the integer division, y = 3 * 12 - 54 = -18.
        ship.set_position({i % 10 * 12.0 - 54, i / 10 * 12.0 - 54, -200});
    }
    DrawPlan plan;
    plan.make(view.world(), Eye(camera, 1280, 800));
    EXPECT_EQ(plan.objects(), 300); // a body and two engines each
    // This holds only while equal ships share their meshes and materials. Anything made anew for
    // each ship would split the groups.
    EXPECT_LE(plan.solid().size() + plan.clear().size(), 3);
}

TEST(Models, TheSameSeedGivesTheSameRock) {
    const MeshRef rock = MeshGen::rock_mesh(20, 7), again = MeshGen::rock_mesh(20, 7),
                  other = MeshGen::rock_mesh(20, 8);
    EXPECT_EQ(rock->bounds().max, again->bounds().max);
    EXPECT_NE(rock->bounds().max, other->bounds().max);
    for (const MeshVertex& v : rock->geometry().vertices) {
        // Distance from the centre in radii: a vertex 25 away gives 1.25. The limits allow 8.8 to
        // 31.2 for this rock.
        const double height = std::hypot(v.x, v.y, v.z) / 20;
        EXPECT_GT(height, 0.44);
        EXPECT_LT(height, 1.56);
    }
}

TEST(Models, PlacesHaveTheirPartsWhereShipsExpectThem) {
    const MeshGen::Model station = MeshGen::station_model();
    ASSERT_EQ(station->marked(ModelMeta::RING).size(), 1);
    const Node3D& ring = *station->marked(ModelMeta::RING)[0];
    // A ring of its own can turn while the station stands still. Without one the station itself
    // carries the mark.
    EXPECT_NE(&ring, station.get());
    EXPECT_NEAR(model_bounds(ring).size().x, 198, 4);
    EXPECT_LT(model_bounds(*station).radius(), 300);

    const Bounds gate = model_bounds(*MeshGen::gate_model());
    EXPECT_GT(gate.size().x, 2 * gate.size().z); // stands upright and is entered along z
    // No seed is passed, so one wreck may differ from the next and the limit is tried on several.
    for (int i = 0; i < 20; ++i) EXPECT_LT(model_bounds(*MeshGen::wreck_model()).radius(), 16);
}

TEST(Models, APiratesDroneThatAnybodyCouldBuyHasARedLight) {
    // Counts direct children only, so a light shows up as one part more than the engine.
    const auto parts = [](const char* drone, ShipFaction owner) {
        return MeshGen::drone_model(drone, owner)->child_count();
    };
    EXPECT_EQ(parts("drone_light_1", ShipFaction::PLAYER), 1); // its engine
    EXPECT_EQ(parts("drone_light_1", ShipFaction::PIRATE), 2);
    EXPECT_EQ(parts("npc_swarmling", ShipFaction::PIRATE), 1);
    for (const DroneDef& drone : GameData::DRONES)
        EXPECT_EQ(MeshGen::drone_model(drone)->marked(ModelMeta::ENGINES).size(), 1) << drone.id;
}

// Model files in a folder of their own.
struct ModelFiles : testing::Test {
    // Members are built before this body runs, so the folder exists by now.
    ModelFiles() { use(folder.path); }
    // Runs before the members are destroyed, so the asset folder is switched back while the
    // temporary one still exists.
    ~ModelFiles() override { use({}); }
    // Both steps belong together: without forgetting, models from the former folder would be
    // handed out.
    static void use(const Path& assets) {
        set_asset_folder(assets);
        MeshGen::forget_files();
    }
    void put(const std::string& name, std::string text = SHIP) const {
        std::filesystem::create_directories(folder.path / "assets/models");
        // A failed ASSERT leaves only this method, not the test that called it.
        ASSERT_TRUE(write_file(folder.path / "assets/models" / (name + ".glb"), glb(std::move(text), triangle())));
    }
    TempFolder folder;
};

TEST_F(ModelFiles, AFileWinsOverTheBuiltBody) {
    put("ship_wren");
    const auto ship = MeshGen::ship_model("wren"), other = MeshGen::ship_model("wren");
    const auto* body = ship->find("Ship")->as<ModelNode>();
    ASSERT_TRUE(body);
    EXPECT_EQ(ship->marked(ModelMeta::ENGINES).size(), 2); // found below their mount
    EXPECT_EQ(ship->marked(ModelMeta::PLUME), ship->marked(ModelMeta::ENGINES));

    // Lamps glow, engines shine through, and copies share all that.
    ASSERT_EQ(body->surfaces.size(), 2);
    EXPECT_TRUE(body->surfaces[0]->lit);
    EXPECT_FALSE(body->surfaces[1]->lit);
    EXPECT_EQ(ship->find("EngineGlow_L")->as<ModelNode>()->surfaces[0]->blend, Blend::ADD);
    EXPECT_EQ(body->surfaces, other->find("Ship")->as<ModelNode>()->surfaces);
    // A file replaces just the hull it is named after.
    EXPECT_FALSE(MeshGen::ship_model("dart")->find("Ship"));
}

TEST_F(ModelFiles, HullsGetTheSharedPlatesWhenThereAreSome) {
    put("ship_wren");
    std::filesystem::create_directories(folder.path / "assets/textures");
    ASSERT_TRUE(Image(4, 4, {0.5, 0.5, 0.5}).save_png(folder.path / "assets/textures/hull_albedo.png"));
    const auto ship = MeshGen::ship_model("wren");
    const Material& hull = *ship->find("Ship")->as<ModelNode>()->surfaces[0];
    EXPECT_TRUE(hull.texture);
    EXPECT_EQ(hull.tiling, 0.1);
}

TEST_F(ModelFiles, AStationWithoutARingTurnsAsAWhole) {
    std::string text = SHIP;
    // Renames the first "Mount" only. If the text had none, find would return npos and replace
    // would throw.
    put("station", text.replace(text.find("Mount"), 5, "Ring"));
    const auto ringed = MeshGen::station_model();
    EXPECT_THAT(ringed->marked(ModelMeta::RING), testing::ElementsAre(ringed->find("Ring")));
    put("station");
    // Otherwise the station read before would come back in spite of the new file.
    MeshGen::forget_files();
    const auto plain = MeshGen::station_model();
    EXPECT_THAT(plain->marked(ModelMeta::RING), testing::ElementsAre(plain.get()));
}

TEST_F(ModelFiles, RocksCountUpToTheFirstGap) {
    EXPECT_EQ(MeshGen::asteroid_mesh(1), nullptr);
    for (const char* name : {"asteroid_0", "asteroid_1", "asteroid_2", "asteroid_4"}) put(name);
    // The request above has already found an empty folder, so the new files have to be looked for
    // again.
    MeshGen::forget_files();
    // With number 3 missing, three files count and the seed picks one by its remainder: 1 and 4
    // both give 1, while 5 gives 2. Were asteroid_4 counted too, 4 % 4 = 0 would pick another file
    // than 1.
    EXPECT_EQ(MeshGen::asteroid_mesh(1), MeshGen::asteroid_mesh(4));
    EXPECT_NE(MeshGen::asteroid_mesh(1), MeshGen::asteroid_mesh(5));
    EXPECT_EQ(MeshGen::asteroid_mesh(0)->bounds().center(), Vec3(0));
    Asteroid rock;
    rock.setup("Ferrite", 20, 1, 500);
    EXPECT_EQ(rock.model->mesh, MeshGen::asteroid_mesh(1));
}
