#pragma once

#include <string>

#include "engine/ui/box.h"
#include "game/trade/order_book.h"

namespace kt {

class Button;
class Hud;
class Label;
class NumberBox;
class OptionList;
class OrderMarket;

// Places an order of the player for one item.
class OrderForm : public Column {
public:
    OrderForm(Hud& hud, const TradeGood& good, std::string region);
    void refresh(); // after a change of credits or goods

private:
    Side _chosen() const;
    long long _price_set() const;
    long long _units_set() const;
    void _preset(); // the price that beats all others
    void _place_order();

    Hud& _hud;
    OrderMarket& _orders;
    const TradeGood& _good;
    std::string _region;
    OptionList* _side;
    NumberBox *_price, *_units;
    Button* _place;
    Label *_sum, *_too_dear;
};

} // namespace kt
