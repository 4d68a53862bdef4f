/*
 * Keeps a launched ship bound to its owner: it takes orders, ignores harm from its owner's side,
 * and drops a target that stays beyond control range.
 */
#include "game/fleet/escort.h"

#include "game/core/message_colors.h"
#include "sim/helm.h"
#include "sim/host.h"

namespace kt {

static constexpr double PATIENCE = 1.5; // seconds with a target out of control range

void Escort::command(DroneOrder given, SpaceObject* at) {
    order = given;
    target = at;
    // Every order starts with its full patience, whatever the last target had used up.
    _out_of_range = 0;
}

Ship* Escort::attackable(const Ship* owner, SpaceObject* object) {
    Ship* ship = ok(object) ? object->as_ship() : nullptr;
    if (!ship || ship->dead || ship->out_of_play() || ship->controller() == owner) return nullptr;
    return owner && owner->is_player && ship->faction == ShipFaction::PLAYER ? nullptr : ship;
}

std::string Escort::type_label() const { return strf("%s (%s)", stats->cls, owner_ship ? _whose() : "abandoned"); }

void Escort::take_damage(const Hit& hit) {
    if (hit.source && owner_ship && hit.source->controller() == owner_ship) return;
    Ship::take_damage(hit);
}

// Both owner_ship and target must be alive here, as both are dereferenced.
bool Escort::_loses_contact(double seconds, double control_range) {
    if (distance(owner_ship->global_position(), target->global_position()) <= control_range) {
        _out_of_range = 0;
        return false;
    }
    _out_of_range += seconds;
    // Coming back within range clears the sum, so only an unbroken stretch counts: with 0.5 s per
    // call, the fourth call gives up (2.0 > 1.5).
    if (_out_of_range <= PATIENCE) return false;
    if (SimHost* host = SimHost::current(); host && is_players())
        host->msg(strf("%s: target is beyond %s control range (%s)", display_name, _reach_name(),
                       GameData::fmt_dist(control_range)),
                  MsgColor::WARNING);
    command(DroneOrder::IDLE);
    return true;
}

bool Escort::_flies_home(double landing_range) {
    Helm::head_for(*this, *owner_ship);
    return surface_distance_to(*owner_ship) < landing_range;
}

} // namespace kt
