#include <benchmark/benchmark.h>

#include <thread>

#include "data/data.h"
#include "engine/app.h"
#include "engine/render/image.h"

using namespace kt;

// What the first list of 300 icons waits for: each icon is first asked for only once in a program.
static void ask_for(benchmark::State& state, size_t first) {
    const auto& ids = GameData::item_ids();
    for (auto _ : state)
        for (size_t i = first; i < first + 300; ++i) benchmark::DoNotOptimize(GameData::icon(ids[i]));
}

static void first_300_icons_from_disk(benchmark::State& state) { ask_for(state, 0); }
BENCHMARK(first_300_icons_from_disk)->Iterations(1)->Unit(benchmark::kMillisecond);

static void first_300_icons_prepared(benchmark::State& state) {
    const App app({.mode = App::Mode::HEADLESS});
    GameData::prepare_icons();
    std::this_thread::sleep_for(std::chrono::seconds(3));
    ask_for(state, 300);
}
BENCHMARK(first_300_icons_prepared)->Iterations(1)->Unit(benchmark::kMillisecond);
