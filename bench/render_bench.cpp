// How long a busy fight takes to draw: 300 ships of 20 parts, all moving, 130 rocks and 6 planets.

#include <benchmark/benchmark.h>

#include <glm/geometric.hpp>

#include "data/data.h"
#include "engine/app.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/render/image.h"
#include "engine/render/light.h"
#include "engine/render/model_node.h"
#include "engine/render/noise.h"
#include "engine/render/renderer.h"
#include "engine/render/world_3d.h"
#include "engine/ui/view.h"
#include "sim/space_sky.h"

namespace kt {

// A hull of 20 parts, three of them round, as the game's own hulls have.
static MeshRef make_hull(Random& random) {
    // The colour is drawn from the generator that also places the parts, so the order of the draws
    // decides how every later hull looks.
    const auto hull = lit_material(Color::from_hsv(random.real(), 0.2, 0.6), 0.35, 0.45);
    const auto dark = lit_material({0.2, 0.22, 0.25}, 0.3, 0.6), light = glow_material({0.3, 0.85, 1}, 1.3);
    std::vector<MeshPart> parts = {{Mesh::prism(2.6, 3.8, 1.4), {0, 0, -1.3}, {-90, 0, 0}, hull},
                                   {Mesh::box(2, 1.26, 2.9), {0, 0, 1.7}, {}, hull},
                                   {Mesh::sphere(0.5, 12, 6), {0, 0.9, 0}, {}, dark}};
    for (const double side : {-0.7, 0.7})
        parts.push_back({Mesh::cylinder(0.4, 0.5, 0.8), {side, 0, 3.2}, {90, 0, 0}, dark});
    // Five parts are there already, so this adds 15 boxes.
    while (parts.size() < 20) {
        // A random direction, stretched to an ellipsoid that is longest along z like the body, so
        // the boxes sit around it.
        const Vec3 at = random.direction() * Vec3(1.2, 0.7, 2.5);
        const double size = random.range(0.3, 1);
        parts.push_back({Mesh::box(size, 0.3, size * 2), at, {}, random.chance(0.2) ? light : dark});
    }
    // One mesh for all the parts, so a ship needs a single node.
    return Mesh::merged(std::move(parts));
}

// Builds a scene in an app without a window and draws it into a texture. The constructor sets up
// everything that stays the same; draw() chooses sky and glow, moves the ships and does the
// timing.
class Fight {
public:
    explicit Fight(bool empty) : _app({.mode = App::Mode::OFFSCREEN}) {
        // A fixed seed, so that each run draws the same scene and times can be compared.
        Random random(5);
        _app.view().set_pixel_size(1280, 800);
        auto& scene = _app.view().add<Node3D>();
        auto& camera = scene.add<Camera>();
        camera.set_position({0, 60, 320});
        camera.look_at({0, 0, 0});
        // The empty scene keeps its camera but has no lights or objects, and shows what a frame
        // costs by itself.
        if (empty) return;
        scene.add<Light>(Light::Kind::SUN, Color(1, 0.95, 0.9), 1.8).set_rotation_deg({-40, 30, 0});
        scene.add<Light>(Light::Kind::SUN, Color(0.6, 0.72, 0.95), 0.7).set_rotation_deg({-20, -120, 0});
        std::vector<MeshRef> hulls;
        // The 300 ships share these 20 meshes, about 15 ships to a mesh.
        for (int i = 0; i < 20; ++i) hulls.push_back(make_hull(random));
        for (int i = 0; i < 300; ++i) {
            auto& ship = scene.add<ModelNode>(random.pick(hulls));
            ship.set_position({random.range(-450, 450), random.range(-120, 120), random.range(-500, 260)});
            ship.set_scale(random.range(0.8, 3));
            _ships.push_back(&ship);
        }
        for (int i = 0; i < 130; ++i) {
            const Noise noise(random.bits(), 1.3, 3);
            // Moves a point along its own direction from the centre: where the noise is 0.5, the
            // factor is 1 + 0.55 * 0.5 = 1.275. Each rock has noise of its own and therefore a
            // mesh of its own.
            const auto lump = [&](const Vec3& v) { return v * (1 + 0.55 * noise.at(v)); };
            const auto rock = Mesh::displaced(*Mesh::sphere(1, 14, 9), lump);
            auto& node = scene.add<ModelNode>(rock, lit_material({0.4, 0.36, 0.32}, 0.1, 0.9));
            node.set_scale(random.range(12, 45));
            node.set_position(random.direction(0.8) * random.range(500, 1300));
        }
        for (int i = 0; i < 6; ++i) {
            auto& planet = scene.add<ModelNode>(Mesh::sphere(6000, 96, 48), lit_material({0.4, 0.5, 0.6}, 0, 0.9));
            // The planets stand in a row from x = -55,000 to 55,000. With 22,000 between centres
            // and a radius of 6,000 they don't touch.
            planet.set_position({(i - 2.5) * 22000, 4000, -60000});
        }
        Environment& environment = _app.view().world().environment;
        environment.ambient = {0.3, 0.33, 0.42};
        environment.ambient_energy = 0.45;
    }

    void draw(benchmark::State& state, bool sky, bool glow) {
        Environment& environment = _app.view().world().environment;
        environment.glow = glow;
        environment.sky = sky ? SpaceSky::sky_of(GameData::SYSTEMS["Halcyon"]) : nullptr;
        Renderer& renderer = *Renderer::instance();
        const auto frame = [&] {
            _time += 1.0 / 60;
            for (size_t i = 0; i < _ships.size(); ++i) {
                // An angle in radians that grows by 0.3 a second. Adding i gives each ship another
                // heading.
                const double way = _time * 0.3 + static_cast<double>(i);
                _ships[i]->set_orientation(rotation_deg({0, degrees(way), 0}));
                // A step of 0.05 at a turn of 0.005 radians a frame makes a circle with a radius
                // of about 10, so the ships keep moving but stay near their places.
                _ships[i]->set_position(_ships[i]->position() + _ships[i]->forward() * 0.05);
            }
            renderer.begin_frame();
            renderer.draw(_app.view(), {}, &_picture);
            // Waiting belongs to the frame, so the time covers the rendering and not just handing
            // it over. Much of that can pass without work on this thread, which is why the
            // benchmarks below use real time.
            renderer.wait();
        };
        // Ten frames beforehand keep the cost of first use out of the timing.
        for (int i = 0; i < 10; ++i) frame();
        for (auto _ : state) frame();
        const RenderStats stats = renderer.stats();
        state.counters["draw_calls"] = stats.draw_calls;
        state.counters["triangles"] = stats.triangles;
        state.counters["objects"] = stats.objects;
    }

private:
    // Members are built in this order and destroyed in reverse, so the app is there before the
    // picture and outlasts it.
    App _app;
    Texture _picture{1280, 800};
    // Not owned: the nodes belong to the scene. Without ships the loop in draw() has nothing to
    // move.
    std::vector<ModelNode*> _ships;
    double _time = 0;
};

// The scene is built anew in each call, but before the timed loop.
static void draw_nothing(benchmark::State& state) { Fight(true).draw(state, false, false); }
static void draw_fight(benchmark::State& state, bool sky, bool glow) { Fight(false).draw(state, sky, glow); }

BENCHMARK(draw_nothing)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(draw_fight, plain, false, false)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(draw_fight, with_sky, true, false)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(draw_fight, with_glow, false, true)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(draw_fight, with_sky_and_glow, true, true)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace kt
