/*
 * Values goods for sale: ore at a price that moves by region with trade, everything else at its
 * fixed sell price. Trades write factors to ore_market, and ore_price reads them back through
 * ore_mult.
 */
#include <limits>

#include "data/data.h"

// What a sale brings, and the ore market that moves with it.
namespace kt {

GameData::OreMarket GameData::ore_market;
std::string GameData::market_region;

long long GameData::sell_value(std::string_view id, long long count) {
    // Rounds down the whole sum, not the unit price: 3 units at 1.5 bring 4, not 3.
    if (ORES.has(id)) return to_int64(std::floor(ore_price(id) * static_cast<double>(count)));
    long long value = 0;
    // A product too large for the type is reported as the largest value instead of wrapping
    // around.
    if (__builtin_mul_overflow(sell_price(id), count, &value)) return std::numeric_limits<long long>::max();
    return value;
}

// An empty region stands for market_region. A region or ore without an entry has the neutral
// factor 1.
double GameData::ore_mult(std::string_view ore, std::string_view region) {
    const auto prices = ore_market.find(region.empty() ? std::string_view(market_region) : region);
    if (prices == ore_market.end()) return 1;
    const auto factor = prices->second.find(ore);
    return factor == prices->second.end() ? 1 : factor->second;
}

double GameData::ore_price(std::string_view ore, std::string_view region) {
    return ORES[ore].price * ore_mult(ore, region);
}

void GameData::ore_market_trade(std::string_view region, std::string_view ore, double m3) {
    if (region.empty() || !ORES.has(ore)) return;
    // Shifts the present factor, which is 1 before the first trade, and clamps the result, so that
    // repeated trades stop at the ends of ORE_MARKET_RANGE.
    const double factor = ore_mult(ore, region) + m3 * ORE_MARKET_K;
    ore_market[std::string(region)][std::string(ore)] = std::clamp(factor, ORE_MARKET_RANGE[0], ORE_MARKET_RANGE[1]);
}

} // namespace kt
