/*
 * Plays the orders window by clicks and typed keys, then compares credits, stores and the player's
 * orders with what the market's own functions say. A test first sets credits or goods, then opens
 * the window on an item with show_item and finds its controls by the text they show. Number boxes
 * are found by their place in the window, counted from the end for the form of an own order. Steps
 * of the clock between clicks matter, since the window treats quick presses differently from slow
 * ones.
 */
#include "screen/windows/orders_window.h"

#include "engine/ui/number_box.h"
#include "game/account.h"
#include "game/stores.h"
#include "tests/game/trade/order_market_test.h"
#include "tests/screen/screen_test.h"

namespace kt {

class OrdersWindowTest : public OnScreen<OrdersTest> {
protected:
    OrdersWindow& window() { return hud().window<OrdersWindow>(); }
    // Walks the controls depth first, a parent before its children, and gathers the boxes anew at
    // each call. Counting from the end keeps price and units at the same two places, whatever
    // boxes stand above them.
    std::vector<NumberBox*> boxes() { // from top to bottom: the last two are price and units of an own order
        std::vector<NumberBox*> found;
        // A std::function, because the lambda calls itself and one held by auto can't name itself
        // in its own body.
        const std::function<void(Control&)> collect = [&](Control& from) {
            if (auto* box = from.as<NumberBox>()) found.push_back(box);
            for (Control* child : from.controls()) collect(*child);
        };
        collect(window());
        return found;
    }
};

TEST_F(OrdersWindowTest, WhatIsTypedSurvivesTheTradeOfOthers) {
    game().account.credits = 1'000'000;
    window().show_item("Ferrite");
    step();
    // With three boxes the first and the last but one are different, so two boxes are tried below.
    // With fewer, the subtraction could also wrap around.
    ASSERT_GE(boxes().size(), 3u);
    NumberBox *units = boxes().front(), *price = boxes()[boxes().size() - 2];
    int changes = 0;
    orders().changed.connect(&window(), [&] { ++changes; });
    for (NumberBox* box : {units, price}) {
        click(box->canvas_rect().center());
        EXPECT_TRUE(box->field().editing());
        box->field().select_all();
        box->field().insert("12");
        const int before = changes;
        // Slightly longer than one step of the market, so that a change arrives while the box is
        // being edited. The count proves that it did; otherwise the unchanged text would say
        // nothing.
        run_for(OrderMarket::SIM_STEP + 1);
        EXPECT_GT(changes, before);
        EXPECT_EQ(box->field().text(), "12");
        EXPECT_TRUE(box->field().editing());
    }
}

TEST_F(OrdersWindowTest, WhatTakesMoreThanHalfOfThePurseAsksFirst) {
    const MarketOrder offer = *book().best(ferrite, Side::SELL);
    // One credit short of the whole offer, so the button's sum has to come from what is buyable
    // and not from offer.qty.
    game().account.credits = OrderBook::total(offer.price, offer.qty) - 1;
    const long long had = game().account.credits;
    const std::string all =
        strf("Buy %s CR", thousands(OrderBook::total(offer.price, orders().buyable(offer, offer.qty))));
    window().show_item("Ferrite");
    click(place_of(all));
    EXPECT_EQ(game().account.credits, had);
    EXPECT_TRUE(shows(strf("You have %s CR.", thousands(had))));
    key(Key::ESCAPE);
    EXPECT_EQ(game().account.credits, had);

    // Looked up inside the window, as the same number may stand elsewhere on the screen. The
    // smaller purchase then goes through with one click and no question.
    click(place_of(std::to_string(offer.qty), &window()));
    type("100");
    const long long cost = OrderBook::total(offer.price, 100);
    click(place_of(strf("Buy %s CR", thousands(cost)))); // it followed each key
    EXPECT_EQ(game().account.credits, had - cost);
    EXPECT_EQ(game().stores.on_hand("Ferrite"), 100);
}

TEST_F(OrdersWindowTest, ADoubleClickBuysFromOneOrderOnly) {
    game().account.credits = 1'000'000'000;
    const MarketOrder offer = *book().best(ferrite, Side::SELL);
    window().show_item("Ferrite");
    const Vec2 at = place_of(strf("Buy %s CR", thousands(OrderBook::total(offer.price, offer.qty))));
    // The pointer stays here for both presses, so the second one meets whatever has moved into the
    // place of the order just bought.
    move(at);
    for (int i = 0; i < 2; ++i) {
        press();
        release();
        run_for(0.1);
    }
    EXPECT_EQ(game().stores.on_hand("Ferrite"), offer.qty);
    // After a longer pause a click in the same place counts as a new purchase.
    run_for(0.5);
    click(at);
    EXPECT_GT(game().stores.on_hand("Ferrite"), offer.qty);
}

TEST_F(OrdersWindowTest, TheFirstOrderForOnesOwnGoodsIsPlacedFromTheList) {
    clear_book();
    own("salvaged_alloy", 3);
    window().show_item("");
    click(place_of("Salvaged Alloy", &window()));
    EXPECT_TRUE(shows("Nobody is buying this here right now."));
    click(place_of("Place", &window()));
    EXPECT_EQ(orders().player_orders().size(), 1u);
    click(place_of("Search items"));
    type("no such thing");
    EXPECT_TRUE(shows("Nobody trades in \"no such thing\" here"));
    window().show_item("salvaged_alloy");
    EXPECT_FALSE(shows("Nobody trades in"));
}

TEST_F(OrdersWindowTest, AfterAnOrderTheFormOffersWhatIsLeft) {
    clear_book(); // so that the first order moves no button from under the pointer
    own("Ferrite", 1000);
    window().show_item("Ferrite");
    step();
    click(boxes().back()->field().canvas_rect().center());
    type("600");
    // 1000 less the typed 600 leaves 400. The form then offers these 400 by itself, so the second
    // round needs no typing and leaves 0.
    for (const long long left : {400, 0}) {
        move(place_of("Place", &window()));
        for (int i = 0; i < 2; ++i) press(), release();
        EXPECT_EQ(game().stores.on_hand("Ferrite"), left) << "a double click places one order";
    }
    EXPECT_EQ(orders().player_orders().size(), 2u);
    click(place_of("Cancel", &window()));
    // Compared with the stores instead of a fixed number, so it doesn't matter which of the two
    // orders was cancelled.
    EXPECT_EQ(boxes().back()->value(), game().stores.on_hand("Ferrite")) << "all of it again";
}

TEST_F(OrdersWindowTest, APriceAndAnAmountAreTypedOneAfterTheOther) {
    clear_book();
    own("Ferrite", 2000);
    window().show_item("Ferrite");
    step();
    click(boxes()[boxes().size() - 2]->field());
    // A comma works as the decimal sign, and an order keeps its price in hundredths: 2,05 becomes
    // 205.
    type("2,05");
    key(Key::TAB);
    type("100");
    click(place_of("Place", &window()));
    ASSERT_EQ(orders().player_orders().size(), 1u);
    EXPECT_EQ(orders().player_orders().front()->price, 205);
    EXPECT_EQ(orders().player_orders().front()->qty, 100);
}

TEST_F(OrdersWindowTest, WithoutANumberNothingIsTraded) {
    own("Ferrite", 2000);
    window().show_item("Ferrite");
    step();
    const auto places = boxes();
    const struct {
        NumberBox* box;
        const char *typed, *button, *why;
    } cases[] = {
        {places.back(), "", "Place", "Set a price and quantity."},
        {places[places.size() - 2], "2.5.0", "Place", "Set a price and quantity."},
        {places[places.size() - 3], "1oo", "Sell", "Set a quantity."},
    };
    // Counted from the end, the boxes are the units and the price of an own order, then the
    // quantity to sell.
    for (const auto& c : cases) {
        click(c.box->field());
        // One Backspace has to empty the box, since its text is compared with exactly what was
        // typed. So the click must select the whole number.
        key(Key::BACKSPACE);
        type(c.typed);
        const Vec2 button = place_of(c.button, &window());
        for (int i = 0; i < 3; ++i) click(button);
        EXPECT_EQ(game().stores.on_hand("Ferrite"), 2000) << c.button;
        EXPECT_TRUE(shows(c.why));
        EXPECT_EQ(c.box->field().text(), c.typed);
        // Puts a valid number back. Otherwise the price case could get its message from the units
        // left empty by the case before it.
        c.box->set_value(5);
    }
}

TEST_F(OrdersWindowTest, OreIsOfferedWholeOnceThereIsSome) {
    const long long wish = book().best(ferrite, Side::BUY)->qty;
    window().show_item("Ferrite");
    own("Ferrite", 321);
    EXPECT_TRUE(shows("321"));
    // More than the best buyer wants, so the offer is capped at the size of that order. The window
    // was opened before there was any ore and has to follow the stores by itself.
    own("Ferrite", wish + 1000);
    EXPECT_TRUE(shows(std::to_string(wish)));
}

} // namespace kt
