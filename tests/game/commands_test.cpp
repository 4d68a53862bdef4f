/*
 * Gives the ship orders through SpaceGame and checks what comes of them: the last message, the
 * ship's nav mode, the pending action and the autopilot. An order replaces the one before, but
 * while docked, in warp or in siege some are ignored, refused or put off. Where an order needs
 * time, the tests run the game until a condition holds.
 */
#include "tests/game/game_test.h"

namespace kt {

TEST_F(GameTest, NobodyCommandsADockedShip) {
    SpaceGame& g = game();
    SpaceObject& gate = nearest("gate");
    forget_messages();
    g.cmd_approach(&gate), g.cmd_orbit(&gate, 50), g.cmd_keep(&gate, 50), g.cmd_warp(&gate), g.cmd_lock(&gate);
    g.cmd_action(&gate), g.cmd_stop(), g.cmd_free_fly(UP), g.set_speed_fraction(0.5), g.toggle_module(0),
        g.toggle_siege();
    EXPECT_THAT(messages(), testing::IsEmpty());
    EXPECT_EQ(ship().nav, Nav::STOP);
    EXPECT_EQ(g.pending.type, PendingAction::NONE);
}

TEST_F(GameTest, ACommandReplacesTheOneBefore) {
    SpaceGame& g = game();
    undock();
    SpaceObject &gate = nearest("gate"), &rock = nearest("asteroid");
    g.autopilot = true;
    // Unlike an orbit, this action and the warp after it leave the autopilot on.
    g.cmd_action(&gate);
    EXPECT_EQ(last_message(), strf("Heading to %s", gate.display_name));
    EXPECT_TRUE(g.autopilot);

    // The warp drops the gate that cmd_action left pending.
    g.cmd_warp(&rock);
    EXPECT_EQ(last_message(), strf("Aligning to warp: %s", rock.display_name));
    EXPECT_EQ(g.pending.type, PendingAction::NONE);
    EXPECT_TRUE(g.autopilot);

    g.cmd_orbit(&rock, 50); // while it aligns
    // One unit of distance is 10 m, so 50 reads as 500 m.
    EXPECT_EQ(last_message(), strf("Orbiting %s at 500 m", rock.display_name));
    EXPECT_EQ(ship().nav, Nav::ORBIT);
    EXPECT_FALSE(g.autopilot);

    g.cmd_keep(&rock, 250);
    EXPECT_EQ(last_message(), strf("Keeping 2,500 m from %s", rock.display_name));
    g.cmd_action(&rock);
    EXPECT_EQ(last_message(), "Nothing to do with that object");
    g.autopilot = true;
    g.cmd_stop();
    EXPECT_EQ(last_message(), "Autopilot disengaged");
    EXPECT_EQ(ship().nav, Nav::STOP);
}

TEST_F(GameTest, AShipInWarpObeysAfterTheLanding) {
    SpaceGame& g = game();
    undock();
    SpaceObject &station = nearest("station"), &gate = *g.first_of_kind(ObjectKind::GATE);
    g.cmd_warp(&station);
    EXPECT_EQ(last_message(), "Too close to warp (minimum 15 km)");
    // Asks to land 1000 units from the gate, which is checked below to within 30.
    g.cmd_warp(&gate, 1000);
    ASSERT_TRUE(run_until([&] { return ship().is_warping(); }));
    EXPECT_EQ(last_message(), "Warp drive active");

    const std::function<void()> refused[] = {[&] { g.cmd_approach(&station); }, [&] { g.cmd_warp(&station); },
                                             [&] { g.cmd_free_fly(UP); }};
    for (const auto& command : refused) {
        forget_messages();
        command();
        EXPECT_EQ(last_message(), "You are in warp");
    }
    // An action is accepted in warp and waits for the landing; cmd_stop drops it here, so it is
    // given again below.
    g.cmd_action(&station);
    g.cmd_stop(); // forgets the station, not the warp
    EXPECT_TRUE(ship().is_warping());
    g.cmd_action(&station);
    ASSERT_TRUE(run_until([&] { return !ship().is_warping(); }));
    EXPECT_NEAR(ship().surface_distance_to(gate), 1000, 30);
    // The waiting action is carried out now: the ship goes on to the station by itself and docks.
    EXPECT_TRUE(run_until([&] { return g.docked; }, minutes(3)));
}

TEST_F(GameTest, TheThrottleIsThePilots) {
    SpaceGame& g = game();
    undock();
    SpaceObject& station = nearest("station");
    put_near(station, 1000);
    g.set_speed_fraction(0);
    EXPECT_EQ(ship().nav, Nav::STOP);
    g.set_speed_fraction(0.5); // starts straight ahead
    EXPECT_EQ(ship().nav, Nav::FREE);
    EXPECT_EQ(ship().free_dir, ship().forward());
    // The length of 2 is taken out; just the direction counts.
    g.cmd_free_fly({0, 2, 0});
    EXPECT_EQ(ship().free_dir, UP);
    EXPECT_EQ(ship().speed_fraction, 0.5);
    g.set_speed_fraction(0.01);
    // A new course keeps a throttle of 0.5, but not one of 0.01, which would hardly move the ship
    // and becomes 1.
    g.cmd_free_fly(UP);
    EXPECT_EQ(ship().speed_fraction, 1);

    g.cmd_action(&station);
    step();
    EXPECT_EQ(ship().nav, Nav::APPROACH);
    g.set_speed_fraction(0.25);
    run_for(1);
    EXPECT_EQ(ship().speed_fraction, 0.25) << "on the way to a dock, too";
}

TEST_F(GameTest, SiegeHoldsTheShipAndForgetsWhereItWent) {
    SpaceGame& g = game();
    undock();
    g.toggle_siege();
    EXPECT_EQ(last_message(), "No Siege module fitted (dreadnoughts only)");
    // Takes the first dreadnought that isn't an npc, so that no hull has to be named; the
    // catalogue must hold one.
    const auto dreadnought = std::ranges::find_if(
        GameData::SHIPS, [](const HullDef& hull) { return !hull.npc && GameData::is_dreadnought(hull); });
    fly(dreadnought->id, {"siege_1"});
    g.cargo_items["siege_fuel"] = 100;
    SpaceObject& station = nearest("station");
    put_near(station, 1000);
    g.set_destination("Calder");
    g.toggle_autopilot();
    g.toggle_siege();
    step();
    ASSERT_TRUE(ship().in_siege()) << last_message();
    g.cmd_approach(&station);
    EXPECT_THAT(last_message(), StartsWith("Siege mode: locked in place for "));
    // The refusal must also leave nothing pending that would be carried out once the siege ends.
    g.cmd_action(&station);
    step();
    EXPECT_THAT(last_message(), StartsWith("Siege mode: can't dock for "));
    EXPECT_EQ(g.pending.type, PendingAction::NONE);
    EXPECT_FALSE(g.autopilot);
}

TEST_F(GameTest, TargetsAndSlotsAreCounted) {
    SpaceGame& g = game();
    undock();
    EXPECT_EQ(g.slot_index(Slot::HIGH, 1), 1);
    // Slots are numbered on from one kind to the next: the low ones of this ship begin at 4, and
    // -1 means that there is no such slot.
    EXPECT_EQ(g.slot_index(Slot::LOW, 0), 4);
    EXPECT_EQ(g.slot_index(Slot::LOW, 2), -1);

    g.cycle_target();
    SpaceObject& first = nearest("asteroid");
    put_near(first, 100);
    ASSERT_TRUE(lock(first));
    g.cycle_target();
    EXPECT_EQ(ship().active_target, &first);
    SpaceObject& second = *std::ranges::find_if(g.space_objects(), [&](SpaceObject* object) {
        return object->kind == ObjectKind::ASTEROID && object != &first && ship().surface_distance_to(*object) < 1000;
    })[0];
    ASSERT_TRUE(lock(second));
    // Locking the second left the first active, so the turn begins with the second and comes round
    // again.
    for (SpaceObject* expected : {&second, &first, &second}) {
        g.cycle_target();
        EXPECT_EQ(ship().active_target, expected);
    }
    // The active target goes, and the one still locked takes over.
    g.cmd_unlock(&second);
    EXPECT_EQ(ship().active_target, &first);
}

} // namespace kt
