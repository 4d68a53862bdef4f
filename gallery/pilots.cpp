/*
 * Takes pictures of other pilots at each window size: first the view outside the station, then, if
 * a miner at work can be found, its ship in the belt and the info page about it. The live ships
 * are walked in turn and the loop ends with the first miner pictured, so a size without one gives
 * only the station picture.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/core/camera_rig.h"
#include "game/people/capsuleer_ship.h"
#include "game/people/capsuleers.h"
#include "game/ships.h"
#include "game/travel.h"
#include "screen/windows/info_page.h"

namespace kt {

// Other pilots: who is here, what they do, and who they are.
static void draw_pilots(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        game.travel.undock();
        gallery.run(3);
        in.save(strf("pilots_station_%s", name));
        std::vector<Ref<Ship>> ships; // some go home meanwhile
        for (Ship* ship : game.capsuleers->live_ships()) ships.emplace_back(ship);
        for (const Ref<Ship>& ship : ships) {
            if (!ok(ship)) continue;
            CapsuleerPilot& pilot = *game.capsuleers->pilot_of(*ship);
            if (pilot.role != PilotRole::MINER || pilot.state != CapsuleerState::WORK) continue;
            gallery.run(40);
            // Asked again, because the pilot may have gone home during the run just above.
            if (!ok(pilot.live)) continue;
            game.player->set_position(pilot.live->position() + Vec3(40, 10, 60));
            game.camera_rig->set_distance(120);
            pilot.live->take_damage({1, game.player});
            in.save(strf("pilots_belt_%s", name), 1.5);
            in.hud().info_page().show_object(*pilot.live);
            in.save(strf("pilots_page_%s", name));
            break;
        }
    }
}

static const GalleryTopic PILOTS{"pilots", "other pilots in the player's system", draw_pilots};

} // namespace kt
