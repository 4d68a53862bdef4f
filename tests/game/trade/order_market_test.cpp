/*
 * Trades on the order market as a player does, and checks that credits and goods add up
 * afterwards. Placing an order takes its goods or credits, and its fee, at once. Simulated traders
 * then fill it over time, also while the player is elsewhere or the game is closed, and a
 * cancelled order returns what is left. The tests place orders, let time pass with `wait` and
 * compare balances. Many call `clear_book` first, so that the orders already there don't compete.
 * Prices are in hundredths of a credit.
 */
#include "tests/game/trade/order_market_test.h"

#include "game/account.h"
#include "game/stores.h"

#include <nlohmann/json.hpp>

namespace kt {

TEST(Orders, SmallPricesShowTheirHundredths) {
    EXPECT_EQ(OrderMarket::fmt_price(9950), "99.50");
    // 100.50 would need its hundredths to be exact, but from about a hundred credits on the price
    // is shown rounded to whole ones.
    EXPECT_EQ(OrderMarket::fmt_price(10050), "101");
}

TEST_F(OrdersTest, ThePlayerBuysAndSellsWhatTradersOffer) {
    game().account.credits = 1'000'000;
    // A copy, so that `offer.qty` still tells the amount before the deal when the book is looked
    // at again.
    const MarketOrder offer = *book().best(ferrite, Side::SELL);
    // `had` is set before `buy_from` runs, as the variables of one declaration are initialised
    // from left to right.
    const long long had = game().account.credits, got = orders().buy_from(offer.uid, 100);
    EXPECT_EQ(got, 100);
    EXPECT_EQ(game().stores.hangar().get("Ferrite"), 100);
    EXPECT_EQ(game().account.credits, had - OrderBook::total(offer.price, 100));
    EXPECT_EQ(book().find(offer.uid)->qty, offer.qty - 100);

    const MarketOrder wish = *book().best(ferrite, Side::BUY);
    // The 100 units bought above lie in the hangar and 3 more in the hold, so a sale of 103 has to
    // draw on both.
    game().flown().cargo_ore = {{"Ferrite", 3}};
    EXPECT_EQ(orders().sell_to(wish.uid, 103), 103) << "the hangar first, then the hold";
    EXPECT_EQ(game().stores.on_hand("Ferrite"), 0);
    EXPECT_EQ(orders().sell_to(wish.uid, 1), 0);
    EXPECT_EQ(last_message(), "You have no Ferrite here (item hangar or cargo).");

    game().account.credits = 0;
    EXPECT_EQ(orders().buy_from(offer.uid, 1), 0);
    EXPECT_EQ(last_message(), "Not enough credits");
    undock();
    EXPECT_EQ(orders().buy_from(offer.uid, 1), 0);
    EXPECT_EQ(last_message(), "Dock at an NPC station to trade on its market.");
}

TEST_F(OrdersTest, OnesOwnOrdersAndThoseElsewhereAreNotTradedWith) {
    own("Ferrite", 10);
    game().account.credits = 1'000'000;
    // Sale and wish stand in the same book at the same price and would match, if a player's own
    // orders could trade with each other.
    const long long sale = orders().place("Ferrite", Side::SELL, 100, 5);
    const long long wish = orders().place("Ferrite", Side::BUY, 100, 5);
    EXPECT_EQ(orders().buy_from(sale, 1), 0);
    EXPECT_EQ(last_message(), "That's your own order. Cancel it to take the items back.");
    EXPECT_EQ(orders().sell_to(wish, 1), 0);
    EXPECT_EQ(last_message(), "That's your own order.");

    // Noted before the journey, because `book()` may mean another station's book after it.
    const long long offer = book().best(ferrite, Side::SELL)->uid;
    visit("Calder");
    dock();
    EXPECT_EQ(orders().buy_from(offer, 1), 0);
    EXPECT_EQ(last_message(), "That order isn't at this station.");
}

TEST_F(OrdersTest, OwnOrdersTradeWhileThePlayerIsElsewhere) {
    own("Ferrite", 50'000);
    game().account.credits = 100'000;
    // The value is in credits, and times 100 it becomes a price in the hundredths that orders use.
    const auto worth = to_int64(OrderBook::value(ferrite, book().region, game().ore_prices) * 100);
    clear_book();
    const long long sale = orders().place("Ferrite", Side::SELL, worth, 50'000);
    ASSERT_GT(sale, 0);
    EXPECT_EQ(game().stores.on_hand("Ferrite"), 0);
    const long long wish = orders().place("Ferrite", Side::BUY, worth, 1000);
    // Read when both orders are paid for. The wish took its credits and fee when it was placed, so
    // from here on only the sale can change the balance.
    const long long before = game().account.credits;
    visit("Calder");
    dock();
    wait(3600); // half of it, at its worth
    EXPECT_TRUE(was_told("Your buy order for Ferrite is complete."));
    const long long left = orders().find(sale).order->qty;
    EXPECT_NEAR(static_cast<double>(left), 25'000, 1000);
    // The sale went through in many small parts, yet it must pay exactly what one deal over the
    // same units would. Rounding each part would drift away from that.
    EXPECT_EQ(game().account.credits - before, OrderBook::total(worth, 50'000 - left));
    EXPECT_FALSE(orders().find(wish));
    // A reference and not a copy, so it also shows what the cancelled order returns. Goods go to
    // the station where the order stands, though the player is docked in Calder.
    const ItemCounts& hangar = game().stores.hangar_at("Halcyon|Meridian Trade Hub");
    EXPECT_EQ(hangar.get("Ferrite"), 1000);
    orders().cancel(sale);
    EXPECT_EQ(hangar.get("Ferrite"), 1000 + left);
}

TEST_F(OrdersTest, AnOrderThatSellsBitByBitIsOneLineOfTheJournalAnHour) {
    own("Ferrite", 30'000);
    clear_book();
    const long long price = 133, whole = OrderBook::total(price, 30'000); // a few units are no whole credits
    orders().place("Ferrite", Side::SELL, price, 30'000);
    const auto sales = [&] {
        std::vector<Account::Entry> found;
        std::ranges::copy_if(game().account.journal, std::back_inserter(found),
                             [](const auto& entry) { return entry.what.starts_with("Sell order filled: "); });
        return found;
    };
    for (int i = 0; i < 12; ++i) {
        wait(30);
        // Puts a foreign entry between the sales, so the hour's line has to be found again further
        // back in the journal and not just at its end.
        game().account.pay(10, "Toll");
        // Halfway through, the game is saved and started again. Adding to the same line has to go
        // on after loading.
        if (i != 5) continue;
        game().save();
        restart();
        forget_messages(); // what was sold since the save
    }
    EXPECT_EQ(sales().size(), 1u);
    EXPECT_FALSE(was_told("Sell order at ")) << "there is more to sell";
    // Long enough to sell the rest. That falls into a later hour, hence the second line.
    wait(2 * 3600);
    EXPECT_TRUE(was_told(strf("Sell order at Meridian Trade Hub: 30,000 x Ferrite sold for %s CR", thousands(whole))));
    EXPECT_TRUE(was_told("Your sell order for Ferrite is complete."));
    ASSERT_EQ(sales().size(), 2u);
    // 30,000 x 1.33 is 39,900 credits. The two lines must add up to it, with no fraction lost in
    // between.
    EXPECT_EQ(sales()[0].amount + sales()[1].amount, whole);
}

// Or whoever empties the shelf could sell it all again beside it.
TEST_F(OrdersTest, NobodyPaysMoreThanTheStationAsks) {
    const TradeGood& beam = OrderBook::GOODS["miner_1"];
    const TradeGood& rare = *std::ranges::find_if(OrderBook::GOODS, &TradeGood::rare);
    ASSERT_TRUE(OrderBook::on_shelves(beam, book().region));
    game().account.credits = 1'000'000'000;
    clear_book();
    // Offers 50 units at a multiple of the good's price and returns how many went within six
    // hours. An order that was filled can't be found any more, so it counts as nothing left. What
    // remains is cancelled, so that it can't disturb the next call.
    const auto sold = [&](const TradeGood& good, double factor) {
        own(good.id, 50);
        const long long uid = orders().place(good.id, Side::SELL, std::llround(good.price * factor * 100), 50);
        wait(6 * 3600);
        const long long left = orders().find(uid) ? orders().find(uid)->qty : 0;
        orders().cancel(uid);
        return 50 - left;
    };
    // The station has this good on its shelves, so at 1.3 times the price nobody buys from the
    // player, while at the plain price somebody does.
    EXPECT_EQ(sold(beam, 1.3), 0);
    EXPECT_GT(sold(beam, 1), 0);
    EXPECT_GT(sold(rare, 1.3), 0) << "no station sells it";
    EXPECT_GT(sold(OrderBook::GOODS["salvaged_alloy"], 1.3), 0);
}

TEST_F(OrdersTest, ACancelledWishGivesBackWhatItHasNotSpent) {
    game().account.credits = 1'000'000;
    clear_book();
    const auto worth = to_int64(OrderBook::value(ferrite, book().region, game().ore_prices) * 100);
    const long long wish = orders().place("Ferrite", Side::BUY, worth, 100'000);
    wait(3600);
    // Both are read before cancelling, since afterwards the order and its remaining quantity are
    // gone.
    const long long left = orders().find(wish).order->qty, before = game().account.credits;
    EXPECT_LT(left, 100'000);
    // The second call finds no order and must not pay again.
    for (int i = 0; i < 2; ++i) orders().cancel(wish);
    // Only the price of the units not yet bought comes back. The fee stays paid.
    EXPECT_EQ(game().account.credits, before + OrderBook::total(worth, left));
}

TEST_F(OrdersTest, OrdersThatAskTooMuchOrHaveNoRoomAreRefused) {
    own("Ferrite", 100);
    const struct {
        std::string_view id;
        Side side;
        long long price, units;
        std::string_view why;
    } CASES[] = {{"outpost_kit", Side::BUY, 100, 1, "That can't be traded"},
                 {"Ferrite", Side::SELL, 0, 1, "Set a price and quantity."},
                 {"Ferrite", Side::SELL, 100, 101, "You only have 100 Ferrite here."},
                 {"Ferrite", Side::BUY, 100'000'000, 100, "Not enough credits (101,000,000 CR needed)."}};
    // In the last case 100 units at 1,000,000 credits cost 100,000,000, and the fee of 1% brings
    // it to the 101,000,000 in the message.
    for (const auto& [id, side, price, units, why] : CASES) {
        EXPECT_EQ(orders().place(id, side, price, units), 0);
        EXPECT_THAT(last_message(), StartsWith(why));
    }
    // Every free place can still be used, so the refused orders above took none. Of the 100 units
    // owned these take 20, which leaves enough for the next order to fail by number alone.
    for (int i = 0; i < OrderMarket::MAX_PLAYER_ORDERS; ++i)
        EXPECT_GT(orders().place("Ferrite", Side::SELL, 100, 1), 0);
    EXPECT_EQ(orders().place("Ferrite", Side::SELL, 100, 1), 0);
    EXPECT_EQ(last_message(), "You already have 20 open orders.");
}

// Books neither dry up nor swell, and with twenty orders always open nothing is lost or made on the way.
TEST_F(OrdersTest, AMonthOfTradeAddsUpToTheLastUnit) {
    for (const SystemDef& system : GameData::SYSTEMS)
        for (const std::string_view station : system.stations) orders().book(station, system.id);
    // Sets the account and the test's own ledger to the same amount. The ledger is then kept by
    // hand and compared with the game after each round.
    long long credits = game().account.credits = 1'000'000'000, goods = 1'000'000;
    own("Ferrite", goods);
    std::map<long long, MarketOrder> open;
    // Four rounds of six hours a day make thirty days.
    for (int i = 0; i < 30 * 4; ++i) {
        while (open.size() < 20) {
            const Side side = dice().chance(0.5) ? Side::SELL : Side::BUY;
            const long long price = 100 * dice().whole(3, 9), units = 3000; // whole credits: no deal is rounded
            const long long uid = orders().place("Ferrite", side, price, units);
            ASSERT_GT(uid, 0);
            // A wish for 3,000 units at 300 costs 9,000 credits and a fee of 90 at once. A sale
            // costs only the fee, but its goods leave the player's stock now.
            credits -= OrderBook::fee(price, units) + (side == Side::BUY ? OrderBook::total(price, units) : 0);
            goods -= side == Side::SELL ? units : 0;
            open[uid] = *orders().find(uid).order;
        }
        wait(6 * 3600);
        for (auto entry = open.begin(); entry != open.end();) {
            MarketOrder& order = entry->second;
            const OrderMarket::Place now = orders().find(entry->first);
            // What has gone from an order since the last look was filled: it brings credits for a
            // sale and goods for a wish. An order that can't be found any more was filled to the
            // end.
            const long long filled = order.qty - (now ? now.order->qty : 0);
            (order.side == Side::SELL ? credits : goods) +=
                order.side == Side::SELL ? OrderBook::total(order.price, filled) : filled;
            order.qty -= filled;
            // `erase` returns the entry that follows, so the loop can go on after dropping a
            // finished order.
            entry = now ? std::next(entry) : open.erase(entry);
        }
        ASSERT_EQ(game().account.credits, credits) << i;
        ASSERT_EQ(game().stores.on_hand("Ferrite"), goods) << i;
    }
    for (const auto& [station, book] : orders().books) {
        EXPECT_GT(book->orders.size(), book->items.size()) << station;
        EXPECT_LT(book->orders.size(), book->items.size() * 5) << station;
    }
}

TEST_F(OrdersTest, TheGameClosedForAnAfternoonTradesOn) {
    own("Ferrite", 1'010'000);
    clear_book();
    // At a hundredth of a credit the small order is sure to sell out and brings 100 credits. The
    // large one is too big for five hours, so one finished and one open order are there to
    // compare.
    for (const long long units : {10'000, 1'000'000}) orders().place("Ferrite", Side::SELL, 1, units);
    const long long before = game().account.credits;
    for (const SystemDef& system : GameData::SYSTEMS)
        for (const std::string_view station : system.stations) orders().book(station, system.id);
    // Books were asked for at all stations, but the save holds only a limited number of them.
    EXPECT_EQ(orders().to_save()["books"].size(), 1u + OrderMarket::MAX_BOOKS);
    game().save();
    close();
    // The clock moves on while no game is running, so the trade of these hours has to be caught up
    // on at the start.
    Clock::advance(5 * 3600);
    start();
    ASSERT_EQ(orders().player_orders().size(), 1u);
    const long long sold = 1'000'000 - orders().player_orders()[0]->qty, income = OrderBook::total(1, sold);
    EXPECT_EQ(game().account.credits, before + 100 + income);
    std::vector<std::string> told;
    std::ranges::copy_if(messages(), std::back_inserter(told),
                         [](const auto& text) { return text.starts_with("Sell order at "); });
    const std::string_view order = "Sell order at Meridian Trade Hub: %s x Ferrite sold for %s CR";
    EXPECT_THAT(told,
                testing::ElementsAre(strf(order, "10,000", "100"), strf(order, thousands(sold), thousands(income))));

    Json odd = orders().to_save();
    // Gives all orders of all books the same uid. Loading has to hand out different ones, as a uid
    // alone says which order is meant.
    for (Json& book : odd["books"])
        for (Json& order : book["orders"]) order["uid"] = 7;
    orders().from_save(odd);
    std::set<long long> uids;
    for (const auto& [station, book] : orders().books)
        for (const MarketOrder& order : book->orders) EXPECT_TRUE(uids.insert(order.uid).second);
    // Data of the wrong kind, at the top, for the list or for a single book, must neither throw
    // nor leave the books from before in place.
    for (const Json& broken : {Json(), Json(3), Json{{"books", 3}}, Json{{"books", {{"A", 3}}}}}) {
        orders().from_save(broken);
        EXPECT_TRUE(orders().books.empty());
    }
}

} // namespace kt
