#include "game/core/weapon_groups.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "tests/game/game_test.h"

namespace kt {

TEST_F(GameTest, NobodyCommandsADockedShip) {
    SpaceGame& g = game();
    SpaceObject& gate = nearest("gate");
    forget_messages();
    g.ship_orders.approach(&gate), g.ship_orders.orbit(&gate, 50), g.ship_orders.keep_distance(&gate, 50),
        g.ship_orders.warp(&gate), g.ship_orders.lock(&gate);
    g.ship_orders.use(&gate), g.ship_orders.stop(), g.ship_orders.fly_towards(UP), g.ship_orders.set_speed(0.5),
        g.ship_orders.toggle_module(0), g.ship_orders.toggle_siege();
    EXPECT_THAT(messages(), testing::IsEmpty());
    EXPECT_EQ(ship().nav, Nav::STOP);
    EXPECT_EQ(g.ship_orders.pending.type, PendingAction::NONE);
}

TEST_F(GameTest, AnOrderAboutNothingSaysWhatIsMissing) {
    ShipOrders& orders = game().ship_orders;
    const std::function<void()> commands[] = {[&] { orders.approach(orders.selected); },
                                              [&] { orders.orbit(orders.selected, 50); },
                                              [&] { orders.keep_distance(orders.selected, 50); },
                                              [&] { orders.warp(orders.selected); },
                                              [&] { orders.use(orders.selected); },
                                              [&] { orders.lock(orders.selected); },
                                              [&] { orders.cycle_target(); }};
    forget_messages();
    for (const auto& command : commands) command();
    EXPECT_THAT(messages(), testing::IsEmpty()) << "docked";
    undock();
    for (const auto& command : commands) {
        forget_messages();
        command();
        EXPECT_EQ(last_message(), &command == std::end(commands) - 1
                                      ? "Lock a target first {@lock}"
                                      : "Select something in space or in the overview first");
    }
}

TEST_F(GameTest, ACommandReplacesTheOneBefore) {
    SpaceGame& g = game();
    undock();
    SpaceObject &gate = nearest("gate"), &rock = nearest("asteroid");
    g.travel.autopilot = true;
    g.ship_orders.use(&gate);
    EXPECT_EQ(last_message(), strf("Heading to %s", gate.display_name));
    EXPECT_TRUE(g.travel.autopilot);

    g.ship_orders.warp(&rock);
    EXPECT_EQ(last_message(), strf("Aligning to warp: %s", rock.display_name));
    EXPECT_EQ(g.ship_orders.pending.type, PendingAction::NONE);
    EXPECT_TRUE(g.travel.autopilot);

    g.ship_orders.orbit(&rock, 50); // while it aligns
    EXPECT_EQ(last_message(), strf("Orbiting %s at 500 m", rock.display_name));
    EXPECT_EQ(ship().nav, Nav::ORBIT);
    EXPECT_FALSE(g.travel.autopilot);

    g.ship_orders.keep_distance(&rock, 250);
    EXPECT_EQ(last_message(), strf("Keeping 2,500 m from %s", rock.display_name));
    g.ship_orders.use(&rock);
    EXPECT_EQ(last_message(), "Nothing to do with that object");
    g.travel.autopilot = true;
    g.ship_orders.stop();
    EXPECT_EQ(last_message(), "Autopilot disengaged");
    EXPECT_EQ(ship().nav, Nav::STOP);
}

TEST_F(GameTest, AShipInWarpObeysAfterTheLanding) {
    SpaceGame& g = game();
    undock();
    SpaceObject &station = nearest("station"), &gate = *g.star_system.first(ObjectKind::GATE);
    g.ship_orders.warp(&station);
    EXPECT_EQ(last_message(), "Too close to warp (minimum 15 km)");
    g.ship_orders.warp(&gate, 1000);
    ASSERT_TRUE(run_until([&] { return ship().is_warping(); }));
    EXPECT_EQ(last_message(), "Warp drive active");

    const std::function<void()> refused[] = {[&] { g.ship_orders.approach(&station); },
                                             [&] { g.ship_orders.warp(&station); },
                                             [&] { g.ship_orders.fly_towards(UP); }};
    for (const auto& command : refused) {
        forget_messages();
        command();
        EXPECT_EQ(last_message(), "You are in warp");
    }
    g.ship_orders.use(&station);
    g.ship_orders.stop(); // forgets the station, not the warp
    EXPECT_TRUE(ship().is_warping());
    g.ship_orders.use(&station);
    ASSERT_TRUE(run_until([&] { return !ship().is_warping(); }));
    EXPECT_NEAR(ship().surface_distance_to(gate), 1000, 30);
    EXPECT_TRUE(run_until([&] { return g.is_docked(); }, minutes(3)));
}

TEST_F(GameTest, TheThrottleIsThePilots) {
    SpaceGame& g = game();
    undock();
    SpaceObject& station = nearest("station");
    put_near(station, 1000);
    g.ship_orders.set_speed(0);
    EXPECT_EQ(ship().nav, Nav::STOP);
    g.ship_orders.set_speed(0.5); // starts straight ahead
    EXPECT_EQ(ship().nav, Nav::FREE);
    EXPECT_EQ(ship().free_dir, ship().forward());
    g.ship_orders.fly_towards({0, 2, 0});
    EXPECT_EQ(ship().free_dir, UP);
    EXPECT_EQ(ship().speed_fraction, 0.5);
    g.ship_orders.set_speed(0.01);
    g.ship_orders.fly_towards(UP);
    EXPECT_EQ(ship().speed_fraction, 1);

    g.ship_orders.use(&station);
    step();
    EXPECT_EQ(ship().nav, Nav::APPROACH);
    g.ship_orders.set_speed(0.25);
    run_for(1);
    EXPECT_EQ(ship().speed_fraction, 0.25) << "on the way to a dock, too";
}

TEST_F(GameTest, SiegeHoldsTheShipAndForgetsWhereItWent) {
    SpaceGame& g = game();
    undock();
    g.ship_orders.toggle_siege();
    EXPECT_EQ(last_message(), "No Siege module fitted (dreadnoughts only)");
    const auto dreadnought = std::ranges::find_if(
        GameData::SHIPS, [](const HullDef& hull) { return !hull.npc && GameData::is_dreadnought(hull); });
    fly(dreadnought->id, {"siege_1"});
    g.flown().cargo_items["siege_fuel"] = 100;
    SpaceObject& station = nearest("station");
    put_near(station, 1000);
    g.travel.set_destination("Calder");
    g.travel.toggle_autopilot();
    g.ship_orders.toggle_siege();
    step();
    ASSERT_TRUE(ship().in_siege()) << last_message();
    g.ship_orders.approach(&station);
    EXPECT_THAT(last_message(), StartsWith("Siege mode: locked in place for "));
    g.ship_orders.use(&station);
    step();
    EXPECT_THAT(last_message(), StartsWith("Siege mode: can't dock for "));
    EXPECT_EQ(g.ship_orders.pending.type, PendingAction::NONE);
    EXPECT_FALSE(g.travel.autopilot);
}

TEST_F(GameTest, TargetsAndSlotsAreCounted) {
    SpaceGame& g = game();
    undock();
    EXPECT_EQ(g.ship_orders.slot_of(Slot::HIGH, 1), 1);
    EXPECT_EQ(g.ship_orders.slot_of(Slot::LOW, 0), 4);
    EXPECT_EQ(g.ship_orders.slot_of(Slot::LOW, 2), -1);

    g.ship_orders.cycle_target();
    SpaceObject& first = nearest("asteroid");
    put_near(first, 100);
    ASSERT_TRUE(lock(first));
    g.ship_orders.cycle_target();
    EXPECT_EQ(ship().active_target, &first);
    SpaceObject& second = *std::ranges::find_if(g.star_system.objects(), [&](SpaceObject* object) {
        return object->kind == ObjectKind::ASTEROID && object != &first && ship().surface_distance_to(*object) < 1000;
    })[0];
    ASSERT_TRUE(lock(second));
    for (SpaceObject* expected : {&second, &first, &second}) {
        g.ship_orders.cycle_target();
        EXPECT_EQ(ship().active_target, expected);
    }
    g.ship_orders.unlock(&second);
    EXPECT_EQ(ship().active_target, &first);
}

// A ship at work on a rock when a pirate comes. Both are locked, and the modules are aimed at the rock.
class AttackedMinerTest : public GameTest {
protected:
    void mine_in(std::string_view hull, const Fit& fit) {
        fly(hull, fit);
        undock();
        rock = &nearest("asteroid");
        put_near(*rock, 50);
        ASSERT_TRUE(lock(*rock));
        pirate = &game().pirates.add("fb_skiff");
        pirate->faction = ShipFaction::NONE; // it attacks nobody
        pirate->set_position(ship().position() + Vec3(100, 0, 0));
        ship().locked.emplace_back(pirate);
        step();
    }
    SpaceObject* rock = nullptr;
    Ship* pirate = nullptr;
};

TEST_F(AttackedMinerTest, ShootsAtTheSelectedPirate) {
    mine_in("wren", {"pulse_laser_1", "miner_1"});
    game().ship_orders.toggle_module(0);
    EXPECT_FALSE(ship().modules[0].active) << "nobody said at whom";
    game().ship_orders.select(pirate);
    game().ship_orders.toggle_module(0);
    EXPECT_EQ(ship().modules[0].target, pirate);
    game().ship_orders.select(rock);
    game().ship_orders.toggle_module(1);
    EXPECT_EQ(ship().modules[1].target, rock);
}

TEST_F(AttackedMinerTest, MeansTheSelectedPirateWithAllThatAimsAtShips) {
    mine_in("mule", {"pulse_laser_1", "miner_1", "bomb_s_1", "stasis_web_1"});
    game().flown().cargo_items["bomb_concussion"] = 10;
    for (const int slot : {0, 1, 2}) WeaponGroups::set_group(game(), slot, 1);
    const int web = game().ship_orders.slot_of(Slot::MID, 0);
    game().ship_orders.select(pirate);
    WeaponGroups::fire(game(), 1);
    EXPECT_EQ(ship().modules[0].target, pirate);
    EXPECT_EQ(ship().modules[1].target, rock) << "in one group with the gun";
    EXPECT_EQ(ship().modules[2].target, pirate);
    ship().active_target = rock;
    game().ship_orders.toggle_module(web);
    EXPECT_EQ(ship().modules[web].target, pirate);

    game().ship_orders.toggle_module(web);
    ship().active_target = rock;
    pirate->faction = ShipFaction::PLAYER;
    game().ship_orders.toggle_module(web);
    EXPECT_FALSE(ship().modules[web].active) << "never at one's own";
}

TEST_F(AttackedMinerTest, MendsTheSelectedFriendAndNeverThePirate) {
    mine_in("mule", {"pulse_laser_1", "remote_armor_s_1"});
    pirate->faction = ShipFaction::PIRATE;
    pirate->set_updating(false);
    ship().active_target = pirate;
    game().ship_orders.select(pirate);
    game().ship_orders.toggle_module(1);
    EXPECT_FALSE(ship().modules[1].active);
    EXPECT_THAT(last_message(), EndsWith("needs a locked friendly ship as the active target"));

    for (const ShipFaction side : {ShipFaction::PLAYER, ShipFaction::CAPSULEER}) {
        Ship& hurt = game().pirates.add("fb_skiff");
        hurt.faction = side;
        hurt.set_position(ship().position() + Vec3(0, 100, 0));
        ship().locked.emplace_back(hurt);
        game().ship_orders.select(&hurt);
        game().ship_orders.toggle_module(1);
        EXPECT_EQ(ship().modules[1].target, &hurt) << text_of(side);
        game().ship_orders.toggle_module(1);
        game().ship_orders.toggle_module(0);
        EXPECT_EQ(ship().modules[0].target, pirate) << "the gun's target stays";
        game().ship_orders.toggle_module(0);
    }
}

} // namespace kt
