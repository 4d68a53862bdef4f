/*
 * Decides what may be bought, sold and repaired where the player is docked, what it costs, and
 * carries it out. The methods that buy one kind of item look it up in its own table, ask
 * buy_refusal, fill a store and then let _pay take the money and the stock. Stacks are sold
 * through _sell, which fixes the value before the sale lowers the ore price. The player's own
 * structures have no market but may buy ore at a share of its price. After a change the rest of
 * the game is told through goods_changed or station_changed, except in buy_goods, which leaves
 * this to its caller.
 */
#include "game/trade.h"

#include <optional>

#include "data/production.h"
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/core/figures.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/ore_prices.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/trade/stock.h"
#include "game/travel.h"
#include "sim/ship.h"

namespace kt {

// docked_at is looked at only while docked.
bool Trade::at_structure() const { return _game.pilot.docked && Structures::type_of(_game.travel.docked_at); }

Refusal Trade::market_refusal() const {
    return at_structure() ? "There is no market at your structure. Trade at an NPC station." : "";
}

// Elsewhere the share is 1, so ore_value can multiply by it at any station.
double Trade::ore_rate() const {
    const StructureDef* own = _game.pilot.docked ? Structures::type_of(_game.travel.docked_at) : nullptr;
    return own ? own->ore_rate : 1;
}

// ---- buying

void Trade::_pay(std::string_view id, long long cost, long long count, std::string_view what) {
    // Tests nothing: buy_refusal must have passed for the same count, as it compares both the
    // stock and the credits.
    _game.account.pay(cost, what);
    _game.stock->take(id, count);
}

// Nothing for what no station sells by the piece.
static std::optional<long long> price_of(std::string_view id) {
    // Empty means not for sale, which differs from a price of 0.
    std::optional<long long> price;
    const auto in = [&](const auto& table) {
        if (const auto* row = table.find(id)) price = row->price;
        return price.has_value();
    };
    // Only the search matters here, not its result: the chain ends at the first table that has the
    // item.
    in(GameData::MODULES) || in(GameData::AMMO) || in(GameData::DRONES) || in(GameData::SHIPS) || in(GameData::KITS);
    return price;
}

long long Trade::in_stock(std::string_view id) const { return std::max(_game.stock->left(id), 0ll); }

Refusal Trade::buy_refusal(std::string_view id, long long count) const {
    // Blueprints go to industry before the price is asked, because price_of doesn't look for them.
    if (Production::is_blueprint(id)) return _game.industry.buy_refusal(id);
    const auto price = price_of(id);
    if (!price || count <= 0) return "Nothing to buy";
    if (!_game.is_docked()) return "Dock at an NPC station to buy";
    if (const Refusal no = market_refusal()) return no;
    if (const HullDef* hull = GameData::SHIPS.find(id); hull && !_game.licenses.may_fly(id))
        return {strf("Locked: the %s needs the %s (Ship tree: buy it, or earn it flying that line)", hull->name,
                     GameData::license_name(GameData::ship_license(id))),
                Refusal::LICENSE};
    if (const Refusal no = _game.stock->refusal(id, count)) return no;
    // Dividing avoids a product that could overflow: with 1000 credits and a price of 300, 3 can
    // be paid and 4 are refused. It also means that price times count fits when the buying methods
    // compute it later. A price of 0 is let through without the division.
    if (*price > 0 && count > _game.account.credits / *price) return {"Not enough credits", Refusal::MONEY};
    // Only kits need room, because buy_kit puts them into the hold and nowhere else. Other goods
    // can go to the hangar.
    if (const KitDef* kit = GameData::KITS.find(id); kit && how_many_fit(_game.stores.hold_free(), kit->volume) < count)
        return strf("%s needs %s m3 of free cargo. Fly a hauler.", with_article(kit->name, "A"),
                    thousands(to_int64(kit->volume)));
    return {};
}

void Trade::buy_module(std::string_view id, bool to_fit) {
    const ModuleDef* module = GameData::MODULES.find(id);
    if (!module || _game.refused(buy_refusal(id))) return;
    _game.stores.add(Store::HANGAR, id, 1);
    _game.msg(strf("Purchased %s%s", module->name, to_fit ? "" : " - it's in your hangar (Fitting window)"),
              MsgColor::TRADE);
    _pay(id, module->price, 1, strf("Bought %s", module->name));
    _game.station_changed();
}

void Trade::buy_ammo(std::string_view id, long long count) {
    const AmmoDef* charge = GameData::AMMO.find(id);
    if (!charge || _game.refused(buy_refusal(id, count))) return;
    // The store answers with the number it took, and the hangar gets the rest: of 500 charges with
    // room for 300, 200 go there.
    const long long in_hold = _game.stores.add(Store::HOLD, id, count);
    _game.stores.add(Store::HANGAR, id, count - in_hold);
    const std::string what = strf("%s x %s", thousands(count), charge->name);
    _game.msg(strf("Purchased %s - in your %s", what,
                   in_hold == count ? "cargo hold"
                   : in_hold == 0   ? "hangar"
                                    : "cargo hold and hangar"),
              MsgColor::TRADE);
    _pay(id, charge->price * count, count, "Bought " + what);
    _game.goods_changed();
}

void Trade::buy_drone(std::string_view id, long long count, bool load_bay) {
    const DroneDef* drone = GameData::DRONES.find(id);
    if (!drone || _game.refused(buy_refusal(id, count))) return;
    // Without load_bay nothing counts as loaded, and the whole purchase goes to the hangar.
    const long long loaded = load_bay ? _game.stores.add(Store::DRONES, id, count) : 0;
    _game.stores.add(Store::HANGAR, id, count - loaded);
    const std::string what = strf("%s x %s", thousands(count), drone->name);
    _game.msg(strf("Purchased %s - %s", what,
                   loaded == count ? "loaded into your drone bay"
                   : loaded > 0    ? strf("%d in the drone bay, the rest in your hangar", loaded)
                                   : "in your hangar"),
              MsgColor::TRADE);
    _pay(id, drone->price * count, count, "Bought " + what);
    _game.goods_changed();
}

void Trade::buy_ship(std::string_view id, bool board) {
    const HullDef* hull = GameData::SHIPS.find(id);
    if (!hull || _game.refused(buy_refusal(id))) return;
    const OwnedShip& ship = _game.ships.add(id);
    _game.msg(strf("Purchased %s - it's in your ship hangar (Shipyard window)", Ships::label(ship)), MsgColor::TRADE);
    _pay(id, hull->price, 1, strf("Bought ship: %s", hull->name));
    if (board) _game.ships.board(ship.uid); // and saves
    // Needed when the ship wasn't to be boarded or boarding didn't succeed; otherwise board has
    // already saved.
    if (_game.pilot.ship != ship.uid) _game.station_changed();
}

void Trade::buy_kit(std::string_view id) {
    const KitDef* kit = GameData::KITS.find(id);
    if (!kit || _game.refused(buy_refusal(id))) return;
    _game.stores.add(Store::HOLD, id, 1);
    _game.msg(strf("Purchased %s - it's in your cargo hold. Anchor it in %s space from the menu of your ship's gauges.",
                   kit->name, GameData::ANCHOR_SPACE_LABEL),
              MsgColor::TRADE);
    _pay(id, kit->price, 1, strf("Bought %s", kit->name));
    _game.station_changed();
}

// Doesn't check credits, stock or cost; the caller must have settled them and has to report the
// purchase itself.
void Trade::buy_goods(const ItemCounts& goods, long long cost, std::string_view what) {
    _game.account.pay(cost, what);
    for (const auto& [id, count] : goods) {
        _game.stock->take(id, count);
        const long long in_hold = GameData::is_ammo(id) ? _game.stores.add(Store::HOLD, id, count) : 0;
        _game.stores.add(Store::HANGAR, id, count - in_hold);
    }
}

// ---- selling

double Trade::ore_price(std::string_view ore) const {
    return _game.ore_prices.price(GameData::system_region(_game.pilot.system), ore);
}

long long Trade::market_value(std::string_view id, long long count) const {
    // Fractions are cut from the whole load, not from each unit: 3 units at 2.5 are worth 7, not
    // 6.
    if (GameData::ORES.has(id)) return to_int64(std::floor(ore_price(id) * static_cast<double>(count)));
    long long value = 0;
    // A product too large for the type becomes the greatest value instead of overflowing.
    if (__builtin_mul_overflow(GameData::sell_price(id), count, &value)) return std::numeric_limits<long long>::max();
    return value;
}

long long Trade::sale_value(std::string_view id, long long count) const {
    if (GameData::ORES.has(id)) return ore_value(id, count, true);
    return at_structure() ? 0 : market_value(id, count);
}

// With as_stack the fraction is dropped before the share is applied. Ten units at 1.09 make 10.9:
// at a share of 0.92 that gives 10.03, so 10 credits, but as a stack 10 becomes 9.2, so 9.
long long Trade::ore_value(std::string_view ore, long long units, bool as_stack) const {
    const double price = ore_price(ore) * static_cast<double>(units);
    return to_int64((as_stack ? std::floor(price) : price) * ore_rate());
}

static void lower_ore_price(SpaceGame& game, std::string_view ore, long long sold) {
    const double m3 = static_cast<double>(sold) * GameData::item_volume(ore);
    // Units become a volume, and a sale is passed as a negative one: 1000 units of 0.5 m3 count as
    // -500.
    game.ore_prices.trade(GameData::system_region(game.pilot.system), ore, -m3);
}

Refusal Trade::sell_refusal(std::string_view id) const {
    if (!_game.is_docked()) return "You can only sell items while docked";
    if (!GameData::ORES.has(id)) return market_refusal();
    return ore_rate() > 0 ? "" : "This structure has no ore buyer";
}

// Sells no more than the store holds: of 1000 asked for with 400 there, 400 are sold. An empty
// text tells the caller that nothing was sold.
std::string Trade::_sell(Store from, const std::string& id, long long count) {
    if (_game.refused(sell_refusal(id))) return "";
    count = std::min(count, _game.stores.count(from, id));
    if (count <= 0) return "";

    // Worked out before the next line, which would otherwise make the player sell at the price
    // their own sale has lowered.
    const long long value = sale_value(id, count);
    if (GameData::ORES.has(id)) lower_ore_price(_game, id, count);
    const std::string what = strf("Sold %s x %s", thousands(count), GameData::item_name(id));
    _game.stores.take(from, id, count);
    _game.account.receive(value, what);
    return strf("%s for %s", what, credits(value));
}

void Trade::sell_stack(Store from, std::string id, long long count) {
    const std::string sold = _sell(from, id, count);
    if (sold.empty()) return;
    _game.msg(sold, MsgColor::TRADE);
    _game.goods_changed();
}

void Trade::sell_stacks(Store from, const Stacks& stacks) {
    // The total is the growth of the balance, so stacks that were refused or empty add nothing,
    // and each stack counts at the price it really fetched.
    const long long before = _game.account.credits;
    for (const auto& [id, count] : stacks) _sell(from, id, count);
    _game.goods_changed();
    _game.msg(strf("Sold %s for %s CR", counted(stacks.size(), "stack"), thousands(_game.account.credits - before)),
              MsgColor::TRADE);
}

void Trade::sell_item(std::string id, bool all) {
    const long long held = _game.stores.count(Store::HANGAR, id);
    if (held > 0 && !_game.refused(market_refusal())) sell_stack(Store::HANGAR, std::move(id), all ? held : 1);
}

void Trade::sell_kit(std::string id) {
    if (!GameData::is_kit(id) || _game.refused(sell_refusal(id))) return;
    const long long price = GameData::sell_price(id);
    const std::string what = "Sold " + GameData::item_name(id);
    // The money follows only if a kit has really left the hold.
    if (_game.stores.take(Store::HOLD, id, 1) == 0) return;
    _game.account.receive(price, what);
    _game.msg(strf("%s for %s", what, credits(price)), MsgColor::TRADE);
    _game.station_changed();
}

// Each ore is turned into whole credits by itself before it is added.
long long Trade::ore_value() const {
    long long total = 0;
    for (const auto& [ore, units] : _game.flown().cargo_ore) total += ore_value(ore, units);
    return total;
}

Refusal Trade::sell_ore_refusal() const {
    if (!_game.is_docked()) return "You can only sell items while docked";
    // Asked before the value, which is 0 at a share of 0 and would wrongly be reported as a lack
    // of ore.
    if (ore_rate() <= 0) return "This structure has no ore buyer";
    return ore_value() > 0 ? "" : "No ore to sell";
}

void Trade::sell_all_ore() {
    // Docked and with an ore buyer, the only reason left is that there is nothing to sell, which
    // is no cause for a warning.
    if (const Refusal why = sell_ore_refusal())
        return _game.msg(why.text, _game.pilot.docked && ore_rate() > 0 ? MsgColor::NEUTRAL : MsgColor::WARNING);
    // The order matters: the total is taken at the old prices, the prices are lowered by what is
    // still in the hold, and only then is it emptied.
    const long long total = ore_value();
    for (const auto& [ore, units] : _game.flown().cargo_ore) lower_ore_price(_game, ore, units);
    _game.flown().cargo_ore.clear();
    _game.account.receive(total, "Sold ore");
    _game.msg(strf("Sold ore for %s", credits(total)), MsgColor::TRADE);
    _game.station_changed();
}

// ---- repairs

long long Trade::repair_cost() const {
    // Two credits for each missing point of armor and hull: 30 and 20 missing cost 100. Without a
    // ship the cost is 0.
    const Ship* ship = _game.player;
    return ship ? to_int64(2 * (ship->max_armor - ship->armor + ship->max_hull - ship->hull)) : 0;
}

Refusal Trade::repair_refusal() const {
    if (!_game.is_docked()) return "Dock to repair your ship";
    const long long cost = repair_cost();
    if (cost <= 0) return "Your ship is in perfect condition";
    return _game.account.refusal(cost);
}

void Trade::repair() {
    const long long cost = repair_cost();
    // A cost above 0 also shows that there is a ship, which is used below. An undamaged one ends
    // here without a message.
    if (cost <= 0 || _game.refused(repair_refusal())) return;
    _game.account.pay(cost, "Repairs");
    _game.player->make_whole();
    _game.msg(strf("Ship repaired for %s", credits(cost)), MsgColor::TRADE);
    _game.station_changed();
}

} // namespace kt
