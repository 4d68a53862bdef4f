/*
 * Takes pictures of the flown ship's panels at each window size. One game runs through a whole
 * series: docked, mining, badly damaged, in warp, asked to quit, and at last in another hull with
 * many modules and a menu open. Each picture builds on the state that the steps before it left, so
 * the steps can't be reordered freely.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/core/weapon_groups.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/travel.h"
#include "screen/ship_menus.h"
#include "screen/windows/weapon_groups_window.h"

namespace kt {

static constexpr double MOMENT = 0.1; // until every panel has followed

static void draw_cockpit(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        in.save(strf("cockpit_docked_%s", name), MOMENT);

        game.travel.undock();
        Ship* ship = &fly(game, "mule", {"miner_1", "miner_1"});
        game.stores.add(Store::HOLD, "Ferrite", 900);
        game.ship_orders.selected = game.star_system.first(ObjectKind::GATE);
        game.ship_orders.set_speed(0.6);
        in.save(strf("cockpit_mining_%s", name), MOMENT);

        ship->take_damage({ship->shield + ship->armor});
        // Hull and capacitor are set after the hit, so they stand at 28% and 20% whatever the
        // damage left of them.
        ship->hull = ship->max_hull * 0.28;
        ship->cap = ship->max_cap * 0.2;
        in.save(strf("cockpit_critical_%s", name), MOMENT);

        game.travel.set_destination("Keswick");
        game.ship_orders.warp(game.ship_orders.selected);
        // Full speed towards the selected gate is given at once, so the picture needn't wait for
        // the ship to turn and gather speed.
        ship->velocity = normalized(game.ship_orders.selected->position() - ship->position()) * ship->max_speed();
        in.save(strf("cockpit_warp_%s", name), 0.3);
        gallery.app.ask_to_close();
        in.save(strf("cockpit_quit_%s", name), 0.3);
        // The question whether to quit is the topmost popup. It has to go, as the same game is
        // used for the pictures that follow.
        gallery.app.view().top_popup()->hide();

        ship->abort_warp();
        ship = &fly(game, "stampede", {"siege_1",          "cap_rail_1",          "cap_rail_1",
                                       "cap_rail_1",       "cap_rail_2",          "conduit_xl_1",
                                       "shock_c_1",        "remote_shield_xl_1",  "mwd_1",
                                       "shield_booster_1", "tracking_computer_1", "cap_booster_1",
                                       "stasis_web_1",     "armor_hardener_em_1", "armor_hardener_multi_2",
                                       "armor_rep_1",      "damage_amp_2",        "damage_amp_2",
                                       "armor_plate_2",    "damage_control_2",    "cap_recharger_1"});
        game.flown().cargo_items["siege_fuel"] = 1500;
        for (const std::string_view charge : GameData::ammo_of_type(WeaponType::RAIL))
            game.flown().cargo_items[std::string(charge)] = 640;
        // Counted from 0 in the list above, 1 to 3 are the three cap_rail_1. The cap_rail_2 at 4
        // isn't put into the group with them.
        for (const int slot : {1, 2, 3}) WeaponGroups::set_group(game, slot, 1);
        // Counted the same way: siege_1, mwd_1, tracking_computer_1 and the two armor hardeners.
        for (const int slot : {0, 8, 10, 13, 14}) game.ship_orders.toggle_module(slot);
        game.ship_orders.selected = game.star_system.first(ObjectKind::STATION);
        in.save(strf("cockpit_capital_%s", name), 0.3);
        in.hud().window<WeaponGroupsWindow>().open();
        open_ship_menu(in.hud());
        in.save(strf("cockpit_menu_%s", name), MOMENT);
    }
}

static const GalleryTopic COCKPIT{"cockpit", "the panels of the flown ship", draw_cockpit};

} // namespace kt
