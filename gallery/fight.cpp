/*
 * Stages the same fight at each window size. Three pirates are put near the undocked player,
 * meter, ranges and log are switched on, and the enemies are locked. Only after 9 seconds is
 * module 0 switched on, and the picture follows 7 seconds later.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/core/camera_rig.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/travel.h"
#include "screen/hud.h"
#include "screen/hud/dps_meter.h"
#include "screen/hud/tactical_overlay.h"
#include "screen/windows/combat_log_window.h"
#include "sim/ship.h"

namespace kt {

// Three pirates around the player, with everything that tells of the fight.
static void draw_fight(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        game.travel.undock();
        gallery.run(2);
        game.player->invulnerable = true;
        // The pirates stand at 60, 80 and 100 to one side, so they don't overlap.
        for (int i = 0; i < 3; ++i)
            game.pirates.add(game.pirates.pick_hull())
                .set_position(game.player->position() + Vec3(60 + 20 * i, 5, -50));
        Hud::instance->dps_meter->set_enabled(true);
        Hud::instance->tactical->set_enabled(true);
        in.hud().window<CombatLogWindow>().open();
        game.camera_rig->set_distance(160);
        game.camera_rig->pitch = 0.6;
        gallery.run(0.1);
        // The loop walks a copy of the list, so it stays valid even if the objects change
        // meanwhile.
        for (SpaceObject* object : std::vector(game.star_system.objects()))
            if (Ship* enemy = object->as_ship(); enemy && enemy != game.player) game.ship_orders.lock(enemy);
        gallery.run(9);
        game.ship_orders.toggle_module(0);
        // The player can be hurt only in these last seconds, which lets damage show without
        // risking the ship during the long preparation.
        game.player->invulnerable = false;
        in.save(strf("fight_%s", name), 7);
        Hud::instance->tactical->set_enabled(false);
        Hud::instance->dps_meter->set_enabled(false);
    }
}

static const GalleryTopic FIGHT{"fight", "what tells of a fight: numbers, log, meter and ranges", draw_fight};

} // namespace kt
