// What only a picture shows: drawn offscreen, a few pixels are looked at.

#include <gtest/gtest.h>

#include <cstring>

#include "engine/app.h"
#include "engine/render/camera.h"
#include "engine/render/image.h"
#include "engine/render/light.h"
#include "engine/render/model_node.h"
#include "engine/render/renderer.h"
#include "engine/render/world_3d.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"
#include "tests/engine/keep_drivers.h"

using namespace kt;

// 90 by 60 pixels with plain colours, seen from the origin along -z; at a distance of 10 they are 15 by 10 units.
struct PictureTest : testing::Test {
    // One app serves all cases, so whatever a case leaves behind would show in the next one's
    // pictures.
    static void SetUpTestSuite() {
        app = std::make_unique<App>(App::Options{.mode = App::Mode::OFFSCREEN, .size = {90, 60}});
        keep_drivers();
    }
    static void TearDownTestSuite() { app.reset(); }

    PictureTest() : scene(app->view().add<Node3D>()), camera(scene.add<Camera>()) {
        // Assigning the whole environment also undoes what an earlier case changed, such as its
        // mirror. Without ambient light, reflections and a curved tone, a glow's colour reaches
        // the pixel as it was given.
        app->view().world().environment = {.ambient_energy = 0, .reflection = 0, .tone = ToneCurve::LINEAR};
        // With this angle the picture is as high as the distance: 10 units at 10 ahead, which
        // makes 6 pixels per unit there.
        camera.fov = degrees(2 * std::atan(0.5));
    }
    ~PictureTest() override {
        // The step after remove() lets the scene go before the next case sets up its own.
        scene.remove();
        app->step();
    }

    // The parent is any Node, so the same helper also fills an inner view.
    static ModelNode& put(Node& to, MeshRef mesh, const Vec3& at, MaterialRef material) {
        auto& node = to.add<ModelNode>(std::move(mesh), std::move(material));
        node.set_position(at);
        return node;
    }
    // One step is a tenth of the display's range.
    static void expect_color(const Color& seen, const Color& wanted) {
        // The margin of 0.02 is about 5 of 255 steps. Alpha isn't compared.
        for (const auto part : {&Color::r, &Color::g, &Color::b})
            EXPECT_NEAR(seen.*part, wanted.*part, 0.02) << seen.html() << " isn't " << wanted.html();
    }

    static inline std::unique_ptr<App> app;
    Node3D& scene;
    Camera& camera;
};

TEST_F(PictureTest, ColoursArriveAsGivenAndEveryThingInItsPlace) {
    put(scene, Mesh::box(2, 2, 2), {-5, 3, -10}, glow_material({0.8, 0.4, 0.2}, 1));
    put(scene, Mesh::box(2, 2, 2), {5, -3, -10}, glow_material({0.1, 0.5, 1}, 1));
    const Image picture = app->capture();
    // The middle of the first box is at 45 - 5 * 6 = 15 across and 30 - 3 * 6 = 12 down; the
    // second is its mirror image about the picture's middle.
    expect_color(picture.pixel(15, 12), {0.8, 0.4, 0.2});
    expect_color(picture.pixel(75, 48), {0.1, 0.5, 1});
    expect_color(picture.pixel(45, 30), {0, 0, 0});
}

TEST_F(PictureTest, NearThingsHideFarOnesFromAHullToAPlanet) {
    const Vec3 here(650000, 1200, -420000); // where single floats are some centimetres apart
    camera.set_position(here);
    put(scene, Mesh::sphere(100000, 48, 24), here + Vec3(0, 0, -280000), glow_material({0, 0, 1}, 1));
    // The red planet is as large as the blue one and 1000 units behind it, so it should be covered
    // at the pixels looked at.
    put(scene, Mesh::sphere(100000, 48, 24), here + Vec3(0, 0, -281000), glow_material({1, 0, 0}, 1));
    put(scene, Mesh::box(1, 1, 1), here + Vec3(0, 0, -10), glow_material({0, 1, 0}, 1));
    // The front faces are half a unit nearer than the middles, at 9.5 and 9.501. Only a thousandth
    // of a unit decides which box is seen, in the same picture as planets 280000 away.
    put(scene, Mesh::box(4, 4, 1), here + Vec3(0, 0, -10.001), glow_material({1, 1, 0}, 1));
    const Image picture = app->capture();
    expect_color(picture.pixel(45, 30), {0, 1, 0});
    expect_color(picture.pixel(54, 30), {1, 1, 0});
    // Column 62 is 17 pixels from the middle: past the yellow box, which ends after about 13, and
    // within the planet, which reaches to about 23.
    for (int y = 24; y < 40; ++y) expect_color(picture.pixel(62, y), {0, 0, 1});
}

