#include "screen/context_menu.h"

#include "game/fleet/fleet.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "screen/windows/inventory_window.h"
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
};

TEST_F(ContextMenuTest, NoMenuOffersWhatAnotherPilotHas) {
    game().fleet->add_pilot({.name = "Mira"});
    game().stores.hangar() = {{"miner_1", 77}};
    right_click(open<InventoryWindow>(), "77");
    ASSERT_TRUE(hud().menu->visible());
    game().station_changed();
    run_for(5);
    EXPECT_TRUE(hud().menu->visible());
    key(Key::N2, false, true);
    EXPECT_EQ(game().pilot.who.name, "Mira");
    EXPECT_FALSE(hud().menu->visible());
}

} // namespace kt
