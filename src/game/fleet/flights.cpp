/*
 * Launches the flown carrier's frigates, passes orders to them and books them in again. `_out`
 * holds the bodies in space, while the hangar entry of a launched frigate stays where it is and is
 * tied to the body by its slot. A landing or a scoop writes the damage into that entry, and
 * destruction empties it. The aggressive mode and the choice of targets are shared with the
 * drones, which are also told of changes here.
 */
#include "game/fleet/flights.h"

#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/core/ship_record.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet_msg.h"
#include "game/fleet/flight_frigate.h"
#include "game/game.h"
#include "game/pilot.h"
#include "game/star_system.h"
#include "sim/ship.h"

// The frigates in space: off the deck, into the fight and home again.
namespace kt {

static constexpr double LOOK_GAP = 1; // seconds between two looks of idle frigates in the aggressive mode

Flights::Flights(SpaceGame& game) : Manager(game) { set_updating(); }
Flights::~Flights() = default;

const Flights::List& Flights::live() const {
    // Frigates that are gone are dropped at each call, so callers get a current list. It is `_out`
    // itself, not a copy: whoever empties or filters it has to copy it first.
    std::erase_if(_out, [](const auto& frigate) { return !ok(frigate); });
    return _out;
}

FlightFrigate* Flights::frigate_of(int slot) const {
    for (const auto& frigate : live())
        if (frigate->slot == slot) return frigate;
    // Null says only that nothing from this slot is in space; the slot may be empty or its frigate
    // still aboard.
    return nullptr;
}

double Flights::control_range() const { return GameData::flight_range(game.flown().type); }

// ---- off the deck

bool Flights::launch(int slot, bool quiet) {
    // Comes first, as the lines below use the player's ship without a check.
    if (!game.can_command()) return false;
    if (game.player->is_warping()) {
        if (!quiet) game.msg("Cannot launch the flight while in warp", MsgColor::WARNING);
        return false;
    }
    // An entry stays in the hangar after the launch, so without the second check a slot could
    // launch its frigate twice.
    if (!entry(slot) || frigate_of(slot)) return false;
    fit_of(slot);
    Ship& carrier = *game.player;
    auto& frigate = game.star_system.world.add<FlightFrigate>(*this);
    frigate.setup_frigate(*entry(slot), carrier, slot);
    const Vec3 away = dice().flat_direction(0.3);
    // Leaves a gap of 8 between the surfaces: a carrier of radius 100 and a frigate of radius 10
    // start 118 apart.
    frigate.set_position(carrier.position() + away * (carrier.radius + frigate.radius + 8));
    frigate.set_orientation(look_along(away));
    // Starts with the carrier's own velocity, or a moving carrier would leave it behind or run
    // into it.
    frigate.velocity = carrier.velocity + away * 15.0;
    _out.emplace_back(frigate);
    if (!quiet) game.msg(strf("Launched %s", frigate.display_name), FleetColor::NOTICE);
    if (Ship::combat_log) Ship::combat_log->note(strf("LAUNCH  %s (flight)", frigate.display_name));
    game.drones->changed();
    return true;
}

int Flights::launch_all(bool quiet) {
    if (slots() == 0 || !game.can_command()) return 0;
    // Checked here as well, because the launches below are quiet and the reason would go untold.
    if (game.player->is_warping()) {
        if (!quiet) game.msg("Cannot launch the flight while in warp", MsgColor::WARNING);
        return 0;
    }
    int launched = 0;
    // Slots that are empty or already out return false and add 0, so the sum counts real launches.
    for (int slot = 0; slot < std::ssize(hangar()); ++slot) launched += launch(slot, true);
    // A success is told even when `quiet` is set; that only silences the reasons for launching
    // nothing.
    if (launched > 0)
        game.msg(strf("Flight launched: %s", counted(launched, "frigate")), FleetColor::NOTICE);
    else if (!quiet)
        game.msg(live().empty()
                     ? "Your flight hangar is empty. Load frigates while docked (Fitting window, flight bar)."
                     : "Your flight is already out",
                 MsgColor::WARNING);
    return launched;
}

// ---- orders

static int order(const Flights::List& frigates, DroneOrder order, SpaceObject* target = nullptr) {
    int count = 0;
    for (const auto& frigate : frigates) {
        // A list handed in by a caller may be older than the last clean-up in `live`, so gone
        // frigates are skipped and not counted.
        if (!ok(frigate)) continue;
        frigate->command(order, target);
        ++count;
    }
    return count;
}

void Flights::recall() { recall(live()); }

void Flights::recall(const List& only) {
    const int count = order(only, DroneOrder::RETURN);
    if (count > 0)
        game.msg(strf("%s returning to the flight deck", counted(count, "flight frigate")), FleetColor::NOTICE);
    game.drones->changed();
}

void Flights::idle() { idle(live()); }

void Flights::idle(const List& only) {
    order(only, DroneOrder::IDLE);
    game.drones->changed();
}

Refusal Flights::engage_refusal(SpaceObject* target) const {
    return game.drones->attackable(target) ? "" : "Lock and select a hostile ship for your flight to attack";
}

int Flights::engage(SpaceObject* target) { return engage(target, live()); }

int Flights::engage(SpaceObject* target, const List& only) {
    // A list with nobody left in it ends here, before a refusal or a range warning is shown for
    // it.
    if (!game.can_command() || std::ranges::none_of(only, [](const auto& frigate) { return ok(frigate); })) return 0;
    if (game.refused(engage_refusal(target))) return 0;
    // Not null here: the refusal above has tested the same target in the same way.
    Ship* enemy = game.drones->attackable(target);
    // Measured from the carrier, not from the frigates, so one that is already close to the enemy
    // can't be sent at it either.
    if (distance(game.player->position(), enemy->position()) > control_range()) {
        game.msg(
            strf("%s is beyond flight control range (%s)", enemy->display_name, GameData::fmt_dist(control_range())),
            MsgColor::WARNING);
        return 0;
    }
    const int count = order(only, DroneOrder::ENGAGE, enemy);
    game.msg(strf("Flight attacking %s", enemy->display_name), FleetColor::ATTACK);
    game.drones->changed();
    return count;
}

void Flights::update(double delta) {
    // The countdown rests while the mode is off or the player is docked.
    if (!game.drones->aggressive || game.is_docked() || !ok(game.player)) return;
    _acc -= delta;
    if (_acc > 0) return;
    // Set anew rather than added to, so a long frame leads to one look, not to several in a row.
    _acc = LOOK_GAP;
    _auto_defend();
}

void Flights::_auto_defend() {
    // A copy, since the filter below would otherwise throw busy frigates out of `_out`. Those that
    // fight or return keep their orders.
    List idle = live();
    std::erase_if(idle, [](const auto& frigate) { return frigate->order != DroneOrder::IDLE; });
    if (idle.empty()) return;
    // Gives the order directly, without the message that `engage` shows, as this may happen every
    // second.
    if (Ship* attacker = game.drones->attacker(control_range())) order(idle, DroneOrder::ENGAGE, attacker);
}

// ---- and home

void Flights::_store_damage(const FlightFrigate& frigate) {
    ShipRecord& entry = hangar()[frigate.slot];
    // A share of 0.999 or more is noted as no damage, so rounding doesn't leave a frigate damaged
    // for good: 0.9995 becomes empty, 0.6 stays 0.6. Shield and cap aren't noted.
    const auto damaged = [](double share) { return share < 0.999 ? std::optional(clamp01(share)) : std::nullopt; };
    const ShipShares left = ShipShares::of(frigate);
    entry.armor = damaged(left.armor);
    entry.hull = damaged(left.hull);
}

void Flights::scoop_all(std::string_view reason) {
    // Copied before `_out` is cleared, because the loop still needs the bodies. With the list
    // empty, a late `on_docked` or `on_lost` for one of them does nothing.
    const List taken = live();
    if (taken.empty()) return;
    _out.clear();
    for (const auto& frigate : taken) {
        _store_damage(*frigate);
        frigate->remove_quietly();
    }
    // An empty reason brings them in without a message.
    if (!reason.empty())
        game.msg(strf("%s back aboard (%s)", counted(std::ssize(taken), "flight frigate"), reason), FleetColor::NOTICE);
    game.drones->changed();
}

void Flights::lose_all() {
    // No damage is noted and no hangar entry is touched here; only the bodies go.
    for (const auto& frigate : live()) frigate->remove_quietly();
    _out.clear();
}

void Flights::on_docked(FlightFrigate& frigate) {
    // Whoever is no longer listed has been booked in already, so damage and message come once.
    if (std::erase(_out, &frigate) == 0) return;
    _store_damage(frigate);
    game.msg(strf("%s landed on the flight deck", frigate.display_name), FleetColor::NOTICE);
    game.drones->changed();
}

void Flights::on_lost(FlightFrigate& frigate, bool destroyed) {
    if (std::erase(_out, &frigate) == 0) return;
    if (destroyed) {
        // Only destruction empties the slot. A frigate that was merely cut off keeps its entry,
        // with the damage noted before its launch.
        hangar()[frigate.slot] = {};
        game.msg(strf("Your flight frigate %s was destroyed", frigate.display_name), FleetColor::LOSS);
    }
    game.drones->changed();
}

} // namespace kt
