/*
 * Covers its parent as a layer that takes no mouse input.
 */
#include "hud/combat_fx.h"

namespace kt {

CombatFX::CombatFX(Hud& hud) : _hud(hud) {
    mouse = MouseFilter::IGNORE;
    fill_parent();
}

} // namespace kt
