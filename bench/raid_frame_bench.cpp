#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "engine/ui/view.h"
#include "screen/hud.h"
#include "screen/hud/raid_frame.h"
#include "screen/windows/raids_window.h"
#include "tests/game/raids/begin_raids.h"

namespace kt {

// What frame, banner and window cost while twelve ships wait for the first fight and nothing changes.
static void raid_frame_and_window_unchanged(benchmark::State& state) {
    HeadlessGame at;
    Raids& raids = *at.game->raids;
    begin_raids(*at.game);
    at.app.step();
    raids.enter("hollow_sun");
    for (int i = 0; i < 1000 && (raids.active.empty() || at.game->busy()); ++i) at.app.step(1.0 / 60);
    auto& window = at.hud().window<RaidsWindow>();
    window.open();
    at.app.step();
    for (auto _ : state) {
        at.hud().raid_frame->refresh();
        window.refresh();
        at.app.view().layout();
        benchmark::DoNotOptimize(at.app.view().draw().vertices.data());
    }
}
BENCHMARK(raid_frame_and_window_unchanged)->Unit(benchmark::kMicrosecond);

} // namespace kt
