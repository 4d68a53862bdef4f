#include <benchmark/benchmark.h>

#include "engine/base/random.h"
#include "game/ships.h"
#include "tests/sim/battle.h"

using namespace kt;

// One frame of a running fight in which nobody dies and nobody runs dry. The worst system holds 300 ships, which have
// 1 ms of each frame.
static void a_frame_of_a_fight(benchmark::State& state) {
    static constexpr std::string_view HULLS[] = {"wren", "leviathan", "bastion", "monolith", "rampart", "talon"};
    Battle battle;
    for (int i = 0; i < state.range(0); ++i) {
        const Vec3 place = dice().direction() * dice().range(200, 2000);
        Ship& ship =
            battle.join(HULLS[i / 2 % std::size(HULLS)], i % 2 ? ShipFaction::PIRATE : ShipFaction::CAPSULEER, place);
        ship.max_hull = ship.hull = ship.max_cap = ship.cap = 1e15;
    }
    for (int i = 0; i < 1200; ++i) battle.frame();
    for (auto _ : state) battle.frame();
    int running = 0;
    for (const Ref<Ship>& ship : battle.ships)
        for (const ModuleState& module : ship->modules) running += module.active && module.started;
    state.counters["modules"] = running;
}
BENCHMARK(a_frame_of_a_fight)->Arg(50)->Arg(150)->Arg(300)->Arg(500)->Unit(benchmark::kMicrosecond);
