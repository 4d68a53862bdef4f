/*
 * Plays through the game on two sizes of phone and saves a picture at each step. For each phone
 * draw_phone starts a new game and waits for its shell, then goes through the station on foot, the
 * windows and space, in this order. These three work on the same running game through the shell
 * and Hud::instance, so each has to leave it in a state the next can use.
 */
#include "tests/screen/phone/phone.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/account.h"
#include "game/pirates.h"
#include "game/raids/raids.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/core/window_bar.h"
#include "screen/first_screens.h"
#include "screen/keys/key_actions.h"
#include "screen/object_menus.h"
#include "screen/phone/phone_sheets.h"
#include "screen/phone/phone_shell.h"
#include "screen/phone/phone_windows.h"
#include "screen/station/station_interior.h"
#include "screen/window_list.h"
#include "screen/windows/info_page.h"

namespace kt {

namespace {

void draw_space(Gallery& gallery, PhoneShell& shell, std::string_view name) {
    SpaceGame& game = *shell.inner_game;
    // Runs before it captures, so that a change just made is on the screen: 0.4 seconds are 24
    // frames.
    const auto save = [&](std::string_view what, double seconds = 0.4) {
        gallery.run(seconds);
        gallery.save(strf("phone_%s_%s", what, name));
    };
    fly(game, "ballista",
        {"pulse_laser_1", "pulse_laser_1", "miner_1", "rail_1", "", "", "", "", "shield_booster_1", "afterburner_1",
         "stasis_web_1", "warp_disruptor_1", "tracking_computer_1"});
    game.travel.undock();
    game.player->invulnerable = true;
    game.player->set_position(game.star_system.first(ObjectKind::STATION)->position() + Vec3(0, 0, 900));
    gallery.run(0.3);
    // The foes stand 60 to either side and are invulnerable, so that both last through the
    // pictures. The one at +60 is selected last and is the one whose menu opens below.
    for (const double side : {-60.0, 60.0}) {
        Ship& foe = game.pirates.add(game.pirates.pick_hull());
        foe.set_position(game.player->position() + Vec3(side, 20, 160));
        foe.invulnerable = true;
        game.ship_orders.lock(&foe);
        game.ship_orders.select(&foe);
    }
    save("space", 5);
    for (const PhoneSheets::Tab& tab : PhoneSheets::TABS) {
        shell.sheets->toggle(tab.id);
        save(strf("sheet_%s", tab.id));
    }
    shell.sheets->close();
    // Called a second time below to take the panels away again.
    const auto toggle_panels = [&] {
        for (const std::string_view panel : {"info", "selected", "zoom"}) shell.toggle_panel(panel);
        run_key_action(*Hud::instance, "dps");
    };
    toggle_panels();
    save("panels");
    // Copied before the change, since the second call of set_ui_scale has to bring back the old
    // value.
    const double scale = shell.settings.scale;
    shell.set_ui_scale(scale * 1.3);
    save("bigger");
    shell.set_ui_scale(scale);
    toggle_panels();
    open_object_menu(*Hud::instance, game.ship_orders.selected, Vec2(300, 500));
    save("menu");
    shell.go_back();
    // Set directly, as an invulnerable ship wouldn't get here by being shot at.
    game.player->shield = 0, game.player->armor = game.player->max_armor * 0.1;
    game.player->hull = game.player->max_hull * 0.3;
    Hud::instance->window_bar->toggle_collapsed();
    save("dying", 0.1);
    Hud::instance->window_bar->toggle_collapsed();

    game.account.credits = 1'000'000;
    game.raids->enter("brood");
    save("raid", 4);
    // Comes only after the first raid picture, so the countdown isn't cut short there.
    game.raids->skip_countdown();
    shell.toggle_panel("overview");
    save("raid_fight", 3);
}

void draw_windows(Gallery& gallery, PhoneShell& shell, std::string_view name) {
    SpaceGame& game = *shell.inner_game;
    // Closes the windows after the picture, so that the next one starts without them.
    const auto save = [&](std::string_view what) {
        gallery.run(0.6);
        gallery.save(strf("phone_%s_%s", what, name));
        shell.windows->close_all();
    };
    if (!game.is_docked()) game.travel.dock(*game.star_system.first(ObjectKind::STATION));
    save("docked");
    for (const WindowBarEntry& entry : Hud::instance->window_bar->entries()) {
        if (entry.row->stays) continue;
        Hud::instance->toggle_window(*entry.row);
        // A name like "Star Map" becomes star_map in the file name.
        save(replaced(to_lower(entry.name), " ", "_"));
    }
    Hud::instance->info_page().show_item("pulse_laser_1");
    save("info");
    open_character_select(*Hud::instance);
    save("characters");
    begin(game);
    open_pilot_screen(*Hud::instance);
    save("creator");
}

void draw_walk(Gallery& gallery, PhoneShell& shell, std::string_view name) {
    SpaceGame& game = *shell.inner_game;
    const auto save = [&](std::string_view what, double seconds) {
        gallery.run(seconds);
        gallery.save(strf("phone_%s_%s", what, name));
    };
    if (!game.is_docked()) game.travel.dock(*game.star_system.first(ObjectKind::STATION));
    Hud::instance->open_service("Market");
    gallery.run(0.3);
    Hud::instance->interior->waypoint_to("module", "miner_1");
    save("waypoint", 0.3);
    shell.windows->close_all();
    Hud::instance->interior->enter();
    save("walk", 0.6);
    Hud::instance->interior->look({2, 0});
    save("walk_turned", 0.6);
    Hud::instance->interior->leave();
}

void draw_phone(Gallery& gallery) {
    const struct {
        int width, height;
        double notch;
        std::string_view name;
    } phones[] = {{1080, 2400, 90, "large"}, {750, 1334, 0, "small"}};
    for (const auto& [width, height, notch, name] : phones) {
        const Phone phone(notch);
        gallery.resize(width, height);
        // The game on the phone before may have left the tree paused.
        gallery.app.tree().paused = false;
        remove_file(user_file("phone.cfg")); // nobody has played on this one
        start_game(gallery);
        gallery.run(1.5);
        // Valid only while this scene is the current one; the frames above give start_game time to
        // put it there.
        auto& shell = *gallery.app.tree().scene()->as<PhoneShell>();
        draw_walk(gallery, shell, name);
        draw_windows(gallery, shell, name);
        begin(*SpaceGame::instance);
        draw_space(gallery, shell, name);
    }
    // An empty scene replaces the last game, and the frames after it let the change happen while
    // the app still runs.
    gallery.app.tree().change_scene([] { return std::make_unique<Node>(); });
    gallery.run(0.1);
}

const GalleryTopic PHONE{"phone", "the game on phones of two sizes", draw_phone};

} // namespace

} // namespace kt
