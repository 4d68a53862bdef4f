/*
 * Checks that durations round up to whole seconds, 59.2 giving 1:00, and that negative ones show
 * 0:00.
 */
#include "game/core/figures.h"

#include <gtest/gtest.h>

namespace kt {

TEST(Figures, ADurationIsRoundedUp) {
    const struct {
        double seconds;
        std::string_view text;
    } cases[] = {{105, "1:45"}, {59.2, "1:00"}, {3600, "1h 00m"}, {3599.5, "1h 00m"}, {7384, "2h 03m"}, {-5, "0:00"}};
    for (const auto& c : cases) EXPECT_EQ(duration(c.seconds), c.text);
}

} // namespace kt
