/*
 * Holds the raids by reference, so they have to outlive the panel.
 */
#include "raids/raid_frame.h"

namespace kt {

RaidFrame::RaidFrame(Raids& raids) : _raids(raids) {}
void RaidFrame::refresh() { (void)_raids; }

} // namespace kt
