/*
 * Plays docking, launching, gate jumps and the autopilot in a whole game and checks what each of
 * them leaves behind. A command only starts a journey: run_for and run_until let time pass until
 * pilot.system has changed and busy() is over. Lists of messages are compared whole, so earlier
 * ones are forgotten before the command under test. Some tests restart the game to see which place
 * was saved.
 */
#include "tests/game/game_test.h"

#include "engine/ui/color_rect.h"
#include "game/industry.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/travel.h"
#include "sim/stargate.h"

namespace kt {

TEST_F(GameTest, ADockEmptiesTheHoldButForOreAndKits) {
    SpaceGame& g = game();
    undock();
    g.flown().cargo_ore = {{"Ferrite", 7}};
    g.flown().cargo_items = {{"outpost_kit", 1}, {"salvaged_alloy", 3}, {"miner_1", 1}};
    // Done before the messages are forgotten, so the list below must hold the two lines about
    // docking and nothing about a module.
    g.ship_orders.toggle_module(g.ship_orders.slot_of(Slot::HIGH, 1));
    forget_messages();
    dock();
    EXPECT_EQ(g.flown().cargo_ore, (ItemCounts{{"Ferrite", 7}}));
    EXPECT_EQ(g.flown().cargo_items, (ItemCounts{{"outpost_kit", 1}}));
    EXPECT_EQ(g.stores.hangar().get("salvaged_alloy"), 3);
    // One from the hold joins the one that a new pilot has in the hangar.
    EXPECT_EQ(g.stores.hangar().get("miner_1"), 2);
    EXPECT_THAT(messages(), testing::ElementsAre("Cargo items moved to your hangar", "Docked at Meridian Trade Hub"));
    EXPECT_FALSE(ship().visible());
}

TEST_F(GameTest, NothingThatActsOnAShipFollowsItIntoTheDock) {
    undock();
    fly("wren", {"shock_s_1"});
    Ship& pirate = game().pirates.add("syn_marauder");
    // Both effects are put on the ship directly, so the test doesn't depend on the pirate hitting
    // anything.
    ship().apply_corrosion({pirate.id(), 0}, 5, 8, 300, {}, &pirate);
    ship().apply_ewar(EwarEffect::WEB, {pirate.id(), 1}, 0.5, 300, &pirate);
    game().ship_orders.toggle_module(0);
    // Without this, a module that never started would pass the check after the dock.
    ASSERT_TRUE(ship().modules[0].active);
    dock();
    undock();
    EXPECT_TRUE(ship().corrosion.empty() && ship().ewar.empty());
    EXPECT_FALSE(ship().modules[0].active);
}

TEST_F(GameTest, TheLastDockIsHome) {
    visit("Calder");
    dock();
    restart(); // it was saved
    EXPECT_EQ(game().pilot.home_system, "Calder");
    EXPECT_EQ(game().pilot.home_station, "Calder Refinery");
    // A ship's place is written as system and station with a bar between them, the same form as
    // the keys of the hangars.
    EXPECT_EQ(game().flown().loc, "Calder|Calder Refinery");
}

TEST_F(GameTest, ALaunchLeavesTheStationAtSpeed) {
    // With no ship boarded, undock has to board one itself, which is the first of the two
    // messages.
    game().ships.leave();
    forget_messages();
    game().travel.undock();
    EXPECT_THAT(messages(), testing::ElementsAre(StartsWith("You board your "), "Undocked from Meridian Trade Hub"));
    const SpaceObject& station = nearest("station");
    // Measured between centres, so the ship starts 60 beyond the station's radius. It must already
    // be moving, or it would linger at the station.
    EXPECT_NEAR(distance(ship().position(), station.position()), station.radius + 60, 1);
    EXPECT_NEAR(length(ship().velocity), 0.8 * ship().max_speed(), 1e-9);
    const double before = ship().surface_distance_to(station);
    run_for(5);
    EXPECT_GT(ship().surface_distance_to(station), before + 20);
}

TEST_F(GameTest, WhatLaysAtAPlaceThatIsGoneComesToTheDock) {
    SpaceGame& g = game();
    // No such station exists in Halcyon, where the dock takes place. The same name is used in
    // Calder too, to show that only the system of the dock is cleared up: goods and ships
    // elsewhere stay where they are.
    g.stores.hangars["Halcyon|Lost Outpost"] = {{"miner_1", 2}};
    g.stores.hangars["Calder|Lost Outpost"] = {{"miner_1", 4}};
    OwnedShip& stranded = g.ships.add("finch", {}, "Halcyon|Lost Outpost");
    OwnedShip& elsewhere = g.ships.add("finch", {}, "Calder|Calder Refinery");
    g.industry.jobs = {{.blueprint = "bp_miner_1", .end = 2e9, .place = "Lost Outpost", .system = "Halcyon"}};
    undock();
    forget_messages();
    dock();
    // The one already here and the two brought over. The old hangar's key is removed too, not just
    // emptied.
    EXPECT_EQ(g.stores.hangar().get("miner_1"), 3);
    EXPECT_EQ(g.stores.hangars.count("Halcyon|Lost Outpost"), 0u);
    EXPECT_EQ(g.stores.hangars["Calder|Lost Outpost"].get("miner_1"), 4);
    EXPECT_EQ(stranded.loc, g.pilot.base());
    EXPECT_EQ(elsewhere.loc, "Calder|Calder Refinery");
    EXPECT_EQ(g.industry.jobs[0].place, "Meridian Trade Hub");
    EXPECT_TRUE(was_told("What you had at Lost Outpost, now gone, was brought to Meridian Trade Hub."));
}

TEST_F(GameTest, AGateLeadsToTheGateBack) {
    SpaceGame& g = game();
    visit("Aster");
    Stargate& gate = *g.star_system.gate_to("Calder");
    std::vector<double> covers;
    // Stands in for the screen's fade and notes each opacity asked for. It returns a wait of the
    // same length, so the jump goes on at its usual pace.
    g.events.cover = [&](double opacity, double seconds) {
        covers.push_back(opacity);
        return g.tween().wait(seconds);
    };
    put_near(gate, 100);
    forget_messages();
    g.travel.jump(gate);
    EXPECT_TRUE(g.busy());
    // While a jump is under way, a second jump, an approach and an undock must all be ignored.
    // None may add a message, or the exact list further down fails.
    g.travel.jump(gate); // already under way
    g.ship_orders.approach(&gate);
    g.travel.undock();
    EXPECT_TRUE(run_until([&] { return g.pilot.system == "Calder"; }, 0.6));
    run_for(1);
    EXPECT_FALSE(g.busy());
    // The screen is covered completely once and uncovered once, with the change of system in
    // between.
    EXPECT_THAT(covers, testing::ElementsAre(1, 0)) << "nobody sees the world change";
    EXPECT_NEAR(ship().surface_distance_to(*g.star_system.gate_to("Aster")), 150 - ship().radius, 1);
    EXPECT_THAT(messages(), testing::ElementsAre("Jumping to Calder...", "Entered Calder (security 0.5)"));

    // Moves the ship without a gate, which gives a message of its own. The restart then shows that
    // the new system was saved on arrival.
    Travel::change_system(g, "Scarrow", false);
    run_for(2);
    EXPECT_TRUE(was_told("Jump drive engaged: Scarrow..."));
    EXPECT_EQ(last_message(), "Warning: low-security space. Pirates are active here.");
    restart();
    EXPECT_EQ(game().pilot.system, "Scarrow");
}

TEST_F(GameTest, TheAutopilotFliesTheRouteToItsEnd) {
    SpaceGame& g = game();
    g.travel.toggle_autopilot();
    EXPECT_THAT(last_message(), StartsWith("Set a destination on the map first"));
    g.travel.set_destination("Calder");
    EXPECT_EQ(last_message(), "Destination set: Calder (2 jumps)");
    // Still docked, so the autopilot is only switched on; undocking is what gives the order to use
    // the first gate.
    g.travel.toggle_autopilot();
    EXPECT_EQ(last_message(), "Autopilot will engage when you undock");
    undock();
    EXPECT_EQ(g.ship_orders.pending.object, g.star_system.gate_to("Aster"));
    ASSERT_TRUE(run_until([&] { return g.pilot.system == "Aster"; }));
    EXPECT_TRUE(g.travel.autopilot);
    // The route starts with the system the ship is in, so it has two entries with one jump left.
    EXPECT_EQ(g.travel.route, (std::vector<std::string>{"Aster", "Calder"}));
    ASSERT_TRUE(run_until([&] { return g.pilot.system == "Calder" && !g.busy(); }));
    EXPECT_TRUE(was_told("You have arrived at your destination"));
    EXPECT_FALSE(g.travel.autopilot);
    EXPECT_EQ(g.pilot.destination, "");

    g.travel.set_destination("Aster");
    // Calder is where the ship already is, so choosing it clears the destination instead of
    // setting one.
    g.travel.set_destination("Calder");
    EXPECT_EQ(last_message(), "Destination cleared");
}

TEST_F(GameTest, ANewDestinationIsFlownToFromWhereTheShipIs) {
    undock();
    game().travel.set_destination("Aster");
    game().travel.toggle_autopilot();
    run_for(1);
    game().travel.set_destination("Verin");
    // Stops at the first system that isn't Halcyon. Had the old order to the Aster gate stood,
    // that system would be Aster.
    ASSERT_TRUE(run_until([&] { return game().pilot.system != "Halcyon"; }));
    EXPECT_EQ(game().pilot.system, "Verin");
}

TEST_F(GameTest, AWarpThatIsDisruptedIsFlown) {
    undock();
    SpaceObject& gate = nearest("gate");
    // Far enough for the order to warp when nothing prevents it, as the last check shows.
    put_near(gate, 1600);
    ship().apply_ewar(EwarEffect::POINT, SourceKey("test"), 1, 1000, nullptr);
    game().ship_orders.use(&gate);
    step();
    EXPECT_EQ(ship().nav, Nav::APPROACH);
    // No new order is given here: the one from before has to go over from flying to warping by
    // itself.
    ship().ewar.clear();
    step();
    EXPECT_EQ(ship().nav, Nav::WARP_ALIGN);
}

} // namespace kt
