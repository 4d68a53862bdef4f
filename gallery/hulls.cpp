// Hulls in the player's hand: the preview, and the tree of all lines.

#include <algorithm>

#include "data/data.h"
#include "engine/base/text.h"
#include "engine/ui/color_rect.h"
#include "engine/ui/scroll.h"
#include "gallery/in_game.h"
#include "game/account.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "screen/windows/ship_preview_window.h"
#include "screen/windows/ship_tree.h"
#include "screen/windows/ship_tree_window.h"

namespace kt {

// Compares all hulls by radius in a single pass. If several share an extreme, the first of the
// smallest and the last of the largest are taken.
static void draw_preview(const InGame& in, std::string_view screen) {
    const auto [smallest, largest] = std::ranges::minmax(GameData::SHIPS, {}, &HullDef::radius);
    for (const auto& [hull, size] : {std::pair(smallest.id, "smallest"), std::pair(largest.id, "largest")}) {
        in.hud().window<ShipPreviewWindow>().show_hull(hull);
        in.save(strf("preview_%s_%s", size, screen), 0.1);
    }
    // The preview is closed so that it doesn't cover the tree, which is drawn next in the same
    // game.
    in.hud().window<ShipPreviewWindow>().close();
}

// Every page once, and those with two lines also on the large screen.
static void draw_tree(const InGame& in, std::string_view screen) {
    // The money comes before the license, and the experience is set after it, so the tree shows a
    // line that is under way and not only locked ones.
    in.game().account.receive(4'000'000, "Found on the dock");
    in.game().licenses.buy("solar:1");
    in.game().licenses.experience["solar"] = 120'000;
    in.hud().window<ShipTreeWindow>().toggle();
    for (const ShipTree::Page& page : ShipTree::pages()) {
        // A page with one line is skipped on the larger screen, while a page with two is drawn on
        // both.
        if (screen != "800" && page.size() == 1) continue;
        ShipTree::selected = page.front();
        // The selection is a static of ShipTree that is set from outside, so the open window has
        // to be refreshed to follow it.
        in.hud().window<ShipTreeWindow>().refresh();
        in.save(strf("tree_%s_%s", page.front(), screen), 0.05);
    }
}

// Builds the tree without its window, in a scrolling sheet over the hidden HUD. With 20 left free
// on each side, 674 of the 714 are there for the tree.
static void draw_phone_tree(Gallery& gallery) {
    const InGame in(gallery, 714, 980);
    in.hud().hide();
    auto& sheet = gallery.app.view().root().add<ColorRect>(Color(0.03, 0.05, 0.07));
    sheet.fill_parent();
    auto& scroll = sheet.add<Scroll>();
    scroll.fill_parent(20);
    for (const char* line : {"solar", "furnace"}) {
        ShipTree::selected = line;
        // The scroll area is used for both lines, so the first tree must go before the second is
        // built.
        scroll.remove_children();
        scroll.add<ShipTree>().build(in.hud(), GameData::system_region(in.game().pilot.system), true);
        in.save(strf("tree_phone_%s", line), 0.2);
    }
}

static void draw_hulls(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        draw_preview(in, name);
        draw_tree(in, name);
    }
    // This comes after the loop, when the last game there has ended, because it starts a game of
    // its own.
    draw_phone_tree(gallery);
}

static const GalleryTopic HULLS{"hulls", "the hull preview and the ship tree", draw_hulls};

} // namespace kt
