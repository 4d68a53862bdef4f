#pragma once

#include <string>
#include <string_view>

#include "engine/base/text.h"

namespace kt {

// "System|Station": a place to dock. The player has one item hangar at each.
using StationKey = std::string;

inline StationKey station_key(std::string_view system, std::string_view station) {
    return strf("%s|%s", system, station);
}
inline std::string_view system_of(std::string_view key) { return key.substr(0, key.find('|')); }
inline std::string_view station_of(std::string_view key) {
    return key.substr(key.find('|') + 1); // all of it where there is no "|"
}

} // namespace kt
