/*
 * Sets the fight's name to what the raid data has for "leviathan".
 */
#include "raids/leviathan.h"

#include "raids/raid_data.h"

namespace kt {

void Leviathan::setup() { name = RaidData::fight_name("leviathan"); }

} // namespace kt
