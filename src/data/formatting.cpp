/*
 * Turns distances into short texts and security ratings into colours.
 */
#include "data/data.h"
#include "engine/base/text.h"

namespace kt {

std::string GameData::fmt_dist(double units) {
    constexpr long long KILOMETRES_FROM = 10000;
    const long long metres = FormatArg(units * UNIT_M).whole();
    // Whole division cuts off the rest, so 12999 metres read as 12 km.
    return metres < KILOMETRES_FROM ? thousands(metres) + " m" : thousands(metres / 1000) + " km";
}

Color GameData::sec_color(double security) {
    struct Stop {
        double security;
        Color color;
    };
    static constexpr Stop STOPS[] = {{0.0, {0.9, 0.15, 0.15}},
                                     {0.3, {1.0, 0.5, 0.1}},
                                     {0.5, {1.0, 0.9, 0.2}},
                                     {0.7, {0.35, 0.9, 0.35}},
                                     {1.0, {0.3, 0.6, 1.0}}};
    // Written as a negation so that NaN takes the first colour too, along with zero and negative
    // ratings.
    if (!(security > 0)) return STOPS[0].color;
    for (size_t i = 1; i < std::size(STOPS); ++i) {
        const Stop &from = STOPS[i - 1], &to = STOPS[i];
        // The first stop above the rating ends the search, which needs the stops in rising order.
        // A rating of 0.4 lies halfway between 0.3 and 0.5 and gets an even blend.
        if (security < to.security)
            return from.color.lerp(to.color, (security - from.security) / (to.security - from.security));
    }
    return std::end(STOPS)[-1].color;
}

} // namespace kt
