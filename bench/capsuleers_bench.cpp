#include <benchmark/benchmark.h>

#include "bench/in_game.h"
#include "world/capsuleers.h"

namespace kt {

static void new_roster(benchmark::State& state) {
    const InGame in;
    for (auto _ : state) in.game->capsuleers->generate();
}
BENCHMARK(new_roster)->Unit(benchmark::kMillisecond);

// A second in the life of all pilots.
static void everybody_lives(benchmark::State& state) {
    const InGame in;
    Capsuleers& capsuleers = *in.game->capsuleers;
    for (auto _ : state)
        for (const auto& pilot : capsuleers.pilots) capsuleers._tick_abstract(*pilot, 1, false);
}
BENCHMARK(everybody_lives)->Unit(benchmark::kMicrosecond);

} // namespace kt
