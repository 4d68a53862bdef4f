#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "screen/hud.h"
#include "screen/windows/shipyard.h"

namespace kt {

// It lists every hull of the catalogue: what the region doesn't sell, the player has.
struct LargeShipyard : HeadlessGame {
    LargeShipyard() {
        const std::string_view region = GameData::system_region(game->pilot.system);
        for (const HullDef& hull : GameData::SHIPS)
            if (!hull.npc && !GameData::region_sells_ship(region, hull.id)) game->ships.add(hull.id);
        hud().window<Shipyard>().open();
        for (int i = 0; i < 5; ++i) app.step();
    }
};

// After each purchase, with the frame that shows it.
static void shipyard_refreshed(benchmark::State& state) {
    LargeShipyard at;
    for (auto _ : state) {
        at.hud().refresh_station();
        at.app.step();
    }
}
BENCHMARK(shipyard_refreshed)->Unit(benchmark::kMicrosecond);

static void shipyard_standing_still(benchmark::State& state) {
    LargeShipyard at;
    for (auto _ : state) at.app.step();
}
BENCHMARK(shipyard_standing_still)->Unit(benchmark::kMicrosecond);

} // namespace kt
