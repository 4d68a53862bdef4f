/*
 * Follows agents' missions from the offer to the reward. The first tests check the pay formula and
 * every offer in high-security space without a running game. The fixture then takes real offers,
 * meets the pirates at a mission's beacon, docks where the mission leads and turns it in, with
 * restarts in between. Missions are looked up by uid after each change, because accepting, turning
 * in and failing alter the active list.
 */
#include <nlohmann/json.hpp>

#include "engine/ui/view.h"
#include "galaxy/routes.h"
#include "game/account.h"
#include "game/fleet/fleet.h"
#include "game/licenses.h"
#include "game/missions/mission_beacon.h"
#include "game/missions/mission_data.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/travel.h"
#include "tests/game/game_test.h"

namespace kt {

// ---- what is offered

TEST(Missions, PayMoreForRiskAndForFriends) {
    // Risk raises the pay: the level 1 fight goes from 22000 at security 1.0 to 44000 at 0.5, even
    // with a standing of -4.
    const struct {
        Mission mission;
        double security, standing;
        long long reward;
    } cases[] = {
        {{.type = MissionType::COMBAT, .level = 1}, 1.0, 0, 22000},
        {{.type = MissionType::COMBAT, .level = 1}, 0.5, -4, 44000},
        {{.type = MissionType::COMBAT, .level = 3}, 0.5, 10, 624000},
        {{.type = MissionType::COURIER, .level = 2, .jumps = 3}, 0.7, 1, 105500},
        {{.type = MissionType::MINING, .level = 1, .ore = "Ferrite", .units = 1500}, 1.0, 0, 11400},
    };
    for (const auto& c : cases)
        EXPECT_EQ(MissionData::reward(MissionData::base_reward(c.mission), c.security, c.standing), c.reward);
}

TEST(Missions, EveryOfferOfTheGalaxyCanBeDone) {
    int offers = 0;
    for (const SystemDef& system : GameData::SYSTEMS) {
        if (!MissionData::is_highsec(system.id)) continue;
        for (const MissionData::Destination& to : MissionData::destinations(system.id)) {
            // The way includes the system it starts from, so a trip of 2 jumps has 3 entries.
            const auto way = Routes::find(system.id, to.system);
            EXPECT_TRUE(std::ranges::all_of(way, MissionData::is_highsec)) << system.id << " to " << to.system;
            EXPECT_EQ(std::ssize(way), 1 + to.jumps) << "what the agent says is what the autopilot flies";
        }
        for (const std::string_view station : system.stations)
            for (const double standing : {0.99, 1.0, 3.0}) {
                const int top = MissionData::max_level(standing);
                for (const Mission& offer : MissionData::offers(station, system.id, 1'000'000, 0, standing)) {
                    ++offers;
                    EXPECT_LE(offer.level, top);
                    EXPECT_GE(offer.reward, 10000);
                    // Each offer needs something to do: pirates to kill, jumps to fly or ore to
                    // bring.
                    EXPECT_TRUE(offer.left > 0 || offer.jumps > 0 || offer.units > 0);
                    EXPECT_TRUE(offer.jumps == 0 || offer.dest_sys != system.id);
                    EXPECT_TRUE(offer.ore.empty() || system.ores.has(offer.ore)) << offer.ore << " in " << system.id;
                    EXPECT_TRUE(MissionData::is_highsec(Missions::goal_system(offer)));
                }
            }
    }
    // Keeps the loops above from passing on an empty galaxy or on agents without offers.
    EXPECT_GT(offers, 300);
}

// ---- from an offer to the reward

class MissionsTest : public GameTest {
protected:
    Missions& missions() { return *game().missions; }
    // The next offer of the type that agents have where the player is.
    const Mission& take(MissionType type) {
        // Moves the clock on by one offer period until a fitting offer turns up and is accepted.
        // With MAX_ACTIVE missions running, accept() refuses and this would loop forever, so
        // callers need a free place. The result refers into the active list; copy it or take its
        // uid before that list changes.
        for (;; Clock::advance(MissionData::OFFER_PERIOD))
            for (const Mission& offer : missions().offers_here())
                if (offer.type == type && missions().accept(offer)) return missions().active.back();
    }
    // Finds mission pirates by their anchor: their AI is tied to a beacon, unlike that of other
    // ships. It gathers the pirates of all beacons in the system, so the tests keep to one fight
    // at a time.
    std::vector<Ship*> force() {
        std::vector<Ship*> ships;
        for (SpaceObject* object : game().star_system.objects())
            if (Ship* pirate = object->as_ship();
                pirate && ok(pirate->ai_anchor) && pirate->ai_anchor->as<MissionBeacon>())
                ships.push_back(pirate);
        return ships;
    }
    // Needs an undocked ship in the system of the mission's beacon. Invulnerability keeps the
    // pirates from ending the test, and the second of play gives them time to appear.
    void meet_force(int uid) {
        put_near(*missions().beacon_of(uid), 2000);
        ship().invulnerable = true;
        run_for(1);
    }
    // Enters the other system directly instead of flying there, then runs briefly so that the
    // missions can react to the arrival.
    void dock_at(const std::string& system, const std::string& station) {
        if (game().is_docked()) undock();
        if (game().pilot.system != system) game().star_system.enter(system);
        game().travel.dock(*game().star_system.find(station, ObjectKind::STATION));
        run_for(0.1);
    }
};

TEST_F(MissionsTest, AnOfferIsTakenOnceAndFiveAreEnough) {
    // Copied, so that the same offer can be handed in again after it has been accepted.
    const Mission offer = missions().offers_here().front();
    EXPECT_TRUE(missions().accept(offer));
    EXPECT_FALSE(missions().accept(offer));
    EXPECT_EQ(missions().active.size(), 1u);
    while (missions().active.size() < Missions::MAX_ACTIVE) take(MissionType::COURIER);
    // The full list is the reason for the refusal here, whatever the key says.
    EXPECT_FALSE(missions().accept({.type = MissionType::COURIER, .key = "any"}));
    EXPECT_EQ(last_message(), "You already have 5 missions. Finish or abandon one first.");
}

TEST_F(MissionsTest, AHalfWonFightGoesOnAfterARestart) {
    const int uid = take(MissionType::COMBAT).uid;
    const std::string title = missions().mission(uid)->title;
    const int all = missions().mission(uid)->left;
    undock();
    meet_force(uid);
    ASSERT_EQ(force().size(), all);
    force().front()->take_damage({1e7, &ship()});
    EXPECT_EQ(missions().mission(uid)->left, all - 1);
    dock();
    // Turning in an unfinished fight must leave it active, with the remaining pirates still to be
    // met.
    missions().turn_in(uid);
    ASSERT_TRUE(missions().mission(uid)) << "the pirates are still there";
    restart();

    undock();
    meet_force(uid);
    // The count of kills has to survive the restart: the one pirate shot before does not come
    // back.
    ASSERT_EQ(force().size(), all - 1);
    // force() returns its own list, so ships may die during the loop.
    for (Ship* pirate : force()) pirate->take_damage({1e7, &ship()});
    EXPECT_TRUE(was_told("Objective complete: " + title));
    EXPECT_EQ(missions().beacon_of(uid)->display_name, "Mission: " + title + " (cleared)");
    run_for(1);
    EXPECT_TRUE(force().empty()) << "nobody comes after the last";

    // A copy, because turning in removes the mission while its reward is still needed for the
    // comparison.
    const Mission won = *missions().mission(uid);
    dock_at(won.system, won.station);
    const long long before = game().account.credits;
    // The second call finds no such mission and must not pay again.
    missions().turn_in(uid);
    missions().turn_in(uid);
    EXPECT_EQ(game().account.credits, before + won.reward);
    EXPECT_EQ(missions().completed, 1);
}

TEST_F(MissionsTest, APassingShipMeetsNobodyAndGivingUpSendsTheForceAway) {
    const int uid = take(MissionType::COMBAT).uid;
    undock();
    SpaceObject& beacon = *missions().beacon_of(uid);
    put_near(beacon, 30000);
    game().ship_orders.warp(&beacon);
    // Stops the clock close to the beacon while the ship is still in warp: being near is not
    // enough to bring out the force. It appears once the warp is over, within the 20 seconds
    // allowed below.
    ASSERT_TRUE(run_until([&] { return distance(ship().position(), beacon.position()) < 5000; }));
    EXPECT_TRUE(ship().is_warping() && force().empty());
    ship().invulnerable = true;
    ASSERT_TRUE(run_until([&] { return !force().empty(); }, 20));
    missions().abandon(uid);
    EXPECT_TRUE(force().empty() && !missions().beacon_of(uid));
    EXPECT_DOUBLE_EQ(missions().get_standing("core"), -MissionData::ABANDON_LOSS);
}

TEST_F(MissionsTest, PackagesArriveWithTheShipOrAreLostWithIt) {
    const Mission first = take(MissionType::COURIER);
    // Delivery needs no turn_in(): docking at the destination with the package completes the
    // mission.
    dock_at(first.dest_sys, first.dest_station);
    EXPECT_TRUE(was_told("Package delivered to " + first.dest_station));
    EXPECT_EQ(missions().completed, 1);
    EXPECT_TRUE(missions().active.empty());

    dock_at(first.system, first.station);
    const Mission second = take(MissionType::COURIER), other = take(MissionType::MINING);
    Pilot& friend_there = *game().fleet->add_pilot({.name = "Mira"});
    // Puts her at the destination without a flight, so switching to her makes the player be there
    // without having carried anything.
    friend_there.go_to(station_key(second.dest_sys, second.dest_station));
    const int before_her = game().pilot.id;
    // The ids are read into the list before the first restart, so neither pilot has to be reached
    // through an old reference afterwards.
    for (const int id : {friend_there.id, before_her}) {
        game().fleet->switch_to(id);
        run_for(0.1);
        restart();
        EXPECT_EQ(game().pilot.id, id);
        EXPECT_EQ(missions().completed, 1) << "who is there already has brought nothing";
    }
    // Read here because the first delivery may have changed the standing; only the loss that
    // follows is measured.
    const double before = missions().get_standing("core");
    fly("wren"); // the ship that carried the first is only parked
    undock();
    ship().take_damage({1e7});
    EXPECT_TRUE(was_told("Mission failed: " + second.title + ". The package was lost with your ship."));
    EXPECT_DOUBLE_EQ(missions().get_standing("core"), before - MissionData::FAIL_LOSS);
    EXPECT_EQ(missions().completed, 1);
    EXPECT_TRUE(missions().mission(other.uid)) << "it had nothing aboard";
}

TEST_F(MissionsTest, OreComesFromTheHoldFirstAndGoodWorkOpensTheNextLevel) {
    // Just below 1, so that the reward of a single mission lifts it over the step to level 2.
    missions().standing["core"] = 0.9;
    const Mission order = take(MissionType::MINING);
    EXPECT_THAT(missions().turn_in_refusal(order).text, StartsWith("You have 0 / "));
    // The hold is 100 short, and the hangar's 150 make up for it. Turning in empties the hold
    // first and takes 100 from the hangar, which leaves the 50 checked below.
    game().flown().cargo_ore[order.ore] = order.units - 100;
    game().stores.hangar()[order.ore] = 150;
    dock_at(order.system, order.station);
    EXPECT_TRUE(was_told(strf("\"%s\" can be turned in", order.title))) << "or it would be sold with other ore";
    missions().turn_in(order.uid);
    // The reward counts as experience for exactly one ship line.
    EXPECT_THAT(game().licenses.experience, testing::ElementsAre(testing::Pair(testing::_, order.reward)));
    EXPECT_EQ(game().stores.count(Store::HOLD, order.ore), 0);
    EXPECT_EQ(game().stores.count(Store::HANGAR, order.ore), 50);
    EXPECT_EQ(last_message(), "Core Worlds agents now offer you level 2 missions.");

    forget_messages();
    missions().dev_turn_in(take(MissionType::MINING).uid);
    EXPECT_TRUE(was_told("Standing with"));
    EXPECT_FALSE(was_told("Core Worlds agents")) << "that is known by now";
}

TEST_F(MissionsTest, DamagedRecordsAreMendedOrDropped) {
    // Of seven entries three survive. Dropped are the bare number, the fight without a target
    // system, the unknown type and the courier to a system that does not exist.
    missions().from_save(Json::parse(R"({"next_uid": -3, "completed": "x", "standing": {"core": 99}, "taken": [[], 4],
        "active": [5, {"type": "combat", "system": "Halcyon"}, {"type": "dance", "uid": 1, "system": "Halcyon"},
        {"type": "courier", "uid": 1, "system": "Halcyon", "dest_sys": "Nowhere"},
        {"type": "combat", "uid": 7, "system": "Halcyon", "target_sys": "Halcyon", "level": 900, "reward": 1e18,
            "force": [["frigate", 1e9], ["boss", 3], 7], "left": 1e9, "pos": [1e300, 0, null]},
        {"type": "combat", "uid": 7, "system": "Halcyon", "target_sys": "Halcyon", "left": 0},
        {"type": "courier", "uid": 8, "system": "Halcyon", "dest_sys": "Aster", "dest_station": "Gone"}]})"));
    ASSERT_EQ(missions().active.size(), 3u);
    const Mission &fight = missions().active[0], &won = missions().active[1], &package = missions().active[2];
    // Oversized numbers are cut to what the game could have made: the force to 7 ships and the
    // reward to 624000, which is what a level 3 fight pays at security 0.5 and standing 10.
    EXPECT_EQ(fight.left, 7);
    EXPECT_EQ(fight.pos, Vec3(60000, 0, 60000));
    EXPECT_EQ(fight.reward, 624000);
    EXPECT_TRUE(won.done) << "nothing left means done";
    // Two records claimed uid 7, yet lookups by uid need each to be unique.
    EXPECT_EQ(std::set({fight.uid, won.uid, package.uid}).size(), 3u);
    // An unknown station in a known system is replaced by one that exists there, so the package
    // can still be delivered.
    EXPECT_TRUE(GameData::SYSTEMS["Aster"].stations.has(package.dest_station));
    EXPECT_EQ(missions().get_standing("core"), 10);
}

} // namespace kt
