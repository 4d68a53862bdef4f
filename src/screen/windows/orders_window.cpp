/*
 * Shows the order book of the station: a searchable list of goods, and beside or below it a page
 * with either the player's own orders or the orders for one good. An empty _item stands for the
 * player's own orders, and _turn_to() switches between the two. refresh() refills the list,
 * rebuilds the page only when item or station has changed, and otherwise brings the existing rows
 * up to date, so that typed quantities survive. Trades start in the rows or the menus, name their
 * order by uid and look it up again when they run.
 */
#include "screen/windows/orders_window.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/column_list.h"
#include "engine/ui/label.h"
#include "engine/ui/number_box.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_field.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/stores.h"
#include "game/trade/order_market.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/dev/dev_entries.h"
#include "screen/hud.h"
#include "screen/windows/info_page.h"
#include "screen/windows/order_form.h"
#include "screen/windows/questions.h"

namespace kt {

// Kind and heading, in the order in which the list shows them. A good of a kind that is missing
// here gets no row.
static constexpr std::pair<std::string_view, std::string_view> GROUPS[] = {
    {"module", "MODULES"}, {"drone", "DRONES"},       {"ammo", "AMMO"},
    {"ore", "ORE"},        {"material", "MATERIALS"}, {"loot", "SALVAGE & LOOT"}};

OrdersWindow::OrdersWindow(Hud& hud) : Window(hud), _orders(*game.order_market) {
    _orders.changed.connect(this, [this] { renew(); });
    auto& market = body.add<Row>(8);
    _summary = &add_label(market, "", 12, C_DIM);
    _summary->set_wrap(Wrap::WORDS);
    _summary->expand = true;
    _back = &add_button(market, on_phone ? " All items " : " Your orders ", [this] { _turn_to(""); });

    auto& halves = body.add<Box>(on_phone, 8);
    halves.expand = true;
    auto& left = halves.add<Column>();
    _goods = &left;
    left.expand = on_phone;
    left.set_custom_minimum({380, 0}); // the end of a name tells Tech I from Tech II
    _search = &left.add<TextField>();
    _search->set_placeholder("Search items with orders here...");
    _search->set_clear_button(true);
    _search->changed.connect(this, [this](const std::string&) { renew(); });
    _nothing = &add_label(left, "", 12, C_DIM);
    _nothing->set_wrap(Wrap::WORDS);
    _list = &left.add<ColumnList>(3);
    _list->set_column(0, {.title = "Item", .expand = 1, .clips = true});
    _list->set_column(1, {.title = "Sold from", .right = true});
    _list->set_column(2, {.title = "Bought at", .right = true});
    _list->expand = true;
    _list->focus_mode = FocusMode::NONE;
    _list->set_look(SizeItem::FONT, 12);
    _list->row_selected.connect(this, [this](ListRow& row) {
        // Headings have no key and lead nowhere. _filling shuts out the selections that
        // _fill_list() makes itself, which are no choice of the player.
        if (!_filling && !row.key.empty()) _turn_to(row.key);
    });
    _list->row_pressed.connect(this, [this](ListRow& row, const Vec2&, MouseButton button) {
        if (button == MouseButton::RIGHT && !row.key.empty()) _item_menu(row.key);
    });

    _scroll = &add_scroll_area(halves, {440, on_phone ? 110 : 300});
    // Set on a phone only, where the two halves stand one above the other.
    if (on_phone) _scroll->stretch = 0.5; // the goods need more
    _list->set_neighbor(on_phone ? Direction::DOWN : Direction::RIGHT, _scroll);
    _list->set_neighbor(Direction::UP, _search);
    _page = &_scroll->add<Column>(4);
}

void OrdersWindow::show_item(std::string_view id) {
    _search->set_text(""); // an older word would hide it in the list
    _item = id;
    // Comes last, when both the item and the search are already as the window should show them.
    open();
}

void OrdersWindow::_turn_to(std::string_view id) {
    _item = id;
    renew();
}

void OrdersWindow::refresh() {
    const std::string station = game.is_docked() ? game.pilot.station : "";
    const long long owned = _item.empty() ? 0 : game.stores.on_hand(_item);
    // Whatever the window shows or bases a refusal on belongs in this comparison, or a change of
    // it would go unseen. Changes of the orders themselves come through the signal connected in
    // the constructor.
    if (!changed(_item, station, _search->text(), game.account.credits, owned, game.stores.hangar(),
                 game.flown().cargo_items, game.flown().cargo_ore))
        return;
    // There may be no book here. The refusal then supplies the text for the summary.
    OrderBook* book = _orders.here();
    const Refusal refusal = _orders.trade_refusal();
    _summary->set_color(refusal ? Color(1.0, 0.8, 0.45) : C_DIM);
    // Some stations are called a market already.
    const std::string market = station.ends_with("Market") ? station : station + " market";
    _summary->set_text(book ? strf("%s  ·  %s  ·  broker fee %d%%  ·  %d / %d of your orders open", market,
                                   GameData::region_name(book->region), OrderMarket::BROKER_PERCENT,
                                   _orders.player_orders().size(), OrderMarket::MAX_PLAYER_ORDERS)
                            : refusal.text);
    // Names what the page was built for. As long as it stays the same the page is kept, along with
    // its scroll position and what was typed into it.
    const std::string key = _item + "|" + station;
    const bool turned = key != _page_key;
    _fill_list(book, turned);
    if (turned) _build_page(book);
    _page_key = key;
    // The player's own orders are listed even without a book here. The rows and the form for a
    // good exist only on a page that was built with a book.
    if (_item.empty())
        _refresh_own();
    else if (book)
        _refresh_item(*book);
    if (on_phone) _share_room();
    // This line exists only while the page shows a good, so _item can be looked up here.
    if (_facts) {
        const TradeGood& good = OrderBook::GOODS[_item];
        // In credits; the price format takes hundredths, hence the factor of 100 below.
        const double worth = OrderBook::value(good, GameData::system_region(game.pilot.system), game.ore_prices);
        _facts->set_text(strf("Reference value %s CR  ·  you have %s here (hangar + cargo)%s",
                              OrderMarket::fmt_price(to_int64(std::round(worth * 100))), thousands(owned),
                              good.kind->heavy ? "" : "  ·  station stock sells at the list price"));
    }
}

// Upright there is room for all goods or for one of them. The player's orders stand below the goods.
void OrdersWindow::_share_room() {
    _goods->set_visible(_item.empty());
    _back->set_visible(!_item.empty());
    // With no item chosen and no orders of the player, the lower part holds just a hint and leaves
    // the room to the goods.
    _scroll->expand = !_item.empty() || !_orders.player_orders().empty();
}

// ---- the list

void OrdersWindow::_build_list() {
    _list->clear();
    // Goes through all listed goods once per group, which keeps them sorted by name within it. A
    // heading is added with the first good of its kind, so a group without goods shows none. The
    // price columns are left to _fill_list().
    for (const auto& [kind, label] : GROUPS) {
        ListRow* group = nullptr;
        for (const auto& [name, good] : _listed) {
            if (good->kind->id != kind) continue;
            if (!group) {
                group = &_list->add_row();
                group->set_text(0, label);
                group->set_color(C_ACCENT);
            }
            ListRow& row = group->add_row();
            row.key = good->id;
            row.set_text(0, name);
            row.set_tooltip(0, name + "\nLowest sell order / highest buy order here");
        }
    }
}

// With the player's own goods, also those that nobody trades in yet: their first order begins here.
std::vector<const TradeGood*> OrdersWindow::_traded(const OrderBook& book) const {
    // A copy, as the player's goods are added to it. Ids that are not trade goods are passed over,
    // and a good that lies in both hangar and cargo is added once.
    std::vector<const TradeGood*> goods = book.items;
    for (const ItemCounts* store : {&game.stores.hangar(), &game.flown().cargo_items, &game.flown().cargo_ore})
        for (const auto& [id, count] : *store)
            if (const TradeGood* good = OrderBook::GOODS.find(id); good && !std::ranges::count(goods, good))
                goods.push_back(good);
    return goods;
}

// Rows stay while the same goods are listed: only their prices change then.
void OrdersWindow::_fill_list(const OrderBook* book, bool turned) {
    std::vector<std::pair<std::string, const TradeGood*>> goods;
    // Both the word and the names are compared in lower case. Without a word each name matches,
    // and nothing is filtered out.
    const std::string search = to_lower(trimmed(_search->text()));
    if (book)
        for (const TradeGood* good : _traded(*book))
            if (std::string name = GameData::item_name(good->id); to_lower(name).find(search) != name.npos)
                goods.emplace_back(std::move(name), good);
    // Sorted by name, and by a fixed order at all, so that the comparison with _listed below finds
    // the same goods equal.
    std::ranges::sort(goods);
    // Only for a search or a stock that gives nothing where there is a book. Without a book the
    // list says so in a row of its own.
    _nothing->set_visible(book && goods.empty());
    if (_nothing->visible())
        _nothing->set_text(
            strf("Nobody trades in \"%s\" here, and you have none. To be the first, find it in the market "
                 "and press Orders there.",
                 trimmed(_search->text())));

    _filling = true;
    // An empty list is always built anew: it would equal the previous empty one, and the row about
    // the missing book could be left over or lacking.
    if (goods != _listed || goods.empty()) {
        _listed = std::move(goods);
        _build_list();
        if (!book) _list->add_row().set_text(0, "No order book here.");
    }
    // The chosen item may have been filtered out by the search, and then no row is to stay
    // selected.
    _list->select(nullptr);
    // Without a book no goods are listed, and the single row then has no rows below it. The inner
    // loop, which uses the book unchecked, is not entered in that case.
    for (const auto& group : _list->rows())
        for (const auto& row : group->rows()) {
            const TradeGood& good = OrderBook::GOODS[row->key];
            for (const Side side : {Side::SELL, Side::BUY}) {
                // Null when nobody has an order on this side, which shows as a dash.
                const MarketOrder* best = book->best(good, side);
                row->set_text(side == Side::SELL ? 1 : 2, best ? OrderMarket::fmt_price(best->price) : "-");
            }
            if (row->key != _item) continue;
            _list->select(row.get());
            // Only after a turn to another item or station. A mere change of prices must not pull
            // the list away from where the player has scrolled.
            if (turned) _list->scroll_to(*row);
        }
    _filling = false;
}

// ---- rows of orders

// An order for the item on show, with what the player can do about it.
class OrdersWindow::OrderRow : public Row {
public:
    OrderRow(OrdersWindow& window, const MarketOrder* order)
        : Row(8), uid(order->uid), _window(window), _price(order->price) {
        Label& price = add_label(*this, strf("%s CR", OrderMarket::fmt_price(order->price)), 13, C_GOLD);
        price.set_custom_minimum({95, 0});
        price.set_text_align(Align::END);
        _units = &add_label(*this, "", 13, {1, 1, 1});
        _units->set_custom_minimum({70, 0});
        Label& owner = add_label(*this, order->own() ? "You" : order->owner, 12, order->own() ? C_ACCENT : C_DIM);
        owner.set_overflow(Overflow::ELLIPSIS);
        owner.expand = true;
        owner.set_tooltip(order->owner);
        on_card_click(*this, [this] { _window._order_menu(uid); });
        // The player's own order can only be cancelled. _box and _act stay null for it, and
        // refresh() and _show_sum() take that as the sign to leave them alone.
        if (order->own()) {
            add_costly_button(*this, " Cancel ", [this] { _window._orders.cancel(uid); });
            return;
        }
        const std::string_view kind = order->good->kind->id;
        // Goods of the other kinds are usually traded in quantity, so the box offers the full
        // amount from the start.
        _in_bulk = kind != "module" && kind != "drone" && kind != "loot";
        // Begins with value and limit both at 1, and thus at its maximum, which lets refresh()
        // raise the two together for goods in bulk.
        _box = &add<NumberBox>(1, 1, 1);
        _box->set_custom_minimum({90, 0});
        _box->field().focus_mode = FocusMode::CLICK;
        _box->keeps_unread = true;
        _box->changed.connect(this, [this](double) { _show_sum(); });
        _box->field().changed.connect(this, [this](const std::string&) { _show_sum(); });
        _act = &add_costly_button(
            *this, "", [this] { _trade(); }, 120);
    }

