/*
 * Checks what a market list holds for a given state of the game, without opening a window. A test
 * sets up the game, calls collect for a place and then filters, so a change to the pilot's system
 * or goods needs another collect. Categories lie in one flat sequence, where above is the index of
 * the parent or negative at the top. Filtering also renews the counts that the categories carry.
 */
#include "screen/windows/market_list.h"

#include "game/pilot.h"
#include "game/stores.h"
#include "tests/game/game_test.h"

namespace kt {

using testing::ElementsAre;

// What a market would list in a game that nobody sees.
class MarketListTest : public GameTest {
protected:
    MarketList list;

    std::vector<std::string> top_categories() {
        std::vector<std::string> keys;
        for (const MarketCategory& category : list.categories())
            if (category.above < 0) keys.push_back(category.key);
        return keys;
    }
    std::vector<std::string> found(const MarketFilter& by, std::string_view category = "all") {
        std::vector<std::string> ids;
        for (const MarketEntry* entry : list.filter(game(), by, category)) ids.push_back(entry->id);
        return ids;
    }
};

TEST_F(MarketListTest, ListsWhatThePlaceTradesIn) {
    game().flown().cargo_ore = {{"Ferrite", 1001}};
    list.collect(game(), MarketPlace::VIEW);
    EXPECT_THAT(top_categories(), testing::Not(testing::Contains("own")));
    EXPECT_EQ(found({}, "ore").size(), GameData::ORES.rows().size());
    // An entry listed under two of these nine kinds, or under none, would throw the sum off
    // against "all".
    EXPECT_EQ(found({}, "ship").size() + found({}, "module").size() + found({}, "drone").size() +
                  found({}, "ammo").size() + found({}, "bp").size() + found({}, "kit").size() +
                  found({}, "ore").size() + found({}, "material").size() + found({}, "loot").size(),
              found({}).size());

    list.collect(game(), MarketPlace::STATION);
    EXPECT_THAT(found({}, "own/ore"), ElementsAre("Ferrite"));
    // The price is for the whole stack. At 1.5 CR a unit, 1001 units come to 1501.5, and the entry
    // holds 1501.
    EXPECT_THAT(list.filter(game(), {}, "own/ore")[0]->price, 1501);
    EXPECT_EQ(std::ranges::count(found({}), "Ferrite"), 1) << "the player's own stand apart";

    list.collect(game(), MarketPlace::STRUCTURE);
    EXPECT_THAT(top_categories(), ElementsAre("all", "own"));
    EXPECT_EQ(found({}), found({}, "own"));
}

TEST_F(MarketListTest, ALevelWithOneChildVanishes) {
    for (const RegionDef& region : GameData::REGIONS) {
        for (const SystemDef& system : GameData::SYSTEMS)
            if (system.region == region.id) game().pilot.system = system.id;
        list.collect(game(), MarketPlace::VIEW);
        std::map<std::string, int> children;
        for (const MarketCategory& category : list.categories()) {
            if (category.above >= 0) ++children[list.categories()[category.above].key];
            EXPECT_FALSE(found({}, category.key).empty()) << category.key;
        }
        // A category without children never gets into the map, so leaves pass. Only parents under
        // ship/class/ must have two children or more; other parents may have one.
        for (const auto& [key, count] : children) EXPECT_TRUE(count > 1 || !key.starts_with("ship/class/")) << key;
    }
}

TEST_F(MarketListTest, FiltersWorkTogether) {
    list.collect(game(), MarketPlace::STATION);
    const auto every = [&](const MarketFilter& by, auto test) {
        const std::vector<std::string> ids = found(by);
        // Without this, a filter that finds nothing would pass, as the loop below would have
        // nothing to test.
        EXPECT_FALSE(ids.empty());
        for (const std::string& id : ids) EXPECT_TRUE(test(id)) << id;
    };
    every({.search = " laser HIGH "},
          [](const std::string& id) { return GameData::is_module(id) && GameData::module_slot(id) == Slot::HIGH; });
    every({.tech = 2}, [](const std::string& id) { return id.ends_with("_2"); });
    every({.tech = 3}, [](const std::string& id) { return !GameData::KITS.has(id) && !GameData::ORES.has(id); });
    every({.size = 4}, [](const std::string& id) { return GameData::item_kind(id) != "drone"; });
    every({.fits = true}, [](const std::string& id) { return !GameData::SHIPS.has(id); });
    EXPECT_TRUE(found({.least = 4, .most = 1}).empty());

    const auto dear = list.filter(game(), {.least = 4, .sort = 2}, "module");
    EXPECT_TRUE(std::ranges::is_sorted(dear, {}, &MarketEntry::price));
    EXPECT_GE(dear.front()->price, 1'000'000);
    // The counts come from the filter call just above, so no other may stand between. It asked for
    // "module" only, yet "ore" is recounted too and drops to 0.
    EXPECT_EQ(list.categories()[list.find("module")].count, std::ssize(dear)) << "counts follow the filter";
    EXPECT_EQ(list.categories()[list.find("ore")].count, 0);

    game().stores.hangar() = {{"siege_1", 1}}; // which no frigate takes
    list.collect(game(), MarketPlace::STATION);
    EXPECT_THAT(found({.fits = true}, "own/hangar"), ElementsAre("siege_1")) << "it can be sold";
}

} // namespace kt
