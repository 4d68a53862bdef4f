/*
 * Photographs a handheld's game at two text scales: first the windows of a station, then a fight
 * in space with the pad's hints, menu and help. The game is started with the handheld flag, which
 * keeps the Gamepad that other topics remove, and the pad is made active before anything is drawn.
 * Windows are closed between pictures so that each shows one thing alone.
 */
#include "screen/pad/gamepad.h"
#include "engine/base/text.h"
#include "engine/scene/actions.h"
#include "gallery/in_game.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/pad/pad_menu.h"
#include "screen/pad/screen_fit.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/pad_help.h"

namespace kt {

// A fight with four targets, then the windows, as somebody with a handheld sees them.
static void draw_gamepad(Gallery& gallery) {
    for (const double scale : {1.0, 1.3}) {
        const InGame in(gallery, 1280, 800, true);
        Gamepad& pad = *Gamepad::instance;
        pad.set_active(true);
        pad.fit->set_text_scale(scale);
        // The scale becomes part of the name as a percentage, so 1.3 turns pad_hud into
        // pad_hud_130 and the two passes don't overwrite each other.
        const auto save = [&](std::string_view name) { in.save(strf("%s_%d", name, std::round(scale * 100)), 0.3); };
        SpaceGame& game = in.game();
        if (!game.is_docked()) game.travel.dock(*game.star_system.first(ObjectKind::STATION));
        in.hud().window<InventoryWindow>().toggle();
        save("pad_inventory");
        in.hud().close_windows();
        in.hud().open_service("Market");
        save("pad_market");
        in.hud().close_windows();
        in.hud().open_service("Fitting");
        save("pad_fitting");
        in.hud().close_windows();

        game.travel.undock();
        // The position is copied, so the pirates are placed around the spot where the ship was
        // put, even if it moves. The fourth stands at an offset of (96, 12, -50).
        const Vec3 place = fly(game, "mule", {"miner_1", "miner_1", "pulse_laser_1"}).position();
        for (int i = 0; i < 4; ++i) {
            Ship& pirate = game.pirates.add(game.pirates.pick_hull());
            pirate.set_position(place + Vec3(60 + 12 * i, 4 * i, 40 - 30 * i));
            // The targets go straight into the list of locked ships, which spares the time that
            // locking would take.
            game.player->locked.emplace_back(&pirate);
        }
        game.ship_orders.selected = game.player->locked.front();
        gallery.run(1); // until LOCAL has followed
        // The button stays down while frames pass and the picture is taken, so the picture shows
        // the HUD with it held. It must be released before the menu opens.
        Actions::press("gp_mod_high");
        save("pad_hud");
        Actions::release("gp_mod_high");
        pad.menu->open();
        save("pad_menu");
        in.hud().view()->close_popup(*in.hud().view()->top_popup());
        in.hud().window<PadHelp>().open();
        save("pad_help");
        in.hud().close_windows();
        pad.set_active(false);
    }
}

static const GalleryTopic GAMEPAD{"gamepad", "the game with a pad on a handheld", draw_gamepad};

} // namespace kt
