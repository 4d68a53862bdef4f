#include "engine/base/text.h"
#include "game/core/camera_rig.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/star_system.h"
#include "game/travel.h"

// The player turns into another pilot.
namespace kt {

void Fleet::switch_index(int place) {
    const std::vector<int> ids = roster();
    if (place < 0 || place >= static_cast<int>(ids.size())) return;
    if (ids[place] == game.pilot.id) return note(strf("You are already flying as %s", name_of(game.pilot.id)));
    switch_to(ids[place]);
}

Refusal Fleet::switch_refusal(int id) const {
    if (game.busy()) return "Can't switch pilots right now";
    if (!game.is_docked() && ok(game.player) && game.player->is_warping())
        return "Can't switch pilots while you're in warp";
    const FleetShip* ship = ship_of(id);
    return ship && ship->is_warping() ? strf("%s is in warp - switch when they land", name_of(id)) : "";
}

void Fleet::switch_to(int id) {
    const auto found = std::ranges::find(others, id, [](const auto& pilot) { return pilot->id; });
    if (found == others.end() || game.refused(switch_refusal(id))) return;
    const SpaceGame::ActionClaim claim(game);
    Pilot& other = **found;
    std::rotate(found, found + 1, others.end()); // who is left joins the others as their last

    // Drones, damage and condition go to whoever is flown, so before the swap.
    leaving();
    game.drones->scoop_all("switching pilots");
    game.ships.note_damage();
    if (ok(game.player)) game.pilot.condition = ShipShares::of(*game.player);

    // `SpaceGame::flown` relies on a ship, so the other one's record is made whole before the swap, too.
    Quat heading{1, 0, 0, 0};
    if (FleetShip* ship = ship_of(id)) {
        heading = ship->orientation();
        _take_in(*ship);
    }
    _ship_for(other);
    if (other.docked) other.go_to(_berth(other));

    const std::string left = game.pilot.system;
    std::swap(game.pilot, other); // `other` is now who was flown until now, and goes on from the spot
    game.ship_orders.drop();
    game.travel.autopilot = false;
    game.travel.docked_at = nullptr;
    game.ships.aboard = true;

    // The old body knows the spot, so it is replaced last. Leaving a system writes down who is where in it.
    if (!other.docked && ok(game.player))
        _spawn(other, game.player->position()).set_orientation(game.player->orientation());
    if (game.pilot.system != left) game.star_system.enter(game.pilot.system);
    game.ships.make_body();

    // Only the records of those who aren't flown tell these.
    const auto place = std::exchange(game.pilot.place, std::nullopt);
    const std::string from = std::exchange(game.pilot.came_from, "");
    const auto condition = std::exchange(game.pilot.condition, std::nullopt);
    condition.value_or(ShipShares::noted_in(game.flown())).apply_to(*game.player);
    if (game.is_docked()) {
        SpaceObject* station = game.star_system.find(game.pilot.station, ObjectKind::STATION);
        game.travel.stay_docked(station ? *station : *game.star_system.first(ObjectKind::STATION));
    } else {
        game.travel.into_space();
        game.player->set_position(_place(place, from));
        game.player->set_orientation(heading);
        game.camera_rig->set_distance(11 * game.player->radius); // `into_space` brings it closer
    }
    game.travel.renew_route();
    _remember_dock(); // or followers would dock or undock, too
    game.goods_changed();
    game.pilot_changed();
    note(strf("Now flying as %s (%s, %s)", name_of(id), Ships::label(game.flown()),
              game.is_docked() ? "docked at " + game.pilot.station : "in space in " + game.pilot.system));
    changed();
    switched(other.id, id);
}

} // namespace kt
