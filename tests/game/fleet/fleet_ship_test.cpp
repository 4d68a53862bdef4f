/*
 * Checks what the other pilots' ships do by themselves in space: follow, assist, hold, choose a
 * foe and mine. Most tests let a pilot join, undock, place ships by hand and then step the game
 * until a ship has the expected target or order. The pirates they place neither move nor shoot, so
 * hits are dealt with take_damage(), whose second value names the source. One test needs no game
 * and compares foe scores directly.
 */
#include "game/fleet/fleet_ship.h"

#include "game/fleet/drones.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "tests/game/fleet/fleet_test.h"

namespace kt {

TEST_F(FleetTest, FollowersCircleThePlayerAndFollowIntoWarp) {
    Pilot& other = join("Mira");
    undock();
    run_for(20);
    EXPECT_LT(flying(other).surface_distance_to(ship()), 400);
    SpaceObject& gate = nearest("gate");
    game().ship_orders.warp(&gate);
    ASSERT_TRUE(run_until([&] { return flying(other).is_warping(); }, 30));
    // Waits for both ships, since the follower may land later than the player.
    ASSERT_TRUE(run_until([&] { return ship().nav == Nav::STOP && !flying(other).is_warping(); }, 120));
    EXPECT_LT(flying(other).surface_distance_to(gate), 500);
}

TEST_F(FleetTest, AssistantsDefendThePlayerAndShootWhatThePlayerAimsAt) {
    const Fit guns{"pulse_laser_1", "pulse_laser_1"};
    Pilot &assists = join("Assists", "wren", guns), &follows = join("Follows", "wren", guns);
    assists.mode = FleetMode::ASSIST;
    undock();
    go_to_lawless_space();
    // Only the player was taken to the lawless system. The pilots' system is set by hand, and
    // leaving and entering again lets the fleet bring their ships into space here, without which
    // flying() would throw.
    for (Pilot* pilot : {&assists, &follows}) pilot->system = game().pilot.system;
    fleet().on_leave_system();
    fleet().on_enter_system(game().pilot.system);
    for (Pilot* pilot : {&assists, &follows}) flying(*pilot).set_position(ship().position() + Vec3(0, 60, 0));
    Ship &first = pirate(100), &second = pirate(150);

    // A single point of damage is enough to mark the pirate as an attacker of the player. Only the
    // assisting pilot answers; the following one locks nothing until it is hit itself.
    ship().take_damage({1, &first});
    ASSERT_TRUE(run_until([&] { return flying(assists).active_target == &first; }, 20));
    EXPECT_TRUE(flying(follows).locked.empty()) << "nobody shot at them";
    ASSERT_TRUE(lock(second));
    ship().active_target = second;
    ASSERT_TRUE(run_until([&] { return flying(assists).active_target == &second; }, 20));

    flying(follows).take_damage({1, &second});
    ASSERT_TRUE(run_until([&] { return flying(follows).active_target == &second; }, 20));
    second.npc_drone_bay.assign(2, "npc_swarmling");
    game().drones->npc_launch(second, flying(follows));
    // Loops over a copy of the list, because drones_out may change while the game runs inside the
    // loop.
    for (const auto& drone : std::vector(second.drones_out)) {
        flying(follows).take_damage({1, drone});
        run_for(0.5);
        EXPECT_TRUE(flying(follows).is_locked(&second)) << "and stay at it, whichever of its drones hits them";
    }
    const double whole = flying(follows).shield;
    flying(follows).take_damage({10, &ship()});
    EXPECT_EQ(flying(follows).shield, whole) << "friends do no harm";
}

TEST_F(FleetTest, APilotWhomManyAttackStaysAtAFoeThatGunsReach) {
    Pilot& pilot = join("Mira", "wren", {"pulse_laser_1"});
    pilot.mode = FleetMode::HOLD;
    undock();
    fleet().undock(pilot.id);
    FleetShip& fighter = flying(pilot);
    Ship* const pirates[] = {&pirate(0), &pirate(0), &pirate(0)};
    const auto put = [&](Ship& foe, double away) { foe.set_position(fighter.position() + Vec3(0, away, 0)); };
    // They stand at 50, 100 and 150, so the first is the closest.
    for (int i = 0; i < 3; ++i) put(*pirates[i], 50 + 50 * i);
    // Gives the share of samples in which the gun was active. It takes 30 samples half a second
    // apart, and each pirate hits every third time, so a pilot who turned to whoever hit last
    // would keep changing targets. More than 0.8 means at least 25 of the 30.
    const auto share_shot = [&] { // while they hit it in turn
        int shot = 0;
        for (int i = 0; i < 30; ++i) {
            fighter.take_damage({1, pirates[i % 3]});
            run_for(0.5);
            shot += fighter.modules[0].active;
        }
        return shot / 30.0;
    };
    EXPECT_GT(share_shot(), 0.8);
    EXPECT_EQ(fighter.active_target, pirates[0]);
    // Moves the current target far off while the other two stay close, so the gun can only keep
    // firing if the pilot lets go of the first.
    put(*pirates[0], 4000);
    EXPECT_GT(share_shot(), 0.8) << "at one of the others";
    for (Ship* foe : pirates) put(*foe, 3000);
    const SpaceObject* chased = fighter.nav_target;
    share_shot();
    EXPECT_EQ(fighter.nav_target, chased) << "and flies to one of them when guns reach none";
}

TEST(FleetShip, WeighsItsFoesByTheFocus) {
    // Each focus has one clear winner. The frigate is closest (100), weakest (500 points) and
    // smallest (mass 1), the hulk is toughest (9000) and largest (9), and the jammer wins only by
    // its ewar, being the farthest away.
    const FleetShip::Foe frigate{.away = 100, .points = 500, .mass = 1, .has_ewar = false},
        jammer{.away = 900, .points = 800, .mass = 2, .has_ewar = true},
        hulk{.away = 400, .points = 9000, .mass = 9, .has_ewar = false};
    const FleetShip::Foe* all[] = {&frigate, &jammer, &hulk};
    const std::pair<FleetFocus, const FleetShip::Foe*> cases[] = {
        {FleetFocus::CLOSEST, &frigate}, {FleetFocus::EWAR, &jammer},      {FleetFocus::WEAKEST, &frigate},
        {FleetFocus::TOUGHEST, &hulk},   {FleetFocus::SMALLEST, &frigate}, {FleetFocus::LARGEST, &hulk}};
    for (const auto& [focus, chosen] : cases)
        EXPECT_EQ(*std::ranges::max_element(
                      all, {}, [focus = focus](const auto* foe) { return FleetShip::foe_score(focus, *foe); }),
                  chosen)
            << text_of(focus);
}

TEST_F(FleetTest, AMinerGoesOnAndDefendsItselfWhereverAFightHasTakenIt) {
    Pilot& miner = join("Miner", "finch", {"miner_1", "pulse_laser_1"});
    miner.mode = FleetMode::MINE;
    undock();
    fleet().undock(miner.id);
    FleetShip& digger = flying(miner);
    std::vector<SpaceObject*> rocks;
    for (SpaceObject* object : game().star_system.objects())
        if (object->kind == ObjectKind::ASTEROID && rocks.size() < 3) rocks.push_back(object);
    for (SpaceObject* rock : rocks) {
        // With the modules off, a target seen on the miner afterwards was chosen at the new place
        // and isn't left over from the previous rock.
        for (ModuleState& module : digger.modules) digger.switch_off(module);
        digger.set_position(rock->position() + Vec3(0, rock->radius + 10, 0));
        EXPECT_TRUE(run_until([&] { return digger.modules[0].target == rock; }, 10));
    }
    Ship& attacker = pirate(0);
    attacker.set_position(digger.position() + Vec3(0, 100, 0));
    digger.take_damage({1, &attacker});
    // The modules stand in the order of the fit, so 0 is the miner and 1 is the laser that has to
    // turn on the attacker.
    EXPECT_TRUE(run_until([&] { return digger.modules[1].target == &attacker; }, 10));
}

TEST_F(FleetTest, AMinerFillsItsHoldAndThenFollows) {
    Pilot &miner = join("Miner", "wren", {"miner_1"}), &idle = join("Idle", "wren", {"pulse_laser_1"});
    miner.mode = idle.mode = FleetMode::MINE;
    undock();
    fleet().undock(miner.id);
    fleet().undock(idle.id);
    run_for(2);
    // Exactly one message after two seconds, so the search for a rock doesn't report its failure
    // at each step.
    EXPECT_EQ(std::ranges::count(messages(), "Miner finds no asteroid within 30 km"), 1);
    SpaceObject& rock = nearest("asteroid");
    flying(miner).set_position(rock.position() + Vec3(rock.radius + 500, 0, 0));
    flying(miner).velocity = Vec3(0);
    ASSERT_TRUE(run_until([&] { return ship_of(miner).cargo_ore.size() > 0; }, minutes(3)));
    EXPECT_TRUE(was_told("Idle has no mining lasers fitted - now following you"));
    EXPECT_EQ(idle.mode, FleetMode::FOLLOW);

    Ship& attacker = pirate(0);
    attacker.set_position(flying(miner).position() + Vec3(0, 400, 0));
    flying(miner).take_damage({1, &attacker});
    run_for(2);
    EXPECT_TRUE(flying(miner).modules[0].active) << "it has nothing to fight with";
    attacker.remove_quietly();

    const double room = fleet().cargo_free(miner);
    // Fills the hold almost to the brim so that little mining is left. The cast rounds down, so at
    // least 1.05 stays free: with room for 100 and a volume of 0.1 per unit, 989 units go in and
    // 1.1 remains.
    ship_of(miner).cargo_ore["Ferrite"] += static_cast<long long>((room - 1.05) / GameData::item_volume("Ferrite"));
    ASSERT_TRUE(run_until([&] { return miner.mode == FleetMode::FOLLOW; }, minutes(3)));
    // The small tolerance is for rounding in the sum of volumes; the hold must not be overfilled.
    EXPECT_GE(fleet().cargo_free(miner), -1e-6);
    EXPECT_TRUE(was_told("Miner: cargo hold full of ore - now following you"));
    // Makes sure the miner starts far away, or the wait below would prove nothing.
    ASSERT_GT(flying(miner).surface_distance_to(ship()), 10000);
    EXPECT_TRUE(run_until([&] { return flying(miner).surface_distance_to(ship()) < 300; }, minutes(1)));
}

} // namespace kt
