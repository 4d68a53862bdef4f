/*
 * Draws the comparison window at each window size, with a single item, with two modules and with
 * six hulls.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "screen/windows/compare_window.h"

namespace kt {

static void draw_comparison(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        CompareWindow& window = in.hud().window<CompareWindow>();
        const auto compare = [&](std::initializer_list<const char*> ids, std::string_view what) {
            // One window serves all three sets, so the entries of the set before must go first, or
            // the hulls would be put beside the modules.
            window.entries.clear();
            for (const char* id : ids) window.put(ItemSubject{id});
            window.open();
            in.save(strf("compare_%s_%s", what, name), 0.1);
        };
        compare({"pulse_laser_1"}, "one");
        compare({"pulse_laser_1", "pulse_laser_2"}, "modules");
        compare({"wren", "dart", "ember", "helios", "atlas", "fb_privateer"}, "hulls");
    }
}

static const GalleryTopic COMPARISON{"comparison", "items and hulls side by side", draw_comparison};

} // namespace kt
