/*
 * Turns the run named on the command line into a tour added as a child of this node, with one
 * table behind both the check of a name and the choice of a tour.
 */
#include "screen/dev/autotest.h"

#include <algorithm>

#include "engine/app.h"
#include "screen/dev/tour.h"

namespace kt {

// Of several that are named, the first one here is played.
static constexpr struct {
    std::string_view word;
    std::unique_ptr<Tour> (*make)(Hud&);
} RUNS[] = {
    {"bench", frame_bench},    {"sheet", ship_sheet}, {"controls", controls_tour},
    {"station", station_tour}, {"gauge", gauge_tour}, {"tour", default_tour},
};

bool Autotest::knows(std::string_view run) {
    return std::ranges::any_of(RUNS, [run](const auto& known) { return known.word == run; });
}

void Autotest::ready() {
    App& app = *App::instance();
    app.set_vsync(false); // nobody watches
    // The table's order decides, not that of the arguments: with "tour" and "bench" both given,
    // frame_bench is made.
    const auto* named = std::ranges::find_if(RUNS, [&](const auto& run) { return app.has_argument(run.word); });
    add_node(named == std::end(RUNS) ? default_tour(_hud) : named->make(_hud));
}

} // namespace kt
