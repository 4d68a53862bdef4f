#include <algorithm>

#include "engine/ui/button.h"
#include "engine/ui/drag_threshold.h"
#include "engine/ui/label.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/trade/stock.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/goods_menus.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/pad/gamepad.h"
#include "screen/station/station_interior.h"
#include "screen/windows/info_page.h"
#include "screen/windows/market_offers.h"
#include "screen/windows/market_window.h"

// A row of the market: what it says, its buttons and its menu.
namespace kt {

static constexpr double ICON = 32, SHIP_ICON = 44;
static constexpr double EMPTY = 0.35, LOCKED = 0.6; // how much darker, and how opaque
static constexpr double WAYPOINT = 0.14; // opacity of the highlight

// What stands behind the name, with what is on the shelf.
static std::string shelf_note(const Stock& stock, const std::string& note, std::string_view id) {
    const std::string shelf = stock.label(id);
    return note.empty() || shelf.empty() ? note + shelf : strf("%s  ·  %s", note, shelf);
}

GoodsText MarketWindow::_text_of(const MarketEntry& entry) const {
    GoodsText text = market_text(game, entry, _list.region());
    if (_list.place() == MarketPlace::STATION && !entry.owned())
        text.note = shelf_note(*game.stock, text.note, entry.id);
    return text;
}

void MarketWindow::_add_row(const MarketEntry& entry) {
    const bool trades = _list.place() == MarketPlace::STATION;
    const bool on_shelf = trades && !entry.owned();
    const bool empty = on_shelf && game.stock->left(entry.id) <= 0;
    const bool locked = entry.kind == ListingKind::SHIP && !game.licenses.may_fly(entry.id);

    GoodsText text = _text_of(entry);
    if (empty) text.color = text.color.darkened(EMPTY);
    if (!trades && locked) text.price = "Locked";
    if (!trades && entry.kind == ListingKind::BP && game.industry.owns(entry.id)) text.price = "Owned";
    auto& row = list_box->add<GoodsRow>(text, entry.id, entry.kind == ListingKind::SHIP ? SHIP_ICON : ICON);
    if (empty || GameData::ORES.has(entry.id)) _live_rows.push_back({&row, &entry, empty});
    if (locked) row.set_opacity(LOCKED);

    // The entries stay as long as their rows. A tooltip is written once somebody points at the row.
    row.mouse_entered.connect(this, [this, &row, &entry] { row.set_tooltip(_tip(entry)); });
    on_right_click(row, [this, &entry] { _open_menu(entry); });
    row.pad_enters = _list.place() == MarketPlace::VIEW || !(entry.sold() || entry.owned()); // a click has no use there
    if (entry.owned() && _list.place() != MarketPlace::VIEW) _make_selectable(row, entry);
    if (trades) _add_buttons(row, entry);
    if (on_shelf) _make_signpost(row, entry);
}

static bool is_too_dear(const MarketOffer& offer) { return offer.why_not.kind == Refusal::MONEY; }

void MarketWindow::_add_buttons(Row& row, const MarketEntry& entry) {
    for (const MarketOffer& offer : _offers(entry).buttons) {
        Button& button = add_button(row, offer.text, offer.run, offer.width);
        button.align = Align::CENTER;
        button.once = entry.kind == ListingKind::SHIP || !offer.costs; // only goods are bought by the dozen
        set_refusal(button, offer.why_not, offer.tip);
        button.costs = offer.costs;
        if (is_too_dear(offer)) _too_dear.push_back(&entry);
    }
}

void MarketWindow::_add_ore_bar() {
    if (game.flown().cargo_ore.empty()) {
        add_row(*list_box, "No ore in cargo. Mine asteroids in belts to earn credits.", C_DIM);
        return;
    }
    if (game.trade.ore_value() <= 0) return;
    // A sibling of the cards: a pad finds it from there, and passes by what costs in other rows.
    _sell_ore = &add_costly_button(*list_box, "", [this] { game.trade.sell_all_ore(); });
    _sell_ore->align = Align::BEGIN;
}

// ---- the kiosks

// Null for what stations only buy.
static const VendorRow* vendor_of(const MarketEntry& entry) {
    return entry.sold() ? find_vendor(StationInterior::vendor_for(text_of(entry.kind))) : nullptr;
}

// The one that sells it, when the pilot doesn't stand there.
static const VendorRow* far_vendor(const StationInterior& interior, const MarketEntry& entry) {
    return !interior.at_vendor(text_of(entry.kind)) ? vendor_of(entry) : nullptr;
}

static std::string name_of(const VendorRow& vendor) { return capitalized(to_lower(vendor.title)); }

MarketOffers MarketWindow::_offers(const MarketEntry& entry) {
    MarketOffers offers = market_offers(hud, entry);
    if (const VendorRow* vendor = far_vendor(*hud.interior, entry))
        send_to_kiosk(offers, name_of(*vendor), [this, kind = entry.kind, id = entry.id] { _lead_to_kiosk(kind, id); });
    return offers;
}

std::string MarketWindow::_tip(const MarketEntry& entry) const {
    std::string tip = strf("%s\n%s", entry.name, GameData::item_desc(entry.id));
    if (entry.owned() && _list.place() != MarketPlace::VIEW)
        tip += strf("\n\nClick to select%s, then Sell selected above.",
                    Controls::instance->has_keys() ? ", Ctrl / Shift-click or drag a box for several" : "");
    else if (const VendorRow* vendor = far_vendor(*hud.interior, entry);
             vendor && _list.place() == MarketPlace::STATION)
        tip += strf("\n\nClick to set a waypoint to the %s on the station's trade row.", name_of(*vendor));
    return tip;
}

// A press beside the buttons leads to the kiosk, too. Whoever stands there reads why they can't buy. A pad, whose frame
// is around the whole row, gets the menu.
void MarketWindow::_make_signpost(Row& row, const MarketEntry& entry) {
    if (!vendor_of(entry)) return;
    row.pointer_input.connect(this, [this, &entry](InputEvent& event) {
        if (!is_click(event, MouseButton::LEFT)) return;
        event.use();
        if (event.double_click) return; // the first half has done it
        const bool here = !far_vendor(*hud.interior, entry);
        if (here && game.refused(_offers(entry).buttons.front().why_not)) return;
        if (!here || !Gamepad::active) return _lead_to_kiosk(entry.kind, entry.id);
        _open_menu(entry);
    });
    row.on_draw([this, &row, &entry](Canvas& canvas) {
        const StationInterior& interior = *hud.interior;
        if (!interior.waypoint.empty() && interior.waypoint_item == entry.id) _highlight(canvas, row, WAYPOINT);
    });
}

void MarketWindow::_highlight(Canvas& canvas, const Row& row, double opacity) {
    static constexpr Color FILL{0.35, 0.7, 0.95}, LINE{0.6, 0.9, 1.0, 0.7};
    const Rect own = row.own_rect(), area{own.x - 4, own.y - 2, own.w + 8, own.h + 4};
    canvas.rect(area, FILL.with_alpha(opacity));
    canvas.frame(area, LINE);
}

void MarketWindow::_lead_to_kiosk(ListingKind kind, const std::string& id) {
    hud.interior->waypoint_to(text_of(kind), id);
    for (Control* row : list_box->controls()) row->redraw();
}

// ---- the menu

void MarketWindow::_open_menu(const MarketEntry& entry) {
    const std::string id = entry.id;
    const bool trades = _list.place() == MarketPlace::STATION;
    const bool goods = trades && (entry.kind == ListingKind::MATERIAL || entry.kind == ListingKind::LOOT);
    if (entry.kind == ListingKind::OWN_ITEM || (goods && game.stores.hangar().has(id)))
        return open_hangar_menu(hud, id);
    if (trades && entry.kind == ListingKind::MODULE && !far_vendor(*hud.interior, entry))
        return open_purchase_menu(hud, id);

    hud.menu->begin(entry.name);
    hud.menu->subject.item = id;
    if (trades)
        for (const MarketOffer& offer : _offers(entry).menu) hud.menu->offer(offer.text, offer.why_not, offer.run);
    if (entry.kind == ListingKind::OWN_ORE && game.flown().cargo_ore.has(id))
        hud.menu->offer("Sell all ore", game.trade.sell_ore_refusal(), [this] { game.trade.sell_all_ore(); });
    hud.menu->add_info([this, id] { hud.info_page().show_item(id); });
    hud.menu->popup();
}

// ---- what changes by itself

// Ore has another price every few seconds. An empty shelf counts the minutes down, and its row can be bought from as
// soon as something stands there. The player's orders may sell meanwhile: the rows are made anew once that pays for
// something that was too dear.
void MarketWindow::_follow_rows() {
    const auto is_paid_now = [&](const MarketEntry* entry) {
        return std::ranges::none_of(_offers(*entry).buttons, is_too_dear);
    };
    const bool richer = std::exchange(_credits, game.account.credits) < game.account.credits;
    if (richer && std::ranges::any_of(_too_dear, is_paid_now)) return renew();
    for (const LiveRow& live : _live_rows) {
        if (live.empty && game.stock->left(live.entry->id) > 0) return renew();
        if (live.row) live.row->follow(_text_of(*live.entry));
    }
    _show_sums();
}

} // namespace kt