TEST_F(PictureTest, LightMixesAndAdds) {
    put(scene, Mesh::box(20, 20, 1), {0, 0, -20}, glow_material({0, 1, 0}, 1));
    const auto glass = glow_material(Color(1, 0, 0, 0.5), 1);
    glass->blend = Blend::MIX;
    // The quads are 4 to either side of the middle, so their centres are at columns 45 - 24 = 21
    // and 45 + 24 = 69, both in front of the green wall.
    put(scene, Mesh::quad(4, 4), {-4, 0, -10}, glass);
    put(scene, Mesh::quad(4, 4), {4, 0, -10}, additive_material({1, 0, 0}, 1));
    const Image picture = app->capture();
    expect_color(picture.pixel(21, 30), {0.735, 0.735, 0}); // half the light each, not half the display value
    expect_color(picture.pixel(69, 30), {1, 1, 0});
}

TEST_F(PictureTest, AGlowDimsForWhoComesNear) {
    const auto glow = sprite_material({1, 0, 0}, 1, nullptr);
    glow->fades_within = 1.5;
    put(scene, Mesh::quad(), {0, 0, -40}, glow).set_scale(4);
    // From 40 units away the glow has its full strength; this is what the second picture, taken
    // from 3 units, is compared with.
    expect_color(app->capture().pixel(45, 30), {1, 0, 0});
    camera.set_position({0, 0, -37});
    expect_color(app->capture().pixel(45, 30), {0.735, 0, 0}); // half the light
}

TEST_F(PictureTest, TheSunLightsTheSideThatFacesItUnderAnyScale) {
    scene.add<Light>(Light::Kind::SUN, Color(), 1).set_orientation(look_along({-1, 0, 0})); // from the right
    const auto chalk = lit_material({1, 1, 1}, 0, 1);
    // An even scale, a flattened ball and a mirrored one: normals that were simply scaled along
    // would tilt wrongly on the second, and a mirrored ball could be lit on its far side.
    for (const Vec3& scale : {Vec3(3, 3, 3), Vec3(3, 3, 0.5), Vec3(-3, 3, 3)}) {
        ModelNode& ball = put(scene, Mesh::sphere(1, 32, 16), {0, 0, -10}, chalk);
        ball.set_scale(scale);
        const Image picture = app->capture();
        // Columns 58 and 32 are 13 pixels or about 2 units to the right and left of the middle,
        // both on a ball of radius 3.
        EXPECT_GT(picture.pixel(58, 30).r, 0.3);
        expect_color(picture.pixel(32, 30), {0, 0, 0});
        ball.remove();
    }
}

TEST_F(PictureTest, ASpotLightThrowsShadows) {
    camera.set_position({0, 5, 0});
    put(scene, Mesh::box(20, 1, 20), {0, 0, -10}, lit_material({1, 1, 1}, 0, 1));
    // This plank hangs between lamp and floor, half a unit to either side of x = 0. It reaches
    // from z = -13 to -7 and so covers the ray to the floor at z = -12.
    put(scene, Mesh::box(1, 0.2, 6), {0, 3, -10}, lit_material({1, 1, 1}, 0, 1));
    auto& spot = scene.add<Light>(Light::Kind::SPOT, Color(), 3, 40);
    spot.set_position({0, 12, -10});
    spot.look_at({0, 0, -10});
    // Each call takes a new picture, so it shows the lamp's settings of that moment. The floor's
    // top is at 0.5, half the height of its box.
    const auto floor = [&](double x) {
        const Vec2 at = camera.to_canvas({x, 0.5, -12});
        return app->capture().pixel(static_cast<int>(at.x), static_cast<int>(at.y)).r;
    };
    // Without shadows the plank makes no difference. With them x = 0.2 goes dark, while the ray to
    // x = 3 passes the plank's height at about 2.3, well beside it.
    EXPECT_GT(floor(0.2), 0.5);
    spot.shadows = true;
    EXPECT_LT(floor(0.2), 0.05);
    EXPECT_GT(floor(3), 0.5);
}

