/*
 * Turns a carrier's hangared frigates into owned ships, skipping entries without a uid; a frigate
 * whose uid is already taken gets the new ship's.
 */
#include "fleet/flights.h"

#include "core/game.h"

namespace kt {

void Flights::release_all(ShipInstance& carrier) {
    for (FlightEntry& frigate : std::exchange(carrier.flight, {})) {
        if (!frigate.uid) continue;
        ShipInstance& ship = game.add_ship_instance(frigate.type);
        if (game.find_ship(frigate.uid)) frigate.uid = ship.uid;
        static_cast<FlightEntry&>(ship) = std::move(frigate);
    }
}

} // namespace kt
