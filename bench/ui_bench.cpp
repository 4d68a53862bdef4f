/*
 * Measures what the user interface costs in headless apps: a list that is rebuilt, left alone,
 * changed in one label or walked by the focus, then a growing log, 300 changing numbers, a long
 * menu and bare canvas shapes. The first four share ListWindow. Scenes are built before the timed
 * loop, which then holds the change and the app step that shows it. The focus and the shapes are
 * timed without a step, so those two tell only of the calls themselves.
 */
#include <benchmark/benchmark.h>

#include "engine/app.h"
#include "engine/base/text.h"
#include "engine/render/image.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/image_box.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/popup_menu.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/scroll.h"
#include "engine/ui/view.h"

namespace kt {

// A window of 1280 x 800 with a list of 120 rows, each of two labels, an icon and three buttons.
struct ListWindow {
    // The order of the members counts, as they are initialized in the order of their declaration:
    // window is made from app, scroll from window and list from scroll.
    App app{{.mode = App::Mode::HEADLESS}};
    TextureRef icon = std::make_shared<Texture>(Image(24, 24, {0.5, 0.8, 1}));
    Panel& window = app.view().root().add<Panel>();
    Scroll& scroll = window.add<Scroll>();
    Column& list = scroll.add<Column>();
    // Name label of row 5. Each fill() sets it anew, because remove_children() takes the former
    // label out of the list.
    Label* some_label = nullptr;

    ListWindow() {
        window.set_offsets(100, 50, 900, 750);
        fill();
        app.step();
        app.step();
    }

    void fill() {
        list.remove_children();
        for (int i = 0; i < 120; ++i) {
            auto& row = list.add<Row>(6);
            row.add<ImageBox>(icon, ImageFit::CENTER);
            auto& name = row.add<Label>(strf("Pulse laser %d", i), 12);
            name.expand = true;
            // The prices run from 1000 in row 0 to 5403 in row 119 (1000 + 119 * 37), so each has
            // four digits.
            row.add<Label>(strf("%s CR", thousands(1000 + i * 37)), 12, Color(1, 0.85, 0.4));
            for (const char* text : {"Buy 1", "Buy 10", "Info"}) row.add<Button>(text);
            if (i == 5) some_label = &name;
        }
    }
};

static void list_refilled(benchmark::State& state) {
    ListWindow at;
    for (auto _ : state) {
        at.fill();
        at.app.step();
    }
}
BENCHMARK(list_refilled)->Unit(benchmark::kMicrosecond);

static void list_standing_still(benchmark::State& state) {
    ListWindow at;
    for (auto _ : state) at.app.step();
}
BENCHMARK(list_standing_still)->Unit(benchmark::kMicrosecond);

static void one_label_changes(benchmark::State& state) {
    ListWindow at;
    int count = 0;
    for (auto _ : state) {
        // The text differs from the one before at each iteration, so there is a real change to
        // handle: 1, 2 and so on to 999, then 0.
        at.some_label->set_text(strf("Pulse laser %d", ++count % 1000));
        at.app.step();
    }
}
BENCHMARK(one_label_changes)->Unit(benchmark::kMicrosecond);

static void the_focus_moves_on(benchmark::State& state) {
    ListWindow at;
    View& view = at.app.view();
    view.step_focus(1);
    // When move_focus() finds nothing further that way, the direction turns round, so the focus
    // keeps wandering up and down however many iterations are run.
    Direction way = Direction::DOWN;
    for (auto _ : state)
        if (!view.move_focus(way)) way = way == Direction::DOWN ? Direction::UP : Direction::DOWN;
}
BENCHMARK(the_focus_moves_on)->Unit(benchmark::kMicrosecond);

static void log_gets_a_line(benchmark::State& state) {
    App app({.mode = App::Mode::HEADLESS});
    auto& log = app.view().root().add<RichText>();
    log.set_offsets(100, 100, 500, 600);
    log.follows_end = true;
    // The count lives in the lambda itself, hence mutable. It isn't reset when the log is cleared,
    // so the numbers go on rising.
    auto line = [&, count = 0]() mutable {
        log.append(
            strf("\n[color=#ff5242]%d damage[/color] to Blackfin Corsair with a pulse laser, which was a good hit "
                 "although it was far away",
                 ++count));
    };
    for (int i = 0; i < 600; ++i) line();
    app.step();
    int more = 0;
    for (auto _ : state) {
        // Without the cut the log would grow with the number of iterations, and so might the time
        // of each. This way an append meets between 600 and 899 earlier ones.
        if (++more == 300) { // a log is cut to 600 lines now and then; that isn't what is measured here
            state.PauseTiming();
            log.clear();
            for (int i = 0; i < 600; ++i) line();
            app.step();
            more = 0;
            state.ResumeTiming();
        }
        line();
        app.step();
    }
}
BENCHMARK(log_gets_a_line)->Unit(benchmark::kMicrosecond);

static void many_numbers_change(benchmark::State& state) {
    App app({.mode = App::Mode::HEADLESS});
    std::vector<Label*> labels;
    for (int i = 0; i < 300; ++i) {
        auto& label = app.view().root().add<Label>("0", 12);
        // Fifteen labels to a row: i = 17 is in column 2 of row 1, at (160, 30).
        label.set_position({(i % 15) * 80.0, (i / 15) * 30.0});
        labels.push_back(&label);
    }
    app.step();
    int count = 0;
    std::string number;
    for (auto _ : state) {
        for (Label* label : labels) {
            // From one frame to the next a label's count rises by 300, so its number moves by 2100
            // and is a new text each time: the first label shows 7, then 2107.
            number = std::to_string(++count * 7 % 99991);
            label->set_text(number);
        }
        app.step();
    }
}
BENCHMARK(many_numbers_change)->Unit(benchmark::kMicrosecond);

// The names of everything in the catalogue, pointed at one after the other.
static void long_menu_is_pointed_at(benchmark::State& state) {
    App app({.mode = App::Mode::HEADLESS});
    auto& menu = app.view().root().add<PopupMenu>();
    for (int i = 0; i < 624; ++i) menu.add_item(strf("Pulse laser %d", i), i);
    menu.open({100, 0});
    menu.focus_item(0);
    app.step();
    for (auto _ : state) {
        app.send({.kind = InputKind::ACTION, .pressed = true, .text = "ui_down"});
        app.step();
    }
}
BENCHMARK(long_menu_is_pointed_at)->Unit(benchmark::kMicrosecond);

// The bare shapes of a map of the galaxy: a glow and a dot for each system, and some rings.
static void round_shapes_are_drawn(benchmark::State& state) {
    Canvas canvas;
    DrawList list;
    for (auto _ : state) {
        // Both are emptied at each iteration, or the shapes of all earlier ones would pile up and
        // be timed too.
        canvas.clear();
        list.clear();
        for (int i = 0; i < 300; ++i) {
            // Twenty to a row: i = 45 lies at (300, 100). The division is one of integers, which
            // keeps a row level.
            const Vec2 at{i % 20 * 60.0, i / 20 * 50.0};
            canvas.disc(at, 14, {0.4, 0.7, 1, 0.1});
            canvas.disc(at, 4, {1, 1, 1});
            if (i % 10 == 0) canvas.circle(at, 20, 40, {1, 0.8, 0.4});
        }
        canvas.emit(list, {});
        // Nobody reads the vertices, so this keeps the compiler from dropping the work that made
        // them.
        benchmark::DoNotOptimize(list.vertices.data());
    }
}
BENCHMARK(round_shapes_are_drawn)->Unit(benchmark::kMicrosecond);

} // namespace kt
