/*
 * Plays the fitting window with simulated mouse and keys, then checks what the game itself has
 * recorded: the flown ship's fitting, hangar, hold, drone bay and the figures of the fit sheet.
 * The fixture strips the ship, empties the hangar and opens the window, so its tests can compare
 * exact slots and counts. Points to click are looked up from the controls and texts on screen, so
 * a change needs a frame before its result can be found there. The later tests open the autofit
 * dialog on the same window, and one test checks the ring's geometry without any game.
 */
#include "engine/ui/popup_menu.h"
#include "engine/ui/view.h"
#include "game/account.h"
#include "game/fitting/slots.h"
#include "game/fitting/workbench.h"
#include "game/fleet/fleet.h"
#include "game/fleet/flights.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/trade/stock.h"
#include "screen/windows/fit_sheet.h"
#include "screen/windows/fitting_ring.h"
#include "screen/windows/item_drag.h"
#include "tests/screen/screen_test.h"

namespace kt {

class FittingTest : public ScreenTest {
protected:
    // Ship and hangar are emptied before the window opens, so it starts from the bare state; half
    // a second then passes before a test looks up a position.
    FittingTest() {
        Workbench(game()).strip(); // two slots of each type
        game().stores.hangar().clear();
        game().flown().drones.clear();
        screen().open();
        run_for(0.5);
    }

