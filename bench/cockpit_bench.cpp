/*
 * Times what the cockpit costs per frame: updating the HUD, laying out the view and drawing it
 * into vertices. Both benchmarks share show(), which never steps the game, so the simulation stays
 * out of the figures. One measures a cockpit where nothing changes, the other a ship whose values
 * are rewritten before each round.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "engine/ui/view.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/hud.h"

namespace kt {

// The interface's share of a frame, without the game's.
static void show(HeadlessGame& at) {
    at.hud().run_update(1.0 / 60);
    at.app.view().layout();
    benchmark::DoNotOptimize(at.app.view().draw().vertices.data());
}

static void cockpit_at_rest(benchmark::State& state) {
    HeadlessGame at;
    // Lets the interface settle, so that work done only in the first frames isn't timed.
    for (int i = 0; i < 200; ++i) at.app.step();
    for (auto _ : state) show(at);
}
BENCHMARK(cockpit_at_rest)->Unit(benchmark::kMicrosecond);

// Twenty-one modules, most of them running, in a ship whose every figure changes.
static void cockpit_in_a_fight(benchmark::State& state) {
    HeadlessGame at;
    SpaceGame& game = *at.game;
    game.travel.undock();
    Fit fit{"shock_c_1", "shock_c_1", "shock_c_1", "shock_c_1", "shock_c_1", "shock_c_1", "shock_c_1", "shock_c_1"};
    fit.insert(fit.end(), 5, "tracking_computer_1");
    fit.insert(fit.end(), 8, "armor_hardener_em_1");
    Ship& ship = fly(game, "stampede", fit);
    game.ship_orders.selected = game.star_system.first(ObjectKind::GATE);
    for (ModuleState& module : ship.modules) module.active = module.started = true;
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        // The cycles of 97, 89 and 300 frames differ, so the readouts seldom repeat together.
        // Shield and capacitor run from 5000 to 5880.
        ship.velocity = {0, 0, frame % 97};
        for (double* value : {&ship.shield, &ship.cap}) *value = 5000 + frame % 89 * 10;
        for (ModuleState& module : ship.modules) module.timer = frame % 300 / 60.0;
        show(at);
    }
}
BENCHMARK(cockpit_in_a_fight)->Unit(benchmark::kMicrosecond);

} // namespace kt
