/*
 * Takes the fight's name from the raid data under "cantor".
 */
#include "raids/cantor.h"

#include "raids/raid_data.h"

namespace kt {

void Cantor::setup() { name = RaidData::fight_name("cantor"); }

} // namespace kt
