/*
 * Keeps one order book for each station that was looked up, runs them all forward and hands the
 * player what the orders brought. book() makes a book on first use; update() and from_save() pass
 * it to simulate(), which steps it and sends each fill through fill_player() to the account or a
 * hangar. Order numbers come from one counter, _next_uid, shared by all books, so find() needs
 * nothing but the number. to_save() and from_save() carry books and counter over to the next
 * session.
 */
#include "game/trade/order_market.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "engine/base/clock.h"
#include "engine/base/json_record.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/core/station_key.h"
#include "game/game.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "game/travel.h"

namespace kt {

OrderMarket::OrderMarket(SpaceGame& game) : Manager(game) { set_updating(); }

std::string OrderMarket::fmt_price(long long price) {
    // Below 100 credits the hundredths are shown, 5 as 0.05; from there on it is rounded to whole
    // credits, so 10050 shows as 101.
    return price < 10000 ? strf("%d.%02d", price / 100, price % 100) : thousands((price + 50) / 100);
}

// ---- books

OrderBook* OrderMarket::book(std::string_view station, std::string_view system) {
    const double now = Clock::unix_time();
    if (const auto* known = books.find(station)) {
        _used[std::string(station)] = now;
        return known->get();
    }
    const SystemDef* place = GameData::SYSTEMS.find(system);
    if (!place || !place->stations.has(station)) return nullptr;
    auto made = std::make_unique<OrderBook>(game.ore_prices);
    made->system = system;
    made->region = GameData::system_region(system);
    made->items = OrderBook::pick_items(station, made->region);
    made->open(now, dice(), _trader());
    _used[std::string(station)] = now;
    return (books[station] = std::move(made)).get();
}

OrderBook* OrderMarket::here() { return trade_refusal() ? nullptr : book(game.pilot.station, game.pilot.system); }

OrderMarket::Place OrderMarket::find(long long uid) {
    // A Place points into the book and its vector: use it before orders are added or removed
    // there.
    for (auto& [station, book] : books)
        if (MarketOrder* order = book->find(uid)) return {&station, book.get(), order};
    return {};
}

std::vector<OrderMarket::Place> OrderMarket::player_orders() {
    std::vector<Place> own;
    for (auto& [station, book] : books)
        for (MarketOrder& order : book->orders)
            if (order.own()) own.push_back({&station, book.get(), &order});
    return own;
}

OrderBook::Sign OrderMarket::_trader() {
    // The number comes from the counter that place() uses too. The owner must not stay empty, as
    // that marks an order of the player.
    return [this](MarketOrder& order, Random& random) {
        order.uid = _next_uid++;
        order.owner = game.capsuleers->trader_name(random);
        if (order.owner.empty()) order.owner = strf("Station Trader %d", random.whole(100, 999));
    };
}

void OrderMarket::npc_order(OrderBook& book, const TradeGood& good, Side side) {
    book.add_npc_order(good, side, Clock::unix_time(), dice(), _trader());
}

// ---- time

void OrderMarket::update(double delta) {
    _since_step += delta;
    if (_since_step < SIM_STEP) return;
    // Dropping the remainder loses no trade, as step() measures the time itself from the book's t.
    _since_step = 0;
    const double now = Clock::unix_time();
    for (auto& [station, book] : books) simulate(station, *book, now);
}

std::vector<OrderBook::Fill> OrderMarket::simulate(const std::string& station, OrderBook& book, double now) {
    std::vector<OrderBook::Fill> fills;
    const bool traded = book.step(now, dice(), _trader(), fills);
    for (const OrderBook::Fill& fill : fills) fill_player(station, book, fill);
    if (traded) changed();
    return fills;
}

// What the latest units of a sell order brought. In whole credits of all that is sold so far: small parts lose nothing.
static long long income(const MarketOrder& order, long long units) {
    // qty must already be lowered by these units. At 1.50 credits, three units sold one by one
    // bring 2, 1 and 2, together 5 as for all three at once; rounding each by itself would pay 6.
    const long long sold = order.qty0 - order.qty;
    return OrderBook::total(order.price, sold) - OrderBook::total(order.price, sold - units);
}

static void tell(SpaceGame& game, std::string_view station, const MarketOrder& order, long long units) {
    const bool sells = order.side == Side::SELL;
    const std::string traded = strf("%s order at %s: %s x %s", sells ? "Sell" : "Buy", station, thousands(units),
                                    GameData::item_name(order.good->id));
    game.msg(sells ? strf("%s sold for %s", traded, credits(income(order, units)))
                   : strf("%s delivered to your hangar there", traded),
             MsgColor::TRADE);
}

// Some units every few seconds: the player hears of an order once, when all of it is traded.
void OrderMarket::fill_player(const std::string& station, const OrderBook& book, const OrderBook::Fill& fill) {
    const MarketOrder& order = fill.order;
    const bool sells = order.side == Side::SELL;
    const std::string item = GameData::item_name(order.good->id);
    if (sells) {
        const long long before = order.qty0 - order.qty - fill.units;
        game.account.receive(income(order, fill.units), Account::Sale{order.uid, item, fill.units, before});
    } else {
        // Goes to the station of the book, wherever the player is. No credits move here, as
        // place() took them in advance.
        game.stores.hangar_at(station_key(book.system, station))[order.good->id] += fill.units;
        game.events.goods_changed();
        if (ok(game.travel.docked_at)) game.events.station_changed();
    }
    // Earlier parts were paid above without a message; the last one reports on the whole qty0.
    if (order.qty > 0) return;
    tell(game, station, order, order.qty0);
    game.msg(strf("Your %s order for %s is complete.", sells ? "sell" : "buy", item), {0.6, 0.9, 1.0});
}

// ---- the save file

static Json order_to_save(const MarketOrder& order) {
    // The price is saved in credits and turned back into hundredths on loading; an empty owner
    // keeps marking the player's orders.
    return json_record("uid", order.uid, "item", order.good->id, "side", order.side == Side::BUY ? "buy" : "sell",
                       "price", static_cast<double>(order.price) / 100, "qty", order.qty, "qty0", order.qty0, "owner",
                       order.owner, "exp", order.expires);
}

Json OrderMarket::to_save() const {
    // All with an order of the player, then those that were looked up last.
    std::vector<const decltype(books)::Entry*> saved, others;
    for (const auto& entry : books) (entry.second->has_player_orders() ? saved : others).push_back(&entry);
    std::ranges::stable_sort(others, std::greater(), [&](const auto* entry) {
        const auto used = _used.find(entry->first);
        return used == _used.end() ? entry->second->t : used->second;
    });
    // MAX_BOOKS limits just the books without an order of the player; the rest are all kept, since
    // the player's goods or credits are tied up in them. A dropped book is made anew by book() at
    // its next lookup, with fresh orders.
    if (others.size() > MAX_BOOKS) others.resize(MAX_BOOKS);
    saved.insert(saved.end(), others.begin(), others.end());

    Json to = Json::object();
    for (const auto* entry : saved) {
        const OrderBook& book = *entry->second;
        Json items = Json::array(), orders = Json::array();
        for (const TradeGood* good : book.items) items.push_back(good->id);
        for (const MarketOrder& order : book.orders) orders.push_back(order_to_save(order));
        to[entry->first] = {{"system", book.system},
                            {"region", book.region},
                            {"t", book.t},
                            {"items", std::move(items)},
                            {"orders", std::move(orders)}};
    }
    return {{"next_uid", _next_uid}, {"books", std::move(to)}};
}

void OrderMarket::from_save(const Json& saved) {
    static constexpr long long MOST_UID = 1'000'000'000'000'000;
    books.clear();
    _used.clear();
    _next_uid = std::clamp(json_int64(saved, "next_uid", 1), 1LL, MOST_UID);
    const double now = Clock::unix_time();
    std::set<long long> taken;
    for (const auto& [station, entry] : json_object(saved, "books").items()) {
        auto book = _book_from_save(entry);
        if (!book) continue;
        // taken covers all books. With 5, 9 and 9 saved and a next_uid of 7, the second 9 becomes
        // 0 and _next_uid rises to 10. Zeros get their numbers after this loop, when _next_uid is
        // above all that were kept.
        for (MarketOrder& order : book->orders) {
            if (order.uid <= 0 || order.uid > MOST_UID || !taken.insert(order.uid).second) order.uid = 0;
            _next_uid = std::max(_next_uid, order.uid + 1);
        }
        books[station] = std::move(book);
    }
    // Two orders of one number would be taken for each other.
    for (auto& [station, book] : books)
        for (MarketOrder& order : book->orders)
            if (order.uid == 0) order.uid = _next_uid++;
    // Runs after the numbers are settled, as new traders' orders draw on the same counter. It
    // already pays the account and fills hangars. Completed orders are reported by fill_player(),
    // so just the partly filled ones are told here.
    for (auto& [station, book] : books)
        for (const OrderBook::Fill& fill : simulate(station, *book, now)) // while the game was closed
            if (fill.order.qty > 0) tell(game, station, fill.order, fill.units);
    changed();
}

// Null for a place that the galaxy no longer has.
std::unique_ptr<OrderBook> OrderMarket::_book_from_save(const Json& saved) {
    auto book = std::make_unique<OrderBook>(game.ore_prices);
    book->system = json_text(saved, "system");
    if (!GameData::SYSTEMS.has(book->system)) return nullptr;
    // Taken from the galaxy, not from the save, so a book follows its system if the region has
    // changed.
    book->region = GameData::system_region(book->system);
    // Without a saved time it counts from now, so there is nothing to catch up on.
    book->t = json_real(saved, "t", Clock::unix_time());
    for (const Json& id : json_list(saved, "items"))
        if (const TradeGood* good = OrderBook::GOODS.find(as_text(id))) book->items.push_back(good);
    for (const Json& entry : json_list(saved, "orders")) {
        const TradeGood* good = OrderBook::GOODS.find(json_text(entry, "item"));
        const long long qty = std::min(json_int64(entry, "qty"), OrderBook::MOST_UNITS);
        if (!good || qty <= 0) continue;
        const double price = json_real(entry, "price", 1);
        // Rounding matters: 1.15 * 100 comes out just under 115 and would be cut to 114. The price
        // stays at 1 or more for affordable(), and qty0 at qty or more, so that income() doesn't
        // start from a negative amount sold. The uid is taken as it is, and from_save() checks it.
        book->orders.push_back({.uid = json_int64(entry, "uid"),
                                .good = good,
                                .side = json_text(entry, "side") == "buy" ? Side::BUY : Side::SELL,
                                .price = std::clamp(to_int64(std::round(price * 100)), 1LL, OrderBook::MOST_PRICE),
                                .qty = qty,
                                .qty0 = std::clamp(json_int64(entry, "qty0", qty), qty, OrderBook::MOST_UNITS),
                                .owner = json_text(entry, "owner"),
                                .expires = json_real(entry, "exp")});
    }
    return book;
}

} // namespace kt
