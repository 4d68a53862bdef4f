#include <benchmark/benchmark.h>

#include "engine/app.h"
#include "engine/scene/tree.h"
#include "engine/ui/view.h"
#include "game/core/game.h"
#include "game/core/weapon_groups.h"
#include "screen/keys/controls.h"
#include "screen/phone/phone_bar.h"
#include "screen/phone/phone_modules.h"
#include "screen/phone/phone_shell.h"
#include "tests/engine/base/temp_folder.h"
#include "tests/game/fly.h"
#include "tests/screen/begin.h"
#include "tests/screen/phone/phone.h"

namespace kt {

namespace {

// In space on a phone, in a ship with 22 modules.
struct OnPhone {
    OnPhone() {
        app.view().set_pixel_size(1080, 2400);
        app.services().add<Controls>();
        app.tree().change_scene([] { return std::make_unique<PhoneShell>(); });
        app.step();
        SpaceGame& game = *SpaceGame::instance;
        begin(game);
        game.undock();
        Fit fit(8, "shock_c_1");
        fit.insert(fit.end(), 5, "tracking_computer_1");
        fit.insert(fit.end(), 8, "armor_hardener_em_1");
        fly(game, "stampede", fit);
        for (int i = 0; i < 60; ++i) app.step();
        shell = app.tree().scene()->as<PhoneShell>();
    }
    // The bar's share of a frame: what is drawn besides it stands still.
    void show() {
        shell->bar->refresh_pictures();
        app.view().layout();
        benchmark::DoNotOptimize(app.view().draw().vertices.data());
    }

    Phone phone;
    TempFolder folder;
    App app{{.mode = App::Mode::HEADLESS}};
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
    SpaceGame& game = *at.shell->inner_game;
    WeaponGroups::clear(game);
    at.shell->bar->modules->refresh();
    Ship& ship = *game.player;
    for (ModuleState& module : ship.modules) module.active = module.started = true;
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (double* value : {&ship.shield, &ship.armor, &ship.hull, &ship.cap}) *value = frame % 89 * 100;
        for (ModuleState& module : ship.modules) module.timer = frame % 30 / 6.0;
        at.show();
    }
}
BENCHMARK(phone_bar_in_a_fight)->Unit(benchmark::kMicrosecond);

} // namespace kt
