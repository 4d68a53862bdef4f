#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "data/data.h"
#include "data/item_counts.h"
#include "data/vocab.h"
#include "engine/base/json.h"
#include "game/core/records.h"
#include "game/core/ship_record.h"
#include "game/core/station_key.h"
#include "sim/refusal.h"

namespace kt {

class SpaceGame;
struct Pilot;

// The hold and the drone bay are those of the flown ship, the hangar is the one at `Pilot::base`.
enum class Store : uint8_t { HOLD, HANGAR, DRONES, NONE };
template <> struct Words<Store> { static constexpr std::string_view LIST[] = {"cargo", "hangar", "drones"}; };
inline constexpr ByEnum<Store, std::string_view> STORE_NAMES{{"cargo hold", "item hangar", "drone bay"}};

long long how_many_fit(double room, double volume); // units of that volume

template <class Items> double volume_of(const Items& items) { // m3
    double volume = 0;
    for (const auto& [id, count] : items) volume += GameData::item_volume(id) * static_cast<double>(count);
    return volume;
}

// Where the player keeps goods. Blueprints lie nowhere: whoever adds one unlocks it.
class Stores {
public:
    explicit Stores(SpaceGame& game) : _game(game) {}

    std::map<StationKey, ItemCounts, std::less<>> hangars; // one at each station
    ItemCounts& hangar_at(std::string_view station); // made on first use
    ItemCounts& hangar(); // here, or at home while in space

    struct Place {
        const ItemCounts* items = nullptr; // null when only ships are there
        std::vector<OwnedShip*> ships;
    };
    std::map<StationKey, Place> elsewhere() const; // every other place with goods or ships of the player

    double hold_size() const; // m3
    double hold_used() const;
    double hold_free() const { return hold_size() - hold_used(); } // below 0 when overloaded

    // ---- one store; nobody is told of the change
    ItemCounts items(Store store) const; // a copy, to walk while goods move
    long long count(Store store, std::string_view id) const;
    long long on_hand(std::string_view id) const { return count(Store::HANGAR, id) + count(Store::HOLD, id); }
    long long add(Store to, std::string_view id, long long count); // returns how many went in
    long long take(Store from, std::string_view id, long long count); // returns how many came out
    long long take(Store first, Store second, std::string_view id, long long count); // in this order
    // Their hold into the hangar where they are; ore and kits stay aboard. False when there was nothing else.
    bool unload(const Pilot& docked);

    // ---- what the player does with goods. Ids come by value: the name in a store goes with the last unit.
    // Only whether such an item may go there at all: room and hull aren't asked.
    Refusal place_refusal(Store from, Store to, std::string_view id) const;
    Refusal move_refusal(Store from, Store to, std::string_view id) const;
    void move(Store from, Store to, std::string id, long long count);
    // What has no place there stays, and the player is told. False when nothing has one.
    bool move(Store from, Store to, const Stacks& stacks);
    bool merge(Store from, Store to, const Stacks& stacks); // all that `from` has of them

    Refusal jettison_refusal() const;
    void jettison(std::string id, long long count); // out of the hold
    void jettison(const Stacks& stacks);
    void destroy(Store from, const Stacks& stacks);

    void to_save(Json& save) const; // among the keys of the whole game
    void from_save(const Json& save); // what lay at a place that is on no map waits under ""

private:
    long long _throw_out(const std::string& id, long long count); // returns how many float in space now

    SpaceGame& _game;
};

} // namespace kt
