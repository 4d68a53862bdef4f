/*
 * Measures the interface in space among many objects, the same interface after docking, and a
 * refresh of the overview alone. The fixture builds the scene with whole app steps; the timed
 * frames then update, lay out and draw the interface without such a step, so the simulation's cost
 * stays out.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "game/core/camera_rig.h"
#include "game/pirates.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/hud/brackets.h"
#include "screen/hud/overview.h"

namespace kt {

// A pilot amid 300 objects, all on the screen, who aims at as many as the ship can: 8.
struct CrowdedSky : HeadlessGame {
    CrowdedSky() {
        game->travel.undock();
        app.step(0.1);
        Ship& ship = *game->player;
        // Sixty pirates are about to appear, and the benchmarks go on using this ship.
        ship.invulnerable = true;
        std::vector<Ref<SpaceObject>> targets;
        const Camera& camera = game->camera_rig->camera;
        const Vec2 screen = app.view().canvas_size();
        for (int i = 0; i < 300; ++i) {
            const bool foe = i < 60;
            SpaceObject& object = foe ? game->pirates.add(game->pirates.pick_hull())
                                      : game->star_system.add("Wreck", ObjectKind::WRECK, 4);
            // A grid of 20 columns and 15 rows, each object in the middle of its cell. i / 20 is a
            // whole-number division, so object 45 is in column 5 and row 2, at 0.275 of the width
            // and 0.167 of the height.
            const Vec2 at = screen * Vec2((i % 20 + 0.5) / 20, (i / 20 + 0.5) / 15);
            object.set_position(camera.global_position() + camera.ray_direction(at) * (300.0 + i));
            if (i < 8) targets.emplace_back(&object);
        }
        app.step(0.5);
        // Set directly, so no locking has to be waited for. The eight targets are all pirates,
        // since the first 60 objects are.
        ship.locked = targets;
        ship.active_target = targets.front();
    }
};

// What the interface adds to a frame: everything that it works out, lays out and draws.
static void frame_of_the_hud(CrowdedSky& sky) {
    Hud& hud = sky.hud();
    hud.run_update(1.0 / 60);
    for (const auto& part : hud.children()) part->run_update(1.0 / 60);
    sky.app.view().layout();
    sky.app.view().draw();
}

static void the_hud_in_a_crowded_sky(benchmark::State& state) {
    CrowdedSky sky;
    for (auto _ : state) {
        // A small shift in each pass, so that directions and distances to the objects aren't those
        // of the last frame.
        sky.game->player->set_position(sky.game->player->position() + Vec3(0.01, 0, 0));
        frame_of_the_hud(sky);
    }
    state.counters["brackets"] = static_cast<double>(sky.hud().brackets->hits().size());
}
BENCHMARK(the_hud_in_a_crowded_sky)->Unit(benchmark::kMicrosecond);

static void the_hud_while_docked(benchmark::State& state) {
    CrowdedSky sky;
    sky.game->travel.dock(*sky.game->star_system.first(ObjectKind::STATION));
    sky.app.step(0.5);
    for (auto _ : state) frame_of_the_hud(sky);
}
BENCHMARK(the_hud_while_docked)->Unit(benchmark::kMicrosecond);

static void the_overview_is_refreshed(benchmark::State& state) {
    CrowdedSky sky;
    for (auto _ : state) sky.hud().overview->refresh();
}
BENCHMARK(the_overview_is_refreshed)->Unit(benchmark::kMicrosecond);

} // namespace kt
