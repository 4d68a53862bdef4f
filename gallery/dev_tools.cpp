/*
 * Draws the developer's console, the item picker and an unfolded context menu at each window size.
 * The picker and the console are put away before the game undocks and the menu opens. The menu is
 * then walked by sending mouse motions, the way a player would reach its inner levels.
 */
#include "engine/base/text.h"
#include "engine/ui/popup_menu.h"
#include "gallery/in_game.h"
#include "game/travel.h"
#include "screen/context_menu.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/dev_menu.h"
#include "screen/dev/item_picker.h"
#include "screen/object_menus.h"

namespace kt {

// Points at the entries of these names, level by level.
static void unfold(Gallery& gallery, const PopupMenu* menu, std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names) {
        // The search ends at the last entry even if no name fits, so a name that isn't in the menu
        // leads to that entry being pointed at.
        int at = 0;
        while (at < menu->item_count() - 1 && menu->item_text(at) != name) ++at;
        gallery.app.send({.kind = InputKind::MOUSE_MOTION, .canvas = menu->to_canvas(menu->item_rect(at).center())});
        gallery.run(0.1);
        // An entry without a submenu leaves the level as it is, and a further name would be sought
        // in the same menu.
        if (menu->submenu(at)) menu = menu->submenu(at);
    }
}

static void draw_dev_tools(Gallery& gallery) {
    for (const auto& [width, height, size] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        DevConsole& console = *in.hud().console;
        console.toggle();
        console.menu_run("help");
        in.save(strf("dev_console_%s", size));
        console.menu_run("factions");
        in.save(strf("dev_console_factions_%s", size));
        console.dev_menu->picker->open_items();
        in.save(strf("dev_picker_%s", size));
        console.dev_menu->picker->hide();
        console.toggle();
        console.set_dev_mode(true);
        in.game().travel.undock();
        gallery.run(1);
        open_space_menu(in.hud(), {300, 200});
        unfold(gallery, in.hud().menu, {"Dev", "Spawn NPC here", "Hive", "Cruiser"});
        in.save(strf("dev_menu_%s", size));
    }
}

static const GalleryTopic DEV_TOOLS{"dev_tools", "the developer's console, menus and pickers", draw_dev_tools};

} // namespace kt