TEST_F(PictureTest, AWallThatHoldsItsLightBrightensWithItsOwnLamp) {
    MeshGeometry wall = Mesh::box(10, 10, 1)->geometry(); // its corners hold all of what the lamp gives
    wall.holds_light = true;
    // Black corners leave only the lamp to brighten the wall.
    for (MeshVertex& corner : wall.vertices) corner.r = corner.g = corner.b = 0;
    put(scene, Mesh::from_geometry(std::move(wall)), {0, 0, -10}, lit_material({1, 1, 1}));
    auto& lamp = scene.add<Light>(Light::Kind::POINT, Color(0, 1, 0), 1, 5);
    lamp.set_position({0, 0, -8});
    // The lamp is 1.5 units in front of the wall and in range, but it gives nothing as long as it
    // isn't held in the box that the wall lies in.
    expect_color(app->capture().pixel(60, 30), {0, 0, 0});
    lamp.held_in = {{-5, -5, -11}, {5, 5, -5}};
    expect_color(app->capture().pixel(60, 30), {0, 1, 0});
}

TEST_F(PictureTest, AFloorMirrorsWhatStandsOnIt) {
    MeshGeometry floor = Mesh::box(40, 1, 40)->geometry();
    floor.holds_light = true;
    // The floor itself is black, so any colour on it must come from the reflection.
    const auto polished = lit_material({0, 0, 0});
    polished->mirror = 1;
    // With a height of 1 and its middle at -0.5 the floor's top is at 0. The panel's middle (-3,
    // 2, -10) is thus mirrored to (-3, -2, -10), the point that is looked at below.
    put(scene, Mesh::from_geometry(std::move(floor)), {0, -0.5, -20}, polished);
    put(scene, Mesh::box(4, 4, 0.1), {-3, 2, -10}, glow_material({0, 1, 0}, 1));
    camera.set_position({0, 2, 0});
    const auto seen = [&](const Vec3& at) {
        const Vec2 place = camera.to_canvas(at);
        return app->capture().pixel(static_cast<int>(place.x), static_cast<int>(place.y));
    };
    expect_color(seen({-3, -2, -10}), {0, 0, 0});
    app->view().world().environment.mirror = 0;
    EXPECT_GT(seen({-3, -2, -10}).g, 0.7); // where its image hangs upside down, softly
    expect_color(seen({8, -2, -10}), {0, 0, 0});
}

TEST_F(PictureTest, AnInnerViewShowsItsOwnWorldAndLetsTheOuterThrough) {
    put(scene, Mesh::box(30, 30, 1), {0, 0, -10}, glow_material({0, 0, 1}, 1));
    auto& box = app->view().root().add<ViewBox>();
    box.set_size({60, 60});
    View& inner = box.inner();
    // The inner view gets a world of its own, or its box would stand in the outer scene too. That
    // world has its own environment, so the tone must be set again.
    inner.give_own_world();
    inner.transparent = true;
    inner.samples = 4;
    inner.world().environment.tone = ToneCurve::LINEAR;
    inner.add<Camera>().fov = 90;
    // The front of this box is 5 ahead of the inner camera, where 90 degrees span 10 units or 60
    // pixels. A height of 4 therefore puts it at row 30 - 4 * 6 = 6.
    put(inner, Mesh::box(2, 2, 2), {0, 4, -6}, glow_material({1, 0.5, 0}, 1));
    const Image picture = app->capture();
    expect_color(picture.pixel(30, 6), {1, 0.5, 0});
    // Here the inner view is empty and the blue wall behind it shows; column 80 is outside of the
    // inner view altogether.
    expect_color(picture.pixel(30, 54), {0, 0, 1});
    expect_color(picture.pixel(80, 6), {0, 0, 1});
    // The box hangs in the view's root and not in the scene, so the fixture's destructor wouldn't
    // take it away.
    box.remove();
}

TEST_F(PictureTest, MemoryIsFreedWithWhatNeededIt) {
    // A first picture brings in what any frame needs, so that it is part of the number taken
    // before.
    app->capture();
    const Renderer& renderer = *Renderer::instance();
    const uint64_t before = renderer.stats().video_memory;
    const auto painted = glow_material({1, 1, 1}, 1);
    painted->texture = std::make_shared<Texture>(Image(512, 512, {1, 1, 1}));
    // No other case here has a sphere of this size. Equal shapes share one mesh, and one already
    // in memory would add nothing.
    ModelNode& node = put(scene, Mesh::sphere(1.25, 40, 20), {0, 0, -10}, painted);
    app->capture();
    // The texture alone takes 512 * 512 pixels of 4 bytes, about a million bytes; the mesh comes
    // on top.
    EXPECT_GE(renderer.stats().video_memory, before + 512 * 512 * 4);
    // The material is still held by this test, so its texture has to be let go by hand; removing
    // the node wouldn't be enough.
    painted->texture.reset();
    node.remove();
    app->step();
    app->capture();
    EXPECT_LT(renderer.stats().video_memory, before + 1000);
}
