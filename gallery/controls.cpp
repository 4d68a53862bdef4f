/*
 * Draws the controls window at each window size, once as it opens, for the keys, and once after
 * the change of tab, for the pad.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "screen/windows/controls_window.h"

namespace kt {

static void draw_controls(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        auto& window = in.hud().window<ControlsWindow>();
        window.open();
        in.save(strf("controls_keys_%s", name));
        window.set_tab(true);
        in.save(strf("controls_pad_%s", name));
    }
}

static const GalleryTopic CONTROLS{"controls", "the window that puts actions on other keys", draw_controls};

} // namespace kt
