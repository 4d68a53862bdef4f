#include "game/core/game.h"
#include "screen/dev/tour.h"
#include "screen/station/station_interior.h"

namespace kt {

class StationTour : public Tour {
public:
    using Tour::Tour;

protected:
    Task play() override {
        co_await seconds(1.5);
        shot("s1_docked");
        g.interior->enter();
        co_await seconds(2);
        shot("s2_interior");
        g.interior->look({1.6, 0});
        co_await seconds(0.8);
        shot("s3_interior_turn");
        g.interior->toggle_view();
        co_await seconds(0.8);
        shot("s4_interior_fp");
    }
};

std::unique_ptr<Tour> station_tour(SpaceGame& game) { return std::make_unique<StationTour>(game); }

} // namespace kt