    void refresh(const MarketOrder* order) {
        _units->set_text(strf("x %s", thousands(order->qty)));
        if (!_act) return;
        OrderMarket& orders = _window._orders;
        // At least 1 even if the player has nothing to sell, because the range starts at 1.
        // Whether a trade is possible is left to the refusal.
        const double most = static_cast<double>(std::max(1LL, _limit(*order)));
        if (_in_bulk)
            _box->set_most(most); // all stays all, however much that is now
        else
            _box->set_range(1, most, 1);
        // Seen from the player, a sell order is one to buy from. The answer is kept, since
        // _show_sum() needs it at each keystroke.
        _refusal = order->side == Side::SELL ? orders.buy_refusal(uid) : orders.sell_refusal(uid);
        _show_sum();
    }

    const long long uid;

private:
    long long _limit(const MarketOrder& order) const {
        // When selling, the smaller of what is wanted and what is there: with 500 wanted and 120
        // on hand the limit is 120.
        return order.side == Side::SELL ? order.qty : std::min(order.qty, _window.game.stores.on_hand(order.good->id));
    }
    // The button names what the trade would really come to.
    void _show_sum() {
        OrderMarket& orders = _window._orders;
        // Looked up by uid each time, as the order may be filled or cancelled while its row still
        // stands.
        const OrderMarket::Place order = orders.find(uid);
        if (!_act || !order) return;
        const bool buys = order->side == Side::SELL;
        long long units = to_int64(_box->typed());
        const Refusal refusal = units > 0 ? _refusal : "Set a quantity.";
        // buyable() can lower the number, so the sum on the button is for the units that _buy()
        // would ask about, not for a larger number that was typed.
        if (buys && !refusal) units = orders.buyable(*order.order, units);
        const long long sum = OrderBook::total(_price, units);
        _act->set_text(strf("%s %s", buys ? "Buy" : "Sell", credits(sum)));
        set_refusal(*_act, refusal, strf("%s x %s", thousands(units), GameData::item_name(order->good->id)));
    }
    void _trade() {
        OrderMarket& orders = _window._orders;
        const OrderMarket::Place order = orders.find(uid);
        const long long units = to_int64(_box->value());
        // An order that has meanwhile gone takes the other path too, where _buy() asks for a
        // refusal before anything else.
        if (order && order->side == Side::BUY)
            orders.sell_to(uid, units);
        else
            _window._buy(uid, units);
    }

