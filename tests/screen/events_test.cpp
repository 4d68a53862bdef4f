/*
 * Looks for signals that the game sends and nobody hears. It makes the windows of the table first,
 * then counts the listeners of the signals listed here and wants at least one for each.
 */
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/missions/missions.h"
#include "game/people/capsuleers.h"
#include "game/raids/raids.h"
#include "game/sites/site_manager.h"
#include "game/trade/order_market.h"
#include "screen/window_list.h"
#include "tests/screen/screen_test.h"

namespace kt {

// No compiler misses who should have listened.
TEST_F(ScreenTest, SomebodyHearsEverythingThatTheGameTells) {
    // A window can listen only once it exists. Without this loop, a signal that is heard by
    // nothing but a window would count 0.
    for (const WindowRow& row : window_list())
        if (row.make) hud().window(row);
    SpaceGame& g = game();
    // This list is kept by hand: a new signal is checked only when it gets a row. The name is
    // there for the message of a failed check.
    const struct {
        const char* signal;
        int listeners;
    } told[] = {
        {"begun", g.events.begun.listeners()},
        {"said", g.events.said.listeners()},
        {"docked", g.events.docked.listeners()},
        {"station_changed", g.events.station_changed.listeners()},
        {"goods_changed", g.events.goods_changed.listeners()},
        {"ship_changed", g.events.ship_changed.listeners()},
        {"pilot_changed", g.events.pilot_changed.listeners()},
        {"probes_wanted", g.events.probes_wanted.listeners()},
        {"drones", g.drones->after_change.listeners()},
        {"fleet", g.fleet->changed.listeners()},
        {"leaving", g.fleet->leaving.listeners()},
        {"switched", g.fleet->switched.listeners()},
        {"missions", g.missions->changed.listeners()},
        {"orders", g.order_market->changed.listeners()},
        {"local", g.capsuleers->local_changed.listeners()},
        {"sites", g.sites->scan_changed.listeners()},
        {"raids", g.raids->changed.listeners()},
        {"banner_shown", g.raids->banner_shown.listeners()},
        {"banner_hidden", g.raids->banner_hidden.listeners()},
    };
    for (const auto& [signal, listeners] : told) EXPECT_GT(listeners, 0) << signal;
}

} // namespace kt
