/*
 * Plays the drones window as a pilot would, by clicking its labels and menus and reading its
 * lines, then checks the effect on drones, stores and flights. Drones go from the hangar to the
 * bay, are launched, take orders through the window and come back. Other tests look at what may
 * change under an open menu, such as a dead drone or a new selection, and at the flight frigates
 * of a larger ship.
 */
#include "game/account.h"
#include "game/fleet/drone.h"
#include "game/fleet/drones.h"
#include "game/fleet/flight_frigate.h"
#include "game/fleet/flights.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/trade.h"
#include "screen/windows/drones_window.h"
#include "sim/asteroid.h"
#include "tests/screen/screen_test.h"

namespace kt {

using testing::Contains;

class DronesWindowTest : public ScreenTest {
protected:
    // Gives the screen a moment to build before the first click looks for a label.
    DronesWindowTest() { run_for(0.3); }

    DronesWindow& window() { return hud().window<DronesWindow>(); }
    // What stands in the window, from top to bottom.
    std::vector<std::string> lines() {
        // The window's text is renewed at intervals, so lines waits long enough for a change made
        // just before to appear. It then keeps the texts whose position lies inside the window.
        run_for(0.3);
        std::vector<std::string> lines;
        const Rect area = window().canvas_rect();
        for (const auto& text : app().view().texts())
            if (area.contains(text.at)) lines.push_back(text.text);
        return lines;
    }
    void click_on(std::string_view label, MouseButton button = MouseButton::LEFT) {
        click(place_of(label, &window()), button);
    }
};

// Two drones bought, and nothing known but what the screen says.
TEST_F(DronesWindowTest, AMinerFindsTheWayToTheFirstOre) {
    SpaceGame& g = game();
    g.account.credits = 10000;
    g.trade.buy_drone("drone_mining_1", 2, true);
    key(Key::G);
    EXPECT_THAT(lines(), Contains("  Undock to launch drones"));
    click_on("Unload");
    EXPECT_EQ(g.stores.hangar().get("drone_mining_1"), 2);
    // Unload has put both drones in the hangar; without this move there would be none to launch.
    g.stores.move(Store::HANGAR, Store::DRONES, "drone_mining_1", 2);

    undock();
    // The ship goes to a belt first, so that the nearest asteroid is one of that belt, and then
    // close enough for the drones to reach it.
    ship().set_position(g.star_system.belts[0]->position());
    auto& rock = static_cast<Asteroid&>(nearest("asteroid"));
    put_near(rock, 200);
    click_on("Launch all");
    EXPECT_EQ(last_message(), "Launched 2 drones");
    // Mine works on what is selected, so the rock has to be chosen before the click.
    g.ship_orders.select(&rock);
    click_on("Mine");
    ASSERT_TRUE(run_until([&] { return !g.flown().cargo_ore.empty(); }, 30));
    EXPECT_THAT(lines(), Contains("Mining " + rock.ore));
    click_on("Return");
    ASSERT_TRUE(run_until([&] { return g.drones->live().empty(); }, 60));
    EXPECT_THAT(lines(), Contains("Mining Drone I  x2"));
}

TEST_F(DronesWindowTest, OrdersAreShownWithinAQuarterOfASecond) {
    SpaceGame& g = game();
    undock();
    g.flown().drones = {{"drone_light_1", 1}};
    g.drones->launch("drone_light_1");
    Ship& foe = g.pirates.add_guard(nearest("gate"));
    put_near(foe, 500);
    g.drones->engage(&foe);
    window().open();
    for (int i = 0; i < 4; ++i) {
        foe.display_name = strf("Raider %d", i);
        // A little over a quarter of a second, so one refresh must fall into each round. The text
        // is read from the view directly, as lines() would wait another 0.3 seconds and hide a
        // late one.
        run_for(0.27);
        EXPECT_TRUE(app().view().shows_text("Engaging " + foe.display_name));
    }
}

TEST_F(DronesWindowTest, EachLineHasItsMenuAndSelectsItsDrone) {
    SpaceGame& g = game();
    undock();
    g.flown().drones = {{"drone_light_1", 1}, {"drone_mining_1", 1}};
    window().open();
    click_on("Launch");
    EXPECT_EQ(last_message(), "Launched 1 x Light Scout Drone I");
    click_on("Mining Drone I  x1", MouseButton::RIGHT);
    choose("Launch 1");
    ASSERT_EQ(g.drones->live().size(), 2u);
    click_on("Mining Drone I");
    // The mining drone was launched second, so it stands at index 1.
    EXPECT_EQ(g.ship_orders.selected, g.drones->live()[1].get());

    click_on("Light Scout Drone I", MouseButton::RIGHT);
    const Ref<Drone> scout = g.drones->live()[0];
    scout->take_damage({1e6}); // while its menu is open
    // The entry belongs to a drone that has just died. The mining drone has moved up to index 0
    // and must stay idle, so the order may not pass to whichever drone now holds that place.
    choose("Return to drone bay");
    EXPECT_EQ(g.drones->live()[0]->order, DroneOrder::IDLE);
    click_on("Mining Drone I", MouseButton::RIGHT);
    choose("Return to drone bay");
    ASSERT_TRUE(run_until([&] { return g.flown().drones.get("drone_mining_1") == 1; }, 20));
}

// A miner under attack has locked and selected the pirate, and still aims at the rock.
TEST_F(DronesWindowTest, AMenuSendsDronesAtThePirateWhomItNames) {
    SpaceGame& g = game();
    fly("bastion");
    undock();
    g.flown().drones = {{"drone_light_1", 1}};
    auto& rock = static_cast<Asteroid&>(nearest("asteroid"));
    put_near(rock, 200);
    Ship &first = g.pirates.add_guard(rock), &second = g.pirates.add_guard(rock);
    g.drones->launch("drone_light_1");
    const Drone& drone = *g.drones->live()[0];
    window().open();
    click_on("Light Scout Drone I", MouseButton::RIGHT);
    move(place_of("Engage target", hud().menu));
    run_for(0.6);
    // Nothing is locked or selected yet, so the entry names no target and its tooltip tells what
    // is needed.
    EXPECT_EQ(app().view().tooltip(), "Lock and select a hostile ship for your drones to engage");
    key(Key::ESCAPE);

    // Sets up the case directly: the rock is the active target, while both pirates are locked and
    // one of them will be selected.
    ship().locked = {&rock, &first, &second};
    ship().active_target = &rock;
    // The menu opens while the first pirate is selected, then the selection moves to the second.
    // The entry has to keep to the pirate in its label.
    const auto open_menu = [&] {
        g.ship_orders.select(&first);
        click_on("Light Scout Drone I", MouseButton::RIGHT);
        EXPECT_TRUE(offers("Engage " + first.display_name));
        g.ship_orders.select(&second);
    };
    open_menu();
    choose("Engage");
    EXPECT_EQ(drone.target, &first);
    // Clears the order from the first round; otherwise the idle check at the end would look at an
    // old engagement.
    g.drones->idle();
    open_menu();
    first.vanish();
    choose("Engage");
    EXPECT_EQ(drone.order, DroneOrder::IDLE) << "nobody spoke of another one";
}

TEST_F(DronesWindowTest, ACaptainSeesTheFlightSlotBySlot) {
    SpaceGame& g = game();
    fly("eyrie");
    // A flight frigate with half its armor left, so that there is something to repair and the line
    // shows 50%.
    g.flights->hangar()[1] = {.uid = 70, .type = "wren", .armor = 0.5};
    g.account.credits = 1000000;
    window().open();
    EXPECT_THAT(lines(), Contains("On the flight deck  ·  armor 50% hull 100%"));
    // The button's label contains the price, so the text is built from the same cost before the
    // click.
    click_on(strf("Repair flight (%s CR)", thousands(g.flights->repair_cost())));
    // Contains compares whole lines, so this matches just when the armor and hull figures are gone
    // from the line, which means the repair was done.
    EXPECT_THAT(lines(), Contains("On the flight deck"));
    undock();
    click_on("Launch");
    EXPECT_EQ(last_message(), "Launched Settler #70");
    EXPECT_THAT(lines(), Contains("Guarding"));
    click_on("Recall");
    EXPECT_TRUE(was_told("1 flight frigate returning to the flight deck"));
}

} // namespace kt