    OrdersWindow& _window;
    const long long _price;
    bool _in_bulk = false; // offers all at first, not one
    Refusal _refusal;
    Label* _units;
    NumberBox* _box = nullptr;
    Button* _act = nullptr;
};

void OrdersWindow::_buy(long long uid, long long units) {
    // Must come first: the order is dereferenced right after it without another check.
    if (game.refused(_orders.buy_refusal(uid))) return;
    const MarketOrder& order = *_orders.find(uid).order;
    // Cuts the wish down to what can be bought, which lets the menu pass MOST_UNITS for all of it.
    // The question and the purchase then use the same number.
    units = _orders.buyable(order, units);
    ask_to_spend(hud, OrderBook::total(order.price, units),
                 strf("Buy %s x %s", thousands(units), GameData::item_name(order.good->id)),
                 [this, uid, units] { _orders.buy_from(uid, units); });
}

// One of the player's own, wherever it is.
class OrdersWindow::OwnRow : public Row {
public:
    OwnRow(OrdersWindow& window, const OrderMarket::Place& at) : Row(8), uid(at->uid) {
        // A string of its own, because the View button needs the id long after `at` has gone.
        const std::string id(at->good->id);
        add_item_icon(*this, id, 28);
        _text = &add_label(*this, "", 12, {1, 1, 1});
        _text->set_wrap(Wrap::WORDS);
        _text->expand = true;
        on_card_click(*this, [&window, this] { window._order_menu(uid); });
        add_button(*this, " View ", [&window, id] { window._turn_to(id); }).align = Align::CENTER;
        add_costly_button(*this, " Cancel ", [&window, this] { window._orders.cancel(uid); }).align = Align::CENTER;
    }
    void refresh(const OrderMarket::Place& at) {
        // Shows what is left against the quantity the order began with. The text is set here and
        // not in the constructor, and _sync() calls this for new rows too.
        _text->set_text(strf("%s  %s  ·  %s / %s left at %s CR  ·  %s", at->side == Side::SELL ? "SELL" : "BUY",
                             GameData::item_name(at->good->id), thousands(at->qty), thousands(at->qty0),
                             OrderMarket::fmt_price(at->price), *at.station));
    }

