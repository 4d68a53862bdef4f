/*
 * Two buttons, one above the other, that pass each click on to the game's camera rig.
 */
#include "screen/hud/zoom_buttons.h"

#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "game/core/camera_rig.h"
#include "game/game.h"
#include "screen/core/places.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"

namespace kt {

void ZoomButtons::ready() {
    static constexpr double WIDTH = 32;
    // Both corners meet at one point, 10 in from the left and 10 above the bottom; the panel grows
    // right and up from there.
    set_anchors(0, 1, 0, 1);
    set_offsets(10, -10, 10, -10);
    set_grow(Grow::END, Grow::BEGIN);
    auto& column = add<Column>();
    add_button(
        column, "+", [this] { _hud.game->camera_rig->zoom_in(); }, WIDTH)
        .set_tooltip("Zoom in (mouse wheel up)");
    add_button(
        column, "-", [this] { _hud.game->camera_rig->zoom_out(); }, WIDTH)
        .set_tooltip("Zoom out (mouse wheel down)");
    _hud.places->make_draggable(*this, "zoom");
}

} // namespace kt
