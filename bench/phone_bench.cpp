/*
 * Measures the phone's bar, first with nothing changing and then with gauges and module timers
 * that differ from frame to frame. Both benchmarks share a fixture that undocks, fits the ship and
 * lets 60 steps pass before it takes the shell from the scene. The timed part doesn't step the
 * game, so values written to the ship stay until the next pass writes them.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "engine/ui/view.h"
#include "game/core/weapon_groups.h"
#include "game/travel.h"
#include "screen/phone/phone_bar.h"
#include "screen/phone/phone_modules.h"
#include "screen/phone/phone_shell.h"
#include "tests/screen/phone/phone.h"

namespace kt {

namespace {

// In space on a phone, in a ship with 22 modules.
struct OnPhone : Phone, HeadlessGame {
    // Bases are built in the order of their list, so Phone is in place before the game starts and
    // outlasts it.
    OnPhone() : HeadlessGame({1080, 2400}) {
        game->travel.undock();
        Fit fit(8, "shock_c_1");
        fit.insert(fit.end(), 5, "tracking_computer_1");
        fit.insert(fit.end(), 8, "armor_hardener_em_1");
        fly(*game, "stampede", fit);
        for (int i = 0; i < 60; ++i) app.step();
        shell = app.tree().scene()->as<PhoneShell>();
    }
    // The bar's share of a frame: what is drawn besides it stands still.
    void show() {
        shell->bar->refresh_pictures();
        app.view().layout();
        // Keeps the compiler from dropping the drawing as unused work.
        benchmark::DoNotOptimize(app.view().draw().vertices.data());
    }

    PhoneShell* shell;
};

} // namespace

static void phone_bar_at_rest(benchmark::State& state) {
    OnPhone at;
    for (auto _ : state) at.show();
}
BENCHMARK(phone_bar_at_rest)->Unit(benchmark::kMicrosecond);

static void phone_bar_in_a_fight(benchmark::State& state) {
    OnPhone at;
    WeaponGroups::clear(*at.game);
    // Comes after the clearing, so that the bar's modules are refreshed from the changed groups.
    at.shell->bar->modules->refresh();
    Ship& ship = *at.game->player;
    for (ModuleState& module : ship.modules) module.active = module.started = true;
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        // Runs from 0 to 8,800 in steps of 100 and starts again after 89 frames. The timers below
        // repeat after 30, so the same picture comes back only after 2,670.
        for (double* value : {&ship.shield, &ship.armor, &ship.hull, &ship.cap}) *value = frame % 89 * 100;
        for (ModuleState& module : ship.modules) module.timer = frame % 30 / 6.0;
        at.show();
    }
}
BENCHMARK(phone_bar_in_a_fight)->Unit(benchmark::kMicrosecond);

} // namespace kt
