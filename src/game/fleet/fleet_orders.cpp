/*
 * Holds the texts for fleet orders: the tips go into the notes of set_mode() and set_focus(), the
 * labels into that of order_all().
 */
#include "game/fleet/fleet_orders.h"

#include "game/pilot.h"

namespace kt {

// Only its position ties a text to its enum value, so both must keep the same order.
const ByEnum<FleetMode, OrderText> MODES{
    {{"Follow", "Stay with you: warp, jump, dock and undock when you do. Fights back if shot."},
     {"Assist", "Follow you and attack hostiles, picked by their Assist focus (default: your target)."},
     {"Mine", "Mine the nearest asteroid into their own cargo hold; follows you once the hold is full."},
     {"Hold", "Stay where they are. Fights back if shot."}}};

// FleetShip::_choose_foe() reads the focus in Assist mode only; in other modes it changes nothing.
const ByEnum<FleetFocus, OrderText> FOCUS{
    {{"Your target", "Shoot whatever you have as your active target, else whoever is shooting the fleet."},
     {"Fleet attackers", "Shoot ships that are shooting anyone in the fleet."},
     {"Closest", "Shoot the nearest hostile ship."},
     {"EWAR first", "Shoot ships running webs, scramblers, dampeners, neuts or jammers first."},
     {"Lowest HP", "Finish off the hostile with the least shield + armor + hull left."},
     {"Highest HP", "Hit the hostile with the most shield + armor + hull left."},
     {"Smallest", "Shoot the lightest hull first (frigates before cruisers)."},
     {"Largest", "Shoot the heaviest hull first."}}};

} // namespace kt
