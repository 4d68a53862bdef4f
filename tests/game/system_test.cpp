/*
 * Looks at star systems as they are built, left, walked through and filled with pirates. The
 * layout tests rely on a system coming out the same each time it is entered, and compare it as
 * text or against its `SystemDef`. Others hold on to objects or lists while the system changes
 * underneath them, to show what survives. The pirate tests set the system, count the guards of
 * each belt and let the respawn timer run.
 */
#include "tests/game/game_test.h"

#include "engine/base/text.h"
#include "game/pilot.h"
#include "sim/asteroid.h"

namespace kt {

// Everything in the system that isn't a ship, one line each.
static std::vector<std::string> layout(SpaceGame& game) {
    std::vector<std::string> lines;
    for (SpaceObject* object : game.space_objects()) {
        // Ships are left out because they move and come and go, so two visits would differ by them
        // alone.
        if (object->as_ship()) continue;
        const Vec3& at = object->position();
        const auto* rock = object->as<Asteroid>();
        // Three decimals are fine enough to show any real shift. What isn't a rock gets the amount
        // 0, so all lines have one form.
        lines.push_back(strf("%s %.3f at %.3f %.3f %.3f with %d", object->display_name, object->radius, at.x, at.y,
                             at.z, rock ? rock->amount : 0));
    }
    return lines;
}

TEST_F(GameTest, ASystemLooksTheSameOnEveryVisit) {
    undock();
    const auto first = layout(game());
    visit("Slag");
    // Shows that the text does tell systems apart. Otherwise the comparison below would prove
    // nothing.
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
        game().enter_system(std::string(system.id));
        std::map<ObjectKind, int> counts;
        std::vector<const SpaceObject*> planets; // they come first
        for (const auto& child : game().world->children()) {
            const auto& object = *child->as<SpaceObject>();
            ++counts[object.kind];
            if (object.kind == ObjectKind::PLANET) planets.push_back(&object);
            // Planets and the star are not held to the distance, and neither is the player's ship,
            // whose place depends on how it came here.
            if (object.kind == ObjectKind::PLANET || object.kind == ObjectKind::STAR || &object == &ship()) continue;
            // Compares with the planets seen so far, which is enough only as long as planets stand
            // before the other objects among the children.
            for (const SpaceObject* planet : planets)
                EXPECT_GT(object.surface_distance_to(*planet), 1500) << object.display_name;
        }
        EXPECT_EQ(counts[ObjectKind::STAR], 1);
        EXPECT_EQ(counts[ObjectKind::PLANET], system.planets);
        EXPECT_EQ(counts[ObjectKind::STATION], system.stations.size());
        EXPECT_EQ(counts[ObjectKind::GATE], system.links.size());
        EXPECT_EQ(counts[ObjectKind::BELT], system.belts);
        EXPECT_GE(counts[ObjectKind::ASTEROID], 14 * system.belts);
        // The one is the player's ship. Pirates come on top of it, as many for each belt as the
        // system's lawlessness calls for.
        EXPECT_EQ(counts[ObjectKind::SHIP], 1 + system.belts * game().pirates_wanted());
        for (const std::string_view link : system.links) {
            const SpaceObject* gate = game().find_gate_to(link);
            ASSERT_TRUE(gate);
            // A gate lies in the direction of its target on the galaxy map. The map's y becomes z
            // in space and height stays 0, so a neighbour 3 to the right and 4 along y is sought
            // towards (0.6, 0, 0.8). The 0.04 allowed is an angle of about 2.3 degrees.
            const Vec2 on_map = GameData::SYSTEMS[link].map - system.map;
            const Vec3 way = normalized(Vec3(on_map.x, 0, on_map.y));
            EXPECT_LT(angle_between(way, gate->position()), 0.04);
            EXPECT_LT(angle_between(gate->forward(), -gate->position()), 0.001) << "it faces the star";
        }
    }
}

TEST_F(GameTest, OnlyTheShipLeavesASystem) {
    undock();
    const Ref<Ship> flown = game().player;
    const Ref<SpaceObject> station = nearest("station");
    // Selection and pending action both point at a station that is about to go, so both have to be
    // reset by the journey.
    game().select(station);
    game().cmd_action(station);
    visit("Calder");
    EXPECT_EQ(game().player, flown);
    EXPECT_TRUE(ok(game().player));
    EXPECT_FALSE(station);
    EXPECT_FALSE(game().selected);
    EXPECT_EQ(game().pending.type, PendingAction::NONE);
}

