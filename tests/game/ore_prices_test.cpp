/*
 * Checks the price factor kept for each region and ore: trades move it within limits, and loading
 * replaces the whole table, mending or dropping bad entries.
 */
#include "game/ore_prices.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace kt {

TEST(OreMarketTest, PricesFallWithSalesAndRiseWithPurchases) {
    OrePrices market;
    market.trade("core", "Ferrite", -100000);
    EXPECT_NEAR(market.factor("core", "Ferrite"), 0.9, 1e-12);
    EXPECT_EQ(market.factor("reach", "Ferrite"), 1);
    // A second, ten times larger sale stops at the floor of 0.8.
    market.trade("core", "Ferrite", -1000000);
    EXPECT_EQ(market.factor("core", "Ferrite"), 0.8);
    market.trade("reach", "Voidglass", 2000000);
    EXPECT_EQ(market.price("reach", "Voidglass"), 37.5);
}

TEST(OreMarketTest, IgnoresWhatIsNoOreAndNoRegion) {
    OrePrices market;
    market.trade("", "Ferrite", 1000);
    market.trade("core", "slug_iron", 1000);
    EXPECT_TRUE(market.factors().empty());
}

TEST(OreMarketTest, ADamagedRecordKeepsWhatCanBeUsed) {
    OrePrices market;
    market.from_save({{"core", {{"Ferrite", 2.0}, {"Cheese", 1.2}, {"Cobaltine", "x"}}}, {"veil", 3}});
    // 2.0 is cut to the ceiling of 1.5, text becomes the neutral 1.0, and the unknown ore and the
    // region that is no table are dropped.
    EXPECT_EQ(market.to_save(), (Json{{"core", {{"Cobaltine", 1.0}, {"Ferrite", 1.5}}}}));
    for (const Json& broken : {Json(), Json(3), Json{1, 2}}) {
        market.from_save(broken);
        EXPECT_TRUE(market.factors().empty());
    }
}

} // namespace kt
