/*
 * Takes a carrier's flight hangar through its whole round: owned ships are loaded into slots,
 * flown as live frigates in space, then landed, repaired and unloaded. The slot entry is what
 * lasts; the flying frigate is built from it at launch, and its damage is written back when it
 * lands. Loading, unloading and workbench changes are tested docked, launching after a move to
 * lawless space. The later tests write entries straight into the hangar, so they need no owned
 * ship and skip the checks that loading makes.
 */
#include "game/account.h"
#include "game/fitting/workbench.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "tests/game/fleet/fleet_test.h"

namespace kt {

using testing::ElementsAre;
using testing::IsEmpty;

// The captain of a supercarrier for six frigates, docked at home.
class FlightsTest : public FleetTest {
protected:
    // The hangars are emptied so that a test can compare the whole hangar with an exact list.
    // Messages are forgotten last, because docking may add some.
    FlightsTest() {
        fly("rookery");
        dock();
        game().stores.hangars.clear();
        forget_messages();
    }
    OwnedShip& frigate(const Fit& fit = {}) { return game().ships.add("wren", fit); }
};

TEST_F(FlightsTest, ACaptainLoadsLaunchesLosesLandsAndRepairs) {
    SpaceGame& g = game();
    OwnedShip &first = frigate({"pulse_laser_1", "", "", "", "", ""}), &second = frigate(), &third = frigate();
    first.name = "Kid";
    first.cargo_ore = {{"Ferrite", 3}};
    first.drones = {{"drone_light_1", 1}};
    first.armor = 0.5;
    // The uids are copied now because loading takes a ship out of g.ships. After that the three
    // references can no longer be relied on, and a ship is looked up by uid.
    const int kid = first.uid, lost = second.uid, other = third.uid;

    flights().load_frigate(0, kid);
    EXPECT_EQ(last_message(), strf("Settler #%d loaded into flight slot 1", kid));
    flights().load_frigate(1, lost);
    EXPECT_EQ(g.ships.find(kid), nullptr);
    // Slot 0 still holds the first frigate, so it goes back among the owned ships, parked where
    // the pilot is, with its name and ore kept.
    flights().load_frigate(0, other); // a swap
    ASSERT_TRUE(g.ships.find(kid));
    EXPECT_EQ(g.ships.find(kid)->name, "Kid");
    EXPECT_EQ(g.ships.find(kid)->cargo_ore, (ItemCounts{{"Ferrite", 3}}));
    EXPECT_EQ(g.ships.find(kid)->loc, g.pilot.here());
    flights().load_frigate(2, kid);
    EXPECT_EQ(flights().stored_count(), 3);

    // One laser in the hangar and one already on the frigate make the two that the fitting shows
    // below.
    g.stores.hangar()["pulse_laser_1"] = 1;
    flights().workbench(2).put_in(Store::HANGAR, "pulse_laser_1");
    // The fitting and the drones must come back from the save. The restart also ends the game that
    // g refers to, so from here on game() is asked anew.
    restart();
    EXPECT_EQ(flights().entry(2)->fitting, Fit({"pulse_laser_1", "pulse_laser_1", "", "", "", ""}));
    EXPECT_EQ(flights().entry(2)->drones, (ItemCounts{{"drone_light_1", 1}}));

    go_to_lawless_space();
    drones().launch_all();
    EXPECT_EQ(last_message(), "Flight launched: 3 frigates");
    FlightFrigate& frigate = *flights().frigate_of(2);
    // An entry keeps armor as a share of the maximum, while a flying frigate has it in points: 0.5
    // becomes half of max_armor.
    EXPECT_DOUBLE_EQ(frigate.armor, frigate.max_armor / 2);
    // Far more damage than a frigate can have, so one hit destroys it. Its slot is emptied too,
    // since a loss in space is a loss from the hangar.
    flights().frigate_of(1)->take_damage({1e9, &pirate(3000)});
    EXPECT_EQ(last_message(), strf("Your flight frigate Settler #%d was destroyed", lost));
    EXPECT_EQ(flights().entry(1), nullptr);

    Ship& prey = pirate(300, "cutter");
    // A rise in credits is the sign that the pirate is dead; the prey reference itself isn't read
    // again after the order.
    const long long before = game().account.credits;
    drones().engage(&prey);
    ASSERT_TRUE(run_until([&] { return game().account.credits > before; }, minutes(4))) << "they bring down a pirate";
    flights().recall();
    ASSERT_TRUE(run_until([&] { return flights().live().empty(); }, minutes(2)));
    EXPECT_TRUE(was_told(strf("Settler #%d landed on the flight deck", kid)));
    // Landing turns points back into a share, hence the small tolerance. A frigate without damage
    // has no value at all rather than 1.
    EXPECT_NEAR(*flights().entry(2)->armor, 0.5, 0.001);
    EXPECT_EQ(flights().entry(0)->armor, std::nullopt) << "unhurt";

    game().star_system.enter("Halcyon");
    dock();
    const HullDef& hull = GameData::SHIPS["wren"];
    flights().hangar()[2].armor = 0.5;
    flights().hangar()[2].hull = 0.75;
    // Two credits for each missing point. With 100 armor and 80 hull, half the armor and a quarter
    // of the hull would be gone: 2 * (50 + 20) = 140.
    EXPECT_EQ(flights().repair_cost(), to_int64(2 * (hull.armor / 2 + hull.hull / 4)));
    // One credit short is refused and takes nothing. One more credit then makes the exact price,
    // which is why the balance ends at 0.
    game().account.credits = flights().repair_cost() - 1;
    flights().repair_all();
    EXPECT_EQ(last_message(), "Not enough credits");
    ++game().account.credits;
    flights().repair_all();
    EXPECT_EQ(game().account.credits, 0);
    EXPECT_EQ(flights().repair_cost(), 0);
    flights().unload_frigate(2);
    EXPECT_EQ(last_message(), strf("Settler #%d moved to your ship hangar", kid));
    // Three were loaded, one was destroyed and one has just been unloaded.
    EXPECT_EQ(flights().stored_count(), 1);
}

TEST_F(FlightsTest, OnlyIdleFrigatesParkedHereMayBeLoaded) {
    SpaceGame& g = game();
    OwnedShip &here = frigate(), &afar = g.ships.add("wren", {}, "Calder|Calder Refinery");
    OwnedShip &big = g.ships.add("bastion"), &hauler = g.ships.add("ferry_frigate");
    OwnedShip& carried = frigate();
    ASSERT_TRUE(g.ships.load_bay(carried.uid, hauler.uid));
    EXPECT_THAT(flights().candidates(), testing::Contains(&here));
    // Counted after the bay was loaded, so that only the refused calls below could change it.
    const size_t before = g.ships.count();
    forget_messages();
    // A ship at another station, one of the wrong hull, one inside another ship's bay, the ship
    // being flown and a uid that nobody has. Each is refused without a word, as are slots outside
    // 0 to 5 and the unloading of an empty slot.
    for (const int uid : {afar.uid, big.uid, carried.uid, g.pilot.ship, 999}) flights().load_frigate(0, uid);
    flights().load_frigate(6, here.uid);
    flights().load_frigate(-1, here.uid);
    flights().unload_frigate(3);
    EXPECT_THAT(messages(), IsEmpty());
    EXPECT_EQ(g.ships.count(), before);

    undock();
    forget_messages();
    flights().load_frigate(0, here.uid);
    // Slot 0 is empty, yet the answer is about docking, so that check comes before the look at the
    // slot.
    flights().unload_frigate(0);
    EXPECT_THAT(messages(), ElementsAre("Dock to load frigates into the flight hangar",
                                        "Dock to unload frigates from the flight hangar"));
}

TEST_F(FlightsTest, WhatAHullCannotTakeGoesToTheHangar) {
    // Eight modules for a hull with six slots. The laser at index 1 stays; the one at index 2, the
    // siege module at 3 and the miner at 7, past the last slot, don't fit and move to the hangar.
    flights().hangar()[0] = {
        .uid = 70, .type = "wren", .fitting = {"", "pulse_laser_1", "pulse_laser_1", "siege_1", "", "", "", "miner_1"}};
    EXPECT_EQ(flights().fit_of(0), Fit({"", "pulse_laser_1", "", "", "", ""}));
    // Asked again, since the first call has already moved the misfits. A second move would leave
    // two of each in the hangar.
    EXPECT_EQ(flights().fit_of(0), Fit({"", "pulse_laser_1", "", "", "", ""}));
    EXPECT_EQ(game().stores.hangar(), (ItemCounts{{"pulse_laser_1", 1}, {"siege_1", 1}, {"miner_1", 1}}));
}

TEST_F(FlightsTest, TheCarrierLendsItsReachAndItsStrength) {
    const Fit fit{"pulse_laser_1", "", "", "", "", ""};
    flights().hangar()[0] = {.uid = 70, .type = "wren", .fitting = fit, .armor = 0.5, .hull = 0};
    // The factor 1.4 expected below rests on this bonus of the carrier, so a change to the data
    // fails here first.
    ASSERT_EQ(GameData::hull_mult("rookery", Bonus::WING_HP), 1.4);
    // The same hull and fitting without a carrier, as the measure for both frigates below.
    auto alone = std::make_unique<Ship>();
    alone->setup("wren", ShipFaction::PLAYER, fit);
    // The ship shown in the hangar is taken before the launch and compared after it, so it must
    // outlive the launch.
    const Ship& shown = *flights().stat_ship(0);
    go_to_lawless_space();
    ASSERT_TRUE(flights().launch(0));
    const FlightFrigate& flown = *flights().frigate_of(0);
    EXPECT_DOUBLE_EQ(flown.armor, flown.max_armor / 2);
    // A stored hull share of 0 still launches, with a single point of hull.
    EXPECT_EQ(flown.hull, 1);
    for (const Ship* frigate : std::initializer_list<const Ship*>{&shown, &flown}) {
        EXPECT_DOUBLE_EQ(frigate->max_armor, 1.4 * alone->max_armor);
        EXPECT_DOUBLE_EQ(frigate->max_speed(), 1.25 * alone->max_speed());
        EXPECT_DOUBLE_EQ(frigate->lock_range(), 8.7 * alone->lock_range());
        EXPECT_DOUBLE_EQ(frigate->module_stat("pulse_laser_1", Stat::OPTIMAL),
                         8.7 * alone->module_stat("pulse_laser_1", Stat::OPTIMAL));
        EXPECT_DOUBLE_EQ(frigate->module_stat("pulse_laser_1", Stat::DAMAGE),
                         1.4 * alone->module_stat("pulse_laser_1", Stat::DAMAGE));
        // The web's range isn't lent, although the laser's is. The module needn't be fitted to be
        // asked about.
        EXPECT_DOUBLE_EQ(frigate->module_stat("fb_web", Stat::RANGE), alone->module_stat("fb_web", Stat::RANGE));
    }
}

TEST_F(FlightsTest, AFrigateMendsItsFriendsWhileItFights) {
    flights().hangar()[0] = {.uid = 70, .type = "wren", .fitting = {"pulse_laser_1", "remote_shield_s_1"}};
    flights().hangar()[1] = {.uid = 71, .type = "wren"};
    go_to_lawless_space();
    flights().launch_all();
    FlightFrigate &mender = *flights().frigate_of(0), &hurt = *flights().frigate_of(1);
    Ship& enemy = pirate(100);
    // The order names the mender alone, so the other frigate goes on guarding.
    flights().engage(&enemy, {&mender});
    EXPECT_EQ(mender.order_label(), "Attacking " + enemy.display_name);
    EXPECT_EQ(hurt.order_label(), "Guarding");
    hurt.shield = 1;
    // Both must hold at the same moment: the shield module has found the hurt friend without an
    // order, while the laser stays on the enemy.
    ASSERT_TRUE(run_until([&] { return mender.modules[1].target == &hurt && mender.modules[0].target == &enemy; }, 20));
    flights().idle();
    run_for(0.5);
    EXPECT_FALSE(mender.modules[0].active);
    EXPECT_THAT(mender.locked, IsEmpty());
}

TEST_F(FlightsTest, FrigatesLeaveAndGuardWithoutTouchingTheirCarrier) {
    for (int slot = 0; slot < 6; ++slot) flights().hangar()[slot] = {.uid = 70 + slot, .type = "wren"};
    go_to_lawless_space();
    flights().launch_all();
    // Twenty seconds in half-second steps, with the first look right after the launch, when the
    // frigates are nearest to the hull.
    for (int i = 0; i < 40; ++i) {
        for (const auto& frigate : flights().live()) EXPECT_GT(frigate->surface_distance_to(ship()), 5);
        run_for(0.5);
    }
    // Their carrier is gone, and so are they, but not from its hangar.
    ship().remove_quietly();
    step();
    EXPECT_THAT(flights().live(), IsEmpty());
    EXPECT_EQ(flights().stored_count(), 6);
}

} // namespace kt
