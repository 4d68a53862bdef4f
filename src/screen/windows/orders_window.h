#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "screen/core/window.h"

namespace kt {

class Button;
class ColumnList;
class OrderBook;
class OrderForm;
class OrderMarket;
class Scroll;
class TextField;
struct TradeGood;

// MARKET ORDERS: what trades at this station on the left, and on the right the orders for one item or all of the
// player's own. Orders come and go while it stands open: what is typed or chosen in it outlives that.
class OrdersWindow : public Window {
public:
    explicit OrdersWindow(Hud& hud);
    void refresh() override;
    void show_item(std::string_view id); // opens the window on that item; "" shows the player's own orders

private:
    class OrderRow;
    class OwnRow;

    void _turn_to(std::string_view id);
    std::vector<const TradeGood*> _traded(const OrderBook& book) const;
    void _build_list();
    void _fill_list(const OrderBook* book, bool turned); // to another item
    void _build_page(OrderBook* book);
    void _refresh_item(OrderBook& book);
    void _refresh_own();
    void _share_room();
    void _buy(long long uid, long long units); // asks first when it is dear
    template <class RowKind, class Entry> void _sync(Column& rows, const std::vector<Entry>& wanted);
    void _item_menu(const std::string& id);
    void _order_menu(long long uid);

    OrderMarket& _orders;
    std::string _item; // on show; "" for the player's orders
    std::string _page_key = "?"; // of item and station: another one builds the page anew
    std::vector<std::pair<std::string, const TradeGood*>> _listed; // on the left, by name
    bool _filling = false; // the list is being filled: nobody selects
    Label* _summary; // of the market here, or why there is none
    TextField* _search;
    Button* _back; // from an item to all others and the player's orders
    Column* _goods; // the list with all that belongs to it
    ColumnList* _list;
    Label* _nothing; // why the list is empty
    Scroll* _scroll;
    Column* _page;
    // On the page of an item, and "_own" on the other one.
    Ref<Label> _facts, _nobody_sells, _nobody_buys, _own_head, _none;
    Ref<Column> _sells, _buys, _own;
    Ref<OrderForm> _form;
};

} // namespace kt
