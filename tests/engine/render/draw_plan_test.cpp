/*
 * These tests place nodes, lamps and particles in a small scene and look at the plan of draw calls
 * that comes out. A plan is made from a world and an Eye; it sorts what is seen into batches of
 * solid and of clear things, and each batch names a run in one common list of copies. The cases
 * look at what shares a batch, what is left out, in which order copies stand and which lamps each
 * copy gets.
 */
#include "engine/render/draw_plan.h"

#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/render/eye.h"
#include "engine/render/image.h"
#include "engine/render/light.h"
#include "engine/render/model_node.h"
#include "engine/render/particles.h"
#include "engine/render/world_3d.h"
#include "engine/scene/tree.h"
#include "engine/ui/view.h"

using namespace kt;

// A world seen from the origin along -z, on a picture of 1280 x 800.
struct DrawPlanTest : testing::Test {
    // A null mesh is allowed: such a node draws nothing itself but can still carry children.
    ModelNode& put(MeshRef mesh, const Vec3& at, MaterialRef material = nullptr) {
        auto& node = view.add<ModelNode>(std::move(mesh), std::move(material));
        node.set_position(at);
        return node;
    }
    // Each call makes the same plan anew from the scene as it is now, so a reference from an
    // earlier call shows the latest state.
    const DrawPlan& made() {
        plan.make(view.world(), Eye(camera, 1280, 800));
        return plan;
    }

    // The order of these members matters: the view hangs in the tree and the camera in the view,
    // so each must exist before the next is initialized.
    Tree tree;
    View& view = tree.root().add<View>();
    Camera& camera = view.add<Camera>();
    DrawPlan plan;
};

TEST_F(DrawPlanTest, ThingsAlikeAreDrawnInOneCall) {
    const auto hull = Mesh::sphere(2, 48, 24);
    for (int i = 0; i < 20; ++i) put(hull, {i - 10, 0, -30}, lit_material({i / 20.0, 1, 1}));
    ASSERT_EQ(made().solid().size(), 1); // whatever their colours
    EXPECT_EQ(made().solid()[0].count, 20);
    EXPECT_EQ(made().copies().size(), 20);
    EXPECT_EQ(made().objects(), 20);

    // Both painted hulls share one material and so one texture, which makes them a single batch.
    // With the 20 plain hulls, the coarse one and the mirrored one that is 4 in all.
    const auto painted = lit_material({1, 1, 1});
    painted->texture = std::make_shared<Texture>(Image(4, 4));
    put(hull, {0, 3, -30}, painted);
    put(hull, {0, 6, -30}, painted);
    put(hull, {0, 0, -300}); // coarser
    put(hull, {5, 3, -30}).set_scale({-1, 1, 1}); // mirrored
    EXPECT_EQ(made().solid().size(), 4);
}

TEST_F(DrawPlanTest, WhatNobodySeesIsLeftOut) {
    put(Mesh::box(1, 1, 1), {0, 0, 10}); // behind
    put(Mesh::box(1, 1, 1), {30, 0, -10}); // aside
    put(Mesh::box(1, 1, 1), {0, 0, -100000}); // far smaller than a pixel
    auto& hidden = put(nullptr, {0, 0, -10});
    hidden.set_visible(false);
    hidden.add<ModelNode>(Mesh::box(1, 1, 1));
    EXPECT_EQ(made().objects(), 0);
    // The child needs no change of its own, as it was hidden by its parent alone. The parent has
    // no mesh, so the count is 1 and not 2.
    hidden.set_visible(true);
    EXPECT_EQ(made().objects(), 1);
}

TEST_F(DrawPlanTest, WhatLetsLightThroughIsDrawnFromTheFarthest) {
    for (const double depth : {20.0, 80.0, 5.0, 40.0}) put(Mesh::quad(), {0, 0, -depth}, additive_material({1, 1, 1}));
    put(Mesh::box(1, 1, 1), {0, 0, -50});
    const auto& copies = made().copies();
    ASSERT_EQ(copies.size(), 5);
    std::vector<float> depths;
    // The last column of the rows holds the place. With the eye at the origin, looking along -z,
    // the negated z is the depth.
    for (const MeshCopy& copy : copies) depths.push_back(-copy.rows[2][3]);
    EXPECT_EQ(depths, (std::vector<float>{50, 80, 40, 20, 5})); // after all that is solid
}

TEST_F(DrawPlanTest, WhatIsEquallyFarKeepsItsOrder) {
    MeshRef meshes[] = {Mesh::quad(), Mesh::sphere(1)};
    // Red is added first in both turns while the meshes change places. A sort that fell back on
    // the mesh's address would get one of the turns wrong.
    for (int turn = 0; turn < 2; ++turn, std::swap(meshes[0], meshes[1])) { // one of them against their addresses
        ModelNode& first = put(meshes[0], {0, 0, -20}, additive_material({1, 0, 0}));
        ModelNode& second = put(meshes[1], {0, 0, -20}, additive_material({0, 1, 0}));
        EXPECT_GT(made().copies().at(0).tint.r, 0) << turn;
        first.remove(), second.remove();
        // The nodes must be gone before the next turn, or copy 0 could be the red one left from
        // this turn.
        tree.update(0);
    }
}

