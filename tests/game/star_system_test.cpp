/*
 * Enters the systems of the galaxy and checks what stands in them: that a layout repeats exactly,
 * that it matches the system's definition, and that leaving clears away the objects but not the
 * player's ship. A Ref to an object left behind becomes empty, so comparisons across visits use
 * copied values such as the text lines of layout. The list from objects() is made anew after a
 * removal, which the last test does in the middle of a walk.
 */
#include "game/star_system.h"

#include "engine/base/text.h"
#include "game/pirates.h"
#include "game/ship_orders.h"
#include "sim/asteroid.h"
#include "sim/stargate.h"
#include "tests/game/game_test.h"

namespace kt {

// Everything in the system that isn't a ship, one line each.
static std::vector<std::string> layout(SpaceGame& game) {
    std::vector<std::string> lines;
    for (SpaceObject* object : game.star_system.objects()) {
        // Ships move about, so their places would differ from one visit to the next.
        if (object->as_ship()) continue;
        const Vec3& at = object->position();
        const auto* rock = object->as<Asteroid>();
        // Three decimals let a small shift show, and the lines keep the list's order, so a change
        // of order shows too. For objects other than asteroids the amount is 0.
        lines.push_back(strf("%s %.3f at %.3f %.3f %.3f with %d", object->display_name, object->radius, at.x, at.y,
                             at.z, rock ? rock->amount : 0));
    }
    return lines;
}

TEST_F(GameTest, ASystemLooksTheSameOnEveryVisit) {
    undock();
    const auto first = layout(game());
    visit("Slag");
    EXPECT_NE(layout(game()), first);
    visit("Halcyon");
    EXPECT_EQ(layout(game()), first);
    // Structures and saved places lie between these objects, so they may not move from one version to the next.
    EXPECT_THAT(first, testing::Contains("Meridian Trade Hub 95.000 at 75840.429 -2046.387 96843.704 with 0"));
}

TEST_F(GameTest, EverySystemOfTheGalaxyHasItsPlaces) {
    undock();
    for (const SystemDef& system : GameData::SYSTEMS) {
        SCOPED_TRACE(system.id);
        game().star_system.enter(system.id);
        std::map<ObjectKind, int> counts;
        std::vector<const SpaceObject*> planets; // they come first
        for (const auto& child : game().star_system.world.children()) {
            const auto& object = *child->as<SpaceObject>();
            // Counting comes before the skip below, so that stars, planets and the player's ship
            // are in the totals too.
            ++counts[object.kind];
            if (object.kind == ObjectKind::PLANET) planets.push_back(&object);
            // With the planets first among the children, each later object is measured against all
            // of them. Stars, planets and the player's ship may lie closer.
            if (object.kind == ObjectKind::PLANET || object.kind == ObjectKind::STAR || &object == &ship()) continue;
            for (const SpaceObject* planet : planets)
                EXPECT_GT(object.surface_distance_to(*planet), 1500) << object.display_name;
        }
        EXPECT_EQ(counts[ObjectKind::STAR], 1);
        EXPECT_EQ(counts[ObjectKind::PLANET], system.planets);
        EXPECT_EQ(counts[ObjectKind::STATION], system.stations.size());
        EXPECT_EQ(counts[ObjectKind::GATE], system.links.size());
        EXPECT_EQ(counts[ObjectKind::BELT], system.belts);
        EXPECT_GE(counts[ObjectKind::ASTEROID], 14 * system.belts);
        // The 1 is the player's own ship; the rest are belt guards, whose number per belt depends
        // on the system's security.
        EXPECT_EQ(counts[ObjectKind::SHIP], 1 + system.belts * Pirates::guards_at(game().star_system.security()));
        for (const std::string_view link : system.links) {
            const SpaceObject* gate = game().star_system.gate_to(link);
            ASSERT_TRUE(gate);
            // The map's x and y become x and z in space. Both directions are unit vectors, so 0.04
            // lets a gate lie about 2.3 degrees off the line to its neighbour.
            const Vec2 on_map = GameData::SYSTEMS[link].map - system.map;
            const Vec3 way = normalized(Vec3(on_map.x, 0, on_map.y));
            const Vec3 place = normalized(gate->position());
            EXPECT_LT(distance(way, place), 0.04);
            // The star is at the origin, so the way to it is the gate's own direction reversed.
            EXPECT_LT(distance(gate->forward(), -place), 0.001) << "it faces the star";
        }
    }
}

TEST_F(GameTest, OnlyTheShipLeavesASystem) {
    undock();
    const Ref<Ship> flown = game().player;
    const Ref<SpaceObject> station = nearest("station");
    // Gives the orders something to hold on to in Halcyon; otherwise the checks for no selection
    // and no pending action would prove nothing.
    game().ship_orders.select(station);
    game().ship_orders.use(station);
    visit("Calder");
    EXPECT_EQ(game().player, flown);
    EXPECT_TRUE(ok(game().player));
    EXPECT_FALSE(station);
    EXPECT_FALSE(game().ship_orders.selected);
    EXPECT_EQ(game().ship_orders.pending.type, PendingAction::NONE);
}

TEST_F(GameTest, TheListOfObjectsHoldsWhileItIsWalked) {
    undock();
    int left = 0;
    // The walk must go on over the list it began with, although the calls inside make new ones.
    for (SpaceObject* object : game().star_system.objects()) {
        if (object->kind != ObjectKind::ASTEROID) continue;
        object->vanish();
        // The first, third and every other asteroid after that are removed at once, the rest only
        // vanish, so both ways of going are mixed in one walk.
        if (++left % 2) object->remove(); // drops the list at once
        EXPECT_FALSE(game().star_system.objects().empty()); // and makes the next
    }
    EXPECT_GT(left, 27);
    // Checked before the next step, so a search must already pass over asteroids that have only
    // vanished.
    EXPECT_FALSE(game().star_system.first(ObjectKind::ASTEROID));
    step();
    for (const SpaceObject* object : game().star_system.objects()) EXPECT_NE(object->kind, ObjectKind::ASTEROID);
}

} // namespace kt
