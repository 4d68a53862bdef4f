#include <benchmark/benchmark.h>

#include "core/game.h"
#include "engine/app.h"
#include "engine/scene/tree.h"
#include "hud/hud.h"
#include "input/controls.h"
#include "tests/engine/base/temp_folder.h"
#include "windows/info_window.h"

namespace kt {

struct InfoGame {
    TempFolder folder;
    App app{{.mode = App::Mode::HEADLESS}};
    Hud& hud;

    InfoGame() : hud(_start()) {}

private:
    Hud& _start() {
        app.services().add<Controls>();
        app.tree().change_scene([] { return std::make_unique<SpaceGame>(); });
        for (int i = 0; i < 5; ++i) app.step();
        return *SpaceGame::instance->hud;
    }
};

// From the click to the finished layout, while the page's window is open.
static void info_page(benchmark::State& state, std::string_view id) {
    InfoGame at;
    for (auto _ : state) {
        at.hud.info_panel().show_item(id);
        at.hud.info_windows().back()->settle();
    }
}
BENCHMARK_CAPTURE(info_page, module, "stasis_web_2")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(info_page, hull, "mule")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(info_page, blueprint, "bp_mule")->Unit(benchmark::kMicrosecond);

static void info_menu(benchmark::State& state) {
    InfoGame at;
    for (auto _ : state) {
        at.hud._menu_begin("Halcyon");
        at.hud._menu_info([&at] { at.hud.info_panel().show_system("Halcyon"); });
    }
}
BENCHMARK(info_menu)->Unit(benchmark::kMicrosecond);

} // namespace kt
