/*
 * Flies a carrier's frigate, which decides for itself at short intervals rather than in every
 * frame. The carrier's hull gives it factors for damage, toughness, speed and range, and the
 * overrides multiply these into the plain ship's values. Each thought turns the current order into
 * flying home, fighting or guarding. `Flights` is told of a landing or loss before the body goes,
 * since it still reads the slot, the name and the damage from it.
 */
#include "game/fleet/flight_frigate.h"

#include "engine/base/random.h"
#include "game/core/ship_record.h"
#include "game/fleet/flights.h"
#include "game/game.h"
#include "game/pilot.h"
#include "sim/helm.h"

namespace kt {

static constexpr double LANDING_RANGE = 40; // from the carrier's surface

// The random start keeps frigates that are made together from thinking in the same frame.
FlightFrigate::FlightFrigate(Flights& flights) : _flights(flights), _think_t(dice().range(0.1, 0.4)) {
    kind = ObjectKind::DRONE;
}

// ---- what the carrier lends it

void FlightFrigate::_borrow(HullRef hull, HullRef carrier) {
    _damage = GameData::hull_mult(carrier, Bonus::WING_DAMAGE);
    _toughness = GameData::hull_mult(carrier, Bonus::WING_HP);
    _speed = GameData::hull_mult(carrier, Bonus::WING_SPEED);
    // A ratio of classes: if the carrier's were 3 and the frigate's 1.5, its ranges would double.
    _range = GameData::weapon_range_class(carrier) / GameData::weapon_range_class(hull);
}

void FlightFrigate::configure(HullRef hull, const Fit& fit, HullRef carrier) {
    // Borrowed before the fit is set, because `_refit` and `module_stat` multiply by these
    // factors.
    _borrow(hull, carrier);
    stats = hull.get();
    ship_id = stats->id;
    display_name = stats->name;
    radius = stats->radius;
    set_fit(fit);
}

void FlightFrigate::setup_frigate(const ShipRecord& entry, Ship& carrier, int place) {
    owner_ship = carrier;
    slot = place;
    _borrow(entry.type, carrier.stats);
    setup(entry.type, carrier.faction, entry.fitting);
    kind = ObjectKind::DRONE;
    npc_drone_bay.clear();
    display_name = Flights::entry_label(entry);
    // Last, since the noted shares are taken of the full points that the setup works out.
    ShipShares::noted_in(entry).apply_to(*this);
}

void FlightFrigate::_refit() {
    Ship::_refit();
    // Current points and maximum grow alike, so the share stays: 50 of 100 at a factor of 1.5
    // becomes 75 of 150.
    for (double* points : {&shield, &max_shield, &armor, &max_armor, &hull, &max_hull}) *points *= _toughness;
}

double FlightFrigate::module_stat(ModuleRef module, Stat stat) const {
    const double value = Ship::module_stat(module, stat);
    const bool gun = module && module->kind == ModuleKind::WEAPON, area = GameData::is_aoe(module);
    // Guns and area modules share the damage factor, but their reach sits in different stats:
    // optimal and falloff for guns, range for the others. Everything else passes unchanged.
    if ((gun || area) && (stat == Stat::DAMAGE || stat == Stat::DOT)) return value * _damage;
    if (gun && (stat == Stat::OPTIMAL || stat == Stat::FALLOFF)) return value * _range;
    if (area && stat == Stat::RANGE) return value * _range;
    return value;
}

// ---- orders

void FlightFrigate::command(DroneOrder given, SpaceObject* at) {
    Escort::command(given, at);
    // The new order is acted on in the next update instead of after the rest of the gap.
    _think_t = 0;
}

std::string FlightFrigate::order_label() const {
    if (order == DroneOrder::RETURN) return "Returning";
    if (order != DroneOrder::ENGAGE) return "Guarding";
    return ok(target) ? "Attacking " + target->display_name : "Attacking";
}

std::string FlightFrigate::_whose() const {
    return is_players() ? "your flight" : owner_ship->display_name + "'s flight";
}

// ---- the frame

void FlightFrigate::update(double delta) {
    if (dead) return;
    if (_is_adrift()) {
        // Not destroyed, so its place in the hangar keeps the frigate.
        _flights.on_lost(*this, false);
        return remove_quietly();
    }
    Ship::update(delta);
    _think_t -= delta;
    // Checked again, as the ship may have died in its own update.
    if (dead || _think_t > 0) return;
    _think_t = Helm::THINK_GAP;
    _think();
}

void FlightFrigate::_think() {
    if (order == DroneOrder::RETURN) {
        _stop_modules(Helm::ARMS_AND_DRIVE);
        if (!_flies_home(LANDING_RANGE)) return;
        // Before the removal: the damage is read from the body.
        _flights.on_docked(*this);
        return remove_quietly();
    }
    Ship* enemy = order == DroneOrder::ENGAGE ? attackable(owner_ship, target) : nullptr;
    if (enemy && _loses_contact(Helm::THINK_GAP, GameData::flight_range(owner_ship->stats))) enemy = nullptr;
    // Without a valid enemy the order falls back to guarding. The base version is called because
    // this class's own would set `_think_t` to 0, and a guarding frigate would then think in every
    // frame.
    if (!enemy) Escort::command(DroneOrder::IDLE);
    Helm::defend(*this, {}, enemy);
    _mend_friends();
    if (enemy)
        _fight(*enemy);
    else
        _guard();
}

void FlightFrigate::_mend_friends() {
    std::vector<Ship*> friends{owner_ship};
    // Only the player's frigates are listed in `_flights`; others mend just their carrier.
    if (is_players())
        for (const auto& other : _flights.live()) friends.push_back(other);
    ai_remote_reps(friends);
}

void FlightFrigate::_fight(Ship& enemy) {
    Helm::close_in(*this, enemy, fight_range(), 6, 450 * _range);
    Helm::attack(*this, enemy, Helm::ARMS_AND_DRIVE);
}

void FlightFrigate::_guard() {
    _stop_modules(Helm::ARMS_AND_DRIVE);
    unlock_all();
    Helm::orbit(*this, *owner_ship, 30 + 2 * radius, 0.7);
}

void FlightFrigate::die(Ship* killer) {
    if (dead) return;
    // The check above makes this report come once, however often the frigate is killed.
    _flights.on_lost(*this, true);
    Ship::die(killer);
}

} // namespace kt
