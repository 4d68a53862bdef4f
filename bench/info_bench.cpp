/*
 * Times two ways into the information pages: showing the page of one item, done for three ids, and
 * filling a context menu with an entry that would lead to a page. The headless game is built
 * before the timed loop, so its cost stays out of the result.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "screen/context_menu.h"
#include "screen/windows/info_window.h"

namespace kt {

// From the click to the finished layout, while the page's window is open.
static void info_page(benchmark::State& state, std::string_view id) {
    const HeadlessGame in;
    Hud& hud = in.hud();
    for (auto _ : state) {
        hud.info_page().show_item(id);
        // The page just shown is taken to be the last of the list, which must not be empty here.
        hud.info_windows().back()->settle();
    }
}
BENCHMARK_CAPTURE(info_page, module, "stasis_web_2")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(info_page, hull, "mule")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(info_page, blueprint, "bp_mule")->Unit(benchmark::kMicrosecond);

static void info_menu(benchmark::State& state) {
    const HeadlessGame in;
    Hud& hud = in.hud();
    for (auto _ : state) {
        hud.menu->begin("Halcyon");
        hud.menu->add_info([&hud] { hud.info_page().show_system("Halcyon"); });
    }
}
BENCHMARK(info_menu)->Unit(benchmark::kMicrosecond);

} // namespace kt
