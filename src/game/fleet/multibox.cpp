/*
 * Keeps the fleet's roster, tells which pilot flies which ship and where, and takes orders for
 * their mode and focus. The active pilot has no record among the alts: lookups by id try the alts
 * first and then fall back to active_id and its own fields. Records exist for docked pilots too,
 * while `live` holds ships in space, so ship_of may be null for a pilot that find returns. update
 * watches the player dock and undock and has the followers do the same.
 */
#include "game/fleet/multibox.h"

#include "engine/base/text.h"
#include "game/core/game.h"
#include "game/fleet/alt_record.h"
#include "game/fleet/alt_ship.h"
#include "sim/nearest.h"
#include "sim/ship.h"

// The roster, where its ships are, and its orders.
namespace kt {

Multibox::Multibox(SpaceGame& game) : Manager(game), active_mode(FleetMode::FOLLOW), active_focus(FleetFocus::LEADER) {
    set_updating();
}

Multibox::~Multibox() = default;

void Multibox::update(double) {
    if (!game.player) return;
    // The exchange stores the new state and gives back the old one, so each change is acted on in
    // one frame only. From false to true the followers dock, from true to false they undock.
    if (std::exchange(_was_docked, game.docked) != game.docked) {
        if (!game.docked)
            _undock_followers();
        else if (ok(game.docked_station))
            _dock_followers(*game.docked_station);
    }
    // Left alone in space, so after undocking it still names the station that was left.
    if (game.docked) _dock_name = game.docked_station_name;
}

void Multibox::note(std::string_view text, const Color& color) { game.msg(text, color); }

// ---- the roster

std::vector<int> Multibox::roster() const {
    // Sorted by id, so a pilot's place doesn't depend on who is active.
    std::vector<int> ids{active_id};
    for (const auto& pilot : alts) ids.push_back(pilot->id);
    std::ranges::sort(ids);
    return ids;
}

// Counts from 1: with ids 2, 5 and 9, pilot 5 is number 2. An id that isn't in the roster gets one
// more than its size, here 4.
int Multibox::number_of(int id) const {
    const std::vector<int> ids = roster();
    return static_cast<int>(std::ranges::find(ids, id) - ids.begin()) + 1;
}

// Null for the active pilot as well as for unknown ids; set_mode and set_focus tell the two apart
// by active_id.
AltRecord* Multibox::find(int id) const {
    const auto found = std::ranges::find(alts, id, [](const auto& pilot) { return pilot->id; });
    return found == alts.end() ? nullptr : found->get();
}

static std::string named(const PilotRecord& pilot) { return pilot.name.empty() ? "Pilot" : pilot.name; }

std::string Multibox::pilot_name(const AltRecord& pilot) { return named(pilot.pilot); }

// Any id without an alt's record gives the active pilot's name, even an unknown one.
std::string Multibox::name_of(int id) const {
    const AltRecord* pilot = find(id);
    return named(pilot ? pilot->pilot : game.pilot);
}

// ---- their ships

AltRecord* Multibox::pilot_of(int uid) const {
    // Looks through the alts alone: the ship that the active pilot flies gives null here, and so
    // an empty text from flown_by.
    const auto found = std::ranges::find(alts, uid, [](const auto& pilot) { return pilot->ship; });
    return found == alts.end() ? nullptr : found->get();
}

std::string Multibox::flown_by(int uid) const {
    const AltRecord* pilot = pilot_of(uid);
    return pilot ? pilot_name(*pilot) : "";
}

// No value means that no alt flies the ship. An empty station means that its pilot is in space.
std::optional<Multibox::Whereabouts> Multibox::flown_at(int uid) const {
    const AltRecord* pilot = pilot_of(uid);
    if (!pilot) return std::nullopt;
    return Whereabouts{pilot->system, pilot->docked ? pilot->station : ""};
}

// The common test for entries of `live`, which may hold ships that are gone or dead.
static bool flies(const AltShip* ship) { return ok(ship) && !ship->dead; }

AltShip* Multibox::ship_of(int id) const {
    for (AltShip* ship : live)
        if (flies(ship) && ship->pilot_id == id) return ship;
    return nullptr;
}

bool Multibox::any_live() const { return std::ranges::any_of(live, flies); }

bool Multibox::is_alt(const Ship& ship) const { return ship.as<AltShip>(); }

std::vector<Ship*> Multibox::fleet_ships() const {
    std::vector<Ship*> ships;
    if (!game.docked && ok(game.player)) ships.push_back(game.player);
    for (AltShip* ship : live)
        if (flies(ship)) ships.push_back(ship);
    return ships;
}

// Ships in warp are passed over, even when they are nearest.
Ship* Multibox::nearest_live(const Ship& from, double range) const {
    return nearest(from, range, live, [](const AltShip* ship) { return flies(ship) && !ship->is_warping(); });
}

// Null while the player is docked, busy or dead, so callers must be ready to have no leader.
Ship* Multibox::leader() const {
    const bool flown = !game.docked && !game.busy() && ok(game.player) && !game.player->dead;
    return flown ? game.player.get() : nullptr;
}

double Multibox::cargo_cap(const AltRecord& pilot) const {
    const ShipInstance* ship = game.find_ship(pilot.ship);
    return ship ? GameData::cargo_hold(ship->type, ship->fitting) : 0;
}

double Multibox::cargo_used(const AltRecord& pilot) const {
    return SpaceGame::volume_of(pilot.cargo_ore) + SpaceGame::volume_of(pilot.cargo_items);
}

// ---- orders

void Multibox::set_mode(int id, FleetMode mode) {
    // NONE isn't an order and changes nothing. An alt's new mode is announced, the active pilot's
    // is kept silently, and an unknown id returns before anything is saved.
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

void Multibox::set_focus(int id, FleetFocus focus) {
    if (focus == FleetFocus::NONE) return;
    if (AltRecord* pilot = find(id)) {
        pilot->focus = focus;
        // A ship already in space has to be told to choose anew; a docked pilot just has the focus
        // in the record.
        if (AltShip* ship = ship_of(id)) ship->refocus();
        note(strf("%s focus: %s", pilot_name(*pilot), FOCUS[focus].tip));
    } else if (id == active_id) {
        active_focus = focus;
    } else {
        return;
    }
    changed();
    game.save_game();
}

void Multibox::order_all(FleetMode mode) {
    if (mode == FleetMode::NONE) return;
    // Only pilots with a ship in space take the order. Docked ones keep their mode, and so does
    // the active pilot.
    for (const auto& pilot : alts)
        if (ship_of(pilot->id)) pilot->mode = mode;
    note(strf("Fleet: %s", MODES[mode].label));
    changed();
    game.save_game();
}

} // namespace kt
