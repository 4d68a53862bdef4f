/*
 * Measures, on a headless game whose pilot has undocked, how long it takes to enter a star system
 * and how long one step takes beside a belt in Slag.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "sim/ship.h"

namespace kt {

// A game in space, somewhere in the galaxy.
struct Traveller : HeadlessGame {
    Traveller() {
        game->travel.undock();
        // The benchmark library decides how many steps are run, so the ship must outlast whatever
        // number that is.
        game->player->invulnerable = true;
    }
};

static void enter_a_system(benchmark::State& state) {
    Traveller traveller;
    size_t next = 0;
    for (auto _ : state) {
        // The modulo starts again at the first row when there are more iterations than systems.
        const SystemDef& system = GameData::SYSTEMS.rows()[next++ % GameData::SYSTEMS.size()];
        traveller.game->star_system.enter(system.id);
        state.PauseTiming();
        traveller.app.step(); // frees the last one
        state.ResumeTiming();
    }
}
BENCHMARK(enter_a_system)->Unit(benchmark::kMillisecond);

static void frame_among_pirates(benchmark::State& state) {
    Traveller traveller;
    traveller.game->star_system.enter("Slag"); // six belts with two pirates each
    traveller.game->player->set_position(traveller.game->star_system.belts[0]->position());
    for (auto _ : state) traveller.app.step();
}
BENCHMARK(frame_among_pirates)->Unit(benchmark::kMicrosecond);

} // namespace kt
