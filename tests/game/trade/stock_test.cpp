/*
 * Checks how much a station's shelf holds, how buying empties it, how it grows back and what a
 * save keeps of it. The tests set a level, move the clock and then read the shelf again. No frame
 * is run between those steps, so a level has to follow from the clock alone.
 */
#include "game/trade/stock.h"

#include <nlohmann/json.hpp>

#include "game/account.h"
#include "game/pilot.h"
#include "game/trade.h"
#include "game/travel.h"
#include "tests/game/game_test.h"
#include "tests/game/own_structure.h"

namespace kt {

TEST(Stock, ShelvesHoldLessOfWhatIsDear) {
    const struct {
        const char* id;
        long long least, most;
    } cases[] = {
        {"miner_1", 7, 19},          {"strip_miner", 4, 10}, {"siege_1", 2, 2},
        {"drone_light_1", 9, 24},    {"finch", 3, 8},        {"ferry_capital", 1, 2},
        {"slug_iron", 12000, 32000}, {"outpost_kit", 2, 5},  {"Ferrite", Stock::UNLIMITED, Stock::UNLIMITED},
    };
    // The set is sorted, so its first and last entries are the smallest and largest capacity over
    // all stations. Stations must differ only where the range is open and its top is above 2:
    // ferry_capital may hold 1 or 2, but the same everywhere.
    for (const auto& c : cases) {
        std::set<long long> seen;
        for (const SystemDef& system : GameData::SYSTEMS)
            for (const std::string_view station : system.stations) seen.insert(Stock::capacity(station, c.id));
        EXPECT_GE(*seen.begin(), c.least) << c.id;
        EXPECT_LE(*seen.rbegin(), c.most) << c.id;
        EXPECT_EQ(seen.size() > 1, c.least < c.most && c.most > 2) << c.id << ": stations differ";
    }
    EXPECT_EQ(Stock::capacity("Meridian Trade Hub", "slug_iron"), 20301) << "saves rely on it";
}

TEST_F(GameTest, AnEmptyShelfRefillsInThreeHours) {
    SpaceGame& g = game();
    const Stock& stock = *g.stock;
    const long long full = stock.left("miner_1");
    // The loop below ends only when the shelf is empty, so the money must last: 19 beams at 1,500
    // CR come to 28,500.
    g.account.credits = 1'000'000;
    while (stock.left("miner_1") > 0) g.trade.buy_module("miner_1");
    const long long paid = g.account.credits;
    g.trade.buy_module("miner_1");
    EXPECT_THAT(last_message(), StartsWith("Mining Beam I is out of stock here. Next one in about "));
    EXPECT_EQ(g.account.credits, paid);

    Clock::advance(stock.restock_in("miner_1"));
    EXPECT_EQ(stock.left("miner_1"), 1);
    EXPECT_EQ(stock.label("miner_1"), "1 in stock");
    // Half the time one unit takes. The purchase then finds the single unit on the shelf, and the
    // half already grown must count towards the next, which leaves about 0.5 of the interval to
    // wait.
    Clock::advance(Stock::RESTOCK_TIME / static_cast<double>(full) / 2);
    g.trade.buy_module("miner_1");
    EXPECT_LT(stock.restock_in("miner_1"), Stock::RESTOCK_TIME / static_cast<double>(full) * 0.51)
        << "what had grown back of the next one stays";

    restart(); // the game was closed for the rest of the time
    // Asked through game() again, because g and stock refer to the game before the restart.
    EXPECT_EQ(game().stock->left("miner_1"), 0);
    Clock::advance(Stock::RESTOCK_TIME);
    EXPECT_EQ(game().stock->left("miner_1"), full);
    EXPECT_TRUE(game().stock->to_save()["shelves"].empty()) << "full shelves aren't saved";
}

TEST_F(GameTest, TheNearestOtherShelfIsFound) {
    const Stock& stock = *game().stock;
    const StationKey seller = stock.nearest("rail_1");
    EXPECT_NE(station_of(seller), game().pilot.station);
    EXPECT_GT(stock.left("rail_1", station_of(seller)), 0);
    const std::string_view region = GameData::system_region(system_of(stock.nearest("cap_rail_1")));
    EXPECT_NE(region, GameData::system_region(game().pilot.system)) << "which doesn't sell it";
}

TEST_F(GameTest, OnlyNpcStationsRunShort) {
    SpaceGame& g = game();
    Stock& stock = *g.stock;
    stock.set_level("slug_iron", 400);
    EXPECT_EQ(stock.refusal("slug_iron", 1000).text, "Only 400 Iron Slug left in stock here.");
    // Only docked_at is swapped, and the old station is kept to be put back. At the player's own
    // structure nothing is refused, and take must leave the NPC shelf at 400.
    const Ref<SpaceObject> station = std::exchange(g.travel.docked_at, own_structure(g, "outpost"));
    EXPECT_FALSE(stock.refusal("slug_iron", 1000));
    EXPECT_EQ(stock.label("slug_iron"), "");
    stock.take("slug_iron", 1000);
    g.travel.docked_at = station;
    EXPECT_EQ(stock.left("slug_iron"), 400);
    stock.refill("slug_iron");
    EXPECT_EQ(stock.left("slug_iron"), Stock::capacity(g.pilot.station, "slug_iron"));
}

TEST_F(GameTest, DamagedShelvesAreFull) {
    Stock& stock = *game().stock;
    const std::string& here = game().pilot.station;
    for (const Json& saved : {Json(), Json::array({1}), Json{{"shelves", 5}}, Json{{"shelves", {{here, {1, 2}}}}},
                              Json{{"shelves", {{here, {{"miner_1", {0}}, {"Ferrite", {0, 1.8e9}}}}}}}}) {
        // Emptied first, so that a load which left the old level standing would show up as 0.
        stock.set_level("miner_1", 0);
        stock.from_save(saved);
        EXPECT_GT(stock.left("miner_1"), 1) << saved;
        EXPECT_EQ(stock.left("Ferrite"), Stock::UNLIMITED);
    }
    // A well-formed entry holds a count and the time it was counted. A count below zero is read as
    // an empty shelf, not as a damaged one.
    stock.from_save({{"shelves", {{here, {{"miner_1", {-5, Clock::unix_time()}}}}}}});
    EXPECT_EQ(stock.left("miner_1"), 0);
}

TEST_F(GameTest, AClockThatIsSetBackEmptiesNoShelf) {
    game().stock->set_level("miner_1", 2);
    game().save();
    Clock::advance(-30 * 86400.0);
    EXPECT_EQ(game().stock->left("miner_1"), 2);
    restart(); // with a save from the future
    EXPECT_EQ(game().stock->left("miner_1"), 2);
    // Counted from the clock as it is now. Waiting for the saved time to come round again would
    // take 30 days more.
    Clock::advance(Stock::RESTOCK_TIME);
    EXPECT_EQ(game().stock->left("miner_1"), Stock::capacity(game().pilot.station, "miner_1"));
}

} // namespace kt
