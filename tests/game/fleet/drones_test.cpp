/*
 * Tests drones from the bay to space and back, first for the player and then for other captains.
 * The player's orders pass through one set of commands, which check bay, bandwidth, number and
 * range, send the drones out and explain a refusal in a message. On a ship with a flight, the same
 * commands reach its frigates too. The tests with ships and rocks let the world run and read the
 * outcome from orders, messages and cargo. A drone is either in the bay, in space or lost, and
 * much of the code checks that these counts agree.
 */
#include "game/account.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/travel.h"
#include "sim/asteroid.h"
#include "sim/stargate.h"
#include "tests/game/fleet/fleet_test.h"
#include "tests/sim/fake_game.h"

namespace kt {

using testing::ElementsAre;
using testing::IsEmpty;

// In a cruiser for five drones.
class DronesTest : public FleetTest {
protected:
    DronesTest() {
        fly("bastion");
        go_to_lawless_space();
        forget_messages();
    }
    // The rock is placed along the y axis, so away is its distance from the ship when it is made.
    Asteroid& rock(double away, long long amount = 100000) {
        auto& made = game().star_system.world.add<Asteroid>();
        made.setup("Ferrite", 10, 7, amount);
        made.set_position(ship().position() + Vec3(0, away, 0));
        return made;
    }
    // A drone is put into the bay first, as launching takes it from there. The newest drone is the
    // last of those in space. A refused launch throws with the game's own message, which ends the
    // test.
    Drone& launch(std::string_view id) {
        game().flown().drones[id] += 1;
        if (drones().launch(id, 1, true) != 1) throw std::runtime_error(last_message());
        return *drones().live().back();
    }
};

TEST(DroneBay, FightersLeaveFirstAndTheLargestOfThem) {
    // In the first row one heavy drone takes all 25 Mbit, and the second one stays with the five
    // light ones. With 1000 Mbit only the number counts: two light drones leave, then three of the
    // nine miners. At 24.9 Mbit a heavy drone stays in the bay, and so it does with a limit of 0.
    const struct {
        ItemCounts bay;
        double bandwidth;
        long long most;
        ItemCounts leaves;
    } cases[] = {
        {{{"drone_light_1", 5}, {"drone_heavy_1", 2}}, 25, 5, {{"drone_heavy_1", 1}}},
        {{{"drone_mining_1", 2}, {"drone_web_1", 1}, {"drone_light_1", 2}, {"drone_repair_1", 1}},
         35,
         5,
         {{"drone_light_1", 2}, {"drone_web_1", 1}, {"drone_repair_1", 1}, {"drone_mining_1", 1}}},
        {{{"drone_mining_1", 9}, {"drone_light_1", 2}}, 1000, 5, {{"drone_light_1", 2}, {"drone_mining_1", 3}}},
        {{{"drone_heavy_1", 1}}, 24.9, 5, {}},
        {{{"drone_heavy_1", 1}}, 25, 0, {}},
        {{}, 25, 5, {}},
    };
    for (const auto& c : cases) EXPECT_EQ(Drones::launch_plan(c.bay, c.bandwidth, c.most), c.leaves);
}

TEST_F(DronesTest, RoomAndBandwidthAreKeptForThoseInSpace) {
    SpaceGame& g = game(); // 25 m3 and 25 Mbit
    ASSERT_EQ(drones().bay_capacity(), 25);
    // Five are asked for, but only two are there: both leave, and a second message tells why there
    // aren't more.
    g.flown().drones = {{"drone_medium_1", 2}};
    EXPECT_EQ(drones().launch("drone_medium_1", 5), 2);
    EXPECT_THAT(messages(),
                ElementsAre("Launched 2 x Medium Combat Drone I", "No Medium Combat Drone I left in your drone bay"));
    // Drones in space keep their place in the bay. Two medium ones take 20 of 25 m3, which leaves
    // 5 for one light drone and none for a medium one.
    EXPECT_EQ(drones().room_for("drone_light_1"), 1);
    EXPECT_EQ(drones().room_for("drone_medium_1"), 0);
    EXPECT_EQ(drones().room_for("fighter_assault_1"), 0);
    EXPECT_EQ(drones().with_launched(), (ItemCounts{{"drone_medium_1", 2}}));

    // The bay is filled again while two are still out, so 20 Mbit stay in use: another medium
    // drone would need 30, a light one makes exactly 25.
    g.flown().drones = {{"drone_medium_1", 1}, {"drone_light_1", 2}};
    EXPECT_EQ(drones().launch("drone_medium_1"), 0);
    EXPECT_EQ(last_message(), "Not enough drone bandwidth (20 of 25 Mbit used, Medium Combat Drone I needs 10)");
    EXPECT_EQ(drones().launch("drone_light_1"), 1) << "exactly what is left";
    EXPECT_EQ(drones().launch("drone_light_1"), 0);

    fly("garrison"); // 200 Mbit for eight
    drones().lose_all();
    g.flown().drones = {{"drone_light_1", 9}};
    // Here the number is the limit: eight light drones use just 40 of 200 Mbit, yet the ninth
    // stays.
    EXPECT_EQ(drones().launch("drone_light_1", 9, true), 8);
    EXPECT_EQ(drones().launch("drone_light_1"), 0);
    EXPECT_EQ(last_message(), "Your Castellan controls at most 8 drones at once");
    EXPECT_EQ(drones().launch("no_such_drone"), 0);
}

// Who answers a supercarrier's captain, the flight or the drones?
TEST_F(DronesTest, OneCommandGoesToTheFlightAndToTheDrones) {
    // The values are bits, so that BOTH is DRONES and FLIGHT together and each side can be tested
    // with &.
    enum { NOTHING = 0, DRONES = 1, FLIGHT = 2, BOTH = 3 };
    fly("rookery");
    Ref<Ship> near = pirate(500), far = pirate(13000), afar = pirate(22500); // in reach of both, of the flight, of none
    // One name for all three lets the expected messages be the same whichever is the target.
    for (const auto& ship : {near, far, afar}) ship->display_name = "Target";

    // What is put aboard before the command and which part of it is already out, followed by the
    // exact messages expected, in order.
    struct Case {
        std::function<void()> command;
        int stored, out;
        std::vector<std::string> said;
    };
    const auto launch = [&] { drones().launch_all(); };
    const auto recall = [&] { drones().recall(); };
    const auto smart = [&] { drones().smart_order(); };
    const auto scoop = [&] { drones().scoop_all("warp"); };
    // The target is copied into the returned command, since the parameter itself is gone by the
    // time the command runs.
    const auto engage = [&](SpaceObject* target) { return [this, target] { drones().engage(target); }; };
    const std::string no_drones = "No combat drones in space. Launch some first {@drones_launch}.",
                      flight_too_far = strf("Target is beyond flight control range (%s)",
                                            GameData::fmt_dist(flights().control_range())),
                      drones_too_far = "Target is beyond your drone control range (120 km)";
    // A side that can't follow stays silent if the other one can: at the middle distance the
    // flight attacks and nothing is said about the drones. With drones alone, the same order is
    // explained. If both are out of range, both say so.
    const Case cases[] = {
        {launch,
         NOTHING,
         NOTHING,
         {"Your flight hangar is empty. Load frigates while docked (Fitting window, flight bar)."}},
        {launch, FLIGHT, NOTHING, {"Flight launched: 1 frigate"}},
        {launch, FLIGHT, FLIGHT, {"Your flight is already out"}},
        {launch, DRONES, NOTHING, {"Launched 2 drones"}},
        {launch, BOTH, NOTHING, {"Flight launched: 1 frigate", "Launched 2 drones"}},
        {recall, BOTH, NOTHING, {}},
        {recall, BOTH, BOTH, {"1 flight frigate returning to the flight deck", "2 drones returning to the drone bay"}},
        {[&] { drones().idle(); }, BOTH, BOTH, {}},
        {engage(near), BOTH, NOTHING, {no_drones}},
        {engage(near), DRONES, DRONES, {"Drones engaging Target"}},
        {engage(near), FLIGHT, FLIGHT, {"Flight attacking Target"}},
        {engage(near), BOTH, BOTH, {"Flight attacking Target", "Drones engaging Target"}},
        {engage(far), BOTH, BOTH, {"Flight attacking Target"}},
        {engage(far), DRONES, DRONES, {drones_too_far}},
        {engage(afar), BOTH, BOTH, {flight_too_far, drones_too_far}},
        {engage(afar), FLIGHT, FLIGHT, {flight_too_far}},
        {engage(nullptr), BOTH, BOTH, {"Lock and select a hostile ship for your drones to engage"}},
        {smart, BOTH, NOTHING, {"No drones in space. Launch some first {@drones_launch}."}},
        {smart, FLIGHT, FLIGHT, {"Flight attacking Target"}},
        {scoop, BOTH, NOTHING, {}},
        {scoop, BOTH, BOTH, {"1 flight frigate back aboard (warp)", "2 drones pulled back into the drone bay (warp)"}},
        {[&] { drones().scoop_all(); }, BOTH, BOTH, {}},
    };
    // The smart order is given no target, so it depends on this selection.
    game().ship_orders.selected = near;
    for (const Case& c : cases) {
        // What the last case left in space has to come back first; then bay and deck are
        // overwritten for this one.
        drones().scoop_all();
        game().flown().drones = c.stored & DRONES ? ItemCounts{{"drone_light_1", 2}} : ItemCounts();
        flights().hangar()[0] = c.stored & FLIGHT ? ShipRecord{.uid = 70, .type = "finch"} : ShipRecord();
        if (c.out & DRONES) drones().launch("drone_light_1", 2, true);
        if (c.out & FLIGHT) flights().launch(0, true);
        // The launches that set up the case may speak too, and only the answer to the command
        // counts.
        forget_messages();
        c.command();
        // The number of the case comes from its address, which works because the loop takes the
        // cases by reference.
        EXPECT_EQ(messages(), c.said) << "case " << &c - cases;
    }
}

TEST_F(DronesTest, WhatCannotBeOrderedIsExplained) {
    SpaceGame& g = game();
    // The rows below build on each other and can't be reordered: this miner is in space for the
    // first three, and the fourth removes it.
    launch("drone_mining_1");
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { drones().engage(&pirate(100), drones().live()); }, "Those drones can't fight"},
        {[&] { drones().mine(&pirate(100)); }, "Select an asteroid for your mining drones"},
        {[&] { drones().mine(&rock(3100)); }, "That asteroid is beyond your drone control range (30 km)"},
        {[&] { drones().lose_all(), drones().mine(&rock(100)); },
         "No mining drones in space. Launch some first {@drones_launch}."},
        {[&] { drones().launch_all(); }, "Your drone bay is empty. Load drones while docked (Fitting or Inventory)."},
        {[&] {
             // The first launch sends one heavy drone, which uses all 25 Mbit; the second launch
             // then finds no bandwidth for the other.
             g.flown().drones = {{"drone_heavy_1", 2}}, drones().launch_all(), drones().launch_all();
         },
         "Not enough drone bandwidth for anything in your bay (25 of 25 Mbit used)"},
        {[&] { g.player->nav = Nav::WARPING, drones().launch_all(); }, "Cannot launch drones while in warp"},
        {[&] {
             // The warp of the row before has to end first, and the ship is changed only after its
             // drones are gone.
             g.player->abort_warp(), drones().lose_all(), g.flown().drones.clear(), fly("ox"), drones().launch_all();
         },
         "Your Bactrian has no drone bay."},
    };
    for (const auto& [command, said] : cases) {
        command();
        EXPECT_EQ(last_message(), said);
    }
    g.pilot.docked = true; // who can't command is ignored without a word
    forget_messages();
    drones().launch_all(), drones().smart_order(), drones().engage(&pirate(100)), drones().mine(&rock(10));
    EXPECT_THAT(messages(), IsEmpty());
}

