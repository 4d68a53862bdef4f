/*
 * Checks what happens to the other pilots when the player undocks, docks, passes a gate or uses a
 * jump drive, and when a pilot's station or ship is lost. Followers go along only when they are
 * near and able to; those on HOLD stay. The tests set up positions and orders, let the player
 * travel, step the game so that the fleet reacts, and then read the pilots' records. Records
 * outlast the ships in space, so they are what is compared after docking or a loss.
 */
#include "game/account.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/travel.h"
#include "sim/stargate.h"
#include "tests/game/fleet/fleet_test.h"

namespace kt {

TEST_F(FleetTest, FollowersDockUndockAndPassGatesWithThePlayer) {
    const Pilot &near = join("Near"), &waits = join("Waits"), &far = join("Far");
    fleet().set_mode(waits.id, FleetMode::HOLD);
    undock();
    // Two of the three: the one on HOLD stays docked until ordered out by id.
    EXPECT_TRUE(was_told("2 fleet pilots undocked with you"));
    EXPECT_TRUE(waits.docked);
    fleet().undock(waits.id);
    step();

    SpaceObject& station = nearest("station");
    // Just 10 beyond the grid range, which is enough to be left out when the player docks.
    flying(far).set_position(station.position() + Vec3(StarSystem::GRID_RANGE + 10, 0, 0));
    dock();
    step();
    EXPECT_TRUE(near.docked);
    EXPECT_FALSE(far.docked) << "out of reach";
    EXPECT_FALSE(waits.docked) << "ordered to stay";

    undock();
    Stargate& gate = nearest<Stargate>();
    put_near(gate, 50);
    flying(near).set_position(gate.position() + Vec3(500, 0, 0));
    flying(far).set_position(gate.position() + Vec3(600, 0, 0));
    // Both pilots wait near the gate, so the disruption alone decides who stays behind.
    flying(far).apply_ewar(EwarEffect::SCRAM, SourceKey("test"), 5, 60, &pirate(900));
    const std::string from = game().pilot.system;
    game().travel.jump(gate);
    ASSERT_TRUE(run_until([&] { return game().pilot.system != from && !game().busy(); }, 10));
    EXPECT_TRUE(was_told("Far is warp disrupted and stays behind in " + from));
    EXPECT_TRUE(was_told("1 fleet pilot jumps with you"));
    EXPECT_EQ(near.system, game().pilot.system);
    // The follower arrives at the gate that leads back, near the player, and not at the position
    // it had before the jump.
    EXPECT_LT(flying(near).surface_distance_to(*game().star_system.gate_to(from)), 700);
    EXPECT_EQ(fleet().live.size(), 1u);
    EXPECT_EQ(far.system, from);

    const std::string here = game().pilot.system;
    // Changes the system without a gate, which followers can't do even when they are close.
    Travel::change_system(game(), "Lyre", false);
    ASSERT_TRUE(run_until([&] { return !game().busy(); }, 10));
    EXPECT_TRUE(was_told("Fleet pilots can't follow a jump drive; they stay in " + here));
    EXPECT_EQ(near.system, here);
}

TEST_F(FleetTest, NobodyIsLeftBehindForLandingLater) {
    const Pilot &slow = join("Slow", "bastion"), &waits = join("Waits");
    fleet().set_mode(waits.id, FleetMode::HOLD);
    undock();
    fleet().undock(waits.id);
    game().travel.set_destination(nearest<Stargate>().destination);
    // Copied before the trip, since the destination may change on arrival.
    const std::string to = game().pilot.destination;
    game().travel.toggle_autopilot();
    ASSERT_TRUE(run_until([&] { return game().pilot.system == to && !game().busy(); }, minutes(3)));
    EXPECT_EQ(slow.system, to);
    EXPECT_NE(waits.system, to);

    run_for(5);
    game().ship_orders.use(&nearest("station"));
    ASSERT_TRUE(run_until([&] { return game().is_docked(); }, minutes(3)));
    step();
    EXPECT_TRUE(slow.docked);
}

TEST_F(FleetTest, DockingFillsShieldsAndEmptiesTheHoldButForOre) {
    Pilot& pilot = join("Mira");
    undock();
    ship_of(pilot).cargo_ore["Ferrite"] = 7;
    ship_of(pilot).cargo_items["salvaged_alloy"] = 3;
    FleetShip& ship = flying(pilot);
    // Shares of the maximum, all below 1 and all different, so the checks after docking can tell
    // which were refilled: shield and cap are, armor and hull aren't.
    ShipShares{.shield = 0.1, .armor = 0.5, .hull = 0.6, .cap = 0.2}.apply_to(ship);
    dock();
    step();
    ASSERT_TRUE(pilot.docked);
    EXPECT_EQ(pilot.condition->shield, 1);
    EXPECT_EQ(pilot.condition->cap, 1);
    EXPECT_NEAR(pilot.condition->armor, 0.5, 0.01);
    EXPECT_NEAR(pilot.condition->hull, 0.6, 0.01);
    EXPECT_EQ(ship_of(pilot).cargo_ore.get("Ferrite"), 7);
    EXPECT_TRUE(ship_of(pilot).cargo_items.empty());
    // The items aren't lost but moved to the station's hangar. Only ore stays aboard.
    EXPECT_EQ(game().stores.hangar().get("salvaged_alloy"), 3);
}

TEST_F(FleetTest, WhoIsDockedAtAStructureLaunchesBeforeItGoes) {
    game().structures.records.push_back({.uid = 1, .type = "outpost", .system = "Halcyon", .name = "Post"});
    Pilot& pilot = join("Mira");
    pilot.station = pilot.home_station = "Post";
    // On HOLD the pilot remains docked when the player leaves, so someone is still inside when the
    // structure goes.
    pilot.mode = FleetMode::HOLD;
    undock();
    fly("ox");
    // Entered again so that the record added above becomes an object that can be found in space.
    game().star_system.enter("Halcyon");
    SpaceObject& post = *game().star_system.find("Post", ObjectKind::STATION);
    put_near(post, 100);
    game().structures.unanchor(&post);
    EXPECT_FALSE(pilot.docked) << last_message();
    EXPECT_EQ(pilot.home_station, "Meridian Trade Hub");

    // A docked pilot whose station no longer exists: taking them over must put them in a station
    // that does.
    pilot.docked = true; // as a damaged save may tell
    game().structures.records.clear();
    const int id = pilot.id;
    switch_to(id);
    EXPECT_EQ(game().pilot.station, "Meridian Trade Hub");
}

TEST_F(FleetTest, ALostPilotWakesUpAtHomeInsured) {
    Pilot& pilot = join("Mira", "mule");
    const int lost = pilot.ship;
    // The bay of a ship holds the uid of its carrier, so these two are lost along with the mule.
    for (int i = 0; i < 2; ++i) game().ships.add("wren").bay = lost;
    undock();
    ship_of(pilot).cargo_ore["Ferrite"] = 5;
    ship_of(pilot).cargo_items["pulse_laser_1"] = 1;
    const long long credits = game().account.credits, price = GameData::SHIPS["mule"].price;
    flying(pilot).take_damage({1e9, &pirate(50)});
    step();
    EXPECT_TRUE(was_told(strf("Mira's %s was destroyed! They wake up in a fresh Settler at Meridian Trade Hub. "
                              "Also lost: 2 ships in its bays.",
                              GameData::item_name("mule"))));
    EXPECT_TRUE(pilot.docked);
    EXPECT_TRUE(ship_of(pilot).cargo_ore.empty() && ship_of(pilot).cargo_items.empty());
    EXPECT_EQ(game().ships.find(lost), nullptr);
    EXPECT_EQ(game().ships.find(pilot.ship)->type, "wren");
    // The insurance pays 0.4 of the price, with the fraction cut off: a price of 1003 would give
    // 401.
    EXPECT_EQ(game().account.credits - credits, static_cast<long long>(0.4 * price));
    // No save is asked for here, so the payment is only still there if the loss itself was saved.
    restart();
    EXPECT_EQ(game().account.credits - credits, static_cast<long long>(0.4 * price)) << "it was saved";
}

} // namespace kt
