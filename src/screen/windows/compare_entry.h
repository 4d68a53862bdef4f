#pragma once

#include <memory>
#include <string>
#include <variant>

namespace kt {

class SpaceGame;
struct ShipRecord;

// What a page of SHOW INFO is about, as far as it can be compared with others.
struct ItemSubject {
    std::string id; // also of a hull in a shop
    bool operator==(const ItemSubject&) const = default;
};
struct HullSubject {
    std::string hull;
    std::shared_ptr<const ShipRecord> ship; // as it was then
    bool operator==(const HullSubject& other) const; // by what is aboard
};
struct ShipSubject {
    int uid; // of a ship that the player owns
    bool operator==(const ShipSubject&) const = default;
};
using CompareEntry = std::variant<std::monostate, ItemSubject, HullSubject, ShipSubject>;

// The item or hull that it is; "" for nothing, and for a ship that the player no longer has.
std::string item_of(const SpaceGame& game, const CompareEntry& subject);

} // namespace kt
