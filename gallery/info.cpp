/*
 * Photographs the info window's pages for modules, items, places and hulls, at both window sizes.
 * Pages are opened one after another through the HUD, and lay_out then sets those that are open
 * side by side, saves one picture and closes them. So a group of pages is whatever was opened
 * since the last lay_out.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/pirates.h"
#include "game/sites/site_data.h"
#include "game/sites/site_record.h"
#include "game/travel.h"
#include "screen/core/places.h"
#include "screen/windows/info_window.h"
#include "sim/ship.h"

namespace kt {

// Several pages side by side, as a player lays them out.
static void lay_out(const InGame& in, std::string_view name) {
    in.gallery.run(0.3);
    // Pages are 560 wide and begin 570 apart, at 110, 680 and 1250. Two of them end at 1240 and
    // fit into a width of 1280, and a third ends at 1810.
    double x = 110;
    for (const Ref<InfoWindow>& page : in.hud().info_windows()) {
        // The anchors are dropped before position and size are set, so that the page stays where
        // it is put.
        Places::detach_anchors(*page);
        page->set_position({x, 60});
        // On a HUD 800 high the page is 700 high, which leaves 60 above it and 40 below.
        page->set_size({560, in.hud().size().y - 100});
        x += 570;
    }
    in.save(name, 0.2);
    in.hud().close_windows();
}

static void draw_info(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        const auto item = [&](std::string_view id) { in.hud().info_page().show_item(id); };
        item("pulse_laser_1");
        in.gallery.run(0.1);
        item("stasis_web_2");
        in.save(strf("info_opened_%s", name));
        lay_out(in, strf("info_modules_%s", name));
        item("siege_1");
        // The ship's type is taken away only while the module's page is filled. It is put back
        // before lay_out, so no frame is drawn without it.
        const std::string flown = std::exchange(in.game().flown().type, "");
        item("conduit_s_2");
        in.game().flown().type = flown;
        lay_out(in, strf("info_module_without_ship_%s", name));
        item("bp_mule");
        item("slug_sabot");
        lay_out(in, strf("info_items_%s", name));
        for (const SiteKind& kind : SiteData::SITES)
            if (kind.allies > 1) {
                // The first kind of site with more than one ally is enough, as the page is to show
                // two allied factions. The record is made up here and no such site exists in the
                // game.
                in.hud().info_page().show_site({.type = std::string(kind.id),
                                                .faction = "hive",
                                                .allies = {"covenant", "syndicate"},
                                                .wave = 2,
                                                .sig = "KRA-118"});
                break;
            }
        in.hud().info_page().show_system("Halcyon");
        lay_out(in, strf("info_places_%s", name));
        for (const HullDef& hull : GameData::SHIPS)
            if (GameData::is_supercarrier(hull)) {
                item(hull.id);
                break;
            }
        // The player undocks first, because the pirate on the next page is a real ship added in
        // space, unlike the hull before it, which is shown from its data.
        in.game().travel.undock();
        in.hud().info_page().show_object(in.game().pirates.add(GameData::faction_hulls("syndicate", "cruiser")[0]));
        lay_out(in, strf("info_hulls_%s", name));
    }
}

static const GalleryTopic INFO{"info", "pages of SHOW INFO: modules, items, hulls and places", draw_info};

} // namespace kt
