/*
 * Names the fight by looking up "twins" in RaidData.
 */
#include "raids/twins.h"

#include "raids/raid_data.h"

namespace kt {

void Twins::setup() { name = RaidData::fight_name("twins"); }

} // namespace kt