TEST_F(DronesTest, AMinerUnderAttackSendsThemAtTheSelectedPirate) {
    Asteroid& ore = rock(200);
    Ship& attacker = pirate(300);
    ship().locked = {&ore, &attacker};
    // The rock is the active target and the pirate is merely selected, so the fighter's target
    // shows that the selection decides for it.
    ship().active_target = &ore;
    game().ship_orders.select(&attacker);
    Drone& miner = launch("drone_mining_1");
    drones().smart_order();
    EXPECT_EQ(miner.target, &ore) << "it can't fight";
    Drone& fighter = launch("drone_light_1");
    drones().smart_order();
    EXPECT_EQ(fighter.target, &attacker);
    EXPECT_EQ(miner.target, &ore);
}

// ---- in space

TEST_F(DronesTest, MiningDronesFillTheHoldAndComeHome) {
    SpaceGame& g = game();
    // This leaves room for about 300 units. A load is 120, so two full loads leave about 60 and
    // the third can't fit whole.
    g.flown().cargo_ore = {{"Ferrite", GameData::SHIPS["bastion"].cargo / GameData::item_volume("Ferrite") - 300}};
    const long long held = g.flown().cargo_ore.get("Ferrite");
    Asteroid& ore = rock(200);
    launch("drone_mining_1"), launch("drone_mining_1");
    drones().mine(&ore);
    EXPECT_EQ(drones().live()[0]->order_label(), "Mining Ferrite");
    ASSERT_TRUE(run_until([&] { return drones().live().empty(); }, minutes(10)));
    EXPECT_TRUE(was_told("+120 Ferrite (drone)"));
    EXPECT_TRUE(was_told("Cargo hold is full - your mining drones are returning"));
    // What the hold gained is exactly what the rock lost, so the part of a load that doesn't fit
    // isn't taken from the rock.
    EXPECT_EQ(g.flown().cargo_ore.get("Ferrite") - held, ore.max_amount - ore.amount);
    // The hold is filled until not even one more unit fits.
    EXPECT_LT(g.stores.hold_free(), GameData::item_volume("Ferrite"));
    EXPECT_EQ(g.flown().drones, (ItemCounts{{"drone_mining_1", 2}}));
}

