/*
 * Owns the parts of a running game and takes it from its making to each frame's update. The
 * constructor makes the parts, ready adds the managers, and _begin reads the save or sets up a new
 * game, enters the system and puts the ship in its place. Changes are reported through
 * station_changed, goods_changed and save. While an action is claimed these only set flags, and
 * _end_action does the work once, when the last claim ends.
 */
#include "game/game.h"

#include <nlohmann/json.hpp>

#include "engine/app.h"
#include "engine/base/clock.h"
#include "game/account.h"
#include "game/charges.h"
#include "game/core/camera_rig.h"
#include "game/core/characters.h"
#include "game/core/jump_drive.h"
#include "game/core/pilot_creator.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet.h"
#include "game/fleet/flights.h"
#include "game/industry.h"
#include "game/licenses.h"
#include "game/missions/missions.h"
#include "game/ore_prices.h"
#include "game/people/capsuleers.h"
#include "game/pilot.h"
#include "game/pirates.h"
#include "game/raids/raids.h"
#include "game/save_file.h"
#include "game/ship_orders.h"
#include "game/ships.h"
#include "game/sim_link.h"
#include "game/sites/places.h"
#include "game/sites/poi.h"
#include "game/sites/site_manager.h"
#include "game/star_system.h"
#include "game/stores.h"
#include "game/structures.h"
#include "game/trade.h"
#include "game/trade/order_market.h"
#include "game/trade/stock.h"
#include "game/travel.h"
#include "sim/ship.h"

