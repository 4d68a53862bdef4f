/*
 * Measures the market window in one very full market: while the search text changes, while the
 * station is refreshed, and while nothing happens. The search for that market runs in the
 * fixture's constructor, outside the timed loops.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "game/account.h"
#include "game/pilot.h"
#include "screen/hud.h"
#include "screen/windows/market_window.h"

namespace kt {

// The station of the region that sells most, with everything listed.
struct LargeMarket : HeadlessGame {
    LargeMarket() {
        game->account.credits = 1'000'000'000;
        std::string_view best;
        size_t most = 0;
        for (const SystemDef& system : GameData::SYSTEMS) {
            MarketList list;
            // The pilot is put into each system in turn, as the list is collected from the game's
            // present state. Of equal counts the first wins: 40, 55, 55 picks the second system.
            game->pilot.system = system.id;
            list.collect(*game, MarketPlace::VIEW);
            if (const size_t count = list.filter(*game, {}, "all").size(); count > most) most = count, best = system.id;
        }
        // The loop leaves the pilot in the last system that it tried.
        game->pilot.system = best;
        hud().open_service("Market");
        for (int i = 0; i < 5; ++i) app.step();
    }
};

static void market_searched(benchmark::State& state) {
    LargeMarket at;
    auto& market = at.hud().window<StationMarket>();
    bool more = false;
    for (auto _ : state) {
        // Odd passes search for "i", even ones clear the text, so it differs each time.
        market.search->set_text((more = !more) ? "i" : "");
        market.renew();
        at.app.step();
    }
}
BENCHMARK(market_searched)->Unit(benchmark::kMicrosecond);

static void market_refreshed(benchmark::State& state) {
    LargeMarket at;
    for (auto _ : state) {
        at.hud().refresh_station();
        at.app.step();
    }
}
BENCHMARK(market_refreshed)->Unit(benchmark::kMicrosecond);

static void market_standing_still(benchmark::State& state) {
    LargeMarket at;
    for (auto _ : state) at.app.step();
}
BENCHMARK(market_standing_still)->Unit(benchmark::kMicrosecond);

} // namespace kt
