#include <nlohmann/json.hpp>
#include <sys/wait.h>
#include <unistd.h>

#include "game/account.h"
#include "game/charges.h"
#include "game/core/characters.h"
#include "game/core/saved_records.h"
#include "game/fitting/workbench.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/raids/raids.h"
#include "game/save_file.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/trade.h"
#include "game/travel.h"
#include "tests/engine/base/failing_disk.h"
#include "tests/game/game_test.h"

namespace kt {

using testing::ElementsAre;

static const StationKey HUB = "Halcyon|Meridian Trade Hub";

class SaveTest : public GameTest {
protected:
    const Path file = user_file("kestrune_save.json"), before = file.string() + ".before";

    Json saved() const {
        if (SpaceGame::instance) SpaceGame::instance->save_file.finish();
        Json save;
        parse_json(read_file(file).value_or(""), save);
        return save;
    }
    // Starts the game until it has told everything about its save.
    void start_and_hear() {
        start();
        step();
    }
    // The same after a change to the save.
    void start_with(const std::function<void(Json&)>& change) {
        close();
        Json save = saved();
        change(save);
        write_file(file, json_to_text(save));
        start_and_hear();
    }
};

TEST_F(SaveTest, APilotComesBackToEverything) {
    SpaceGame& g = game();
    strangers = true;
    g.capsuleers->generate();
    g.pilot_pending = false;
    g.pilot.who.name = "Ada";
    g.licenses.held = {"prospector:2"};
    g.licenses.experience = {{"frontier", 12.5}};
    g.flown().cargo_ore = {{"Ferrite", 12}};
    g.flown().cargo_items = {{"outpost_kit", 1}};
    g.stores.hangar_at("Calder|Calder Refinery")["miner_1"] = 3;
    const Json citadel{{"uid", 1},       {"type", "citadel"}, {"system", "Calder"},
                       {"name", "Home"}, {"pos", {1, 2, 3}},  {"online_at", 5}};
    g.structures.from_save({{"structures", Json::array({citadel})}});
    OwnedShip& ship = g.ships.add("finch", {"miner_1", ""}, "Calder|Calder Refinery");
    const int ship_uid = ship.uid;
    ship.name = "Nest";
    ship.armor = 0.5;
    ship.flight.resize(2);
    ship.flight[1] = {.uid = g.ships.next_uid++, .type = "finch", .name = "Kid", .hull = 0.25};
    g.charges.load("slug_iron");
    g.travel.set_destination("Calder");
    g.account.receive(45, "Pocket money");
    g.ships.leave();
    const Json before = saved();

    restart();
    const Json after = saved(); // written by the start
    EXPECT_EQ(before.size(), 40u);
    for (const auto& [key, value] : before.items()) EXPECT_EQ(json_at(after, key), value) << key;
    EXPECT_EQ(game().pilot.who.name, "Ada");
    EXPECT_FALSE(game().ships.aboard);
    EXPECT_EQ(game().ships.find(ship_uid)->flight[1].name, "Kid");
    EXPECT_EQ(game().travel.route.back(), "Calder");
    EXPECT_TRUE(list_files(user_folder(), ".whole1").empty()) << "nothing was lost";
}

TEST_F(SaveTest, WhatCannotBeReadIsKept) {
    game().account.credits = 77;
    const std::string good = (game().save(), saved().dump());
    const struct {
        std::string save, copy; // the second of an interrupted save; "": none
        std::string before;
        long long credits;
        const char* told;
    } cases[] = {
        {good.substr(0, good.size() / 2), "", "", 5000,
         "Your saved game could not be read. It is kept as kestrune_save.json.damaged1. A new game begins."},
        {"[1, 2]", "{", "{", 5000,
         "Your saved game could not be read. It is kept as kestrune_save.json.damaged2. A new game begins."},
        {R"({"system": "Nowhere"})", good, "{", 77,
         "Your saved game could not be read. It is kept as kestrune_save.json.damaged3. You go on from its last copy."},
        {"", "{", good, 77,
         "Your saved game could not be read. It is kept as kestrune_save.json.damaged4. You go on from the save before "
         "it."},
    };
    int number = 0;
    for (const auto& c : cases) {
        close();
        write_file(file, c.save);
        if (!c.copy.empty()) write_file(file.string() + ".tmp", c.copy);
        remove_file(before);
        if (!c.before.empty()) write_file(before, c.before);
        start_and_hear();
        EXPECT_EQ(game().account.credits, c.credits);
        EXPECT_TRUE(was_told(c.told)) << c.told;
        EXPECT_EQ(read_file(strf("%s.damaged%d", file.string(), ++number)), c.save);
        EXPECT_EQ(saved()["credits"], c.credits) << "and it saves again";
    }
    // The first save of all was interrupted.
    close();
    remove_file(file);
    write_file(file.string() + ".tmp", good);
    start();
    EXPECT_EQ(game().account.credits, 77);
    // A save that was deleted stays deleted.
    close();
    remove_file(file);
    write_file(before, good);
    start();
    EXPECT_EQ(game().account.credits, 5000);
}

TEST_F(SaveTest, AFailedSaveLeavesTheLastOneAndSaysSoOnce) {
    const Json last = saved();
    {
        const FailingDisk disk(FailingDisk::WRITE);
        game().account.credits = 1;
        game().save();
        EXPECT_FALSE(game().save_file.finish());
        EXPECT_TRUE(was_told("Your game could not be saved"));
        EXPECT_EQ(saved(), last);
        forget_messages();
        game().save();
        game().save_file.finish();
        EXPECT_TRUE(messages().empty());
    }
    game().save();
    EXPECT_EQ(saved()["credits"], 1);
}

TEST_F(SaveTest, WhoQuitsIsToldWhatWouldBeLost) {
    game().save();
    game().account.credits = 1'000'000'000;
    game().licenses.buy("prospector:2");
    EXPECT_EQ(game().save_file.quit_question(), "") << "docked, all is saved";
    EXPECT_THAT(saved()["licenses"], testing::Contains("prospector:2"));
    undock();
    run_for(minutes(6), 1);
    EXPECT_EQ(game().save_file.quit_question(),
              "You are in space: what happened since your last save, 6 minutes ago, will be lost.");
    const FailingDisk disk(FailingDisk::WRITE);
    game().save();
    EXPECT_THAT(game().save_file.quit_question(), StartsWith("Your game could not be saved"));
}

TEST_F(SaveTest, ASaveThatMayNotBeReadEndsTheProgram) {
    game().account.credits = 77;
    game().save();
    close();
    const auto content = read_file(file);
    {
        const FailingDisk disk(FailingDisk::READ_ACCESS);
        start();
    }
    game().save();
    EXPECT_EQ(app().run(), 1);
    close();
    EXPECT_EQ(read_file(file), content);
    EXPECT_TRUE(list_files(user_folder(), ".damaged1").empty());
}

TEST_F(SaveTest, ATourLeavesThePlayersSaveAlone) {
    game().account.credits = 77;
    game().save();
    close();
    const auto content = read_file(file);
    start({"--autotest"});
    EXPECT_EQ(game().account.credits, 77);
    game().stores.add(Store::HOLD, "Ferrite", 10);
    game().trade.sell_all_ore();
    EXPECT_GT(game().account.credits, 77);
    close();
    EXPECT_EQ(read_file(file), content);
}

TEST_F(SaveTest, ASystemThatIsNotOnTheMapIsNoDamage) {
    start_with([](Json& save) {
        save["system"] = "Far Away";
        save["docked"] = false;
        save["credits"] = 77;
    });
    EXPECT_EQ(game().account.credits, 77);
    EXPECT_EQ(game().travel.docked_at->display_name, "Meridian Trade Hub");
    EXPECT_TRUE(was_told("The system where you were isn't on the map of this version. You wake up at home."));
}

TEST_F(SaveTest, WhatAnotherVersionKnowsIsKept) {
    std::string content;
    start_with([&](Json& save) {
        save["crew"] = {"Bo", "Cy"};
        save["ships"].push_back({{"uid", 9}, {"type", "hull_of_tomorrow"}});
        content = json_to_text(save);
    });
    EXPECT_TRUE(was_told("Your saved game has things in it that this version of the game doesn't know. It is kept as "
                         "kestrune_save.json.whole1."));
    game().save_file.finish();
    EXPECT_EQ(read_file(file.string() + ".whole1"), content);
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(saved()["crew"], Json({"Bo", "Cy"}));
        restart();
    }
    EXPECT_TRUE(list_files(user_folder(), ".whole2").empty()) << "once";
}

