/*
 * Checks the pilots whose ships are present in the player's system. The fixture fills the galaxy
 * and takes an invulnerable player into space; only() then clears all pilots away but one, so that
 * a test can follow a single miner, ratter or hunter. A pilot's record carries the plan, state and
 * timer, while its live ship exists as long as the pilot is spawned near the player, so tests
 * check both sides and the link between them.
 */
#include "game/account.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/people/capsuleer_ship.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "sim/asteroid.h"
#include "sim/wreck.h"
#include "tests/game/game_test.h"

namespace kt {

// NPC pilots as the player meets them.
class LivePilotsTest : public GameTest {
protected:
    LivePilotsTest() {
        strangers = true;
        all().generate();
        undock();
        ship().invulnerable = true;
    }
    Capsuleers& all() { return *game().capsuleers; }
    // A pilot of this role at work in this system, alone in the galaxy.
    CapsuleerPilot& only(PilotRole role, const std::string& system = "Halcyon") {
        if (game().pilot.system != system) visit(system);
        ship().invulnerable = true;
        CapsuleerPilot* found = nullptr;
        for (const auto& pilot : all().pilots) {
            // Despawned before the record changes, so that no ship stays behind. The timer of a
            // million seconds outlasts the tests, which keeps the others dead.
            all().despawn(*pilot);
            pilot->state = CapsuleerState::DEAD;
            pilot->t = 1e6;
            if (pilot->role == role && !found) found = pilot.get();
        }
        // Takes for granted that the generated population has someone of the role. Place, state,
        // plan and timer are set before spawn(), which puts the ship out at its work.
        found->system = GameData::SYSTEMS.find(system);
        found->state = CapsuleerState::WORK;
        found->next = PilotPlan::WORK;
        found->t = 600;
        found->cargo = 0;
        all().spawn(*found, Capsuleers::Entry::WORK);
        step();
        return *found;
    }
};

TEST_F(LivePilotsTest, AnHourInHalcyonLeavesOreForThePlayer) {
    put_near(nearest("planet"), 5000);
    const auto ore = [&] {
        long long left = 0;
        for (SpaceObject* object : game().star_system.objects())
            if (const auto* rock = object->as<Asteroid>()) left += rock->amount;
        return left;
    };
    const long long full = ore();
    std::set<int> seen;
    for (int minute = 0; minute < 60; ++minute) {
        // Steps of 0.1 seconds keep a whole simulated hour affordable.
        run_for(60, 0.1);
        const auto ships = all().live_ships();
        EXPECT_LE(ships.size(), 24u);
        for (Ship* ship : ships) {
            const CapsuleerPilot* pilot = all().pilot_of(*ship);
            ASSERT_TRUE(pilot);
            // The link between ship and pilot has to hold in both directions.
            EXPECT_EQ(pilot->live, ship);
            EXPECT_EQ(pilot->system->id, game().pilot.system);
            seen.insert(pilot->id);
        }
    }
    // More pilots than this must have passed through, so ships come and go instead of the same few
    // staying all hour.
    EXPECT_GT(seen.size(), 10u);
    EXPECT_LT(ore(), full);
    // Mining has to show, yet half of the ore or more must be left for the player.
    EXPECT_GE(ore(), full / 2);
}

TEST_F(LivePilotsTest, AMinerWhoIsShotRunsAndCanBeLooted) {
    CapsuleerPilot& miner = only(PilotRole::MINER);
    // Held as a Ref, since the ship may go away during the test.
    const Ref<Ship> barge = miner.live;
    ASSERT_TRUE(ok(barge));
    EXPECT_FALSE(game().capsuleers->is_hostile(*barge));
    put_near(*barge, 200);
    // One point of damage is enough to turn a peaceful pilot hostile to the player.
    barge->take_damage({1, &ship()});
    EXPECT_TRUE(game().capsuleers->is_hostile(*barge));
    run_for(1);
    EXPECT_EQ(miner.state, CapsuleerState::TRAVEL) << "it has no gun";
    // Read beforehand, as a generated pilot may already have losses.
    const int losses = miner.losses;
    barge->take_damage({1e7, &ship()});
    EXPECT_EQ(miner.state, CapsuleerState::DEAD);
    EXPECT_EQ(miner.losses, losses + 1);
    EXPECT_TRUE(was_told(miner.name + "'s "));
    const long long credits = game().account.credits;
    EXPECT_GE(nearest<Wreck>().loot.get("salvaged_alloy"), 1);
    EXPECT_EQ(game().account.credits, credits);
}

// A Grouper's guns reach farther than the distance from which others warp closer.
TEST_F(LivePilotsTest, ARatterFightsFromAfarAndRestsAfterwards) {
    CapsuleerPilot& ratter = only(PilotRole::RATTER);
    // The ship in space was made from the old record, so it is removed before hull and fit change
    // and spawned anew from them.
    all().despawn(ratter);
    ratter.tier = 3;
    ratter.ship = GameData::SHIPS.find("matriarch");
    ratter.equip();
    all().spawn(ratter, Capsuleers::Entry::WORK);
    run_for(5);
    Ship& grouper = *ratter.live;
    // Busy means that a module is running or a drone is out; both have to end when the fight does.
    const auto is_busy = [&] {
        return std::ranges::any_of(grouper.modules, &ModuleState::active) || !grouper.drones_out.empty();
    };
    ASSERT_FALSE(is_busy());

    Ship& pirate = game().pirates.add(HullRef("syn_marauder"));
    // A pirate that is not updated neither moves nor shoots, so it stays 5000 away and the ratter
    // has to reach that far.
    pirate.set_updating(false);
    pirate.set_position(grouper.position() + Vec3(0, 0, 5000));
    grouper.take_damage({1, &pirate});
    // Falling shields prove that shots arrive, not merely that a target was chosen.
    ASSERT_TRUE(run_until([&] { return pirate.shield < pirate.max_shield; }, 60));
    EXPECT_TRUE(is_busy());
    pirate.take_damage({1e7, &grouper});
    run_for(1);
    EXPECT_FALSE(is_busy());
}

TEST_F(LivePilotsTest, TheFleetKnowsWhomItFights) {
    const Ref<Ship> stranger = only(PilotRole::RATTER).live;
    put_near(*stranger, 200);
    const ShipRecord armed{.type = "wren", .fitting = {"pulse_laser_1"}};
    const int id = game().fleet->add_pilot({.name = "Mira"}, &armed)->id;
    game().fleet->set_mode(id, FleetMode::ASSIST);
    game().fleet->undock(id);
    FleetShip& mira = *game().fleet->ship_of(id);
    mira.invulnerable = true;
    mira.set_position(stranger->position() + Vec3(0, 100, 0));

    stranger->take_damage({1, &mira});
    // Damage from a fleet member does not make the stranger an enemy, but the stranger aiming at
    // one does.
    EXPECT_FALSE(all().is_hostile(*stranger)) << "a blast met them by chance";
    stranger->active_target = mira;
    EXPECT_TRUE(all().is_hostile(*stranger)) << "they shoot back";
    stranger->active_target = nullptr;

    // Enough hull to outlast the fight, and no updates, so the stranger cannot flee or shoot back
    // while the fleet's behaviour is watched.
    stranger->hull = stranger->max_hull = 1e9;
    stranger->set_updating(false);
    stranger->take_damage({1, &ship()});
    ASSERT_TRUE(lock(*stranger));
    // The aggressor changes from the player to Mira once she joins in, which shows that her own
    // shots hit.
    ASSERT_TRUE(run_until([&] { return stranger->aggressor == &mira; }, 20));
    for (int i = 0; i < 300; ++i) {
        step();
        // Checked at each step, because a weapon that kept switching off and on would pass a
        // single look.
        ASSERT_TRUE(mira.modules[0].active) << i;
    }
}

TEST_F(LivePilotsTest, AHunterAttacksInLawlessSpaceAndGivesUp) {
    CapsuleerPilot& hunter = only(PilotRole::HUNTER, "Slag");
    const Ref<Ship> raider = hunter.live;
    ASSERT_TRUE(ok(raider));
    // Hostile before a shot has been fired, unlike the miner above.
    EXPECT_TRUE(game().capsuleers->is_hostile(*raider));
    // Keeps the timer from ending the hunt, so that giving up has to come from the fight itself.
    hunter.t = 1e5;
    put_near(*raider, 1000);
    ASSERT_TRUE(run_until([&] { return raider->active_target == &ship(); }, 60));
    // The player cannot be killed, so the hunt cannot be won. Either the ship is gone or its pilot
    // plans to dock.
    ASSERT_TRUE(run_until([&] { return !ok(raider) || hunter.next == PilotPlan::DOCK; }, 400));
    EXPECT_NE(hunter.state, CapsuleerState::WORK);
}

TEST_F(LivePilotsTest, APilotFliesThroughAGateWithTheSameHold) {
    CapsuleerPilot& miner = only(PilotRole::MINER);
    const SystemDef& next = *GameData::SYSTEMS.find(miner.system->links[0]);
    miner.cargo = 123;
    // The route begins with the system the pilot is in, as it must for anyone who travels.
    miner.route = {miner.system, &next};
    miner.state = CapsuleerState::TRAVEL;
    miner.next = PilotPlan::WORK;
    ASSERT_TRUE(run_until([&] { return miner.system == &next; }, 600));
    // The pilot is now where the player is not, so there is a record but no ship until visit()
    // brings the player there.
    EXPECT_FALSE(miner.live);
    visit(std::string(next.id));
    ASSERT_TRUE(run_until([&] { return ok(miner.live); }, 60));
    // More than 123 is fine, since the miner may have gone back to work before being seen.
    EXPECT_GE(miner.cargo, 123);
}

} // namespace kt
