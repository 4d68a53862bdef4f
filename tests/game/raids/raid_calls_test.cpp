/*
 * Tests how a raid steers the ships of its group: fleet pilots, hired wingmen and, if told to, the
 * player's own ship. Most tests enter a raid or a calm fight, write a target or a place into its
 * order, let time pass and look at helm, locks and drive. The others cover what surrounds the
 * fights: who is taken along, where the group waits, what remains of orders afterwards, and who
 * must stay out. Much of it is about giving control back, so that no call outlasts the fight or
 * overrules the player.
 */
#include "game/people/capsuleer_brain.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "sim/effects.h"
#include "tests/game/raids/raid_test.h"

namespace kt {

// Where the raid sends those who follow its calls.
class RaidCallsTest : public RaidTest {
protected:
    // Initialized after the base class, when the game is ready, so Mira is in the fleet before
    // each test begins.
    int mira = join("Mira", 200, "bastion", {"rail_1", "rail_1"});
};

TEST_F(RaidCallsTest, AFleetPilotStaysOnTheCalledTargetUnderFire) {
    enter_calm_fight();
    boss().set_position(pilot(mira).position() + Vec3(0, 0, -500));
    Ship& pirate = game().pirates.add("syn_marauder");
    pirate.set_position(pilot(mira).position() + Vec3(0, 200, 0));
    // The pirate doesn't act by itself; its attacks are dealt by hand below, one in each frame.
    pirate.set_updating(false);
    order().target = boss();
    run_for(5);
    int aimed = 0;
    for (int i = 0; i < 300; ++i) {
        pilot(mira).take_damage({1, &pirate});
        step();
        // Adds 1 for each frame with the boss locked. A single frame without it would make 299,
        // which a look at the end alone would miss.
        aimed += pilot(mira).is_locked(&boss());
    }
    EXPECT_EQ(aimed, 300);
    EXPECT_EQ(pilot(mira).active_target, &boss());

    // Now the order names a place as well as a target, and both have to be obeyed at once.
    order().pos = pilot(mira).position() + Vec3(0, 0, 2000);
    run_for(1);
    EXPECT_EQ(pilot(mira).nav, Nav::APPROACH) << "it shoots, and leaves the helm to the raid";
    EXPECT_EQ(pilot(mira).active_target, &boss());
}

TEST_F(RaidCallsTest, EvenADreadnoughtStandsSoonWhereItIsSent) {
    // As many entries as the hull has high slots, so the drive added next is the last module.
    Fit fit(GameData::SHIPS["leviathan"].high);
    fit.emplace_back("mwd_1");
    const int tom = join("Tom", 300, "leviathan", fit);
    enter_calm_fight();
    boss().set_position(pilot(tom).position() + Vec3(500, 0, 0)); // whom it shoots meanwhile
    order().pos = pilot(tom).position() + Vec3(0, 0, 900);
    // Time to fly the 900 and to stop again: it has to stand there, not pass through, and its
    // drive must be off.
    run_for(45);
    EXPECT_LT(distance(pilot(tom).position(), *order().pos), 50);
    EXPECT_LT(length(pilot(tom).velocity), 3);
    EXPECT_FALSE(pilot(tom).modules.back().active) << "its drive rests";
}

TEST_F(RaidCallsTest, ThePlayersShipFollowsOnlyWhenToldTo) {
    enter_calm_fight();
    boss().set_position(ship().position() + Vec3(0, 0, -500));
    // The boss is close and a fight is on, yet the ship neither moves nor locks anything, since
    // nobody told it to follow.
    run_for(3);
    EXPECT_EQ(ship().nav, Nav::STOP);
    EXPECT_TRUE(ship().locked.empty());

    raids().follow_calls(true);
    run_for(3);
    EXPECT_EQ(ship().nav, Nav::ORBIT);
    EXPECT_EQ(ship().active_target, &boss());
    EXPECT_TRUE(ship().modules[0].active);
    // Far enough away that the ship has to leave its orbit and fly there.
    order().pos = ship().position() + Vec3(0, 0, 5000);
    run_for(1);
    EXPECT_EQ(ship().nav, Nav::APPROACH);
    // The drive follows eight guns in the fit, hence 8.
    const ModuleState& drive = ship().modules[8];
    EXPECT_TRUE(drive.active) << "without it a heavy ship would burn";
    // The helm is given back at rest: stopped, drive off, and full speed set for the player's next
    // order.
    raids().follow_calls(false);
    EXPECT_EQ(ship().nav, Nav::STOP);
    EXPECT_FALSE(drive.active);
    EXPECT_EQ(ship().speed_fraction, 1);

    raids().follow_calls(true);
    game().ship_orders.warp(&nearest("station"));
    EXPECT_TRUE(run_until([&] { return raids().active.empty(); }, 60)) << "no call keeps a player who wants to leave";
}

TEST_F(RaidCallsTest, TheDriveThatTheyRunRestsWhenTheyEnd) {
    const ModuleState& drive = ship().modules[8];
    // In the first round the calls started the drive, so it stops with the fight. In the second
    // the player switches it on after the calls have ended, and it has to stay on.
    for (const bool told : {false, true}) {
        enter_calm_fight();
        boss().set_position(ship().position() + Vec3(0, 0, -500));
        raids().follow_calls(true);
        ASSERT_TRUE(run_until([&] { return ship().nav == Nav::ORBIT; }, 5));
        EXPECT_TRUE(drive.active) << "who is slow is hit";
        if (told) {
            raids().follow_calls(false);
            EXPECT_FALSE(drive.active);
            // This switches it on only because it rests at this moment, as just checked.
            game().ship_orders.toggle_module(drive.idx);
        }
        win_fight();
        step();
        EXPECT_EQ(drive.active, told) << "whose it is";
        // The next round needs to enter anew.
        leave();
    }
}

TEST_F(RaidCallsTest, WithinReachTheDriveOfAQuickShipRests) {
    const Fit fit{"rail_1", "rail_1", "mwd_1", "stasis_web_1"}; // which reaches less far than the guns
    // Tom gets a copy of the player's battleship fit, so this has to come before the player
    // changes to the small ship.
    const int ann = join("Ann", 200, "wren", fit), tom = join("Tom", 200, "monolith", game().flown().fitting);
    fly("wren", fit);
    enter_calm_fight();
    raids().follow_calls(true);
    const auto drives = [](const Ship& ship) {
        return std::ranges::any_of(ship.modules, [](const auto& module) { return module.running(ModuleKind::PROP); });
    };
    // At 3000 the quick ships still need their drives to come closer; at 900 they rest them. The
    // battleship runs its own at both distances.
    for (const double away : {3000, 900}) {
        for (Ship* member : raids().members()) member->set_position(boss().position() + Vec3(0, away, 0));
        run_for(1);
        EXPECT_EQ(drives(ship()), away > 1000);
        EXPECT_EQ(drives(pilot(ann)), away > 1000);
        EXPECT_TRUE(drives(pilot(tom))) << "who is slow is hit";
    }
}

TEST_F(RaidCallsTest, AHealerStaysBesideWhomTheBossAttacks) {
    fly("wren", {"remote_armor_s_1"});
    enter_calm_fight();
    raids().follow_calls(true);
    const Ship& patient = *raids().allies[0];
    // Damage in the wingman's name draws the boss to him, which makes him the patient.
    boss().take_damage({1e6, raids().allies[0]});
    run_for(60);
    // Measured between the hulls and against the reach of the healer's own module.
    EXPECT_LT(ship().surface_distance_to(patient), ship().module_stat("remote_armor_s_1", Stat::RANGE));
}

TEST_F(RaidCallsTest, AHealerKeepsAllPatientsLocked) {
    fly("wren", {"remote_armor_s_1"});
    enter_calm_fight();
    boss().set_position(ship().position() + Vec3(0, 0, -500));
    for (Ship* member : raids().members())
        if (member != &ship()) ship().locked.emplace_back(member);
    const auto patients = ship().locked;
    // All locks have to be taken by patients. With one to spare, the ship could lock the boss
    // without dropping anybody, and the test would prove nothing.
    ASSERT_EQ(std::ssize(patients), ship().stats->max_locks);
    raids().follow_calls(true);
    run_for(5);
    EXPECT_EQ(ship().locked, patients);
}

TEST_F(RaidCallsTest, WhoeverFollowsThemStillGoesTheirOwnWay) {
    // Set once, before any raid is entered: it has to hold for the raids that follow.
    raids().follow_calls(true);
    for (const bool named : {false, true}) { // a place to fly to, or only somebody to shoot at
        enter_calm_fight();
        auto& fight = this->fight<CalmFight>();
        if (named)
            fight.order.target = raids().enemies().front();
        else
            fight.order.pos = raids().center;
        run_for(1);
        ship().invulnerable = true;
        // The player's order to leave has to win, though the calls would keep the ship at its
        // post.
        game().ship_orders.warp(&nearest("station"));
        EXPECT_TRUE(run_until([&] { return raids().active.empty(); }, 60)) << named;
        // Waits for the end of the warp, so that the next round starts in ordinary flight.
        run_until([&] { return !ship().is_warping(); }, 60);
        run_for(1);
    }
    enter("brood");
    win_raid();
    // Away from the entry, where the calls would like to have it.
    ship().set_position(raids().center);
    run_for(1);
    game().ship_orders.fly_towards({1, 0, 0});
    run_for(1);
    EXPECT_EQ(ship().nav, Nav::FREE) << "between fights there are other places than the entry";

    // An order to go to the loot, which leaving has to cancel.
    game().ship_orders.use(game().star_system.find("Brood Crucible Raid Cache", ObjectKind::WRECK));
    run_for(0.5);
    leave();
    run_for(2);
    EXPECT_EQ(game().ship_orders.pending.type, PendingAction::NONE) << "nobody goes back for the loot by themselves";
}

TEST_F(RaidCallsTest, WhoHasNoRoomInTheGroupStaysBehind) {
    // With Mira that makes five pilots, of whom three find room in the group.
    for (const char* name : {"Ann", "Bo", "Cy", "Di"}) join(name);
    // Repeated at slightly different moments, from 20 to 20.35 seconds apart, because a pilot
    // might decide to warp just as the raid is entered.
    for (int raid = 0; raid < 6; ++raid) {
        enter("brood");
        run_for(0.6);
        int left = 0;
        for (const FleetShip* ship : game().fleet->live) {
            if (raids().is_member(ship)) continue;
            ++left;
            // Neither turning to warp nor under way: who is left out mustn't set off after the
            // player.
            EXPECT_TRUE(ship->nav != Nav::WARP_ALIGN && !ship->is_warping()) << ship->display_name;
        }
        EXPECT_EQ(left, 2);
        leave();
        run_for(20 + 0.07 * raid); // they think several times a second, each at a moment of their own
    }
}

TEST_F(RaidCallsTest, WhoAlreadyTurnsTowardsThePlayerStaysBehind) {
    // Beyond the grid, so that she has to warp to reach the player.
    pilot(mira).set_position(ship().position() + Vec3(2 * StarSystem::GRID_RANGE, 0, 0));
    // Enters at the moment when she has begun to turn and her warp is already decided.
    ASSERT_TRUE(run_until([&] { return pilot(mira).nav == Nav::WARP_ALIGN; }, 5));
    enter("brood");
    EXPECT_FALSE(raids().is_member(&pilot(mira)));
    // Long enough for such a warp to end, which mustn't be in the arena.
    run_for(60);
    EXPECT_FALSE(is_far(pilot(mira).position()));
}

TEST_F(RaidCallsTest, AnOrderGivenMeanwhileIsKeptAfterwards) {
    const int tom = join("Tom");
    enter("vault");
    // Given to Tom alone, so Mira has to come out with the order she had before.
    game().fleet->set_mode(tom, FleetMode::HOLD);
    leave();
    EXPECT_EQ(record(tom).mode, FleetMode::HOLD);
    EXPECT_EQ(record(mira).mode, FleetMode::FOLLOW);
    enter("vault");
    // This time everyone gets a new order, and both have to keep it.
    game().fleet->order_all(FleetMode::ASSIST);
    leave();
    EXPECT_EQ(record(tom).mode, FleetMode::ASSIST);
    EXPECT_EQ(record(mira).mode, FleetMode::ASSIST);
}

TEST_F(RaidCallsTest, BetweenFightsEverybodyReturnsToTheEntry) {
    enter("brood");
    // Keeps the next fight from beginning while the test runs.
    raids().wait = 1000;
    for (Ship* member : raids().members()) member->set_position(raids().center);
    // The pilot has to arrive, while the wingman may still be on the way, within 1500. A minute
    // later both must be within 600 and stand still.
    ASSERT_TRUE(run_until([&] { return distance(pilot(mira).position(), raids().entry_pos()) < 600; }, 120));
    EXPECT_LT(distance(raids().allies[0]->position(), raids().entry_pos()), 1500);
    run_for(60);
    // Both are cast to Ship*, since a braced list in a loop needs one type.
    for (const Ship* waiting : {static_cast<Ship*>(&pilot(mira)), static_cast<Ship*>(raids().allies[0])}) {
        EXPECT_LT(distance(waiting->position(), raids().entry_pos()), 600) << waiting->display_name;
        EXPECT_LT(length(waiting->velocity), 1) << waiting->display_name;
    }
    // Nobody asked the player's ship to follow, so it hasn't moved at all.
    EXPECT_EQ(ship().position(), raids().center);
}

TEST_F(RaidCallsTest, AfterTheWinNobodyIsLedThroughTheExitConduit) {
    enter("choir");
    raids().follow_calls(true);
    win_raid();
    // Puts the ship where it has a way to go, so that one sees where it is led: to the entry, not
    // out of the raid.
    ship().set_position(raids().center);
    run_for(60);
    EXPECT_EQ(raids().state, RaidState::WON) << "the loot still waits";
    EXPECT_LT(distance(ship().position(), raids().entry_pos()), 600);
    EXPECT_LT(length(ship().velocity), 1);
    leave();

    enter("choir");
    raids().follow_calls(false);
    // The wingman would go to the exit and take along the ship that approaches him, so the win has
    // to end this order.
    game().ship_orders.approach(raids().allies[0].get());
    win_raid();
    EXPECT_EQ(ship().nav, Nav::STOP) << "nor by a wingman who goes there";
    leave();

    enter("choir");
    game().ship_orders.approach(raids().allies[0].get());
    // Replaces the approach with the player's own course, which the win must leave alone.
    game().ship_orders.fly_towards({1, 0, 0});
    win_raid();
    EXPECT_EQ(ship().nav, Nav::FREE) << "who flies elsewhere flies on";
}

TEST_F(RaidCallsTest, WhoWaitsStandsInNobodysShip) {
    enter("brood");
    raids().wait = 1000;
    const std::vector<Ship*> group = raids().members();
    // Along a tight curve, with the third ship at (2, 0, 2) and the fifth at (4, 0, 8), so the
    // hulls overlap at first and have to move apart.
    for (size_t i = 0; i < group.size(); ++i) group[i]->set_position(ship().position() + Vec3(i, 0, 0.5 * i * i));
    run_for(60);
    for (const Ship* one : group) {
        EXPECT_LT(length(one->velocity), 1) << one->display_name;
        // Each ship is compared with all the others; a ship and itself are left out.
        for (const Ship* other : group)
            EXPECT_TRUE(one == other || one->surface_distance_to(*other) > 0)
                << one->display_name << ", " << other->display_name;
    }
}

TEST_F(RaidCallsTest, TwoPilotsTradePlacesInTheGroup) {
    const int tom = join("Tom");
    // A mode unlike the default, so that one can see below whose order went where.
    game().pilot.mode = FleetMode::ASSIST;
    // Noted before the raid, as these are the places to which the ships return.
    const Vec3 mine = ship().position(), hers = pilot(mira).position();
    enter("vault");
    // The player's entry has a key of its own, "you", so it has to be exchanged with Mira's when
    // they trade ships. Otherwise the teams would stay with the seats instead of the ships.
    raids().teams = {{"you", 1}, {raids().member_key(pilot(mira)), 2}};
    game().fleet->switch_to(mira);
    step();
    const std::vector<Ship*> group = raids().members();
    // Nobody is lost or counted twice by the exchange.
    ASSERT_EQ(group.size(), 6);
    EXPECT_EQ(group[0], &ship());
    // The ship that the player has just left, now flown by pilot 1.
    EXPECT_EQ(group[1], &pilot(1));
    EXPECT_EQ(raids().team_of(ship(), 2), 2);
    EXPECT_EQ(raids().team_of(pilot(1), 2), 1);
    // While the raid lasts its pilots are on hold; their own orders come back when it is left.
    EXPECT_EQ(record(1).mode, FleetMode::HOLD);
    for (const Ship* member : group) EXPECT_EQ(member->tailwind, Raids::SPEED_BUFF) << member->display_name;

    leave();
    // Each ship returns to where it stood itself, so the player is now at Mira's old place.
    EXPECT_LT(distance(ship().position(), hers), 10);
    EXPECT_LT(distance(pilot(1).position(), mine), 10);
    // The first pilot takes along the order from before the raid, and the player now has Mira's.
    EXPECT_EQ(record(1).mode, FleetMode::ASSIST);
    EXPECT_EQ(record(tom).mode, FleetMode::FOLLOW);
    EXPECT_EQ(game().pilot.mode, FleetMode::FOLLOW);
}

TEST_F(RaidCallsTest, StrangersNeverComeNearAnArena) {
    visit("Morrow Deep"); // where hunters hunt
    game().capsuleers->generate();
    enter("hollow_sun");
    win_raid(); // and the exit conduit stands there, too
    // Many draws, since a single one could miss a place in the arena by luck.
    for (int i = 0; i < 500; ++i) {
        using enum ObjectKind;
        const SpaceObject* place = game().capsuleers->random_object({GATE, BELT, PLANET, SITE});
        ASSERT_FALSE(is_far(place->position())) << place->display_name;
    }
    // Keeps the player, and with it the raid, alive for the ten minutes in which strangers might
    // come.
    ship().invulnerable = true;
    run_for(600, 0.1);
    for (const Ship* stranger : game().capsuleers->live_ships())
        EXPECT_FALSE(is_far(stranger->position())) << stranger->display_name;
}

} // namespace kt
