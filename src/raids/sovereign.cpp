/*
 * Names the fight by looking up "sovereign" in RaidData.
 */
#include "raids/sovereign.h"

#include "raids/raid_data.h"

namespace kt {

void Sovereign::setup() { name = RaidData::fight_name("sovereign"); }

} // namespace kt
