#pragma once

#include "sim/sinks.h"

namespace kt {

// Lost hit points by the type of damage that took them.
struct DamageSplit {
    ByDamage taken;
    ByDamage raw; // what it was before the target's resists
};
DamageSplit damage_split(const Ship& target, const LayerDamage& lost, const DamageProfile& profile);

} // namespace kt
