/*
 * Turns a market entry into its line of text, its color and its offers, which are buttons and menu
 * entries with a label, an action and a reason why it can't be done, empty when it can.
 * market_offers() has the function for the entry's kind make them, then blocks buying buttons when
 * the stock is out and adds the Orders button. What ties this together is the `buys` mark set by
 * purchase(): the stock check and send_to_kiosk() change marked offers and leave selling, loading
 * and the like alone. send_to_kiosk() works on a finished set of offers.
 */
#include "economy/market_offers.h"

#include "core/game.h"
#include "core/industry.h"
#include "core/refusals.h"
#include "economy/orders.h"
#include "economy/stock.h"
#include "engine/base/text.h"
#include "fleet/drones.h"
#include "hud/figures.h"
#include "hud/hud.h"
#include "hud/widgets.h"

namespace kt {

// ---- texts

// " (+5% local market)"; nothing while the price is the usual one.
static std::string market_change(std::string_view ore, std::string_view region) {
    // Rounding comes before the comparison, so a factor of 1.004 counts as the usual price. It
    // also repairs binary fractions: (1.15 - 1) * 100 is slightly below 15 and would be cut to 14.
    // The sign is always written, so 0.95 reads "-5%".
    const auto percent = to_int64(round_half_away((GameData::ore_mult(ore, region) - 1) * 100));
    return percent == 0 ? "" : strf(" (%+d%% local market)", percent);
}

static std::string blueprint_text(const SpaceGame& game, const MarketEntry& entry) {
    const BlueprintDef& blueprint = Industry::blueprints()[entry.id];
    return strf("%s   ·   %s x %s per run, %s%s", entry.name, thousands(blueprint.qty),
                GameData::item_name(blueprint.product), Industry::fmt_time(blueprint.time),
                Industry::owns(game, entry.id) ? "   ·   UNLOCKED" : "");
}

static std::string kind_text(const SpaceGame& game, const MarketEntry& entry, std::string_view region) {
    const std::string& id = entry.id;
    switch (entry.kind) {
    case ListingKind::SHIP: return game.hud->_ship_sale_desc(id);
    case ListingKind::MODULE: return strf("%s  -  %s", entry.name, GameData::module_desc(id));
    // The description has line breaks, and this text is a single line.
    case ListingKind::DRONE: return strf("%s  -  %s", entry.name, replaced(GameData::drone_desc(id), "\n", "  ·  "));
    case ListingKind::AMMO: return strf("%s  -  %s  ·  %d CR each", entry.name, GameData::ammo_desc(id), entry.price);
    case ListingKind::BP: return blueprint_text(game, entry);
    case ListingKind::KIT: {
        const KitDef& kit = GameData::KITS[id];
        return strf("%s  -  %s  Kit volume %s m3.", kit.name, GameData::STRUCTURES[kit.structure].desc,
                    whole(kit.volume));
    }
    // Ore on sale is priced for the region given. The player's own ore below uses the price
    // without a region, times the game's ore rate.
    case ListingKind::ORE: {
        const long long held = game.inv_count("cargo", id);
        return strf("%s  ·  %.2f CR / unit%s  ·  %.2f m3 per unit%s", id, GameData::ore_price(id, region),
                    market_change(id, region), GameData::item_volume(id),
                    held > 0 ? strf("  ·  %s in your hold", thousands(held)) : "");
    }
    case ListingKind::MATERIAL:
    case ListingKind::LOOT: return strf("%s  ·  sells for %s each", entry.name, credits(entry.price));
    case ListingKind::OWN_ORE: {
        const long long held = game.inv_count("cargo", id);
        const double price = GameData::ore_price(id) * game.ore_rate(); // may have changed since the list was made
        // The total comes from the exact price, not from the two digits shown: 1000 units at
        // 2.53125 read "2.53 CR/unit" and make 2531.
        return strf("%s  x%s   @ %.2f CR/unit%s  =  %s", id, thousands(held), price, market_change(id, ""),
                    credits(to_int64(static_cast<double>(held) * price)));
    }
    case ListingKind::OWN_ITEM:
        return strf("%s  x%s   (sells for %s)", entry.name, thousands(game.inv_count("hangar", id)),
                    credits(entry.price));
    case ListingKind::NONE: break;
    }
    // Reached by NONE, which has no text.
    return "";
}

std::string market_text(const SpaceGame& game, const MarketEntry& entry, std::string_view region) {
    const std::string text = kind_text(game, entry, region);
    // Texts of the player's own goods already say how many there are.
    if (entry.owned()) return text;
    // Counts the hangar and the items in the cargo. The ore hold isn't part of it; the text for
    // ore on sale names that amount itself.
    const long long held = game.hangar().get(entry.id) + game.cargo_items.get(entry.id);
    return held > 0 ? strf("%s   (you have %s)", text, thousands(held)) : text;
}

Color market_color(const SpaceGame& game, const MarketEntry& entry) {
    static constexpr double TOWARDS_WHITE = 0.35;
    // The test for ore comes first and leaves out hangar items, so ore that is listed as an item
    // from the hangar gets its rarity color like the other items there.
    if (const OreDef* ore = GameData::ORES.find(entry.id); ore && entry.kind != ListingKind::OWN_ITEM)
        return ore->color.lightened(TOWARDS_WHITE);
    if (entry.kind == ListingKind::BP && Industry::owns(game, entry.id)) return C_GOLD;
    return entry.kind == ListingKind::OWN_ITEM ? GameData::rarity_color(entry.id, C_TEXT) : C_TEXT;
}

// ---- what each kind offers

static constexpr double PRICE_WIDTH = 110, BLUEPRINT_WIDTH = 130, SHIP_WIDTH = 140, SELL_WIDTH = 160, AMMO_WIDTH = 170;
static constexpr double ORDERS_WIDTH = 60;

// Marks the offer as buying. Offers that must outlast an empty stock or a kiosk are written out
// without this function. Menu entries leave the width at 0.
static MarketOffer purchase(std::string text, std::function<void()> run, std::string why_not, double width = 0) {
    return {std::move(text), std::move(run), std::move(why_not), width, true};
}

static MarketOffers module_offers(SpaceGame& game, const std::string& id, long long price) {
    // Copies the id, because the action runs long after the entry may be gone. The game is held by
    // reference and has to outlive the offers. The other kinds do the same.
    const auto buy = [&game, id] { game.buy_module(id); };
    const std::string why_not = buy_refusal(game, id);
    return {{purchase(credits(price), buy, why_not, PRICE_WIDTH)},
            {purchase(strf("Buy  (%s)", credits(price)), buy, why_not)}};
}

static MarketOffers drone_offers(SpaceGame& game, const std::string& id, long long price) {
    MarketOffers offers;
    offers.buttons.push_back(purchase(
        credits(price), [&game, id] { game.buy_drone(id); }, buy_refusal(game, id), PRICE_WIDTH));
    // Gives the menu the order: buy 1, buy 5, buy 1 and load, buy 5 and load.
    for (const bool load : {false, true})
        for (const int count : {1, 5}) {
            // Asked for each count, since five can be refused where one is possible. The drone bay
            // is looked at after that, so a refusal of the purchase itself is the reason shown.
            std::string why_not = buy_refusal(game, id, count);
            if (load && why_not.empty() && game.drones->room_for(id) < count) why_not = "No room in the drone bay";
            offers.menu.push_back(purchase(
                load ? strf("Buy %d and load into drone bay", count)
                     : strf("Buy %d  (%s)", count, credits(price * count)),
                [&game, id, count, load] { game.buy_drone(id, count, load); }, std::move(why_not)));
        }
    return offers;
}

static MarketOffers charge_offers(SpaceGame& game, const std::string& id, long long price) {
    static constexpr int BATCH = GameData::AMMO_BATCH;
    MarketOffers offers;
    // The price is for one charge, so the label multiplies it by the batch. The action passes no
    // count, so the default of buy_ammo() has to be the same batch as in the label.
    offers.buttons.push_back(purchase(
        strf("%s for %s", thousands(BATCH), credits(price * BATCH)), [&game, id] { game.buy_ammo(id); },
        buy_refusal(game, id, BATCH), AMMO_WIDTH));
    for (const int count : {100, 1000, 5000})
        offers.menu.push_back(purchase(
            strf("Buy %s  (%s)", thousands(count), credits(price * count)),
            [&game, id, count] { game.buy_ammo(id, count); }, buy_refusal(game, id, count)));
    // Not a purchase: it loads charges, and therefore stays in the menu when send_to_kiosk() takes
    // the buying entries out.
    offers.menu.push_back(
        {strf("Load into %s weapons", text_of(GameData::AMMO[id].wtype)), [&game, id] { game.load_ammo(id); }});
    return offers;
}

static MarketOffers ship_offers(SpaceGame& game, const std::string& id, long long price) {
    const std::string why_not = buy_refusal(game, id);
    const auto board = [&game, id] { game.buy_ship(id); };
    MarketOffers offers;
    // The locked button isn't marked as buying. It so keeps the reason about the license when the
    // stock is empty, where a buying button would get the text about the stock.
    if (game.hull_unlocked(id))
        offers.buttons.push_back(
            purchase(price > 0 ? strf("Buy %s", credits(price)) : "Get (free)", board, why_not, SHIP_WIDTH));
    else
        offers.buttons.push_back(
            {"Locked", board,
             strf("Needs the %s (buy or earn it in the Ship tree)", GameData::license_name(GameData::ship_license(id))),
             SHIP_WIDTH});
    offers.menu.push_back(purchase(strf("Buy and board (%s)", credits(price)), board, why_not));
    // The false keeps the player in the present ship; without it buy_ship() boards the new one.
    offers.menu.push_back(purchase(
        "Buy into ship hangar", [&game, id] { game.buy_ship(id, false); }, why_not));
    return offers;
}

static MarketOffers blueprint_offers(SpaceGame& game, const std::string& id, long long price) {
    const auto buy = [&game, id] { Industry::buy_blueprint(game, id); };
    const std::string why_not = buy_refusal(game, id);
    // Written without purchase(), so that "Owned" isn't replaced by a message about stock or a way
    // to a kiosk.
    if (Industry::owns(game, id))
        return {{{"Owned", buy, why_not, BLUEPRINT_WIDTH}}, {{"Already unlocked", buy, why_not}}};
    return {{purchase(credits(price), buy, why_not, BLUEPRINT_WIDTH)},
            {purchase(strf("Buy  (%s)", credits(price)), buy, why_not)}};
}

static MarketOffers kit_offers(SpaceGame& game, const std::string& id, long long price) {
    const auto buy = [&game, id] { game.buy_kit(id); };
    const double volume = GameData::item_volume(id);
    // The kit goes into the cargo hold, so lack of room is named before other reasons, with the
    // volume that is needed.
    const std::string why_not =
        game.cargo_free() < volume ? strf("Needs %s m3 of free cargo", whole(volume)) : buy_refusal(game, id);
    MarketOffers offers{{purchase(credits(price), buy, why_not, BLUEPRINT_WIDTH)},
                        {purchase(strf("Buy  (%s)", credits(price)), buy, why_not)}};
    // The button for selling appears just while a kit is on board, behind the one for buying.
    if (game.cargo_items.has(id))
        offers.buttons.push_back({strf("Sell 1  (+%s)", credits(GameData::sell_price(id))),
                                  [&game, id] { game.sell_kit(id); }, sell_refusal(game, id), SELL_WIDTH});
    return offers;
}

static MarketOffers hangar_offers(SpaceGame& game, const std::string& id) {
    // Materials, loot and the player's own items share this function. Without one in the hangar
    // there is nothing to sell, and the row gets no buttons from here.
    if (!game.hangar().has(id)) return {};
    const std::string why_not = sell_refusal(game, id);
    return {{{"Sell 1", [&game, id] { game.sell_item(id); }, why_not},
             {"Sell All", [&game, id] { game.sell_item(id, true); }, why_not}},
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
    // Ore has no offers of its own kind here; the Orders button can still be added by
    // market_offers().
    case ListingKind::ORE:
    case ListingKind::OWN_ORE:
    case ListingKind::NONE: break;
    }
    return {};
}

MarketOffers market_offers(SpaceGame& game, const MarketEntry& entry) {
    MarketOffers offers = offers_of_kind(game, entry);
    // Runs after the offers are made and so overrides their own reason, such as one from
    // buy_refusal(). Buttons for selling stay as they are.
    if (game.stock->left(entry.id) <= 0)
        for (MarketOffer& button : offers.buttons)
            if (button.buys)
                button.why_not =
                    "Out of stock at this station. It restocks over time; the Orders button may find a seller.";
    // Added after the stock check and not marked as buying, so it stays usable when the stock is
    // out, which is when the message above points to it.
    if (Orders::tradeable(entry.id))
        offers.buttons.push_back(
            {"Orders", [&game, id = entry.id] { game.orders->show_item(id); }, "", ORDERS_WIDTH, false,
             "Buy and sell orders for this item at this station (limited quantities, NPC and your own)"});
    return offers;
}

// Turns buying here into a way to the kiosk that sells the goods: `lead` takes the place of the
// purchase. Call it after market_offers(), as it rewrites the reasons that were set there.
void send_to_kiosk(MarketOffers& offers, std::string_view kiosk, const std::function<void()>& lead) {
    for (MarketOffer& button : offers.buttons) {
        if (!button.buys) continue;
        button.run = lead;
        // The waypoint can be set even if the purchase was refused, for instance for lack of
        // credits, so the reason has to go.
        button.why_not.clear();
        button.tip = strf("Sold at the %s on the trade row: click for a waypoint, buy there.", kiosk);
    }
    // Searches from the end, so the waypoint takes the place of the last buying entry and the
    // others are dropped. For charges, three purchases and "Load into" become the waypoint and
    // "Load into"; for drones, four purchases become one entry.
    const auto last = std::ranges::find_if(offers.menu.rbegin(), offers.menu.rend(), &MarketOffer::buys);
    // A menu without a purchase stays unchanged; there is no entry to write to.
    if (last == offers.menu.rend()) return;
    *last = {strf("Set waypoint to %s", kiosk), lead};
    // The new entry isn't marked as buying and thus survives this.
    std::erase_if(offers.menu, &MarketOffer::buys);
}

} // namespace kt
