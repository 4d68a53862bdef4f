/*
 * Pictures the agents' window with two accepted missions, then the fight among them in space.
 */
#include "game/missions/missions.h"
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/save_file.h"
#include "screen/dev/dev_console.h"
#include "screen/dev/dev_entries.h"
#include "screen/windows/mission_window.h"
#include "sim/ship.h"

namespace kt {

// Every offer open, and a fight and an order for ore under way.
static void draw_missions(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        game.save_file.off = true; // the next picture begins anew
        Missions& missions = *game.missions;
        in.hud().close_windows();
        in.hud().window<MissionWindow>().open();
        // For each type the clock moves on by 1800 per round until accept has made the list
        // longer; the second size check keeps a round from accepting two. The successful round
        // advances it as well, so with the one below at least 5400 pass.
        for (const MissionType type : {MissionType::COMBAT, MissionType::MINING})
            for (const size_t had = missions.active.size(); missions.active.size() == had; Clock::advance(1800))
                for (const Mission& offer : missions.offers_here())
                    if (offer.type == type && missions.active.size() == had) missions.accept(offer);
        Clock::advance(1800);
        in.save(strf("missions_%s", name));
        // This counts on COMBAT being accepted first.
        const int fight = missions.active.front().uid;
        teleport_to_fight(*in.hud().console, game, fight);
        game.player->invulnerable = true;
        in.save(strf("missions_in_space_%s", name), 2);
    }
}

static const GalleryTopic MISSIONS{"missions", "the agents' office, in a station and in space", draw_missions};

} // namespace kt
