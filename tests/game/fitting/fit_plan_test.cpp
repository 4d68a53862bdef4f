#include <gmock/gmock.h>

#include <map>

#include "engine/base/text.h"
#include "game/fitting/fit_plan.h"

namespace kt {

using testing::ElementsAre;

static HullDef hull_of(std::string_view cls, HullBonuses bonuses = {}, int high = 3) {
    HullDef hull{.id = "test", .name = "Test", .cls = cls, .high = high, .shield = 100, .armor = 100};
    hull.bonuses = bonuses;
    hull.category = GameData::category_of_class(cls);
    return hull;
}

TEST(HullProfile, TellsWhatAHullIsFor) {
    const struct {
        std::string_view cls;
        HullBonuses bonuses;
        HullRole role;
    } cases[] = {
        {"Frigate", {}, HullRole::TURRET},
        {"Frigate", {{Bonus::DRONE_DAMAGE, 15}, {Bonus::LASER_DAMAGE, 15}}, HullRole::LASER}, // the earlier role
        {"Drone Cruiser", {{Bonus::LASER_DAMAGE, 10}}, HullRole::DRONE},
        {"Carrier", {}, HullRole::DRONE},
        {"Supercarrier", {}, HullRole::TURRET},
        {"Drone Mining Capital", {}, HullRole::MINING},
        {"Logistics Cruiser", {{Bonus::REMOTE_ARMOR, 10}, {Bonus::RAIL_DAMAGE, 30}}, HullRole::RAIL}, // 30 points each
        {"Logistics Cruiser", {{Bonus::REMOTE_ARMOR, 11}, {Bonus::RAIL_DAMAGE, 30}}, HullRole::MENDER},
        {"Logistics Cruiser", {{Bonus::REMOTE_RANGE, 50}}, HullRole::TURRET},
        {"Blockade Runner", {{Bonus::SHOCK_DAMAGE, 40}}, HullRole::HAULER},
    };
    for (const auto& c : cases) EXPECT_EQ(hull_profile(hull_of(c.cls, c.bonuses)).role, c.role) << c.cls;
    EXPECT_TRUE(hull_profile(hull_of("Drone Mining Capital")).barge);
    EXPECT_EQ(hull_profile(hull_of("Shockwave Cruiser")).aoe, AoeType::SHOCK);
    EXPECT_EQ(hull_profile(hull_of("Bombardment Cruiser")).aoe, AoeType::BOMB);
    EXPECT_EQ(hull_profile(hull_of("Frigate", {{Bonus::ARMOR_REP, 1}})).tank, Layer::ARMOR);
    EXPECT_EQ(hull_profile(hull_of("Frigate")).tank, Layer::SHIELD) << "as much shield as armor";
}

// The modules of a plan in one slot type; a bought one has a "+".
static std::vector<std::string> planned(const FitPlan& plan, Slot type = Slot::HIGH) {
    std::vector<std::string> ids;
    for (const PlanSlot& slot : plan.slots)
        if (slot.slot == type) ids.push_back((slot.src == PlanSlot::BUY ? "+" : "") + std::string(slot.id));
    return ids;
}

static FitSupplies supplies(std::initializer_list<std::pair<std::string_view, long long>> owned, bool market = true) {
    FitSupplies all;
    all.market = market;
    all.region = GameData::system_region("Halcyon");
    for (const auto& [id, count] : owned) all.add(id, count);
    return all;
}

TEST(FitPlan, FamiliesTakeTurnsAndWhatLiesAroundIsUsed) {
    const HullDef hull = hull_of("Laser Frigate");
    EXPECT_THAT(planned(make_fit_plan(hull, supplies({{"rail_1", 2}}))),
                ElementsAre("+pulse_laser_1", "rail_1", "+pulse_laser_1"));
    EXPECT_THAT(planned(make_fit_plan(hull, supplies({}))),
                ElementsAre("+pulse_laser_1", "+pulse_laser_1", "+pulse_laser_1"));
    EXPECT_THAT(planned(make_fit_plan(hull, supplies({{"rail_1", 2}}, false))), ElementsAre("rail_1", "rail_1", ""));
    EXPECT_THAT(planned(make_fit_plan(hull_of("Hauler"), supplies({{"rail_1", 2}}))), ElementsAre("", "", ""));
}

TEST(FitPlan, NothingExceedsTheLimitOfItsGroup) {
    for (const HullDef& hull : GameData::SHIPS) {
        if (hull.npc) continue;
        std::map<ModuleFamily, int> used;
        const FitPlan plan = make_fit_plan(hull, supplies({}));
        for (const PlanSlot& slot : plan.slots)
            for (const ModuleFamily family :
                 {ModuleFamily::PROP, ModuleFamily::WEB, ModuleFamily::DC, ModuleFamily::PLATE})
                if (!slot.id.empty()) used[family] += in_family(family, GameData::MODULES[slot.id]);
        for (const auto& [family, count] : used) EXPECT_LE(count, family_max(family)) << hull.id;
    }
}

TEST(FitPlan, DronesFillTheBandwidthAndChargesAreBoughtOnceForEachType) {
    HullDef hull = hull_of("Rail Cruiser");
    hull.drone_bay = 200, hull.bandwidth = 25, hull.max_drones = 5; // 5 Mbit each: light drones
    const FitPlan plan = make_fit_plan(hull, supplies({{"drone_light_1", 2}, {"drone_medium_1", 5}}));
    ASSERT_EQ(plan.drones.size(), 2);
    EXPECT_EQ(plan.drones[0].own, 2);
    EXPECT_EQ(plan.drones[1].buy, 3);
    ASSERT_EQ(plan.ammo.size(), 1);
    EXPECT_EQ(plan.ammo[0].n, 1000);
    long long cost = plan.ammo[0].price + 3 * GameData::DRONES[plan.drones[1].id].price;
    for (const PlanSlot& slot : plan.slots) cost += slot.price;
    EXPECT_EQ(plan.cost, cost);
    EXPECT_EQ(plan.n_buy, 3 + 1 + std::ranges::count(plan.slots, PlanSlot::BUY, &PlanSlot::src));

    EXPECT_TRUE(make_fit_plan(hull, supplies({{"slug_iron", 1}})).ammo.empty()) << "any charge of the type will do";
    const FitPlan frigate = make_fit_plan(hull, supplies({}), true);
    EXPECT_TRUE(frigate.drones.empty() && frigate.ammo.empty());
    hull.max_drones = 0;
    EXPECT_TRUE(make_fit_plan(hull, supplies({})).drones.empty());
}

TEST(FitPlan, WhatTheStationIsOutOfIsLeftOut) {
    HullDef hull = hull_of("Rail Cruiser");
    hull.drone_bay = 200, hull.bandwidth = 25, hull.max_drones = 5;
    FitPlan plan = make_fit_plan(hull, supplies({}));
    const std::string weapon(plan.slots[0].id), drone(plan.drones[0].id);
    const auto missing = keep_to_stock(plan, [&](std::string_view id) {
        return id == weapon ? 1 : id == drone ? 2 : 0;
    });
    EXPECT_EQ(missing.get(weapon), 2);
    EXPECT_EQ(missing.get(drone), 3);
    EXPECT_THAT(planned(plan), ElementsAre("+" + weapon, weapon, weapon)) << "the list still names them";
    EXPECT_EQ(plan.drones[0].n, 2);
    EXPECT_TRUE(plan.ammo.empty());
    EXPECT_EQ(plan.cost, GameData::MODULES[weapon].price + 2 * GameData::DRONES[drone].price);
    EXPECT_EQ(plan.n_buy, 3);
}

TEST(ModuleFamilies, SmallWeaponsAreWorthLessOnLargeHulls) {
    const ModuleDef& beam = GameData::MODULES["conduit_s_1"];
    HullDef hull = hull_of("Frigate");
    const double full = family_value(ModuleFamily::W_CONDUIT, beam, hull);
    hull.category = HullCategory::BATTLESHIPS;
    EXPECT_NEAR(family_value(ModuleFamily::W_CONDUIT, beam, hull), 0.2 * full, 1e-9);
    hull.dread = true;
    EXPECT_NEAR(family_value(ModuleFamily::W_CONDUIT, beam, hull), 0.1 * full, 1e-9);
}

} // namespace kt
