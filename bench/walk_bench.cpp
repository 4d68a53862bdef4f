// How long the station's rooms take to draw for a pilot on foot. The aim is at most one and a half times as long as
// `draw_fight/with_sky_and_glow`, or twice with what only good graphics cards get, measured on one of them.

#include <benchmark/benchmark.h>

#include "data/data.h"
#include "engine/app.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/ui/view.h"
#include "game/pilot.h"
#include "screen/station/pilot_figure.h"
#include "screen/station/station_plan.h"
#include "screen/station/station_scene.h"
#include "sim/space_sky.h"

namespace kt {

// The camera stands behind the pilot's right shoulder.
static void draw_walk(benchmark::State& state, const Vec2& pilot, double yaw, bool fine) {
    App app({.mode = App::Mode::OFFSCREEN});
    app.view().set_pixel_size(1280, 800);
    app.view().samples = fine ? 4 : 1;
    auto& scene = app.view().add<StationScene>(fine);
    scene.show_station("Meridian Trade Hub", true, SpaceSky::sky_of(GameData::SYSTEMS["Halcyon"]));
    scene.show_ship("pyre");
    const Vec3 feet(pilot.x, ground_height(pilot), pilot.y);
    scene.place_pilot(feet, radians(yaw));
    scene.camera.set_rotation_deg({-3, yaw, 0});
    scene.camera.set_position(feet + UP * 1.62 + scene.camera.orientation() * Vec3(0.55, 0.3, 3.4));

    Texture picture(1280, 800);
    Renderer& renderer = *Renderer::instance();
    const auto frame = [&] {
        scene.animate(1.0 / 60);
        scene.pilot.walk(4.2, 1.0 / 60);
        renderer.begin_frame();
        renderer.draw(app.view(), {}, &picture);
        renderer.wait();
    };
    for (int i = 0; i < 10; ++i) frame();
    for (auto _ : state) frame();
    state.counters["draw_calls"] = renderer.stats().draw_calls;
    state.counters["triangles"] = renderer.stats().triangles;
}

static const bool LISTED = [] {
    const struct {
        const char* name;
        Vec2 pilot;
        double yaw;
    } places[] = {{"first_look", {0, 6}, 0},
                  {"concourse", {-3, 24}, -15},
                  {"hangar", {0, -6}, 0},
                  {"kiosk", {-20.5, -4.5}, 180},
                  {"below_the_ship", {9, -26}, 30}};
    for (const bool fine : {false, true})
        for (const auto& [name, pilot, yaw] : places)
            benchmark::RegisterBenchmark(
                (std::string("draw_walk/") + name + (fine ? "/fine" : "")).c_str(),
                [pilot = pilot, yaw = yaw, fine](benchmark::State& state) { draw_walk(state, pilot, yaw, fine); })
                ->Unit(benchmark::kMillisecond)
                ->UseRealTime();
    return true;
}();

} // namespace kt
