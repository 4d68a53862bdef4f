#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace kt {

// What stations pay for ore. Every region has prices of its own: they fall when ore is sold there, rise when haulers carry
// it away, and slowly go back to those of the catalogue.
class OrePrices {
public:
    double factor(std::string_view region, std::string_view ore) const; // on the catalogue's price
    double price(std::string_view region, std::string_view ore) const; // credits a unit
    // Positive m3 leave the market, negative ones are sold into it.
    void trade(std::string_view region, std::string_view ore, double m3);
    void relax(double seconds);

    // By region and ore. A factor that is missing is 1.
    using Factors = std::map<std::string, std::map<std::string, double, std::less<>>, std::less<>>;
    const Factors& factors() const { return _factors; }

    Json to_save() const;
    void from_save(const Json& saved); // accepts anything

private:
    Factors _factors;
};

} // namespace kt
