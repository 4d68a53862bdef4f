/*
 * Pictures what a pilot uses at a station, at each window size: the shipyard, the repairs and the
 * handbook. The shipyard and repair windows are closed again before the next opens, so that they
 * don't overlap in the pictures.
 */
#include "engine/base/text.h"
#include "gallery/in_game.h"
#include "game/account.h"
#include "game/ships.h"
#include "screen/windows/handbook.h"
#include "screen/windows/repair_window.h"
#include "screen/windows/shipyard.h"
#include "sim/ship.h"

namespace kt {

static void fill_hangar(SpaceGame& game) {
    game.account.receive(400'000, "Insurance payout");
    game.ships.add("mule");
    game.ships.add("finch", {}, station_key("Aster", "Aster Mining Collective"));
    game.ships.rename(game.ships.add("dart").uid, "Needle");
}

static void draw_station(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        // Filled only while there is a single ship, so a hangar that already has more isn't filled
        // twice.
        if (in.game().ships.count() == 1) fill_hangar(in.game());
        in.hud().window<Shipyard>().open();
        in.save(strf("station_shipyard_%s", name));
        in.hud().close_windows();

        // Leaves 30 % of the armor, so that the repair window has damage to list.
        in.game().player->armor *= 0.3;
        in.hud().window<RepairWindow>().open();
        in.save(strf("station_repair_%s", name));
        in.hud().window<RepairWindow>().close();

        in.hud().window<Handbook>().toggle();
        in.save(strf("station_handbook_%s", name));
    }
}

static const GalleryTopic STATION{"station", "the station with its shipyard and repairs, and the handbook",
                                  draw_station};

} // namespace kt
