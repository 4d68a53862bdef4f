/*
 * Fills one scrolling column with either the player's ships and the hulls for sale, or the ship
 * tree, as the tab bar says. A refresh empties the column and builds it again from the game's
 * state, so rows aren't updated in place. Buttons and menus pass a ship's uid or a hull's name to
 * the game's ships and trade objects, and the Refusal those give tells a button why it can't be
 * used. Refresh compares only the credits; a change of tab or of controls goes through renew
 * instead.
 */
#include "screen/windows/shipyard.h"

#include "engine/base/text.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll.h"
#include "engine/ui/tab_bar.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/fitting/slots.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/trade.h"
#include "screen/context_menu.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/keys/controls.h"
#include "screen/ship_menus.h"
#include "screen/windows/goods_row.h"
#include "screen/windows/info_page.h"
#include "screen/windows/questions.h"
#include "screen/windows/ship_tree.h"

namespace kt {

static constexpr Color WHITE{1, 1, 1}, ABOARD_ANOTHER{0.75, 0.85, 0.95}, OTHER_PILOT{0.45, 1, 0.65};
static constexpr double LOCKED = 0.6; // opacity of a hull that needs a licence
enum { LIST, TREE }; // its tabs

Shipyard::Shipyard(Hud& hud) : Window(hud) {
    auto& bar = body.add<Row>(10);
    _views = &add_tab_bar(bar, {"Ships & sales", "Ship tree"});
    _views->expand = true;
    // The handler uses _scroll, which is set further down. That works because it runs on a later
    // change of tab, not while the window is being built.
    _views->changed.connect(this, [this](int) {
        _scroll->set_scroll({0, 0});
        renew();
    });
    Node& place = on_phone ? static_cast<Node&>(body) : bar; // the tabs need the whole line there
    _legend = &add_label(place, "Gold = owned · bright border = buyable here", 11, C_DIM);
    if (on_phone) _legend->set_wrap(Wrap::WORDS);
    if (GameData::SHIP_TREE_LOCKS) _legend->set_text(_legend->text() + " · faded = needs that size's line license");

    _scroll = &add_scroll_area(body);
    _list = &_scroll->add<Column>();
    // Some rows are worded for the controls in use, as in _add_bays. Refresh alone would miss such
    // a change, as it looks at the credits.
    Controls::instance->changed.connect(this, [this] { renew(); });
}

void Shipyard::close() {
    Window::close();
    _scroll->set_scroll({0, 0}); // for the next time
}

void Shipyard::refresh() {
    if (!changed(game.account.credits)) return; // whatever is done at the station renews it
    _list->remove_children();
    const bool tree = _views->current() == TREE;
    _legend->set_visible(tree);
    if (tree) {
        // At a structure the region is empty, so the tree still shows its hulls but offers none
        // for sale.
        const std::string_view region = game.trade.at_structure() ? "" : GameData::system_region(game.pilot.system);
        return _list->add<ShipTree>().build(hud, region);
    }
    _add_ships_here();
    _add_ships_elsewhere();
    _add_sales();
}

// A button that says why it can't be used.
static Button& offer(Row& row, std::string_view text, double width, const Refusal& refusal,
                     std::function<void()> press) {
    // An empty refusal stands for an action that is open, as with leaving the flown ship. The
    // button is handed back so that the caller can set more on it, such as costs.
    Button& button = add_button(row, text, std::move(press), width);
    button.align = Align::CENTER;
    set_refusal(button, refusal);
    return button;
}

Row& Shipyard::_ship_row(const OwnedShip& ship, std::string_view text, const Color& color, double icon) {
    Row& row = add_row(*_list, text, color, ship.type, icon);
    row.name = strf("ship %d", ship.uid);
    // The handler keeps the uid and not the ship, so the row holds no reference to a ship that may
    // be sold or moved.
    on_card_click(row, [this, uid = ship.uid] { open_owned_ship_menu(hud, uid); });
    return row;
}

// ---- the ship hangar here

void Shipyard::_add_ships_here() {
    const std::vector<OwnedShip*> here = game.ships.here();
    add_header(*_list, strf("YOUR SHIPS HERE  (%d of %d)   ·   each ship keeps its own fitting and cargo", here.size(),
                            game.ships.count()));
    // Going through the categories on the outside groups the ships in the order of that table. The
    // heading is added with the first ship that matches, because std::exchange gives true once and
    // false from then on; a category without ships here gets no heading.
    for (const std::string_view category : GameData::SHIP_CATEGORIES) {
        bool first = true;
        for (const OwnedShip* ship : here) {
            if (GameData::ship_category(ship->type) != category) continue;
            if (std::exchange(first, false)) add_label(*_list, "  " + to_upper(category), 12, C_DIM);
            _add_ship(*ship);
        }
    }
}

void Shipyard::_add_ship(const OwnedShip& ship) {
    const int uid = ship.uid;
    // The flown ship's modules are counted from game.flown().fitting, those of any other ship from
    // its own record.
    const bool flown = uid == game.pilot.ship;
    Row& row = _ship_row(ship,
                         strf("   %s  (%s)   ·   %d / %d modules fitted", Ships::label(ship),
                              GameData::SHIPS[ship.type].cls, fitted_count(flown ? game.flown().fitting : ship.fitting),
                              GameData::slot_layout(ship.type).size()),
                         flown ? WHITE : C_TEXT, 40);
    if (const std::string bonuses = GameData::hull_bonus_desc(ship.type); !bonuses.empty())
        row.set_tooltip("Hull bonuses: " + bonuses);

    // The order of the cases matters: the flown ship is dealt with first, aboard or on foot, then
    // a ship that another pilot flies. Only a ship that is neither can be boarded by uid or sold,
    // so a ship in use gets no Sell button.
    if (flown && game.ships.aboard) {
        add_label(row, "  ACTIVE SHIP  ", 12, C_GOLD);
        offer(row, "Leave ship", 100, "", [this] { game.ships.leave(); }).costs = true;
    } else if (flown) {
        add_label(row, "  PARKED · YOU'RE ON FOOT  ", 12, C_GOLD);
        offer(row, "Board", 80, "", [this] { game.ships.board_flown(); });
    } else if (const std::string pilot = game.fleet->flown_by(uid); !pilot.empty()) {
        add_label(row, strf("  FLOWN BY %s  ", to_upper(pilot)), 12, OTHER_PILOT);
    } else {
        offer(row, "Board", 80, game.ships.board_refusal(uid), [this, uid] { game.ships.board(uid); });
        // At a structure the Sell button is left out altogether, rather than shown with a refusal.
        if (!game.trade.at_structure())
            offer(row, strf("Sell %s", credits(game.ships.sell_price(ship))), 130, game.ships.sell_refusal(uid),
                  [this, uid] { ask_to_sell_ship(hud, uid); })
                .costs = true;
    }
    if (GameData::ship_bays(ship.type) > 0) _add_bays(ship);
}

void Shipyard::_add_bays(const OwnedShip& hauler) {
    // Carried ships stand indented below their hauler and are made with _ship_row, so they open
    // the same menu as the others. The hauler's line appears even with nothing loaded, for example
    // 0 / 2, since it also tells how to load a ship.
    const std::vector<OwnedShip*> carried = game.ships.carried_by(hauler.uid);
    add_label(*_list,
              Controls::instance->worded(strf("      Ship bays %d / %d  (up to %s size; right-click a ship to load it)",
                                              carried.size(), GameData::ship_bays(hauler.type),
                                              to_lower(GameData::LICENSE_SIZES[GameData::ship_bay_size(hauler.type)]))),
              12, C_DIM);
    for (const OwnedShip* ship : carried) {
        Row& row = _ship_row(*ship, "        " + Ships::label(*ship), ABOARD_ANOTHER);
        offer(row, "Unload", 80, game.ships.unload_bay_refusal(ship->uid),
              [this, uid = ship->uid] { game.ships.unload_bay(uid); });
    }
}

// ---- ships elsewhere

void Shipyard::_add_ships_elsewhere() {
    // A ship in a bay is left out here, and so is the flown one, wherever it is. With nothing left
    // the section has no header either.
    std::vector<const OwnedShip*> away;
    for (const auto& ship : game.ships)
        if (!ship->bay && ship->uid != game.pilot.ship && !game.ships.is_here(*ship)) away.push_back(ship.get());
    if (away.empty()) return;
    add_header(*_list, strf("\nYOUR SHIPS ELSEWHERE  (%d)   ·   fly there, or carry them with a Ferry Line hauler",
                            away.size()));
    for (const OwnedShip* ship : away)
        _ship_row(*ship, strf("   %s  ·  %s", Ships::label(*ship), game.ships.where(*ship)), C_DIM);
}

// ---- hulls for sale

void Shipyard::_add_sales() {
    if (game.trade.at_structure()) {
        add_header(*_list, "\nNo shipyard here. Buy ships at an NPC station.");
        return;
    }
    // Only hulls that this region sells are listed, and a category's heading waits for the first
    // of them, so a category with nothing on sale leaves no trace.
    const std::string_view region = GameData::system_region(game.pilot.system);
    add_header(*_list, strf("\nSHIPS FOR SALE IN %s", to_upper(GameData::region_name(region))));
    for (const std::string_view category : GameData::SHIP_CATEGORIES) {
        bool first = true;
        for (const std::string_view hull : GameData::ships_in_category(category)) {
            if (!GameData::region_sells_ship(region, hull)) continue;
            if (std::exchange(first, false)) add_label(*_list, "\n" + to_upper(category), 14, C_ACCENT);
            _add_hull(hull);
        }
    }
}

void Shipyard::_add_hull(std::string_view hull) {
    const long long price = GameData::SHIPS[hull].price;
    const bool unlocked = game.licenses.may_fly(hull);
    auto& row = _list->add<GoodsRow>(hull_text(hull), hull, 48);
    // The handlers keep hull as a view, so the text behind it has to outlive the row.
    on_card_click(row, [this, hull] { _buy_menu(hull); });

    // A hull without its licence says "Locked" whatever it costs. With the licence, a price of 0
    // gives "Get" and a price of 5000 gives "Buy".
    std::string label = "Locked";
    if (unlocked) label = price > 0 ? "Buy" : "Get";
    Button& buy = offer(row, label, 110, game.trade.buy_refusal(hull), [this, hull] { game.trade.buy_ship(hull); });
    buy.costs = buy.once = true;
    // What follows is for locked hulls only: the tooltip names the licence that is needed, and the
    // whole row is faded.
    if (unlocked) return;
    buy.set_tooltip(
        strf("Needs the %s (buy or earn it in the Ship tree)", GameData::license_name(GameData::ship_license(hull))));
    row.set_opacity(LOCKED);
}

void Shipyard::_buy_menu(std::string_view hull) {
    // Asked again when the menu opens, since the answer may differ from the one the row was built
    // with. Both ways of buying share it; they differ in the last argument of buy_ship, where
    // false leaves the new ship in the hangar.
    const Refusal why_not = game.trade.buy_refusal(hull);
    hud.menu->begin(GameData::item_name(hull));
    hud.menu->offer(strf("Buy and board (%s)", credits(GameData::SHIPS[hull].price)), why_not,
                    [this, hull] { game.trade.buy_ship(hull); });
    hud.menu->offer("Buy into ship hangar", why_not, [this, hull] { game.trade.buy_ship(hull, false); });
    hud.menu->add_info([this, hull] { hud.info_page().show_item(hull); });
    hud.menu->popup();
}

} // namespace kt
