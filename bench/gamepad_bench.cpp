/*
 * Times gamepad focus in a crowded inventory: preparing the window for the pad, moving the focus,
 * and an update without input. PadAtInventory switches the pad on, fills the hangar and opens the
 * window before any timing starts.
 */
#include "screen/pad/gamepad.h"

#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "data/production.h"
#include "engine/ui/view.h"
#include "game/stores.h"
#include "screen/hud.h"
#include "screen/pad/pad_focus.h"
#include "screen/windows/inventory_window.h"

namespace kt {

// A pad in the inventory of a player who owns 500 stacks.
struct PadAtInventory : HeadlessGame {
    PadAtInventory() {
        Gamepad::instance->set_active(true);
        const auto put = [&](std::string_view id) {
            // Stops at 500 stacks, counting those the hangar already held. Modules go in first and
            // blueprints fill what is left; an id that is there already is just set to 3.
            if (game->stores.hangar().size() < 500) game->stores.hangar()[id] = 3;
        };
        for (const ModuleDef& module : GameData::MODULES) put(module.id);
        for (const auto& blueprint : Production::blueprints()) put(blueprint.id);
        hud().window<InventoryWindow>().open();
        for (int i = 0; i < 30; ++i) app.step();
    }
    Control& window() const { return hud().window<InventoryWindow>(); }
    PadFocus& focus() const { return *Gamepad::instance->focus; }
};

static void pad_prepares_500_stacks(benchmark::State& state) {
    PadAtInventory at;
    for (auto _ : state) at.focus().prepare(at.window());
}
BENCHMARK(pad_prepares_500_stacks)->Unit(benchmark::kMicrosecond);

static void pad_moves_among_500_stacks(benchmark::State& state) {
    PadAtInventory at;
    int steps = 0;
    // Steps 1 to 9 go right, 10 to 19 left, 20 to 29 right again, so the focus swings to and fro
    // instead of staying at one end.
    for (auto _ : state) at.app.view().move_focus(++steps % 20 < 10 ? Direction::RIGHT : Direction::LEFT);
}
BENCHMARK(pad_moves_among_500_stacks)->Unit(benchmark::kMicrosecond);

static void pad_rests(benchmark::State& state) {
    PadAtInventory at;
    for (auto _ : state) Gamepad::instance->run_update(0.001);
}
BENCHMARK(pad_rests)->Unit(benchmark::kMicrosecond);

} // namespace kt
