/*
 * Keeps the Hud reference and starts hidden; refresh changes nothing.
 */
#include "hud/location_panel.h"

namespace kt {

LocationPanel::LocationPanel(Hud& hud) : _hud(hud) { hide(); }

void LocationPanel::refresh() {}

} // namespace kt
