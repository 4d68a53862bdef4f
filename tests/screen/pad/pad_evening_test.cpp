/*
 * Plays stretches of the game through pad buttons and sticks and checks what came of them in the
 * game's state, the last message or the texts on the screen. The fixture adds moves in the world,
 * such as selecting by kind, undocking and walking, to the focus helpers it inherits. Tests find
 * their way by visible text, so a changed label or order of controls can break them. Windows need
 * a moment before they have their places and the focus, which is why settle() stands between
 * opening something and using it. Credits, cargo and hangar are often set directly.
 */
#include "engine/ui/button.h"
#include "engine/ui/panel.h"
#include "game/account.h"
#include "game/core/weapon_groups.h"
#include "game/fleet/fleet.h"
#include "game/industry.h"
#include "game/missions/missions.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/raids/raids.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/stores.h"
#include "screen/keys/controls.h"
#include "screen/pad/screen_fit.h"
#include "screen/station/station_interior.h"
#include "screen/windows/industry_window.h"
#include "screen/windows/market_window.h"
#include "screen/windows/raids_window.h"
#include "screen/windows/star_map.h"
#include "screen/windows/star_map_canvas.h"
#include "tests/screen/pad/pad_test.h"

namespace kt {

// An evening's play from the first screen on, with nothing but a pad.
class PadEvening : public PadTest {
protected:
    PadEvening() { take_pad(); }

