/*
 * Measures the inventory window with many stacks in the hangar, once while the sort order changes
 * and once while nothing does. The shared fixture fills the hangar, opens the window and lets some
 * frames pass, all before the timing starts.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "data/production.h"
#include "engine/ui/option_list.h"
#include "game/ships.h"
#include "game/stores.h"
#include "screen/windows/inventory_window.h"

namespace kt {

// The open inventory of a player who owns much.
struct OpenInventory : HeadlessGame {
    InventoryWindow* window = &hud().window<InventoryWindow>();

    OpenInventory(int stacks, int ships) {
        const auto put = [&](std::string_view id) {
            // The limit counts stacks, not units. The right side of the assignment is evaluated
            // first, so with 20 stacks there already the next new one gets 20 % 17 + 1 = 4 units.
            if (game->stores.hangar().size() < stacks)
                game->stores.hangar()[id] = game->stores.hangar().size() % 17 + 1;
        };
        for (const ModuleDef& module : GameData::MODULES) put(module.id);
        for (const auto& blueprint : Production::blueprints()) put(blueprint.id);
        for (int i = 0; i < ships; ++i) game->ships.add("mule");
        window->open();
        for (int i = 0; i < 5; ++i) app.step();
    }
};

// Every tile is made anew, since the order is another.
static void inventory_of_300_stacks_rebuilt(benchmark::State& state) {
    OpenInventory at(300, 0);
    int sort = 0;
    for (auto _ : state) {
        // Selects 1, 0, 1, 0 and so on, so that no pass repeats the order of the pass before.
        at.window->sorting->select(++sort % 2);
        at.window->renew();
        at.app.step();
    }
}
BENCHMARK(inventory_of_300_stacks_rebuilt)->Unit(benchmark::kMicrosecond);

static void inventory_checked(benchmark::State& state) {
    OpenInventory at(500, 100);
    for (auto _ : state) at.window->refresh();
}
BENCHMARK(inventory_checked)->Unit(benchmark::kMicrosecond);

} // namespace kt
