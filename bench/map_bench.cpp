/*
 * Times one redraw of the star map together with the app step after it, at three zooms. The map is
 * opened and given a destination before the loop.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "game/travel.h"
#include "screen/hud.h"
#include "screen/windows/star_map.h"
#include "screen/windows/star_map_canvas.h"

namespace kt {

// At the whole galaxy, as it opens, and quite near.
static void star_map_redrawn(benchmark::State& state) {
    HeadlessGame in;
    StarMap& map = in.hud().window<StarMap>();
    map.toggle();
    in.game->travel.set_destination(std::string(GameData::SYSTEMS.rows()[90].id));
    // Benchmark arguments are whole numbers, so they count tenths: 10, 36 and 140 become 1.0, 3.6
    // and 14.0.
    map.canvas->zoom = static_cast<double>(state.range(0)) / 10;
    for (auto _ : state) {
        map.canvas->redraw();
        in.app.step();
    }
}
BENCHMARK(star_map_redrawn)->Arg(10)->Arg(36)->Arg(140)->Unit(benchmark::kMicrosecond);

} // namespace kt
