/*
 * Finds hidden signatures with the probe scanner by its buttons, then checks that its list and map
 * keep their place. The first test repeats analyses and narrows or widens the probes by whether
 * the site is among the results. The others change the results or the window's height directly and
 * compare what the window shows before and after.
 */
#include "screen/windows/probe_scanner.h"

#include "engine/ui/column_list.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_manager.h"
#include "game/star_system.h"
#include "screen/windows/probe_map.h"
#include "tests/screen/screen_test.h"

namespace kt {

TEST_F(ScreenTest, TheScannerFindsASignatureByItsButtonsAlone) {
    undock();
    fly("wren", {"probe_launcher_1", "", "", "", "", ""});
    key(Key::P);
    auto& window = hud().window<ProbeScanner>();
    ASSERT_TRUE(window.visible());
    const auto press = [&](std::string_view text) { click(place_of(text, &window)); };
    press("Launch Probes");
    // A row carries the site's uid as a wider integer, hence the cast. The row is looked up again
    // after each analysis, since new results may sort the list anew.
    const auto row_of = [&](int uid) {
        return std::ranges::find(window.list->rows(), uid,
                                 [](const auto& row) { return static_cast<int>(row->value); });
    };
    SiteManager& sites = *game().sites;
    const SiteManager::Site site =
        *std::ranges::find_if(sites.site_list(game().pilot.system), [](const auto& site) { return site->hidden; });
    int analyses = 0;
    // The limit of 20 ends the loop when the site can't be found, so that the test fails with a
    // count instead of hanging.
    while (!site->scanned && analyses < 20) {
        press("ANALYZE");
        run_for(2.6);
        if (++analyses == 1) press("Pinpoint");
        if (!sites.results.contains(site->uid)) { // lost: look wider
            press(" + ");
            continue;
        }
        window.list->select(row_of(site->uid)->get());
        press("Center on Signal");
        press(" - ");
    }
    EXPECT_TRUE(site->scanned) << "after " << analyses << " analyses";
    press("Warp To");
    EXPECT_EQ(game().ship_orders.selected, sites.beacon_of(*site));
    game().star_system.enter("Aster"); // in the middle of a drag the probes go
    const Vec2 middle = window.map->canvas_rect().center();
    sites.launch_probes();
    window.move_to(0);
    move(middle);
    // Named with its class, because the lambda press above hides the one that holds the mouse
    // button down.
    ScreenTest::press();
    EXPECT_GT(window.index(), 0) << "a press on the map brings the window to the front";
    sites.recall_probes();
    // The button is still held, so this goes on with a drag whose probes are no longer there.
    move(middle + Vec2(30, 0));
    release();
}

TEST_F(ScreenTest, TheSelectedSignatureStaysInSightWhenAnAnalysisSortsThemAnew) {
    undock();
    auto& window = hud().window<ProbeScanner>();
    ColumnList& list = *window.list;
    list.expand = false;
    list.set_custom_minimum({0, 0}); // room for one of them
    window.open();
    run_for(0.3);
    ASSERT_GT(list.rows().size(), 2u);
    ListRow& row = *list.rows()[1];
    const int64_t site = row.value;
    list.select(&row);
    list.scroll_to(row);
    // Only the third site gets a result and so moves ahead of the selected second one, which goes
    // from index 1 to 2. The list has room for one row, so the selected row is found at its centre
    // only if the list has scrolled along.
    game().sites->results[static_cast<int>(list.rows()[2]->value)] = {.strength = 0.5};
    game().sites->scan_changed();
    run_for(0.3);
    const ListRow* selected = list.selected();
    EXPECT_EQ(selected, list.rows()[2].get());
    EXPECT_EQ(selected->value, site);
    EXPECT_EQ(list.row_at(list.row_rect(*selected).center()), selected);
}

TEST_F(ScreenTest, TheMapShowsTheWholeSystemUntilAPlayerZooms) {
    undock();
    key(Key::P);
    auto& window = hud().window<ProbeScanner>();
    ProbeMap& map = *window.map;
    // Measures the zoom as the length on the canvas of 1e5 units of the system. Before the wheel
    // is turned it grows with the window; afterwards it must be the same at both heights.
    const auto scale = [&](double height) {
        window.set_size({1100, height});
        step();
        return distance(map.to_canvas({0, 0}), map.to_canvas({1e5, 0}));
    };
    EXPECT_LT(scale(600), scale(780));
    move(map.canvas_rect().center());
    turn_wheel(MouseButton::WHEEL_UP);
    EXPECT_NEAR(scale(600), scale(780), 1e-6);
}

} // namespace kt
