/*
 * Times the blueprint catalogue: building it from scratch, and the small questions that lists ask
 * about one item.
 */
#include <benchmark/benchmark.h>

#include "data/data.h"
#include "data/production.h"

using namespace kt;

static void all_blueprints(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Production::build_blueprints());
}
BENCHMARK(all_blueprints)->Unit(benchmark::kMillisecond);

// Every list of items asks these for each of its rows.
static void name_and_volume_of_an_item(benchmark::State& state) {
    // A round asks for both name and volume, so the time is for the pair.
    for (auto _ : state) {
        benchmark::DoNotOptimize(GameData::item_name("bp_shield_hardener_multi_2"));
        benchmark::DoNotOptimize(GameData::item_volume("bp_shield_hardener_multi_2"));
    }
}
BENCHMARK(name_and_volume_of_an_item);

static void where_a_blueprint_is_sold(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Production::sold_in("rustcrown", "bp_shield_hardener_multi_2"));
}
BENCHMARK(where_a_blueprint_is_sold);
