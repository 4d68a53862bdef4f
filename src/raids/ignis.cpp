/*
 * Looks up the fight's name in the raid data by "ignis".
 */
#include "raids/ignis.h"

#include "raids/raid_data.h"

namespace kt {

void Ignis::setup() { name = RaidData::fight_name("ignis"); }

} // namespace kt
