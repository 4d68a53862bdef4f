/*
 * Times the stat and resistance lookups that combat repeats. Rows, fits and profiles are prepared
 * before the loops, so that only the question itself is measured. The two flown_stat benchmarks
 * ask for the same hull, module and stat, once by row and once by name, which shows what finding
 * the rows costs; the first also passes bonuses.
 */
#include <benchmark/benchmark.h>

#include "data/data.h"

using namespace kt;

// What every shot and every hit asks.

static void flown_stat_by_row(benchmark::State& state) {
    const HullDef* hull = GameData::SHIPS.find("eyrie");
    const ModuleDef* module = GameData::MODULES.find("corrosion_s_1");
    const PassiveBonuses passives = GameData::passive_bonuses({"damage_amp_1", "damage_amp_2"});
    for (auto _ : state) {
        // Makes the compiler treat the pointer as possibly changed, so it can't work out the stat
        // once and reuse it for every round.
        benchmark::DoNotOptimize(hull);
        benchmark::DoNotOptimize(GameData::module_stat(hull, module, Stat::DOT, passives));
    }
}
BENCHMARK(flown_stat_by_row);

static void flown_stat_by_name(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(GameData::module_stat("eyrie", "corrosion_s_1", Stat::DOT));
}
BENCHMARK(flown_stat_by_name);

static void resistances_of_a_fit(benchmark::State& state) {
    const HullDef* hull = GameData::SHIPS.find("eyrie");
    const FitRows fit{"pulse_laser_1",
                      "pulse_laser_1",
                      "cap_laser_1",
                      "",
                      "shield_amp_em_2",
                      "shield_amp_multi_2",
                      "shield_hardener_multi_2",
                      "shield_hardener_kin_1",
                      "armor_membrane_multi_1",
                      "armor_membrane_em_2",
                      "damage_control_2",
                      "damage_amp_2"};
    // Worked out once, since the loop is to time ship_resists alone.
    const FitRows running = GameData::fit_hardeners(fit);
    for (auto _ : state) benchmark::DoNotOptimize(GameData::ship_resists(hull, fit, running));
}
BENCHMARK(resistances_of_a_fit);

static void one_layer_against_a_hit(benchmark::State& state) {
    const ResistTable table = GameData::hull_resists("wren");
    const DamageProfile profile = GameData::dmg_profile("rail_1");
    for (auto _ : state) {
        // Lets the table's address escape, which gives the compiler less ground to settle the
        // answer before the loop.
        benchmark::DoNotOptimize(&table);
        benchmark::DoNotOptimize(GameData::layer_resist(table, Layer::ARMOR, profile));
    }
}
BENCHMARK(one_layer_against_a_hit);
