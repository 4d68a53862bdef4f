#include <benchmark/benchmark.h>

#include "bench/raid_group.h"

namespace kt {

// A frame of a long fight, with every wingman there, beside one in which they only wait. The picture isn't in it.
static void frame_of_a_raid(benchmark::State& state) {
    const FightDef& fight = RaidData::FIGHTS.rows()[state.range(0)];
    state.SetLabel(std::string(fight.id));
    RaidGroup group;
    Raids& raids = group.raids;
    group.begin_fight(fight.id);
    for (double rest = 60; rest > 0; rest -= group.step())
        for (Ship* member : raids.members()) member->invulnerable = true;
    for (auto _ : state) group.step();
}
BENCHMARK(frame_of_a_raid)->DenseRange(0, 6)->Unit(benchmark::kMicrosecond);

static void frame_before_a_raid(benchmark::State& state) {
    RaidGroup group;
    for (int i = 0; i < 100; ++i) group.step();
    for (auto _ : state) group.step();
}
BENCHMARK(frame_before_a_raid)->Unit(benchmark::kMicrosecond);

} // namespace kt
