/*
 * Plays the market windows through the hud as a player would, with clicks, keys and walks to
 * kiosks, then reads back the texts shown, the credits and the stores. The helpers of the fixture
 * find a row by its title and work within it, while time is run forward so that the windows can
 * follow. Many tests depend on where the pilot is: at the right kiosk a row offers "Buy",
 * elsewhere "Set waypoint", and in space the prices are only for reading. Several compare the
 * address of a row before and after a change, to tell an updated row from one made anew.
 */
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "game/account.h"
#include "game/industry.h"
#include "game/ore_prices.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/trade/stock.h"
#include "game/travel.h"
#include "screen/hud.h"
#include "screen/windows/goods_row.h"
#include "screen/windows/market_offers.h"
#include "screen/windows/market_window.h"
#include "tests/engine/ui/find.h"
#include "tests/game/own_structure.h"
#include "tests/screen/station/walk.h"

namespace kt {

class MarketTest : public WalkTest {
protected:
    StationMarket& market() { return hud().window<StationMarket>(); }
    void open_market() {
        hud().open_service("Market");
        run_for(0.3);
    }
    // The centre is read once, before the press, so the release lands on the same point even if
    // the list moves in between. Both events carry the modifiers.
    void click_holding(const Control& row, bool shift, bool ctrl) {
        const Vec2 at = row.canvas_rect().center();
        for (const bool pressed : {true, false}) {
            InputEvent event{.kind = InputKind::MOUSE_BUTTON, .pressed = pressed, .shift = shift, .ctrl = ctrl};
            event.button = MouseButton::LEFT;
            event.canvas = at;
            app().send(event);
            run_for(0.5);
        }
    }
    // Matches the start of a title, so "Mining Beam I" would also match "Mining Beam II", and the
    // first in the list wins. The short run beforehand lets a pending change reach the rows. The
    // reference is to the live row, which a rebuilt list would replace.
    const GoodsRow& row_of(std::string_view name) {
        run_for(0.1);
        for (const Control* row : market().list_box->controls())
            if (const auto* goods = row->as<GoodsRow>(); goods && goods->title->text().starts_with(name)) return *goods;
        throw std::runtime_error(strf("no row for %s", name));
    }
    // The button is looked up inside the row, since other rows can have one with the same text.
    void press_in_row(std::string_view name, std::string_view button) { click(place_of(button, &row_of(name))); }
};

TEST_F(MarketTest, APlayerBuysTheLastOneAndWaitsForTheNext) {
    // With a level of 1, the first purchase empties the shelf: 5000 - 1500 leaves 3500 credits,
    // and the second press must leave them there.
    game().stock->set_level("miner_1", 1);
    walk_to_kiosk("outfitter");
    open_market();
    click(*market().search);
    type("mining beam i");
    press_in_row("Mining Beam I", "Buy");
    EXPECT_EQ(game().stores.count(Store::HANGAR, "miner_1"), 2);
    EXPECT_EQ(game().account.credits, 3500);
    EXPECT_THAT(row_of("Mining Beam I").note->text(), HasSubstr("OUT OF STOCK (next in "));
    press_in_row("Mining Beam I", "Buy");
    EXPECT_EQ(game().account.credits, 3500) << "an empty shelf sells nothing";

    // Advances the clock by exactly the wait that the stock reports, so one piece is back and not
    // more. The run after it gives the open window time to show that.
    Clock::advance(game().stock->restock_in("miner_1"));
    run_for(2);
    EXPECT_EQ(row_of("Mining Beam I").note->text(), "you have 2  ·  1 in stock");
    press_in_row("Mining Beam I", "Buy");
    EXPECT_EQ(game().account.credits, 2000);

    hud().close_windows();
    walk_to_kiosk("munitions");
    open_market();
    market().search->set_text("iron slug");
    // Text set from code is followed by renew, so that the list is filtered by it before a row is
    // looked up.
    market().renew();
    click(row_of("Iron Slug"), MouseButton::RIGHT);
    choose("Buy 100 (1,000 CR)");
    EXPECT_EQ(game().stores.count(Store::HOLD, "slug_iron"), 100);
}

TEST_F(MarketTest, SeveralStacksAreSoldAtOnce) {
    game().stores.hangar() = {{"miner_1", 2}, {"pulse_laser_1", 1}, {"afterburner_1", 1}, {"slug_iron", 100}};
    game().flown().cargo_ore = {{"Ferrite", 1000}};
    open_market();
    market().show_category("own");
    run_for(0.1);
    click(row_of("Mining Beam I"));
    click_holding(row_of("Iron Slug"), false, true);
    click_holding(row_of("Pulse Laser I"), true, false);
    // Only the number is checked, not which rows make up the three.
    EXPECT_TRUE(shows("3 selected"));
    click(row_of("Ferrite"));
    EXPECT_TRUE(shows("1 selected")) << "ore is selected apart";
    key(Key::ESCAPE);
    EXPECT_TRUE(shows("Your items: click"));

    click(row_of("Mining Beam I"));
    key(Key::A, false, true);
    // Four and not five: the click before it was on an item, so the ore stays out of the
    // selection.
    EXPECT_TRUE(shows("4 selected"));
    // Worked out before anything is sold, because the button, the message and the credits must all
    // agree with this one sum.
    const long long worth = game().trade.sale_value("miner_1", 2) + game().trade.sale_value("pulse_laser_1", 1) +
                            game().trade.sale_value("afterburner_1", 1) + game().trade.sale_value("slug_iron", 100);
    click(place_of(strf("Sell selected  (+%s CR)", thousands(worth))));
    EXPECT_EQ(game().account.credits, 5000) << "it asks first";
    // Looked up in the popup only, as the window behind it has a sell button too.
    click(place_of("Sell", app().view().top_popup()));
    EXPECT_EQ(last_message(), strf("Sold 4 stacks for %s CR", thousands(worth)));
    EXPECT_EQ(game().account.credits, 5000 + worth);
    EXPECT_TRUE(game().stores.hangar().empty());
    EXPECT_TRUE(shows("Sell All Ore  (+1,500 CR)"));
}

TEST_F(MarketTest, AnOpenListFollowsThePriceOfOre) {
    game().flown().cargo_ore = {{"Ferrite", 1000}};
    open_market();
    market().show_category("own");
    click(row_of("Ferrite"));
    const Control* row = &row_of("Ferrite");
    // Trading moves the price from 1.50 to 1.65 CR, so 1000 units go from 1,500 to 1,650. No renew
    // is called: the open window has to notice by itself.
    game().ore_prices.trade(GameData::system_region(game().pilot.system), "Ferrite", 100'000);
    EXPECT_TRUE(shows("Sell All Ore  (+1,650 CR)"));
    EXPECT_TRUE(shows("1 selected  ·  sells for 1,650 CR"));
    EXPECT_EQ(&row_of("Ferrite"), row) << "a click under way isn't lost";
}

TEST_F(MarketTest, AnEmptyOreHoldSaysOnlyWhatFillsIt) {
    open_market();
    market().show_category("own/ore");
    EXPECT_TRUE(shows("No ore in cargo"));
    EXPECT_FALSE(shows("Nothing here"));
}

TEST_F(MarketTest, AnOrderThatSellsTakesNoClickAwayAndSoonPaysForMore) {
    // The beam costs 1,500 CR. The first sale brings the credits to 1450, which is still too
    // little, and the second to 1550, which is enough.
    game().account.credits = 1400;
    walk_to_kiosk("outfitter");
    open_market();
    market().search->set_text("mining beam i");
    market().renew();
    const Vec2 buy = place_of("Buy", &row_of("Mining Beam I"));
    // Asks for whatever control is at that point now. A pointer to the button itself would be left
    // dangling once the row is made anew.
    const auto is_for_sale = [&] { return !app().view().control_at(buy)->disabled(); };
    ASSERT_FALSE(is_for_sale());
    const Control* row = &row_of("Mining Beam I");
    game().account.receive(50, Account::Sale{1, "Ferrite", 50, 0});
    run_for(0.5);
    EXPECT_EQ(&row_of("Mining Beam I"), row) << "nothing new, nothing made anew";

    move(buy);
    press();
    // This sale makes the beam affordable while the mouse button is down. The row has to wait for
    // the release, or the press would lose the control it began on.
    game().account.receive(100, Account::Sale{1, "Ferrite", 100, 50});
    run_for(0.5);
    EXPECT_EQ(&row_of("Mining Beam I"), row) << "not under a press";
    release();
    EXPECT_TRUE(shows("Buy"));
    EXPECT_TRUE(is_for_sale());
}

TEST_F(MarketTest, ADoubleClickOpensAKioskAndBuysNothingAndAnotherClosesIt) {
    walk_to_kiosk("outfitter");
    walk().use();
    // Both places are taken while the window is open, to be clicked again after it has closed.
    const Vec2 buy = place_of("Buy", market().list_box), close = place_of("X", &market());
    key(Key::ESCAPE);
    ASSERT_TRUE(app().pointer_captured());
    const double credits = game().account.credits;
    // The order matters. The first round starts with the window closed and must leave it open,
    // with the later presses on "Buy" buying nothing. The second starts with it open and must
    // leave it closed, so the presses after the one on "X" may not open the kiosk again.
    for (const Vec2& at : {buy, close}) {
        run_for(0.5);
        move(at);
        for (int i = 0; i < 9; ++i) press(MouseButton::LEFT), release(); // many people press on and on
        run_for(0.5);
        EXPECT_EQ(market().shown(), at == buy);
        EXPECT_EQ(game().account.credits, credits);
    }
}

TEST_F(MarketTest, ADoubleClickSetsAWaypointOnce) {
    int told = 0;
    game().events.said.connect(&hud(),
                               [&](std::string_view text, const Color&) { told += text.starts_with("Waypoint"); });
    open_market();
    for (const auto& [category, name] : {std::pair("ship", "Pebble"), std::pair("module", "Mining Beam I")}) {
        market().show_category(category);
        for (const char* there : {name, "Set waypoint"}) {
            // Counted afresh for each place clicked: the row's title and its button both set the
            // waypoint, and the second press of a double click must not announce it again.
            told = 0;
            move(place_of(there, &row_of(name)));
            for (const bool again : {false, true}) press(MouseButton::LEFT, again), release();
            run_for(0.5);
            EXPECT_EQ(told, 1) << name << ", " << there;
        }
    }
}

TEST_F(MarketTest, WhatStationsOnlyBuyLeadsToNoKiosk) {
    open_market();
    market().show_category("ore");
    click(row_of("Ferrite"));
    EXPECT_EQ(walk().waypoint, "");
}

TEST_F(MarketTest, ASearchIsForOneKiosk) {
    walk_to_kiosk("munitions");
    press(Key::E);
    market().search->set_text("iron");
    click(place_of("Fits my ship"));
    // Opening the same kiosk again keeps the search. A different one clears it, while the "Fits my
    // ship" filter stays on.
    walk().open_vendor("munitions");
    EXPECT_EQ(market().search->text(), "iron");
    walk().open_vendor("drones");
    EXPECT_EQ(market().search->text(), "");
    EXPECT_TRUE(shows("fits your ")) << "filters are for all of them";
}

TEST_F(MarketTest, WhatWasLookedUpIsForgottenWithTheWindow) {
    show_in_market(hud(), "miner_1");
    EXPECT_EQ(market().search->text(), "Mining Beam I");
    walk().waypoint_to("module", "miner_1");
    market().close();
    walk().open_vendor("outfitter");
    EXPECT_EQ(market().search->text(), "Mining Beam I") << "that is what the pilot came for";
    // The waypoint is still the one for miner_1, so a search for another item is dropped on
    // closing.
    show_in_market(hud(), "pulse_laser_1");
    market().close();
    EXPECT_EQ(market().search->text(), "") << "the way is for something else";
    // The search is for miner_1 again, as in the first case, so only the cleared waypoint can make
    // the difference.
    show_in_market(hud(), "miner_1");
    walk().clear_waypoint();
    market().close();
    EXPECT_EQ(market().search->text(), "");
}

TEST_F(MarketTest, OnlyWhoStandsAtTheKioskBuys) {
    walk_to_kiosk("outfitter");
    open_market();
    market().search->set_text("mining beam i");
    market().renew();
    // The second round shows that coming back to the kiosk brings "Buy" back.
    for (int twice = 0; twice < 2; ++twice) {
        EXPECT_TRUE(find_shown<Button>(row_of("Mining Beam I"), "Buy"));
        press(Key::B); // to the station's window
        EXPECT_TRUE(find_shown<Button>(row_of("Mining Beam I"), "Set waypoint"));
        press(Key::B);
    }
}

TEST_F(MarketTest, ABoughtKitMovesNoButton) {
    game().account.credits = 100'000'000;
    fly("mule");
    walk_to_kiosk("archive");
    open_market();
    market().show_category("kit");
    // Taken once and used for both purchases: if the first one shifted the row, the second click
    // would miss and the count would stay at 1.
    const Vec2 buy = place_of("Buy", &row_of("Outpost Anchoring Kit"));
    for (int i = 1; i <= 2; ++i) {
        click(buy);
        run_for(0.5);
        EXPECT_EQ(game().stores.count(Store::HOLD, "outpost_kit"), i);
    }
    game().stock->set_level("outpost_kit", 0);
    market().renew();
    // The pointer still rests on the button from the last click, so running on is enough to bring
    // up its tooltip.
    run_for(1);
    EXPECT_THAT(app().view().tooltip(), EndsWith("It restocks over time.")) << "kits have no orders";
    click(place_of("Outpost Anchoring Kit", &market()), MouseButton::RIGHT);
    move(place_of("Buy", hud().menu));
    run_for(1);
    EXPECT_THAT(app().view().tooltip(), HasSubstr("out of stock"));
}

TEST_F(MarketTest, ABoxSelectsAlsoFromARow) {
    game().stores.hangar() = {{"miner_1", 2}, {"pulse_laser_1", 1}, {"afterburner_1", 1}};
    open_market();
    market().show_category("own/hangar");
    // The drag begins on a row and not on empty ground. It ends with two of the three stacks
    // selected.
    drag(row_of("Mining Beam I").canvas_rect().center(), row_of("Pulse Laser I").canvas_rect().center());
    EXPECT_TRUE(shows("2 selected"));
}

TEST_F(MarketTest, WhatIsFoundElsewhereIsOneClickAway) {
    game().stores.hangar() = {{"miner_2", 1}};
    open_market();
    market().show_category("drone");
    click(*market().search);
    type("mining beam");
    EXPECT_TRUE(shows("Nothing here matches the filters."));
    click(place_of("Modules  (", market().list_box));
    EXPECT_EQ(row_of("Mining Beam I").title->text(), "Mining Beam I");

    // The search field was typed into above, so a key meant for walking could still land there.
    // The copy shows whether the "b" did.
    const std::string before = market().search->text();
    press(Key::B);
    type("b");
    EXPECT_TRUE(walk().active) << "the field let go of the keys";
    EXPECT_EQ(market().search->text(), before);
}

TEST_F(MarketTest, AStructureShowsWhatLiesThere) {
    // There is ore in the hold, so a missing "Sell All Ore" is due to the place and not to an
    // empty hold.
    game().flown().cargo_ore = {{"Ferrite", 1000}};
    game().travel.docked_at = own_structure(game(), "outpost");
    press(Key::B);
    for (int twice = 0; twice < 2; ++twice) walk().open_service("Market");
    EXPECT_FALSE(was_told("This terminal is out of service"));
    EXPECT_TRUE(shows("YOUR "));
    click(row_of("Mining Beam I"));
    EXPECT_TRUE(shows("1 selected  ·  sells for 0 CR"));
    EXPECT_FALSE(shows("Sell 1")) << "nobody buys it";
    EXPECT_FALSE(shows("Sell All Ore"));
    game().travel.docked_at = own_structure(game(), "citadel"); // which has an ore buyer
    market().renew();
    EXPECT_TRUE(shows("Sell All Ore  (+"));
}

TEST_F(MarketTest, InSpaceTheRegionsPricesAreOnlyRead) {
    undock();
    show_in_market(*Hud::instance, "miner_1");
    run_for(0.3);
    EXPECT_TRUE(shows("view only: dock at a station to trade"));
    click(place_of("1,500 CR"));
    EXPECT_EQ(game().account.credits, 5000);
    // One beam is already counted before these three, which makes 4. The window is told by
    // goods_changed, as the cargo is written to directly.
    game().flown().cargo_items["miner_1"] += 3;
    game().goods_changed();
    EXPECT_TRUE(shows("you have 4"));
}

TEST_F(MarketTest, AnNpcStationHasAMarketOfItsOwn) {
    undock();
    auto& regional = hud().window<RegionalMarket>();
    regional.open();
    dock();
    run_for(0.1);
    EXPECT_FALSE(regional.visible() || market().visible());
    // While docked, asking for the regional market brings up the station's own instead.
    regional.open();
    run_for(0.1);
    EXPECT_FALSE(regional.visible());
    EXPECT_TRUE(market().visible());
}

TEST_F(MarketTest, AwayFromTheKioskEveryPurchaseLeadsThere) {
    // With no credits a purchase at 100 CR is out of reach, so an offer that can still be pressed
    // must be the way to the kiosk.
    game().account.credits = 0;
    int led = 0;
    const auto offers_of = [&](ListingKind kind, const char* id) {
        MarketOffers offers = market_offers(hud(), {.kind = kind, .id = id, .price = 100});
        // Changes the offers in place, so that buying turns into the given callback. The callback
        // holds led by reference and counts the runs from the button and from the menu alike.
        send_to_kiosk(offers, "Drone Depot", [&] { ++led; });
        return offers;
    };
    const MarketOffers drone = offers_of(ListingKind::DRONE, "drone_light_1");
    EXPECT_EQ(drone.buttons[0].text, "Set waypoint");
    EXPECT_FALSE(drone.buttons[0].why_not) << "the way there costs nothing";
    drone.buttons[0].run();
    ASSERT_EQ(drone.menu.size(), 1);
    EXPECT_EQ(drone.menu[0].text, "Set waypoint to Drone Depot");
    drone.menu[0].run();
    EXPECT_EQ(led, 2);

    const MarketOffers charge = offers_of(ListingKind::AMMO, "slug_iron");
    ASSERT_EQ(charge.menu.size(), 2);
    EXPECT_EQ(charge.menu[1].text, "Load into rail weapons");
    EXPECT_EQ(offers_of(ListingKind::AMMO, "siege_fuel").menu.size(), 1) << "no weapon burns it";

    // A locked ship keeps its "Locked" button and the reason for it, instead of getting a
    // waypoint.
    const MarketOffers locked = offers_of(ListingKind::SHIP, "mule");
    EXPECT_EQ(locked.buttons[0].text, "Locked");
    EXPECT_THAT(locked.buttons[0].why_not.text, StartsWith("Needs the Prospector Line Cruiser license"));

    // Unlocked before the offers are made, since they are worked out from the game at that moment.
    game().industry.unlock("bp_miner_1");
    const MarketOffers owned = offers_of(ListingKind::BP, "bp_miner_1");
    EXPECT_EQ(owned.buttons[0].text, "Owned");
    EXPECT_TRUE(owned.buttons[0].why_not);
    EXPECT_EQ(owned.menu[0].text, "Already unlocked");
}

TEST_F(MarketTest, TheTreeIsTheSameInTheNextRegion) {
    open_market();
    EXPECT_FALSE(shows("By line"));
    click(place_of("Ships  (") - Vec2(9, 0)); // the arrow before it
    EXPECT_TRUE(shows("By line"));
    click(place_of("Drones  ("));
    EXPECT_TRUE(shows("Drones  ·  "));

    const std::string_view region = GameData::system_region(game().pilot.system);
    const auto next = std::ranges::find_if(GameData::SYSTEMS, [&](const SystemDef& system) {
        // The system must lie in another region and have a station, or there would be nowhere to
        // dock.
        return system.region != region && !system.stations.empty();
    });
    visit(std::string(next->id));
    dock();
    open_market();
    // Both the opened branch and the chosen category have to outlast the flight.
    EXPECT_TRUE(shows("By line"));
    EXPECT_TRUE(shows("Drones  ·  "));
}

} // namespace kt
