// What the renderer can do, without anything of the game: shapes, materials, light, depth, particles.

#include <glm/geometric.hpp>

#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/model_node.h"
#include "engine/render/noise.h"
#include "engine/render/particles.h"
#include "engine/render/world_3d.h"
#include "engine/ui/view.h"
#include "engine/ui/view_box.h"
#include "gallery/stage.h"

namespace kt {

// Those with Blend::ADD add their light to what is behind them, so they can brighten but not
// darken it. STAR names no blend and keeps the default.
static const SurfaceShader AIR("atmosphere.glsl", Blend::ADD);
static const SurfaceShader STAR("star_surface.glsl");
static const SurfaceShader CORONA("corona.glsl", Blend::ADD, Faces::BOTH);
static const SurfaceShader SHIELD("shield.glsl", Blend::ADD);
static const SurfaceShader BEAM("beam.glsl", Blend::ADD);

// The scene keeps the node, and the reference lets a caller scale it or hang more nodes on it. A
// null material leaves the mesh with the materials of its own parts. The turn is in degrees.
static ModelNode& put(Node& scene, MeshRef mesh, const Vec3& at, MaterialRef material, const Vec3& turn = Vec3(0)) {
    auto& node = scene.add<ModelNode>(std::move(mesh), std::move(material));
    node.set_position(at);
    node.set_rotation_deg(turn);
    return node;
}

// Begins a new stage with a single camera. Drawings with a sky of their own set it after this
// call.
static Node3D& fresh_scene(Gallery& gallery, const Vec3& eye, const Vec3& look_at, double fov = 45) {
    Node3D& scene = fresh_stage(gallery, 1280, 800);
    auto& camera = scene.add<Camera>();
    camera.fov = fov;
    camera.set_position(eye);
    camera.look_at(look_at);
    return scene;
}

// Only the two colours and the seed differ between skies. The parameters are reached by reference,
// so the values land in the sky that is returned.
static std::shared_ptr<Sky> make_sky(const Color& tint, const Color& accent, double seed) {
    auto sky = std::make_shared<Sky>(Sky{.far_shader = "nebula.glsl", .fine_shader = "stars.glsl"});
    auto& to = sky->parameters;
    to.set("tint", tint);
    to.set("accent", accent);
    // Normalized, since this is a direction and its length must not matter.
    to.set("core", normalized(Vec3(-0.4, 0.1, -1)));
    to.set("seed", seed);
    to.set("density", 0.8);
    to.set("wisps", 0.6);
    to.set("scale", 1.3);
    to.set("has_pano", 0.0);
    return sky;
}

static MeshRef rock(double radius, uint32_t seed) {
    // Dividing by the radius makes the bumps grow with the rock: 1.1 gives about 1.18 and 2.2
    // gives 0.59, so both have as many bumps across.
    const Noise noise(seed, 1.3 / radius, 3);
    // Each point moves along its own radius. Noise between -1 and 1 would put it between 0.45 and
    // 1.55 times the radius, so the surface can't pass through the centre.
    return Mesh::displaced(*Mesh::sphere(radius, 14, 9), [&](const Vec3& v) { return v * (1 + 0.55 * noise.at(v)); });
}

// A small picture with plates and rivets, and its normal map.
static TextureRef plates(bool normals) {
    Image image(64, 64);
    for (int y = 0; y < 64; ++y) {
        for (int x = 0; x < 64; ++x) {
            // Grooves two pixels wide at every 32nd pixel divide the picture into 2 by 2 plates.
            // The pattern repeats at the edges, so it can be tiled without a seam.
            const bool left = x % 32 < 2, top = y % 32 < 2;
            // Neighbouring plates differ a little: the sum of their column and row is even for 0.8
            // and odd for 0.9.
            const double shade = left || top ? 0.4 : 0.8 + 0.1 * ((x / 32 + y / 32) % 2);
            // In the normal map (0.5, 0.5, 1) means a flat surface. A raised red tilts it along x
            // and a raised green along y. Both pictures use the same tests, so the tilts lie
            // exactly on the dark grooves.
            image.set_pixel(x, y, normals ? Color(left ? 0.8 : 0.5, top ? 0.8 : 0.5, 1) : Color(shade, shade, shade));
        }
    }
    return std::make_shared<Texture>(std::move(image), true);
}

static MeshRef small_ship() {
    const auto hull = lit_material({0.5, 0.55, 0.62}, 0.35, 0.45), dark = lit_material({0.24, 0.26, 0.3}, 0.3, 0.6);
    const auto accent = glow_material({0.3, 0.85, 1}, 1.3);
    // Each part is a mesh, its place, its turn and its material. The nose points to -z and the
    // engines to +z. Parts beside the middle come in pairs with opposite x, and the wings' turns
    // of 8 degrees change sign too, so a change on one side needs the same on the other.
    return Mesh::merged({{Mesh::prism(2.6, 3.8, 1.4), {0, 0, -1.3}, {-90, 0, 0}, hull},
                         {Mesh::box(2, 1.26, 2.9), {0, 0, 1.7}, {}, hull},
                         {Mesh::box(1, 0.6, 3.5), {0, 0.77, 0.3}, {}, dark},
                         {Mesh::box(0.5, 0.28, 0.8), {0, 1.19, -0.3}, {}, accent},
                         {Mesh::box(1.8, 0.14, 1.8), {1.4, -0.14, 1.3}, {0, -8, 0}, dark},
                         {Mesh::box(1.8, 0.14, 1.8), {-1.4, -0.14, 1.3}, {0, 8, 0}, dark},
                         {Mesh::box(0.1, 0.1, 1.3), {2.35, -0.07, 1.3}, {}, accent},
                         {Mesh::box(0.1, 0.1, 1.3), {-2.35, -0.07, 1.3}, {}, accent},
                         {Mesh::cylinder(0.4, 0.5, 0.8), {0.7, 0, 3.2}, {90, 0, 0}, dark},
                         {Mesh::cylinder(0.4, 0.5, 0.8), {-0.7, 0, 3.2}, {90, 0, 0}, dark}});
}

static Node3D& add_ship(Node& scene, const Vec3& at, const Vec3& turn = Vec3(0)) {
    // Built at the first call and then shared by all ships.
    static const MeshRef hull = small_ship();
    auto& ship = put(scene, hull, at, nullptr, turn);
    // The flames are children of the ship, so they move and turn with it. The engines end at 3.2 +
    // 0.4 = 3.6, and the balls at 3.7, stretched to double length, reach out behind them.
    for (const double side : {-0.7, 0.7})
        put(ship, Mesh::sphere(0.36), {side, 0, 3.7}, glow_material({0.45, 0.75, 1}, 6)).set_scale({1, 1, 2});
    return ship;
}

static void draw_shapes(Gallery& gallery) {
    Node3D& scene = fresh_scene(gallery, {0, 4, 17}, {0, 0, 0});
    const MeshRef shapes[] = {Mesh::box(2, 2, 2),
                              Mesh::prism(2, 2, 2),
                              Mesh::cylinder(1, 1, 2),
                              Mesh::cylinder(0, 1, 2),
                              Mesh::cylinder(0.6, 1, 2, 24),
                              Mesh::sphere(1.2, 24, 12),
                              Mesh::sphere(1, 12, 6, 2.8),
                              Mesh::capsule(0.7, 2.6),
                              Mesh::torus(0.8, 1.3, 48, 12),
                              Mesh::quad(),
                              rock(1.1, 3),
                              small_ship()};
    const auto clay = lit_material({0.7, 0.6, 0.5}, 0.2, 0.5);
    for (int i = 0; i < 12; ++i) {
        // The ship has to stay last in the list: index 11 alone gets no clay, so that its own
        // materials show, and half the size.
        const bool own_colors = i == 11;
        // Two rows of six, centred on x = 0: index 0 is at -8, index 5 at 8, and index 6 starts
        // the lower row at -8 again.
        const Vec3 at((i % 6 - 2.5) * 3.2, i < 6 ? 1.8 : -2, 0);
        put(scene, shapes[i], at, own_colors ? nullptr : clay, {20, 35, 0}).set_scale(own_colors ? 0.5 : 1);
    }
    gallery.save("shapes");
}

static void draw_materials(Gallery& gallery) {
    Node3D& scene = fresh_scene(gallery, {0, 0, 20}, {0, 0, 0});
    const auto ball = Mesh::sphere(1.1, 48, 24);
    for (int i = 0; i < 7; ++i) {
        // Seven columns from -7.8 to 7.8, in steps that leave a gap of 0.4 between balls of radius
        // 1.1.
        const double x = (i - 3) * 2.6;
        // The last value rises from 0.05 to 0.95 along this row and the next, which differ in
        // colour and in the value before it.
        put(scene, ball, {x, 6, 0}, lit_material({0.8, 0.5, 0.3}, 0, 0.05 + i * 0.15));
        put(scene, ball, {x, 3.4, 0}, lit_material({0.8, 0.7, 0.55}, 0.85, 0.05 + i * 0.15));
        // Dividing by 7.0 keeps the hue below 1, where the red of the first ball would come again.
        // The strength climbs from 0.25 to 5.65.
        put(scene, ball, {x, 0.8, 0}, glow_material(Color::from_hsv(i / 7.0, 0.7, 0.8), 0.25 + i * 0.9));
    }
    const auto emitting = lit_material({0.2, 0.7, 0.9}, 0.3, 0.5);
    emitting->emission = 1.5;
    const auto plated = lit_material({0.7, 0.75, 0.8}, 0.5, 0.4);
    plated->texture = plates(false), plated->normal_map = plates(true);
    // A copy, so the tiling changes the rock but not the box that wears the plated material. It
    // has to be made after the textures are set, or it would lack them.
    const auto tiled = std::make_shared<Material>(*plated);
    tiled->tiling = 0.7;
    const auto glass = lit_material(Color(0.5, 0.8, 1, 0.35), 0.1, 0.1);
    // The alpha of 0.35 needs a blend that mixes with what is behind.
    glass->blend = Blend::MIX;
    put(scene, ball, {-7.8, -2, 0}, emitting);
    put(scene, Mesh::box(1.8, 1.8, 1.8), {-5.2, -2, 0}, plated, {20, 30, 0});
    put(scene, rock(1.1, 5), {-2.6, -2, 0}, tiled, {0, 30, 0});
    put(scene, ball, {0, -2, 0}, glass);
    // Stands behind the glass ball as seen from the camera at z = 20, so that there is something
    // to see through it.
    put(scene, Mesh::box(0.7, 0.7, 0.7), {0, -2, -1.5}, lit_material({0.9, 0.3, 0.2}, 0, 0.5));
    put(scene, ball, {2.6, -2, 0}, additive_material(Color(0.3, 0.5, 1, 0.6), 1));
    // Turned 80 degrees away. Unless the material turns it to the camera, it would show at only
    // about 17% of its width.
    put(scene, Mesh::quad(), {5.2, -2, 0}, sprite_material({1, 0.8, 0.4}, 1, plates(false)), {0, 80, 0});
    put(scene, ball, {7.8, -2, 0}, shader_material(AIR, {0.4, 0.7, 1}));
    put(scene, ball, {-7.8, -5, 0}, shader_material(STAR, {1, 0.75, 0.4}));
    put(scene, Mesh::sphere(0.4, 24, 12), {-4, -5, 0}, shader_material(STAR, {0.6, 0.75, 1}));
    const auto corona = shader_material(CORONA, {0.6, 0.75, 1});
    // The corona is a flat square, which would shrink to a line when seen from its side.
    corona->faces_camera = true;
    // Same centre as the small star, and 3.2 wide, which is eight times its radius of 0.4. The
    // large star in draw_star() keeps the same proportion.
    put(scene, Mesh::quad(3.2, 3.2), {-4, -5, 0}, corona);
    const auto shield = shader_material(SHIELD, {0.4, 0.75, 1});
    // A unit vector to the left, up and towards the camera, so the hit lies on the visible side.
    shield->parameters.set("hit_direction", normalized(Vec3(-0.5, 0.4, 1)));
    // Set by hand, as a still picture needs one fixed moment of the effect.
    shield->parameters.set("t", 0.25);
    put(scene, ball, {0, -5, 0}, shield);
    const auto beam = shader_material(BEAM, {1, 0.4, 0.3});
    beam->parameters.set("fade", 1.0);
    put(scene, Mesh::cylinder(0.35, 0.35, 5, 8), {5.2, -5, 0}, beam, {0, 0, 80});
    // A thin bright core inside the wider beam. The two need the same place, length and turn to
    // stay on one axis.
    put(scene, Mesh::cylinder(0.07, 0.07, 5, 6), {5.2, -5, 0}, additive_material({1, 0.6, 0.5}, 2.5), {0, 0, 80});
    gallery.save("materials");
}

// Seas, land and snow, to be wrapped around a ball.
static TextureRef continents() {
    Image land(512, 256);
    const Noise noise(7, 2, 6);
    const Color ramp[] = {{0.05, 0.1, 0.25}, {0.1, 0.22, 0.45}, {0.25, 0.4, 0.3}, {0.5, 0.48, 0.35}, {0.9, 0.9, 0.92}};
    for (int y = 0; y < land.height(); ++y) {
        for (int x = 0; x < land.width(); ++x) {
            // Turns a pixel into a direction: x goes once around and y from pole to pole. The half
            // pixel takes the middle of a row, so no row falls exactly on a pole.
            const double around = x * TAU / land.width(), down = (y + 0.5) * PI / land.height(), out = std::sin(down);
            // Has length 1. At half height, x = 0 gives about (0, 0, 1) and x = 128 about (1, 0,
            // 0). Because the noise is read on the ball and not on the flat picture, the left and
            // right edges meet without a seam.
            const Vec3 way(std::sin(around) * out, std::cos(down), std::cos(around) * out);
            // Stays just below 4, so the step is at most 3 and the colour after it at most the
            // fifth and last. A full 4 would read past the end of the ramp.
            const double height = clamp01(noise.at(way) * 0.9 + 0.5) * 3.999;
            const int step = static_cast<int>(height);
            // Blends by the fraction within the step: noise 0 gives 1.9995, so step 1 is blended
            // almost wholly into the third colour.
            land.set_pixel(x, y, ramp[step].lerp(ramp[step + 1], height - step));
        }
    }
    return std::make_shared<Texture>(std::move(land), true);
}

static void draw_depth(Gallery& gallery) {
    // Far from the centre, where single floats are some centimetres apart, and a planet 280,000 units away.
    const Vec3 here(650000, 1200, -420000);
    // Camera, ships and planet are all placed relative to this point, so the view would be the
    // same at the centre. What differs is precision: at 650,000 neighbouring single floats are
    // 0.0625 apart.
    Node3D& scene = fresh_scene(gallery, here + Vec3(9, 4, 14), here, 65);
    gallery.app.view().world().environment.sky = make_sky({0.25, 0.4, 0.75}, {0.7, 0.4, 0.8}, 12);
    add_ship(scene, here, {0, 30, 0});
    for (int i = 0; i < 5; ++i)
        add_ship(scene, here + Vec3(-30 - i * 14, 6 + i * 3, -60 - i * 50), {0, -70 + i * 20.0, 10});
    const double radius = 60000;
    const Vec3 planet = here + Vec3(-110000, 20000, -250000);
    const auto ground = lit_material({1, 1, 1}, 0, 0.9);
    // The material is white, so the picture's colours come through unchanged.
    ground->texture = continents();
    put(scene, Mesh::sphere(radius, 96, 48), planet, ground);
    // The air is a larger ball round the same centre, reaching 2100 units above the ground.
    put(scene, Mesh::sphere(radius * 1.035, 64, 32), planet, shader_material(AIR, {0.4, 0.6, 0.9}));
    gallery.save("ship_before_planet");
}

static void draw_star(Gallery& gallery) {
    // The camera aims 16,000 to the left of the star, which puts the star right of the middle.
    Node3D& scene = fresh_scene(gallery, {0, 20000, 70000}, {-16000, 0, 0}, 65);
    gallery.app.view().world().environment.sky = make_sky({0.7, 0.3, 0.2}, {0.5, 0.2, 0.4}, 71);
    put(scene, Mesh::sphere(14000, 48, 24), {0, 0, 0}, shader_material(STAR, {1, 0.7, 0.4}));
    const auto corona = shader_material(CORONA, {1, 0.7, 0.4});
    corona->faces_camera = true;
    // Eight radii wide, so the glow can reach four radii from the centre.
    put(scene, Mesh::quad(8 * 14000, 8 * 14000), {0, 0, 0}, corona);
    gallery.save("star");
}

static void draw_explosion(Gallery& gallery) {
    Node3D& scene = fresh_scene(gallery, {0, 6, 30}, {0, 0, 0});
    gallery.app.view().world().environment.sky = make_sky({0.3, 0.2, 0.5}, {0.2, 0.5, 0.7}, 3);
    add_ship(scene, {-8, -1, 2}, {0, 60, 0});
    add_ship(scene, {7, 2, -3}, {0, -40, 10});
    auto& light = scene.add<Light>(Light::Kind::POINT, Color(1, 0.6, 0.3), 8, 40);
    // The tween belongs to the light that its function refers to, so the two end together.
    light.tween().value(8, 0, 1, [&light](double energy) { light.energy = energy; });
    auto& debris = scene.add<Particles>(Mesh::box(0.1, 1.2, 0.1), additive_material({1, 0.65, 0.3}, 4), 40, 1.6);
    // Nearly all splinters start at once and only one time, as in a blast rather than a fountain.
    debris.one_shot = true, debris.explosiveness = 0.95, debris.emission_radius = 1, debris.aligned = true;
    debris.speed_min = 8, debris.speed_max = 18, debris.damping_min = 4, debris.damping_max = 8;
    // The last colour has alpha 0, so the splinters fade out instead of vanishing at once.
    debris.colors[1] = {1, 0.6, 0.25, 0.9}, debris.colors[2] = {0.6, 0.15, 0.05, 0};
    const auto fire = additive_material({1, 0.55, 0.2}, 2);
    auto& ball = put(scene, Mesh::sphere(1, 32, 16), {0, 0, 0}, fire);
    ball.tween().value(
        1, 4, 0.6, [&ball](double size) { ball.set_scale(size); }, Ease::OUT_EXPO);
    // The material is captured by value, which keeps it alive for as long as the tween needs it.
    ball.tween().value(1, 0, 0.9, [fire](double alpha) { fire->color.a = static_cast<float>(alpha); });
    // The effects last between 0.6 and 1.6, so at 0.35 all of them are still under way.
    gallery.run(0.35);
    gallery.save("explosion");
}

static void draw_inner_view(Gallery& gallery) {
    // The outer stage gets no models, only the sky below, so that it can be seen around and
    // through the inner view.
    fresh_scene(gallery, {0, 0, 10}, {0, 0, 0});
    gallery.app.view().world().environment.sky = make_sky({0.2, 0.5, 0.6}, {0.3, 0.3, 0.8}, 40);
    auto& box = gallery.app.view().root().add<ViewBox>();
    box.set_position({240, 100});
    box.set_size({800, 600});
    View& inner = box.inner();
    // Has to come before the environment is set below, so that those settings and the three suns
    // stay in the inner world and leave the outer one as it is.
    inner.give_own_world();
    // Lets the outer sky show behind the ship.
    inner.transparent = true;
    inner.samples = 4;
    auto& scene = inner.add<Node3D>();
    auto& camera = scene.add<Camera>();
    camera.fov = 32;
    camera.set_position({8, 5, 11});
    camera.look_at({0, 0, 0.5});
    add_ship(scene, {0, 0, 0});
    inner.world().environment.ambient = {0.4, 0.5, 0.6};
    inner.world().environment.ambient_energy = 0.7;
    inner.world().environment.tone = ToneCurve::FILMIC;
    // The strongest light comes from above. The bluish one is turned 190 degrees from it, almost
    // the opposite way, and lights the far edges. The weak third one shines upwards from below.
    scene.add<Light>(Light::Kind::SUN, Color(1, 1, 1), 1.7).set_rotation_deg({-35, -40, 0});
    scene.add<Light>(Light::Kind::SUN, Color(0.5, 0.75, 1), 0.9).set_rotation_deg({-15, 150, 0});
    scene.add<Light>(Light::Kind::SUN, Color(1, 1, 1), 0.35).set_rotation_deg({40, 60, 0});
    gallery.run(0.1);
    gallery.save("inner_view");
    // The box hangs on the app's root view and not on the stage, so it is taken away by hand
    // before the next drawing. The references into it end here.
    box.remove();
}

static void draw_lamps(Gallery& gallery) {
    Node3D& scene = fresh_scene(gallery, {0, 9, 16}, {0, 0, 0});
    put(scene, Mesh::box(24, 0.5, 16), {0, -1.5, 0}, lit_material({0.5, 0.52, 0.55}, 0.3, 0.4));
    const Color colors[] = {{1, 0.3, 0.2}, {0.3, 1, 0.4}, {0.3, 0.5, 1}, {1, 0.8, 0.3}};
    for (int i = 0; i < 4; ++i) {
        put(scene, Mesh::capsule(0.5, 2), {i * 5 - 7.5, 0, 0}, lit_material({0.8, 0.8, 0.8}, 0, 0.4));
        // Each lamp is 1.3 to the right of its capsule and 1.5 in front. Its range of 5 equals the
        // distance between lamps, so neighbouring colours overlap on the floor.
        scene.add<Light>(Light::Kind::POINT, colors[i], 3, 5).set_position({i * 5 - 6.2, 0.5, 1.5});
    }
    auto& spot = scene.add<Light>(Light::Kind::SPOT, Color(0.9, 0.95, 1), 6, 24);
    spot.cone = 32;
    // The only light here that is told to cast shadows.
    spot.shadows = true;
    spot.set_position({-5, 8, -7});
    spot.look_at({0, -1, -2});
    // Hangs above the floor in the path of the spot, so that its shadow falls clear of it.
    add_ship(scene, {0, 1.2, -3}, {0, 60, 0});
    gallery.save("lamps");
}

static void draw_rendering(Gallery& gallery) {
    draw_shapes(gallery);
    draw_materials(gallery);
    draw_depth(gallery);
    draw_star(gallery);
    draw_explosion(gallery);
    draw_inner_view(gallery);
    draw_lamps(gallery);
}

static const GalleryTopic RENDERING("rendering", "shapes, materials, light and depth", draw_rendering);

} // namespace kt
