/*
 * Checks what a space object reports about itself: whether it may still be used, its distances,
 * its label, and its shrinking as ore is mined. Removal takes two steps that the tests keep apart,
 * since an object is marked first and leaves the game's list on the next frame.
 */
#include "sim/stargate.h"
#include "sim_test.h"

using namespace kt;

TEST_F(SimTest, AnObjectMayBeUsedWhileItIsInSpace) {
    SpaceObject loose;
    // An object that was never added to the world is refused just as a null pointer is.
    EXPECT_FALSE(ok(&loose));
    EXPECT_FALSE(ok(nullptr));
    Ref<SpaceObject> object = game.world.add<SpaceObject>("Crate", ObjectKind::WRECK, 5);
    EXPECT_TRUE(ok(object));
    object->vanish();
    EXPECT_FALSE(ok(object));
    game.frame();
    EXPECT_EQ(game.space_objects().size(), 0u);
}

TEST_F(SimTest, DistancesRunFromSurfaceToSurface) {
    auto& a = game.world.add<SpaceObject>("A", ObjectKind::OBJECT, 10);
    auto& b = game.world.add<SpaceObject>("B", ObjectKind::OBJECT, 30);
    auto& point = game.world.add<Node3D>();
    b.set_position({100, 0, 0});
    point.set_position({0, 0, 25});
    // The centres are 100 apart, and 100 - 10 - 30 leaves 60. A plain node has no radius to take
    // off, so 25 - 10 gives 15.
    EXPECT_DOUBLE_EQ(a.surface_distance_to(b), 60);
    EXPECT_DOUBLE_EQ(a.surface_distance_to(point), 15);
    b.set_position({20, 0, 0});
    // Overlapping hulls would give 20 - 40 = -20, which is held at 0.
    EXPECT_EQ(a.surface_distance_to(b), 0);
}

TEST(SpaceObjects, AreCalledByTheirKind) {
    SpaceObject object;
    const struct {
        ObjectKind kind;
        const char* text;
    } cases[] = {{ObjectKind::STAR, "Sun"},
                 {ObjectKind::GATE, "Stargate"},
                 {ObjectKind::DRONE, "Drone"},
                 {ObjectKind::SITE, "Site"},
                 {ObjectKind::OBJECT, "Object"}};
    for (const auto& c : cases) {
        object.kind = c.kind;
        EXPECT_EQ(object.type_label(), c.text);
    }
}

TEST_F(SimTest, AnAsteroidShrinksWithItsOreAndGoesWithTheLastOfIt) {
    auto& rock = game.rock(Vec3(0), 100);
    auto& twin = game.rock(Vec3(0), 100);
    EXPECT_EQ(rock.radius, 12);
    EXPECT_EQ(rock.orientation(), twin.orientation());
    rock.mined(50);
    // Size doesn't follow the ore in proportion: with half the ore left the scale is still 0.725.
    EXPECT_DOUBLE_EQ(rock.scale().x, 0.725);
    rock.mined(50);
    EXPECT_TRUE(rock.removed);
    game.frame();
    EXPECT_EQ(game.space_objects().size(), 1u);
}
