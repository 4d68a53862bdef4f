/*
 * Checks which drones of a mixed bay are picked: 10 Mbit hold two light ones, leaving none for
 * miners.
 */
#include "game/fitting/fit_stats.h"

#include <gtest/gtest.h>

namespace kt {

TEST(FitStats, MiningDronesStayInWhenOthersFight) {
    const ItemCounts bay{{"drone_mining_1", 2}, {"drone_light_1", 3}};
    const auto chosen = best_drones(bay, 10, 5);
    EXPECT_EQ(chosen.size(), 2);
    EXPECT_EQ(std::ranges::count(chosen, DroneRole::COMBAT, &DroneDef::role), 2);
}

} // namespace kt
