/*
 * Pins what GameData answers about single hulls: successors of retired ids, category and size,
 * bays and flight range, licences and the way up the ship tree. Each test feeds a few chosen ids
 * through one group of lookups and compares the answers with fixed values. Several cases use
 * unknown or empty ids, because callers get a plain fallback for those instead of an error.
 */
#include <gmock/gmock.h>

#include "data/data.h"

using namespace kt;
using testing::ElementsAre;
using testing::IsEmpty;

TEST(Hulls, OldNamesLeadToTheirSuccessors) {
    EXPECT_FALSE(GameData::SHIPS.has("locust"));
    // The two lookups cover different ids: current_hull() replaces the bare locust but leaves
    // bp_cicada alone, and current_item() does the reverse. Ids that are still current come back
    // unchanged from both.
    const struct {
        const char *id, *hull, *item;
    } cases[] = {
        {"locust", "wasp", "locust"},           {"roost", "aviary", "roost"},      {"wren", "wren", "wren"},
        {"bp_cicada", "bp_cicada", "bp_heron"}, {"bp_wren", "bp_wren", "bp_wren"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GameData::current_hull(c.id), c.hull);
        EXPECT_EQ(GameData::current_item(c.id), c.item);
    }
}

TEST(Hulls, ClassAndTreeGiveCategoryAndSize) {
    const struct {
        const char *id, *category;
        int size;
    } cases[] = {
        {"wren", "Frigates", 0},     {"hive_mother", "Battleships", 4},
        {"burrow", "Industrial", 4}, {"ferry_capital", "Industrial", 5},
        {"stampede", "Capitals", 5}, {"no such hull", "Other", 2},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GameData::ship_category(c.id), c.category) << c.id;
        EXPECT_EQ(GameData::hull_size(c.id), c.size) << c.id;
    }
    // The word Capital in a class name doesn't decide: this class belongs with the industrial
    // hulls.
    EXPECT_EQ(GameData::category_of_class("Mining Capital"), HullCategory::INDUSTRIAL);
    EXPECT_THAT(GameData::ships_in_category("Other"), IsEmpty());
    for (const auto id : GameData::ships_in_category("Battleships")) EXPECT_FALSE(GameData::SHIPS[id].npc);
}

TEST(Hulls, CarriersAndFerries) {
    // Ranges are written as base times factor: 6000 * 0.8 = 4800 for the wren, 9000 * 2.3 = 20700
    // for the eyrie, and the bare 6000 for an unknown hull. A bay size of -1 goes with having no
    // bays.
    const struct {
        const char* id;
        int bays, bay_size, flight;
        double range;
        bool stored_in_flight, dreadnought;
    } cases[] = {
        {"wren", 0, -1, 0, 6000 * 0.8, true, false},     {"ferry_capital", 3, 5, 0, 6000 * 1.25, false, false},
        {"eyrie", 0, -1, 5, 9000 * 2.3, false, false},   {"aviary", 0, -1, 0, 6000 * 2.3, false, false},
        {"stampede", 0, -1, 0, 6000 * 2.3, false, true}, {"cutter", 0, -1, 0, 6000 * 0.8, false, false},
        {"no such hull", 0, -1, 0, 6000, false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GameData::ship_bays(c.id), c.bays) << c.id;
        EXPECT_EQ(GameData::ship_bay_size(c.id), c.bay_size) << c.id;
        EXPECT_EQ(GameData::flight_slots(c.id), c.flight) << c.id;
        EXPECT_DOUBLE_EQ(GameData::flight_range(c.id), c.range) << c.id;
        EXPECT_EQ(GameData::flight_ok(c.id), c.stored_in_flight) << c.id;
        EXPECT_EQ(GameData::is_dreadnought(c.id), c.dreadnought) << c.id;
    }
}

TEST(Licences, OnlyTheHullsOwnKeyOpensIt) {
    EXPECT_EQ(GameData::ship_license("wren"), "frontier:0");
    EXPECT_TRUE(GameData::ship_unlocked("wren", {}));
    EXPECT_FALSE(GameData::ship_unlocked("lancer", {}));
    // Keys are matched exactly, so a licence for a higher column doesn't open a hull of a lower
    // one.
    EXPECT_FALSE(GameData::ship_unlocked("lancer", {"frontier:2"}));
    EXPECT_TRUE(GameData::ship_unlocked("lancer", {"frontier:1"}));

    // An empty key means that no licence is needed, so the hull is open to a pilot who owns none.
    EXPECT_EQ(GameData::ship_license("cutter"), "");
    EXPECT_TRUE(GameData::ship_unlocked("cutter", {}));
}

TEST(Licences, KeysAreNamedAndPriced) {
    // The column is read as written, while name and price clamp it to 0 to 5: solar:9 reports
    // column 9 but is named and priced like solar:5, and solar:-1 like a frigate's. Without a
    // colon the whole key is the line and the column is 0.
    const struct {
        const char* key;
        int column;
        const char *line, *name;
        int price;
    } cases[] = {
        {"frontier:2", 2, "frontier", "Frontier Line Cruiser license", 350000},
        {"solar:5", 5, "solar", "Solar Line Capital license", 15000000},
        {"solar:9", 9, "solar", "Solar Line Capital license", 15000000},
        {"solar:-1", -1, "solar", "Solar Line Frigate license", 0},
        {"elsewhere", 0, "elsewhere", "elsewhere Line Frigate license", 0},
        {"", 0, "", " Line Frigate license", 0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GameData::license_col(c.key), c.column) << c.key;
        EXPECT_EQ(GameData::license_line(c.key), c.line) << c.key;
        EXPECT_EQ(GameData::license_name(c.key), c.name);
        EXPECT_EQ(GameData::license_price(c.key), c.price) << c.key;
    }
}

TEST(ShipTree, AncestorsLeadToTheRoot) {
    // The list begins with the hull itself and ends with the root. An empty id gives an empty
    // list, not one holding an empty name.
    EXPECT_THAT(GameData::ship_ancestors("pioneer"),
                ElementsAre("pioneer", "odyssey", "voyager", "wayfarer", "pathfinder", "nomad", "wren"));
    EXPECT_THAT(GameData::ship_ancestors("clipper"), ElementsAre("clipper", "courier", "packhorse", "burro"));
    EXPECT_THAT(GameData::ship_ancestors("cutter"), ElementsAre("cutter"));
    EXPECT_THAT(GameData::ship_ancestors(""), IsEmpty());
}