namespace kt {

SpaceGame* SpaceGame::instance = nullptr;

// Members are made from top to bottom and destroyed in reverse. They are made before SpaceGame's
// own references to them are bound, so their constructors may keep `game` but mustn't reach other
// parts through it.
struct SpaceGame::Parts {
    SpaceGame& game;
    Account account{};
    Charges charges{game};
    ShipOrders ship_orders{game};
    Industry industry{game};
    Licenses licenses{game};
    Pilot pilot{};
    SaveFile save_file{game};
    Ships ships{game};
    Stores stores{game};
    Structures structures{game};
    OrePrices ore_prices{};
    StarSystem star_system{game};
    Pirates pirates{game};
    Trade trade{game};
    Travel travel{game};
    SimLink sim_link{game};
};

SpaceGame::SpaceGame()
    : _parts(std::make_unique<Parts>(*this)), pilot(_parts->pilot), ships(_parts->ships), stores(_parts->stores),
      account(_parts->account), licenses(_parts->licenses), charges(_parts->charges), structures(_parts->structures),
      industry(_parts->industry), ship_orders(_parts->ship_orders), travel(_parts->travel), trade(_parts->trade),
      star_system(_parts->star_system), pirates(_parts->pirates), ore_prices(_parts->ore_prices),
      save_file(_parts->save_file) {
    // There must be a flown ship from the start, as flown() dereferences what it finds without a
    // test.
    pilot.ship = ships.add_starter(pilot.base()).uid;
    instance = this;
    name = "SpaceGame";
    set_updating();
}

SpaceGame::~SpaceGame() {
    // If another game has taken over the pointer by now, it stays as it is.
    if (instance == this) instance = nullptr;
}

void SpaceGame::ready() {
    save_file.off = App::instance()->has_argument("--autotest"); // a tour never writes to a save that a player made
    const auto now = static_cast<uint64_t>(Clock::unix_time() * 1000);
    dice().seed(now);
    visual_dice().seed(now + 1); // or every new player is offered the same name
    tree()->node_left.connect(this, [this](Node& node) { star_system.on_node_left(node); });
    camera_rig = &add<CameraRig>();
    // The managers have to exist before `built` is announced and before _begin, which uses
    // capsuleers and fleet.
    _add_managers();
    events.built();

    // Set before _begin, which reads the save.
    save_file.character = Characters::active_id();
    const bool loaded = _begin();
    events.pilot_changed();
    events.begun(loaded);
}

bool SpaceGame::_begin() {
    // Holds back refreshes and saves until the whole start is done, so that no half-built state is
    // written.
    const ActionClaim claim(*this);
    const bool loaded = save_file.read();
    if (!loaded) _new_game();
    // Only when the save brought none, or there was no save.
    if (!capsuleers->initialized) capsuleers->generate();
    // The order matters: _place_at_start looks for stations in the system entered here and moves
    // the body made after it.
    star_system.enter(pilot.system);
    ships.make_body(); // whole: what was left of the last one is forgotten
    _place_at_start();
    travel.renew_route();
    fleet->start();
    if (!pilot.docked) _face_space();
    return loaded;
}

// As after undocking: with the station behind it.
void SpaceGame::_face_space() {
    const SpaceObject* station = star_system.first(ObjectKind::STATION);
    if (!station) return;
    // Points from the station to the ship. The height is dropped so that the ship looks level:
    // from a station at the origin to a ship at (30, 40, 0), it faces along (30, 0, 0).
    const Vec3 out = player->position() - station->position();
    player->set_orientation(look_along({out.x, 0, out.z}));
    camera_rig->stand_beside(out);
}

void SpaceGame::_add_managers() {
    sites = &add<SiteManager>(*this);
    capsuleers = &add<Capsuleers>(*this);
    flights = &add<Flights>(*this);
    drones = &add<Drones>(*this);
    missions = &add<Missions>(*this);
    poi = &add<Poi>(*this);
    order_market = &add<OrderMarket>(*this);
    stock = &add<Stock>(*this);
    fleet = &add<Fleet>(*this);
    raids = &add<Raids>(*this);
    jump = &add<JumpDrive>(*this);
}

// Everything else has its defaults: a game is made anew for each character.
void SpaceGame::_new_game() {
    stores.hangar() = PilotCreator::BASE_HANGAR;
    pilot.who = PilotCreator::default_pilot();
    const App& app = *App::instance();
    // Has the player create a pilot first. An automatic tour skips that unless --charcreate asks
    // for it.
    pilot_pending = !app.has_argument("--autotest") || app.has_argument("--charcreate");
}

void SpaceGame::_place_at_start() {
    // Tries the saved station, then the home station, then the first in the system, so a station
    // that is no longer there doesn't leave the pilot stranded.
    SpaceObject* place = star_system.find(pilot.station, ObjectKind::STATION);
    if (!place) place = star_system.find(pilot.home_station, ObjectKind::STATION);
    if (!place) place = star_system.first(ObjectKind::STATION);
    if (pilot.docked && place) {
        // Put back after stay_docked, so that docking again at the start doesn't change whether
        // the pilot is aboard.
        const bool was_aboard = ships.aboard;
        travel.stay_docked(*place);
        ships.aboard = was_aboard;
        return;
    }
    // Also reached by a docked pilot when the system has no station. A gate serves then, and
    // without one the ship stays where it is.
    travel.into_space();
    if (!place) place = star_system.first(ObjectKind::GATE);
    if (place) player->set_position(beside(*place));
}

bool SpaceGame::played() const {
    // Anything that differs from a fresh start counts as played, since begin_as then leaves out
    // _apply_origin, which replaces the account and clears the hangars.
    const bool owns_what_it_began_with = ships.count() == 1 && flown().fitting == PilotCreator::STARTER_FIT &&
                                         stores.hangar() == PilotCreator::BASE_HANGAR && flown().cargo_ore.empty() &&
                                         flown().cargo_items.empty();
    return !pilot.docked || !owns_what_it_began_with || !account.journal.empty() || !licenses.experience.empty();
}

void SpaceGame::_apply_origin(std::string_view id) {
    const Origin* found = PilotCreator::origin(id);
    // An unknown id gets the first origin, so the list mustn't be empty.
    const Origin& origin = found ? *found : PilotCreator::ORIGINS.front();
    account = Account(origin.credits);
    missions->standing[std::string(origin.region)] = PilotCreator::ORIGIN_STANDING;
    pilot.who.origin = origin.id;

    // Comes before the search for the station, which looks in the system that has been entered.
    if (origin.system != pilot.system) star_system.enter(origin.system);
    SpaceObject* station = star_system.find(origin.station, ObjectKind::STATION);
    if (!station) station = star_system.first(ObjectKind::STATION);
    // Cleared before the kit is added below, or the kit would go too.
    stores.hangars.clear();
    if (station) travel.dock(*station, false);
    // Adds the counts up, as both sets may hold the same item: 100 and 50 make 150.
    for (const ItemCounts& kit : {PilotCreator::BASE_HANGAR, origin.items})
        for (const auto& [item, count] : kit) stores.hangar()[item] += count;
}

void SpaceGame::begin_as(std::string_view name, const PilotLook& look, std::string_view origin) {
    // Applying an origin and changing the pilot both lead to saves; under the claim they become
    // one at the end.
    const ActionClaim claim(*this);
    pilot.who.born = to_int64(Clock::unix_time());
    pilot_pending = false;
    // Done before edit_pilot, so that those who hear of the new pilot find the origin already in
    // place.
    if (!played()) _apply_origin(origin);
    edit_pilot(name, look);
}

void SpaceGame::edit_pilot(std::string_view name, const PilotLook& look) {
    pilot.who.name = name;
    pilot.who.look = look;
    pilot_changed();
}

void SpaceGame::pilot_changed() {
    events.pilot_changed();
    capsuleers->local_changed();
    save();
}

// ---- each frame

void SpaceGame::update(double delta) {
    // These four run while docked too. What follows needs a ship under command, which is asked
    // again after the orders.
    star_system.update(delta);
    account.note_adjustment();
    industry.deliver_finished();
    save_file.update();

    if (can_command()) ship_orders.update();
    if (!can_command()) return; // it may have docked or jumped
    travel.update();
    structures.update(delta);
    pirates.update(delta);
}

void SpaceGame::station_changed() {
    // While an action runs the call is only noted. _end_action then goes through goods_changed,
    // which comes back here only if the pilot is docked.
    if (_actions > 0) {
        _refresh_due = true;
        return;
    }
    ships.note_damage();
    events.station_changed();
    save();
}

// ---- messages, and what several changes have in common

OwnedShip& SpaceGame::flown() const { return *ships.find(pilot.ship); }

bool SpaceGame::can_command() const { return ok(player) && !pilot.docked && !busy(); }

bool SpaceGame::is_docked() const { return pilot.docked; }

void SpaceGame::msg(std::string_view text, const Color& color) { events.said(text, color); }

Tween SpaceGame::cover(double opacity, double seconds) {
    // With nobody to draw the cover, a plain wait of the same length keeps the timing for whatever
    // follows the tween.
    return events.cover ? events.cover(opacity, seconds) : tween().wait(seconds);
}

// True means stop: the player has been told why, and callers can return at once.
bool SpaceGame::refused(const Refusal& no) {
    if (no) msg(no.text, no.kind == Refusal::OTHER ? MsgColor::WARNING : MsgColor::ERROR);
    return static_cast<bool>(no);
}

void SpaceGame::_end_action() {
    // Claims can be nested, and only the end of the outermost one does the work.
    if (--_actions > 0) return;
    if (!in_tree()) return; // closed in the middle of an action: half of it isn't saved
    // Both flags are cleared before the calls below, which now run at once and would otherwise
    // leave old requests for the next action.
    const bool refresh = std::exchange(_refresh_due, false), unsaved = std::exchange(_save_due, false);
    if (refresh) goods_changed();
    if (unsaved && !(refresh && pilot.docked)) save(); // else it has just been saved
}

void SpaceGame::goods_changed() {
    if (_actions > 0) {
        _refresh_due = true;
        return;
    }
    ships.note_damage();
    events.goods_changed();
    // In a station this also saves. In space nothing is written here, which is why save_goods asks
    // for a save as well.
    if (pilot.docked) station_changed();
}

void SpaceGame::save_goods() {
    // Joins the two requests into one write: docked, the refresh saves and the second request is
    // dropped; in space, only the second one writes.
    const ActionClaim claim(*this);
    goods_changed();
    save();
}

void SpaceGame::save() {
    if (_actions > 0)
        _save_due = true;
    else
        save_file.write();
}

} // namespace kt