    // Closes the running game and starts it again with begins cleared, so the test meets the
    // screen that comes before play. The flag has to change before start(), and the pad is taken
    // again because the new run hasn't seen it yet.
    void start_at_the_first_screen() {
        close();
        begins = false;
        start();
        take_pad();
        settle();
    }
    // In space, with the shoulder.
    bool select(ObjectKind kind) {
        // Looks before it presses, so an object of that kind that is already selected stays. ok()
        // comes first because the selection can be empty or gone. The 80 presses are a bound: a
        // kind that can't be reached gives false instead of an endless loop.
        for (int i = 0; i < 80; ++i) {
            if (ok(game().ship_orders.selected) && game().ship_orders.selected->kind == kind) return true;
            pad(PadButton::RIGHT_SHOULDER);
        }
        return false;
    }
    void leave_station() {
        choose_from_start("Undock");
        run_for(1);
        close_windows();
    }
    // With the left stick, across first. The pilot keeps looking towards the hangar.
    void walk_to(const Vec2& to) {
        for (const int axis : {0, 1}) {
            // The sign is fixed before the walk, so the rest of the way times the sign shrinks
            // towards zero and turns negative past the goal; an overshoot ends the wait, too. From
            // 0 to -20.5 the sign is -1, and at -20.3 the rest is 0.2, less than 0.3, so the stick
            // is let go.
            const double way = to[axis] - hud().interior->place()[axis], sign = way < 0 ? -1 : 1;
            const PadAxis stick = axis == 0 ? PadAxis::LEFT_X : PadAxis::LEFT_Y;
            push(stick, sign);
            run_until([&] { return (to[axis] - hud().interior->place()[axis]) * sign < 0.3; }, 30);
            push(stick, 0);
            run_for(0.5);
        }
    }
    // And opens the market there.
    void walk_to_outfitter() {
        choose_from_start("Walk the station");
        // Two legs, because walk_to goes across first: a single call with the second goal would go
        // the whole way to -20.5 before it turned to -5.
        walk_to({0, -5});
        walk_to({-20.5, -5});
        pad(PadButton::A);
        settle();
    }
};

TEST_F(PadEvening, MinesTheFirstOre) {
    start_at_the_first_screen();
    ASSERT_TRUE(view().top_popup());
    go_to("Veil Militia");
    pad(PadButton::DOWN); // to "Begin", not to "Quit"
    pad(PadButton::A);
    settle();
    EXPECT_FALSE(app().quits() || view().top_popup());
    EXPECT_THAT(last_message(), HasSubstr("{@gp_menu}")) << "and not a key that nobody here has";
    leave_station();
    ASSERT_FALSE(game().is_docked());

    ASSERT_TRUE(select(ObjectKind::BELT));
    pad(PadButton::DOWN);
    EXPECT_TRUE(run_until([&] { return ship().nav == Nav::STOP; }));
    run_for(1);
    ASSERT_TRUE(select(ObjectKind::ASTEROID));
    pad(PadButton::UP);
    run_until([&] { return ship().surface_distance_to(*game().ship_orders.selected) < 60; });
    pad(PadButton::A);
    EXPECT_TRUE(run_until([&] { return ship().is_locked(game().ship_orders.selected); }, 20));
    // While the right trigger is held, A, B and X work modules; without it A has just locked the
    // rock. Pressing all three spares the test from knowing which of them has the mining beam.
    push(PadAxis::RIGHT_TRIGGER, 1);
    for (const PadButton button : {PadButton::A, PadButton::B, PadButton::X}) pad(button);
    push(PadAxis::RIGHT_TRIGGER, 0);
    EXPECT_TRUE(run_until([&] { return game().flown().cargo_ore.size() > 0; }, minutes(2)));
}

TEST_F(PadEvening, FindsAMinimizedWindowInTheListOfAll) {
    layer().fit->set_text_scale(1.3); // so that the list is too short for all
    start_at_the_first_screen();
    press_on("Begin");
    hud().open_windows().front()->minimize();
    EXPECT_TRUE(shows("Controller"));
}

TEST_F(PadEvening, IsWelcomedBackWithoutAKey) {
    game().pilot_pending = false;
    game().save();
    start_at_the_first_screen();
    EXPECT_FALSE(was_told("Welcome"));
    press_on("Play");
    EXPECT_THAT(last_message(), AllOf(StartsWith("Welcome"), HasSubstr("{@gp_menu}")));
}

TEST_F(PadEvening, FightsWithAWholeGroup) {
    // The miner sits between the lasers, so the group has to reach slots 0 and 2, which aren't
    // neighbours.
    fly("talon", {"pulse_laser_1", "miner_1", "pulse_laser_1"});
    pad(PadButton::BACK);
    press_on("FITTING");
    go_to("OFFENSE"); // in the column that has the groups, too
    press_on("All weapons: 1");
    EXPECT_TRUE(WeaponGroups::any_groups(game()));
    leave_station();
    // The group's button shows how many weapons it fires. The loop takes textures lower than 14
    // for pictures of pad buttons and makes sure that none of them lies on that count.
    const Vec2 count = place_of("x2");
    for (const Canvas::Shape& shape : view().shapes()) {
        const bool is_key = shape.kind == Canvas::Shape::TEXTURE && shape.bounds.h < 14;
        EXPECT_FALSE(is_key && shape.bounds.contains(count)) << "the button that fires them can't be read";
    }

    // Held by a Ref, because the ship ceases to exist once it is shot: ok(pirate) turning false is
    // how the victory is noticed further down.
    const Ref<Ship> pirate = game().pirates.add(game().pirates.pick_hull());
    pirate->set_position(ship().position() + Vec3(60, 0, 0));
    run_for(1);
    ASSERT_TRUE(select(ObjectKind::SHIP));
    pad(PadButton::A);
    ASSERT_TRUE(run_until([&] { return ship().is_locked(pirate); }, 20));
    push(PadAxis::RIGHT_TRIGGER, 1);
    pad(PadButton::A);
    push(PadAxis::RIGHT_TRIGGER, 0);
    EXPECT_TRUE(ship().modules[0].active && ship().modules[2].active);
    EXPECT_TRUE(run_until([&] { return !ok(pirate); }, minutes(3)));
    run_for(1);
    ASSERT_TRUE(select(ObjectKind::WRECK));
    pad(PadButton::RIGHT);
    EXPECT_TRUE(run_until([&] { return game().flown().cargo_items.size() > 0; }));
}

TEST_F(PadEvening, DocksAndSellsSeveralStacksAtOnce) {
    leave_station();
    game().flown().cargo_ore = {{"Ferrite", 100}, {"Cobaltine", 20}, {"Lumenite", 5}};
    ASSERT_TRUE(select(ObjectKind::STATION));
    pad(PadButton::RIGHT);
    ASSERT_TRUE(run_until([&] { return game().is_docked(); }));
    settle();
    press_on("INVENTORY");
    for (const char* ore : {"Ferrite", "Cobaltine"}) {
        go_to(ore);
        pad(PadButton::LEFT_STICK);
    }
    settle();
    press_on("Sell");
    pad(PadButton::A); // the question's first answer
    EXPECT_THAT(last_message(), StartsWith("Sold 2 stacks"));
    settle();
    EXPECT_EQ(game().flown().cargo_ore.size(), 1);
    EXPECT_FALSE(layer().focus->focused()->costs) << "the next press would sell the rest";
}

TEST_F(PadEvening, AcceptsMissionsAndKeepsThem) {
    pad(PadButton::BACK);
    press_on("MISSIONS");
    for (int i = 0; i < 3; ++i) {
        go_to("Accept");
        pad(PadButton::A);
        // Clock::advance lets 0.6 seconds pass without running frames between, as one slow frame
        // would; the other rounds wait 0.1 seconds in frames. In both cases the second press must
        // not accept another mission, so round i ends with i + 1 of them.
        i == 0 ? Clock::advance(0.6) : run_for(0.1); // after a slow frame, too
        pad(PadButton::A);
        settle();
        EXPECT_EQ(game().missions->active.size(), i + 1u) << "two quick presses are for one mission";
        EXPECT_FALSE(layer().focus->focused()->costs) << "the next press would abandon one";
    }
}

TEST_F(PadEvening, BuysAModuleAndFitsIt) {
    game().account.credits = 10'000;
    walk_to_outfitter();
    go_to("3,000 CR");
    pad(PadButton::RIGHT); // from the row to its first button
    // 10,000 credits pay for three at 3,000 each, with 1,000 left. Quick presses on a module all
    // count, unlike those on a ship or a blueprint.
    for (int i = 0; i < 3; ++i) pad(PadButton::A), run_for(0.1);
    settle();
    EXPECT_EQ(game().stores.hangar().get("shield_booster_1"), 3) << "all three presses were for it";
    close_windows();
    pad(PadButton::B); // and back to the station's window
    settle();
    press_on("FITTING");
    go_to("Shield Booster I");
    pad(PadButton::X);
    EXPECT_EQ(game().flown().fitting[game().ship_orders.slot_of(Slot::MID, 0)], "shield_booster_1");
    pad(PadButton::RIGHT); // to the ring
    pad(PadButton::A);
    EXPECT_TRUE(view().top_popup()) << "what can be done with a slot";
}

TEST_F(PadEvening, ConfirmsARowAtItsKioskToBuyThere) {
    game().account.credits = 100;
    walk_to_outfitter();
    go_to("3,000 CR");
    pad(PadButton::A);
    EXPECT_THAT(last_message(), HasSubstr("credits")) << "why the button is grey";
    EXPECT_FALSE(view().top_popup());
    game().account.credits = 10'000;
    settle();
    pad(PadButton::A);
    settle();
    ASSERT_TRUE(view().top_popup());
    EXPECT_GE(view().top_popup()->as<PopupMenu>()->focused_item(), 0) << "the next press does something";
    choose("Buy (");
    EXPECT_EQ(game().stores.hangar().get("shield_booster_1"), 1);
}

TEST_F(PadEvening, BuysOneShipWithTwoQuickPresses) {
    // Enough for twelve ships at 8,000, so it isn't a lack of money that stops the second press.
    game().account.credits = 100'000;
    const int before = game().ships.count();
    pad(PadButton::BACK);
    press_on("SHIPYARD");
    go_to("8,000 CR");
    pad(PadButton::RIGHT);
    pad(PadButton::A), run_for(0.1), pad(PadButton::A);
    settle();
    EXPECT_EQ(game().ships.count(), before + 1);
}

TEST_F(PadEvening, BuysOneBlueprintAndStartsOneJobWithTwoQuickPresses) {
    game().account.credits = 100'000;
    game().industry.unlock("bp_slug_iron");
    // More than one job takes, so a second job could start if the second press were taken for one.
    game().stores.hangar() = {{"mat_ferrosteel", 1600}, {"mat_cobalt", 300}};
    hud().window<IndustryWindow>().show_tab(IndustryWindow::BLUEPRINTS);
    settle();
    // The text is looked up once and both presses go to whatever has the focus then, 0.1 seconds
    // apart. A second press that was taken would replace the message of the first, which is what
    // the checks on last_message() notice.
    const auto press_twice = [&](std::string_view text) {
        go_to(text);
        pad(PadButton::A), run_for(0.1), pad(PadButton::A);
        settle();
    };
    press_twice("7,500 CR");
    EXPECT_THAT(last_message(), StartsWith("Unlocked")) << "and isn't refused";
    press_twice("Start job");
    EXPECT_THAT(last_message(), StartsWith("Job started"));
    EXPECT_EQ(game().industry.jobs.size(), 1);
}

TEST_F(PadEvening, SellsAllOreInTheMarket) {
    game().flown().cargo_ore = {{"Ferrite", 100}, {"Cobaltine", 20}};
    auto& market = hud().window<StationMarket>();
    market.show_category("own/ore");
    market.open();
    for (const char* search : {"nothing", ""}) {
        market.search->set_text(search);
        market.renew();
        settle();
        pad(PadButton::A); // from the category to its goods
        EXPECT_FALSE(layer().focus->focused()->costs) << "the next press would sell it";
    }
    go_to("Ferrite");
    press_on("Sell All Ore");
    EXPECT_TRUE(game().flown().cargo_ore.empty());
}

TEST_F(PadEvening, ReadsOfGoodsInSpace) {
    leave_station();
    show_in_market(hud(), "miner_1");
    settle();
    go_to("1,500 CR");
    pad(PadButton::A);
    settle();
    ASSERT_TRUE(view().top_popup());
    choose("Show Info");
    EXPECT_TRUE(shows("Mining"));
}

TEST_F(PadEvening, FitsOneModuleAfterTheOther) {
    game().stores.hangar() = {{"afterburner_1", 1}, {"cargo_expander_1", 1}};
    pad(PadButton::BACK);
    press_on("FITTING");
    go_to("Cargo Expander I");
    // X fits what has the focus, and the fitted module leaves the list. Both get fitted if the
    // focus has moved on to the other one in between, without going up or down.
    pad(PadButton::X), settle();
    pad(PadButton::X), settle();
    EXPECT_EQ(game().stores.hangar().size(), 0) << "the second press met the module before the last";
    EXPECT_TRUE(layer().focus->focused()->is_inside(*hud().open_windows().front()));
}

TEST_F(PadEvening, GoesFromTheOptionsOfAPlanToWhatCarriesItOut) {
    game().stores.hangar() = {{"rail_1", 1}};
    // With millions the plan can be bought and Buy & fit comes first below the options; with 10
    // credits the focus has to pass it and land on Fit owned only, for which the owned rail_1
    // gives something to fit. Both pairs deduce to the same type, int and const char*, which the
    // list in braces needs.
    for (const auto& [credits, button] : {std::pair(10'000'000, "Buy & fit"), std::pair(10, "Fit owned only")}) {
        game().account.credits = credits;
        pad(PadButton::BACK);
        press_on("FITTING");
        press_on("Autofit");
        go_to("Buy Tech II");
        pad(PadButton::DOWN);
        EXPECT_THAT(view().focused()->as<Button>()->text(), StartsWith(button));
        pad(PadButton::B);
        close_windows();
    }
}

TEST_F(PadEvening, AddsAPilotToTheFleet) {
    choose_from_start("Windows...");
    press_on("Fleet");
    press_on("+ Add pilot");
    press_on("Choose"); // a new one
    for (int i = 0; i < 6; ++i) pad(PadButton::DOWN); // to "Begin", not to "Cancel"
    pad(PadButton::A);
    EXPECT_EQ(game().fleet->count(), 2);
}

TEST_F(PadEvening, OpensTheOrdersOfAnItemAndGoesOnToThem) {
    pad(PadButton::BACK);
    press_on("MARKET ORDERS");
    for (int i = 0; i < 4; ++i) pad(PadButton::DOWN);
    settle();
    const Control* const list = view().focused();
    pad(PadButton::A);
    EXPECT_NE(view().focused(), list);
    EXPECT_TRUE(shows("PLACE YOUR OWN ORDER")) << "the first press left the item";
}

TEST_F(PadEvening, HiresFewerWingmenUntilNoneIsLeft) {
    pad(PadButton::BACK);
    choose_from_start("Windows...");
    press_on("Raids");
    go_to("Brood Crucible");
    pad(PadButton::A); // from the card to its first button
    // Six presses are more than there are wingmen to let go. Once the count is at zero the rest
    // must do nothing, and hire holding one entry shows that they didn't wander to another raid's
    // buttons.
    for (int i = 0; i < 6; ++i) pad(PadButton::A), run_for(0.5);
    EXPECT_EQ(game().raids->hire_count("brood"), 0);
    EXPECT_EQ(game().raids->hire.size(), 1) << "the last presses met another raid";
}

TEST_F(PadEvening, FindsTheWayOutOfARaid) {
    leave_station();
    choose_from_start("Windows...");
    press_on("Raids");
    go_to("Brood Crucible");
    pad(PadButton::A); // from the card to its first button
    for (int i = 0; i < 6; ++i) pad(PadButton::A), run_for(0.5);
    press_on("Enter raid");
    ASSERT_TRUE(run_until([&] { return !game().raids->active.empty() && !game().busy(); }, 20));
    auto& window = hud().window<RaidsWindow>();
    for (int i = 0; i < 2; ++i) {
        choose_from_start("Windows...");
        press_on("Raids");
        EXPECT_NO_THROW(place_of("Leave raid", &window)) << "it can be pressed";
        go_to("Siege of the Sunforge");
        close_windows();
    }
}

TEST_F(PadEvening, PicksADestinationOnTheMapAndJumps) {
    leave_station();
    choose_from_start("Windows...");
    press_on("Star map");
    pad(PadButton::RIGHT_STICK);
    const StarMapCanvas& map = *hud().window<StarMap>().canvas;
    const SystemDef& next = GameData::SYSTEMS[GameData::SYSTEMS["Halcyon"].links[0]];
    // to_canvas counts from the map's own corner, so the place of the canvas is added before the
    // cursor goes there.
    point_at(map.canvas_rect().position() + map.to_canvas(next.map));
    pad(PadButton::A);
    settle();
    EXPECT_EQ(game().pilot.destination, next.id);
    pad(PadButton::RIGHT_STICK);
    close_windows();
    choose_from_start("Autopilot");
    EXPECT_TRUE(run_until([&] { return game().pilot.system == next.id; }));
}

TEST_F(PadEvening, PutsLockOnAnotherButtonAndFindsItInTheHint) {
    leave_station();
    const auto hint = [&] { // the width of its last picture
        // Each texture overwrites the width, so the last one in the list counts. Comparing widths
        // is enough here because the pictures of the two buttons differ in theirs.
        double width = 0;
        for (const auto& shape : view().shapes())
            if (shape.kind == Canvas::Shape::TEXTURE) width = shape.bounds.w;
        return width;
    };
    const double before = hint();
    choose_from_start("Controls");
    go_to("Confirm");
    const double row = view().focused()->canvas_rect().y;
    pad(PadButton::A);
    settle();
    EXPECT_EQ(view().focused()->canvas_rect().y, row) << "the frame left what waits for a button";
    pad(PadButton::LEFT_SHOULDER); // whose picture is wider
    settle();
    EXPECT_TRUE(shows("RB: select")) << "the other one has no button any more";
    EXPECT_GT(hint(), before);
    EXPECT_EQ(hint(), Controls::instance->glyph("gp_confirm").size.x);
    close_windows();
    game().pirates.add(game().pirates.pick_hull()).set_position(ship().position() + Vec3(60, 0, 0));
    run_for(1);
    ASSERT_TRUE(select(ObjectKind::SHIP));
    pad(PadButton::LEFT_SHOULDER);
    EXPECT_TRUE(run_until([&] { return ship().is_locked(game().ship_orders.selected); }, 20));
}

} // namespace kt
