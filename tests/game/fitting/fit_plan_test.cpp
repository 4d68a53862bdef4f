/*
 * Tests the automatic fitting without a running game: a hull and its supplies go in, and a plan of
 * slots, drones, charges and cost comes out. Most hulls are built by hand, so that a test sets
 * just the class, bonuses and limits it needs. The supplies tell what is owned, whether there is a
 * market and, if asked, how much of an item is in stock. The tests only read the plan; nothing is
 * bought or fitted here.
 */
#include <gmock/gmock.h>

#include <map>

#include "engine/base/text.h"
#include "game/fitting/fit_plan.h"

namespace kt {

using testing::ElementsAre;
using testing::StartsWith;

// Shield and armor are equal, so a tank bonus alone can tip the balance. The category is derived
// from the class, as weapon values depend on it.
static HullDef hull_of(std::string_view cls, HullBonuses bonuses = {}, int high = 3) {
    HullDef hull{.id = "test", .name = "Test", .cls = cls, .high = high, .shield = 100, .armor = 100};
    hull.bonuses = bonuses;
    hull.category = GameData::category_of_class(cls);
    return hull;
}

TEST(HullProfile, TellsWhatAHullIsFor) {
    // A percent of remote armor repair weighs three times a percent of rail damage: 10 against 30
    // is a tie, which the gun wins, while 11 makes 33 and turns the hull into a mender.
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
    // An empty slot stays in the list as "", so the positions match those of the hull's slots.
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
    // The turns go laser, rail, laser: the rail's turn uses an owned gun, and the second owned
    // rail stays behind although it would be free.
    EXPECT_THAT(planned(make_fit_plan(hull, supplies({{"rail_1", 2}}))),
                ElementsAre("+pulse_laser_1", "rail_1", "+pulse_laser_1"));
    EXPECT_THAT(planned(make_fit_plan(hull, supplies({}))),
                ElementsAre("+pulse_laser_1", "+pulse_laser_1", "+pulse_laser_1"));
    // Without a market the two owned rails take the first two slots and the third stays empty.
    EXPECT_THAT(planned(make_fit_plan(hull, supplies({{"rail_1", 2}}, false))), ElementsAre("rail_1", "rail_1", ""));
    EXPECT_THAT(planned(make_fit_plan(hull_of("Hauler"), supplies({{"rail_1", 2}}))), ElementsAre("", "", ""));
    // A hauler by role may still carry guns: the plain Hauler above leaves its rails lying, this
    // cruiser takes three.
    const HullDef expedition = hull_of("Expedition Cruiser", {{Bonus::CARGO, 40}});
    EXPECT_EQ(hull_profile(expedition).role, HullRole::HAULER);
    EXPECT_THAT(planned(make_fit_plan(expedition, supplies({{"rail_1", 3}}, false))),
                ElementsAre("rail_1", "rail_1", "rail_1"));
}

TEST(FitPlan, NothingExceedsTheLimitOfItsGroup) {
    for (const HullDef& hull : GameData::SHIPS) {
        if (hull.npc) continue;
        std::map<ModuleFamily, int> used;
        // Nothing is owned, so whatever the plan fits has to be bought.
        const FitPlan plan = make_fit_plan(hull, supplies({}));
        // A module is looked up only if the slot has one, and adds 1 to each listed family that it
        // belongs to.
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
    // Five drones share 25 Mbit, so the five medium ones at 10 Mbit each are passed over. The two
    // light ones are used and three more are bought.
    const FitPlan plan = make_fit_plan(hull, supplies({{"drone_light_1", 2}, {"drone_medium_1", 5}}));
    ASSERT_EQ(plan.drones.size(), 2);
    EXPECT_EQ(plan.drones[0].n, 2);
    EXPECT_EQ(plan.drones[1].buy, 3);
    ASSERT_EQ(plan.ammo.size(), 1);
    EXPECT_EQ(plan.ammo[0].n, 1000);
    // The price of a charge line covers all of its 1000 rounds, while a drone's price is for one
    // and counts three times.
    long long cost = plan.ammo[0].price + 3 * GameData::DRONES[plan.drones[1].id].price;
    for (const PlanSlot& slot : plan.slots) cost += slot.price;
    EXPECT_EQ(plan.cost, cost);
    // Three drones, one line of charges, whatever its size, and each bought module.
    EXPECT_EQ(plan.n_buy, 3 + 1 + std::ranges::count(plan.slots, PlanSlot::BUY, &PlanSlot::src));

    EXPECT_TRUE(make_fit_plan(hull, supplies({{"slug_iron", 1}})).ammo.empty()) << "any charge of the type will do";
    // With the last argument set, drones and charges are left out although the hull has room and
    // bandwidth for them.
    const FitPlan frigate = make_fit_plan(hull, supplies({}), true);
    EXPECT_TRUE(frigate.drones.empty() && frigate.ammo.empty());
    hull.max_drones = 0;
    EXPECT_TRUE(make_fit_plan(hull, supplies({})).drones.empty());
}

TEST(FitPlan, WhatTheStationIsOutOfIsReplacedByTheNextBest) {
    HullDef hull = hull_of("Rail Battleship", {}, 4);
    hull.drone_bay = 200, hull.bandwidth = 50, hull.max_drones = 5; // 10 Mbit each: medium drones
    // What the station has left by item. An item that isn't listed counts as 9, and the plans read
    // this map anew, so changing it changes the next plan.
    std::map<std::string, long long, std::less<>> left;
    const auto plan = [&](std::initializer_list<std::pair<std::string_view, long long>> owned) {
        FitSupplies all = supplies(owned);
        all.in_stock = [&](std::string_view id) { return left.contains(id) ? left.find(id)->second : 9; };
        return make_fit_plan(hull, all);
    };
    // The first plan shows which gun and charge are preferred; the stock is then cut to one such
    // gun and no such charge.
    const FitPlan full = plan({});
    const std::string rail(full.slots[0].id), charge(full.ammo[0].id);
    left = {{rail, 1}, {charge, 0}};
    const FitPlan rest = plan({{"drone_medium_1", 2}});
    const std::string gun(rest.slots[1].id);
    EXPECT_TRUE(in_family(ModuleFamily::W_ANY, GameData::MODULES[gun]));
    // The last preferred gun is still bought, and one other weapon fills the three slots after it.
    EXPECT_THAT(planned(rest), ElementsAre("+" + rail, "+" + gun, "+" + gun, "+" + gun));
    ASSERT_EQ(rest.drones.size(), 2);
    EXPECT_EQ(rest.drones[0].id, "drone_medium_1");
    EXPECT_EQ(GameData::DRONES[rest.drones[1].id].size, DroneSize::LIGHT);
    // Two owned drones and three bought ones make up the five that the hull controls.
    EXPECT_EQ(rest.drones[1].n, 3);
    EXPECT_NE(rest.ammo[0].id, charge);
    // A full purchase would be 1000 rounds, but it is cut to the 9 in stock.
    EXPECT_EQ(rest.ammo[0].n, 9);

    left[rail] = 0;
    EXPECT_THAT(planned(plan({{"rail_1", 4}})), ElementsAre("rail_1", "rail_1", "rail_1", "rail_1"));
}

TEST(FitPlan, WhatIsFittedKeepsItsSlot) {
    FitSupplies all = supplies({{"rail_1", 1}, {"afterburner_1", 1}});
    HullDef hull = hull_of("Hauler", {}, 1); // which wishes for no gun
    hull.mid = 2;
    // One entry for each slot, high before mid: the rail is in the only high slot, the afterburner
    // in the second mid slot. Both stay there, and only the free mid slot is filled.
    all.fitted = {"rail_1", "", "afterburner_1"};
    const FitPlan plan = make_fit_plan(hull, all);
    EXPECT_THAT(planned(plan), ElementsAre("rail_1"));
    EXPECT_THAT(planned(plan, Slot::MID), ElementsAre(StartsWith("+"), "afterburner_1"));
}

TEST(ModuleFamilies, SmallWeaponsAreWorthLessOnLargeHulls) {
    const ModuleDef& beam = GameData::MODULES["conduit_s_1"];
    HullDef hull = hull_of("Frigate");
    const double full = family_value(ModuleFamily::W_CONDUIT, beam, hull);
    // The same hull is changed step by step, so the ratio shows the category alone: a fifth on a
    // battleship, and half of that again on a dreadnought.
    hull.category = HullCategory::BATTLESHIPS;
    EXPECT_NEAR(family_value(ModuleFamily::W_CONDUIT, beam, hull), 0.2 * full, 1e-9);
    hull.dread = true;
    EXPECT_NEAR(family_value(ModuleFamily::W_CONDUIT, beam, hull), 0.1 * full, 1e-9);
}

} // namespace kt