TEST_F(DronesTest, AKillOfTheirsIsTheirOwners) {
    Ship& victim = pirate(150, "cutter");
    // The bounty is read while the victim still exists, for the comparison after the kill.
    const int bounty = victim.bounty;
    Drone& drone = launch("drone_light_1");
    launch("drone_light_1"), launch("drone_light_1");
    drones().engage(&victim);
    EXPECT_EQ(drone.order_label(), "Engaging " + victim.display_name);
    // The account starts at 5000, so anything above that is the payment for the kill.
    ASSERT_TRUE(run_until([&] { return game().account.credits > 5000; }, minutes(3)));
    EXPECT_EQ(game().account.credits, 5000 + bounty);
    // The drone gets a moment to notice that its target is gone and to drop the order.
    run_for(0.1);
    EXPECT_EQ(drone.order_label(), "Idle");
}

// Each pulse refreshes its own entry, and a second drone adds one.
TEST_F(DronesTest, WebDronesStackAndRepairDronesMend) {
    Ship& victim = pirate(100);
    launch("drone_web_1"), launch("drone_web_1");
    drones().engage(&victim);
    run_for(25);
    // After 25 s there is still one entry for each drone. Each web takes a quarter of the speed
    // that is left, so two make 1 - 0.75 * 0.75 = 0.4375 and not 0.5.
    EXPECT_EQ(victim.ewar.size(), 2u);
    EXPECT_NEAR(victim.ewar_total(EwarEffect::WEB), 1 - 0.75 * 0.75, 1e-9);

    drones().scoop_all();
    Drone& mender = launch("drone_repair_1");
    // The order names the pirate, but a repair drone mends its owner instead, and is idle again
    // once the armor is full.
    mender.command(DroneOrder::ENGAGE, &victim);
    ship().armor = ship().max_armor - 30;
    EXPECT_EQ(mender.order_label(), "Repairing");
    run_for(12);
    EXPECT_EQ(ship().armor, ship().max_armor);
    EXPECT_EQ(mender.order_label(), "Idle");
}

