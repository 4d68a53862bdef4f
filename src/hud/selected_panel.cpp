/*
 * Keeps the Hud reference and starts hidden; refresh changes nothing.
 */
#include "hud/selected_panel.h"

namespace kt {

SelectedPanel::SelectedPanel(Hud& hud) : _hud(hud) { hide(); }

void SelectedPanel::refresh() {}

} // namespace kt
