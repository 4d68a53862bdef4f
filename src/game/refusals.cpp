/*
 * Decides whether goods may be moved or thrown out, and says why not. An empty Refusal means yes,
 * and the checks run in order, so the player hears the first reason that applies. move_refusal()
 * adds the hull and room checks of the drone bay to what place_refusal() asks of the places and
 * the item.
 */
#include "game/core/refusals.h"

#include <cmath>
#include <optional>

#include "engine/base/text.h"
#include "game/account.h"
#include "game/fitting/slots.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/game.h"
#include "game/industry/industry.h"
#include "game/industry/structures.h"
#include "game/licenses.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/trade/stock.h"
#include "sim/ship.h"

namespace kt {

static constexpr const char* BUSY = "Not now: wait until you have arrived";

// ---- goods

static Refusal bay_refusal(const SpaceGame& g, std::string_view drone) {
    // The hull comes before the room: a fighter that this hull can't take shouldn't be blamed on a
    // full bay.
    if (!GameData::drone_fits_hull(drone, g.flown().type))
        return "Capital fighters only fit carriers and supercarriers";
    if (g.drones->room_for(drone) > 0) return {};
    return GameData::drone_bay(g.flown().type) > 0
               ? "No room in the drone bay"
               : strf("Your %s has no drone bay", GameData::item_name(g.flown().type));
}

Refusal move_refusal(const SpaceGame& g, std::string_view from, std::string_view to, std::string_view id) {
    // What isn't a drone skips the bay check, so that place_refusal() can give the fitting reason.
    const bool loads_drone = from != to && to == "drones" && GameData::is_drone(id);
    if (const Refusal no = loads_drone ? bay_refusal(g, id) : "") return no;
    return place_refusal(g, from, to, id);
}

Refusal place_refusal(const SpaceGame& g, std::string_view from, std::string_view to, std::string_view id) {
    if (from == to) return "It is there already";
    if ((from == "drones" || to == "drones") && !GameData::is_drone(id)) return "Only drones go in the drone bay";
    if (!g.is_docked() && (from == "hangar" || to == "hangar"))
        return "You must be docked to move items to or from the hangar";
    if (to == "hangar" && GameData::is_kit(id)) return "Anchoring kits stay in the cargo hold";
    return {};
}

Refusal jettison_refusal(const SpaceGame& g) {
    return g.is_docked() || !ok(g.player) ? "Cargo can only be jettisoned in space" : "";
}

} // namespace kt
