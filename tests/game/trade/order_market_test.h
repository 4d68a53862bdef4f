#pragma once

#include "game/stores.h"
#include "game/trade/order_market.h"
#include "tests/game/game_test.h"

namespace kt {

// For what trades at the station where the player is docked.
class OrdersTest : public GameTest {
protected:
    using GameTest::GameTest;

    OrderMarket& orders() { return *game().order_market; }
    OrderBook& book() { return *orders().here(); }
    const TradeGood& ferrite = OrderBook::GOODS["Ferrite"];
    void own(std::string_view id, long long units) { game().stores.hangar()[id] = units; }
    // Only the player's orders stay: no trader is in their way.
    void clear_book() {
        std::erase_if(book().orders, [](const auto& order) { return !order.own(); }), book().items.clear();
    }
    void wait(double seconds) { // and until all books have traded
        Clock::advance(seconds);
        run_for(OrderMarket::SIM_STEP + 1);
    }
};

} // namespace kt