    const long long uid;

private:
    Label* _text;
};

// Rows of orders that are still there stay as they are, with what was typed in them. Each entry points to its order.
template <class RowKind, class Entry> void OrdersWindow::_sync(Column& rows, const std::vector<Entry>& wanted) {
    // Backwards, so that removing a row shifts only rows that have been looked at already. The
    // cast requires that `rows` holds nothing but rows of this kind.
    for (int i = rows.child_count() - 1; i >= 0; --i) {
        auto& row = static_cast<RowKind&>(*rows.children()[static_cast<size_t>(i)]);
        if (std::ranges::none_of(wanted, [&](const Entry& order) { return order->uid == row.uid; })) row.remove();
    }
    // Finds or adds a row for each entry and moves it to its place; those before it are right by
    // then. From rows A, B, C and wanted C, A, D, B is removed above, C moves to the front, A
    // already fits and D is added at the end.
    for (int i = 0; i < std::ssize(wanted); ++i) {
        const Entry& order = wanted[static_cast<size_t>(i)];
        const auto& there = rows.children();
        const auto found =
            std::ranges::find_if(there, [&](const auto& row) { return static_cast<RowKind&>(*row).uid == order->uid; });
        RowKind& row = found == there.end() ? rows.add<RowKind>(*this, order) : static_cast<RowKind&>(**found);
        if (row.index() != i) row.move_to(i);
        row.refresh(order);
    }
}

// ---- the page

void OrdersWindow::_build_page(OrderBook* book) {
    _page->remove_children();
    // The old offset belonged to another page.
    _scroll->set_scroll({0, 0});
    // Only the frame is made here. The heading's count and the rows come from _refresh_own(),
    // which refresh() calls afterwards.
    if (_item.empty()) {
        _own_head = add_header(*_page, "");
        _none = add_label(
            *_page,
            strf("No open orders. Pick an item %s to buy, sell or place an order. Your orders keep trading while "
                 "you fly.",
                 on_phone ? "above" : "on the left"),
            13, C_DIM);
        _none->set_wrap(Wrap::WORDS);
        _own = _page->add<Column>(4);
        return;
    }
    auto& head = _page->add<Row>(8);
    add_item_icon(head, _item, 40);
    auto& about = head.add<Column>(2);
    about.expand = true;
    add_label(about, GameData::item_name(_item), 16, {1, 1, 1});
    _facts = add_label(about, "", 12, C_DIM);
    _facts->set_wrap(Wrap::WORDS);
    // Without a book the page ends with the picture, the name and the facts.
    if (!book) return;
    add_header(*_page, "SELL ORDERS  (buy from these)");
    _nobody_sells = add_label(*_page, "Nobody is selling this here right now.", 13, C_DIM);
    _sells = _page->add<Column>(4);
    add_header(*_page, "BUY ORDERS  (sell to these)");
    _nobody_buys = add_label(*_page, "", 13, C_DIM);
    _nobody_buys->set_wrap(Wrap::WORDS);
    _buys = _page->add<Column>(4);
    // Takes the region from the book, so the form's reference value is that of the market the
    // order goes to.
    _form = _page->add<OrderForm>(hud, OrderBook::GOODS[_item], book->region);
}

void OrdersWindow::_refresh_item(OrderBook& book) {
    const TradeGood& good = OrderBook::GOODS[_item];
    const auto sells = book.orders_for(good, Side::SELL), buys = book.orders_for(good, Side::BUY);
    _nobody_sells->set_visible(sells.empty());
    _nobody_buys->set_visible(buys.empty());
    _nobody_buys->set_text(strf("Nobody is buying this here right now.%s",
                                game.stores.on_hand(_item) > 0 ? " Offer yours below: it sells while you fly." : ""));
    // Both columns are matched by uid, so a change in the book does not disturb a quantity being
    // typed in the row of an order that is still open.
    _sync<OrderRow>(*_sells, sells);
    _sync<OrderRow>(*_buys, buys);
    // The form is not rebuilt either: it only works out limits, sums and its refusal again after a
    // change of credits or goods.
    _form->refresh();
}

void OrdersWindow::_refresh_own() {
    const auto own = _orders.player_orders();
    _own_head->set_text(strf("YOUR ORDERS  (%d / %d)", own.size(), OrderMarket::MAX_PLAYER_ORDERS));
    _none->set_visible(own.empty());
    // Entries are matched to their rows by uid here as well, so the rows of orders still open stay
    // in place.
    _sync<OwnRow>(*_own, own);
}

// ---- menus

void OrdersWindow::_item_menu(const std::string& id) {
    hud.menu->begin(GameData::item_name(id));
    hud.menu->add_item("Show orders", [this, id] { _turn_to(id); });
    hud.menu->add_info([this, id] { hud.info_page().show_item(id); });
    hud.menu->subject.item = id;
    hud.menu->subject.build = [this, id](PopupMenu& menu, DevMenu& dev) { add_goods_cheats(menu, dev, game, id); };
    hud.menu->popup();
}

void OrdersWindow::_order_menu(long long uid) {
    // The order may have gone since its row was drawn, and then there is no menu. `order` is used
    // only while the menu is put together; the entries keep the uid and a copy of the id.
    const OrderMarket::Place at = _orders.find(uid);
    if (!at) return;
    const MarketOrder& order = *at.order;
    const std::string id(order.good->id);
    const bool sells = order.side == Side::SELL;
    hud.menu->begin(strf("%s order: %s", sells ? "Sell" : "Buy", GameData::item_name(id)));
    if (order.own()) {
        hud.menu->add_item("Cancel order", [this, uid] { _orders.cancel(uid); });
    } else if (sells) {
        // Asked once for both entries. _buy() asks again on the click, since things may have
        // changed while the menu was open.
        const Refusal why_not = _orders.buy_refusal(uid);
        hud.menu->offer("Buy 1", why_not, [this, uid] { _buy(uid, 1); });
        hud.menu->offer(strf("Buy all %s", thousands(order.qty)), why_not,
                        [this, uid] { _buy(uid, OrderBook::MOST_UNITS); });
    } else {
        // The amount on hand is read at the click, not when the menu opens.
        hud.menu->offer("Sell all you have", _orders.sell_refusal(uid),
                        [this, uid, id] { _orders.sell_to(uid, game.stores.on_hand(id)); });
    }
    hud.menu->add_item("Show orders for this item", [this, id] { _turn_to(id); });
    hud.menu->subject.item = id;
    hud.menu->subject.build = [this, uid](PopupMenu& menu, DevMenu& dev) { add_order_cheats(menu, dev, game, uid); };
    hud.menu->popup();
}

} // namespace kt
