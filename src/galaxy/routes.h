#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "data/rows.h"

namespace kt {

// The shortest ways through the stargates between all systems, worked out once. Every jump counts the same. Of equally
// short routes, the one wins that a search finds first when it tries each system's links in their order.
class Routes {
public:
    // Both ends included; a system's route to itself is that system. Empty where there is no way or no such system.
    static std::vector<std::string_view> find(std::string_view from, std::string_view to);
    static int jumps(std::string_view from, std::string_view to); // -1 where there is no way
    // Every system that can be reached, in the order in which the search meets them: fewest jumps first, `from` itself
    // before all.
    static std::span<const SystemDef* const> outward(std::string_view from);
    // One with a station before all others; null where there is no such region.
    static const SystemDef* nearest_in_region(std::string_view region, std::string_view from);
};

} // namespace kt
