#pragma once

#include <array>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "data/item_counts.h"
#include "data/rows.h"
#include "engine/base/json.h"
#include "engine/scene/ref.h"

// The records of a player's state. Text keys stand only where files are read and written.
namespace kt {

class SpaceObject;

// "System|Station": a place to dock. The player has one item hangar at each.
using LocKey = std::string;

// A ship with everything aboard. This much of one goes into the flight hangar of a supercarrier.
struct ShipRecord {
    int uid = 0; // 0: an empty place in a flight hangar
    std::string type;
    Fit fitting;
    std::string name; // given by the player; "" without one
    ItemCounts drones;
    std::optional<double> armor, hull; // what a parked ship has left, as shares of 1; none: undamaged
    ItemCounts cargo_ore, cargo_items; // the hold of a parked ship
};

// A ship that the player owns: flown, parked at `loc`, or carried in the ship bay of the hauler with the uid `bay`.
struct OwnedShip : ShipRecord {
    LocKey loc;
    int bay = 0;
    std::vector<ShipRecord> flight;
};

// What lies and stands at a place where the player isn't.
struct ElsewhereEntry {
    LocKey loc;
    const ItemCounts* items;
    std::vector<OwnedShip*> ships;
};

struct ItemStack {
    std::string id;
    long long count;
    bool operator==(const ItemStack&) const = default;
};
using Stacks = std::vector<ItemStack>;

struct WalletEntry {
    long long time = 0; // Unix seconds
    long long amount = 0;
    long long balance = 0; // afterwards
    std::string what;
};

// What the player's ship does as soon as it is near enough to an object. There is at most one.
struct PendingAction {
    enum Type { NONE, DOCK, JUMP, LOOT } type = NONE;
    Ref<SpaceObject> object;
};

struct StructureRecord {
    int uid = 0;
    std::string type; // "outpost" or "citadel"
    std::string system;
    std::string name;
    Vec3 position{0};
    double online_at = 0; // Unix seconds
};

// What a portrait is made of: for each of `PilotCreator::FEATURES` the index of the chosen option.
using PilotLook = std::array<int, 7>;

struct Person {
    std::string name = "Capsuleer";
    PilotLook look{};
    std::string origin;
    std::optional<long long> born; // Unix seconds
};

// A ship's weapon groups: slot to group and the module that was grouped there.
struct GroupedSlot {
    int group;
    std::string module;
};
using WeaponGroupMap = std::map<int, std::map<int, GroupedSlot>>; // by ship uid, then by slot

} // namespace kt
