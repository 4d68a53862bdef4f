#include <benchmark/benchmark.h>

#include "core/game.h"
#include "engine/app.h"
#include "engine/scene/tree.h"
#include "fleet/drones.h"
#include "fleet/flights.h"
#include "input/controls.h"
#include "sim/ship.h"
#include "tests/engine/base/temp_folder.h"

namespace kt {

// A game in empty space, in the carrier with the fullest deck.
struct Captain {
    TempFolder folder;
    App app{{.mode = App::Mode::HEADLESS}};
    SpaceGame* game;

    Captain() {
        app.services().add<Controls>();
        app.tree().change_scene([] { return std::make_unique<SpaceGame>(); });
        app.step();
        game = SpaceGame::instance;
        game->undock();
        game->enter_system("Morrow Deep");
        game->_load_active(game->add_ship_instance("eyrie"));
        game->create_player_ship();
        game->player->set_position({0, 300000, 0});
        game->player->invulnerable = true;
        for (int slot = 0; slot < game->flights->slots(); ++slot)
            game->flights->hangar()[slot] = {
                .uid = 900 + slot, .type = "wren", .fitting = {"pulse_laser_1", "pulse_laser_1"}};
        game->drone_bay = {{"fighter_assault_1", 30}};
        app.step();
    }
};

static void launch_a_full_deck(benchmark::State& state) {
    Captain captain;
    for (auto _ : state) {
        captain.game->drones->launch_all();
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
        auto& ship = game.world->add<Ship>();
        ship.setup("bastion", i % 2 ? ShipFaction::CAPSULEER : ShipFaction::PIRATE, {"pulse_laser_1"});
        ship.set_position(game.player->position() + dice().direction() * dice().range(500, 2000));
        ship.npc_drone_bay = {"drone_medium_1", "drone_light_1"};
        ship.max_hull = ship.hull = 1e15;
        ships.push_back(&ship);
    }
    for (size_t i = 0; i < ships.size(); ++i) {
        Ship &ship = *ships[i], &foe = *ships[i ^ 1];
        ship.nav = Nav::ORBIT;
        ship.nav_target = &foe;
        game.drones->npc_launch(ship, foe);
        for (const auto& drone : ship.drones_out) drone->max_hull = drone->hull = 1e15;
    }
    for (int i = 0; i < 600; ++i) captain.app.step();
    for (auto _ : state) captain.app.step();
}
BENCHMARK(frame_of_a_drone_fight)->Unit(benchmark::kMicrosecond);

} // namespace kt
