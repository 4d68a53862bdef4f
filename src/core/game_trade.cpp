/*
 * Carries out trades, fitting and repair on the player's inventory, credits and the station's
 * stock. A purchase runs through the same steps: find the item's definition, check market, stock
 * and credits, hand over the goods, then let _pay book the money and reduce the stock. A sale
 * takes the goods away before it books the money. Each change ends in _station_changed or
 * _inventory_changed, so that the screen follows. Weapons use the charge functions, which draw on
 * the cargo hold alone.
 */
#include "core/game.h"
#include "economy/stock.h"
#include "engine/base/text.h"
#include "fleet/drones.h"
#include "hud/hud.h"
#include "sim/ship.h"

// What the player does at a station: buy, sell, fit, repair, and choose charges. Every refusal leaves all as it was.
namespace kt {

void SpaceGame::_station_changed() {
    hud->refresh_station();
    save_game();
}

// The validity check stands before the dereference, so a docked station that no longer exists
// counts as no structure.
bool SpaceGame::at_structure() const { return docked && ok(docked_station) && docked_station->data.structure; }

// Refuses at a structure only. It is also true in open space, which is why sell_stack tests docked
// by itself.
bool SpaceGame::_market_here() {
    if (!at_structure()) return true;
    msg("There is no market at your structure. Trade at an NPC station.", MsgColor::WARNING);
    return false;
}

// The factor on the value of ore sold here: 1 away from structures, otherwise the structure type's
// own rate. Zero or less means that nobody here buys ore.
double SpaceGame::ore_rate() const {
    return at_structure() ? GameData::STRUCTURES[docked_station->data.stype].ore_rate : 1;
}

// ---- buying

bool SpaceGame::_can_buy(std::string_view id, long long price, long long count) {
    // A count below one or too little stock is refused without a message; only a lack of credits
    // is told to the player.
    if (count <= 0 || !stock->ok(id, count)) return false;
    // Divides instead of multiplying, so that a huge count can't overflow. With 100 credits and a
    // price of 30, 100 / 30 gives 3: three pass, four don't. Once this holds, price times count is
    // at most the credits, so callers can multiply. Testing the price first keeps a free item from
    // dividing by zero.
    if (price <= 0 || count <= credits / price) return true;
    msg("Not enough credits", MsgColor::ERROR);
    return false;
}

// Takes the cost of the whole purchase, not of one piece. Callers must have passed _can_buy, as
// nothing is checked here.
void SpaceGame::_pay(std::string_view id, long long cost, long long count, std::string_view what) {
    tx(-cost, what);
    stock->take(id, count);
}

void SpaceGame::buy_module(std::string_view id) {
    const ModuleDef* module = GameData::MODULES.find(id);
    if (!module || !_market_here() || !_can_buy(id, module->price, 1)) return;
    inv_add("hangar", id, 1);
    msg(strf("Purchased %s - it's in your hangar (Fitting tab)", module->name), MsgColor::TRADE);
    _pay(id, module->price, 1, strf("Bought %s", module->name));
    _station_changed();
}

void SpaceGame::buy_ammo(std::string_view id, long long count) {
    const AmmoDef* charge = GameData::AMMO.find(id);
    if (!charge || !_market_here() || !_can_buy(id, charge->price, count)) return;
    // inv_add tells how many went in, and the rest goes to the hangar. Of 500 charges with room
    // for 200, the hold gets 200 and the hangar 300, and the message names both places.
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
    if (!drone || !_market_here() || !_can_buy(id, drone->price, count)) return;
    // Without load_bay nothing counts as loaded and all drones go to the hangar. With it, the bay
    // takes what it can: of 5 with room for 2, the other 3 go to the hangar.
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
    if (!hull || !_market_here()) return;
    // The licence comes before stock and credits, so a locked hull is reported as locked even to a
    // player who couldn't pay for it.
    if (!hull_unlocked(id))
        return msg(strf("Locked: the %s needs the %s (Ship tree: buy it, or earn it flying that line)", hull->name,
                        GameData::license_name(GameData::ship_license(id))),
                   MsgColor::ERROR);
    if (!_can_buy(id, hull->price, 1)) return;
    const ShipInstance& ship = add_ship_instance(id);
    msg(strf("Purchased %s - it's in your ship hangar (Shipyard tab)", ship_label(ship)), MsgColor::TRADE);
    _pay(id, hull->price, 1, strf("Bought ship: %s", hull->name));
    if (board) board_ship(ship.uid); // and saves
    // True when boarding wasn't asked for or didn't happen. The purchase then still has to be
    // shown and saved.
    if (active_ship != ship.uid) _station_changed();
}

void SpaceGame::buy_kit(std::string_view id) {
    const KitDef* kit = GameData::KITS.find(id);
    if (!kit || !_market_here() || !_can_buy(id, kit->price, 1)) return;
    // Adding the kit is also the test for room: 0 means that it didn't fit, and no money has moved
    // yet.
    if (inv_add("cargo", id, 1) == 0)
        return msg(
            strf("A %s needs %s m3 of free cargo. Fly a hauler.", kit->name, GameData::fmt_num(to_int64(kit->volume))),
            MsgColor::WARNING);
    msg(strf("Purchased %s - it's in your cargo hold. Anchor it in %s space from the ship menu.", kit->name,
             GameData::ANCHOR_SPACE_LABEL),
        MsgColor::TRADE);
    _pay(id, kit->price, 1, strf("Bought %s", kit->name));
    _station_changed();
}

// ---- selling

static void lower_ore_price(std::string_view ore, long long sold) {
    // The market is told a volume, not a count, and a negative one for a sale: 100 units of 0.5 m3
    // each go in as -50.
    GameData::ore_market_trade(GameData::market_region, ore, -static_cast<double>(sold) * GameData::item_volume(ore));
}

// Ore can be sold at a structure whose rate is above zero; everything else needs a station's
// market.
void SpaceGame::sell_stack(std::string_view container, std::string_view id, long long count) {
    if (!docked) return msg("You can only sell items while docked", MsgColor::WARNING);
    const bool ore = GameData::ORES.has(id);
    if (ore && ore_rate() <= 0) return msg("This structure has no ore buyer", MsgColor::WARNING);
    if (!ore && !_market_here()) return;
    // Asking for more than is there sells what is there. An empty stack or a negative count ends
    // quietly on the next line.
    count = std::min(count, inv_count(container, id));
    if (count <= 0) return;

    // The value is fixed before lower_ore_price moves the market, so a sale doesn't push down its
    // own price. At a rate of 0.9, ore worth 1,000 brings 900.
    long long value = GameData::sell_value(id, count);
    if (ore) {
        value = to_int64(static_cast<double>(value) * ore_rate());
        lower_ore_price(id, count);
    }
    const std::string what = strf("Sold %s x %s", GameData::fmt_num(count), GameData::item_name(id));
    inv_remove(container, id, count);
    tx(value, what);
    // While _bulk is set the sale is booked without a message of its own.
    if (!_bulk) msg(strf("%s for %s CR", what, GameData::fmt_num(value)), MsgColor::TRADE);
    _inventory_changed();
}

void SpaceGame::sell_item(std::string_view id, bool all) {
    const long long held = inv_count("hangar", id);
    // The count is tested first, so that an item the hangar doesn't hold gives no warning about
    // the market.
    if (held > 0 && _market_here()) sell_stack("hangar", id, all ? held : 1);
}

void SpaceGame::sell_kit(std::string_view id) {
    if (!GameData::is_kit(id) || !_market_here()) return;
    const long long price = GameData::sell_price(id);
    const std::string what = "Sold " + GameData::item_name(id);
    // The kit must really leave the hold before it is paid for; when none was there, nothing is
    // booked.
    if (inv_remove("cargo", id, 1) == 0) return;
    tx(price, what);
    msg(strf("%s for %s CR", what, GameData::fmt_num(price)), MsgColor::TRADE);
    _station_changed();
}

void SpaceGame::sell_all_ore() {
    const double rate = ore_rate();
    if (rate <= 0) return msg("This structure has no ore buyer", MsgColor::WARNING);
    // Two passes over the hold: the first adds up at the prices as they stand and the second
    // lowers them. A total of zero leaves between the two, with ore and market untouched.
    long long total = 0;
    for (const auto& [ore, units] : cargo_ore)
        total += to_int64(static_cast<double>(units) * GameData::ore_price(ore) * rate);
    if (total <= 0) return msg("No ore to sell");
    for (const auto& [ore, units] : cargo_ore) lower_ore_price(ore, units);
    cargo_ore.clear();
    tx(total, "Sold ore");
    msg(strf("Sold ore for %s CR", GameData::fmt_num(total)), MsgColor::TRADE);
    _station_changed();
}

// ---- charges; weapons take them from the hold

void SpaceGame::load_ammo(std::string_view id) {
    const AmmoDef* charge = GameData::AMMO.find(id);
    if (!charge) return;
    // Remembers a choice for this weapon type and moves no charges. ammo_for follows it for as
    // long as the hold has that charge.
    ammo_pref[std::string(text_of(charge->wtype))] = id;
    msg(strf("%s loaded", charge->name));
    hud->rebuild_modules();
}

// The chosen charge comes first if the hold has one, otherwise the first of that type in the order
// of the AMMO table. An empty result means that the hold has nothing for this weapon.
AmmoRef SpaceGame::ammo_for(WeaponType type) {
    const auto preferred = ammo_pref.find(text_of(type));
    if (preferred != ammo_pref.end() && cargo_items.has(preferred->second)) return preferred->second;
    for (const AmmoDef& charge : GameData::AMMO)
        if (charge.wtype == type && cargo_items.has(charge.id)) return charge;
    return {};
}

// Takes one charge out and returns which it was, so that the caller can use its figures. When it
// returns empty, nothing was taken.
AmmoRef SpaceGame::consume_ammo(WeaponType type) {
    const AmmoRef charge = ammo_for(type);
    if (charge) inv_remove("cargo", charge->id, 1);
    return charge;
}

// Adds up all charges of the type in the hold, not just the chosen one, since ammo_for falls back
// on the others.
long long SpaceGame::ammo_count(WeaponType type) {
    long long count = 0;
    for (const AmmoDef& charge : GameData::AMMO)
        if (charge.wtype == type) count += cargo_items.get(charge.id);
    return count;
}

// ---- fitting and repair

void SpaceGame::_refit() {
    // There may be no ship object to update; the fitting is kept, shown and saved all the same.
    if (player) player->set_fit(fitting);
    hud->rebuild_modules();
    _station_changed();
}

void SpaceGame::fit_module(std::string_view id) {
    if (!GameData::is_module(id)) return;
    if (!GameData::module_fits_hull(id, ship_type))
        return msg(strf("%s: %s", GameData::item_name(id), to_lower(GameData::fits_label(id))), MsgColor::WARNING);
    const int slot = free_slot_for(id);
    if (slot < 0) {
        const Slot type = GameData::module_slot(id);
        return msg(strf("No free %s - unfit a %s module first", to_lower(GameData::SLOT_NAMES[type]), text_of(type)),
                   MsgColor::WARNING);
    }
    // A copy, so that the name doesn't hang on the caller's text while the hangar changes.
    const std::string module(id);
    // The module has to leave the hangar before it enters the slot, or a module that isn't owned
    // could be fitted.
    if (inv_remove("hangar", module, 1) == 0) return;
    fitting[slot] = module;
    _refit();
}

void SpaceGame::unfit_module(int slot) {
    if (slot < 0 || slot >= std::ssize(fitting) || fitting[slot].empty()) return;
    // Empties the slot and passes on the old id in one step, so the module is in one place, not in
    // both.
    inv_add("hangar", std::exchange(fitting[slot], ""), 1);
    _refit();
}

// Two credits for each missing point of armor and hull: 30 armor and 20 hull cost 100. Shield and
// capacitor don't count. Without a player ship the cost is 0.
long long SpaceGame::repair_cost() const {
    return player ? to_int64(2 * (player->max_armor - player->armor + player->max_hull - player->hull)) : 0;
}

void SpaceGame::repair() {
    const long long cost = repair_cost();
    // This also covers a missing player, so the lines below may use it. A ship that lacks only
    // shield or capacitor costs nothing and is left as it is.
    if (cost <= 0) return;
    if (credits < cost) return msg("Not enough credits", MsgColor::ERROR);
    tx(-cost, "Repairs");
    player->armor = player->max_armor;
    player->hull = player->max_hull;
    player->shield = player->max_shield;
    player->cap = player->max_cap;
    msg(strf("Ship repaired for %s CR", GameData::fmt_num(cost)), MsgColor::TRADE);
    _station_changed();
}

} // namespace kt
