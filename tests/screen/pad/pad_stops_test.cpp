/*
 * Checks that next_tab skips disabled tabs and wraps at both ends: with 1 and 3 off, either
 * direction alternates between 0 and 2.
 */
#include "screen/pad/pad_stops.h"

#include <gtest/gtest.h>

#include "engine/ui/tab_bar.h"

namespace kt {

TEST(PadStops, TheTabsGoRoundPastThoseThatAreOff) {
    TabBar bar;
    for (const char* title : {"first", "off", "third", "off, too"}) bar.add_tab(title);
    for (const int tab : {1, 3}) bar.set_tab_disabled(tab, true);
    for (const int step : {1, -1}) {
        EXPECT_EQ(next_tab(bar, step), 2);
        bar.set_current(2);
        EXPECT_EQ(next_tab(bar, step), 0);
        bar.set_current(0);
    }
}

} // namespace kt
