/*
 * Keeps the Hud reference and starts hidden; refresh changes nothing.
 */
#include "hud/ship_panel.h"

namespace kt {

ShipPanel::ShipPanel(Hud& hud) : _hud(hud) { hide(); }

void ShipPanel::refresh() {}

} // namespace kt
