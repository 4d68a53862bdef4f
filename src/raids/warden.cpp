/*
 * Names the fight by looking up "warden" in RaidData.
 */
#include "raids/warden.h"

#include "raids/raid_data.h"

namespace kt {

void Warden::setup() { name = RaidData::fight_name("warden"); }

} // namespace kt
