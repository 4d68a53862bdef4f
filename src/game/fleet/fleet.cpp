#include "game/fleet/fleet.h"

#include "engine/base/text.h"
#include "game/fleet/alt_record.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "sim/nearest.h"
#include "sim/ship.h"

// The roster, where its ships are, and its orders.
namespace kt {

Fleet::Fleet(SpaceGame& game) : Manager(game), active_mode(FleetMode::FOLLOW), active_focus(FleetFocus::LEADER) {
    set_updating();
}

Fleet::~Fleet() = default;

void Fleet::update(double) {
    if (!game.player) return;
    if (std::exchange(_was_docked, game.docked) != game.docked) {
        if (!game.docked)
            _undock_followers();
        else if (ok(game.docked_station))
            _dock_followers(*game.docked_station);
    }
    if (game.docked) _dock_name = game.docked_station_name;
}

void Fleet::note(std::string_view text, const Color& color) { game.msg(text, color); }

// ---- the roster

std::vector<int> Fleet::roster() const {
    std::vector<int> ids{active_id};
    for (const auto& pilot : alts) ids.push_back(pilot->id);
    std::ranges::sort(ids);
    return ids;
}

int Fleet::number_of(int id) const {
    const std::vector<int> ids = roster();
    return static_cast<int>(std::ranges::find(ids, id) - ids.begin()) + 1;
}

AltRecord* Fleet::find(int id) const {
    const auto found = std::ranges::find(alts, id, [](const auto& pilot) { return pilot->id; });
    return found == alts.end() ? nullptr : found->get();
}

static std::string named(const Person& pilot) { return pilot.name.empty() ? "Pilot" : pilot.name; }

std::string Fleet::pilot_name(const AltRecord& pilot) { return named(pilot.pilot); }

std::string Fleet::name_of(int id) const {
    const AltRecord* pilot = find(id);
    return named(pilot ? pilot->pilot : game.pilot);
}

// ---- their ships

AltRecord* Fleet::pilot_of(int uid) const {
    const auto found = std::ranges::find(alts, uid, [](const auto& pilot) { return pilot->ship; });
    return found == alts.end() ? nullptr : found->get();
}

std::string Fleet::flown_by(int uid) const {
    const AltRecord* pilot = pilot_of(uid);
    return pilot ? pilot_name(*pilot) : "";
}

std::optional<Fleet::Whereabouts> Fleet::flown_at(int uid) const {
    const AltRecord* pilot = pilot_of(uid);
    if (!pilot) return std::nullopt;
    return Whereabouts{pilot->system, pilot->docked ? pilot->station : ""};
}

static bool flies(const FleetShip* ship) { return ok(ship) && !ship->dead; }

FleetShip* Fleet::ship_of(int id) const {
    for (FleetShip* ship : live)
        if (flies(ship) && ship->pilot_id == id) return ship;
    return nullptr;
}

bool Fleet::any_live() const { return std::ranges::any_of(live, flies); }

bool Fleet::is_alt(const Ship& ship) const { return ship.as<FleetShip>(); }

std::vector<Ship*> Fleet::fleet_ships() const {
    std::vector<Ship*> ships;
    if (!game.docked && ok(game.player)) ships.push_back(game.player);
    for (FleetShip* ship : live)
        if (flies(ship)) ships.push_back(ship);
    return ships;
}

Ship* Fleet::nearest_live(const Ship& from, double range) const {
    return nearest(from, range, live, [](const FleetShip* ship) { return flies(ship) && !ship->is_warping(); });
}

Ship* Fleet::leader() const {
    const bool flown = !game.docked && !game.busy() && ok(game.player) && !game.player->dead;
    return flown ? game.player.get() : nullptr;
}

double Fleet::cargo_cap(const AltRecord& pilot) const {
    const OwnedShip* ship = game.find_ship(pilot.ship);
    return ship ? GameData::cargo_hold(ship->type, ship->fitting) : 0;
}

double Fleet::cargo_used(const AltRecord& pilot) const {
    return SpaceGame::volume_of(pilot.cargo_ore) + SpaceGame::volume_of(pilot.cargo_items);
}

// ---- orders

void Fleet::set_mode(int id, FleetMode mode) {
    if (mode == FleetMode::NONE) return;
    if (AltRecord* pilot = find(id)) {
        pilot->mode = mode;
        note(strf("%s: %s", pilot_name(*pilot), MODES[mode].tip));
    } else if (id == active_id) {
        active_mode = mode;
    } else {
        return;
    }
    changed();
    game.save_game();
}

void Fleet::set_focus(int id, FleetFocus focus) {
    if (focus == FleetFocus::NONE) return;
    if (AltRecord* pilot = find(id)) {
        pilot->focus = focus;
        if (FleetShip* ship = ship_of(id)) ship->refocus();
        note(strf("%s focus: %s", pilot_name(*pilot), FOCUS[focus].tip));
    } else if (id == active_id) {
        active_focus = focus;
    } else {
        return;
    }
    changed();
    game.save_game();
}

void Fleet::order_all(FleetMode mode) {
    if (mode == FleetMode::NONE) return;
    for (const auto& pilot : alts)
        if (ship_of(pilot->id)) pilot->mode = mode;
    note(strf("Fleet: %s", MODES[mode].label));
    changed();
    game.save_game();
}

} // namespace kt
