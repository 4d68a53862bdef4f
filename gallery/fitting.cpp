/*
 * Photographs the fitting window and its autofit popup at both window sizes, with one fresh game
 * for each size. The pictures follow one story: a frigate with a mixed hangar, autofit with little
 * money and then with plenty, autofit applied to the hull with the most slots, and at last a
 * damaged frigate in a flight. The steps share the game's credits, hangar and ships, so a picture
 * depends on what the ones before it left behind.
 */
#include "engine/base/text.h"
#include "engine/ui/dialog.h"
#include "engine/ui/view.h"
#include "gallery/in_game.h"
#include "game/account.h"
#include "game/fleet/flights.h"
#include "game/ships.h"
#include "game/stores.h"
#include "screen/hud.h"
#include "screen/windows/fitting_window.h"
#include "screen/windows/station_panel.h"

namespace kt {

// An NPC hull counts as 0 slots, so a hull with 4 high, 3 mid and 2 low slots beats it with 9. On
// a tie the first in SHIPS wins. SHIPS must hold at least one hull.
static std::string_view hull_with_most_slots() {
    const auto slots = [](const HullDef& hull) { return hull.npc ? 0 : hull.high + hull.mid + hull.low; };
    return std::ranges::max_element(GameData::SHIPS, {}, slots)->id;
}

static void draw_fitting(Gallery& gallery) {
    for (const auto& [width, height, name] : WINDOW_SIZES) {
        const InGame in(gallery, width, height);
        SpaceGame& game = in.game();
        Hud::instance->window<StationPanel>().close();
        game.account.credits = 5000;
        fly(game, "wren", {"pulse_laser_1", "miner_1", "afterburner_1", "", "armor_plate_1"});
        auto& screen = in.hud().window<FittingWindow>();
        game.stores.hangar() = {{"pulse_laser_1", 2}, {"rail_1", 1},        {"shield_booster_1", 1},
                                {"drone_light_1", 4}, {"afterburner_1", 1}, {"armor_plate_1", 3}};
        game.flown().drones = {{"drone_light_1", 2}};
        screen.open();
        in.save(strf("fitting_frigate_%s", name));
        screen.autofit_open();
        in.save(strf("autofit_poor_%s", name));
        // The popup is hidden and opened anew after the money changes, so both pictures show the
        // same ship and hangar and differ only by what can be paid.
        game.account.credits = 90'000'000;
        gallery.app.view().top_popup()->hide();
        screen.autofit_open();
        in.save(strf("autofit_%s", name));
        gallery.app.view().top_popup()->hide();

        fly(game, hull_with_most_slots());
        game.stores.hangar()["pulse_laser_2"] = 2;
        game.station_changed();
        screen.autofit_open();
        gallery.run(0.1);
        // Nobody clicks here, so the dialog's confirmed is called directly. The popup is then
        // hidden by hand, to leave the window itself in view.
        gallery.app.view().top_popup()->as<Dialog>()->confirmed();
        gallery.app.view().top_popup()->hide();
        in.save(strf("fitting_most_slots_%s", name));

        for (const std::string_view hull : {"kestrel", "wren"}) game.ships.add(hull, {"pulse_laser_1"});
        // The candidates are asked for again on each pass, so the second slot gets a ship that is
        // still free after the first was loaded.
        for (int slot = 0; slot < 2 && !game.flights->candidates().empty(); ++slot)
            game.flights->load_frigate(slot, game.flights->candidates().front()->uid);
        // Index 1 is the second frigate, which the loop above has loaded. Its armor is changed
        // before the editor opens on that same slot.
        game.flights->hangar()[1].armor = 0.5;
        screen.edit_flight(1);
        in.save(strf("fitting_flight_%s", name));
    }
}

static const GalleryTopic FITTING{"fitting", "the fitting screen and its planner", draw_fitting};

} // namespace kt
