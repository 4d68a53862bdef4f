/*
 * Plays through the game as a chain of coroutines: a step gives commands, waits some seconds while
 * the game goes on, and then saves a picture. ready() starts one of two tours, and both end the
 * program themselves. The steps of the long tour build on each other through the live game:
 * trading happens while docked, the places and strangers are shown after undocking, and mining and
 * the fight follow the warp to the belt. _failed gathers failures on the way and becomes the exit
 * code.
 */
#include "devtools/autotest.h"

#include <cmath>
#include <cstdio>
#include <nlohmann/json.hpp>

#include "core/camera_rig.h"
#include "core/game.h"
#include "core/saved_records.h"
#include "core/structures.h"
#include "economy/station_interior.h"
#include "engine/app.h"
#include "engine/base/text.h"
#include "engine/render/image.h"
#include "engine/ui/tab_bar.h"
#include "hud/hud.h"
#include "sim/ship.h"
#include "windows/inventory_window.h"

namespace kt {

void Autotest::_shot(std::string_view name) {
    const bool saved = App::instance()->capture().save_png(user_file(strf("shot_%s.png", name)));
    // Set once and never cleared: a later picture that succeeds doesn't hide the failure, and the
    // tour goes on to take the rest.
    if (!saved) _failed = true;
    std::puts(strf(saved ? "SHOT %s" : "No picture of %s could be written", name).c_str());
}

void Autotest::_look_at(Node3D* object, double distance) {
    g.cam_rig->target = object;
    g.cam_rig->set_distance(distance);
}

// Angles are in radians; look_past() passes the result of atan2.
static void turn_camera(CameraRig& camera, double yaw, double pitch) {
    camera.yaw = yaw;
    camera.pitch = pitch;
}

void Autotest::ready() {
    if (App::instance()->has_argument("station"))
        _station_tour();
    else
        _tour();
}

Task Autotest::_station_tour() {
    co_await seconds(1.5);
    _shot("s1_docked");
    g.interior->enter();
    co_await seconds(2);
    _shot("s2_interior");
    g.interior->look({1.6, 0});
    co_await seconds(0.8);
    _shot("s3_interior_turn");
    g.interior->toggle_view();
    co_await seconds(0.8);
    _shot("s4_interior_fp");
    App::instance()->quit(_failed);
}

Task Autotest::_tour() {
    co_await seconds(1);
    co_await _trade();
    g.undock();
    co_await seconds(3.5);
    // The yaw is relative to where the camera points after undocking, the pitch is absolute.
    turn_camera(*g.cam_rig, g.cam_rig->yaw + 2.6, 0.15);
    g.cam_rig->set_distance(70);
    co_await seconds(0.5);
    _shot("4_undock_station");
    co_await _show_places();
    co_await _show_strangers();
    // The two steps before left the camera on other objects.
    _look_at(g.player, 70);
    g.hud->toggle_cargo();
    co_await seconds(0.5);
    _shot("5_inventory_space");
    // The second toggle closes the window again, so that it doesn't cover the pictures that
    // follow.
    g.hud->toggle_cargo();

    g.cmd_warp(g.belts.front());
    co_await seconds(16);
    co_await _mine();
    co_await _fight();
    App::instance()->quit(_failed);
}

Task Autotest::_trade() {
    // Set first, so that the purchases below can be paid. The assignments here replace what the
    // loaded character had.
    g.credits = 500000;
    g.cargo_ore = {{"Ferrite", 1800}, {std::string(GameData::ORES.rows()[3].id), 120}};
    g.cargo_items = {{"salvaged_alloy", 3}, {"syndicate_insignia", 1}, {"hive_heart", 1}, {"encrypted_databank", 2}};
    g.hangar() = {{"pulse_laser_2", 1},   {"shield_booster_1", 2}, {"damage_amp_1", 1},   {"warp_rig_1", 1},
                  {"Lumenite", 400},      {"armor_plate_1", 3},    {"afterburner_1", 1},  {"miner_2", 1},
                  {"warlord_core", 1},    {"heavy_beam_1", 1},     {"veil_lance", 1},     {"probe_launcher_1", 1},
                  {"deadspace_plate", 1}, {"fb_autocannon", 2},    {"hierarch_relic", 1}, {"navigation_relic", 1}};
    // With false the ship goes to the ship hangar and the player stays in the present one.
    g.buy_ship("talon", false);
    g.buy_ship("mule", false);
    g.hud->toggle_cargo();
    co_await seconds(0.6);
    _shot("1_inventory_docked");
    g.hud->inventory->hangar_tabs->set_current(InventoryWindow::SHIP_HANGAR);
    co_await seconds(0.4);
    _shot("2_inventory_ships");
    g.hud->inventory->hangar_tabs->set_current(InventoryWindow::ITEM_HANGAR);

    // Moves the whole stack of three from above; the printed line shows both sides afterwards.
    g.move_item("cargo", "hangar", "salvaged_alloy", 3);
    std::puts(strf("after move: cargo=%s hangar alloy=%d", json_to_text(to_save(g.cargo_items)),
                   g.hangar().get("salvaged_alloy"))
                  .c_str());
    g.sell_stack("hangar", "Lumenite", 400);
    g.hud->toggle_cargo();
}

Task Autotest::_show_places() {
    turn_camera(*g.cam_rig, 0.9, 0.3);
    _look_at(g.first_of_kind(ObjectKind::STATION), 420);
    co_await seconds(0.6);
    _shot("4b_station");
    _look_at(g.first_of_kind(ObjectKind::GATE), 330);
    co_await seconds(0.6);
    _shot("4c_gate");
}

// A citadel between the flagships of two factions.
Task Autotest::_show_strangers() {
    if (!ok(g.player)) co_return;
    auto& citadel = static_cast<Node3D&>(g.world->add_node(Structures::model_for("citadel")));
    citadel.set_position(g.player->position() + Vec3(0, 0, -1500));
    // References, not plain pointers: a ship can vanish during the waits, and the clean-up below
    // tests for that.
    Ref<Ship> flagships[2];
    for (const int side : {0, 1}) {
        Ship& ship = g.spawn_pirate(*g.belts.front());
        ship.setup(side ? "veil_hierarch" : "hive_mother", ShipFaction::PIRATE, {});
        ship.set_updating(false);
        // Side 0 stands at +400 and side 1 at -400, which leaves 800 between them with the citadel
        // in the middle.
        ship.set_position(citadel.position() + Vec3(side ? -400 : 400, 0, 0));
        flagships[side] = ship;
    }
    turn_camera(*g.cam_rig, 0.6, 0.25);
    _look_at(&citadel, 700);
    co_await seconds(0.6);
    _shot("4d_citadel_factions");
    _look_at(flagships[0], 55);
    co_await seconds(0.4);
    _shot("4e_hive");
    for (const Ref<Ship>& ship : flagships)
        if (ship) ship->remove_quietly();
    citadel.remove();
}

Task Autotest::_mine() {
    // Stays null when there is no asteroid or no player. The first asteroid is taken without a
    // comparison, later ones when their surface is nearer.
    SpaceObject* nearest = nullptr;
    for (SpaceObject* object : g.space_objects())
        if (ok(g.player) && object->kind == ObjectKind::ASTEROID &&
            (!nearest || g.player->surface_distance_to(*object) < g.player->surface_distance_to(*nearest)))
            nearest = object;
    g.select(nearest);
    g.cmd_lock(nearest);
    g.cmd_orbit(nearest, 60);
    co_await seconds(3);
    // The second high slot, as slots count from 0; _fight() uses the first.
    g.toggle_module(g.slot_index(Slot::HIGH, 1));
    g.cam_rig->set_distance(90);
    co_await seconds(2);
    _shot("6_mining");
}

// From beside the ship, with the other one beyond it.
static void look_past(CameraRig& camera, const SpaceObject* ship, const SpaceObject* other) {
    if (!ok(ship) || !ok(other)) return;
    // Points from the other ship to this one, with the height left out of the angle. With the
    // other at (60, 10, -40) from the ship, way is (-60, -10, 40), atan2 gives about -0.98 and the
    // yaw becomes about -1.88. The 0.9 moves the camera to the side, so that the near ship doesn't
    // hide the far one.
    const Vec3 way = ship->position() - other->position();
    turn_camera(camera, std::atan2(way.x, way.z) - 0.9, 0.15);
}

Task Autotest::_fight() {
    if (!ok(g.player)) co_return;
    const Ref<Ship> pirate = g.spawn_pirate(*g.belts.front());
    pirate->setup("enforcer", ShipFaction::PIRATE, {"pirate_rail", "pirate_blaster"});
    // About 73 away from the player.
    pirate->set_position(g.player->position() + Vec3(60, 10, -40));
    g.select(pirate);
    g.cmd_lock(pirate);
    co_await seconds(2.5);
    // The lock got 2.5 seconds before this. The player is tested again since he may be gone after
    // a wait.
    if (ok(g.player)) g.player->active_target = pirate;
    g.toggle_module(g.slot_index(Slot::HIGH, 0));
    g.cam_rig->set_distance(60);
    co_await seconds(2);
    // Turned right before the picture because the ships keep moving; the two frames let the new
    // view be drawn.
    look_past(*g.cam_rig, g.player, pirate);
    co_await frames(2);
    _shot("7_combat");
    if (ok(pirate)) {
        // Set by hand, so that the second picture doesn't depend on the pirate choosing the
        // player.
        pirate->active_target = g.player;
        pirate->aggressor = g.player;
    }
    co_await seconds(1.6);
    look_past(*g.cam_rig, g.player, pirate);
    co_await frames(2);
    _shot("7b_combat_hits");
}

} // namespace kt
