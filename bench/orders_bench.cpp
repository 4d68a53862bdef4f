/*
 * Measures how long the order market takes to simulate one step for all the books it holds. The
 * books are asked for station by station before the timing starts, and the orders left at the end
 * are reported beside the time.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "engine/base/clock.h"
#include "game/trade/order_market.h"

namespace kt {

// One step of every book of the galaxy, as in each twentieth second.
static void all_books_trade(benchmark::State& state) {
    const HeadlessGame in;
    OrderMarket& orders = *in.game->order_market;
    for (const SystemDef& system : GameData::SYSTEMS)
        for (const std::string_view station : system.stations) orders.book(station, system.id);
    double now = Clock::unix_time();
    for (auto _ : state) {
        // Time is moved on by hand, one step a pass, without waiting for the clock.
        now += OrderMarket::SIM_STEP;
        for (auto& [station, book] : orders.books) orders.simulate(station, *book, now);
    }
    size_t count = 0;
    for (auto& [station, book] : orders.books) count += book->orders.size();
    state.counters["orders"] = static_cast<double>(count);
}
BENCHMARK(all_books_trade)->Unit(benchmark::kMicrosecond);

} // namespace kt
