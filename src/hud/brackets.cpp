/*
 * Fills its parent and lets the mouse through to what lies below.
 */
#include "hud/brackets.h"

namespace kt {

Brackets::Brackets(Hud& hud) : _hud(hud) {
    mouse = MouseFilter::IGNORE;
    fill_parent();
}

} // namespace kt
