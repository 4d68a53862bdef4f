/*
 * Turns the player's wishes into orders for single drones. A command first checks that the player
 * may give it, then what it is aimed at and how far away that is, and finally passes it to those
 * drones whose role suits it; the number that took it picks the message. Commands without a list
 * mean all drones and, except for mining, the flight as well. In the aggressive mode, update looks
 * for attackers once a second and sends idle fighters at the nearest.
 */
#include "engine/base/counted.h"
#include "engine/base/text.h"
#include "game/core/ship_record.h"
#include "game/fleet/drone.h"
#include "game/fleet/drones.h"
#include "game/fleet/fleet_msg.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/ship_orders.h"
#include "game/star_system.h"
#include "sim/asteroid.h"

// What the player orders drones to do. The flight hears it first, and drones stay silent where it has spoken.
namespace kt {

static constexpr double LOOK_GAP = 1; // seconds between two looks of idle drones in the aggressive mode

// The same two roles that Drone::_think lets fight. A repair drone with this order would fall back
// to idle in its next frame.
static bool fights(const Drone& drone) { return drone.role() == DroneRole::COMBAT || drone.role() == DroneRole::EWAR; }

// Those of the list that can do it get the order. Returns how many.
template <class Test>
static int order(const Drones::List& drones, DroneOrder order, SpaceObject* target, const Test& able) {
    int count = 0;
    for (const auto& drone : drones) {
        // A list held by an open menu may contain drones that have died since.
        if (!ok(drone) || !able(*drone)) continue;
        drone->command(order, target);
        ++count;
    }
    return count;
}

static bool anyone(const Drone&) { return true; }

// ---- out

ItemCounts Drones::launch_plan(const ItemCounts& bay, double bandwidth, long long most) {
    // Rank of each role in the launch, lowest first.
    static constexpr ByEnum<DroneRole, int> TURN{{0, 3, 1, 2}};
    std::vector<const DroneDef*> drones;
    for (const auto& [id, count] : bay) drones.push_back(&GameData::DRONES[id]);
    // The negated bandwidth puts the largest of a role first; equals stay in the order of the bay.
    std::ranges::stable_sort(drones, {},
                             [](const DroneDef* drone) { return std::pair(TURN[drone->role], -drone->bandwidth); });
    ItemCounts plan;
    for (const DroneDef* drone : drones) {
        // Takes as many as fit, kind by kind. For 50 Mbit, 5 drones and a bay of one 25, four 10s
        // and three 5s of one role, it takes one, two and one. The small addition keeps a quotient
        // just below a whole number from losing a drone.
        const long long fit = to_int64(bandwidth / drone->bandwidth + 0.001);
        const long long count = std::min({fit, most, bay.get(drone->id)});
        if (count <= 0) continue;
        plan[drone->id] = count;
        bandwidth -= static_cast<double>(count) * drone->bandwidth;
        most -= count;
    }
    return plan;
}

void Drones::launch_all() {
    if (!game.can_command()) return;
    const int frigates = game.flights->launch_all(true);
    // Without bay drones, the text about the bay is for hulls that have no flight either.
    // Otherwise, if no frigate went out, the flight is asked once more and the matter left to it.
    if (game.flown().drones.empty()) {
        if (game.flights->slots() == 0)
            game.msg(bay_capacity() > 0 ? "Your drone bay is empty. Load drones while docked (Fitting or Inventory)."
                                        : strf("Your %s has no drone bay.", GameData::item_name(game.flown().type)),
                     MsgColor::WARNING);
        else if (frigates == 0)
            game.flights->launch_all();
        return;
    }
    if (game.player->is_warping()) return game.msg("Cannot launch drones while in warp", MsgColor::WARNING);

    long long launched = 0;
    // The limits count what is already out, so the plan fills just the rest. A negative rest
    // yields an empty plan.
    const double free = bandwidth_max() - bandwidth_used();
    // The plan is a table of its own, so launch() can take from the bay while this loop runs.
    for (const auto& [id, count] : launch_plan(game.flown().drones, free, max_out() - std::ssize(live())))
        launched += launch(id, count, true);
    if (launched > 0)
        game.msg(strf("Launched %s", counted(launched, "drone")), FleetColor::NOTICE);
    else if (std::ssize(live()) >= max_out())
        game.msg(strf("You already control the maximum of %s", counted(max_out(), "drone")), MsgColor::WARNING);
    else
        game.msg(strf("Not enough drone bandwidth for anything in your bay (%d of %d Mbit used)",
                      std::round(bandwidth_used()), std::round(bandwidth_max())),
                 MsgColor::WARNING);
}

// ---- home, and to the ship's side

void Drones::recall() {
    game.flights->recall();
    recall(live());
}

void Drones::recall(const List& only) {
    // A returning drone needs no target: it flies to its owner. Any role can obey, hence `anyone`.
    const int count = order(only, DroneOrder::RETURN, nullptr, anyone);
    if (count > 0) game.msg(strf("%s returning to the drone bay", counted(count, "drone")), FleetColor::NOTICE);
    changed();
}

void Drones::idle() {
    game.flights->idle();
    idle(live());
}

void Drones::idle(const List& only) {
    // Unlike a recall, this passes without a message.
    order(only, DroneOrder::IDLE, nullptr, anyone);
    changed();
}

// ---- to fight and to mine

SpaceObject* Drones::order_target() const {
    if (ok(game.player) && ok(game.player->active_target)) return game.player->active_target;
    return ok(game.ship_orders.selected) ? game.ship_orders.selected.get() : nullptr;
}

Ship* Drones::attackable(SpaceObject* object) const { return Drone::attackable(game.player, object); }

// Miners who are attacked lock and select the pirate, but still aim at the rock.
Ship* Drones::enemy_meant() const {
    if (Ship* ship = attackable(order_target())) return ship;
    return ok(game.player) && game.player->is_locked(game.ship_orders.selected) ? attackable(game.ship_orders.selected)
                                                                                : nullptr;
}

void Drones::smart_order() {
    if (!game.can_command()) return;
    if (live().empty() && game.flights->live().empty())
        return game.msg("No drones in space. Launch some first {@drones_launch}.", MsgColor::WARNING);
    SpaceObject* target = order_target();
    // A rock under the sights means mining, unless combat drones are out and there is an enemy to
    // fight. Electronic warfare drones alone don't outweigh the rock.
    if (target && target->as<Asteroid>() && !(has_kind(DroneRole::COMBAT) && enemy_meant()))
        mine(target);
    else
        engage(enemy_meant());
}

Refusal Drones::engage_refusal(SpaceObject* target) const {
    return attackable(target) ? "" : "Lock and select a hostile ship for your drones to engage";
}

Refusal Drones::mine_refusal(const SpaceObject* rock) {
    return ok(rock) && rock->as<Asteroid>() ? "" : "Select an asteroid for your mining drones";
}

void Drones::engage(SpaceObject* target) { _engage(target, nullptr); }
void Drones::engage(SpaceObject* target, const List& only) { _engage(target, &only); }
void Drones::mine(SpaceObject* rock) { _mine(rock, nullptr); }
void Drones::mine(SpaceObject* rock, const List& only) { _mine(rock, &only); }

void Drones::_engage(SpaceObject* target, const List* only) {
    if (!game.can_command()) return;
    if (game.refused(engage_refusal(target))) return;
    Ship* ship = attackable(target);
    // A list leaves the flight out. The flight gets its order before the distance is checked, as
    // the range below binds the drones alone.
    const int frigates = only ? 0 : game.flights->engage(ship);
    if (distance(game.player->position(), ship->position()) > control_range()) {
        // Silent when frigates are on their way or when no drone is out that the range could hold
        // back.
        if (frigates == 0 && !live().empty())
            game.msg(strf("%s is beyond your drone control range (%s)", ship->display_name,
                          GameData::fmt_dist(control_range())),
                     MsgColor::WARNING);
        return;
    }
    // Chosen drones that can't fight are passed over without a word, as long as one of them can.
    if (order(only ? *only : live(), DroneOrder::ENGAGE, ship, fights) > 0)
        game.msg(strf("Drones engaging %s", ship->display_name), FleetColor::ATTACK);
    else if (frigates == 0)
        game.msg(only ? "Those drones can't fight" : "No combat drones in space. Launch some first {@drones_launch}.",
                 MsgColor::WARNING);
    changed();
}

void Drones::_mine(SpaceObject* object, const List* only) {
    if (!game.can_command()) return;
    if (game.refused(mine_refusal(object))) return;
    const auto* rock = object->as<Asteroid>();
    // Measured from centre to centre, starting at the player's ship and not at the drones.
    if (distance(game.player->position(), rock->position()) > control_range())
        return game.msg(
            strf("That asteroid is beyond your drone control range (%s)", GameData::fmt_dist(control_range())),
            MsgColor::WARNING);
    const auto mines = [](const Drone& drone) { return drone.role() == DroneRole::MINING; };
    if (order(only ? *only : live(), DroneOrder::MINE, object, mines) > 0)
        game.msg(strf("Mining drones heading to the %s asteroid", rock->ore), FleetColor::MINING);
    else
        game.msg("No mining drones in space. Launch some first {@drones_launch}.", MsgColor::WARNING);
    changed();
}

// ---- the aggressive mode

void Drones::update(double delta) {
    // The countdown stands still meanwhile. It starts at 0, so the first look comes in the first
    // frame with the mode on.
    if (!aggressive || game.is_docked() || !ok(game.player)) return;
    _aggr_acc -= delta;
    if (_aggr_acc > 0) return;
    _aggr_acc = LOOK_GAP;
    _auto_defend();
}

Ship* Drones::attacker(double range) const {
    Ship* nearest = nullptr;
    for (SpaceObject* object : game.star_system.objects()) {
        Ship* ship = object->as_ship();
        // Being hostile isn't enough: the ship has to aim at the player right now.
        if (!ship || ship->active_target != game.player || !attackable(ship)) continue;
        const double away = distance(ship->position(), game.player->position());
        if (away >= range) continue;
        nearest = ship;
        // Each find narrows the search. With a range of 100 and ships at 80, 60 and 70, the first
        // two are taken in turn and the third is skipped.
        range = away;
    }
    return nearest;
}

void Drones::_auto_defend() {
    const auto waits = [](const Drone& drone) { return drone.order == DroneOrder::IDLE && fights(drone); };
    // Spares the walk through all objects of the system when no fighter is idle.
    if (std::ranges::none_of(live(), [&](const auto& drone) { return waits(*drone); })) return;
    // The same test picks who goes, so drones that are busy with an order of the player aren't
    // pulled away from it.
    if (Ship* ship = attacker(control_range())) order(live(), DroneOrder::ENGAGE, ship, waits);
}

} // namespace kt
