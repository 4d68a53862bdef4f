/*
 * Takes player structures through their whole life: anchoring a kit, coming online, docking, being
 * taken down, and what becomes of the goods, ships and jobs inside. The fixture parks a hauler
 * with both kits where anchoring is allowed, and `anchored` turns a kit into a station the test
 * can hold on to. Time matters throughout: the tests let the game run with `run_for` or move the
 * clock with `Clock::advance`, the latter also while the game is closed. Distances are in units of
 * 10 m, so 250 units are the 2,500 m of the messages.
 */
#include "game/structures.h"

#include "game/account.h"
#include "game/fleet/drones.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/raids/raids.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/structures/structure.h"
#include "game/trade.h"
#include "game/travel.h"
#include "sim/stargate.h"
#include "tests/game/game_test.h"

namespace kt {

// In lawless space, far from everything, with both kits.
class StructuresTest : public GameTest {
protected:
    StructuresTest() {
        visit("Morrow Deep");
        fly("ox");
        SpaceGame& g = game();
        ship().set_position({0, 300000, 0});
        g.flown().cargo_items = {{"outpost_kit", 1}, {"citadel_kit", 1}};
        // The trip here may have told the player things that would get in the way of tests that
        // look at messages.
        forget_messages();
    }
    Structure& anchored(const char* kit) {
        game().structures.anchor(kit);
        // The new station is looked up only after a step, when the system has taken it in.
        step();
        // Throws because GoogleTest's ASSERT macros can't be used in a function that returns a
        // value. The text is the reason the player was given, so a refused anchoring explains
        // itself in the test's output.
        if (game().structures.records.empty()) throw std::runtime_error(last_message());
        return *game().star_system.find(game().structures.records.back().name, ObjectKind::STATION)->as<Structure>();
    }
    // It neither moves nor shoots.
    Ship& pirate(const Vec3& at) {
        Ship& made = game().pirates.add_guard(*game().star_system.belts[0]);
        made.set_fit({});
        made.set_updating(false);
        made.set_position(at);
        return made;
    }
};

TEST_F(StructuresTest, AKitBecomesAStationOfOnesOwn) {
    SpaceGame& g = game();
    SpaceObject& outpost = anchored("outpost_kit");
    EXPECT_EQ(last_message(), "Anchoring Morrow Deep Outpost #1. It comes online in 1:00.");
    EXPECT_EQ(g.flown().cargo_items, (ItemCounts{{"citadel_kit", 1}}));
    EXPECT_NEAR(ship().surface_distance_to(outpost), 250, 0.01);
    // Leaves a little under 49.9 of the 60 seconds, which the label shows as 0:50. The extra 0.1
    // matters again below: with the 50 seconds the game is closed it takes the total past 60.
    run_for(10.1);
    EXPECT_EQ(outpost.type_label(), "Outpost (anchoring 0:50)");
    g.ship_orders.use(&outpost);
    EXPECT_EQ(last_message(), "Morrow Deep Outpost #1 is still anchoring (0:50 left)");

    close();
    Clock::advance(50);
    start(); // it came online meanwhile
    SpaceObject& online = *game().star_system.find("Morrow Deep Outpost #1", ObjectKind::STATION);
    EXPECT_EQ(online.type_label(), "Your Outpost");
    // A clock set back by a week would put the end of the anchoring in the future again. What is
    // online has to stay online.
    Clock::advance(-7 * 86400.0);
    EXPECT_EQ(online.type_label(), "Your Outpost") << "whatever the clock is set to";
    // Near enough to dock, so that `use` needs one step and no flight.
    put_near(online, 100);
    game().ship_orders.use(&online);
    step();
    EXPECT_EQ(last_message(), "Docked at Morrow Deep Outpost #1");
    EXPECT_EQ(game().pilot.home_station, "Morrow Deep Outpost #1");
    EXPECT_TRUE(game().trade.at_structure());
}

TEST_F(StructuresTest, NotEveryPlaceWillDo) {
    SpaceGame& g = game();
    const struct {
        std::function<void()> change;
        const char* told;
    } cases[] = {
        {[&] { anchored("outpost_kit"); }, "less than 100 km from Morrow Deep Outpost #1"},
        {[&] { ship().set_position(nearest("gate").position() + Vec3(0, 9900, 0)); },
         "less than 100 km from Stargate ("},
        {[&] { ship().set_position(Raids::ARENA_ORIGIN); }, "the stellar currents would carry it away"},
        {[&] { ship().nav = Nav::WARPING; }, "not while in warp"},
        {[&] { g.star_system.enter("Slag"); }, "only in null-sec (0.0 and below) space"},
        {[&] { g.flown().cargo_items.clear(); }, "No kit in cargo"},
        {[&] { dock(); }, "You must be in space"},
    };
    // The changes add up, so the later cases also show which reason goes first. In Slag with an
    // empty hold the player hears of the missing kit and not of the security, and once docked only
    // that they must be in space.
    for (const auto& c : cases) {
        c.change();
        // Copied after the change and before the attempt, since a refusal must not use up the kit.
        const ItemCounts hold = g.flown().cargo_items;
        g.structures.anchor("citadel_kit");
        // Only the beginning is compared, because the gate's full name goes on after the bracket.
        EXPECT_THAT(last_message(), StartsWith(strf("Can't anchor here: %s", c.told)));
        EXPECT_EQ(g.flown().cargo_items, hold);
    }
    // The one record is the outpost of the first case. No refused attempt may leave another.
    EXPECT_EQ(g.structures.records.size(), 1u);
}

TEST_F(StructuresTest, WhatIsTakenDownIsAKitAgain) {
    SpaceGame& g = game();
    SpaceObject& outpost = anchored("outpost_kit");
    g.pilot.home_station = outpost.display_name;
    g.pilot.home_system = "Morrow Deep";
    g.ship_orders.select(&outpost);
    // 251 units are 2,510 m, just out of reach, and the 249 below are 2,490 m, just within it.
    put_near(outpost, 251);
    g.structures.unanchor(&outpost);
    EXPECT_EQ(last_message(), "Can't unanchor: get within 2,500 m");
    put_near(outpost, 249);
    // Ten million units of ore at 0.1 m3 overfill the hold many times, so the 1,000 m3 the kit
    // needs can't be free.
    g.flown().cargo_ore = {{"Ferrite", 10000000}};
    g.structures.unanchor(&outpost);
    EXPECT_EQ(last_message(), "Can't unanchor: needs 1,000 m3 of cargo");
    g.structures.unanchor(&nearest("gate"));
    EXPECT_EQ(last_message(), "Can't unanchor: not available");

    g.flown().cargo_ore.clear();
    // The same key names the hangar and the place of the stored ship, while a job keeps station
    // and system in two fields. All three have to be found when the outpost goes.
    const StationKey inside = station_key("Morrow Deep", outpost.display_name);
    g.stores.hangar_at(inside) = {{"miner_1", 2}, {"Ferrite", 100}};
    g.ships.add("mule", {}, inside);
    g.industry.jobs = {{.blueprint = "bp_miner_1", .end = 2e9, .place = outpost.display_name, .system = "Morrow Deep"}};
    EXPECT_EQ(g.structures.unanchor_warning(outpost), "") << "there is a station";
    forget_messages();
    g.structures.unanchor(&outpost);
    // `ElementsAre` checks the order as well: first the home station, then the kit, then what was
    // left inside.
    EXPECT_THAT(messages(),
                testing::ElementsAre("Your home station is back at Meridian Trade Hub in Halcyon.",
                                     "Morrow Deep Outpost #1 unanchored. The kit is in your cargo hold.",
                                     "What you had there (2 item types, 1 ship, 1 job) comes to the station "
                                     "where you next dock in Morrow Deep."));
    EXPECT_EQ(g.pilot.home_system, "Halcyon");
    EXPECT_EQ(g.flown().cargo_items.get("outpost_kit"), 1);
    EXPECT_TRUE(g.structures.records.empty());
    // The outpost was selected above. The selection has to be dropped with it, or it would point
    // to an object that is about to go.
    EXPECT_EQ(g.ship_orders.selected, nullptr);
    step();
    // Looked up by its written name, as `outpost` may no longer refer to anything after the step.
    EXPECT_EQ(g.star_system.find("Morrow Deep Outpost #1", ObjectKind::STATION), nullptr);
    // The kit that came back is used again here, so this also shows that it works like a new one.
    EXPECT_EQ(anchored("outpost_kit").display_name, "Morrow Deep Outpost #2") << "no number is used twice";
}

TEST_F(StructuresTest, WhereNothingElseStandsThingsWaitForTheNextStructure) {
    SpaceGame& g = game();
    visit("Scarrow");
    ship().set_position({0, 300000, 0});
    SpaceObject& outpost = anchored("outpost_kit");
    EXPECT_EQ(g.structures.unanchor_warning(outpost), "") << "nothing is in it";
    g.stores.hangar_at(station_key("Scarrow", outpost.display_name)) = {{"miner_1", 2}};
    // The uid is the job's length in seconds, so `cancel_job(120)` below means the longer one.
    // After 60 seconds the first job is complete and the second still has a minute to go.
    for (const double time : {60, 120})
        g.industry.jobs.push_back({.uid = to_int64(time),
                                   .blueprint = "bp_miner_1",
                                   .end = Clock::unix_time() + time,
                                   .place = outpost.display_name,
                                   .system = "Scarrow"});
    const std::string inside = "(1 item type, 2 jobs)", until = "until a structure of yours stands in Scarrow again.";
    EXPECT_EQ(g.structures.unanchor_warning(outpost),
              strf("What you have there %s will be out of reach %s", inside, until));
    g.structures.unanchor(&outpost);
    EXPECT_EQ(last_message(), strf("What you had there %s waits %s", inside, until));
    Clock::advance(60);
    step();
    EXPECT_EQ(last_message(), "Job complete: 1 x Mining Beam I. What it made waits " + until);
    g.industry.cancel_job(120);
    EXPECT_EQ(last_message(), "Job cancelled. What it took waits " + until);

    // The second kit from the fixture becomes the structure that was waited for. Docking there
    // brings the 2 miners left behind and the 1 the first job made, though they were stored under
    // the outpost's name.
    g.travel.dock(anchored("citadel_kit"));
    EXPECT_EQ(g.stores.hangar().get("miner_1"), 3);
}

TEST_F(StructuresTest, ACitadelShootsPiratesWhileItsOwnerFlies) {
    SpaceGame& g = game();
    Structure& citadel = anchored("citadel_kit");
    // The two pirates stand on either side of the citadel's range: 2,000 units is inside it and
    // 2,700 outside.
    Ship& near = pirate(citadel.position() + Vec3(0, 2000, 0));
    Ship& far = pirate(citadel.position() + Vec3(0, 2700, 0));
    // Shield, armor and hull together show a hit, whichever layer takes it. The pirates don't
    // update, so nothing grows back between two looks.
    const auto health = [](const Ship& ship) { return ship.shield + ship.armor + ship.hull; };
    const double whole = health(near);
    run_for(3);
    EXPECT_EQ(health(near), whole) << "it is still anchoring";
    // The time is kept in the saved record and in the live station, and the test sets both so that
    // they agree.
    g.structures.records[0].online_at = citadel.online_at = 0;
    step();
    EXPECT_LT(health(near), whole);
    const double once = health(near);
    // The first shot came with the step above. Nothing happens for 2.4 seconds, and the run of 0.2
    // below takes in the next shot, so the pause between shots is about two and a half seconds.
    run_for(2.4);
    EXPECT_EQ(health(near), once);

    // One point in each layer makes the next hit deadly. Bounty and names are copied now, because
    // `near` must not be used once the ship is destroyed.
    near.shield = near.armor = near.hull = 1;
    const int bounty = near.bounty;
    const long long before = g.account.credits;
    const std::string hull(near.stats->name), name = GameData::npc_ewar_name(near.stats, {"npc_web"});
    // With a name that differs from its hull's, the pirate shows which one is used where: the
    // message has the display name, the journal the hull.
    near.display_name = name;
    run_for(0.2);
    EXPECT_EQ(last_message(),
              strf("Morrow Deep Citadel #1's defenses destroyed %s. Bounty +%s CR", name, thousands(bounty)));
    EXPECT_EQ(g.account.credits, before + bounty);
    EXPECT_EQ(g.account.journal.back().what, "Bounty (structure defenses): " + hull);
    EXPECT_TRUE(g.licenses.experience.empty());
    EXPECT_EQ(text_of(nearest("wreck").kind), "wreck");
    const double rest = health(far);
    run_for(3);
    EXPECT_EQ(health(far), rest) << "out of its range";

    far.npc_drone_bay = {"npc_swarmling"};
    g.drones->npc_launch(far, ship());
    // A `Ref` turns empty when its object is gone, which is what the wait below looks for.
    const Ref<Ship> drone = far.drones_out[0];
    drone->set_updating(false);
    drone->set_position(citadel.position() + Vec3(0, 1000, 0));
    forget_messages();
    ASSERT_TRUE(run_until([&] { return !drone; }, 6));
    EXPECT_EQ(g.account.credits, before + bounty) << "a drone pays nothing";
    EXPECT_FALSE(was_told("Morrow Deep Citadel #1's defenses"));

    // Brings the second pirate into range. Five seconds are time for at least one shot, so its
    // unchanged health can only come from the owner being docked.
    far.set_position(citadel.position() + Vec3(0, 1000, 0));
    g.travel.dock(citadel);
    run_for(5);
    EXPECT_EQ(health(far), rest) << "its owner is docked";
}

} // namespace kt
