/*
 * Plays a fixed course through the game and records how long frames and single operations take.
 * play() leads from the station into space, over the star map and into a fight at a belt;
 * measure() samples frames in each scene, and _profile() times individual updates and refreshes
 * while the pirates are around. Each result is printed as a BENCH line and collected in _results,
 * which is saved as bench.json at the end. Two Stamp nodes note the time at both ends of a frame's
 * updates, and the dice are seeded to make runs comparable.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <malloc.h>
#include <nlohmann/json.hpp>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/render/renderer.h"
#include "engine/scene/node_count.h"
#include "engine/scene/tree.h"
#include "game/core/camera_rig.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/missions/missions.h"
#include "game/ore_prices.h"
#include "game/people/capsuleers.h"
#include "game/pirates.h"
#include "game/raids/raids.h"
#include "game/ships.h"
#include "game/sites/poi.h"
#include "game/sites/site_manager.h"
#include "game/star_system.h"
#include "game/trade/order_market.h"
#include "game/travel.h"
#include "screen/core/window_bar.h"
#include "screen/dev/frame_times.h"
#include "screen/dev/tour.h"
#include "screen/hud.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/location_panel.h"
#include "screen/hud/overview.h"
#include "screen/hud/selected_panel.h"
#include "screen/hud/tactical_overlay.h"
#include "screen/hud/target_strip.h"
#include "screen/pad/gamepad.h"
#include "screen/windows/combat_log.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/star_map.h"
#include "sim/ship.h"

namespace kt {

// Notes when its turn among the updates of a frame comes.
class Stamp : public Node {
public:
    explicit Stamp(int priority) {
        set_updating(true, priority);
        set_always_running();
    }
    int64_t t = 0; // microseconds

protected:
    void update(double) override { t = Clock::ticks_usec(); }
};

// The stamps enclose the other updates only as long as all other nodes keep their priorities
// between these two.
static constexpr int FIRST = -1'000'000, LAST = 1'000'000; // priorities

// Measures frames in fixed situations, and what the game does regularly by itself. Between the first and the last stamp
// lie all updates of a frame; timers, tasks, layout and drawing show only in the whole frame's time. The single
// operations run fifty times in a row, in a game in which nothing changes meanwhile.
class FrameBench : public Tour {
public:
    explicit FrameBench(Hud& hud) : Tour(hud), _first(add<Stamp>(FIRST)), _last(add<Stamp>(LAST)) {}

protected:
    Task play() override;

private:
    static constexpr int64_t SAMPLE = 6'000'000; // microseconds
    static constexpr int CALLS = 50;

    Task measure(std::string scene, double settling = 1.5);
    Task _fight();
    void _profile();

    Json _results = Json::array();
    Stamp &_first, &_last;
};

// Counts the node itself and everything below it, so a node without children gives 1.
static int count_nodes(const Node& node) {
    int count = 1;
    for (const auto& child : node.children()) count += count_nodes(*child);
    return count;
}

// By its keys, as whoever compares two results expects them.
static Json sorted(const Json& record) { return nlohmann::json(record); }

Task FrameBench::measure(std::string scene, double settling) {
    // Lets the effects of switching to the scene die down before the first sample.
    co_await seconds(settling);
    std::vector<double> frame_ms, update_ms;
    double draw_calls = 0;
    const int64_t begin = Clock::ticks_usec();
    // The first sample runs from here to the first frame, the others from frame to frame.
    int64_t last = begin;
    // Runs at least once, however slow the frame, so the lists and count below are never empty and
    // nothing is divided by 0.
    do {
        co_await frames(1);
        const int64_t now = Clock::ticks_usec();
        frame_ms.push_back(static_cast<double>(now - last) / 1000);
        // If this resumed between the two stamps, _first would hold this frame's time and _last
        // the previous one's. Such a negative difference counts as 0.
        update_ms.push_back(static_cast<double>(std::max<int64_t>(_last.t - _first.t, 0)) / 1000);
        if (const Renderer* renderer = Renderer::instance()) draw_calls += renderer->last_frame().draw_calls;
        last = now;
    } while (last - begin < SAMPLE);

    constexpr double MB = 1 << 20;
    // Must be taken before the lists are moved into stats_of().
    const auto count = static_cast<double>(frame_ms.size());
    const TimeStats whole = stats_of(std::move(frame_ms)), updates = stats_of(std::move(update_ms));
    const Renderer* renderer = Renderer::instance();
    // Figures of the C library's allocator, in bytes: uordblks is what its arenas have handed out,
    // hblkhd what large blocks occupy in mappings of their own. Only the sum covers both.
    const struct mallinfo2 memory = mallinfo2();
    // The rate comes from the average frame time, so 12.5 ms give 80 fps. The two script_ms values
    // are the time between the stamps, not the time of the whole frame.
    const Json record = sorted({
        {"scene", scene},
        {"fps", round_half_away(1000 / whole.average, 1)},
        {"ms_avg", round_half_away(whole.average, 2)},
        {"ms_p95", round_half_away(whole.p95, 2)},
        {"ms_p99", round_half_away(whole.p99, 2)},
        {"ms_max", round_half_away(whole.longest, 2)},
        {"script_ms", round_half_away(updates.average, 3)},
        {"script_ms_p99", round_half_away(updates.p99, 3)},
        {"draw_calls", static_cast<int>(draw_calls / count)},
        {"static_mb", round_half_away(static_cast<double>(memory.uordblks + memory.hblkhd) / MB, 1)},
        {"video_mb", round_half_away(renderer ? static_cast<double>(renderer->last_frame().video_memory) / MB : 0, 1)},
        {"nodes", count_nodes(g.tree()->root())},
        {"objects", living_nodes()},
    });
    // Printed at once, so a run that stops early still leaves the scenes it got through.
    std::puts(strf("BENCH %s", json_to_text(record)).c_str());
    _results.push_back(record);
}

// Contains no co_await, so no frame passes between the first operation and the last. Each value is
// the mean time of a call in microseconds, stored under the operation's name.
void FrameBench::_profile() {
    Json data = Json::object();
    const auto time = [](int calls, const auto& call) {
        const int64_t begin = Clock::ticks_usec();
        for (int i = 0; i < calls; ++i) call();
        // Fifty calls that take 1,230 microseconds together give 24.6.
        return round_half_away(static_cast<double>(Clock::ticks_usec() - begin) / calls, 1);
    };
    const auto measured = [&](std::string_view name, const auto& call) {
        // One call ahead that is not timed, so that work done only the first time does not raise
        // the mean.
        call();
        data[std::string(name)] = time(CALLS, call);
    };
    // With the default delta of 0 an update does its regular work without game time going by.
    const auto update = [&](std::string_view name, Node* node, double delta = 0) {
        measured(name, [=] { node->run_update(delta); });
    };
    // These names are the keys of bench.json, where old results are compared with new ones: they stay, whatever
    // becomes of the functions.
    update("hud.update", &hud);
    measured("hud._update_info", [&] { hud.location->refresh(); });
    measured("hud._update_selected", [&] { hud.selection->refresh(); });
    measured("hud._update_targets", [&] { hud.target_strip->refresh(); });
    measured("hud.refresh_overview", [&] { hud.overview->refresh(); });
    measured("hud.winbar.tick", [&] { hud.window_bar->tick(1); });
    measured("hud.inventory.refresh", [&] { hud.window<InventoryWindow>().refresh(); });
    measured("hud.neocom.tick", [&] { hud.refresh_windows(); });
    measured("hud.starmap.tick", [&] { hud.window<StarMap>().refresh(); });
    // One call covers all pilots, so the value is for the whole crowd and grows with it.
    measured("capsuleers abstract tick (1 s)", [&] {
        for (const auto& pilot : g.capsuleers->pilots) g.capsuleers->pass_time(*pilot, 1, false);
    });
    // The same node is timed again below with a delta of 0. The two values together show what a
    // step of time costs.
    update("capsuleers.update (0.1 s step)", g.capsuleers, 0.1);
    measured("capsuleers._market_relax", [&] { g.ore_prices.relax(5); });
    measured("capsuleers._refresh_local", [&] { g.capsuleers->local_changed(); });
    update("game.update", &g);
    update("capsuleers.update", g.capsuleers);
    update("sites.update", g.sites);
    update("drones.update", g.drones);
    update("combat_log.update", hud.combat_log);
    update("dps_meter.update", hud.dps_meter);
    update("missions.update", g.missions);
    update("multibox.update", g.fleet);
    update("orders.update", g.order_market);
    update("poi.update", g.poi);
    update("raids.update", g.raids);
    update("tactical.update", hud.tactical);
    update("Gamepad.update", Gamepad::instance);

    // Gathered first, so that the time below holds only the updates, and a ship that changes the
    // system's objects does not disturb the walk over them.
    std::vector<Ship*> ships;
    for (SpaceObject* object : g.star_system.objects())
        if (Ship* ship = object->as_ship(); ok(ship)) ships.push_back(ship);
    // A single pass without a call ahead, as here time does go by, if only a tiny step. The value
    // is for all ships together, and their number stands in the key.
    data[strf("ships.update (all %d)", ships.size())] = time(1, [&] {
        for (Ship* ship : ships) ship->run_update(0.0001);
    });
    std::puts(strf("BENCH %s", json_to_text(sorted(data))).c_str());
    _results.push_back(sorted({{"scene", "profile_us_per_call"}, {"data", data}}));
}

// The order counts. The docked scenes come before undock(), and _profile() follows the fight
// directly, while its pirates are there. toggle() both opens and closes, so the calls must stay
// paired or later scenes show the wrong windows; only the last one leaves the inventory open on
// purpose.
Task FrameBench::play() {
    dice().seed(4242);
    co_await seconds(1);
    co_await measure("docked");
    hud.window<InventoryWindow>().toggle();
    hud.open_service("Market");
    co_await measure("docked_windows", 1);
    hud.window<InventoryWindow>().toggle();
    g.travel.undock();
    co_await seconds(4);
    co_await measure("space_station");
    hud.window<StarMap>().toggle();
    co_await measure("star_map", 1);
    hud.window<StarMap>().toggle();
    co_await _fight();
    _profile();
    hud.window<InventoryWindow>().toggle();
    co_await measure("belt_fight_inventory", 1);
    save("bench.json", json_to_text(_results, 2));
    std::puts("BENCH DONE");
}

Task FrameBench::_fight() {
    // Needs a system with at least one belt.
    SpaceObject& belt = *g.star_system.belts.front();
    g.player->set_position(belt.position() + Vec3(0, 0, 600));
    // Keeps twelve pirates from destroying the ship before the scenes that follow are measured.
    g.player->invulnerable = true;
    co_await seconds(1);
    dice().seed(4242); // others have drawn meanwhile, how often depends on the machine
    for (int i = 0; i < 12; ++i) {
        Ship& pirate = g.pirates.add_guard(belt);
        // Places the pirates one radian apart on a circle of 200 around the player, almost two
        // turns for twelve, at heights of 0, 20 and 40. The first is at (200, 0, 0), the second at
        // about (108, 20, 168).
        pirate.set_position(g.player->position() + Vec3(200 * std::cos(i), 20 * (i % 3), 200 * std::sin(i)));
    }
    g.camera_rig->set_distance(150);
    co_await measure("belt_fight", 2);
}

std::unique_ptr<Tour> frame_bench(Hud& hud) { return std::make_unique<FrameBench>(hud); }

} // namespace kt
