/*
 * Times rebuilding two hull screens, the comparison of eight hulls and the largest ship tree. Each
 * round builds the content anew and settles its layout; end_frame then runs a frame off the clock,
 * so that discarded controls don't pile up.
 */
#include <algorithm>

#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "screen/hud.h"
#include "screen/windows/compare_window.h"
#include "screen/windows/ship_tree.h"

namespace kt {

// What was there before is freed at the end of the frame.
static void end_frame(benchmark::State& state, HeadlessGame& at) {
    state.PauseTiming();
    at.app.step();
    state.ResumeTiming();
}

static void eight_hulls_compared(benchmark::State& state) {
    HeadlessGame at;
    CompareWindow& window = at.hud().window<CompareWindow>();
    for (const char* hull : {"wren", "dart", "lancer", "ember", "helios", "atlas", "mule", "goliath"})
        window.put(ItemSubject{hull});
    window.open();
    for (auto _ : state) {
        window.renew();
        window.refresh();
        window.settle();
        end_frame(state, at);
    }
}
BENCHMARK(eight_hulls_compared)->Unit(benchmark::kMicrosecond);

// After every bounty.
static void fullest_ship_tree(benchmark::State& state) {
    HeadlessGame at;
    // The choice is shared by all ShipTree objects, so it is made before one is built. The line
    // with the longest tree is the heaviest case.
    ShipTree::selected =
        std::ranges::max(GameData::SHIP_LINES, {}, [](const auto& line) { return line.tree.size(); }).id;
    auto& box = at.hud().add<Column>();
    for (auto _ : state) {
        box.remove_children();
        box.add<ShipTree>().build(at.hud(), "core");
        box.settle();
        end_frame(state, at);
    }
}
BENCHMARK(fullest_ship_tree)->Unit(benchmark::kMicrosecond);

} // namespace kt
