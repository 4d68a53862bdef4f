#pragma once

#include <vector>

namespace kt {

// What a list of times says, in their own unit.
struct TimeStats {
    double average = 0, p95 = 0, p99 = 0, longest = 0;
};
TimeStats stats_of(std::vector<double> times); // all 0 for an empty list

} // namespace kt
