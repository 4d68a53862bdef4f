/*
 * Checks what GameData tells about drones: which hulls carry them, how hull and fit change their
 * figures, how far they obey and how they are described. Hulls are given by id, to test the
 * tables, or built on the spot, to test one rule without them. Texts show distances and speeds at
 * ten metres to the unit, so a speed of 70 reads as 700 m/s.
 */
#include <gmock/gmock.h>

#include "data/data.h"

using namespace kt;

TEST(DroneBay, FollowsTheHullThenItsClassThenItsCategory) {
    const struct {
        std::string_view hull;
        double bay, bandwidth;
    } cases[] = {
        {"wren", 10, 10}, {"mule", 50, 25},          {"burro", 0, 0}, {"packhorse", 0, 0},
        {"nosuch", 0, 0}, {"syndicate_scout", 0, 0}, {"", 0, 0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GameData::drone_bay(c.hull), c.bay) << c.hull;
        EXPECT_EQ(GameData::drone_bandwidth(c.hull), c.bandwidth) << c.hull;
    }
    // Each column falls back by itself.
    const HullDef own_bay{.drone_bay = 0, .category = HullCategory::CRUISERS};
    // A bay set to 0 is a value of its own and does not fall back, while the bandwidth left unset
    // takes the 25 of its category.
    EXPECT_EQ(GameData::drone_bay(own_bay), 0);
    EXPECT_EQ(GameData::drone_bandwidth(own_bay), 25);
    // An NPC hull gets no bay, even with 50 written in its row.
    const HullDef pirate{.drone_bay = 50, .max_drones = 9, .npc = true, .category = HullCategory::CRUISERS};
    EXPECT_EQ(GameData::drone_bay(pirate), 0);
    EXPECT_EQ(GameData::max_drones(pirate), GameData::DRONE_MAX);
}

TEST(DroneBay, TakesFightersOnCarriersOnly) {
    // Either the class name or the flag opens a hull to fighters, but an NPC carrier stays shut
    // out. Other drones are not held to this, as the heavy one on a frigate shows.
    const HullDef carrier{.cls = "Supercarrier"}, flagged{.cls = "Drone Dreadnought", .fighters = true};
    const HullDef pirate{.cls = "Carrier", .npc = true}, frigate{.cls = "Frigate"};
    EXPECT_TRUE(GameData::drone_fits_hull("fighter_lance_1", carrier));
    EXPECT_TRUE(GameData::drone_fits_hull("fighter_lance_1", flagged));
    EXPECT_FALSE(GameData::drone_fits_hull("fighter_lance_1", pirate));
    EXPECT_FALSE(GameData::drone_fits_hull("fighter_lance_1", frigate));
    EXPECT_FALSE(GameData::drone_fits_hull("fighter_lance_1", "nosuch"));
    EXPECT_TRUE(GameData::drone_fits_hull("drone_heavy_2", frigate));

    int carriers = 0;
    // Adds 1 for each hull that passes, so a hull that gains or loses fighters by accident changes
    // the sum.
    for (const HullDef& hull : GameData::SHIPS) carriers += GameData::fighter_ok(hull);
    EXPECT_EQ(carriers, 9);
}

