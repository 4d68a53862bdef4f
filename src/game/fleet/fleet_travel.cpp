#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/core/pilot_creator.h"
#include "game/fleet/alt_record.h"
#include "game/fleet/fleet.h"
#include "game/fleet/fleet_msg.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "game/sites/places.h"

// Where the pilots are: in space, at stations, on the way to another system, and at home after a loss.
namespace kt {

// ---- ships come and go

OwnedShip& Fleet::_ship_for(AltRecord& pilot) {
    if (OwnedShip* ship = game.find_ship(pilot.ship)) return *ship;
    const Whereabouts berth = _berth(pilot);
    OwnedShip& ship =
        game.add_ship_instance("wren", PilotCreator::STARTER_FIT, SpaceGame::loc_key(berth.system, berth.station));
    pilot.ship = ship.uid;
    return ship;
}

FleetShip& Fleet::_spawn(AltRecord& pilot, const Vec3& at) {
    std::erase_if(live, [](const auto& ship) { return !ok(ship); });
    pilot.slot = static_cast<int>(live.size());
    auto& ship = game.world->add<FleetShip>(*this, pilot.id);
    ship.setup_alt(pilot, _ship_for(pilot));
    ship.set_position(at);
    live.push_back(ship);
    return ship;
}

void Fleet::_note_live() const {
    for (const FleetShip* ship : live) {
        AltRecord* pilot = ok(ship) && !ship->dead ? find(ship->pilot_id) : nullptr;
        if (!pilot) continue;
        pilot->pos = ship->position();
        pilot->hp = ShipShares::of(*ship);
    }
}

void Fleet::_take_in(FleetShip& ship) {
    _note_live();
    std::erase(live, &ship);
    ship.remove_quietly();
}

// ---- stations

bool Fleet::_has_station(std::string_view system, std::string_view station) const {
    const SystemDef* def = GameData::SYSTEMS.find(system);
    if (!def) return false;
    return std::ranges::find(def->stations, station) != def->stations.end() ||
           std::ranges::any_of(game.structures,
                               [&](const StructureRecord& own) { return own.system == system && own.name == station; });
}

// Where the pilot can dock: at the station that the record names, else at another in that system, else at home.
Fleet::Whereabouts Fleet::_berth(const AltRecord& pilot) const {
    if (_has_station(pilot.system, pilot.station)) return {pilot.system, pilot.station};
    if (const SystemDef* system = GameData::SYSTEMS.find(pilot.system); system && system->stations.size() > 0)
        return {pilot.system, std::string(system->stations[0])};
    if (_has_station(pilot.home_system, pilot.home_station)) return {pilot.home_system, pilot.home_station};
    return {"Halcyon", "Meridian Trade Hub"};
}

void Fleet::_dock(AltRecord& pilot, const SpaceObject& station) {
    pilot.docked = true;
    pilot.station = pilot.home_station = station.display_name;
    pilot.system = pilot.home_system = game.current_system;
    pilot.pos.reset();
    if (pilot.hp) pilot.hp->shield = pilot.hp->cap = 1;
    ItemCounts& hangar = game.hangar_at(SpaceGame::loc_key(pilot.system, pilot.station));
    pilot.cargo_items.erase_if([&](const auto& item) {
        if (GameData::is_kit(item.first)) return false;
        hangar[item.first] += item.second;
        return true;
    });
}

// Followers warp only to where the player is or goes. They land a little later than the player, who docks or jumps at
// once: nobody is left behind for that.
static bool catches_up(const Ship& ship) { return ship.nav == Nav::WARP_ALIGN || ship.is_warping(); }

void Fleet::_dock_followers(const SpaceObject& station) {
    int docked = 0;
    for (const Ref<FleetShip>& ship : std::vector(live)) {
        AltRecord* pilot = ok(ship) && !ship->dead ? find(ship->pilot_id) : nullptr;
        if (!pilot || !pilot->follows()) continue;
        const bool near = distance(ship->position(), station.position()) <= SpaceGame::GRID_RANGE;
        if (!near && (!catches_up(*ship) || ship->warp_blocked())) continue;
        _take_in(*ship);
        _dock(*pilot, station);
        ++docked;
    }
    if (docked == 0) return;
    note(strf("%s docked with you", counted(docked, "fleet pilot")));
    changed();
    game._inventory_changed();
}

void Fleet::_undock_followers() {
    SpaceObject* station = game.find_obj(_dock_name, ObjectKind::STATION);
    if (!station) return;
    int undocked = 0;
    for (const auto& pilot : alts) {
        const bool here = pilot->docked && pilot->system == game.current_system && pilot->station == _dock_name;
        if (!here || !pilot->follows()) continue;
        undock_alt(*pilot, station, false);
        ++undocked;
    }
    if (undocked == 0) return;
    note(strf("%s undocked with you", counted(undocked, "fleet pilot")));
    game.save_game();
}

void Fleet::undock(int id) {
    if (AltRecord* pilot = find(id)) undock_alt(*pilot);
}

void Fleet::undock_alt(AltRecord& pilot, SpaceObject* station, bool announce) {
    if (!pilot.docked || pilot.system != game.current_system) return;
    if (!station) station = game.find_obj(pilot.station, ObjectKind::STATION);
    if (!station) return;
    pilot.docked = false;
    const Vec3 out = -station->forward();
    FleetShip& ship = _spawn(pilot, station->position() + out * (station->radius + 70) +
                                        SpaceGame::flat_direction(dice(), 0.3) * 25.0);
    ship.set_orientation(look_along(out));
    ship.velocity = out * (0.6 * ship.max_speed());
    changed();
    if (!announce) return;
    note(strf("%s undocked from %s", pilot_name(pilot), station->display_name));
    game.save_game();
}

void Fleet::leave_station(const std::string& system, const std::string& station) {
    for (const auto& pilot : alts) {
        if (pilot->docked && pilot->system == system && pilot->station == station) undock_alt(*pilot);
        if (pilot->home_system != system || pilot->home_station != station) continue;
        pilot->home_system = "Halcyon";
        pilot->home_station = "Meridian Trade Hub";
    }
}

// ---- other systems

void Fleet::jump_followers(const std::string& to, const std::string& from) {
    int jumped = 0;
    for (const FleetShip* ship : live) {
        AltRecord* pilot = ok(ship) && !ship->dead ? find(ship->pilot_id) : nullptr;
        if (!pilot || !pilot->follows() || !ok(game.player)) continue;
        const bool near = distance(ship->position(), game.player->position()) <= SpaceGame::GRID_RANGE;
        if (!near && !catches_up(*ship)) continue;
        if (ship->warp_blocked()) {
            note(strf("%s is warp disrupted and stays behind in %s", pilot_name(*pilot), from), MsgColor::WARNING);
            continue;
        }
        pilot->system = to;
        pilot->arrive = from;
        ++jumped;
    }
    if (jumped > 0) note(strf("%s jump with you", counted(jumped, "fleet pilot")));
}

void Fleet::on_leave_system() {
    _note_live();
    for (FleetShip* ship : live)
        if (ok(ship)) ship->remove_quietly();
    live.clear();
}

Vec3 Fleet::_place(const std::optional<Vec3>& last, const std::string& from) const {
    if (const SpaceObject* gate = from.empty() ? nullptr : game.find_gate_to(from)) {
        const Vec3 way = SpaceGame::flat_direction(dice(), 0.2);
        const double away = dice().range(120, 260);
        return gate->position() + way * (gate->radius + away);
    }
    const bool gone = last && is_far(*last) && !in_raid; // the arena that was there
    if (last && from.empty() && !gone) return *last;
    const SpaceObject* place = game.first_of_kind(ObjectKind::STATION);
    if (!place) place = game.first_of_kind(ObjectKind::GATE);
    return place ? SpaceGame::beside(*place) : Vec3(0);
}

void Fleet::on_enter_system(const std::string& system) {
    for (const auto& pilot : alts)
        if (!pilot->docked && pilot->system == system)
            _spawn(*pilot, _place(pilot->pos, std::exchange(pilot->arrive, "")));
    changed();
}

void Fleet::start() {
    const bool flew = !game.docked && active_pos && !is_far(*active_pos); // an arena isn't there any more
    if (flew && ok(game.player)) game.player->set_position(*active_pos);
    active_pos.reset();
    _remember_dock();
}

void Fleet::_remember_dock() {
    _was_docked = game.docked;
    _dock_name = game.docked_station_name;
}

// ---- a pilot's ship is lost

void Fleet::on_alt_died(FleetShip& ship) {
    std::erase(live, &ship);
    AltRecord* pilot = find(ship.pilot_id);
    if (!pilot) return;
    const SpaceGame::ActionClaim claim(game);
    const OwnedShip* lost = game.find_ship(pilot->ship);
    const std::string hull = lost ? lost->type : "wren";
    game._lose_ship(pilot->ship);
    game.weapon_groups.erase(pilot->ship);

    pilot->system = pilot->home_system;
    pilot->station = pilot->home_station;
    const Whereabouts home = _berth(*pilot);
    pilot->system = home.system;
    pilot->station = home.station;
    pilot->docked = true;
    pilot->ship = 0;
    pilot->pos.reset();
    pilot->hp.reset();
    pilot->cargo_ore.clear();
    pilot->cargo_items.clear();
    pilot->mode = FleetMode::FOLLOW;
    _ship_for(*pilot);

    const std::string name = pilot_name(*pilot);
    note(strf("%s's %s was destroyed! They wake up in a fresh %s at %s.", name, GameData::item_name(hull),
              GameData::item_name("wren"), pilot->station),
         {1.0, 0.3, 0.25});
    if (const long long payout = SpaceGame::insurance(hull); payout > 0)
        game.tx(payout, strf("Insurance payout (%s)", name));
    changed();
    game.save_game();
}

} // namespace kt
