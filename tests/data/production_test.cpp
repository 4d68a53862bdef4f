/*
 * Checks production from blueprint to finished job, and the refining of ore. A product id leads
 * through blueprint_of() to a row of the blueprint table; the job functions then scale that row by
 * the number of runs and the facility. Refining stands apart and depends only on facility, ore and
 * amount. Expected amounts are whole numbers, so the point at which a result is rounded matters as
 * much as the factor.
 */
#include <gmock/gmock.h>

#include "data/data.h"
#include "data/production.h"

using namespace kt;

TEST(Blueprint, FollowsFromWhatTheProductIsWorth) {
    const struct {
        std::string_view product;
        ItemCounts materials;
        double time;
        long long price;
        bool rare;
    } cases[] = {
        {"miner_1", {{"mat_ferrosteel", 45}, {"mat_cobalt", 6}}, 105, 7500, false},
        {"pulse_laser_2",
         {{"mat_ferrosteel", 252}, {"mat_cobalt", 74}, {"mat_lumen", 17}, {"salvaged_alloy", 3}},
         300,
         270000,
         true},
        {"damage_amp_2",
         {{"mat_ferrosteel", 270}, {"mat_cobalt", 79}, {"mat_lumen", 18}, {"encrypted_databank", 1}},
         375,
         450000,
         true},
        {"slug_iron", {{"mat_ferrosteel", 150}, {"mat_cobalt", 19}}, 170, 25000, false},
        {"finch", {{"mat_ferrosteel", 240}, {"mat_cobalt", 30}}, 210, 16000, false},
    };
    for (const auto& c : cases) {
        // Goes from product to blueprint id to row, so a wrong id from blueprint_of() shows up
        // here as well.
        const BlueprintDef& blueprint = Production::blueprints()[Production::blueprint_of(c.product)];
        EXPECT_EQ(blueprint.materials, c.materials) << c.product;
        EXPECT_EQ(blueprint.time, c.time) << c.product;
        EXPECT_EQ(blueprint.price, c.price) << c.product;
        EXPECT_EQ(blueprint.rare, c.rare) << c.product;
    }
    EXPECT_EQ(Production::blueprints()["bp_fighter_assault_2"].materials.get("encrypted_databank"), 1);
}

TEST(Blueprint, ExistsForAllThatIsSold) {
    const auto expect_one_for = [](std::string_view id) {
        EXPECT_TRUE(Production::is_blueprint(Production::blueprint_of(id))) << id;
    };
    // A module or hull may be sold in one region only, so the regions are all walked. Anything on
    // sale that cannot be built is reported by its id.
    for (const RegionDef& region : GameData::REGIONS) {
        for (const ModuleDef& module : GameData::MODULES)
            if (!module.npc && GameData::region_sells_module(region.id, module.id)) expect_one_for(module.id);
        for (const HullDef& hull : GameData::SHIPS)
            if (!hull.npc && hull.price > 0 && GameData::region_sells_ship(region.id, hull.id)) expect_one_for(hull.id);
    }
    for (const AmmoDef& charge : GameData::AMMO) expect_one_for(charge.id);
    for (const BlueprintDef& bp : Production::blueprints()) {
        // Capital blueprints are recognised by the category of their product. They must be rare
        // and take exactly one navigation relic, with salvaged alloy held to 100.
        if (GameData::ship_category(bp.product) != "Capitals") continue;
        EXPECT_TRUE(bp.rare);
        EXPECT_EQ(bp.materials.get("navigation_relic"), 1);
        EXPECT_LE(bp.materials.get("salvaged_alloy"), 100);
    }
    // The prefix alone does not make a blueprint, and a product id without it is not accepted
    // either.
    for (const std::string_view id :
         {"bp_wren", "bp_syn_rail", "bp_npc_swarmling", "bp_mat_void", "pulse_laser_1", "bp_"})
        EXPECT_FALSE(Production::is_blueprint(id)) << id;
}

TEST(Facility, DecidesWhatAJobTakes) {
    // Materials are rounded up, and only after multiplying by the runs. At the citadel 252 * 2 *
    // 0.85 = 428.4 becomes 429, and 75 * 10 * 0.85 = 637.5 becomes 638; rounding each run first
    // would give 640. Time is scaled without rounding, 130 * 10 * 0.6 = 780. An empty facility
    // counts as a station.
    const struct {
        std::string_view blueprint, facility;
        int runs;
        ItemCounts materials;
        double time;
        long long fee;
    } cases[] = {
        {"bp_pulse_laser_1", "station", 1, {{"mat_ferrosteel", 83}, {"mat_cobalt", 10}}, 130, 75},
        {"bp_pulse_laser_1", "", 1, {{"mat_ferrosteel", 83}, {"mat_cobalt", 10}}, 130, 75},
        {"bp_pulse_laser_1", "outpost", 10, {{"mat_ferrosteel", 750}, {"mat_cobalt", 90}}, 1040, 250},
        {"bp_pulse_laser_1", "citadel", 10, {{"mat_ferrosteel", 638}, {"mat_cobalt", 77}}, 780, 0},
        {"bp_pulse_laser_2",
         "citadel",
         2,
         {{"mat_ferrosteel", 429}, {"mat_cobalt", 126}, {"mat_lumen", 29}, {"salvaged_alloy", 6}},
         360,
         0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Production::job_materials(c.blueprint, c.runs, c.facility), c.materials)
            << c.blueprint << " " << c.facility;
        EXPECT_DOUBLE_EQ(Production::job_time(c.blueprint, c.runs, c.facility), c.time);
        EXPECT_EQ(Production::job_fee(c.blueprint, c.runs, c.facility), c.fee);
    }
    EXPECT_EQ(Production::facility_summary(""),
              "2 job slots · materials x1.10 · job time x1.00 · install fee 3% · refining 78%");
}

TEST(Refining, WorksInWholeBatches) {
    // Ore goes in batches of 100 and the rest stays unused: 250 units use 200, and 99 use none.
    // The yield is rounded down over the whole amount, so the station makes 2 * 10 * 0.78 = 15.6,
    // hence 15. The outpost's 2500 units give 220, where rounding each batch would give 25 * 8 =
    // 200. Unknown ore and negative amounts give an empty quote.
    const struct {
        std::string_view facility, ore;
        long long units, used, made, fee;
    } cases[] = {
        {"station", "Ferrite", 99, 0, 0, 0},        {"station", "Ferrite", 250, 200, 15, 11},
        {"citadel", "Ferrite", 250, 200, 19, 0},    {"station", "Voidglass", 100, 100, 7, 105},
        {"outpost", "Ferrite", 100, 100, 8, 0},     {"citadel", "Ferrite", 100, 100, 9, 0},
        {"station", "no such ore", 500, 0, 0, 0},   {"station", "Ferrite", -500, 0, 0, 0},
        {"outpost", "Ferrite", 2500, 2500, 220, 0},
    };
    for (const auto& c : cases) {
        const RefineQuote quote = Production::refine_quote(c.facility, c.ore, c.units);
        EXPECT_EQ(quote.used, c.used);
        EXPECT_EQ(quote.made, c.made) << c.facility << " " << c.units;
        EXPECT_EQ(quote.fee, c.fee);
    }
}
