#pragma once

#include <string>

#include "engine/base/ordered_map.h"

namespace kt {

// What a hold, a hangar or a wreck contains: item id to count.
using ItemCounts = OrderedMap<std::string, long long>;

} // namespace kt
