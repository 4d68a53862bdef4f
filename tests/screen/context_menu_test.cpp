/*
 * Opens the Hud's context menu on rows of real windows and checks what it lets the pilot do. One
 * test collects grey entries and reads the reason from the tooltip, the other checks which changes
 * in the game close an open menu. The fixture closes other windows before it opens the one under
 * test, so that a row is looked up by its text in that window alone.
 */
#include "screen/context_menu.h"

#include "engine/ui/view.h"
#include "game/account.h"
#include "game/fleet/fleet.h"
#include "game/industry.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "screen/windows/fitting_window.h"
#include "screen/windows/industry_window.h"
#include "screen/windows/inventory_window.h"
#include "screen/windows/mission_window.h"
#include "screen/windows/orders_window.h"
#include "screen/windows/ship_tree_window.h"
#include "screen/windows/shipyard.h"
#include "tests/screen/screen_test.h"

namespace kt {

class ContextMenuTest : public ScreenTest {
protected:
    template <class Shown> Shown& open() {
        hud().close_windows();
        auto& window = hud().window<Shown>();
        window.open();
        return window;
    }
    void right_click(Window& window, std::string_view row) { click(place_of(row, &window), MouseButton::RIGHT); }
    // What a mouse that rests on the entry reads.
    std::string tooltip_of(std::string_view entry) {
        move(place_of(entry, hud().menu));
        run_for(0.6);
        return app().view().tooltip();
    }
};

TEST_F(ContextMenuTest, AGreyEntrySaysWhy) {
    SpaceGame& g = game();
    // These lines bring about the refusals below: no credits for the purchases, an empty hangar
    // for the 0 in "Not enough Ferrosteel (0 / ", and an accepted combat mission that is not
    // fought yet.
    g.account.credits = 0;
    g.industry.unlock("bp_slug_iron");
    g.stores.hangar().clear();
    Missions& missions = *g.missions;
    const std::vector<Mission> offers = missions.offers_here();
    missions.accept(*std::ranges::find(offers, MissionType::COMBAT, &Mission::type));
    const struct {
        std::function<void()> open;
        const char *entry, *why;
    } cases[] = {
        {[&] { right_click(open<Shipyard>(), "Pebble"); }, "Buy into ship hangar", "Not enough credits"},
        {[&] { right_click(open<ShipTreeWindow>(), "Deputy"); }, "Buy the license", "Not enough credits for the "},
        {[&] {
             open<IndustryWindow>().show_tab(IndustryWindow::BLUEPRINTS);
             right_click(hud().window<IndustryWindow>(), "Iron Slug");
         },
         "Start 1 run here", "Not enough Ferrosteel (0 / "},
        {[&] { right_click(open<MissionWindow>(), missions.active.front().title); }, "Turn in",
         "Destroy the pirates first"},
        {[&] {
             open<OrdersWindow>().show_item("Ferrite");
             right_click(hud().window<OrdersWindow>(), "x ");
         },
         "Buy 1", "Not enough credits"},
        {[&] { open<FittingWindow>().row_menu(Store::HOLD, "miner_1"); }, "Fit to ship", "No free high slot"},
        {[&] { open<FittingWindow>().row_menu(Store::HOLD, "fighter_assault_1"); }, "Load into drone bay",
         "Capital fighters only fit carriers"},
    };
    for (const auto& c : cases) {
        c.open();
        // Compares just the beginning, since some reasons go on with a price, an amount or a name.
        EXPECT_THAT(tooltip_of(c.entry), StartsWith(c.why));
    }
}

TEST_F(ContextMenuTest, NoMenuOffersWhatAnotherPilotHas) {
    game().fleet->add_pilot({.name = "Mira"});
    // The odd amount serves as the text by which the row is found.
    game().stores.hangar() = {{"miner_1", 77}};
    right_click(open<InventoryWindow>(), "77");
    ASSERT_TRUE(hud().menu->visible());
    game().station_changed();
    run_for(5);
    // Neither a change at the station nor five seconds of play may take the menu away; the switch
    // to the other pilot below must.
    EXPECT_TRUE(hud().menu->visible());
    key(Key::N2, false, true);
    EXPECT_EQ(game().pilot.who.name, "Mira");
    EXPECT_FALSE(hud().menu->visible());
}

} // namespace kt
