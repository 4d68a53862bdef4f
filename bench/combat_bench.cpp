/*
 * Times what a hit costs outside the fight itself: entries in the combat log, the damage meter,
 * and frames with the tactical overlay. Each benchmark sets up a Duel, which supplies a player in
 * space and one pirate, and feeds it made-up hits, so no weapon has to fire.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "game/pirates.h"
#include "game/travel.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/tactical_overlay.h"
#include "screen/windows/combat_log.h"
#include "screen/windows/combat_log_window.h"
#include "sim/ship.h"

namespace kt {

// The player and somebody to shoot at.
struct Duel : HeadlessGame {
    Duel() {
        game->travel.undock();
        enemy = &game->pirates.add(game->pirates.pick_hull());
    }
    // One shot as the log gets it: the roll, then its damage, where 15 is split into 12 on the
    // shield and 3 on the armor.
    void hit() {
        Ship::combat_log->hit(game->player, *enemy, "Pulse Laser I", {.roll = 1.0, .chance = 0.9});
        Ship::combat_log->damage(*enemy, {15, game->player, {0.5, 0.5, 0, 0}}, {.shield = 12, .armor = 3});
    }
    // Borrowed from the game, which has to keep the pirate while the duel lasts.
    Ship* enemy;
};

static void hit_while_nobody_reads_the_log(benchmark::State& state) {
    Duel duel;
    for (auto _ : state) duel.hit();
}
BENCHMARK(hit_while_nobody_reads_the_log);

static void hit_in_a_full_open_log(benchmark::State& state) {
    Duel duel;
    // Filled before the window opens, so the timed rounds start with a long list.
    for (int i = 0; i < CombatLog::MOST; ++i) duel.hit();
    duel.hud().window<CombatLogWindow>().open();
    for (auto _ : state) {
        duel.hit();
        duel.app.step();
    }
}
BENCHMARK(hit_in_a_full_open_log)->Unit(benchmark::kMicrosecond);

static void damage_recorded_by_the_meter(benchmark::State& state) {
    Duel duel;
    duel.hud().dps_meter->set_enabled(true);
    for (auto _ : state)
        duel.hud().dps_meter->record(*duel.enemy, {12, duel.game->player, {0.5, 0.5, 0, 0}}, {.shield = 12});
}
BENCHMARK(damage_recorded_by_the_meter);

static void frame_with_range_rings(benchmark::State& state) {
    Duel duel;
    // 0 switches the rings off and 1 on; the difference between the two is their cost.
    duel.hud().tactical->set_enabled(state.range(0));
    for (auto _ : state) duel.app.step();
}
BENCHMARK(frame_with_range_rings)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

} // namespace kt
