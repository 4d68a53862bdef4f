/*
 * Times the fleet and drone code under load: launching a full deck, a large drone fight, pilots
 * who assist, and changes of pilot or system. Each benchmark starts from Captain, a carrier far
 * out in a system with its bays filled. Fights run for 600 frames before timing, so that launches
 * and the first choice of targets are over. Ships are kept from dying, so the load stays the same.
 */
#include <benchmark/benchmark.h>

#include "bench/headless_game.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/fleet/flights.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/save_file.h"
#include "game/star_system.h"
#include "game/travel.h"

namespace kt {

// A game in empty space, in the carrier with the fullest deck.
struct Captain : HeadlessGame {
    Captain() {
        game->travel.undock();
        game->star_system.enter("Morrow Deep");
        fly(*game, "eyrie");
        game->player->set_position({0, 300000, 0});
        // Keeps the carrier alive however long a benchmark runs.
        game->player->invulnerable = true;
        for (int slot = 0; slot < game->flights->slots(); ++slot)
            game->flights->hangar()[slot] = {
                .uid = 900 + slot, .type = "wren", .fitting = {"pulse_laser_1", "pulse_laser_1"}};
        game->flown().drones = {{"fighter_assault_1", 30}};
        app.step();
    }
};

static void launch_a_full_deck(benchmark::State& state) {
    Captain captain;
    for (auto _ : state) {
        captain.game->drones->launch_all();
        // Scooping and the frame after it are not timed; they only clear space for the next
        // launch.
        state.PauseTiming();
        captain.game->drones->scoop_all();
        captain.app.step();
        state.ResumeTiming();
    }
}
BENCHMARK(launch_a_full_deck)->Unit(benchmark::kMicrosecond);

// 100 ships with two drones each, all shooting; nobody dies.
static void frame_of_a_drone_fight(benchmark::State& state) {
    Captain captain;
    SpaceGame& game = *captain.game;
    std::vector<Ship*> ships;
    for (int i = 0; i < 100; ++i) {
        auto& ship = game.star_system.world.add<Ship>();
        ship.setup("bastion", i % 2 ? ShipFaction::CAPSULEER : ShipFaction::PIRATE, {"pulse_laser_1"});
        ship.set_position(game.player->position() + dice().direction() * dice().range(500, 2000));
        ship.npc_drone_bay = {"drone_medium_1", "drone_light_1"};
        // So much hull that no fight can use it up, which keeps all 100 ships to the end.
        ship.max_hull = ship.hull = 1e15;
        ships.push_back(&ship);
    }
    // A second pass, because each ship needs a foe that already exists.
    for (size_t i = 0; i < ships.size(); ++i) {
        // Flipping the lowest bit pairs neighbours: 0 with 1, 2 with 3. The pairs are of opposite
        // factions, and the number of ships has to be even.
        Ship &ship = *ships[i], &foe = *ships[i ^ 1];
        ship.nav = Nav::ORBIT;
        ship.nav_target = &foe;
        game.drones->npc_launch(ship, foe);
        // Only after the launch are there drones to toughen.
        for (const auto& drone : ship.drones_out) drone->max_hull = drone->hull = 1e15;
    }
    for (int i = 0; i < 600; ++i) captain.app.step();
    for (auto _ : state) captain.app.step();
}
BENCHMARK(frame_of_a_drone_fight)->Unit(benchmark::kMicrosecond);

// A frame in the middle of a system's pirates, alone or with five who assist: first they look for a foe, then they fight.
static void frame_with_assistants(benchmark::State& state) {
    Captain captain;
    SpaceGame& game = *captain.game;
    Fleet& fleet = *game.fleet;
    const ShipRecord ship{.type = "wren", .fitting = {"pulse_laser_1", "pulse_laser_1"}};
    for (int i = 0; i < state.range(0); ++i) {
        Pilot& pilot = *fleet.add_pilot({.name = strf("Pilot %d", i)}, &ship);
        pilot.mode = FleetMode::ASSIST;
        pilot.focus = FleetFocus::WEAKEST;
        // System, docking state and place are set before on_enter_system, so that it meets the
        // pilots as already out in this system.
        pilot.system = game.pilot.system;
        pilot.docked = false;
        pilot.place = game.player->position() + Vec3(50 * i, 50, 0);
    }
    fleet.on_enter_system(game.pilot.system);
    for (FleetShip* other : fleet.live) other->invulnerable = true;
    for (int i = 0; i < 60; ++i) {
        Ship& pirate = game.pirates.add("syn_marauder");
        // The second argument puts the row of 60 pirates 200 or 20000 away from the player; they
        // stand 30 apart.
        pirate.set_position(game.player->position() + Vec3(state.range(1) ? 200 : 20000, 30 * i, 0));
        // The pirates don't act, so the extra time comes from the assistants.
        pirate.set_updating(false);
        pirate.invulnerable = true;
    }
    for (int i = 0; i < 600; ++i) captain.app.step();
    for (auto _ : state) captain.app.step();
}
BENCHMARK(frame_with_assistants)
    ->ArgNames({"pilots", "fight"})
    ->ArgsProduct({{0, 5}, {0, 1}})
    ->Unit(benchmark::kMicrosecond);

// Between two pilots in two systems, beside a plain change of system and a save.
static void switch_across_systems(benchmark::State& state) {
    Captain captain;
    SpaceGame& game = *captain.game;
    const Pilot* pilot = game.fleet->add_pilot({.name = "Other"});
    int next = pilot->id;
    for (auto _ : state) {
        if (state.range(0)) {
            // exchange hands over the pilot to switch to and keeps the current one for the next
            // round, so two pilots take turns.
            game.fleet->switch_to(std::exchange(next, game.pilot.id));
        } else {
            // Captain starts in Morrow Deep, so the first round goes to Halcyon and the next one
            // back.
            game.star_system.enter(game.pilot.system == "Halcyon" ? "Morrow Deep" : "Halcyon");
            game.save();
        }
        state.PauseTiming();
        // Finishing the save and the frame after it are kept out of the time.
        game.save_file.finish();
        captain.app.step();
        state.ResumeTiming();
    }
}
BENCHMARK(switch_across_systems)->ArgName("switch")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

} // namespace kt
