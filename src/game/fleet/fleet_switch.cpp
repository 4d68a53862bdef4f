#include "engine/base/text.h"
#include "game/core/camera_rig.h"
#include "game/fleet/alt_record.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"

// The player turns into another pilot.
namespace kt {

void Fleet::switch_index(int place) {
    const std::vector<int> ids = roster();
    if (place < 0 || place >= static_cast<int>(ids.size())) return;
    if (ids[place] == active_id) return note(strf("You are already flying as %s", name_of(active_id)));
    switch_to(ids[place]);
}

std::string Fleet::switch_refusal(int id) const {
    if (game.busy()) return "Can't switch pilots right now";
    if (!game.docked && ok(game.player) && game.player->is_warping()) return "Can't switch pilots while you're in warp";
    const FleetShip* ship = ship_of(id);
    return ship && ship->is_warping() ? strf("%s is in warp - switch when they land", name_of(id)) : "";
}

// All that is a pilot's own and not the character's: the record is then that of the pilot who was flown until now. Place
// and condition of the ships aren't in it; they come from space.
void Fleet::_exchange(AltRecord& pilot) {
    std::swap(active_id, pilot.id);
    std::swap(active_mode, pilot.mode);
    std::swap(active_focus, pilot.focus);
    std::swap(game.pilot, pilot.pilot);
    std::swap(game.active_ship, pilot.ship);
    std::swap(game.cargo_ore, pilot.cargo_ore);
    std::swap(game.cargo_items, pilot.cargo_items);
    std::swap(game.docked, pilot.docked);
    std::swap(game.docked_station_name, pilot.station);
    std::swap(game.home_station, pilot.home_station);
    std::swap(game.home_system, pilot.home_system);
    std::swap(game.destination, pilot.destination);
    game.autopilot = false;
    game.pending = {};
    game.selected = nullptr;
    game.docked_station = nullptr;
    game.aboard = true;
}

// The pilot who was flown until now goes on from the spot.
void Fleet::_let_go(AltRecord& pilot) {
    pilot.system = game.current_system;
    if (!ok(game.player)) return;
    pilot.hp = ShipShares::of(*game.player);
    if (!pilot.docked) _spawn(pilot, game.player->position()).set_orientation(game.player->orientation());
}

void Fleet::switch_to(int id) {
    const auto found = std::ranges::find(alts, id, [](const auto& pilot) { return pilot->id; });
    if (found == alts.end() || game.refused(switch_refusal(id))) return;
    const SpaceGame::ActionClaim claim(game);
    AltRecord& pilot = **found;
    std::rotate(found, found + 1, alts.end());

    leaving();
    game.drones->scoop_all("switching pilots");
    game._store_active();
    Quat heading{1, 0, 0, 0};
    if (FleetShip* ship = ship_of(id)) {
        heading = ship->orientation();
        _take_in(*ship);
    }
    _ship_for(pilot);
    const Whereabouts to = pilot.docked ? _berth(pilot) : Whereabouts{pilot.system, ""};
    const auto place = std::exchange(pilot.pos, std::nullopt);
    const auto hp = std::exchange(pilot.hp, std::nullopt);
    const std::string from = std::exchange(pilot.arrive, "");

    _exchange(pilot);
    _let_go(pilot);
    if (to.system != game.current_system) game.enter_system(to.system);
    game._sync_hangar();
    game._load_active(*game.flown());
    game.create_player_ship();
    if (hp)
        hp->apply_to(*game.player);
    else
        game._apply_stored_damage(*game.flown());
    if (game.docked) {
        SpaceObject* station = game.find_obj(to.station, ObjectKind::STATION);
        game.stay_docked(station ? *station : *game.first_of_kind(ObjectKind::STATION));
    } else {
        game._into_space();
        game.player->set_position(_place(place, from));
        game.player->set_orientation(heading);
        game.camera_rig->set_distance(11 * game.player->radius);
    }
    game._renew_route();
    _remember_dock();
    game._inventory_changed();
    game.pilot_changed();
    note(strf("Now flying as %s (%s, %s)", name_of(id), SpaceGame::ship_label(*game.flown()),
              game.docked ? "docked at " + game.docked_station_name : "in space in " + game.current_system));
    changed();
    switched(pilot.id, id);
}

} // namespace kt