TEST(Drone, FliesWithTheBonusesOfItsHullAndFit) {
    // Bonuses are percentages and the passives plain factors, and they multiply: 12 damage * 1.25
    // * 2 = 30. The 3 in the optimal range comes with this battleship hull, as the summary of the
    // same drone without a hull lacks it; the 1.4 is there either way. Cycle, web range and web
    // strength must stay untouched by all of it.
    const HullDef hull{.bonuses = {{Bonus::DRONE_DAMAGE, 25},
                                   {Bonus::DRONE_HP, 50},
                                   {Bonus::DRONE_OPTIMAL, 10},
                                   {Bonus::DRONE_REPAIR, 100},
                                   {Bonus::DRONE_SPEED, 20}},
                       .category = HullCategory::BATTLESHIPS};
    PassiveBonuses passives;
    passives.multiply(Stat::DRONE_DAMAGE_MULT, 2);
    passives.multiply(Stat::DRONE_RANGE_MULT, 2);
    passives.multiply(Stat::DRONE_HP_MULT, 2);
    const struct {
        HullRef hull;
        std::string_view drone, stat;
        double value;
    } cases[] = {
        {hull, "drone_light_1", "damage", 12 * 1.25 * 2},
        {hull, "drone_light_1", "armor", 50 * 1.5 * 2},
        {hull, "drone_light_1", "speed", 70 * 1.2},
        {hull, "drone_light_1", "optimal", 60 * 1.1 * 3 * 1.4 * 2},
        {hull, "drone_light_1", "cycle", 2},
        {hull, "drone_repair_1", "amount", 36},
        {hull, "drone_web_1", "range", 60},
        {hull, "drone_web_1", "strength", 0.25},
        {hull, "drone_mining_1", "damage", 0},
        {{}, "drone_light_1", "falloff", 40 * 1.4 * 2},
        {{}, "drone_light_1", "no such stat", 0},
    };
    // The name of a stat is read from text here, and one that does not exist must give 0.
    for (const auto& c : cases)
        EXPECT_NEAR(GameData::drone_stat(c.hull, c.drone, from_text<Stat>(c.stat), passives), c.value, 1e-9)
            << c.drone << " " << c.stat;
}

TEST(Drone, ObeysWithinTheControlRangeOfItsOwner) {
    const HullDef capital{.bonuses = {{Bonus::DRONE_RANGE, 50}}, .category = HullCategory::CAPITALS};
    const ModuleDef link{.kind = ModuleKind::PASSIVE, .drone_control_add = 1500};
    const std::vector<const ModuleDef*> two_links{&link, &link};
    EXPECT_EQ(GameData::drone_control_range("", {}), 3000);
    EXPECT_EQ(GameData::drone_control_range("", two_links), 6000);
    // Links add up without a stacking penalty, and before the hull multiplies: (3000 + 2 * 1500) *
    // 1.5 * 4 = 36000. Adding them last would give only 21000.
    EXPECT_EQ(GameData::drone_control_range(capital, two_links), 6000 * 1.5 * 4);
}

TEST(Drone, IsSummedUpInTwoLines) {
    const struct {
        std::string_view drone, hull, text;
    } cases[] = {
        {"drone_light_1", "",
         "12 dmg / 2.0s (6.0 DPS) · Th 100% · optimal 840 m · tracking 0.90\n5 Mbit · 5 m3 · 700 m/s · 160 HP"},
        {"drone_light_1", "gnat",
         "15 dmg / 2.0s (7.5 DPS) · Th 100% · optimal 840 m · tracking 0.90\n5 Mbit · 5 m3 · 700 m/s · 200 HP"},
        {"drone_mining_1", "", "12 m3 / 8s (90 m3 / min)\n5 Mbit · 5 m3 · 400 m/s · 190 HP"},
        {"drone_web_1", "", "-25% max speed on its target\n10 Mbit · 10 m3 · 600 m/s · 330 HP"},
        {"drone_repair_1", "", "+18 armor / 4s to your ship\n10 Mbit · 10 m3 · 500 m/s · 370 HP"},
    };
    // Rates follow from the figures beside them: 12 damage in 2 s is 6 DPS, 12 m3 in 8 s is 90 a
    // minute. The "gnat" raises damage and hit points by a quarter, 12 to 15 and 160 to 200.
    for (const auto& c : cases) EXPECT_EQ(GameData::drone_desc(c.drone, c.hull), c.text);
    EXPECT_EQ(GameData::drone_class_label("fighter_lance_2"), "Capital Fighter");
    EXPECT_EQ(GameData::drone_class_label("drone_web_1"), "Medium Stasis Web Drone");
}
