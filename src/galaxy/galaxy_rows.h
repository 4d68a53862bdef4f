#pragma once

#include <span>
#include <vector>

#include "data/rows.h"

// The galaxy as it is written. The game reads `GameData::REGIONS` and `GameData::SYSTEMS`, which are merged from these.
namespace kt {

const std::vector<RegionDef>& base_regions();
std::span<const SystemDef> base_systems();

// Fourteen outer regions. Instead of stock they name the base regions that they take it from, and a link to a base
// system stands on their side alone.
class GalaxyExt {
public:
    static std::span<const RegionDef> regions();
    static std::span<const SystemDef> systems();
};

} // namespace kt