// At each call by which a save reaches the disk.
TEST_F(SaveTest, AKilledProgramLosesNothingThatWasSaved) {
    game().save();
    game().save_file.finish();
    int call = 0, status = 1;
    while (status != 0 && call < 100) { // until a save comes to its end
        ++call;
        const long long saved = game().account.credits;
        const pid_t program = fork();
        if (program == 0) {
            alarm(20); // a lock that another thread held just now is never given back here
            FailingDisk::kill_program_before(call);
            game().account.receive(1, "Tip");
            game().save();
            game().save_file.finish();
            _exit(0);
        }
        waitpid(program, &status, 0);
        ASSERT_TRUE(game().save_file.read()) << call;
        ASSERT_GE(game().account.credits, saved) << call;
    }
    EXPECT_TRUE(status == 0 && call > 5) << call;
    EXPECT_TRUE(list_files(user_folder(), ".damaged1").empty());
}

TEST_F(SaveTest, DamagedNumbersAndNamesAreMended) {
    start_with([](Json& save) {
        save["home_system"] = "Nowhere";
        save["destination"] = "Nowhere";
        save["credits"] = 1e300;
        const Json home{{"uid", 4}, {"type", "outpost"}, {"system", "Calder"}, {"pos", {1, 2, 3}}};
        Json unnumbered = home;
        unnumbered.erase("uid");
        save["structures"] = {home, unnumbered, home};
        save["next_ship_uid"] = -5;
        save["cargo_ore"] = {{"Ferrite", -1000000}, {"miner_1", 2}, {"Cobaltine", 0}};
        save["hangars"] = {{HUB, {{"slug_iron", 1e300}}}, {"Nowhere|Station", {{"rail_1", 1}}}};
        // Two ships of one number, one without, one of nobody's hulls; two haulers that carry each other.
        save["ships"] = Json::parse(R"([{"uid": 1, "type": "wren", "fitting": ["no_module", "miner_1"]},
            {"uid": 1, "type": "locust"}, {"type": "finch"}, {"uid": 8, "type": "npc_swarmling"}, "x",
            {"uid": 5, "type": "ferry_capital", "bay": 6}, {"uid": 6, "type": "ferry_capital", "bay": 5},
            {"uid": 7, "type": "finch", "bay": 99}])");
    });
    SpaceGame& g = game();
    EXPECT_EQ(g.pilot.home_system, "Halcyon");
    EXPECT_EQ(g.pilot.destination, "");
    EXPECT_EQ(g.account.credits, 1000000000000000);
    ASSERT_EQ(g.structures.records.size(), 3);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(g.structures.records[i].uid, 4 + i);
    EXPECT_EQ(g.flown().cargo_ore, ItemCounts());
    EXPECT_EQ(g.stores.hangar(), (ItemCounts{{"slug_iron", MOST_UNITS}, {"rail_1", 1}}));
    EXPECT_EQ(g.flown().cargo_items, (ItemCounts{{"miner_1", 2}})) << "no ore";
    std::string ships;
    for (const auto& ship : g.ships)
        ships += strf("%d %s %s%d, ", ship->uid, ship->type, ship->loc == HUB ? "here " : "", ship->bay);
    EXPECT_EQ(
        ships,
        "1 wren here 0, 8 wasp here 0, 9 finch here 0, 5 ferry_capital here 0, 6 ferry_capital 5, 7 finch here 0, ");
    EXPECT_EQ(g.flown().fitting, Fit({"", "miner_1", "", "", "", ""}));
    EXPECT_EQ(g.ships.next_uid, 10);
}

