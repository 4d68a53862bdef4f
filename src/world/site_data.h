#pragma once

#include <string>
#include <vector>

#include "engine/base/random.h"

namespace kt {

// What the combat sites of each level hold.
class SiteData {
public:
    static constexpr double BOSS_RARE_FACTION = 0.05, BOSS_RARE_OFFICER = 0.015;

    // Rare modules of these factions, as a rule none. The chances are those of the lowest level that has any.
    static std::vector<std::string> rare_rolls(int /* level */, double /* bonus */,
                                               const std::vector<std::string>& /* factions */, Random&,
                                               double /* faction_chance */, double /* officer_chance */) {
        return {};
    }
};

} // namespace kt
