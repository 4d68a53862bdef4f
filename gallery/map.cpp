/*
 * Pictures the star map in four states per window size, each building on the one before.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/core/jump_drive.h"
#include "game/pilot.h"
#include "game/travel.h"
#include "screen/windows/star_map.h"
#include "screen/windows/star_map_canvas.h"

namespace kt {

static void draw_map(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        StarMap& map = in.hud().window<StarMap>();
        map.toggle();
        // Row 90 needs a table of at least 91 systems.
        game.travel.set_destination(std::string(GameData::SYSTEMS.rows()[90].id));
        in.save(strf("map_near_%s", name));
        map.canvas->show_galaxy();
        in.save(strf("map_galaxy_%s", name));
        // Takes the first hull that can jump and isn't marked npc, and stops there; if there were
        // none, the ship would stay as it is.
        for (const HullDef& hull : GameData::SHIPS) {
            if (!JumpDrive::can_jump(hull) || hull.npc) continue;
            fly(game, hull.id);
            break;
        }
        // Stays on for the last picture, too.
        map.canvas->set_true_scale(true);
        in.save(strf("map_true_%s", name));
        map.canvas->focus(game.pilot.system);
        in.save(strf("map_reach_%s", name));
    }
}

static const GalleryTopic MAP{"map", "the star map in both views", draw_map};

} // namespace kt
