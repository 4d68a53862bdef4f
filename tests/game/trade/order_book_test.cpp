/*
 * Checks the sums behind market orders, with prices in hundredths of a credit and totals and fees
 * in whole credits, up to the largest order allowed.
 */
#include "game/trade/order_book.h"

#include <gtest/gtest.h>

namespace kt {

TEST(OrderBook, SumsCountEveryHundredth) {
    const struct {
        long long price, units, total, fee;
    } CASES[] = {{113, 50, 57, 10},
                 {7, 300, 21, 10},
                 {25, 2, 1, 10},
                 {100, 5, 5, 10},
                 {101, 2000, 2020, 21},
                 {100, 100'000, 100'000, 1000},
                 {OrderBook::MOST_PRICE, OrderBook::MOST_UNITS, 100'000'000'000'000'000, 1'000'000'000'000'000}};
    // 113 x 50 is 56.5 credits and gives 57, so a half goes up. The fee is 1% rounded up and at
    // least 10: 2,020 credits cost 21. In the last case price times units is 10^19, more than a
    // signed 64-bit number holds, so the two can't simply be multiplied.
    for (const auto& [price, units, total, fee] : CASES) {
        EXPECT_EQ(OrderBook::total(price, units), total) << price << " x " << units;
        EXPECT_EQ(OrderBook::fee(price, units), fee) << price << " x " << units;
    }
    EXPECT_EQ(OrderBook::affordable(7, 21), 300);
    // 95 credits are 9,500 hundredths, which pay for 9 units at 1,000 and not for a tenth.
    EXPECT_EQ(OrderBook::affordable(1000, 95), 9);
}

} // namespace kt
