/*
 * Times questions about the star map and regional markets that screens ask in bulk: a route, jump
 * counts, systems within range, and modules on sale.
 */
#include <benchmark/benchmark.h>

#include "data/data.h"
#include "galaxy/light_years.h"
#include "galaxy/routes.h"

using namespace kt;

static void longest_route(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Routes::find("Wyngard", "Hesum"));
}
BENCHMARK(longest_route);

// One round covers every system, so the time is for the whole list and not for a single route.
static void jumps_to_every_system(benchmark::State& state) {
    for (auto _ : state)
        for (const SystemDef& system : GameData::SYSTEMS) benchmark::DoNotOptimize(Routes::jumps("Halcyon", system.id));
}
BENCHMARK(jumps_to_every_system);

static void systems_in_jump_range(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(GalaxyLy::within("Halcyon", 22));
}
BENCHMARK(systems_in_jump_range);

// A market screen asks this for everything in the catalogue.
static void modules_on_sale(benchmark::State& state) {
    // Likewise a whole catalogue per round.
    for (auto _ : state)
        for (const ModuleDef& module : GameData::MODULES)
            benchmark::DoNotOptimize(GameData::region_sells_module("rustcrown", module.id));
}
BENCHMARK(modules_on_sale);
