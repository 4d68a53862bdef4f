#include <benchmark/benchmark.h>

#include "bench/late_game.h"

namespace kt {

// What the player waits for. The disk has its time between two saves.
static void late_game_saved(benchmark::State& state) {
    LateGame late;
    for (auto _ : state) {
        late.game->save_game();
        state.PauseTiming();
        late.game->finish_saving();
        state.ResumeTiming();
    }
    state.counters["kB"] = static_cast<double>(std::filesystem::file_size(user_file("kestrune_save.json"))) / 1000;
}
BENCHMARK(late_game_saved)->Unit(benchmark::kMillisecond);

static void late_game_loaded(benchmark::State& state) {
    LateGame late;
    for (auto _ : state) late.game->load_game();
}
BENCHMARK(late_game_loaded)->Unit(benchmark::kMillisecond);

} // namespace kt