TEST_F(SaveTest, OldSavesGetWhatTheyLack) {
    start_with([](Json& save) {
        for (const char* key : {"hangars", "licenses", "ammo_v", "pilot"}) save.erase(key);
        save["hull_history"] = {"wren", "mule", "locust"};
        save["hangar"] = {{"rail_1", 1}, {"bp_locust", 3}, {"bp_gone", 1}};
        save["ships"][0].erase("loc");
    });
    SpaceGame& g = game();
    EXPECT_EQ(g.stores.hangars[HUB].get("rail_1"), 1);
    EXPECT_EQ((*g.ships.begin())->loc, HUB);
    EXPECT_THAT(g.licenses.held, ElementsAre("prospector:1", "prospector:2", "swarm:1"));
    EXPECT_EQ(g.stores.count(Store::HOLD, "slug_iron"), 2000) << "a rail gun lies in the hangar";
    EXPECT_TRUE(was_told("Rail drivers now use ammo. You've been issued 2,000 Iron Slugs (cargo hold / hangar)."));
    EXPECT_THAT(g.industry.blueprints, ElementsAre("bp_wasp"));
    EXPECT_TRUE(was_told("Blueprints are now permanent unlocks: 1 blueprint moved out of your hangar into Industry "
                         "{@industry}. 2 spare copies refunded for 134,000 CR."));
    EXPECT_EQ(g.account.credits, 139000);
    restart();
    EXPECT_EQ(game().stores.count(Store::HOLD, "slug_iron"), 2000) << "once";
}

