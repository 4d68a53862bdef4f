/*
 * Keeps the Hud reference and starts hidden; refresh changes nothing.
 */
#include "hud/target_strip.h"

namespace kt {

TargetStrip::TargetStrip(Hud& hud) : _hud(hud) { hide(); }

void TargetStrip::refresh() {}

} // namespace kt
