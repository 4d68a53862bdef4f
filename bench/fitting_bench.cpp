/*
 * Times the planning of a fit and the redrawing of the fitting window, both with the whole module
 * catalogue at hand. Supplies and hangar are filled before the loops, so their cost doesn't count.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "game/fitting/fit_plan.h"
#include "game/stores.h"
#include "screen/windows/fitting_window.h"

namespace kt {

static const HullDef& hull_with_most_slots() {
    // Hulls flown only by NPCs count as having no slots, so they can't win over a hull that has
    // some.
    const auto slots = [](const HullDef& hull) { return hull.npc ? 0 : hull.high + hull.mid + hull.low; };
    return *std::ranges::max_element(GameData::SHIPS, {}, slots);
}

static FitSupplies one_of_each() {
    FitSupplies supplies{.market = true, .region = std::string(GameData::system_region("Halcyon"))};
    for (const ModuleDef& module : GameData::MODULES) supplies.add(module.id, 1);
    return supplies;
}

static void fit_planned(benchmark::State& state) {
    const HullDef& hull = hull_with_most_slots();
    const FitSupplies supplies = one_of_each();
    for (auto _ : state) benchmark::DoNotOptimize(make_fit_plan(hull, supplies).cost);
}
BENCHMARK(fit_planned)->Unit(benchmark::kMicrosecond);

// The screen with a row for every module of the catalogue. `rebuilt`: other rows each time.
static void fitting_refreshed(benchmark::State& state, bool rebuilt) {
    HeadlessGame in;
    SpaceGame& game = *in.game;
    for (const ModuleDef& module : GameData::MODULES) game.stores.hangar()[module.id] = 1;
    auto& window = in.hud().window<FittingWindow>();
    window.open();
    for (int i = 0; i < 5; ++i) in.app.step();
    for (auto _ : state) {
        // The first round takes the only laser; the next finds none and puts one back. So its row
        // comes and goes. For same_rows the test stops at `rebuilt` and the hangar stays as it is.
        if (rebuilt && game.stores.take(Store::HANGAR, "pulse_laser_1", 1) == 0)
            game.stores.add(Store::HANGAR, "pulse_laser_1", 1);
        window.renew();
        in.app.step();
    }
}
BENCHMARK_CAPTURE(fitting_refreshed, same_rows, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(fitting_refreshed, other_rows, true)->Unit(benchmark::kMicrosecond);

} // namespace kt
