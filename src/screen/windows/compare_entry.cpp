/*
 * Decides when two subjects of a comparison are the same and which item or hull id stands for one.
 * Owned ships are looked up by uid at the time of the call.
 */
#include "screen/windows/compare_entry.h"

#include <tuple>

#include "game/game.h"
#include "game/ships.h"

namespace kt {

bool HullSubject::operator==(const HullSubject& other) const {
    const auto aboard = [](const ShipRecord& ship) {
        return std::tie(ship.uid, ship.type, ship.fitting, ship.name, ship.drones, ship.armor, ship.hull,
                        ship.cargo_ore, ship.cargo_items);
    };
    // The same record, or none on both sides, is equal without a look inside; a record on one side
    // alone is not.
    return hull == other.hull && (ship == other.ship || (ship && other.ship && aboard(*ship) == aboard(*other.ship)));
}

std::string item_of(const SpaceGame& game, const CompareEntry& subject) {
    if (const auto* item = std::get_if<ItemSubject>(&subject)) return item->id;
    if (const auto* hull = std::get_if<HullSubject>(&subject)) return hull->hull;
    const auto* owned = std::get_if<ShipSubject>(&subject);
    const OwnedShip* ship = owned ? game.ships.find(owned->uid) : nullptr;
    return ship ? ship->type : "";
}

} // namespace kt
