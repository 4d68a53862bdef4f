#include "game/sites/places.h"

#include "game/game.h"
#include "sim/effects.h"
#include "sim/ship.h"

namespace kt {

Vec3 clear_of_planets(std::span<const SpaceObject* const> planets, Vec3 place) {
    static constexpr double GAP = 2000;
    for (const SpaceObject* planet : planets)
        if (const double room = planet->radius + GAP; distance(place, planet->position()) < room)
            place += normalized(place) * (2 * room);
    return place;
}

Vec3 clear_of_planets(const SpaceGame& game, const Vec3& place) {
    std::vector<const SpaceObject*> planets;
    for (const auto& child : game.world->children()) // with those made in this frame
        if (const auto* object = child->as<SpaceObject>(); ok(object) && object->kind == ObjectKind::PLANET)
            planets.push_back(object);
    return clear_of_planets(planets, place);
}

Ship& warp_in(SpaceGame& game, HullRef hull, SpaceObject& anchor, double nearest, double farthest) {
    const Vec3 side = SpaceGame::flat_direction(dice(), 0.25);
    const double away = dice().range(nearest, farthest);
    Ship& pirate = game.add_pirate(hull);
    pirate.ai_anchor = anchor;
    pirate.set_position(anchor.position() + side * away);
    Effects::spark(game.world, pirate.position(), {0.6, 0.8, 1.0}, 3 * pirate.radius);
    return pirate;
}

SpaceObject& leave_loot(SpaceGame& game, std::string_view name, const Vec3& place, double radius, ItemCounts loot,
                        std::unique_ptr<Node3D> model) {
    SpaceObject& left = game.make_obj(name, ObjectKind::WRECK, radius);
    left.set_position(place);
    left.add_node(std::move(model));
    left.data.loot = std::move(loot);
    return left;
}

} // namespace kt
