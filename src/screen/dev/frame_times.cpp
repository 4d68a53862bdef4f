/*
 * Reduces a list of times to its average, two percentiles and the longest by sorting it once.
 */
#include "screen/dev/frame_times.h"

#include <algorithm>
#include <numeric>

namespace kt {

TimeStats stats_of(std::vector<double> times) {
    if (times.empty()) return {};
    std::ranges::sort(times);
    // The share must stay below 1 to keep the index in range: of 10 times, 0.95 picks index 9, the
    // last.
    const auto at = [&](double share) { return times[static_cast<size_t>(static_cast<double>(times.size()) * share)]; };
    const double sum = std::accumulate(times.begin(), times.end(), 0.0);
    return {sum / static_cast<double>(times.size()), at(0.95), at(0.99), times.back()};
}

} // namespace kt
