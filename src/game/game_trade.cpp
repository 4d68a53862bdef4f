/*
 * Carries out the player's dealings at a station: goods, ships and kits bought, stacks and ore
 * sold, modules fitted and damage repaired. A purchase first asks for a refusal, then hands over
 * the goods, and _pay takes the credits and lowers the stock. A sale fixes its value before it
 * moves the ore price and empties the container. Most deals end by signalling the change through
 * _station_changed or _inventory_changed.
 */
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/account.h"
#include "game/charges.h"
#include "game/core/ore_market.h"
#include "game/core/refusals.h"
#include "game/core/station_key.h"
#include "game/fitting/workbench.h"
#include "game/fleet/drones.h"
#include "game/game.h"
#include "game/industry/structures.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/trade/stock.h"
#include "game/travel.h"
#include "sim/ship.h"

// What the player does at a station: buy, sell, fit and repair. Every refusal leaves all as it was.
namespace kt {

// While _actions is above zero nothing is announced or saved; the flag records that a refresh is
// still owed.
void SpaceGame::_station_changed() {
    if (_actions > 0) {
        _refresh_due = true;
        return;
    }
    ships.note_damage();
    events.station_changed();
    save_game();
}

bool SpaceGame::at_structure() const { return pilot.docked && Structures::def_of(travel.docked_at); }

// Only a structure the pilot is docked at can change the rate; everywhere else it is 1, which
// leaves the ore price as it is.
double SpaceGame::ore_rate() const {
    const StructureDef* own = pilot.docked ? Structures::def_of(travel.docked_at) : nullptr;
    return own ? own->ore_rate : 1;
}

// ---- buying

void SpaceGame::_pay(std::string_view id, long long cost, long long count, std::string_view what) {
    account.pay(cost, what);
    stock->take(id, count);
}

void SpaceGame::buy_module(std::string_view id) {
    const ModuleDef* module = GameData::MODULES.find(id);
    if (!module || refused(buy_refusal(*this, id))) return;
    inv_add("hangar", id, 1);
    msg(strf("Purchased %s - it's in your hangar (Fitting tab)", module->name), MsgColor::TRADE);
    _pay(id, module->price, 1, strf("Bought %s", module->name));
    _station_changed();
}

void SpaceGame::buy_ammo(std::string_view id, long long count) {
    const AmmoDef* charge = GameData::AMMO.find(id);
    if (!charge || refused(buy_refusal(*this, id, count))) return;
    // inv_add returns how much found room, and the rest goes to the hangar. If the hold takes 60
    // of 100 rounds, the hangar gets 40.
    const long long in_hold = inv_add("cargo", id, count);
    inv_add("hangar", id, count - in_hold);
    const std::string what = strf("%s x %s", GameData::fmt_num(count), charge->name);
    msg(strf("Purchased %s - in your %s", what,
             in_hold == count ? "cargo hold"
             : in_hold == 0   ? "hangar"
                              : "cargo hold and hangar"),
        MsgColor::TRADE);
    _pay(id, charge->price * count, count, "Bought " + what);
    _inventory_changed();
}

void SpaceGame::buy_drone(std::string_view id, long long count, bool load_bay) {
    const DroneDef* drone = GameData::DRONES.find(id);
    if (!drone || refused(buy_refusal(*this, id, count))) return;
    // Without load_bay nothing counts as loaded, so the hangar gets the whole order.
    const long long loaded = load_bay ? inv_add("drones", id, count) : 0;
    inv_add("hangar", id, count - loaded);
    const std::string what = strf("%s x %s", GameData::fmt_num(count), drone->name);
    msg(strf("Purchased %s - %s", what,
             loaded == count ? "loaded into your drone bay"
             : loaded > 0    ? strf("%d in the drone bay, the rest in your hangar", loaded)
                             : "in your hangar"),
        MsgColor::TRADE);
    _pay(id, drone->price * count, count, "Bought " + what);
    _inventory_changed();
}

void SpaceGame::buy_ship(std::string_view id, bool board) {
    const HullDef* hull = GameData::SHIPS.find(id);
    if (!hull || refused(buy_refusal(*this, id))) return;
    const OwnedShip& ship = ships.add(id);
    msg(strf("Purchased %s - it's in your ship hangar (Shipyard tab)", Ships::label(ship)), MsgColor::TRADE);
    _pay(id, hull->price, 1, strf("Bought ship: %s", hull->name));
    if (board) ships.board(ship.uid); // and saves
    // After a successful boarding pilot.ship is the new uid and the change has been handled. If
    // boarding wasn't asked for or didn't happen, it is signalled here.
    if (pilot.ship != ship.uid) _station_changed();
}

void SpaceGame::buy_kit(std::string_view id) {
    const KitDef* kit = GameData::KITS.find(id);
    if (!kit || refused(buy_refusal(*this, id))) return;
    inv_add("cargo", id, 1);
    msg(strf("Purchased %s - it's in your cargo hold. Anchor it in %s space from the ship menu.", kit->name,
             GameData::ANCHOR_SPACE_LABEL),
        MsgColor::TRADE);
    _pay(id, kit->price, 1, strf("Bought %s", kit->name));
    _station_changed();
}

// Hands over a whole basket for a cost already worked out. It checks no refusal, shows no message
// and signals no change, so the caller has to do all three. Ammunition goes to the hold as far as
// it fits, the rest to the hangar.
void SpaceGame::buy_goods(const ItemCounts& goods, long long cost, std::string_view what) {
    account.pay(cost, what);
    for (const auto& [id, count] : goods) {
        stock->take(id, count);
        const long long in_hold = GameData::is_ammo(id) ? inv_add("cargo", id, count) : 0;
        inv_add("hangar", id, count - in_hold);
    }
}

// ---- selling

double SpaceGame::ore_price(std::string_view ore) const {
    return ore_market.price(GameData::system_region(pilot.system), ore);
}

long long SpaceGame::market_value(std::string_view id, long long count) const {
    // Ore is priced in fractions and rounded down for the whole stack: 3 units at 12.5 are worth
    // 37.
    if (GameData::ORES.has(id)) return to_int64(std::floor(ore_price(id) * static_cast<double>(count)));
    long long value = 0;
    // A product too large for long long becomes the largest value instead of wrapping round to a
    // wrong or negative price.
    if (__builtin_mul_overflow(GameData::sell_price(id), count, &value)) return std::numeric_limits<long long>::max();
    return value;
}

// What this place really pays: ore at its ore rate, and nothing for other goods at a structure.
long long SpaceGame::sale_value(std::string_view id, long long count) const {
    const long long value = market_value(id, count);
    if (GameData::ORES.has(id)) return to_int64(static_cast<double>(value) * ore_rate());
    return at_structure() ? 0 : value;
}

// The market counts volume, not units, and a sale goes in as a negative amount.
static void lower_ore_price(SpaceGame& game, std::string_view ore, long long sold) {
    const double m3 = static_cast<double>(sold) * GameData::item_volume(ore);
    game.ore_market.trade(GameData::system_region(game.pilot.system), ore, -m3);
}

// The id is taken by value, so it stays good even if it came from the entry that inv_remove
// deletes.
void SpaceGame::sell_stack(std::string_view container, std::string id, long long count) {
    if (refused(sell_refusal(*this, id))) return;
    // Asking for more than is held sells what there is, and an empty stack ends here without a
    // message.
    count = std::min(count, inv_count(container, id));
    if (count <= 0) return;

    // Valued before lower_ore_price, so a sale doesn't push down its own price; the next sale of
    // that ore meets the new one.
    const long long value = sale_value(id, count);
    if (GameData::ORES.has(id)) lower_ore_price(*this, id, count);
    const std::string what = strf("Sold %s x %s", GameData::fmt_num(count), GameData::item_name(id));
    inv_remove(container, id, count);
    account.receive(value, what);
    if (!_bulk) msg(strf("%s for %s CR", what, GameData::fmt_num(value)), MsgColor::TRADE);
    _inventory_changed();
}

void SpaceGame::sell_stacks(std::string_view container, const Stacks& stacks) {
    // The total is read from the account afterwards, because each sale of an ore can change the
    // price for the next stack, and a refused stack brings in nothing.
    const long long before = account.credits;
    bulk([&] {
        for (const auto& [id, count] : stacks) sell_stack(container, id, count);
    });
    msg(strf("Sold %s for %s CR", counted(stacks.size(), "stack"), thousands(account.credits - before)),
        MsgColor::TRADE);
}

void SpaceGame::sell_item(std::string id, bool all) {
    const long long held = inv_count("hangar", id);
    if (held > 0 && !refused(market_refusal(*this))) sell_stack("hangar", std::move(id), all ? held : 1);
}

void SpaceGame::sell_kit(std::string id) {
    if (!GameData::is_kit(id) || refused(sell_refusal(*this, id))) return;
    const long long price = GameData::sell_price(id);
    const std::string what = "Sold " + GameData::item_name(id);
    // Payment depends on the kit having really left the hold.
    if (inv_remove("cargo", id, 1) == 0) return;
    account.receive(price, what);
    msg(strf("%s for %s CR", what, GameData::fmt_num(price)), MsgColor::TRADE);
    _station_changed();
}

long long SpaceGame::ore_value() const {
    long long total = 0;
    for (const auto& [ore, units] : flown().cargo_ore)
        total += to_int64(static_cast<double>(units) * ore_price(ore) * ore_rate());
    return total;
}

void SpaceGame::sell_all_ore() {
    // The refusal is shown as neutral when the place does buy ore, and as a warning in space or
    // where the rate is 0.
    if (const Refusal why = sell_ore_refusal(*this))
        return msg(why.text, pilot.docked && ore_rate() > 0 ? MsgColor::NEUTRAL : MsgColor::WARNING);
    // The order matters: the total uses prices from before the sale, and the market needs the
    // amounts before the cargo is cleared.
    const long long total = ore_value();
    for (const auto& [ore, units] : flown().cargo_ore) lower_ore_price(*this, ore, units);
    flown().cargo_ore.clear();
    account.receive(total, "Sold ore");
    msg(strf("Sold ore for %s CR", GameData::fmt_num(total)), MsgColor::TRADE);
    _station_changed();
}

// ---- fitting and repair

void SpaceGame::fit_module(std::string id) { Workbench(*this).put_in("hangar", std::move(id)); }

void SpaceGame::unfit_module(int slot) { Workbench(*this).take_out(slot); }

// Each missing point of armour or hull costs 2 CR: 100 and 50 missing make 300. Shield and
// capacitor don't count.
long long SpaceGame::repair_cost() const {
    return player ? to_int64(2 * (player->max_armor - player->armor + player->max_hull - player->hull)) : 0;
}

void SpaceGame::repair() {
    const long long cost = repair_cost();
    // A ship with whole armour and hull stops here, so its shield and capacitor are refilled only
    // along with a paid repair.
    if (cost <= 0 || refused(repair_refusal(*this))) return;
    account.pay(cost, "Repairs");
    player->armor = player->max_armor;
    player->hull = player->max_hull;
    player->shield = player->max_shield;
    player->cap = player->max_cap;
    msg(strf("Ship repaired for %s CR", GameData::fmt_num(cost)), MsgColor::TRADE);
    _station_changed();
}

} // namespace kt