TEST_F(DronesTest, ATargetOutOfControlRangeIsGivenUp) {
    Ship& victim = pirate(2900);
    Drone& drone = launch("drone_light_1");
    drones().engage(&victim);
    // The range of 30 km is 3000 units, so the target moves from just inside to just outside.
    victim.set_position(ship().position() + Vec3(3100, 0, 0));
    // The order isn't dropped at once: it still stands after 1.4 s and is gone by 1.7 s.
    run_for(1.4);
    EXPECT_EQ(drone.order, DroneOrder::ENGAGE);
    run_for(0.3);
    EXPECT_EQ(drone.order, DroneOrder::IDLE);
    EXPECT_EQ(last_message(), "Light Scout Drone I: target is beyond drone control range (30 km)");
}

TEST_F(DronesTest, TheOwnersSideHurtsNoDroneAndIsNoTarget) {
    Drone &one = launch("drone_light_1"), &other = launch("drone_light_1");
    Ship& pilot = game().star_system.world.add<Ship>(); // of the player's fleet
    pilot.setup("finch", ShipFaction::PLAYER, {});
    pilot.set_position(ship().position() + Vec3(100, 0, 0));
    const Ship* sources[] = {&ship(), &other};
    // Hits from the owner and from another of its drones do nothing, while the same hit from a
    // pilot of the fleet below does harm.
    for (const Ship* source : sources) one.take_damage({5, const_cast<Ship*>(source)});
    EXPECT_EQ(one.shield, one.max_shield);
    one.take_damage({5, &pilot});
    EXPECT_LT(one.shield, one.max_shield);
    // Being able to hurt a drone doesn't make a ship a target: the fleet's pilot is refused like
    // the owner and the drone itself.
    for (Ship* friendly : std::initializer_list<Ship*>{&ship(), &pilot, &one})
        EXPECT_EQ(drones().attackable(friendly), nullptr) << friendly->display_name;
    EXPECT_TRUE(drones().attackable(&pirate(10)));

    one.take_damage({1e6, &pirate(10)});
    EXPECT_EQ(last_message(), "Your Light Scout Drone I was destroyed");
    // A destroyed drone doesn't return to the bay, so one of two is left, counting those in space.
    EXPECT_EQ(drones().with_launched(), (ItemCounts{{"drone_light_1", 1}}));
}

