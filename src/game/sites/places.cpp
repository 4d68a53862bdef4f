/*
 * Puts ships and loot into the current system's world at places worked out from other objects. The
 * world owns what is added, and callers get a reference to work on.
 */
#include "game/sites/places.h"

#include "game/game.h"
#include "game/pirates.h"
#include "game/star_system.h"
#include "sim/effects.h"
#include "sim/ship.h"
#include "sim/wreck.h"

namespace kt {

// Beside a place of radius 100 the point is 500 from its centre, about 354 along both x and z.
Vec3 beside(const SpaceObject& place) { return place.position() + normalized(Vec3(1, 0, 1)) * (place.radius + 400); }

Ship& warp_in(SpaceGame& game, HullRef hull, SpaceObject& anchor, double nearest, double farthest) {
    const Vec3 side = dice().flat_direction(0.25);
    const double away = dice().range(nearest, farthest);
    Ship& pirate = game.pirates.add(hull);
    pirate.ai_anchor = anchor;
    pirate.set_position(anchor.position() + side * away);
    // The flash is set off at the ship's own position, so the ship must have been moved first.
    Effects::spark(&game.star_system.world, pirate.position(), {0.6, 0.8, 1.0}, 3 * pirate.radius);
    return pirate;
}

Wreck& leave_loot(SpaceGame& game, std::string_view name, const Vec3& place, double radius, ItemCounts loot,
                  std::unique_ptr<Node3D> model) {
    auto& left = game.star_system.world.add<Wreck>(name, radius, std::move(loot));
    left.set_position(place);
    left.add_node(std::move(model));
    return left;
}

} // namespace kt
