/*
 * Times the developer tools against ordinary play: the menu of an object with and without
 * developer mode, typing in the item picker, and idle frames with the console closed or open.
 * Arguments of 0 and 1 choose the plain and the developer case, so that each pair can be compared.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "engine/ui/popup_menu.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/dev_menu.h"
#include "screen/dev/item_picker.h"
#include "screen/hud.h"
#include "screen/object_menus.h"

namespace kt {

// The menu of a station seen from space, as players and as developers get it.
static void object_menu_opened(benchmark::State& state) {
    HeadlessGame in;
    in.hud().console->set_dev_mode(state.range(0) != 0);
    in.game->travel.undock();
    in.app.step();
    SpaceObject* station = in.game->star_system.first(ObjectKind::STATION);
    for (auto _ : state) {
        open_object_menu(in.hud(), station);
        state.PauseTiming();
        in.app.step(); // frees the menu before
        state.ResumeTiming();
    }
}
BENCHMARK(object_menu_opened)->Arg(0)->Arg(1)->ArgName("developer")->Unit(benchmark::kMicrosecond);

// The list of everything, with the frame that shows it.
static void picker_typed_in(benchmark::State& state) {
    HeadlessGame in;
    in.hud().console->dev_menu->picker->open_items();
    // Gives the picker a frame on screen before the first key arrives.
    in.app.step();
    // Rounds take turns between typing "a" and deleting it, so the text changes every time but
    // never grows.
    bool back = false;
    for (auto _ : state) {
        if (back)
            in.app.send({.kind = InputKind::KEY, .pressed = true, .physical = Key::BACKSPACE, .key = Key::BACKSPACE});
        else
            in.app.send({.kind = InputKind::TEXT, .text = "a"});
        back = !back;
        in.app.step();
    }
}
BENCHMARK(picker_typed_in)->Unit(benchmark::kMicrosecond);

static void open_console_standing_still(benchmark::State& state) {
    HeadlessGame in;
    if (state.range(0)) in.hud().console->toggle();
    // The frames right after opening are left out; only the console at rest is timed.
    for (int i = 0; i < 5; ++i) in.app.step();
    for (auto _ : state) in.app.step();
}
BENCHMARK(open_console_standing_still)->Arg(0)->Arg(1)->ArgName("open")->Unit(benchmark::kMicrosecond);

} // namespace kt