TEST_F(DronesTest, AggressiveDronesTurnOnWhoeverAimsAtTheirOwner) {
    Drone &fighter = launch("drone_light_1"), &busy = launch("drone_light_1"), &miner = launch("drone_mining_1");
    Ship &near = pirate(400), &nearest = pirate(200), &quiet = pirate(50);
    // Two pirates aim at the player. The third is closer than both but aims at nobody, so distance
    // alone must not make it a target.
    near.active_target = nearest.active_target = game().player;
    busy.command(DroneOrder::ENGAGE, &quiet);
    run_for(2);
    EXPECT_EQ(fighter.order, DroneOrder::IDLE);
    // Now the idle fighter takes the nearest of those aiming at the player. The busy one keeps the
    // order it was given, and the miner stays idle.
    drones().aggressive = true;
    run_for(1.1);
    EXPECT_EQ(fighter.target, &nearest);
    EXPECT_EQ(busy.target, &quiet);
    EXPECT_EQ(miner.order, DroneOrder::IDLE);
}

TEST_F(DronesTest, WhereverTheShipGoesItsDronesComeAlong) {
    const ItemCounts two{{"drone_light_1", 2}};
    // Refills the bay, launches both drones and checks that the bay is empty, so that any drone
    // found there later must have come back.
    const auto send = [&] {
        game().flown().drones = two;
        drones().launch_all();
        run_for(3);
        EXPECT_TRUE(game().flown().drones.empty());
        forget_messages();
    };
    send();
    game().ship_orders.warp(game().star_system.first(ObjectKind::PLANET));
    ASSERT_TRUE(run_until([&] { return ship().is_warping(); }));
    EXPECT_TRUE(was_told("2 drones pulled back into the drone bay (warp)"));
    // Drones can't be launched in warp, so the warp has to end before the next round.
    ship().abort_warp();
    send();
    game().travel.jump(nearest<Stargate>());
    run_for(2);
    EXPECT_TRUE(was_told("2 drones pulled back into the drone bay (jump)"));
    EXPECT_EQ(game().flown().drones, two);
    send();
    // The game is saved with both drones still in space; after loading they are in the bay and
    // none is out.
    game().save(); // and the window is closed
    restart();
    EXPECT_EQ(game().flown().drones, two);
    EXPECT_THAT(drones().live(), IsEmpty());
    send();
    // Losing the ship is the exception: the player wakes up docked, and the drones are neither in
    // the bay nor in space.
    ship().take_damage({1e9});
    run_for(4);
    EXPECT_TRUE(game().is_docked());
    EXPECT_TRUE(drones().with_launched().empty());
}

