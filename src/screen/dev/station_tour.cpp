/*
 * Pictures the station four times, once from the docked ship and three times inside, waiting
 * before each shot so that the change of view can settle. It never undocks, so it counts on
 * starting docked.
 */
#include "game/game.h"
#include "screen/dev/tour.h"
#include "screen/hud.h"
#include "screen/station/station_interior.h"

namespace kt {

class StationTour : public Tour {
public:
    using Tour::Tour;

protected:
    Task play() override {
        co_await seconds(1.5);
        shot("s1_docked");
        hud.interior->enter();
        co_await seconds(2);
        shot("s2_interior");
        hud.interior->look({1.6, 0});
        co_await seconds(0.8);
        shot("s3_interior_turn");
        hud.interior->toggle_view();
        co_await seconds(0.8);
        shot("s4_interior_fp");
    }
};

std::unique_ptr<Tour> station_tour(Hud& hud) { return std::make_unique<StationTour>(hud); }

} // namespace kt
