/*
 * Checks the scenery of raid arenas: that it is laid out alike on each visit, leaves the vault's
 * doors in view and out of the ships' way, moves where it should, and isn't offered to strangers
 * as a destination. The tests enter a raid, walk through the children of its arena and measure
 * from the raid's center. The last test needs no game and checks how models are scaled and
 * centered.
 */
#include <set>

#include "engine/render/bounds.h"
#include "game/raids/raid_models.h"
#include "game/star_system.h"
#include "sim/mesh_gen.h"
#include "tests/game/raids/raid_test.h"

namespace kt {
namespace {

// Both helpers read the arena as it is at the moment: layout() enters and leaves by itself, while
// doors() needs a raid that has been entered.
class ArenaTest : public RaidTest {
protected:
    // Where everything stands in a raid's arena, in order.
    std::vector<Vec3> layout(const std::string& raid) {
        enter(raid);
        std::vector<Vec3> places;
        for (const auto& part : raids().arena->children())
            if (const auto* node = part->as<Node3D>()) places.push_back(node->position());
        // Without leaving, a second call wouldn't be a second visit.
        leave();
        return places;
    }
    // How far from the middle the doors of the vault stand: one is straight behind it.
    double doors() {
        for (const auto& part : raids().arena->children()) {
            const auto* door = part->as<ModelNode>();
            // A part that is no model gets a zero vector, which fails the test for z < 0 and is
            // passed over.
            const Vec3 way = door ? door->position() - raids().center : Vec3(0);
            if (way.x == 0 && way.z < 0) return -way.z;
        }
        // Ends the test at once, since no distance could be compared without a door.
        throw std::runtime_error("there is no door");
    }
};

TEST_F(ArenaTest, LooksTheSameOnEveryVisit) {
    const auto brood = layout("brood");
    EXPECT_EQ(layout("brood"), brood);
    // Another raid has to differ, or two empty lists would pass as the same arena.
    EXPECT_NE(layout("vault"), brood);
}

TEST_F(ArenaTest, NoRockHidesTheDoorsOfTheVault) {
    enter("vault");
    // Rocks are told from other models by their mesh, which they share with MeshGen.
    std::set<MeshRef> rocks;
    for (int i = 0; i < 16; ++i) rocks.insert(MeshGen::shared_rock(i));
    for (const auto& part : raids().arena->children()) {
        const auto* rock = part->as<ModelNode>();
        if (!rock || !rocks.contains(rock->mesh)) continue;
        const Vec3 away = rock->position() - raids().center;
        // Height is left out: with doors 3000 from the middle, a rock has to be more than 3500
        // away on the plane, however high it hangs.
        EXPECT_GT(std::hypot(away.x, away.z), doors() + 500) << "it stands among the ruins";
    }
}

TEST_F(ArenaTest, NobodyFliesThroughTheDoorsOfTheVault) {
    enter("vault");
    // The player's ship is flown as well, so it counts among those who might hit a door.
    raids().follow_calls(true);
    begin_fight();
    for (Ship* ship : raids().members()) ship->invulnerable = true;
    double farthest = 0; // behind the middle, where the doors are
    for (int second = 0; second < 150; ++second) {
        run_for(1);
        for (const Ship* ship : raids().members()) {
            const Vec3 way = ship->position() - raids().center;
            // The radius is added because the hull would touch a door before its center does.
            if (way.z < 0) farthest = std::max(farthest, std::hypot(way.x, way.z) + ship->radius);
        }
    }
    // If no ship ever went behind the middle, farthest would still be 0 and the next check would
    // prove nothing.
    EXPECT_GT(farthest, 1000) << "nobody was there";
    EXPECT_LT(farthest, doors() - 200); // what stands out from them
}

TEST_F(ArenaTest, SleepingMoonsCircleTheCitadel) {
    enter("hollow_sun");
    auto& moons = raids().arena_data.planets;
    ASSERT_EQ(moons.size(), 5);
    EXPECT_EQ(moons[3].obj->display_name, "Bastion IV");
    // Marked dead by hand: this moon has to stop, while the first one goes on circling.
    moons[1].state = BastionEntry::State::DEAD;
    const Vec3 before = moons[0].obj->position(), dead = moons[1].obj->position();
    run_for(9);
    const Vec3 way = moons[0].obj->position() - raids().center;
    EXPECT_GT(distance(moons[0].obj->position(), before), 50);
    // It moves along a circle: its distance on the plane stays that of its orbit.
    EXPECT_NEAR(std::hypot(way.x, way.z), moons[0].orbit, 1e-6);
    EXPECT_EQ(moons[1].obj->position(), dead);
}

// Other pilots choose their destinations among what hangs in the world itself.
TEST_F(ArenaTest, NoStrangerFindsIt) {
    enter("hollow_sun");
    // The portal is added so that it is checked along with the scenery.
    RaidFights::make_portal(raids(), raids().entry_pos());
    for (SpaceObject* object : game().star_system.objects()) {
        // Ships may be there. Anything else that is far away must hang under another parent than
        // the world.
        const bool is_scenery = !object->as_ship() && is_far(object->position());
        EXPECT_FALSE(is_scenery && object->parent() == &game().star_system.world) << object->display_name;
    }
}

TEST(RaidModels, FitTheirRadiusWhateverTheyAreMadeOf) {
    // Moves the box and turns it by a quarter, so that fitting has to reckon with the model's own
    // transform and not just its mesh.
    const auto flat = [](const Vec3& size, const Vec3& at) {
        auto model = std::make_unique<ModelNode>(Mesh::box(size.x, size.y, size.z));
        model->set_position(at);
        model->set_rotation_deg({0, 0, 90});
        return model;
    };
    // A radius of 50 gives a longest side of 110. The box of 4 is enlarged 27.5 times and the one
    // of 400 shrunk to 0.275 of its size, while the speck keeps its 0.005.
    const struct {
        const char* what;
        RaidModels::Model model;
        double extent;
    } cases[] = {
        {"a small one", RaidModels::fitted(flat({4, 1, 2}, {0, 0, 0}), 50), 110},
        {"one beside its own middle", RaidModels::fitted(flat({400, 1, 2}, {7, -80, 9}), 50), 110},
        {"a speck", RaidModels::fitted(flat(Vec3(0.005), Vec3(0)), 50), 0.005},
        {"a hull", RaidModels::fitted(MeshGen::ship_model(HullRef("hive_mother")), 50), 110},
    };
    for (const auto& c : cases) {
        const Bounds bounds = model_bounds(*c.model);
        const Vec3 size = bounds.size();
        EXPECT_NEAR(std::max({size.x, size.y, size.z}), c.extent, 0.01) << c.what;
        EXPECT_LT(length(bounds.center()), 0.01) << c.what;
    }
}

} // namespace
} // namespace kt