// A manager whose record delivers goods while it is read, as a filled buy order does.
struct Courier : Raids {
    using Raids::Raids;
    void from_save(const Json&) override { game.stores.hangar_at(HUB)["miner_1"] += 5; }
    Json to_save() const override {
        ++writes;
        return nullptr;
    }
    mutable int writes = 0;
};

TEST_F(SaveTest, WhatManagersDeliverWhileLoadingStays) {
    SpaceGame& g = game();
    g.raids = &g.add<Courier>(g);
    ASSERT_TRUE(g.save_file.read());
    EXPECT_EQ(g.stores.hangar().get("miner_1"), 6);
}

TEST_F(SaveTest, OneActionIsSavedOnce) {
    SpaceGame& g = game();
    auto& courier = g.add<Courier>(g);
    g.raids = &courier;
    g.industry.unlock("bp_slug_iron");
    g.stores.hangar() = {{"mat_ferrosteel", 1000}, {"mat_cobalt", 1000}};
    const struct {
        const char* action;
        std::function<void()> run;
    } cases[] = {
        {"start", [&] { g.industry.start_job("bp_slug_iron", 1); }},
        {"cancel", [&] { g.industry.cancel_job(1); }},
        {"sell",
         [&] {
             g.trade.sell_stacks(Store::HANGAR, {{"mat_cobalt", 1}, {"mat_cobalt", 1}});
         }},
        {"buy", [&] { g.trade.buy_module("miner_1"); }},
        {"refit",
         [&] {
             const SpaceGame::ActionClaim claim(g);
             Workbench(g).take_out(0);
             Workbench(g).take_out(1);
             g.stores.move(Store::HANGAR, Store::HOLD, {{"miner_1", 1}, {"mat_cobalt", 1}});
             EXPECT_EQ(courier.writes, 0);
         }},
        {"leave the ship", [&] { g.ships.leave(); }},
        {"undock on foot", [&] { g.travel.undock(); }},
    };
    for (const auto& c : cases) {
        courier.writes = 0;
        c.run();
        EXPECT_EQ(courier.writes, 1) << c.action;
    }
}

TEST_F(SaveTest, AGameClosedInTheMiddleOfAnActionSavesNoHalfOfIt) {
    undock();
    const Json last = saved();
    ship().take_damage({1e9});
    run_for(1);
    game().account.credits = 1;
    game().save();
    close();
    EXPECT_EQ(saved(), last);
}

} // namespace kt
