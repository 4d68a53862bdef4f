#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/scene/signal.h"
#include "game/core/manager.h"
#include "game/trade/order_book.h"
#include "sim/refusal.h"

namespace kt {

// The order books of the stations, with the player's own orders. Each is made when it is first looked up and trades from
// then on, also while the game is closed. Orders are known by their number: one that was offered may be gone when the
// player takes it.
class OrderMarket : public Manager {
public:
    explicit OrderMarket(SpaceGame& game);

    static constexpr double SIM_STEP = 20; // seconds between two steps of all books
    static constexpr int BROKER_PERCENT = 1, MAX_PLAYER_ORDERS = 20;
    static constexpr int MAX_BOOKS = 14; // saved without an order of the player

    // ---- books
    static bool tradeable(std::string_view id) { return OrderBook::GOODS.has(id); }
    static std::string fmt_price(long long price);
    OrderedMap<std::string, std::unique_ptr<OrderBook>> books; // by station
    Signal<> changed; // orders came, went or were traded with
    OrderBook* book(std::string_view station, std::string_view system); // null where there is none
    OrderBook* here(); // where the player is docked
    struct Place {
        const std::string* station = nullptr; // null when the order is gone
        OrderBook* book = nullptr;
        MarketOrder* order = nullptr;
        explicit operator bool() const { return order; }
        MarketOrder* operator->() const { return order; }
    };
    Place find(long long uid);
    std::vector<Place> player_orders(); // by station, then as they were placed

    // ---- the player trades (order_market_trade.cpp)
    Refusal trade_refusal() const;
    // How many of them the order has and the player can pay.
    long long buyable(const MarketOrder& order, long long units) const;
    Refusal buy_refusal(long long uid);
    long long buy_from(long long uid, long long units); // returns how many
    Refusal sell_refusal(long long uid);
    long long sell_to(long long uid, long long units);
    Refusal place_refusal(std::string_view id, Side side, long long price, long long units);
    long long place(std::string_view id, Side side, long long price, long long units); // its number; 0 when refused
    void cancel(long long uid); // also from space

    // ---- what happens by itself; developers may hurry it
    void npc_order(OrderBook& book, const TradeGood& good, Side side);
    // Returns what was traded of the player's orders.
    std::vector<OrderBook::Fill> simulate(const std::string& station, OrderBook& book, double now);
    // Pays the player or delivers the goods. The next save keeps that together with the book.
    void fill_player(const std::string& station, const OrderBook& book, const OrderBook::Fill& fill);
    void show_and_save(); // after a change by the player

    Json to_save() const override;
    void from_save(const Json& saved) override;

protected:
    void update(double delta) override;

private:
    OrderBook::Sign _trader(); // signs orders as one of the NPC pilots
    std::unique_ptr<OrderBook> _book_from_save(const Json& saved);

    std::map<std::string, double, std::less<>> _used; // when a station's book was last looked up, in Unix seconds
    long long _next_uid = 1;
    double _since_step = 0; // seconds
};

} // namespace kt
