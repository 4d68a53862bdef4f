#include <fstream>
#include <nlohmann/json.hpp>

#include "game/account.h"
#include "game/charges.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/raids/raids.h"
#include "game/save_file.h"
#include "game/ships.h"
#include "game/sites/poi.h"
#include "game/sites/site_beacon.h"
#include "game/sites/site_manager.h"
#include "game/structures.h"
#include "game/trade/stock.h"
#include "game/travel.h"
#include "tests/game/game_test.h"

namespace kt {

// A save with something in every record, and what happens to files on old disks.
class SaveDamageTest : public GameTest {
protected:
    const Path file = user_file("kestrune_save.json"), kept = file.string() + ".damaged1";
    std::string whole;
    Random random{1};

    SaveDamageTest() {
        SpaceGame& g = game();
        g.flown().cargo_ore = {{"Ferrite", 12}};
        g.flown().cargo_items = {{"outpost_kit", 1}};
        g.licenses.experience = {{"frontier", 12.5}};
        g.structures.records = {
            {.uid = 1, .type = "citadel", .system = "Halcyon", .name = "Home", .position = {1, 2, 3}}};
        g.industry.jobs = {{.uid = 1, .blueprint = "bp_miner_1", .end = 2e9, .place = "Home", .system = "Halcyon"}};
        g.ships.weapon_groups[1][0] = {1, "pulse_laser_1"};
        g.charges.load("slug_iron");
        g.licenses.grant_all();
        OwnedShip& ferry = g.ships.add("ferry_capital");
        g.ships.add("finch").bay = ferry.uid;
        ferry.flight.resize(2);
        ferry.flight[1] = {.uid = g.ships.next_uid++, .type = "finch", .drones = {{"drone_light_1", 1}}};
        g.travel.set_destination("Calder");
        g.poi->used["Halcyon|0"] = 1;
        g.poi->found = {"Halcyon|0", "Aster|1"};
        for (; !g.missions->accept_refusal(); Clock::advance(1800))
            for (const Mission& offer : g.missions->offers_here())
                if (offer.target_sys == "Halcyon" || g.missions->active.size() > 1) g.missions->accept(offer);
        g.raids->cleared = {{"brood", 2}, {"choir", 1}};
        g.raids->best = {{"brood", 130.5}};
        g.raids->set_hire("vault", 2);
        g.account.receive(45, "Pocket money");
        g.stock->take("miner_1", 1);
        g.save();
        g.save_file.finish();
        whole = *read_file(file);
    }
    void put(std::string_view content) {
        std::ofstream(file, std::ios::binary) << content;
        remove_file(file.string() + ".before"); // no way back
    }

    // A few wrong bytes, or one value in place of another.
    std::string damaged() {
        if (random.chance(0.3)) {
            std::string text = whole;
            for (int i = random.whole(1, 4); i > 0; --i) random.pick(text) = static_cast<char>(random.bits());
            return text;
        }
        static const Json ODD = Json::parse(R"([null, true, -1, 0, 7, 1e300, -1e300, 9223372036854775807, 0.5, "", "x",
            "finch", "Halcyon", [], {}, [[]], [1, 2, 3], {"x": 1}, {"finch": -5, "Ferrite": 1e30}])");
        Json save = Json::parse(whole);
        std::vector<Json*> values;
        const std::function<void(Json&)> collect = [&](Json& from) {
            for (Json& value : from) {
                values.push_back(&value);
                if (value.is_structured()) collect(value);
            }
        };
        collect(save);
        *random.pick(values) = random.pick(ODD);
        return save.dump();
    }
    // What could not be read must still be there.
    void expect_kept(const std::string& content, bool loaded) {
        EXPECT_EQ(read_file(kept).value_or(""), loaded ? "" : content);
        remove_file(kept);
    }
};

TEST_F(SaveDamageTest, NoDamageEndsTheGameOrIsOverwritten) {
    struct Nobody : Capsuleers { // or each load would make all pilots anew
        using Capsuleers::Capsuleers;
        void from_save(const Json&) override {}
    };
    game().capsuleers = &game().add<Nobody>(game());
    const int size = static_cast<int>(whole.size());
    for (int place = 0; place < 20; ++place)
        for (int length = size * place / 20, end = length + 25; length < end; ++length) {
            const std::string cut = whole.substr(0, length);
            put(cut);
            EXPECT_FALSE(game().save_file.read()) << length;
            expect_kept(cut, false);
        }
    int loaded = 0;
    for (int i = 0; i < 2000; ++i) {
        const std::string content = damaged();
        put(content);
        const bool usable = game().save_file.read();
        expect_kept(content, usable);
        loaded += usable;
    }
    EXPECT_GT(loaded, 1000) << "most damage is a wrong value, not a broken file";
}

TEST_F(SaveDamageTest, TheGameStartsAndPlaysWithAnySave) {
    for (int i = 0; i < 50; ++i) {
        close();
        const std::string content = damaged();
        put(content);
        start();
        expect_kept(content, !file_exists(kept));
        ASSERT_TRUE(ok(game().player)) << content;
        std::vector<int> ships;
        for (const auto& ship : game().ships) ships.push_back(ship->uid);
        for (const int uid : ships) game().ships.board(uid);
        undock();
        run_for(1);
        for (const Mission& mission : std::vector(game().missions->active))
            if (SpaceObject* beacon = game().missions->beacon_of(mission.uid)) {
                put_near(*beacon, 1000);
                run_for(0.6);
            }
        for (const SiteManager::Site& site : std::vector(game().sites->site_list(game().pilot.system)))
            if (SpaceObject* beacon = game().sites->beacon_of(*site)) {
                put_near(*beacon, 500);
                run_for(0.6); // its next wave comes, or it is beaten
                break;
            }
        dock();
    }
}

} // namespace kt
