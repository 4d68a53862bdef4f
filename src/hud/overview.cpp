/*
 * Keeps the Hud reference and starts hidden; refresh changes nothing.
 */
#include "hud/overview.h"

namespace kt {

Overview::Overview(Hud& hud) : _hud(hud) { hide(); }

void Overview::refresh() {}

} // namespace kt
