/*
 * Deals a group out to numbered teams in two passes, healers first, each ship without a choice
 * going to the smallest team so far.
 */
#include "game/raids/raid_teams.h"

#include <algorithm>

namespace kt {

std::vector<int> split_into_teams(const std::vector<TeamWish>& group, int teams) {
    std::vector<int> split(group.size()), sizes(static_cast<size_t>(teams) + 1);
    for (const TeamWish& ship : group)
        if (ship.chosen) ++sizes[ship.chosen];
    for (const bool healers : {true, false})
        for (size_t i = 0; i < group.size(); ++i) {
            if (group[i].heals != healers) continue;
            split[i] = group[i].chosen;
            if (split[i]) continue;
            // Slot 0 is skipped; on a tie the lowest number wins.
            split[i] = static_cast<int>(std::min_element(sizes.begin() + 1, sizes.end()) - sizes.begin());
            ++sizes[split[i]];
        }
    return split;
}

} // namespace kt
