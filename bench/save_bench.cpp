#include <benchmark/benchmark.h>

#include "bench/late_game.h"
#include "game/save_file.h"

namespace kt {

// What the player waits for. The disk has its time between two saves.
static void late_game_saved(benchmark::State& state) {
    LateGame late;
    for (auto _ : state) {
        late.game->save();
        state.PauseTiming();
        late.game->save_file.finish();
        state.ResumeTiming();
    }
    state.counters["kB"] = static_cast<double>(std::filesystem::file_size(user_file("kestrune_save.json"))) / 1000;
}
BENCHMARK(late_game_saved)->Unit(benchmark::kMillisecond);

static void late_game_loaded(benchmark::State& state) {
    LateGame late;
    for (auto _ : state) late.game->save_file.read();
}
BENCHMARK(late_game_loaded)->Unit(benchmark::kMillisecond);

} // namespace kt
