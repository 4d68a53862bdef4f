/*
 * Checks the ship table row by row for what the rest of the game counts on: unique ids and names,
 * stats within bounds, one place in the ship trees, and sensible bonuses, hangars and models. Most
 * tests walk player_hulls(), which leaves out rows marked npc, then ask GameData for a hull's
 * size, category or line to choose the rule it must meet. The checks use EXPECT macros, so a run
 * goes on past a bad row and reports the others too. Sets and maps filled along the way are local
 * to one test, so the tests need no order among themselves.
 */
#include <array>
#include <map>
#include <set>

#include <gmock/gmock.h>

#include "data/data.h"

// The player's hulls as a whole. What a rule, a saved file or another table relies on must hold for every row.
namespace kt {

using testing::ElementsAre;
using testing::SizeIs;
using enum HullCategory;

// Hands out pointers into GameData::SHIPS, in the table's order, so each holds only as long as its
// row stays in place. Tests that must cover npc rows too walk SHIPS themselves.
static std::vector<const HullDef*> player_hulls() {
    std::vector<const HullDef*> hulls;
    for (const HullDef& hull : GameData::SHIPS)
        if (!hull.npc) hulls.push_back(&hull);
    return hulls;
}

static double hit_points(const HullDef& hull) { return hull.shield + hull.armor + hull.hull; }

TEST(HullTable, HoldsEveryHullOnceUnderItsOwnName) {
    // insert() gives false in second when the value is already there, so the later of two equal
    // rows is the one reported. Ids and names must be unique among npc rows as well, descriptions
    // only among the player's hulls.
    std::set<std::string_view> ids, names, texts;
    for (const HullDef& hull : GameData::SHIPS) {
        EXPECT_TRUE(ids.insert(hull.id).second) << hull.id;
        EXPECT_TRUE(names.insert(hull.name).second) << hull.name;
    }
    for (const HullDef* hull : player_hulls()) {
        EXPECT_NE(hull->category, OTHER) << hull->id;
        // The pattern has to match the whole name, so a second word, a digit or a hyphen fails.
        EXPECT_THAT(std::string(hull->name), testing::MatchesRegex("[A-Z][a-z]+"));
        EXPECT_TRUE(hull->name.size() >= 2 && hull->name.size() <= 11) << hull->name;
        EXPECT_TRUE(texts.insert(hull->desc).second) << hull->id;
        EXPECT_TRUE(hull->desc.size() >= 31 && hull->desc.size() <= 122) << hull->id << " " << hull->desc.size();
    }

    // Ids and shown names overlap without agreeing: the id longbow is shown as Heron, while the id
    // heron is shown as Capelin. A name on screen therefore can't serve as a key.
    const std::pair<std::string_view, std::string_view> shown_as[] = {
        {"wren", "Settler"},       {"longbow", "Heron"},   {"heron", "Capelin"},
        {"ballista", "Albatross"}, {"behemoth", "Condor"},
    };
    for (const auto& [id, name] : shown_as) EXPECT_EQ(GameData::SHIPS[id].name, name);
}

TEST(HullTable, EveryStatStaysWithinItsGroup) {
    // Goes on counting after sizes 0 to 5, so supercarriers take row 6 and industrial hulls rows 7
    // to 12.
    enum { SUPERCARRIER = 6, INDUSTRIAL_SIZE_0 }; // beside the six hull sizes
    // Both ends belong to the range, so {14, 14} demands exactly 14.
    struct Range {
        double least, most;
    };
    // Rows are picked by position and the leading number only labels them, so a row that is added
    // or moved must keep that numbering in step.
    const struct {
        int id;
        Range price, high, mid, low, speed, inertia, shield, armor, hull, cap, cap_regen, cargo, lock_range, max_locks,
            radius;
    } groups[] = {
        // clang-format off
        {0, {0, 38000}, {2, 3}, {2, 4}, {1, 3}, {28, 50}, {1.5, 2.5}, {380, 900}, {250, 650}, {260, 450},
         {250, 420}, {4, 7.5}, {150, 1600}, {2200, 4800}, {2, 4}, {3.5, 4.5}},
        {1, {42000, 74000}, {3, 5}, {2, 4}, {2, 4}, {23, 31}, {2.8, 3.8}, {700, 1500}, {500, 1150}, {600, 800},
         {450, 720}, {6, 10}, {380, 3200}, {2600, 6000}, {3, 5}, {6, 6.6}},
        {2, {220000, 520000}, {3, 6}, {3, 6}, {2, 6}, {20, 28}, {3.6, 4.8}, {1400, 2800}, {900, 2800}, {1100, 1800},
         {950, 1700}, {10, 16}, {600, 2500}, {4500, 8000}, {5, 7}, {9, 10}},
        {3, {850000, 1150000}, {4, 7}, {3, 7}, {3, 6}, {16.5, 23}, {5, 6.1}, {2800, 5800}, {2200, 5200},
         {2700, 3600}, {1800, 3200}, {17, 28}, {1000, 4000}, {5500, 9000}, {6, 8}, {14, 14}},
        {4, {2400000, 3200000}, {5, 8}, {4, 8}, {4, 7}, {13, 17.5}, {7.6, 8.6}, {6000, 12500}, {5200, 10000},
         {6200, 7200}, {3500, 5600}, {28, 45}, {1800, 6000}, {7000, 11000}, {7, 10}, {20, 20}},
        {5, {8500000, 10500000}, {6, 8}, {5, 8}, {5, 8}, {9, 12}, {12, 13}, {15000, 30000}, {12000, 25000},
         {16000, 17000}, {7500, 11000}, {55, 90}, {4000, 15000}, {8000, 13000}, {8, 9}, {32, 32}},
        {SUPERCARRIER, {23000000, 26000000}, {6, 7}, {6, 8}, {6, 9}, {7.5, 8.5}, {14.5, 16}, {22000, 38000},
         {22000, 38000}, {26000, 30000}, {12000, 15000}, {80, 100}, {6000, 6000}, {11000, 14000}, {9, 10}, {40, 40}},
        {INDUSTRIAL_SIZE_0 + 0, {12000, 30000}, {1, 1}, {2, 3}, {2, 3}, {22, 34}, {2.6, 3.6}, {500, 600},
         {300, 500}, {500, 800}, {300, 320}, {4.5, 5}, {1500, 4000}, {2000, 2000}, {2, 2}, {5, 7}},
        {INDUSTRIAL_SIZE_0 + 1, {35000, 90000}, {1, 1}, {2, 3}, {4, 4}, {16, 26}, {3.5, 5.5}, {900, 1100},
         {600, 800}, {900, 1500}, {400, 450}, {5, 6}, {3000, 12000}, {2000, 2200}, {2, 2}, {7.5, 10}},
        {INDUSTRIAL_SIZE_0 + 2, {110000, 400000}, {1, 3}, {2, 4}, {2, 5}, {12, 30}, {3.5, 8}, {1100, 2600},
         {600, 1800}, {900, 3200}, {600, 1000}, {7, 11}, {5000, 30000}, {2000, 2800}, {2, 3}, {8, 15}},
        {INDUSTRIAL_SIZE_0 + 3, {160000, 1500000}, {1, 3}, {2, 5}, {2, 6}, {9, 20}, {5, 11}, {1600, 5000},
         {900, 4000}, {1000, 9000}, {900, 1500}, {9, 15}, {9000, 90000}, {2000, 3200}, {1, 4}, {10, 22}},
        {INDUSTRIAL_SIZE_0 + 4, {380000, 5000000}, {1, 3}, {3, 6}, {3, 6}, {9, 15}, {6.5, 12}, {3000, 8000},
         {1500, 8000}, {1800, 14000}, {1300, 3200}, {12, 30}, {12000, 140000}, {2000, 4000}, {1, 5}, {12, 26}},
        {INDUSTRIAL_SIZE_0 + 5, {4500000, 30000000}, {1, 4}, {3, 6}, {4, 8}, {6.5, 14}, {9, 14}, {9000, 30000},
         {6000, 28000}, {8000, 40000}, {2500, 7000}, {14, 55}, {30000, 260000}, {2000, 6000}, {1, 6}, {26, 48}},
        // clang-format on
    };
    for (const HullDef* hull : player_hulls()) {
        const int size = GameData::hull_size(hull);
        // Industrial is asked first and wins over flight: an industrial hull of size 4 reads row 7
        // + 4 = 11. Among the others a nonzero flight leads to row 6 whatever the size, and the
        // rest use their size as the row.
        const auto& group = groups[hull->category == INDUSTRIAL ? INDUSTRIAL_SIZE_0 + size
                                   : hull->flight               ? SUPERCARRIER
                                                                : size];
        const auto expect_in = [&](const char* column, double value, Range range) {
            EXPECT_TRUE(value >= range.least && value <= range.most) << hull->id << ": " << column << " " << value;
        };
        expect_in("price", hull->price, group.price);
        expect_in("high", hull->high, group.high);
        expect_in("mid", hull->mid, group.mid);
        expect_in("low", hull->low, group.low);
        expect_in("speed", hull->speed, group.speed);
        expect_in("inertia", hull->inertia, group.inertia);
        expect_in("shield", hull->shield, group.shield);
        expect_in("armor", hull->armor, group.armor);
        expect_in("hull", hull->hull, group.hull);
        expect_in("cap", hull->cap, group.cap);
        expect_in("cap_regen", hull->cap_regen, group.cap_regen);
        expect_in("cargo", hull->cargo, group.cargo);
        expect_in("lock_range", hull->lock_range, group.lock_range);
        expect_in("max_locks", hull->max_locks, group.max_locks);
        expect_in("radius", hull->radius, group.radius);
        // Zero is a multiple of 1000 too, which the free wren needs.
        EXPECT_EQ(hull->price % 1000, 0) << hull->id;
    }
}

// Stasis webs hold a ship the better the heavier the webbing one is, measured against the means of these categories.
TEST(HullTable, EachCategoryIsHeavierThanTheOneBefore) {
    // Starting at 0 asks only for a mass above zero from the first category. Each later one must
    // exceed the last by more than a quarter: after a mean of 4, a mean of 5 fails and 5.1 passes.
    double lighter = 0;
    for (const HullCategory category : {FRIGATES, DESTROYERS, CRUISERS, BATTLECRUISERS, BATTLESHIPS, CAPITALS}) {
        const double mass = GameData::class_mass(text_of(category));
        EXPECT_GT(mass, 1.25 * lighter) << text_of(category);
        lighter = mass;
    }
}

TEST(HullTable, EveryHullStandsInOneTreeBelowItsParent) {
    std::map<std::string_view, int> column; // of the rows read so far
    for (const ShipLineDef& line : GameData::SHIP_LINES) {
        // Starts anew for each line while column lives on across them. A parent must thus come
        // earlier in the same line, and a hull listed in two lines fails at emplace().
        std::set<std::string_view> above;
        for (const ShipTreeRow& row : line.tree) {
            EXPECT_EQ(row.parent.empty(), above.empty()) << row.id << ": only the first row is a root";
            EXPECT_TRUE(above.empty() || above.contains(row.parent)) << row.id;
            // A child may share its parent's column but not have a lower one. The empty check
            // spares the root, which has no parent to look up.
            EXPECT_TRUE(above.empty() || column[row.parent] <= row.column) << row.id;
            EXPECT_TRUE(column.emplace(row.id, row.column).second) << row.id;
            EXPECT_EQ(GameData::hull_size(row.id), row.column) << row.id;
            above.insert(row.id);
        }
        EXPECT_FALSE(line.desc.empty());
    }
    // Equal counts, together with the loop below, show that both sets are the same: no player hull
    // is missing from the trees and no other id stands in them.
    EXPECT_THAT(column, SizeIs(player_hulls().size()));
    for (const HullDef* hull : player_hulls()) EXPECT_TRUE(column.contains(hull->id)) << hull->id;
}

TEST(HullTable, ALargerSizeCostsMoreHoldsMoreAndIsSlower) {
    std::set<std::string_view> quick; // the exceptions: no slower than the smaller hull before them
    for (const ShipLineDef& line : GameData::SHIP_LINES) {
        for (const ShipTreeRow& row : line.tree) {
            // A root has nothing to be compared with, and a child of its parent's size is free to
            // be cheaper or faster.
            if (row.parent.empty() || GameData::hull_size(row.parent) == row.column) continue;
            const HullDef &parent = GameData::SHIPS[row.parent], &hull = GameData::SHIPS[row.id];
            EXPECT_GE(hull.price, parent.price) << hull.id;
            EXPECT_GE(hit_points(hull), hit_points(parent)) << hull.id;
            EXPECT_GE(hull.cap, parent.cap) << hull.id;
            if (hull.speed >= parent.speed) quick.insert(hull.id);
        }
    }
    // The set sorts its ids, so the expected ones must stand in alphabetical order. The match is
    // exact: a hull that stops being an exception fails here just like a new one.
    EXPECT_THAT(quick, ElementsAre("courier", "gale", "harrier", "mammoth", "talon"));
}

TEST(HullTable, LinesKeepTheirCharacter) {
    int solar = 0, armored = 0;
    for (const HullDef* hull : player_hulls()) {
        const auto line = GameData::ship_line(hull->id);
        if (line == "longshot") {
            EXPECT_GT(hull->shield, hull->armor) << hull->id;
        }
        if (line != "solar") continue;
        ++solar;
        armored += hull->armor > hull->shield;
    }
    // Asks for a true majority although the division drops the half: of 7 hulls 4 must have more
    // armor than shield, of 8 hulls 5. With no solar hull at all, 0 > 0 fails as well.
    EXPECT_GT(armored, solar / 2);
}

TEST(HullTable, BonusesAreFewAndHaveWords) {
    for (const HullDef* hull : player_hulls()) {
        EXPECT_TRUE(hull->bonuses.size() >= 1 && hull->bonuses.size() <= 5) << hull->id;
        std::set<Bonus> keys;
        for (const HullBonus& bonus : hull->bonuses) {
            EXPECT_TRUE(keys.insert(bonus.key).second) << hull->id << " " << text_of(bonus.key);
            EXPECT_FALSE(GameData::HULL_BONUS_LABELS[bonus.key].empty()) << hull->id;
            if (bonus.percent > 0) continue;
            // Reached by zero as well as negative percentages, so this exact pair is the one
            // drawback a hull may have. The extra parentheses keep the macro from splitting its
            // arguments at the comma inside the braces.
            EXPECT_EQ(bonus, (HullBonus{Bonus::RAIL_RANGE, -25})) << hull->id;
            // Compares addresses, which works because the loop takes each bonus by reference; a
            // copy would have an address of its own.
            EXPECT_EQ(&bonus, hull->bonuses.end() - 1) << hull->id << ": the price comes last";
        }
    }
}

TEST(HullTable, HangarsBelongToLargeHulls) {
    for (const HullDef* hull : player_hulls()) {
        // Both sides must be true or false together: a hull without bays keeps a negative bay
        // size, one with bays names size 0 or above. Drone bay and bandwidth are tied in a similar
        // way below.
        EXPECT_EQ(hull->ship_bays > 0, hull->bay_size >= 0) << hull->id;
        EXPECT_LE(hull->bay_size, GameData::hull_size(hull)) << hull->id;
        EXPECT_EQ(hull->drone_bay >= 0, hull->bandwidth >= 0) << hull->id;
        EXPECT_TRUE(hull->max_drones >= 5 && hull->max_drones <= 10) << hull->id;
        // A hull with neither flight nor fighters passes by the first half; one with either must
        // be of size 5.
        EXPECT_TRUE((!hull->flight && !hull->fighters) || GameData::hull_size(hull) == 5) << hull->id;
    }
}

// A model that is far longer or shorter than its hull's radius would be hit beside its body.
TEST(HullTable, ModelsFillTheirRadius) {
    for (const HullDef* hull : player_hulls()) {
        if (hull->model.style.empty()) continue;
        const double length = hull->model.len / hull->radius;
        // A ratio of 2 would match the diameter. At radius 14 the bounds allow a model from 22.4
        // to 36.82 long.
        EXPECT_TRUE(length >= 1.6 && length <= 2.63) << hull->id << " " << length;
        EXPECT_TRUE(hull->model.w > 0 && hull->model.w < hull->model.len) << hull->id;
        EXPECT_TRUE(hull->model.h > 0 && hull->model.h < hull->model.len) << hull->id;
    }
}

// Other rules count on these hulls by id.
TEST(HullTable, KnownHullsFitTheirJobs) {
    const struct {
        std::string_view id;
        int high, mid, low;
    } slots[] = {
        {"wren", 2, 2, 2}, // a new pilot's laser and mining beam
        {"monolith", 8, 5, 6}, // hired wings
        {"valerian", 7, 4, 7},
    };
    for (const auto& c : slots) {
        const HullDef& hull = GameData::SHIPS[c.id];
        EXPECT_THAT((std::array{hull.high, hull.mid, hull.low}), ElementsAre(c.high, c.mid, c.low)) << c.id;
    }
    EXPECT_EQ(GameData::SHIPS["wren"].price, 0);
    EXPECT_EQ(GameData::SHIPS["finch"].price, 8000);
    for (const auto id : {"nomad", "specter", "talon", "mule"}) EXPECT_TRUE(GameData::SHIPS.has(id)) << id;
    // A retired id must stay out of the table, yet current_hull() has to turn it into one that is
    // there, so whatever still names the old hull finds a row.
    for (const auto retired : {"locust", "cicada", "roost", "sanctuary"}) {
        EXPECT_FALSE(GameData::SHIPS.has(retired));
        EXPECT_TRUE(GameData::SHIPS.has(GameData::current_hull(retired))) << retired;
    }
}

} // namespace kt