// ---- ships that the player doesn't fly

struct NpcDronesTest : DronesTest {
    // The fixture's base is built first, so the player is already in lawless space when this
    // pirate is made.
    Ship& owner = pirate(500, "fb_captain");
    // A space follows each id, the last one too, and so the expected texts end in one.
    std::string out() const {
        std::string text;
        for (const auto& drone : owner.drones_out) text += drone->ship_id + " ";
        return text;
    }
};

TEST_F(NpcDronesTest, WhatAPirateLostIsGoneAndTheRestFliesAgain) {
    // Against a ship the fighters leave first and then the web drone, whatever their order in the
    // bay. The miner stays.
    owner.npc_drone_bay = {"drone_light_1", "drone_web_1", "drone_light_1", "drone_mining_1"};
    drones().npc_launch(owner, ship());
    EXPECT_EQ(out(), "drone_light_1 drone_light_1 drone_web_1 ");
    for (const auto& drone : owner.drones_out) EXPECT_EQ(drone->as<Drone>()->target, &ship());
    EXPECT_EQ(owner.drones_out[0]->type_label(), strf("Light Combat Drone (%s's)", owner.display_name));

    const long long credits = game().account.credits;
    owner.drones_out[0]->take_damage({1e6, &ship()});
    EXPECT_EQ(game().account.credits, credits) << "drones carry no bounty";
    // A second launch adds nothing: the lost drone isn't replaced, and the miner is still no use
    // in a fight.
    drones().npc_launch(owner, ship());
    EXPECT_EQ(out(), "drone_light_1 drone_web_1 ");
    drones().npc_recall(owner);
    EXPECT_EQ(out(), "");
    drones().npc_launch(owner, ship());
    EXPECT_EQ(out(), "drone_web_1 drone_light_1 ");

    // Of fourteen in the bay only as many leave as make ten in space.
    owner.npc_drone_bay.assign(14, "npc_swarmling");
    drones().npc_launch(owner, ship());
    EXPECT_EQ(owner.drones_out.size(), 10u);
    // The drones go with their owner. After two steps none may be left among the objects of the
    // system.
    owner.take_damage({1e6, &ship()});
    step();
    step();
    for (const SpaceObject* object : game().star_system.objects()) EXPECT_NE(object->kind, ObjectKind::DRONE);
}

TEST_F(NpcDronesTest, APirateSendsItsDronesAndTakesThemAlong) {
    ship().invulnerable = true;
    owner.npc_drone_bay = {"npc_swarmling", "npc_swarmling"};
    owner.set_updating();
    // No test code launches the drones here; the pirate has to do it by itself within 20 s.
    ASSERT_TRUE(run_until([&] { return owner.drones_out.size() == 2; }, 20));
    // One of two is lost before the warp, so a single drone must be back in the bay at the end.
    owner.drones_out[0]->take_damage({1e6, &ship()});
    owner.set_position(ship().position() + Vec3(50000, 0, 0)); // nobody is left to fight
    ASSERT_TRUE(owner.command_warp(*game().star_system.first(ObjectKind::PLANET)));
    ASSERT_TRUE(run_until([&] { return owner.drones_out.empty(); }, 30));
    EXPECT_EQ(owner.npc_drone_bay.size(), 1u);
}

TEST_F(NpcDronesTest, WhatAPilotsDronesMineIsThePilots) {
    owner.faction = ShipFaction::CAPSULEER;
    owner.npc_drone_bay = {"drone_mining_1", "drone_light_1"};
    Asteroid& ore = rock(0);
    // The rock is moved next to the pilot, as the helper places it relative to the player's ship.
    ore.set_position(owner.position() + Vec3(0, 60, 0));
    FakeGame listener; // stands in for the game until the test ends
    drones().npc_mine(owner, ore);
    // Mining sends out only the miner, and the light drone stays in the bay.
    EXPECT_EQ(out(), "drone_mining_1 ");
    ASSERT_TRUE(run_until([&] { return ore.amount < ore.max_amount; }, 30));
    // The first load of 120 is credited to the pilots who aren't the player, by way of the
    // listener made before mining began.
    EXPECT_EQ(listener.mined_by_npcs["Ferrite"], 120);
}

} // namespace kt
