/*
 * Finds how many more drones of one kind fit: the hull's bay volume, less that of the drones
 * aboard, measured in that drone's volume. An unknown or unfitting drone gives 0.
 */
#include "fleet/drones.h"

#include "core/game.h"

namespace kt {

ItemCounts Drones::with_launched() const { return game.drone_bay; }

long long Drones::room_for(std::string_view id) const {
    const DroneDef* drone = GameData::DRONES.find(id);
    if (!drone || !GameData::drone_fits_hull(drone, game.ship_type)) return 0;
    double room = GameData::drone_bay(game.ship_type);
    for (const auto& [aboard, count] : with_launched())
        room -= static_cast<double>(count) * GameData::item_volume(aboard);
    return SpaceGame::units_in(room, drone->volume);
}

} // namespace kt
