/*
 * Keeps the roster, finds pilots and their ships by id or uid, and hands out orders. The flown
 * pilot lives in game.pilot and the rest in `others`, so lookups by id first search `others` and
 * then fall back. `live` can hold ships that are dead or gone, which is why its readers here
 * filter with flies(). update() watches the player's docked state and takes the followers in or
 * out when it changes. The order setters write to the Pilot, which FleetShip reads when it next
 * thinks, then emit changed() and save.
 */
#include "game/fleet/fleet.h"

#include "engine/base/text.h"
#include "game/fleet/fleet_orders.h"
#include "game/fleet/fleet_ship.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/ships.h"
#include "game/stores.h"
#include "game/travel.h"
#include "sim/nearest.h"
#include "sim/ship.h"

// The roster, where its ships are, and its orders.
namespace kt {

Fleet::Fleet(SpaceGame& game) : Manager(game) { set_updating(); }

Fleet::~Fleet() = default;

void Fleet::update(double) {
    if (!game.player) return;
    // exchange() stores the new state and returns the old one, so the branch runs once per docking
    // or undocking, not on every frame.
    if (std::exchange(_was_docked, game.is_docked()) != game.is_docked()) {
        if (!game.is_docked())
            _undock_followers();
        else if (ok(game.travel.docked_at))
            _dock_followers(*game.travel.docked_at);
    }
    if (game.is_docked()) _dock_name = game.pilot.station;
}

void Fleet::note(std::string_view text, const Color& color) { game.msg(text, color); }

// ---- the roster

std::vector<int> Fleet::roster() const {
    std::vector<int> ids{game.pilot.id};
    for (const auto& pilot : others) ids.push_back(pilot->id);
    std::ranges::sort(ids);
    return ids;
}

// With ids 2, 5 and 9, id 5 gives 2. An id that nobody has gives the count plus one, here 4.
int Fleet::number_of(int id) const {
    const std::vector<int> ids = roster();
    return static_cast<int>(std::ranges::find(ids, id) - ids.begin()) + 1;
}

Pilot* Fleet::find(int id) const {
    const auto found = std::ranges::find(others, id, [](const auto& pilot) { return pilot->id; });
    return found == others.end() ? nullptr : found->get();
}

Pilot& Fleet::pilot(int id) const {
    Pilot* other = find(id);
    return other ? *other : game.pilot;
}

std::string Fleet::pilot_name(const Pilot& pilot) { return pilot.who.name.empty() ? "Pilot" : pilot.who.name; }

std::string Fleet::name_of(int id) const { return pilot_name(pilot(id)); }

// ---- their ships

Pilot* Fleet::pilot_of(int uid) const {
    const auto found = std::ranges::find(others, uid, [](const auto& pilot) { return pilot->ship; });
    return found == others.end() ? nullptr : found->get();
}

std::string Fleet::flown_by(int uid) const {
    const Pilot* pilot = pilot_of(uid);
    return pilot ? pilot_name(*pilot) : "";
}

OwnedShip& Fleet::ship(const Pilot& pilot) const { return *game.ships.find(pilot.ship); }

static bool flies(const FleetShip* ship) { return ok(ship) && !ship->dead; }

FleetShip* Fleet::ship_of(int id) const {
    for (FleetShip* ship : live)
        if (flies(ship) && ship->pilot_id == id) return ship;
    return nullptr;
}

bool Fleet::any_in_space() const { return std::ranges::any_of(live, flies); }

bool Fleet::is_fleet_ship(const Ship& ship) const { return ship.as<FleetShip>(); }

std::vector<Ship*> Fleet::fleet_ships() const {
    std::vector<Ship*> ships;
    if (!game.is_docked() && ok(game.player)) ships.push_back(game.player);
    for (FleetShip* ship : live)
        if (flies(ship)) ships.push_back(ship);
    return ships;
}

Ship* Fleet::nearest_live(const Ship& from, double range) const {
    return nearest(from, range, live, [](const FleetShip* ship) { return flies(ship) && !ship->is_warping(); });
}

Ship* Fleet::leader() const {
    // While this is null, FleetShip::_think() skips following, and a ship with nothing to fight or
    // mine ends its orbit.
    const bool flown = !in_raid && !game.is_docked() && !game.busy() && ok(game.player) && !game.player->dead;
    return flown ? game.player.get() : nullptr;
}

double Fleet::cargo_cap(const Pilot& pilot) const {
    return GameData::cargo_hold(ship(pilot).type, ship(pilot).fitting);
}

double Fleet::cargo_used(const Pilot& pilot) const {
    return volume_of(ship(pilot).cargo_ore) + volume_of(ship(pilot).cargo_items);
}

// ---- orders

// It also replaces the one that waits for the end of a raid.
static void give_order(Pilot& pilot, FleetMode mode) {
    pilot.mode = mode;
    // A stored NONE stays NONE. Any other stored order is overwritten, or the end of the raid
    // would bring the older one back.
    if (auto& before = pilot.before_raid; before && before->order != FleetMode::NONE) before->order = mode;
}

void Fleet::set_mode(int id, FleetMode mode) {
    Pilot& ordered = pilot(id);
    // pilot() answers an unknown id with the flown pilot. Comparing the ids keeps a stale id from
    // changing that pilot's orders.
    if (mode == FleetMode::NONE || ordered.id != id) return;
    give_order(ordered, mode);
    if (id != game.pilot.id) note(strf("%s: %s", pilot_name(ordered), MODES[mode].tip));
    changed();
    game.save();
}

void Fleet::set_focus(int id, FleetFocus focus) {
    Pilot& ordered = pilot(id);
    if (focus == FleetFocus::NONE || ordered.id != id) return;
    ordered.focus = focus;
    if (FleetShip* ship = ship_of(id)) ship->refocus();
    if (id != game.pilot.id) note(strf("%s focus: %s", pilot_name(ordered), FOCUS[focus].tip));
    changed();
    game.save();
}

void Fleet::order_all(FleetMode mode) {
    if (mode == FleetMode::NONE) return;
    for (const auto& pilot : others)
        if (ship_of(pilot->id)) give_order(*pilot, mode);
    note(strf("Fleet: %s", MODES[mode].label));
    changed();
    game.save();
}

} // namespace kt
