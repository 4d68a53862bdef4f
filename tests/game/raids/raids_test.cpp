/*
 * Checks what surrounds the fights: who comes along and what it costs, what keeps a group out, how
 * everybody gets home, what a win pays and what the save keeps. Most tests enter a raid, replace
 * its fights with calm ones where they need a win, end it in one way or another and compare
 * places, orders and money with those from before. Several run through a table of cases in one
 * game without a reset, so there the order of the cases matters.
 */
#include "game/raids/raids.h"

#include <nlohmann/json.hpp>

#include "game/account.h"
#include "game/pilot.h"
#include "game/raids/raid_teams.h"
#include "game/save_file.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "sim/wreck.h"
#include "tests/game/raids/raid_test.h"

namespace kt {

// ---- the group

TEST(RaidTeams, HealersAreSpreadFirstAndChoicesStand) {
    constexpr TeamWish ANY, HEALER{.heals = true};
    const auto wants = [](int team) { return TeamWish{.chosen = team}; };
    const struct {
        std::vector<TeamWish> group;
        int among;
        std::vector<int> teams;
    } cases[] = {
        {{ANY, HEALER, ANY}, 1, {1, 1, 1}},
        {{ANY, ANY, ANY, ANY, ANY}, 2, {1, 2, 1, 2, 1}},
        {{ANY, ANY, HEALER, HEALER}, 2, {1, 2, 1, 2}},
        {{ANY, HEALER, ANY}, 2, {2, 1, 1}},
        {{ANY, wants(1), wants(1), ANY}, 2, {2, 1, 1, 2}},
        {{wants(2), HEALER, ANY, ANY}, 3, {2, 1, 3, 1}},
    };
    // Fixed choices stand, healers are placed next, and the others fill the smallest team, the
    // lowest number first. In the last case team 2 is chosen, the healer goes to 1 and the next
    // ship to 3; all three teams are then equal, so the last ship goes to 1.
    for (const auto& c : cases)
        EXPECT_EQ(split_into_teams(c.group, c.among), c.teams) << testing::PrintToString(c.teams);
}

TEST_F(RaidTest, WingmenFillTheGroupUnlessThePlayerWantsFewer) {
    const struct {
        int pilots; // of the fleet, beside the player
        const char* raid;
        std::optional<int> wanted;
        int hired;
    } cases[] = {
        {0, "brood", {}, 3},     {0, "brood", 10, 3}, {0, "hollow_sun", {}, 11},
        {0, "hollow_sun", 0, 0}, {2, "brood", 10, 1}, {2, "vault", {}, 3},
        {2, "vault", 2, 2},      {5, "brood", {}, 0}, {5, "hollow_sun", 100, 6},
    };
    // Pilots are only ever added, so the cases must not go down in their number. The raids have
    // room for 4, 6 and 12 ships: with five pilots and the player, the largest has 6 places left,
    // even if 100 wingmen are wanted. If nothing is wanted, the free places are filled.
    for (const auto& c : cases) {
        while (game().fleet->count() <= c.pilots) join("Pilot");
        raids().hire.clear();
        if (c.wanted) raids().hire[c.raid] = *c.wanted;
        EXPECT_EQ(raids().hire_count(c.raid), c.hired) << c.raid << " with " << c.pilots;
        EXPECT_EQ(raids().hire_cost(c.raid), c.hired * RaidData::RAIDS[c.raid].hire);
    }
    // Pilot 2 is the first who joined. Of the six ships, five are left within range.
    pilot(2).set_position(ship().position() + Vec3(StarSystem::GRID_RANGE, 0, 0));
    EXPECT_EQ(raids().group_here().size(), 5) << "one is too far away";
}

// Each further reason comes before those that are already there.
TEST_F(RaidTest, TheMostUrgentReasonKeepsAGroupOut) {
    std::string raid = "hollow_sun";
    std::optional<SpaceGame::BusyClaim> busy;
    const struct {
        std::function<void()> happens;
        const char* why;
    } cases[] = {
        {[] {}, ""},
        {[&] { game().account.credits = 11 * 900'000 - 1; }, "Hiring 11 wingmen costs 9,900,000 CR"},
        {[&] { raids().set_hire(raid, 4); }, "Needs at least 6 ships: hire wingmen or bring fleet pilots"},
        {[&] {
             ship().set_fit({"siege_1"});
             ship().modules[0].active = ship().modules[0].started = true;
         },
         "Not while in siege mode"},
        {[&] { ship().nav = Nav::WARP_ALIGN; }, "Not while warping"},
        {[&] { busy.emplace(game()); }, "Not now"},
        {[&] { game().pilot.docked = true; }, "Undock first: raids are entered from space"},
        {[&] { raids().cleared.erase("choir"); }, "Clear Cathedral of the Choir first"},
        {[&] { raids().cleared["vault"] = 0; }, "Clear The Black Vault and Cathedral of the Choir first"},
        {[&] { raids().cleared.clear(); }, "Clear Brood Crucible, The Black Vault, Cathedral of the Choir first"},
        {[&] { raids().active = "brood"; }, "You are already in a raid"},
        {[&] { raid = "sun"; }, "No such raid"},
    };
    for (const auto& c : cases) {
        c.happens();
        EXPECT_EQ(raids().enter_refusal(raid).text, c.why);
    }
    // The refusal also reaches the player as a message when the raid is really tried.
    raids().enter(raid);
    EXPECT_EQ(last_message(), "No such raid");
    // The raid was only named as active and has no arena, so the name is taken back before the
    // game ends.
    raids().active.clear();
}

TEST_F(RaidTest, TheGroupArrivesAndIsPaidFor) {
    const long long before = game().account.credits;
    // An autopilot or a docking order from before would pull the ship out of the arena, so
    // entering has to drop both.
    game().travel.autopilot = true;
    game().ship_orders.pending = {PendingAction::DOCK, nearest("station")};
    enter("brood");
    // Three wingmen at 250,000 each fill the group of four.
    EXPECT_EQ(game().account.credits, before - 750'000);
    EXPECT_TRUE(was_told("Entered Brood Crucible (raid level 8). 4 ships in the group."));
    EXPECT_FALSE(game().travel.autopilot);
    EXPECT_EQ(game().ship_orders.pending.type, PendingAction::NONE);

    const std::vector<Ship*> group = raids().members();
    ASSERT_EQ(group.size(), 4);
    EXPECT_EQ(std::ranges::count_if(raids().allies, [](const auto& ally) { return ally->is_healer(); }), 1);
    for (const Ship* ship : group) {
        EXPECT_LT(distance(ship->position(), raids().entry_pos()), 200) << ship->display_name;
        // The speed without tailwind, times 3.5, has to be the speed now, which means that the
        // tailwind in the arena is 3.5.
        EXPECT_EQ(ship->max_speed(), 3.5 * ship->max_speed() / ship->tailwind) << ship->display_name;
    }
    EXPECT_GT(raids().wait, 9) << "the countdown begins when the screen is clear";
    EXPECT_EQ(raids().member_name(ship()), "Capsuleer (you)");
    EXPECT_EQ(raids().member_name(*raids().allies[1]), RaidData::WINGMAN_NAMES[1]);
}

TEST_F(RaidTest, MoneyThatIsSpentOnTheWayHiresNobody) {
    raids().enter("brood");
    // The raid was affordable when it was asked for. The money is gone before the screen is dark,
    // so the cost has to be checked again there, or the account would fall below zero.
    game().account.pay(game().account.credits, "A license");
    run_for(2);
    EXPECT_EQ(raids().active, "");
    EXPECT_EQ(game().account.credits, 0);
    EXPECT_THAT(last_message(), StartsWith("Hiring 3 wingmen costs"));
}

TEST_F(RaidTest, WhoHasNoRoomWaitsWhereTheyAre) {
    std::vector<int> ids;
    for (int i = 0; i < 5; ++i) ids.push_back(join("Pilot", 200 + 10 * i));
    // The raid takes four ships: the player and the first three pilots. The last two stay outside,
    // and no wingmen are hired.
    enter("brood");
    EXPECT_TRUE(raids().allies.empty());
    EXPECT_EQ(raids().members().size(), 4);
    const Vec3 left = pilot(ids[4]).position();
    run_for(5);
    // This pilot keeps the order to follow, but must not try to reach the player in the distant
    // arena.
    EXPECT_LT(distance(pilot(ids[4]).position(), left), 300) << "it would have set out after the player";
    EXPECT_EQ(record(ids[4]).mode, FleetMode::FOLLOW);
    // Those who were taken along hold their place for the time of the raid, and get their own
    // order back when it ends.
    EXPECT_EQ(record(ids[2]).mode, FleetMode::HOLD);
    leave();
    for (const int id : ids) {
        EXPECT_LT(distance(pilot(id).position(), ship().position()), 1000);
        EXPECT_EQ(record(id).mode, FleetMode::FOLLOW);
    }
}

// ---- the way home

TEST_F(RaidTest, WhoeverCameAlongGoesBackToTheirPlaceAndOrder) {
    const int miner = join("Miner", 8000, "wren", {"miner_1"}), hauler = join("Hauler", 16000);
    game().fleet->set_mode(miner, FleetMode::MINE);
    game().fleet->set_mode(hauler, FleetMode::ASSIST);
    // The places are noted before the first raid, and every case is measured against them. The two
    // pilots start far from the player, so being put down beside the player would not pass.
    const Vec3 own = ship().position(), rock = pilot(miner).position(), berth = pilot(hauler).position();
    const struct {
        const char* how;
        std::function<void()> ends;
    } cases[] = {
        {"left", [&] { leave(); }},
        {"fled", [&] { ship().set_position(raids().center + Vec3(0, 0, Raids::ARENA_LEAVE + 100)); }},
        {"closed", [&] { game().save(), restart(); }},
        {"lost", [&] { ship().take_damage({1e9}); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.how);
        // The player and the hauler are put back by hand for each case. The miner is not, so it
        // has to return to its rock each time.
        ship().set_position(own);
        pilot(hauler).set_position(berth);
        enter("brood");
        EXPECT_TRUE(raids().is_member(&pilot(miner)));
        c.ends();
        step();
        EXPECT_EQ(raids().active, "");
        EXPECT_LT(distance(pilot(miner).position(), rock), 10);
        EXPECT_LT(distance(pilot(hauler).position(), berth), 10);
        EXPECT_EQ(record(miner).mode, FleetMode::MINE);
        EXPECT_EQ(record(hauler).mode, FleetMode::ASSIST);
    }
}

TEST_F(RaidTest, WhoLosesTheShipInARaidWakesAtHomeWithTheirOrder) {
    const int miner = join("Miner", 8000, "wren", {"miner_1"});
    game().fleet->set_mode(miner, FleetMode::MINE);
    enter("brood");
    // The pilot is on hold in the raid when the ship is lost. What must survive is the order from
    // before, and not the hold.
    pilot(miner).take_damage({1e9});
    step();
    leave();
    EXPECT_TRUE(record(miner).docked);
    EXPECT_EQ(record(miner).mode, FleetMode::MINE);
}

TEST_F(RaidTest, WhoUndocksAnewMeanwhileStaysThere) {
    const int id = join("Pilot", 20000);
    // The distance to the station tells the two outcomes apart: a pilot who has just undocked is
    // within 1000 of it, while the place from before the raid lies 20,000 from the player.
    const auto away = [&] { return pilot(id).surface_distance_to(*game().star_system.first(ObjectKind::STATION)); };
    const struct {
        const char* how;
        std::function<void()> ends;
    } cases[] = {
        {"left", [&] { leave(); }},
        {"closed", [&] { game().save(), restart(); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.how);
        pilot(id).set_position(ship().position() + Vec3(20000, 0, 0));
        enter("brood");
        pilot(id).take_damage({1e9});
        step();
        // The pilot has lost the ship in the raid and sets out again while the raid still runs.
        // From then on the place noted at the entry is out of date, and the end of the raid must
        // not move the pilot there.
        game().fleet->undock(id);
        EXPECT_LT(away(), 1000);
        c.ends();
        EXPECT_LT(away(), 1000);
    }
}

// ---- what it pays

TEST_F(RaidTest, EachRaidPaysAndLeavesItsCache) {
    for (const RaidDef& raid : RaidData::RAIDS) {
        SCOPED_TRACE(raid.id);
        const std::string id(raid.id);
        const Vec3 from = ship().position();
        enter(id);
        // Noted after the entry, so the hiring cost does not count.
        const long long before = game().account.credits;
        // With the experience cleared, the one entry found below can only come from this win: a
        // tenth of the reward, for a single license.
        game().licenses.experience.clear();
        win_raid();
        EXPECT_EQ(game().account.credits, before + raid.reward);
        EXPECT_THAT(game().licenses.experience, testing::ElementsAre(testing::Pair(testing::_, raid.reward / 10)));
        // The test pilot starts with one clear of each raid, and this win is the second.
        EXPECT_EQ(raids().cleared[id], 2);

        const SpaceObject* cache = game().star_system.find(strf("%s Raid Cache", raid.name), ObjectKind::WRECK);
        ASSERT_TRUE(cache);
        EXPECT_EQ(game().ship_orders.selected, cache);
        const ItemCounts& loot = cache->as<Wreck>()->loot;
        std::map<Rarity, int> rares;
        for (const auto& [item, count] : loot) {
            const ModuleDef* module = GameData::MODULES.find(item);
            rares[GameData::rarity(item)] += static_cast<int>(count);
            // Only modules with a rarity are bound to the raid's faction. Trophies and materials
            // are not, and a raid without a faction may drop modules of any.
            const bool rare = module && module->rarity != Rarity::NONE;
            EXPECT_TRUE(!rare || raid.faction.empty() || module->loot_faction == raid.faction) << item;
        }
        EXPECT_EQ(rares[Rarity::FACTION], raid.faction_rares);
        EXPECT_EQ(rares[Rarity::OFFICER], raid.officer_rares);
        // A raid of level 8 leaves 20 + 4 * 8 = 52.
        EXPECT_EQ(loot.get("salvaged_alloy"), 20 + 4 * raid.level);
        for (const std::string_view trophy : raid.loot) EXPECT_GE(loot.get(trophy), 1) << trophy;

        // Being at the portal is enough to leave; no order has to be given.
        ship().set_position(raids().exit_portal->position());
        ASSERT_TRUE(run_until([&] { return raids().active.empty() && !game().busy(); }, 10));
        EXPECT_EQ(last_message(), strf("You leave %s through the exit conduit.", raid.name));
        EXPECT_LT(distance(ship().position(), from), 1);
    }
}

TEST_F(RaidTest, TheFastestClearAndTheLastOfTheThreeAreRemembered) {
    // Two of the three are already cleared and this raid is not, so its first win completes them.
    raids().cleared = {{"vault", 1}, {"choir", 1}};
    const auto clear_in = [&](double seconds) {
        forget_messages();
        enter("brood");
        // The clock moves on without any frames being played. Those of the entry and the win add a
        // little, hence the tolerance of 5 seconds.
        Clock::advance(seconds);
        win_raid();
        leave();
    };
    clear_in(100);
    const double record = raids().best["brood"];
    EXPECT_NEAR(record, 100, 5);
    EXPECT_TRUE(was_told("All three raids cleared: the Siege of the Sunforge is open."));
    clear_in(200);
    // The slower second run must not replace the record, and the faster third one must.
    EXPECT_EQ(raids().best["brood"], record);
    // The announcement belongs to the first time that all three are cleared and is not repeated.
    EXPECT_FALSE(was_told("All three raids cleared"));
    clear_in(50);
    EXPECT_NEAR(raids().best["brood"], 50, 5);
    // The fraction is dropped: 247.9 seconds are 4 minutes and 7 seconds. Minutes go on past 60,
    // without hours.
    EXPECT_EQ(Raids::fmt_time(247.9), "4:07");
    EXPECT_EQ(Raids::fmt_time(6000), "100:00");
}

TEST_F(RaidTest, WhoFliesTooFarLeavesTheRaidAndKeepsWhatWasWon) {
    enter("brood");
    win_raid();
    const Vec3 outside = raids().center + Vec3(0, 0, Raids::ARENA_LEAVE + 100);
    ship().set_position(outside);
    step();
    // After the win, flying out is no failure, and the player stays out there instead of being
    // taken back to where the raid was entered.
    EXPECT_EQ(last_message(), "You leave Brood Crucible.");
    EXPECT_EQ(raids().active, "");
    EXPECT_LT(distance(ship().position(), outside), 100);
    EXPECT_EQ(raids().cleared["brood"], 2);

    enter("brood");
    // The same flight before the win fails the raid.
    ship().set_position(outside);
    step();
    EXPECT_EQ(last_message(), "Raid failed: you left the arena. Brood Crucible will be waiting.");
}

TEST_F(RaidTest, NobodyComesBackToAnArenaThatIsGone) {
    Pilot& far = *game().fleet->add_pilot({.name = "Far"});
    far.system = "Calder";
    // The ids are copied first, because switching changes who the game's pilot is.
    const int first = game().pilot.id, other = far.id;
    const Vec3 before = ship().position();
    enter("brood");
    game().fleet->switch_to(other);
    EXPECT_EQ(game().pilot.system, "Calder");
    EXPECT_EQ(raids().active, "");
    game().fleet->switch_to(first);
    EXPECT_EQ(game().pilot.system, "Halcyon");
    // The first pilot's ship was in the arena at the switch. It has to be stored at the place it
    // entered from, or it would return to empty space.
    EXPECT_LT(distance(ship().position(), before), 10);
}

TEST_F(RaidTest, WhoLeavesTheSystemSendsTheFleetBackFirst) {
    const int id = join("Pilot");
    const Vec3 before = ship().position();
    enter("brood");
    // The system is changed directly, without the usual journey, so the raid itself has to notice
    // it and send the fleet back before the ships' places are stored.
    game().star_system.enter("Calder");
    EXPECT_TRUE(was_told("Raid failed: you left the system."));
    // The stored place counts here, since the pilot was left behind in the old system.
    EXPECT_LT(distance(record(id).place.value(), before), 1000);
    EXPECT_EQ(record(id).mode, FleetMode::FOLLOW);
}

TEST_F(RaidTest, TheSecondHiredWingmanBringsRepairs) {
    for (const int hired : {1, 2}) {
        raids().set_hire("brood", hired);
        enter("brood");
        // One wingman gives no healer, two give one.
        EXPECT_EQ(std::ranges::count_if(raids().allies, [](const auto& ally) { return ally->is_healer(); }), hired - 1);
        leave();
    }
}

// ---- the save

TEST_F(RaidTest, ProgressOutlivesTheProgramAndARaidDoesNot) {
    raids().cleared = {{"brood", 3}};
    raids().best = {{"brood", 120.5}};
    raids().set_hire("brood", 2);
    raids().follow_calls(true);
    const int id = join("Pilot");
    // Moved away from the start, so that coming back to a default place would not pass.
    ship().set_position(ship().position() + Vec3(0, 5000, 0));
    const Vec3 before = ship().position();
    enter("brood");
    // Saved in the middle of the raid: the file has to hold the place and the orders from before
    // the entry, and not the arena and the hold.
    game().save();
    EXPECT_EQ(game().save_file.quit_question(),
              "You are in a raid: its hired wingmen, its loot and what happened since your last save, less than a "
              "minute ago, will be lost.");
    restart();
    EXPECT_EQ(raids().active, "");
    EXPECT_EQ(raids().cleared["brood"], 3);
    EXPECT_EQ(raids().best["brood"], 120.5);
    EXPECT_EQ(raids().hire_count("brood"), 2);
    EXPECT_TRUE(raids().auto_self);
    EXPECT_EQ(record(id).mode, FleetMode::FOLLOW);
    EXPECT_LT(distance(ship().position(), before), 10);
}

TEST_F(RaidTest, DamagedProgressCountsAsFarAsItCanBeTrue) {
    const struct {
        const char *saved, *kept;
    } cases[] = {
        {R"({"cleared": {"brood": -3, "sun": 2, "vault": "x"}})", R"({"cleared": {"brood": 0, "vault": 0}})"},
        {R"({"cleared": {"brood": 1e30}, "hire": {"brood": 99}})",
         R"({"cleared": {"brood": 1000000}, "hire": {"brood": 4}})"},
        {R"({"best": {"brood": -1, "vault": 0, "choir": "1", "hollow_sun": 60.5}})",
         R"({"best": {"hollow_sun": 60.5}})"},
        {R"({"cleared": [1], "best": 7, "hire": null, "auto": "yes", "alt_modes": {"x": 1, "2": "dance"}})", "{}"},
        {"null", "{}"},
    };
    // All cases are loaded into the same raids, so each load also has to clear what the one before
    // it left: the record of 60.5 is gone in the next case.
    for (const auto& c : cases) {
        // Counts become 0 if they are negative or no number, and stop at 1,000,000. Hired wingmen
        // stop at what the raid can take, records that are not above zero are dropped, and so are
        // unknown raids. A part of the wrong type falls back to its default without harming the
        // others.
        raids().from_save(Json::parse(c.saved));
        Json expected{{"cleared", Json::object()},
                      {"best", Json::object()},
                      {"hire", Json::object()},
                      {"auto", false},
                      {"alt_modes", Json::object()}};
        // This replaces whole top-level entries, so a case lists only the parts that differ from
        // an empty progress.
        expected.update(Json::parse(c.kept));
        EXPECT_EQ(raids().to_save(), expected) << c.saved;
    }
}

} // namespace kt
