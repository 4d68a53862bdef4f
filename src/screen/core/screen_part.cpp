/*
 * Ties a part of the screen to its HUD and to the HUD's game, which must exist already.
 */
#include "screen/core/screen_part.h"

#include "screen/hud.h"

namespace kt {

ScreenPart::ScreenPart(Hud& hud) : hud(hud), game(*hud.game) {}

} // namespace kt
