#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"

namespace kt {

static void new_roster(benchmark::State& state) {
    const HeadlessGame in;
    for (auto _ : state) in.game->capsuleers->clear(), in.game->capsuleers->generate();
}
BENCHMARK(new_roster)->Unit(benchmark::kMillisecond);

// A second in the life of all pilots.
static void everybody_lives(benchmark::State& state) {
    const HeadlessGame in;
    Capsuleers& capsuleers = *in.game->capsuleers;
    for (auto _ : state)
        for (const auto& pilot : capsuleers.pilots) capsuleers.pass_time(*pilot, 1, false);
}
BENCHMARK(everybody_lives)->Unit(benchmark::kMicrosecond);

// Half a second for the pilots who fly in Halcyon: a thought of each, and of the galaxy behind them.
static void pilots_think(benchmark::State& state) {
    HeadlessGame in;
    Capsuleers& capsuleers = *in.game->capsuleers;
    for (const auto& pilot : capsuleers.pilots) {
        pilot->system = GameData::SYSTEMS.find(in.game->pilot.system);
        if (pilot->state == CapsuleerState::WORK) capsuleers.spawn(*pilot, Capsuleers::Entry::WORK);
    }
    state.counters["ships"] = static_cast<double>(capsuleers.live_ships().size());
    for (auto _ : state) {
        capsuleers.run_update(0.5);
        state.PauseTiming();
        in.app.step();
        state.ResumeTiming();
    }
}
BENCHMARK(pilots_think)->Unit(benchmark::kMicrosecond)->Iterations(2000);

} // namespace kt