    FittingWindow& screen() { return hud().window<FittingWindow>(); }
    // Slots are numbered through all types: on the stripped ship 0 and 1 are high, and 2 is the
    // first of the next type. The slot must exist, because the result of find() is used unchecked;
    // whether there is one is asked with find() directly.
    Vec2 slot(int number) {
        return static_cast<Control*>(screen().find(strf("slot %d", number)))->canvas_rect().center();
    }
    // The slots stand around their parent's centre, so this point is on none of them.
    Vec2 beside_slots() { return static_cast<Control*>(screen().find("slot 0")->parent())->canvas_rect().center(); }
    // Steps a frame first, so that the latest texts are searched. Only the leftmost 240 units of
    // the window count, since the same name may be written elsewhere too. A missing row throws and
    // names the text, instead of sending the click to a wrong place.
    Vec2 row(std::string_view text) { // of the browser
        step();
        for (const Canvas::Text& shown : app().view().texts())
            if (shown.text == text && shown.at.x < screen().canvas_rect().x + 240) return shown.at + Vec2(4, -3);
        throw std::runtime_error(strf("no row %s", text));
    }
    // A flight slot of -1 asks for the sheet of the flown ship. A missing row gives "", so
    // comparing with "" checks that a figure isn't listed at all.
    std::string figure(std::string_view label, int flight_slot = -1) {
        for (const StatRow& row : fit_sheet(game(), flight_slot))
            if (row.label == label) return row.value;
        return "";
    }
    // The store is changed directly here, so the game has to be told of it afterwards.
    void have(std::string_view id, long long count = 1) {
        game().stores.add(Store::HANGAR, id, count);
        game().station_changed();
    }
};

TEST_F(FittingTest, ALaserFromTheMarketRaisesTheDamage) {
    EXPECT_EQ(figure("Damage per second"), "0.0");
    game().trade.buy_module("pulse_laser_1");
    EXPECT_TRUE(screen().shown());
    drag(row("Pulse Laser I"), slot(1));
    EXPECT_EQ(game().flown().fitting[1], "pulse_laser_1");
    EXPECT_GT(std::stod(figure("Damage per second")), 1);
    EXPECT_EQ(ship().modules[1].id(), "pulse_laser_1");

    drag(slot(1), slot(0)); // another place of the same type
    EXPECT_EQ(game().flown().fitting[0], "pulse_laser_1");
    drag(slot(0), beside_slots()); // let go between the slots it stays
    EXPECT_EQ(game().flown().fitting[0], "pulse_laser_1");
    drag(slot(0), slot(2)); // no place for it: off the ring
    step();
    EXPECT_EQ(game().flown().fitting[0], "");
    // Taken off the ring, the laser isn't lost: the one that was bought is back in the hangar.
    EXPECT_EQ(game().stores.hangar().get("pulse_laser_1"), 1);
}

TEST_F(FittingTest, ADragThatIsBrokenOffChangesNothing) {
    have("pulse_laser_1");
    screen().fit_from(Store::HANGAR, "pulse_laser_1");
    step();
    move(slot(0));
    press();
    // This is far from any slot, so without the Escape the release would count as a drop
    // elsewhere.
    move(slot(0) + Vec2(0, -300));
    key(Key::ESCAPE);
    release();
    step();
    EXPECT_EQ(game().flown().fitting[0], "pulse_laser_1");

    move(slot(0));
    press();
    move(slot(0) + Vec2(0, -300));
    // Without a drag under way the check after the switch would pass for no reason.
    ASSERT_TRUE(app().view().drag());
    // No step follows before the check, so the drag has to end within the switch itself, not on
    // the next frame.
    game().fleet->switch_to(game().fleet->add_pilot({.name = "Ada"})->id);
    EXPECT_FALSE(app().view().drag()) << "it would end on Ada's ship";
}

TEST_F(FittingTest, AStackFromAnotherWindowLightsItsSlotsAndGivesOneModule) {
    game().flown().cargo_items = {{"rail_1", 5}, {"slug_iron", 9}};
    // The pointer rests between the slots, so the window has to choose the place: slot 0, the
    // first free high one.
    move(beside_slots());
    // The drag is started by hand, since the window it would come from isn't open. It carries a
    // module and ammunition together, and only the module decides which slots light up.
    app().view().start_drag(std::make_unique<ItemDrag>(Store::HOLD, Stacks{{"rail_1", 5}, {"slug_iron", 9}}));
    EXPECT_EQ(screen().drag_type, Slot::HIGH);
    release();
    EXPECT_EQ(screen().drag_type, Slot::NONE);
    EXPECT_EQ(game().flown().fitting[0], "rail_1");
    // One rail of five is fitted, which leaves 4; the slugs go into no slot and stay at 9.
    EXPECT_EQ(game().flown().cargo_items, (ItemCounts{{"rail_1", 4}, {"slug_iron", 9}}));
}

TEST_F(FittingTest, ADoubleClickFindsAFreeSlotOrSaysHowToSwap) {
    // Three lasers for two high slots: the first two double clicks fill them, the third is
    // refused, and 3 - 2 = 1 stays in the hangar.
    have("pulse_laser_1", 3);
    for (int i = 0; i < 3; ++i) {
        move(row("Pulse Laser I"));
        press(MouseButton::LEFT, true);
        release();
    }
    EXPECT_EQ(last_message(), "No free high slot - drop it on a fitted high module to swap");
    EXPECT_EQ(game().stores.hangar(), (ItemCounts{{"pulse_laser_1", 1}}));
    have("cap_laser_1");
    screen().fit_from(Store::HANGAR, "cap_laser_1");
    EXPECT_THAT(last_message(), StartsWith(GameData::item_name("cap_laser_1"))) << "which no swap would mend";
}

TEST_F(FittingTest, DronesGoInAndOutByHand) {
    have("drone_light_1", 2);
    const Vec2 drone = row(GameData::item_name("drone_light_1"));
    move(drone);
    press(MouseButton::LEFT, true);
    release();
    EXPECT_EQ(game().flown().drones.get("drone_light_1"), 1);
    // Pulling at the count must not pull the drone out, so the bay still has its one.
    drag(row("x1"), row("MODULES") + Vec2(20, 150)); // the row's count, which is no chip
    EXPECT_EQ(game().flown().drones.get("drone_light_1"), 1);
    screen().unload_drone("drone_light_1", 1, Store::HOLD);
    EXPECT_EQ(game().flown().cargo_items.get("drone_light_1"), 1);
}

TEST_F(FittingTest, InSpaceTheScreenIsLocked) {
    // One is fitted and one is left over, so the attempt in space has a module to work with.
    have("afterburner_1", 2);
    screen().fit_from(Store::HANGAR, "afterburner_1");
    // Both figures are read while the afterburner is idle, to be compared with those of the
    // running one.
    const std::string speed = figure("Max speed"), fast = figure("With propulsion");
    undock();
    screen().open();
    run_for(0.5);
    // Messages from before are dropped, so the check below covers only the two attempts in space:
    // both are refused without a word.
    forget_messages();
    drag(slot(2), slot(2) + Vec2(0, -400));
    step();
    screen().fit_from(Store::HANGAR, "afterburner_1");
    EXPECT_EQ(game().flown().fitting[2], "afterburner_1");
    EXPECT_TRUE(messages().empty());

    game().ship_orders.toggle_module(2);
    run_for(2);
    ASSERT_TRUE(ship().modules[2].active);
    EXPECT_EQ(figure("Max speed"), speed) << "what runs isn't counted twice";
    EXPECT_EQ(figure("With propulsion"), fast);
}

TEST_F(FittingTest, InSpaceTheRingIsThatOfWhoeverFlies) {
    fly("stronghold");
    // The new pilot's ship has six slots, 0 to 5, far fewer than the flown one with its slot 21.
    const ShipRecord frigate{.type = "wren"};
    const int before = game().pilot.id;
    const int mira = game().fleet->add_pilot({.name = "Mira"}, &frigate)->id;
    undock();
    screen().open();
    ASSERT_TRUE(screen().find("slot 21"));
    game().fleet->switch_to(mira);
    step();
    EXPECT_TRUE(screen().find("slot 5"));
    EXPECT_FALSE(screen().find("slot 6")) << "the new ship has none";

    game().fleet->switch_to(before);
    run_for(0.5);
    move(slot(21));
    // The button goes down on a slot that the switch removes while it is held; the release then
    // must not open a menu for it.
    press(MouseButton::RIGHT);
    game().fleet->switch_to(mira); // by a key
    run_for(0.5);
    release(MouseButton::RIGHT);
    EXPECT_FALSE(hud().menu->visible()) << "the slot under the button is gone";

    // The ship changes while the window is minimized, so the ring has to be brought up to date
    // when it opens again.
    screen().minimize();
    game().fleet->switch_to(before);
    screen().open();
    step();
    EXPECT_TRUE(screen().find("slot 21"));
}

TEST_F(FittingTest, AFrigateOfTheFlightTakesTheRing) {
    fly("stronghold");
    EXPECT_THAT(figure("Wing bonuses"), StartsWith("+30% "));
    const int frigate = game().ships.add("wren").uid;
    // Flight slots count from 0 here but from 1 on the screen, so index 1 is shown as "flight slot
    // 2".
    game().flights->load_frigate(1, frigate);
    have("pulse_laser_1");
    screen().edit_flight(1);
    EXPECT_EQ(screen().bench().hull(), "wren");
    step();
    EXPECT_TRUE(app().view().shows_text("flight slot 2 of your"));
    drag(row("Pulse Laser I"), slot(1));
    // The module goes to the frigate being edited, and the flown ship's own fitting stays empty.
    EXPECT_EQ(game().flights->hangar()[1].fitting[1], "pulse_laser_1");
    EXPECT_EQ(fitted_count(game().flown().fitting), 0);
    EXPECT_GT(std::stod(figure("Damage per second", 1)), 1) << "it needs no ammunition";
    EXPECT_EQ(figure("Cargo hold", 1), "");

    // The damage gives the repair button its reason to show. It is still there after undocking, so
    // only the place can hide the button then.
    game().flights->hangar()[1].armor = 0.5;
    EXPECT_TRUE(shows("Repair flight"));
    undock();
    EXPECT_FALSE(shows("Repair flight")) << "only a station does it";
    dock();

    // The frigate is unloaded while it is being edited, and the window has to fall back to the
    // flown ship.
    game().flights->unload_frigate(1);
    step();
    EXPECT_EQ(screen().bench().hull(), "stronghold");
    EXPECT_FALSE(app().view().shows_text("flight slot 2 of your"));
}

TEST(SlotRing, SlotsCloseUpAndShrinkBeforeTheyTouch) {
    const SlotRing ring({330, 330});
    EXPECT_EQ(ring.radius, 139);
    // Steps are degrees between neighbours. Up to six slots keep size 40, with an arc of 46
    // between centres: 139 x 18.96 degrees. From seven on they share about 101 degrees, 6 x 16.84
    // or 7 x 14.43, and the size is the arc less 5: 40.85 - 5 = 35.85 for seven. Nine would come
    // to 25.64 and get 26.
    const struct {
        int slots;
        double step, size;
    } cases[] = {{1, 0, 40}, {6, 18.96, 40}, {7, 16.84, 35.85}, {8, 14.43, 30.02}, {9, 12.63, 26}};
    for (const auto& c : cases) {
        EXPECT_NEAR(ring.span(c.slots).step, c.step, 0.01);
        EXPECT_NEAR(ring.span(c.slots).size, c.size, 0.01);
    }
}

// ---- the planner's dialog

TEST_F(FittingTest, TheDialogNamesWhatIsOutOfStockAndOffersTheRest) {
    game().account.credits = 10'000'000;
    game().stores.hangar().clear();
    fly("wren");
    // The plan wants two lasers and none is owned: one can be bought, which empties the stock, and
    // the other is listed as missing.
    game().stock->set_level("pulse_laser_1", 1);
    game().stock->set_level("drone_light_1", 0);
    screen().autofit_open();
    run_for(0.3);
    EXPECT_TRUE(app().view().shows_text("out of stock here: 1x Pulse Laser I (at "));
    key(Key::ENTER);
    EXPECT_THAT(last_message(), StartsWith("Autofit: 6 modules fitted"));
    EXPECT_EQ(std::ranges::count(game().flown().fitting, "pulse_laser_1"), 1);
    EXPECT_EQ(game().stock->left("pulse_laser_1"), 0);

    // With the first plan fitted, the second finds nothing to buy, and confirming it leaves the
    // fitting as it was.
    const Fit before = game().flown().fitting;
    screen().autofit_open();
    run_for(0.3);
    EXPECT_TRUE(app().view().shows_text("Everything in this plan is already yours."));
    key(Key::ENTER);
    EXPECT_EQ(game().flown().fitting, before);
}

TEST_F(FittingTest, APlanIsReadFromItsTop) {
    // Only a plan longer than the dialog can scroll at all, as this hull's does.
    fly("leviathan");
    screen().autofit_open();
    const Vec2 place = place_of("Mid slot 5");
    move(place);
    turn_wheel(MouseButton::WHEEL_DOWN, 2);
    EXPECT_LT(place_of("Mid slot 5").y, place.y);
    // The scroll position must not survive closing: the row has to be back exactly where it was
    // before the wheel turned.
    key(Key::ESCAPE);
    screen().autofit_open();
    EXPECT_EQ(place_of("Mid slot 5"), place);
}

TEST_F(FittingTest, TheDialogSaysWhatIsMissing) {
    game().account.credits = 10;
    screen().autofit_open();
    run_for(0.3);
    EXPECT_TRUE(app().view().shows_text("Buy & fit ("));
    key(Key::ENTER);
    EXPECT_EQ(game().account.credits, 10) << "the button is grey";
    screen().autofit_open();
    click(place_of("Only modules I own"));
    EXPECT_TRUE(shows("This plan is empty."));
    // Turns the restriction off again, before the hangar gets its first module.
    click(place_of("Only modules I own"));
    have("rail_1");
    screen().autofit_open();
    // Only the one rail is owned, so one module is fitted and nothing is bought.
    click(place_of("Fit owned only"));
    EXPECT_EQ(last_message(), "Autofit: 1 module fitted");
    game().account.credits = 10'000'000;
    screen().autofit_open();
    run_for(0.3);
    key(Key::ENTER);
    EXPECT_THAT(last_message(), StartsWith("Autofit: 6 modules fitted · bought "));
    EXPECT_LT(game().account.credits, 10'000'000);
}

} // namespace kt
