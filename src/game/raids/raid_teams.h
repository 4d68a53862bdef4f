#pragma once

#include <vector>

namespace kt {

struct TeamWish {
    bool heals = false;
    int chosen = 0; // by hand; 0 for none
};

// Everybody's team, from 1: healers are spread before the others, and who has chosen one stays there.
std::vector<int> split_into_teams(const std::vector<TeamWish>& group, int teams);

} // namespace kt
