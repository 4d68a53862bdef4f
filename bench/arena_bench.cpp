#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "engine/base/math.h"
#include "game/raids/raid_data.h"
#include "game/raids/raids.h"
#include "game/star_system.h"

namespace kt {

// What happens in the dark on the way into each raid.
static void arena_is_built(benchmark::State& state) {
    const HeadlessGame in;
    Raids& raids = *in.game->raids;
    const RaidDef& raid = RaidData::RAIDS.begin()[state.range(0)];
    state.SetLabel(std::string(raid.id));
    for (auto _ : state) {
        raids.arena = in.game->star_system.world.add<Node3D>();
        benchmark::DoNotOptimize(RaidFights::build_arena(raids, raid));
        state.PauseTiming();
        raids.arena->remove();
        state.ResumeTiming();
    }
}
BENCHMARK(arena_is_built)->DenseRange(0, 3)->Unit(benchmark::kMillisecond);

// Every sort of zone at once, three of each; their fight has nothing else to do.
static void zones_last(benchmark::State& state) {
    const HeadlessGame in;
    Fight fight;
    fight.start(*in.game->raids);
    for (int i = 0; i < 3; ++i) {
        fight.zone(ZoneShape::SPHERE, {.t = 1e9});
        fight.zone(ZoneShape::SPHERE, {.t = 1e9, .dps = 0.1, .hazard = true});
        fight.zone(ZoneShape::BAND, {.r = 300, .r2 = 1200, .t = 1e9});
        fight.zone(ZoneShape::LINE, {.r = 90, .r2 = 4500, .t = 1e9});
        fight.zone(ZoneShape::CONE, {.r2 = 4000, .t = 1e9});
    }
    for (auto _ : state) fight.tick(1.0 / 60);
    fight.cleanup();
}
BENCHMARK(zones_last)->Unit(benchmark::kMicrosecond);

} // namespace kt
