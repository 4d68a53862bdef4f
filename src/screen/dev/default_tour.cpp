/*
 * Plays a fixed round through the game and takes numbered shots on the way: hangar and market,
 * undocking, sights in space, mining and a fight. play() awaits the steps in order, and they lean
 * on one another: _goods fills the stores that _trade moves and sells, _leave needs the ship
 * docked, and _mining and _fight need the warp to the first belt. The game runs on during every
 * wait, so ships are held as Ref and checked again with ok() before use.
 */
#include <cstdio>
#include <nlohmann/json.hpp>

#include "engine/base/text.h"
#include "engine/ui/tab_bar.h"
#include "game/account.h"
#include "game/core/camera_rig.h"
#include "game/core/saved_records.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/trade.h"
#include "game/travel.h"
#include "screen/dev/tour.h"
#include "screen/hud.h"
#include "screen/windows/inventory_window.h"
#include "sim/nearest.h"
#include "sim/ship.h"

namespace kt {

// It begins docked at a market, in the ship of a new pilot.
class DefaultTour : public Tour {
public:
    using Tour::Tour;

protected:
    Task play() override {
        co_await seconds(1);
        co_await _goods();
        co_await _trade();
        co_await _leave();
        co_await _places();
        co_await _strangers();
        co_await _inventory_in_space();
        g.ship_orders.warp(g.star_system.belts.front());
        // Time for the warp to end; _mining looks for the nearest rock from where the ship is
        // then.
        co_await seconds(16);
        co_await _mining();
        co_await _fight();
    }

private:
    Task _goods();
    Task _trade();
    Task _leave();
    Task _places();
    Task _strangers();
    Task _inventory_in_space();
    Task _mining();
    Task _fight();
    Task _hit(Ref<Ship> ship);
};

// ---- at the station

Task DefaultTour::_goods() {
    // Licenses and credits come before the two calls of buy_ship below, which depend on them.
    g.licenses.grant_all();
    g.account.credits = 500000;
    // The second ore is the fourth row of the table, so the table needs at least four.
    g.flown().cargo_ore = {{"Ferrite", 1800}, {std::string(GameData::ORES.rows()[3].id), 120}};
    g.flown().cargo_items = {
        {"salvaged_alloy", 3}, {"syndicate_insignia", 1}, {"hive_heart", 1}, {"encrypted_databank", 2}};
    g.stores.hangar() = {
        {"pulse_laser_2", 1},   {"shield_booster_1", 2}, {"damage_amp_1", 1},   {"warp_rig_1", 1},
        {"Lumenite", 400},      {"armor_plate_1", 3},    {"afterburner_1", 1},  {"miner_2", 1},
        {"warlord_core", 1},    {"heavy_beam_1", 1},     {"veil_lance", 1},     {"probe_launcher_1", 1},
        {"deadspace_plate", 1}, {"fb_autocannon", 2},    {"hierarch_relic", 1}, {"navigation_relic", 1}};
    g.trade.buy_ship("talon", false);
    g.trade.buy_ship("mule", false);
    hud.window<InventoryWindow>().toggle();
    co_await seconds(0.6);
    shot("1_inventory_docked");
    TabBar& tabs = *hud.window<InventoryWindow>().hangar_tabs;
    tabs.set_current(InventoryWindow::SHIP_HANGAR);
    co_await seconds(0.4);
    shot("2_inventory_ships");
    // Back to the items, so that later steps which show this window again do not find it on the
    // ships.
    tabs.set_current(InventoryWindow::ITEM_HANGAR);
}

Task DefaultTour::_trade() {
    // Three is the whole stack that _goods put into the hold, and the hangar was given none, so a
    // complete move prints "hangar alloy=3".
    g.stores.move(Store::HOLD, Store::HANGAR, "salvaged_alloy", 3);
    std::puts(strf("after move: cargo=%s hangar alloy=%d", json_to_text(to_save(g.flown().cargo_items)),
                   g.stores.hangar().get("salvaged_alloy"))
                  .c_str());
    g.trade.sell_stack(Store::HANGAR, "Lumenite", 400);
    // _goods left the window open; this toggle closes it before the market opens.
    hud.window<InventoryWindow>().toggle();
    hud.open_service("Market");
    co_await seconds(0.4);
    shot("3_market_icons");
    co_return;
}

// ---- places

Task DefaultTour::_leave() {
    // Read before undock(), while the ship still has a station it is docked at; the camera needs
    // it afterwards.
    SpaceObject* const station = g.travel.docked_at;
    g.travel.undock();
    co_await seconds(3.5);
    look_past(g.player, station, -0.5, 0.25);
    g.camera_rig->set_distance(70);
    co_await seconds(0.5);
    shot("4_undock_station");
}

Task DefaultTour::_places() {
    look_at(g.star_system.first(ObjectKind::STATION), 420, 0.95, 0.2);
    co_await seconds(0.6);
    shot("4b_station");
    look_at(g.star_system.first(ObjectKind::GATE), 330, 0.5, 0.7);
    co_await seconds(0.6);
    shot("4c_gate");
}

// A citadel behind the flagships of two factions.
Task DefaultTour::_strangers() {
    if (!ok(g.player)) co_return;
    auto& citadel = static_cast<Node3D&>(g.star_system.world.add_node(Structures::model_for("citadel")));
    citadel.set_position(g.player->position() + Vec3(0, 0, -1500));
    look_at(&citadel, 700, 0.5, 0.1);
    // Read after look_at has turned the camera, since the places of the flagships are worked out
    // from its direction.
    const double yaw = g.camera_rig->yaw;
    // `near` leads from the citadel towards the camera, slightly raised, and `right` is level and
    // square to it: sin * cos - cos * sin = 0.
    const Vec3 near(std::sin(yaw), 0.05, std::cos(yaw)), right(std::cos(yaw), 0, -std::sin(yaw));
    Ref<Ship> flagships[2];
    for (const int side : {0, 1}) {
        Ship& ship = g.pirates.add_guard(*g.star_system.belts.front());
        ship.setup(side ? "veil_hierarch" : "hive_mother", ShipFaction::PIRATE, {});
        // Without updates the ship stays where it is put and does not act while the shots are
        // taken.
        ship.set_updating(false);
        // 480 of the 700 units towards the camera, and 65 to either side, so the two are 130 apart
        // with the citadel between and behind them.
        ship.set_position(citadel.position() + near * 480.0 + right * (side ? -65.0 : 65.0));
        flagships[side] = ship;
    }
    co_await seconds(0.6);
    shot("4d_citadel_factions");
    look_at(flagships[0], 55, -1.2);
    co_await seconds(0.4);
    shot("4e_hive");
    // These were only for show. They are taken away again so that they play no part in the mining
    // and the fight; one that is already gone is passed over.
    for (const Ref<Ship>& ship : flagships)
        if (ship) ship->remove_quietly();
    citadel.remove();
}

Task DefaultTour::_inventory_in_space() {
    look_at(g.player, 70);
    hud.window<InventoryWindow>().toggle();
    co_await seconds(0.5);
    shot("5_inventory_space");
    hud.window<InventoryWindow>().toggle();
}

// ---- at work

Task DefaultTour::_mining() {
    if (!ok(g.player)) co_return;
    const Ref<SpaceObject> rock = nearest(*g.player, HUGE_VAL, g.star_system.objects(), [](const SpaceObject* object) {
        return object->kind == ObjectKind::ASTEROID;
    });
    g.ship_orders.select(rock);
    g.ship_orders.lock(rock);
    g.ship_orders.orbit(rock, 60);
    co_await seconds(3);
    // Slot 1 is the second high slot; _fight uses slot 0, the first. The three seconds before this
    // give the lock time to complete.
    g.ship_orders.toggle_module(g.ship_orders.slot_of(Slot::HIGH, 1));
    g.camera_rig->set_distance(90);
    co_await seconds(2);
    look_past(g.player, rock, 0.35);
    co_await frames(2);
    shot("6_mining");
}

// Until the next hit on it, five seconds at most.
Task DefaultTour::_hit(Ref<Ship> ship) {
    // Compares each frame with the one before, not with the start, so a shield that recharges in
    // between does not hide a hit. With sums of 500, 503 and 460 it returns on the third look.
    // Starting from 0 keeps the first look from counting as a hit. Damage to the hull alone is not
    // noticed; then the 300 frames run out, or the ship is gone.
    double before = 0;
    for (int rest = 300; rest > 0 && ok(ship); --rest) {
        const double now = ship->shield + ship->armor;
        if (now < before) co_return;
        before = now;
        co_await frames(1);
    }
}

// Both ships lie still in the light until the enemy shoots back.
Task DefaultTour::_fight() {
    if (!ok(g.player)) co_return;
    const Ref<Ship> pirate = g.pirates.add_guard(*g.star_system.belts.front());
    pirate->setup("enforcer", ShipFaction::PIRATE, {"pirate_rail", "pirate_blaster"});
    // Holds the pirate still and keeps it from shooting until set_updating() below, so the first
    // shots are the player's alone.
    pirate->set_updating(false);
    // Ends the orbit that _mining began.
    g.ship_orders.stop();
    look_at(g.player, 60, 0.4, 0.15);
    const double yaw = g.camera_rig->yaw;
    // `away` points from the camera past the player, the opposite of `near` in _strangers without
    // its rise.
    const Vec3 away(-std::sin(yaw), 0, -std::cos(yaw)), right(std::cos(yaw), 0, -std::sin(yaw));
    co_await seconds(1);
    if (!ok(g.player) || !ok(pirate)) co_return;
    // Behind the player as the camera sees it, to the right and a little above, about 34 units
    // off: the root of 25² + 22² + 8².
    pirate->set_position(g.player->position() + away * 25.0 + right * 22.0 + Vec3(0, 8, 0));
    g.ship_orders.select(pirate);
    g.ship_orders.lock(pirate);
    co_await seconds(2.5);
    // Set only after the wait, which gives the lock time to complete, and before the module is
    // switched on, so that it has a target.
    if (ok(g.player)) g.player->active_target = pirate;
    g.ship_orders.toggle_module(g.ship_orders.slot_of(Slot::HIGH, 0));
    co_await seconds(1);
    co_await _hit(pirate);
    co_await frames(3);
    shot("7_combat");
    co_await _hit(pirate);
    // The pirate may have died from the hits. If so it is not woken, and the wait for a hit on the
    // player runs out by itself.
    if (ok(pirate)) {
        pirate->set_updating();
        pirate->active_target = g.player;
        pirate->aggressor = g.player;
    }
    co_await _hit(g.player);
    co_await frames(3);
    shot("7b_combat_hits");
}

std::unique_ptr<Tour> default_tour(Hud& hud) { return std::make_unique<DefaultTour>(hud); }

} // namespace kt
