#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "data/table.h"

namespace kt {

class OrePrices;
class Random;

// How one kind of goods trades between stations and NPC traders.
struct TradeKind {
    std::string_view id; // as in `GameData::item_kind`
    double demand; // units an hour
    double sell[2], buy[2]; // prices that traders ask and offer, as factors of the reference value
    int units[2]; // in one of their orders
    bool heavy = false; // raw goods, for which more traders look
};

// Everything that can stand in an order book.
struct TradeGood {
    std::string_view id;
    const TradeKind* kind;
    double price; // its reference value; 0 for an ore, which has another in each region
    bool rare = false;
};

enum class Side : uint8_t { SELL, BUY }; // what the owner of an order does

struct MarketOrder {
    long long uid = 0;
    const TradeGood* good = nullptr;
    Side side = Side::SELL;
    long long price = 0; // of a unit, in hundredths of a credit
    long long qty = 0, qty0 = 0; // units left, and in the beginning
    std::string owner; // "" for the player
    double expires = 0; // Unix time at which a trader takes it back

    bool own() const { return owner.empty(); }
};

// The open orders at one station. A book knows nothing of credits and hangars: it says what was traded.
struct OrderBook {
    explicit OrderBook(const OrePrices& ores) : ores(ores) {}

    const OrePrices& ores; // say what ore is worth
    std::string system, region;
    double t = 0; // Unix time up to which it was traded
    std::vector<const TradeGood*> items; // what is listed here
    std::vector<MarketOrder> orders;

    static const Table<TradeKind> KINDS; // in the order in which they are shown
    static const Table<TradeGood> GOODS;

    static constexpr double MAX_CATCHUP = 6 * 3600; // seconds that one step makes up for at most
    // The largest numbers of the form for new orders. With them no sum below runs over.
    static constexpr long long MOST_PRICE = 1'000'000'000'000, MOST_UNITS = 10'000'000;

    // Credits for so many units, and the broker's fee on them.
    static long long total(long long price, long long units);
    static long long fee(long long price, long long units);
    static constexpr long long LEAST_FEE = 10;
    static long long affordable(long long price, long long credits); // units
    static double value(const TradeGood& good, std::string_view region, const OrePrices& ores); // its reference value
    // Whether the region's stations sell it themselves, at that value. Then nobody pays the player more for it, also while
    // a shelf is being refilled: or whoever emptied it could sell it all again beside it.
    static bool on_shelves(const TradeGood& good, std::string_view region);

    static std::vector<const TradeGood*> pick_items(std::string_view station, std::string_view region);

    std::vector<const MarketOrder*> orders_for(const TradeGood& good, Side side) const; // the best first
    const MarketOrder* best(const TradeGood& good, Side side) const; // null without one
    MarketOrder* find(long long uid);
    bool has_player_orders() const;
    void take(long long uid, long long units); // it goes with its last unit

    // Gives a new order its number and its owner.
    using Sign = std::function<void(MarketOrder& order, Random& random)>;
    void open(double now, Random& random, const Sign& sign); // fills an empty book
    void add_npc_order(const TradeGood& good, Side side, double now, Random& random, const Sign& sign);

    struct Fill {
        MarketOrder order; // the player's, as it is now
        long long units;
    };
    // Trades up to now. Returns whether anything changed, and adds what was filled of the player's orders.
    bool step(double now, Random& random, const Sign& sign, std::vector<Fill>& fills);

private:
    bool _wear_down(double now, double hours, Random& random);
    void _fill(double hours, Random& random, std::vector<Fill>& fills);
    bool _restock(double now, double hours, Random& random, const Sign& sign);
};

} // namespace kt