TEST_F(DrawPlanTest, AnObjectIsLitByTheLampsThatShineBrightestOnIt) {
    // The lamps stand 2 apart from x = -40 to 38, with energies of 1, 2 and 3 in turn. The one at
    // x = 0 has i = 20 and so an energy of 1 + 2 = 3.
    for (int i = 0; i < 40; ++i)
        view.add<Light>(Light::Kind::POINT, Color(), 1 + i % 3, 6).set_position({i * 2 - 40, 0, -60});
    put(Mesh::sphere(1), {0, 0, -60});
    put(Mesh::sphere(1), {0, 20, -60}); // out of their reach
    const auto& plan = made();
    ASSERT_EQ(plan.solid().size(), 2);
    for (const MeshBatch& batch : plan.solid()) {
        const MeshCopy& copy = plan.copies()[batch.first];
        // The balls differ in whether lamps reach them, which splits them into two batches. Row 1
        // holds the height: 0 for the lit ball, 20 for the other.
        EXPECT_EQ(batch.look.has_lamps, copy.rows[1][3] == 0);
        if (!batch.look.has_lamps) continue;
        const glm::vec4& first = plan.lights().lamp_at[copy.lamps[0]];
        EXPECT_LE(std::abs(first.x), 2);
        // A range of 6 and a radius of 1 reach 7 units, so only the seven lamps from x = -6 to 6
        // can count. The slots are filled from the front, hence slot 5 is taken and slot 7 is not.
        EXPECT_NE(copy.lamps[5], MeshCopy::NO_LAMP);
        EXPECT_EQ(copy.lamps[7], MeshCopy::NO_LAMP);
    }
}

TEST_F(DrawPlanTest, LongWallsThatMeetAreLitByTheSameLamps) {
    for (int i = 0; i < 12; ++i)
        view.add<Light>(Light::Kind::POINT, Color(), 5, 4).set_position({i * 20 - 110, 0, -50});
    // This weak lamp sits where the walls meet, while five lamps of energy 5 shine on each wall.
    // If one wall dropped it and the other kept it, the light would break off at the seam.
    view.add<Light>(Light::Kind::POINT, Color(), 1, 4).set_position({0, 0, -50});
    for (const double side : {-50, 50}) put(Mesh::box(100, 1, 1), {side, 0, -50});
    const auto& plan = made();
    const MeshBatch& walls = plan.solid().at(0);
    ASSERT_EQ(walls.count, 2);
    for (const uint32_t wall : {0, 1}) {
        const auto& lamps = plan.copies()[walls.first + wall].lamps;
        // The strong lamps stand at odd multiples of 10, so x == 0 picks out the weak one.
        EXPECT_TRUE(std::ranges::any_of(
            lamps, [&](uint8_t lamp) { return lamp != MeshCopy::NO_LAMP && plan.lights().lamp_at[lamp].x == 0; }));
    }
}

TEST_F(DrawPlanTest, ASpotLightsOnlyWhatItsConeTouches) {
    auto& spot = view.add<Light>(Light::Kind::SPOT, Color(), 1, 40);
    spot.cone = 20;
    spot.set_position({0, 0, -10}); // it shines along -z
    const struct {
        Vec3 at;
        bool lit;
    } cases[] = {
        {{0, 0, -20}, true}, {{3.5, 0, -20}, true}, {{4.5, 0, -20}, true}, {{7, 0, -20}, false}, {{0, 0, -7}, false}};
    // The cone opens 20 degrees to each side, so 10 units ahead it is 10 * tan(20) = 3.6 wide from
    // its axis. The ball at 4.5 has its middle outside but touches the cone with its radius of 1;
    // the one at 7 doesn't, and the last is behind the lamp.
    for (const auto& [at, lit] : cases) {
        ModelNode& ball = put(Mesh::sphere(1), at);
        EXPECT_EQ(made().solid().at(0).look.has_lamps, lit) << at.x << " " << at.z;
        ball.remove();
        tree.update(0);
    }
}

TEST_F(DrawPlanTest, OnlyALampOfItsOwnPartAddsToLightThatAMeshHolds) {
    auto& lamp = view.add<Light>(Light::Kind::POINT, Color(), 1.5, 6);
    lamp.set_position({0, 2, -20});
    MeshGeometry wall = Mesh::box(4, 1, 1)->geometry();
    wall.holds_light = true;
    put(Mesh::from_geometry(std::move(wall)), {0, 0, -20}, lit_material({1, 1, 1}));
    // The lamp is well within reach of the wall, yet it isn't given as an ordinary lamp, because
    // the mesh already holds its light.
    EXPECT_FALSE(made().solid().at(0).look.has_lamps);
    EXPECT_EQ(made().copies().at(0).look.r, 0);
    // This box takes in the wall's middle, so the lamp's energy of 1.5 goes into the copy's look.
    // The next one is moved by 7 towards the eye and ends 3.5 units in front of the wall.
    lamp.held_in = {{-3, 0, -23}, {3, 5, -17}};
    EXPECT_FLOAT_EQ(made().copies().at(0).look.r, 1.5);
    lamp.held_in = {{-3, 0, -16}, {3, 5, -10}};
    EXPECT_EQ(made().copies().at(0).look.r, 0);
}

TEST_F(DrawPlanTest, ABurstOfParticlesIsOneBatch) {
    auto& burst = view.add<Particles>(Mesh::box(0.1, 1, 0.1), additive_material({1, 0.5, 0.2}), 40, 1.5);
    burst.one_shot = true, burst.explosiveness = 1;
    burst.set_position({0, 0, -20});
    // The particles have to be born before a plan can show them; with an explosiveness of 1 a
    // single update brings out all 40.
    tree.update(0.1);
    ASSERT_EQ(made().clear().size(), 1);
    EXPECT_EQ(made().clear()[0].count, 40);
}
