/*
 * Keeps the open orders at one station and lets them trade as time passes. open() fills a new book
 * from the goods that pick_items() drew for the station; step() then wears down the traders'
 * orders, fills the player's and brings in new ones, in that order. Prices start from value(), a
 * good's reference value, and are kept in hundredths of a credit. Orders lie by value in one
 * vector, so a pointer from find() or best() holds only until orders are added or removed.
 */
#include "game/trade/order_book.h"

#include <algorithm>
#include <array>

#include "data/data.h"
#include "data/production.h"
#include "engine/base/random.h"
#include "game/ore_prices.h"

namespace kt {

// clang-format off
static std::vector<TradeKind> trade_kinds() {
    return {
        {.id = "module",   .demand = 3,     .sell = {0.85, 1.2},  .buy = {0.55, 0.85}, .units = {1, 8}},
        {.id = "drone",    .demand = 4,     .sell = {0.85, 1.2},  .buy = {0.55, 0.85}, .units = {1, 10}},
        {.id = "ammo",     .demand = 3000,  .sell = {0.85, 1.2},  .buy = {0.6, 0.9},   .units = {500, 6000}},
        {.id = "ore",      .demand = 25000, .sell = {1.05, 1.35}, .buy = {0.85, 1.12}, .units = {2000, 40000}, .heavy = true},
        {.id = "material", .demand = 2000,  .sell = {1.05, 1.35}, .buy = {0.85, 1.12}, .units = {100, 3000}, .heavy = true},
        {.id = "loot",     .demand = 8,     .sell = {1.05, 1.4},  .buy = {0.8, 1.15},  .units = {1, 20}, .heavy = true},
    };
}
// clang-format on
const Table<TradeKind> OrderBook::KINDS(trade_kinds);

static std::vector<TradeGood> trade_goods() {
    std::vector<TradeGood> goods;
    const auto add = [&](std::string_view kind, std::string_view id, double price) {
        goods.push_back({id, OrderBook::KINDS.find(kind), price, GameData::rarity(id) != Rarity::NONE});
    };
    // A price of 0 sends value() to the region's ore prices, so unpriced modules must stay out.
    for (const ModuleDef& module : GameData::MODULES)
        if (module.price > 0) add("module", module.id, module.price);
    for (const DroneDef& drone : GameData::DRONES) add("drone", drone.id, drone.price);
    for (const AmmoDef& charge : GameData::AMMO) add("ammo", charge.id, charge.price);
    for (const OreDef& ore : GameData::ORES) add("ore", ore.id, 0);
    for (const MaterialDef& material : Production::MATERIALS) add("material", material.id, material.price);
    for (const LootItemDef& item : GameData::ITEMS) add("loot", item.id, item.price);
    return goods;
}
const Table<TradeGood> OrderBook::GOODS(trade_goods);

// ---- sums

// Whole credits and hundredths apart: a price of billions times a quantity of millions must not run over.
long long OrderBook::total(long long price, long long units) {
    // At 123.45 credits, 3 units make 123 * 3 + (45 * 3 + 50) / 100 = 369 + 1 = 370, the exact
    // 370.35 rounded to the nearest credit. At MOST_PRICE and MOST_UNITS the first product is
    // 10^17, which fits; price * units would be 10^19, which doesn't.
    return price / 100 * units + (price % 100 * units + 50) / 100;
}

long long OrderBook::fee(long long price, long long units) { // a hundredth, rounded up
    // Both steps round up: 10 units at 123.45 are 1234.5 credits, taken as 1235, and a hundredth
    // of that becomes 13. Up to 1000 credits the least fee applies.
    const long long credits = price / 100 * units + (price % 100 * units + 99) / 100;
    return std::max(LEAST_FEE, (credits + 99) / 100);
}

long long OrderBook::affordable(long long price, long long credits) {
    // Rounding down keeps total() of the result within the credits: 10 credits at 3.33 pay for
    // 1000 / 333 = 3 units, which cost 10. The upper limit keeps the product in range, a debt
    // counts as 0, and the price must not be 0.
    static constexpr long long RICH = 10'000'000'000'000'000; // whoever has more can pay for any order
    return std::clamp(credits, 0LL, RICH) * 100 / price;
}

double OrderBook::value(const TradeGood& good, std::string_view region, const OrePrices& ores) {
    return good.price > 0 ? good.price : ores.price(region, good.id);
}

bool OrderBook::on_shelves(const TradeGood& good, std::string_view region) {
    if (GameData::is_ammo(good.id)) return true;
    const ModuleDef* module = GameData::MODULES.find(good.id);
    const DroneDef* drone = GameData::DRONES.find(good.id);
    const bool is_sold = (module && !module->npc) || (drone && !drone->npc);
    return is_sold && GameData::region_sells_module(region, good.id);
}

// ---- what is here

// Every number drawn here belongs to the galaxy: the same station always lists the same goods.
std::vector<const TradeGood*> OrderBook::pick_items(std::string_view station, std::string_view region) {
    // Seeded from the station's name, apart from the dice of the running game. The draws form one
    // sequence, so reordering the loops or adding a draw changes those that follow.
    Random random(text_hash(std::string(station) + "|orders"));
    std::vector<const TradeGood*> items;
    const auto draw = [&](std::string_view id, double chance) {
        if (!random.chance(chance)) return;
        if (const TradeGood* good = GOODS.find(id)) items.push_back(good);
    };
    for (const ModuleDef& module : GameData::MODULES) {
        if (module.npc ? GameData::rarity(module.id) != Rarity::NONE : GameData::region_sells_module(region, module.id))
            draw(module.id, module.npc ? 0.025 : 0.35);
    }
    for (const DroneDef& drone : GameData::DRONES)
        if (!drone.npc && GameData::region_sells_module(region, drone.id)) draw(drone.id, 0.35);
    for (const AmmoDef& charge : GameData::AMMO) draw(charge.id, 0.5);
    for (const TradeGood& good : GOODS)
        if (good.kind->id == "ore" || good.kind->id == "material") items.push_back(&good);
    for (const LootItemDef& item : GameData::ITEMS) draw(item.id, 0.6);
    return items;
}

// An equal price beats nothing, so among equals the one that stands first in the book stays first,
// in orders_for() and in best().
static bool beats(const MarketOrder& one, const MarketOrder& other) { // both of the same side
    return one.side == Side::SELL ? one.price < other.price : one.price > other.price;
}

std::vector<const MarketOrder*> OrderBook::orders_for(const TradeGood& good, Side side) const {
    std::vector<const MarketOrder*> found;
    for (const MarketOrder& order : orders)
        if (order.good == &good && order.side == side) found.push_back(&order);
    std::ranges::stable_sort(found, [](const auto* one, const auto* other) { return beats(*one, *other); });
    return found;
}

const MarketOrder* OrderBook::best(const TradeGood& good, Side side) const {
    const MarketOrder* best = nullptr;
    for (const MarketOrder& order : orders)
        if (order.good == &good && order.side == side && (!best || beats(order, *best))) best = &order;
    return best;
}

MarketOrder* OrderBook::find(long long uid) {
    const auto found = std::ranges::find(orders, uid, &MarketOrder::uid);
    return found == orders.end() ? nullptr : &*found;
}

bool OrderBook::has_player_orders() const { return std::ranges::any_of(orders, &MarketOrder::own); }

void OrderBook::take(long long uid, long long units) {
    MarketOrder* order = find(uid);
    if (!order) return;
    order->qty -= units;
    if (order->qty <= 0) orders.erase(orders.begin() + (order - orders.data()));
}

// ---- trade

// The whole part, and sometimes one more: its mean is `x`.
static long long rounded_by_chance(double x, Random& random) {
    // For 2.3 this gives 2, and in three of ten cases 3. Cutting off the fraction would let a
    // small demand come to nothing at short steps. Expects x of at least 0.
    const auto whole = static_cast<long long>(x);
    return whole + random.chance(x - static_cast<double>(whole));
}

void OrderBook::add_npc_order(const TradeGood& good, Side side, double now, Random& random, const Sign& sign) {
    const double(&band)[2] = side == Side::SELL ? good.kind->sell : good.kind->buy;
    const double price = value(good, region, ores) * random.range(band[0], band[1]) * (good.rare ? 1.5 : 1);
    const int units = random.whole(good.kind->units[0], good.kind->units[1]);
    // At least a hundredth, as affordable() divides by the price.
    MarketOrder order{.good = &good, .side = side, .price = std::max(1LL, std::llround(price * 100))};
    order.qty = order.qty0 = good.rare ? 1 : units;
    // Has to set an owner: with an empty one own() would take the order for the player's.
    sign(order, random);
    order.expires = now + random.range(3600, 4 * 3600);
    orders.push_back(std::move(order));
}

void OrderBook::open(double now, Random& random, const Sign& sign) {
    t = now;
    for (const TradeGood* good : items) {
        for (int i = random.whole(1, 2); i > 0; --i) add_npc_order(*good, Side::SELL, now, random, sign);
        // As a number, heavy is 0 or 1: one or two traders look for raw goods, none or one for the
        // rest.
        const int least = good->kind->heavy;
        for (int i = random.whole(least, least + 1); i > 0; --i) add_npc_order(*good, Side::BUY, now, random, sign);
    }
}

bool OrderBook::step(double now, Random& random, const Sign& sign, std::vector<Fill>& fills) {
    // After ten hours away six are made up for, and t still moves to now, so the rest is dropped.
    // A clock set back gives 0 hours.
    const double hours = std::clamp(now - t, 0.0, MAX_CATCHUP) / 3600;
    t = now;
    if (hours <= 0) return false;
    const size_t before = fills.size();
    // Expired orders go first, so that they no longer compete in _fill(); new ones come last and
    // compete from the next step on.
    bool changed = _wear_down(now, hours, random);
    _fill(hours, random, fills);
    changed |= _restock(now, hours, random, sign);
    return changed || fills.size() > before;
}

// Traders deal with each other, and take back what nobody wanted.
bool OrderBook::_wear_down(double now, double hours, Random& random) {
    bool changed = false;
    for (MarketOrder& order : orders) {
        // The player's orders don't expire: with their expires of 0 they would be removed at once.
        if (order.own()) continue;
        // Ore over 20 seconds: 25000 * 0.25 / 180 = 34.7, so 34 or 35 units from each order.
        const long long taken = rounded_by_chance(order.good->kind->demand * 0.25 * hours, random);
        order.qty -= taken;
        if (order.expires < now) order.qty = 0;
        changed |= taken > 0 || order.qty <= 0;
    }
    std::erase_if(orders, [](const MarketOrder& order) { return order.qty <= 0; });
    return changed;
}

// The better the price, the sooner somebody takes the player's offer; a trader with a better one slows it.
void OrderBook::_fill(double hours, Random& random, std::vector<Fill>& fills) {
    // take() may erase from orders and shift the rest, so the numbers are collected first and each
    // order is looked up afresh. This relies on numbers being unique.
    std::vector<long long> own;
    for (const MarketOrder& order : orders)
        if (order.own()) own.push_back(order.uid);
    for (const long long uid : own) {
        MarketOrder& order = *find(uid);
        const double worth = value(*order.good, region, ores);
        if (worth <= 0) continue;
        const double ratio = static_cast<double>(order.price) / 100 / worth;
        if (order.side == Side::SELL && ratio > 1 && on_shelves(*order.good, region)) continue;
        // A sell order reaches the plain demand, 1, at the full value, a buy order at 0.95 of it.
        // Selling at 1.5 times the value or buying at 0.55 gives 0; selling at half or buying at
        // 1.35 gives the most, 2.
        double eager = order.side == Side::SELL ? (1.5 - ratio) / 0.5 : (ratio - 0.55) / 0.4;
        eager = std::clamp(eager, 0.0, 2.0);
        if (const MarketOrder* first = best(*order.good, order.side); !first->own() && beats(*first, order))
            eager *= 0.4;
        const long long units =
            std::min(order.qty, rounded_by_chance(order.good->kind->demand * eager * hours, random));
        if (units <= 0) continue;
        // Copied before take(), which erases the order with its last unit; the copy's qty is
        // lowered by hand to match.
        fills.push_back({order, units});
        fills.back().order.qty -= units;
        take(uid, units);
    }
}

bool OrderBook::_restock(double now, double hours, Random& random, const Sign& sign) {
    // The player's orders count too and can fill a trader's place. The counts aren't updated
    // below, so an entry of items brings at most one new order a side in a step.
    std::vector<std::array<int, 2>> open(static_cast<size_t>(GOODS.size())); // by good and side
    const TradeGood* first = GOODS.rows().data();
    for (const MarketOrder& order : orders) ++open[static_cast<size_t>(order.good - first)][order.side == Side::BUY];
    // 20 seconds give 2 / 180, about 1.1 percent; half an hour gives 1.
    const double chance = std::min(1.0, hours * 2);
    bool added = false;
    for (const TradeGood* good : items) {
        const auto& [sells, buys] = open[static_cast<size_t>(good - first)];
        const bool heavy = good->kind->heavy;
        if (sells < 2 && random.chance(chance)) add_npc_order(*good, Side::SELL, now, random, sign), added = true;
        if (buys < 1 + heavy && random.chance(heavy ? chance : chance * 0.6))
            add_npc_order(*good, Side::BUY, now, random, sign), added = true;
    }
    return added;
}

} // namespace kt
