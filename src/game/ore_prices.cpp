/*
 * Keeps one price factor for each region and ore, which trade moves and time draws back to 1. Only
 * factors that differ from 1 need an entry: factor() answers 1 for the rest, and relax() deletes
 * those that have nearly returned, so the map and the save stay small.
 */
#include "game/ore_prices.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "data/data.h"
#include "engine/base/math.h"

namespace kt {

// So 50,000 m3 sold into an untouched market take its factor from 1 to 0.95.
static constexpr double CHANGE = 0.000001; // of a factor, with each m3
static constexpr double LEAST = 0.8, MOST = 1.25; // factors that trade can reach

double OrePrices::factor(std::string_view region, std::string_view ore) const {
    const auto ores = _factors.find(region);
    if (ores == _factors.end()) return 1;
    const auto factor = ores->second.find(ore);
    return factor == ores->second.end() ? 1 : factor->second;
}

double OrePrices::price(std::string_view region, std::string_view ore) const {
    return GameData::ORES[ore].price * factor(region, ore);
}

void OrePrices::trade(std::string_view region, std::string_view ore, double m3) {
    if (region.empty() || !GameData::ORES.has(ore)) return;
    const double moved = factor(region, ore) + m3 * CHANGE;
    _factors[std::string(region)][std::string(ore)] = std::clamp(moved, LEAST, MOST);
}

void OrePrices::relax(double seconds) {
    // The part of the gap to 1 that closes in this step, at most all of it. After 25 seconds it is
    // 0.1, which takes a factor of 0.8 to 0.82; from 250 seconds on the factor reaches 1 in one
    // step.
    const double share = clamp01(seconds * 0.004);
    for (auto& [region, ores] : _factors) {
        for (auto& [ore, factor] : ores) factor += (1 - factor) * share;
        // Each step closes only a part of the gap, so without this cut-off entries would linger
        // just beside 1.
        std::erase_if(ores, [](const auto& ore) { return std::abs(ore.second - 1) <= 0.001; });
    }
    std::erase_if(_factors, [](const auto& region) { return region.second.empty(); });
}

Json OrePrices::to_save() const { return _factors; }

void OrePrices::from_save(const Json& saved) {
    _factors.clear();
    if (!saved.is_object()) return;
    for (const auto& [region, ores] : saved.items()) {
        if (!ores.is_object()) continue;
        // The limits here are wider than those of trade(), so a loaded 1.4 is kept until the next
        // trade in that ore brings it to 1.25 or less.
        for (const auto& [ore, factor] : ores.items())
            if (GameData::ORES.has(ore)) _factors[region][ore] = std::clamp(as_real(factor, 1), 0.5, 1.5);
    }
}

} // namespace kt
