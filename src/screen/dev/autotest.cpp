#include "screen/dev/autotest.h"

#include "engine/app.h"
#include "screen/dev/tour.h"

namespace kt {

void Autotest::ready() {
    App::instance()->set_vsync(false); // nobody watches
    static constexpr struct {
        std::string_view word;
        std::unique_ptr<Tour> (*make)(Hud&);
    } RUNS[] = {{"bench", frame_bench},
                {"sheet", ship_sheet},
                {"controls", controls_tour},
                {"station", station_tour},
                {"gauge", gauge_tour}};
    for (const auto& run : RUNS)
        if (App::instance()->has_argument(run.word)) return void(add_node(run.make(_hud)));
    add_node(default_tour(_hud));
}

} // namespace kt
