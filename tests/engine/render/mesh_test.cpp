/*
 * These tests measure meshes by their geometry: bounds, enclosed volume, number of triangles and
 * surfaces. The helpers read corners through the index list, as drawing does, so wrong indices or
 * a wrong winding show up in the results. Basic shapes come first, then what is made of them:
 * coarser levels, merged and centered meshes and whole trees of model nodes.
 */
#include "engine/render/mesh.h"

#include <gtest/gtest.h>

#include <glm/geometric.hpp>
#include <glm/gtc/packing.hpp>

#include "engine/render/model_node.h"

using namespace kt;

static Vec3 corner(const MeshGeometry& geometry, uint32_t index) {
    const MeshVertex& vertex = geometry.vertices[geometry.indices[index]];
    return {vertex.x, vertex.y, vertex.z};
}

// What the triangles enclose; below 0 when they are seen from inside.
static double volume(const MeshGeometry& geometry) {
    // Each triangle spans a tetrahedron with the origin, whose signed volume is a * (b x c) / 6.
    // Over a closed surface the parts outside cancel out, wherever the origin lies.
    double sum = 0;
    for (uint32_t i = 0; i < geometry.indices.size(); i += 3)
        sum += glm::dot(corner(geometry, i), glm::cross(corner(geometry, i + 1), corner(geometry, i + 2))) / 6;
    return sum;
}

static void expect_near(const Vec3& a, const Vec3& b, double error = 1e-5) {
    EXPECT_LT(distance(a, b), error) << a.x << " " << a.y << " " << a.z << " isn't " << b.x << " " << b.y << " " << b.z;
}

TEST(Mesh, ShapesAreClosedAndHaveTheirSize) {
    // The volumes follow from the usual formulas. The capsule of height 4 is a whole ball of
    // radius 1 and a cylinder of length 2 between its halves. The torus from 2 to 4 has a tube of
    // radius 1 around a ring of radius 3, thus 2 * PI * PI * 3.
    const struct {
        MeshRef mesh;
        Vec3 size;
        double volume;
    } cases[] = {
        {Mesh::box(1, 2, 3), {1, 2, 3}, 6},
        {Mesh::prism(2, 3, 4), {2, 3, 4}, 12},
        {Mesh::cylinder(1, 1, 2, 64), {2, 2, 2}, TAU},
        {Mesh::cylinder(0, 1, 3, 64), {2, 3, 2}, PI},
        {Mesh::sphere(1, 64, 32), {2, 2, 2}, PI * 4 / 3},
        {Mesh::sphere(1, 64, 32, 4), {2, 4, 2}, PI * 8 / 3},
        {Mesh::capsule(1, 4, 64), {2, 4, 2}, PI * 4 / 3 + TAU},
        {Mesh::torus(2, 4, 64, 32), {8, 2, 8}, PI * TAU * 3},
    };
    for (const auto& c : cases) {
        expect_near(c.mesh->bounds().size(), c.size, 0.01);
        expect_near(c.mesh->bounds().center(), {0, 0, 0}, 0.01);
        // Flat faces cut off a little of every round shape, hence the margin of 2 %.
        EXPECT_NEAR(volume(c.mesh->geometry()) / c.volume, 1, 0.02);
    }
}

TEST(Mesh, EqualShapesAreOne) {
    // This compares pointers: equal arguments must give the very same mesh, not just one that
    // looks alike.
    EXPECT_EQ(Mesh::sphere(2), Mesh::sphere(2));
    EXPECT_NE(Mesh::sphere(2), Mesh::sphere(2, 24));
}

