/*
 * Carries out what the player does on the market: taking a trader's order, placing one and
 * cancelling it. Buying, selling and placing first ask their refusal method, then move goods and
 * credits, change the book and end in show_and_save(). place() collects in advance what the order
 * needs, the goods of a sell order or the credits of a buy order, so that a later fill or cancel()
 * just hands things over.
 */
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/core/station_key.h"
#include "game/game.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/trade/order_market.h"

// What the player does on the order market.
namespace kt {

static constexpr Color PLACED{0.6, 0.9, 1.0};

static std::string_view word(Side side) { return side == Side::SELL ? "Sell" : "Buy"; }

void OrderMarket::show_and_save() {
    changed();
    game.save_goods();
}

// ---- whether

Refusal OrderMarket::trade_refusal() const {
    if (!game.is_docked()) return "Dock at an NPC station to trade on its market.";
    return game.trade.at_structure() ? "There is no market at your own structures." : "";
}

Refusal OrderMarket::buy_refusal(long long uid) {
    if (const Refusal no = trade_refusal()) return no;
    const Place at = find(uid);
    // find() looks through all books, so an order at another station is turned away here. A null
    // here() ends in a refusal too.
    if (!at || at.book != here() || at->side != Side::SELL) return "That order isn't at this station.";
    if (at->own()) return "That's your own order. Cancel it to take the items back.";
    if (OrderBook::affordable(at->price, game.account.credits) < 1) return {"Not enough credits", Refusal::MONEY};
    return {};
}

Refusal OrderMarket::sell_refusal(long long uid) {
    if (const Refusal no = trade_refusal()) return no;
    const Place at = find(uid);
    if (!at || at.book != here() || at->side != Side::BUY) return "That order isn't at this station.";
    if (at->own()) return "That's your own order.";
    const std::string_view id = at->good->id;
    return game.stores.on_hand(id) > 0 ? ""
                                       : strf("You have no %s here (item hangar or cargo).", GameData::item_name(id));
}

Refusal OrderMarket::place_refusal(std::string_view id, Side side, long long price, long long units) {
    if (const Refusal no = trade_refusal()) return no;
    if (!tradeable(id)) return "That can't be traded on the order market.";
    if (std::ssize(player_orders()) >= MAX_PLAYER_ORDERS)
        return strf("You already have %d open orders.", MAX_PLAYER_ORDERS);
    // These limits come before the sums below, as total() and fee() are sure to stay in range only
    // within them.
    if (price <= 0 || units <= 0 || price > OrderBook::MOST_PRICE || units > OrderBook::MOST_UNITS)
        return "Set a price and quantity.";
    if (const long long have = game.stores.on_hand(id); side == Side::SELL && units > have)
        return strf("You only have %s %s here.", thousands(have), GameData::item_name(id));
    // Ten units at 123.45 come to 1235 and a fee of 13: 1248 to buy, but just the 13 to sell.
    const long long cost = OrderBook::fee(price, units) + (side == Side::BUY ? OrderBook::total(price, units) : 0);
    if (game.account.credits < cost) return {strf("Not enough credits (%s needed).", credits(cost)), Refusal::MONEY};
    return {};
}

// ---- trade

long long OrderMarket::buyable(const MarketOrder& order, long long units) const {
    // Asked for 20 at 1.50 with 10 credits, it gives 1000 / 150 = 6, if the order has that many.
    return std::min({units, order.qty, OrderBook::affordable(order.price, game.account.credits)});
}

long long OrderMarket::buy_from(long long uid, long long units) {
    if (game.refused(buy_refusal(uid))) return 0;
    const MarketOrder order = *find(uid).order;
    units = buyable(order, units);
    if (units <= 0) return 0;
    const SpaceGame::ActionClaim claim(game);
    // affordable() rounded down, so the account covers this. No broker's fee is added, unlike in
    // place().
    const long long cost = OrderBook::total(order.price, units);
    const std::string item = GameData::item_name(order.good->id), count = thousands(units);
    game.account.pay(cost, strf("Market buy: %s x %s", count, item));
    game.stores.hangar()[order.good->id] += units;
    here()->take(uid, units);
    game.msg(strf("Bought %s x %s for %s - in your item hangar", count, item, credits(cost)), MsgColor::TRADE);
    show_and_save();
    return units;
}

long long OrderMarket::sell_to(long long uid, long long units) {
    if (game.refused(sell_refusal(uid))) return 0;
    // A copy, because take() erases the order with its last unit and the message still needs its
    // owner.
    const MarketOrder order = *find(uid).order;
    // sell_refusal() made sure of one unit at hand; a larger wish is cut to what the order and the
    // stock allow.
    units = std::min({units, order.qty, game.stores.on_hand(order.good->id)});
    if (units <= 0) return 0;
    const SpaceGame::ActionClaim claim(game);
    game.stores.take(Store::HANGAR, Store::HOLD, order.good->id, units);
    const long long income = OrderBook::total(order.price, units);
    const std::string item = GameData::item_name(order.good->id), count = thousands(units);
    game.account.receive(income, strf("Market sell: %s x %s", count, item));
    here()->take(uid, units);
    game.msg(strf("Sold %s x %s to %s for %s", count, item, order.owner, credits(income)), MsgColor::TRADE);
    show_and_save();
    return units;
}

long long OrderMarket::place(std::string_view id, Side side, long long price, long long units) {
    if (game.refused(place_refusal(id, side, price, units))) return 0;
    const SpaceGame::ActionClaim claim(game);
    const TradeGood* good = OrderBook::GOODS.find(id);
    const std::string item = GameData::item_name(id), count = thousands(units);
    const bool buys = side == Side::BUY;
    if (!buys) game.stores.take(Store::HANGAR, Store::HOLD, id, units);
    // The fee isn't given back: cancel() returns the goods or the escrow alone.
    game.account.pay(OrderBook::fee(price, units) + (buys ? OrderBook::total(price, units) : 0),
                     strf("%s order: %s x %s%s", word(side), count, item, buys ? " (escrow + fee)" : " (broker fee)"));
    OrderBook& book = *here();
    const long long uid = _next_uid++;
    // The owner is left empty, which marks the order as the player's and keeps _wear_down() from
    // expiring it.
    book.orders.push_back({.uid = uid, .good = good, .side = side, .price = price, .qty = units, .qty0 = units});
    // _restock() goes through items, so from now on traders can place orders for this good here as
    // well.
    if (std::ranges::find(book.items, good) == book.items.end()) book.items.push_back(good);
    game.msg(strf("%s order placed: %s x %s at %s CR", word(side), count, item, fmt_price(price)), PLACED);
    show_and_save();
    return uid;
}

void OrderMarket::cancel(long long uid) {
    const Place at = find(uid);
    if (!at || !at->own()) return;
    const SpaceGame::ActionClaim claim(game);
    // A copy, as take() with the full qty erases the order and at.order must not be used after it.
    // at.station stays valid, since the book itself remains.
    const MarketOrder order = *at.order;
    const std::string item = GameData::item_name(order.good->id);
    at.book->take(uid, order.qty);
    if (order.side == Side::SELL) {
        game.stores.hangar_at(station_key(at.book->system, *at.station))[order.good->id] += order.qty;
        game.msg(strf("Order cancelled: %s x %s returned to your item hangar at %s", thousands(order.qty), item,
                      *at.station));
    } else {
        // Just the part still open: fill_player() has delivered the units already traded.
        const long long escrow = OrderBook::total(order.price, order.qty);
        game.account.receive(escrow, strf("Buy order cancelled: %s", item));
        game.msg(strf("Order cancelled: %s escrow refunded", credits(escrow)));
    }
    show_and_save();
}

} // namespace kt
