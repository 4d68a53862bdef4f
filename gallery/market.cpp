/*
 * Pictures the station market in a row of categories and searches, then at a structure of the
 * player's, and last the regional market in space. One game per window size goes through all of
 * it, so stock, search and category carry over from step to step until they are changed.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/account.h"
#include "game/save_file.h"
#include "game/stores.h"
#include "game/trade/stock.h"
#include "game/travel.h"
#include "screen/windows/market_window.h"
#include "tests/game/own_structure.h"

namespace kt {

static void draw_market(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        game.save_file.off = true; // the next one starts docked, too
        auto& market = in.hud().window<StationMarket>();
        game.account.credits = 250'000;
        game.flown().cargo_ore = {{"Ferrite", 1200}, {"Cobaltine", 340}};
        for (const char* id : {"salvaged_alloy", "drone_light_1", "slug_iron", "armor_rep_1"})
            game.stores.hangar()[id] = 12;
        // Emptied for the picture of module/high further down.
        game.stock->set_level("pulse_laser_1", 0);
        in.hud().open_service("Market");
        in.save(strf("market_station_%s", name));
        market.show_category("own");
        // Some six frames let the list take in the new category; back() then needs at least one
        // control in it.
        gallery.run(0.1);
        market.on_pad_press("gp_stop", *market.list_box->controls().back());
        in.save(strf("market_own_%s", name));
        market.show_category("module/high");
        in.save(strf("market_empty_shelf_%s", name));
        market.show_category("ship");
        in.save(strf("market_ships_%s", name));
        market.search->set_text("no such thing");
        market.renew();
        in.save(strf("market_nothing_%s", name));
        // This search stays in force until reset_filters.
        market.search->set_text("mining");
        market.show_category("ammo");
        in.save(strf("market_elsewhere_%s", name));

        Structure& outpost = own_structure(game, "outpost");
        // Only docked_at is swapped, and the old station is kept to be put back before the outpost
        // vanishes, so the game isn't left docked at something gone and can undock from the
        // station.
        const Ref<SpaceObject> station = std::exchange(game.travel.docked_at, outpost);
        market.reset_filters();
        market.show_category("all");
        market.renew();
        in.save(strf("market_structure_%s", name));
        game.travel.docked_at = station;
        outpost.vanish();

        game.travel.undock();
        in.hud().window<RegionalMarket>().open();
        in.save(strf("market_region_%s", name));
    }
}

static const GalleryTopic MARKET{"market", "what stations and regions sell", draw_market};

} // namespace kt