TEST(Mesh, CoarserLevelsKeepTheShape) {
    const auto paint = lit_material({1, 1, 1});
    // Scaling by 1 + 0.4 * x makes the ball lopsided, 1.4 times as far out on one side and 0.6 on
    // the other, so its middle is no longer the origin.
    const MeshRef rock = Mesh::displaced(*Mesh::sphere(1, 24, 16), [](auto& at) { return at * (1 + at.x * 0.4); });
    const MeshRef ship = Mesh::merged({{Mesh::box(2, 1, 5), {}, {}, paint},
                                       {Mesh::cylinder(0.5, 0.5, 1, 24), {0, 0, 2.5}, {90, 0, 0}, paint},
                                       {rock, {0, 0.5, 0}, {}, paint}});
    for (const MeshRef& mesh : {rock, ship, Mesh::sphere(1, 48, 24)}) {
        int last = mesh->geometry(0).triangles();
        for (int level = 1; level < Mesh::LEVELS; ++level) {
            const MeshGeometry& geometry = mesh->geometry(level);
            EXPECT_LT(geometry.triangles(), last);
            last = geometry.triangles();
            Bounds bounds;
            // Going through the indices counts only corners that a triangle uses at this level.
            for (uint32_t i = 0; i < geometry.indices.size(); ++i) bounds.add(corner(geometry, i));
            expect_near(bounds.center(), mesh->bounds().center(), mesh->reach() * 0.15);
            EXPECT_NEAR(length(bounds.size()) / length(mesh->bounds().size()), 1, 0.25);
        }
        EXPECT_EQ(last, 8);
    }
}

TEST(Mesh, MergedPartsAreOneSurfaceExceptWhereTheyCannotBe) {
    const auto green = lit_material({0, 1, 0}), glass = lit_material({1, 1, 1, 0.5});
    glass->blend = Blend::MIX;
    // The red box and the green prism end up in one surface despite their different materials. The
    // glass needs its own, as it is blended.
    const MeshRef mesh = Mesh::merged({{Mesh::box(2, 2, 2), {0, 0, 0}, {}, glow_material({1, 0, 0}, 2)},
                                       {Mesh::box(0.01, 0.01, 0.01), {0, 0, 0}, {}, glass},
                                       {Mesh::prism(2, 2, 2), {5, 0, 0}, {0, 0, 90}, green, {-1, 1, 1}}});
    expect_near(mesh->bounds().min, {-1, -1, -1});
    expect_near(mesh->bounds().max, {6, 1, 1});
    // A scale of -1 turns triangles inside out unless their winding is reversed too. Without that
    // the prism would count as -4 and the sum would be 4 instead of 12.
    EXPECT_NEAR(volume(mesh->geometry()), 8 + 4, 0.001); // also of the mirrored part
    for (const int level : {0, 1, 2}) { // a surface keeps its number, however small
        ASSERT_EQ(mesh->geometry(level).surfaces.size(), 2);
        EXPECT_EQ(mesh->geometry(level).surfaces[1].material, glass);
    }
    const MeshVertex& red = mesh->geometry().vertices[mesh->geometry().indices[0]];
    // Colour and strength are multiplied into the corner, 1 * 2 = 2, which is why a corner must be
    // able to hold more than 1.
    EXPECT_EQ(glm::unpackHalf1x16(red.r), 2);
    EXPECT_EQ(red.lit, 0);
}

TEST(Mesh, ACenteredMeshIsACopyAroundItsMiddle) {
    const MeshRef aside = Mesh::merged({{Mesh::box(2, 2, 2), {5, 0, 0}, {}, nullptr}});
    expect_near(Mesh::centered(aside)->bounds().max, {1, 1, 1});
    // A mesh that is already centered comes back as it is, without a copy.
    EXPECT_EQ(Mesh::centered(Mesh::box(1, 1, 1)), Mesh::box(1, 1, 1));
}

TEST(Mesh, AModelIsMeasuredWithEveryPartInItsPlace) {
    Node3D ship;
    ship.set_position({100, 0, 0}); // its own place doesn't count
    Node3D& turret = ship.add<Node3D>();
    turret.set_position({0, 2, 0});
    turret.set_rotation_deg({0, 90, 0});
    turret.add<ModelNode>(Mesh::box(1, 1, 6)).set_scale({1, 2, 1});
    ship.add<ModelNode>(Mesh::box(2, 2, 2)).set_visible(false);
    // The scaled box is 1 by 2 by 6. Turned by 90 degrees it lies along x from -3 to 3, and lifted
    // by 2 it spans heights from 1 to 3. The hull gives the lower -1 and the depth of 1, though it
    // is invisible.
    expect_near(model_bounds(ship).min, {-3, -1, -1});
    expect_near(model_bounds(ship).max, {3, 3, 1});
    EXPECT_TRUE(model_bounds(Node3D()).empty());
}
