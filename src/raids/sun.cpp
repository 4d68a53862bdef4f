/*
 * Names the fight by looking up "sun" in RaidData.
 */
#include "raids/sun.h"

#include "raids/raid_data.h"

namespace kt {

void Sun::setup() { name = RaidData::fight_name("sun"); }

} // namespace kt
