/*
 * Puts a market entry into words and works out what the player can do with it. `market_text` fills
 * in name, price and colour, then lets `describe` add or replace what depends on the kind.
 * `market_offers` collects the buttons and menu entries of the kind, marks purchases as refused
 * when the shelf is empty, and adds the order window. `send_to_kiosk` may then rewrite the result
 * for a pilot who stands elsewhere. The `buys` flag ties these steps together: it tells purchases
 * from offers that have to stay as they are.
 */
#include "screen/windows/market_offers.h"

#include "data/production.h"
#include "engine/base/text.h"
#include "game/charges.h"
#include "game/core/figures.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/ore_prices.h"
#include "game/stores.h"
#include "game/trade.h"
#include "game/trade/order_market.h"
#include "game/trade/stock.h"
#include "screen/core/widgets.h"
#include "screen/hud.h"
#include "screen/windows/orders_window.h"

namespace kt {

// ---- texts

// "  ·  -5% local market"; nothing while the price is the usual one.
static std::string market_change(const SpaceGame& game, std::string_view ore, std::string_view region) {
    // Rounded before the comparison, so a factor of 0.95 gives "-5%", while 1.004 comes to 0 and
    // shows nothing.
    const auto percent = to_int64(round_half_away((game.ore_prices.factor(region, ore) - 1) * 100));
    return percent == 0 ? "" : strf("  ·  %+d%% local market", percent);
}

static Color name_color(const SpaceGame& game, const MarketEntry& entry) {
    static constexpr Color WHITE{1, 1, 1};
    static constexpr double TOWARDS_WHITE = 0.35;
    // Has to come before the lookup by id, which catches ore of the station and of the player
    // alike.
    if (entry.kind == ListingKind::OWN_ITEM) return GameData::rarity_color(entry.id, WHITE);
    if (const OreDef* ore = GameData::ORES.find(entry.id)) return ore->color.lightened(TOWARDS_WHITE);
    return entry.kind == ListingKind::BP && game.industry.owns(entry.id) ? C_GOLD : WHITE;
}

// How many there are, and what they bring here: nothing where nobody buys them.
static void describe_own(GoodsText& text, const SpaceGame& game, Store store, std::string_view id) {
    const long long count = game.stores.count(store, id), value = game.trade.sale_value(id, count);
    text.note = "x" + thousands(count);
    text.price = value > 0 ? credits(value) : "";
}

// Runs after name, price and colour are set. Ore and the player's own things replace that price;
// the other kinds leave it alone.
static void describe(GoodsText& text, const SpaceGame& game, const MarketEntry& entry, std::string_view region) {
    const std::string& id = entry.id;
    switch (entry.kind) {
    case ListingKind::MODULE:
        // Passive modules list their description as bonuses, the others as figures.
        if (GameData::MODULES[id].kind == ModuleKind::PASSIVE)
            text.bonuses = GameData::module_desc(id);
        else
            text.figures = {GameData::module_desc(id)};
        break;
    case ListingKind::DRONE: text.figures = {replaced(GameData::drone_desc(id), "\n", "  ·  ")}; break;
    case ListingKind::AMMO: text.figures = {GameData::ammo_desc(id)}; break;
    case ListingKind::BP: {
        const BlueprintDef& blueprint = Production::blueprints()[id];
        text.figures = {strf("%s x %s per run, %s", thousands(blueprint.per_run),
                             GameData::item_name(blueprint.product), duration(blueprint.time))};
        if (game.industry.owns(id)) text.note = "UNLOCKED";
        break;
    }
    case ListingKind::KIT: {
        const KitDef& kit = GameData::KITS[id];
        text.story = GameData::STRUCTURES[kit.structure].desc;
        text.figures = {strf("Kit volume %s m3", whole(kit.volume))};
        break;
    }
    case ListingKind::ORE:
        text.figures = {
            strf("Stations buy it%s  ·  %.2f m3 per unit", market_change(game, id, region), GameData::item_volume(id))};
        // The current price in this region, to the hundredth, in place of the one that the entry
        // was collected with.
        text.price = strf("%.2f CR", game.ore_prices.price(region, id));
        break;
    case ListingKind::MATERIAL:
    case ListingKind::LOOT: text.figures = {"Stations buy it"}; break;
    case ListingKind::OWN_ORE:
        describe_own(text, game, Store::HOLD, id);
        // The rate scales the ore price to what a unit brings here. At a rate of 0 the row gets no
        // figures.
        if (game.trade.ore_rate() > 0)
            text.figures = {strf("%.2f CR / unit%s", game.trade.ore_price(id) * game.trade.ore_rate(),
                                 market_change(game, id, region))};
        break;
    case ListingKind::OWN_ITEM: describe_own(text, game, Store::HANGAR, id); break;
    case ListingKind::SHIP:
    case ListingKind::NONE: break;
    }
}

GoodsText market_text(const SpaceGame& game, const MarketEntry& entry, std::string_view region) {
    // Hulls take their whole text from `hull_text`, so neither the entry's price nor the "you
    // have" note below reaches them.
    if (entry.kind == ListingKind::SHIP) return hull_text(entry.id);
    GoodsText text{.name = entry.name, .price = credits(entry.price), .color = name_color(game, entry)};
    if (entry.kind == ListingKind::AMMO) text.price += " each";
    if (!entry.sold() && !entry.owned()) text.price_color = C_DIM; // stations pay it
    describe(text, game, entry, region);
    const long long held = game.stores.on_hand(entry.id);
    // Comes after `describe`, whose note it extends: "UNLOCKED" would become "UNLOCKED  ·  you
    // have 3". Rows of the player's own things have their count already.
    if (!entry.owned() && held > 0)
        text.note += strf("%syou have %s", text.note.empty() ? "" : "  ·  ", thousands(held));
    return text;
}

// ---- what each kind offers

static constexpr double BUY_WIDTH = 110, SELL_WIDTH = 160, AMMO_WIDTH = 190, ORDERS_WIDTH = 60;

// Sets `buys`, by which `market_offers` and `send_to_kiosk` recognize a purchase. An offer built
// without this helper has to set the flag itself or is passed over by both.
static MarketOffer purchase(std::string text, std::function<void()> run, Refusal why_not, double width = 0) {
    return {std::move(text), std::move(run), std::move(why_not), width, true};
}

static MarketOffers module_offers(SpaceGame& game, const std::string& id, long long price) {
    // The id is captured by value, here and in the other offers, since the action may run when the
    // entry is gone. The game is held by reference and has to outlive the offers.
    const auto buy = [&game, id] { game.trade.buy_module(id); };
    const Refusal why_not = game.trade.buy_refusal(id);
    return {{purchase("Buy", buy, why_not, BUY_WIDTH)}, {purchase(strf("Buy  (%s)", credits(price)), buy, why_not)}};
}

static MarketOffers drone_offers(SpaceGame& game, const std::string& id, long long price) {
    MarketOffers offers;
    offers.buttons.push_back(purchase(
        "Buy", [&game, id] { game.trade.buy_drone(id); }, game.trade.buy_refusal(id), BUY_WIDTH));
    // Makes four entries: buy 1, buy 5, then the same two with loading. Each count has a refusal
    // of its own, as the player may afford one drone but not five.
    for (const bool load : {false, true})
        for (const int count : {1, 5}) {
            Refusal why_not = game.trade.buy_refusal(id, count);
            // The bay is checked last, so an earlier reason such as missing money isn't hidden by
            // it.
            if (load && !why_not && game.drones->room_for(id) < count) why_not = "No room in the drone bay";
            offers.menu.push_back(purchase(
                load ? strf("Buy %d and load into drone bay", count)
                     : strf("Buy %d  (%s)", count, credits(price * count)),
                [&game, id, count, load] { game.trade.buy_drone(id, count, load); }, std::move(why_not)));
        }
    return offers;
}

static MarketOffers charge_offers(SpaceGame& game, const std::string& id, long long price) {
    static constexpr int BATCH = GameData::AMMO_BATCH;
    MarketOffers offers;
    // Label and refusal reckon with `BATCH`, but the action passes no count. The default of
    // `buy_ammo` therefore has to stay the same batch.
    offers.buttons.push_back(purchase(
        strf("Buy %s for %s", thousands(BATCH), credits(price * BATCH)), [&game, id] { game.trade.buy_ammo(id); },
        game.trade.buy_refusal(id, BATCH), AMMO_WIDTH));
    for (const int count : {100, 1000, 5000})
        offers.menu.push_back(purchase(
            strf("Buy %s  (%s)", thousands(count), credits(price * count)),
            [&game, id, count] { game.trade.buy_ammo(id, count); }, game.trade.buy_refusal(id, count)));
    // Loading isn't a purchase: `buys` stays false, and the entry survives when the pilot is away
    // from the kiosk.
    if (const AmmoDef& charge = GameData::AMMO[id]; Charges::can_load(charge))
        offers.menu.push_back(
            {strf("Load into %s weapons", text_of(charge.wtype)), [&game, id] { game.charges.load(id); }});
    return offers;
}

static MarketOffers ship_offers(SpaceGame& game, const std::string& id, long long price) {
    const Refusal why_not = game.trade.buy_refusal(id);
    const auto board = [&game, id] { game.trade.buy_ship(id); };
    MarketOffers offers;
    // The "Locked" button leaves `buys` false, so it keeps naming the licence even when the hull
    // is sold out or its kiosk is far away. A hull that costs nothing reads "Get".
    if (game.licenses.may_fly(id))
        offers.buttons.push_back(purchase(price > 0 ? "Buy" : "Get", board, why_not, BUY_WIDTH));
    else
        offers.buttons.push_back(
            {"Locked", board,
             strf("Needs the %s (buy or earn it in the Ship tree)", GameData::license_name(GameData::ship_license(id))),
             BUY_WIDTH});
    offers.menu.push_back(purchase(strf("Buy and board (%s)", credits(price)), board, why_not));
    // The `false` sends the hull to the hangar; the entry above boards it at once.
    offers.menu.push_back(purchase(
        "Buy into ship hangar", [&game, id] { game.trade.buy_ship(id, false); }, why_not));
    return offers;
}

static MarketOffers blueprint_offers(SpaceGame& game, const std::string& id, long long price) {
    const auto buy = [&game, id] { game.industry.buy_blueprint(id); };
    const Refusal why_not = game.trade.buy_refusal(id);
    // Both offers leave `buys` false: neither an empty shelf nor a distant kiosk changes what they
    // say about an owned blueprint.
    if (game.industry.owns(id)) return {{{"Owned", buy, why_not, BUY_WIDTH}}, {{"Already unlocked", buy, why_not}}};
    return {{purchase("Buy", buy, why_not, BUY_WIDTH)}, {purchase(strf("Buy  (%s)", credits(price)), buy, why_not)}};
}

static MarketOffers kit_offers(SpaceGame& game, const std::string& id, long long price) {
    const auto buy = [&game, id] { game.trade.buy_kit(id); };
    const double volume = GameData::item_volume(id);
    // Cargo space is looked at first, so a full hold is named even if the kit couldn't be bought
    // for another reason.
    const Refusal why_not = game.stores.hold_free() < volume ? strf("Needs %s m3 of free cargo", whole(volume))
                                                             : game.trade.buy_refusal(id);
    // There from the start: a button that came with the first kit would move the other one from under the pointer.
    const Refusal no_sale =
        game.flown().cargo_items.has(id) ? game.trade.sell_refusal(id) : "You have none in your cargo hold";
    // Just the first button is a purchase. Selling stays possible away from the kiosk, as
    // `send_to_kiosk` passes over it.
    return {{purchase("Buy", buy, why_not, BUY_WIDTH),
             {strf("Sell 1  (+%s)", credits(GameData::sell_price(id))), [&game, id] { game.trade.sell_kit(id); },
              no_sale, SELL_WIDTH}},
            {purchase(strf("Buy  (%s)", credits(price)), buy, why_not)}};
}

static MarketOffers hangar_offers(SpaceGame& game, const std::string& id) {
    // Materials and loot are listed whether or not the player has them, and get buttons only while
    // some lie in the hangar. The menu stays empty because the window opens the hangar menu for
    // such items.
    if (!game.stores.hangar().has(id)) return {};
    const Refusal why_not = game.trade.sell_refusal(id);
    return {{{"Sell 1", [&game, id] { game.trade.sell_item(id); }, why_not},
             {"Sell All", [&game, id] { game.trade.sell_item(id, true); }, why_not}},
            {}};
}

static MarketOffers offers_of_kind(SpaceGame& game, const MarketEntry& entry) {
    switch (entry.kind) {
    case ListingKind::SHIP: return ship_offers(game, entry.id, entry.price);
    case ListingKind::MODULE: return module_offers(game, entry.id, entry.price);
    case ListingKind::DRONE: return drone_offers(game, entry.id, entry.price);
    case ListingKind::AMMO: return charge_offers(game, entry.id, entry.price);
    case ListingKind::BP: return blueprint_offers(game, entry.id, entry.price);
    case ListingKind::KIT: return kit_offers(game, entry.id, entry.price);
    case ListingKind::MATERIAL:
    case ListingKind::LOOT:
    case ListingKind::OWN_ITEM: return hangar_offers(game, entry.id);
    // Ore has no buttons of its own: the window sells the whole ore cargo at once.
    case ListingKind::ORE:
    case ListingKind::OWN_ORE:
    case ListingKind::NONE: break;
    }
    return {};
}

MarketOffers market_offers(Hud& hud, const MarketEntry& entry) {
    SpaceGame& game = *hud.game;
    MarketOffers offers = offers_of_kind(game, entry);
    const bool has_orders = OrderMarket::tradeable(entry.id);
    // Replaces whatever refusal a purchase had, so an empty shelf goes before missing money. Menu
    // entries aren't touched and keep the answer of `buy_refusal`.
    if (game.stock->left(entry.id) <= 0)
        for (MarketOffer& button : offers.buttons)
            if (button.buys)
                button.why_not = strf("Out of stock at this station. It restocks over time%s.",
                                      has_orders ? "; the Orders button may find a seller" : "");
    // Added after the loop and without `buys`, so the way to other sellers stays open when the
    // shelf is empty or the kiosk is far.
    if (has_orders)
        offers.buttons.push_back(
            {"Orders", [&hud, id = entry.id] { hud.window<OrdersWindow>().show_item(id); }, "", ORDERS_WIDTH, false,
             "Buy and sell orders for this item at this station (limited quantities, NPC and your own)", false});
    return offers;
}

void send_to_kiosk(MarketOffers& offers, std::string_view kiosk, const std::function<void()>& lead) {
    for (MarketOffer& button : offers.buttons) {
        if (!button.buys) continue;
        button.text = "Set waypoint";
        button.width = BUY_WIDTH;
        button.run = lead;
        // A waypoint can be set by somebody who couldn't pay, so the refusal of the purchase has
        // to go.
        button.why_not = {};
        button.tip = strf("Sold at the %s on the trade row: click for a waypoint, buy there.", kiosk);
        button.costs = false;
    }
    // Searching from the back finds the last purchase. Its replacement has `buys` false and so
    // outlives the erasing below. For charges, the entry for 5000 turns into the waypoint, those
    // for 100 and 1000 vanish, and loading stays behind it.
    const auto last = std::ranges::find_if(offers.menu.rbegin(), offers.menu.rend(), &MarketOffer::buys);
    if (last == offers.menu.rend()) return;
    *last = {strf("Set waypoint to %s", kiosk), lead};
    std::erase_if(offers.menu, &MarketOffer::buys);
}

} // namespace kt