TEST_F(GameTest, TheListOfObjectsHoldsWhileItIsWalked) {
    undock();
    int left = 0;
    for (SpaceObject* object : game().space_objects()) {
        if (object->kind != ObjectKind::ASTEROID) continue;
        object->vanish();
        // Every other rock is removed at once and the rest are only marked as gone. The loop goes
        // on over the list it began with, so that list has to outlive its replacement.
        if (++left % 2) object->remove(); // drops the list at once
        EXPECT_FALSE(game().space_objects().empty()); // and makes the next
    }
    EXPECT_GT(left, 27);
    // No step has run yet, so rocks that have merely vanished must already be passed over in a
    // search.
    EXPECT_FALSE(game().first_of_kind(ObjectKind::ASTEROID));
    step();
    for (const SpaceObject* object : game().space_objects()) EXPECT_NE(object->kind, ObjectKind::ASTEROID);
}

// ---- pirates

static int guards(SpaceGame& game, const SpaceObject* belt) {
    // A guard belongs to the belt it is anchored to, however far it has flown from it.
    return static_cast<int>(std::ranges::count_if(game.space_objects(), [&](SpaceObject* object) {
        return object->as_ship() && object->as_ship()->ai_anchor == belt;
    }));
}

TEST_F(GameTest, BeltsOfLawlessSystemsHaveMorePirates) {
    const struct {
        const char* system; // from the safest to the most lawless
        int pirates;
        std::set<std::string_view> tiers; // that may come
    } cases[] = {
        {"Halcyon", 0, {"frigate"}},
        {"Aster", 0, {"frigate"}},
        {"Cinder", 1, {"frigate", "destroyer", "cruiser"}},
        {"Verin", 1, {"frigate", "boss"}}, // as safe as Cinder, but its pirates are bolder
        {"Kessel", 2, {"frigate", "destroyer", "cruiser"}},
        {"Morrow Deep", 3, {"frigate", "destroyer", "cruiser", "boss"}},
        {"Orova", 4, {"frigate", "destroyer", "cruiser", "boss"}},
        {"Norath", 6, {"frigate", "destroyer", "cruiser", "boss"}},
    };
    for (const auto& c : cases) {
        // Only the name is changed and nothing is built, since both the number and the kind of
        // pirates follow from the pilot's system.
        game().pilot.system = c.system;
        EXPECT_EQ(game().pirates_wanted(), c.pirates) << c.system;
        std::set<std::string_view> seen;
        // A thousand picks give the rarer tiers time to turn up. The sets must be equal, so a tier
        // that is missing fails as surely as one that doesn't belong.
        for (int i = 0; i < 1000; ++i) seen.insert(GameData::SHIPS[game().pick_pirate_hull()].tier);
        EXPECT_EQ(seen, c.tiers) << c.system;
    }
}

TEST_F(GameTest, ClearedBeltsFillAgainOutOfThePlayersSight) {
    visit("Kessel"); // two pirates at each of three belts
    ship().invulnerable = true;
    const auto& belts = game().belts;
    for (const auto& belt : belts) EXPECT_EQ(guards(game(), belt), 2);
    // Clears the belts without a fight, which would take game time and so disturb the timer.
    for (SpaceObject* object : game().space_objects())
        if (object->as_ship() && object != game().player) object->vanish();
    put_near(*belts[0], 4000);

    dock();
    run_for(60); // doesn't count
    undock();
    put_near(*belts[0], 4000);
    // The ship must stay by the first belt, as its being near is what keeps that one empty.
    ship().nav = Nav::STOP;
    // Stops a tenth of a second short of the timer, and the 0.2 below steps over it. So the first
    // pirates come neither early nor late, one to each belt out of sight.
    run_for(game().spawn_timer - 0.1);
    for (const auto& belt : belts) EXPECT_EQ(guards(game(), belt), 0);
    run_for(0.2);
    const int after_40[] = {0, 1, 1}, after_85[] = {0, 2, 2};
    for (int i = 0; i < 3; ++i) EXPECT_EQ(guards(game(), belts[i]), after_40[i]);
    run_for(45);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(guards(game(), belts[i]), after_85[i]);
    // A further round adds nobody, because two is all that Kessel's belts get.
    run_for(45);
    EXPECT_EQ(guards(game(), belts[1]), 2);
}

} // namespace kt
