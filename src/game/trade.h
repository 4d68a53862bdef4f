#pragma once

#include <string>
#include <string_view>

#include "data/data.h"
#include "data/item_counts.h"
#include "game/core/records.h"
#include "sim/refusal.h"

namespace kt {

class SpaceGame;
enum class Store : uint8_t;

// What the player does at the station where they are docked: buy, sell and repair. Whatever is refused changes nothing,
// and the player is told why. Whether there is anything to sell isn't asked: nobody offers an empty stack.
class Trade {
public:
    explicit Trade(SpaceGame& game) : _game(game) {}

    bool at_structure() const; // docked at one of the player's own
    Refusal market_refusal() const; // those have no market

    // ---- what things are worth, in credits
    double ore_price(std::string_view ore) const; // a unit in this region
    double ore_rate() const; // share of the ore price that is paid here; 0 buys none
    long long market_value(std::string_view id, long long count) const; // at stations of this region
    // Of a sale here. A structure of the player's own buys nothing but ore, if that.
    long long sale_value(std::string_view id, long long count) const;
    // Of a load of one ore, sold here together with all the others. As a stack of its own it is cut to whole credits before
    // the station takes its share, which may be a credit less at a citadel.
    long long ore_value(std::string_view ore, long long units, bool as_stack = false) const;
    long long ore_value() const; // of all ore in the hold

    // ---- buying
    long long in_stock(std::string_view id) const; // units that are left here
    Refusal buy_refusal(std::string_view id, long long count = 1) const; // also blueprints
    void buy_module(std::string_view id, bool to_fit = false); // into the hangar; with `to_fit` the caller fits it
    void buy_ammo(std::string_view id, long long count = GameData::AMMO_BATCH);
    void buy_drone(std::string_view id, long long count = 1, bool load_bay = false);
    void buy_ship(std::string_view id, bool board = true);
    void buy_kit(std::string_view id);
    // All at once, without a question: charges into the hold, as far as it has room, the rest into the hangar. `what` is
    // the line in the journal.
    void buy_goods(const ItemCounts& goods, long long cost, std::string_view what);

    // ---- selling
    Refusal sell_refusal(std::string_view id) const;
    void sell_stack(Store from, std::string id, long long count);
    void sell_stacks(Store from, const Stacks& stacks); // as one action with one message
    void sell_item(std::string id, bool all = false); // from the hangar
    void sell_kit(std::string id); // from the hold
    Refusal sell_ore_refusal() const;
    void sell_all_ore(); // in the hold

    // ---- the flown ship
    long long repair_cost() const;
    Refusal repair_refusal() const;
    void repair();

private:
    std::string _sell(Store from, const std::string& id,
                      long long count); // the message for the player; "" without a sale
    void _pay(std::string_view id, long long cost, long long count, std::string_view what);

    SpaceGame& _game;
};

} // namespace kt
