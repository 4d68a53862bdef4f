/*
 * Lets the player set side, price and quantity of an order for one good, and places it. Changing
 * the side runs _preset(), which suggests values; each edit runs refresh(), which works out
 * escrow, fee, warning and refusal from what is typed. _place_order() reads the same numbers, asks
 * first for a buy order and places a sell order at once. The price box shows credits, while the
 * order functions count in whole hundredths of a credit.
 */
#include "screen/windows/order_form.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/flow.h"
#include "engine/ui/label.h"
#include "engine/ui/number_box.h"
#include "engine/ui/option_list.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/stores.h"
#include "game/trade/order_market.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/windows/questions.h"

namespace kt {

OrderForm::OrderForm(Hud& hud, const TradeGood& good, std::string region)
    : Column(4), _hud(hud), _orders(*hud.game->order_market), _good(good), _region(std::move(region)) {
    add_header(*this, "PLACE YOUR OWN ORDER");
    auto& row = add<Flow>(6);
    _side = &add_choice(row, {"Buy order", "Sell order"}, [this](int) { _preset(); });
    const auto number = [&](std::string_view name, double least, double most, double step, double width) {
        auto& pair = row.add<Row>(6);
        add_label(pair, name).align = Align::CENTER;
        auto& box = pair.add<NumberBox>(least, most, step);
        box.set_custom_minimum({width, 0});
        box.field().focus_mode = FocusMode::CLICK;
        box.keeps_unread = true;
        // Both signals are needed for the sum to follow the typing as well as changes of the box's
        // value.
        box.changed.connect(this, [this](double) { refresh(); });
        box.field().changed.connect(this, [this](const std::string&) { refresh(); });
        return &box;
    };
    // MOST_PRICE is in hundredths and the box in credits. The least price is a single hundredth.
    _price = number("Price", 0.01, OrderBook::MOST_PRICE / 100.0, 0.01, 130);
    _units = number("Qty", 1, OrderBook::MOST_UNITS, 1, 110);
    _place = &add_costly_button(row, " Place ", [this] { _place_order(); });
    _place->once = true; // a second order would be of what is left
    _sum = &add_label(*this, "", 12, C_DIM);
    _sum->set_wrap(Wrap::WORDS);
    _too_dear = &add_label(*this, "The station sells it for less: nobody will pay this.", 12, MsgColor::WARNING);
    _too_dear->set_wrap(Wrap::WORDS);

    // Tab leads from one number to the other.
    for (const auto& [from, to] : {std::pair(_price, _units), std::pair(_units, _price)})
        from->field().key_input.connect(this, [to = to](InputEvent& event) {
            if (!event.is_key(Key::TAB)) return;
            to->field().grab_focus();
            // The focus has been moved here, so the key is marked as used.
            event.use();
        });

    // The condition serves as the index: 1, the sell order, if the player has any of the good,
    // else 0, the buy order.
    _side->select(_hud.game->stores.on_hand(_good.id) > 0);
    _preset();
}

Side OrderForm::_chosen() const { return _side->selected() == 1 ? Side::SELL : Side::BUY; }
// Rounded because the product may fall just short: 0.29 * 100 is slightly below 29 in a double,
// and cutting it off would give 28.
long long OrderForm::_price_set() const { return to_int64(std::round(_price->typed() * 100)); }
long long OrderForm::_units_set() const { return to_int64(_units->typed()); }

void OrderForm::_preset() {
    const Side side = _chosen();
    const OrderBook* book = _orders.here();
    const MarketOrder* best = book ? book->best(_good, side) : nullptr;
    // One hundredth better than the best order on the same side: above a buy order of 1050 goes
    // 1051, below a sell order of 1050 goes 1049. It never falls below 1. Without a book or a
    // rival the reference value is used.
    const long long beating = best ? std::max(1LL, best->price + (side == Side::BUY ? 1 : -1)) : 0;
    const double worth = OrderBook::value(_good, _region, _hud.game->ore_prices);
    double price = best ? static_cast<double>(beating) / 100 : worth;
    // Where the station itself stocks the good, a sell order above the reference value would find
    // no buyer, so the suggestion stops there. refresh() warns by the same rule.
    if (side == Side::SELL && OrderBook::on_shelves(_good, _region)) price = std::min(price, worth);
    _price->set_value(price);
    // Lifts the limit that refresh() may have set for a sell order. For selling, the refresh below
    // lowers it again to the stock on hand.
    _units->set_range(1, OrderBook::MOST_UNITS, 1);
    _units->set_value(side == Side::SELL ? OrderBook::MOST_UNITS : 1); // all that there is
    refresh();
}

void OrderForm::_place_order() {
    const Side side = _chosen();
    const long long price = _price_set(), units = _units_set();
    // Copies the numbers and holds nothing of the form itself, so the answer to the question
    // places what was asked about, whatever the fields say by then.
    const auto place = [&orders = _orders, id = _good.id, side, price, units] { orders.place(id, side, price, units); };
    if (side == Side::SELL) return place();
    ask_to_spend(_hud, OrderBook::total(price, units) + OrderBook::fee(price, units),
                 strf("Order %s x %s", thousands(units), GameData::item_name(_good.id)), place);
}

void OrderForm::refresh() {
    // Comes before the quantity is read, since a new limit may alter it. The limit stays at 1 or
    // more, so it never falls below the least quantity.
    if (_chosen() == Side::SELL)
        _units->set_most(static_cast<double>(std::max(1LL, _hud.game->stores.on_hand(_good.id))));
    const long long price = _price_set(), units = _units_set();
    const long long fee = OrderBook::fee(price, units), total = OrderBook::total(price, units);
    std::string sum = _chosen() == Side::BUY ? strf("Escrow %s + fee %s = %s now; filled units go to your item hangar.",
                                                    credits(total), credits(fee), credits(total + fee))
                                             : strf("Fee %s; the items leave your hangar now and sell for up to %s.",
                                                    credits(fee), credits(total));
    // In credits, and kept above zero for the division below. Hundredths over credits is already a
    // percentage: 1200 for a price of 12.00 over a worth of 10 gives 120.
    const double worth = std::max(0.01, OrderBook::value(_good, _region, _hud.game->ore_prices));
    sum += strf("  Price is %d%% of the reference value.", std::round(static_cast<double>(price) / worth));
    _sum->set_text(sum);
    _too_dear->set_visible(_chosen() == Side::SELL && static_cast<double>(price) > worth * 100 &&
                           OrderBook::on_shelves(_good, _region));
    set_refusal(*_place, _orders.place_refusal(_good.id, _chosen(), price, units));
}

} // namespace kt
