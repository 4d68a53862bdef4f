/*
 * Starts visual effects in a bare world and checks their shape, brightness and lifetime without
 * drawing anything. Beams are stretched between the two nodes a and b, and the tests move the
 * nodes, remove them or run frames to see the beam follow. Where distance matters, the effects go
 * under a View with a Camera of its own. Effects must clean up after themselves and must not draw
 * from the shared dice, or seeing them would change the simulation.
 */
#include "engine/render/camera.h"
#include "engine/render/particles.h"
#include "engine/ui/view.h"
#include "sim/aoe.h"
#include "sim/effects.h"
#include "sim_test.h"

using namespace kt;

struct EffectsTest : SimTest {
    Node3D& a = game.world.add<Node3D>();
    Node3D& b = game.world.add<Node3D>();
    const Color color{0.4, 1, 0.5};

    // a stays at the origin, so the beam is 80 long and points straight up unless a test moves b.
    EffectsTest() { b.set_position({0, 80, 0}); }
};

TEST_F(EffectsTest, ABeamSpansItsEndsAndPointsPastAMissedTarget) {
    const struct {
        Vec3 to, offset;
    } cases[] = {{{0, 80, 0}, {0, 0, 0}}, {{3, -5, 60}, {0, 0, 0}}, {{3, -5, 60}, {20, 0, -4}}};
    for (const auto& c : cases) {
        b.set_position(c.to);
        Effects::beam_flash(&game.world, a, b, c.offset, color, 0.3, 1);
        const auto& beam = static_cast<Node3D&>(*game.world.children().back());
        // The beam's own y axis runs from -0.5 at a to 0.5 at the far end, stretched to the length
        // needed. In the third case that end is {23, -5, 56}, the target plus the offset.
        EXPECT_LT(distance(beam.to_global({0, -0.5, 0}), a.position()), 1e-6);
        EXPECT_LT(distance(beam.to_global({0, 0.5, 0}), c.to + c.offset), 1e-6);
        EXPECT_NEAR(length(beam.to_global({1, 0, 0}) - beam.position()), 1, 1e-6) << "its width doesn't change";
    }
    // Ends in the same place give no direction to point in, so the beam exists but stays hidden.
    b.set_position(a.position());
    EXPECT_FALSE(Effects::make_beam(&game.world, a, b, color, 0.3)->visible());
}

TEST_F(EffectsTest, AFlashFadesAndALastingBeamGoesWithItsTarget) {
    Effects::beam_flash(&game.world, a, b, Vec3(0), color, 0.3, 0.25);
    // The last child is looked up before the lasting beam is added, so this is still the flash.
    // Refs tell afterwards which of the two is gone.
    Ref<BeamFX> flash = game.world.children().back()->as<BeamFX>(),
                lasting = Effects::persistent_beam(&game.world, a, b, color, 0.2);
    EXPECT_EQ(flash->bmat->color.a, 1);
    game.frame(0.125);
    EXPECT_NEAR(flash->bmat->color.a, 0.5, 1e-6);
    game.run(10);
    EXPECT_FALSE(flash);
    ASSERT_TRUE(lasting);
    b.remove();
    game.frame();
    EXPECT_FALSE(lasting);
}

TEST_F(EffectsTest, ABeamFadesWhereShipsCantBeSeenAnyMore) {
    auto& view = game.tree.root().add<View>();
    auto& camera = view.add<Camera>();
    const BeamFX& beam = *Effects::persistent_beam(&view.add<Node3D>(), a, b, color, 0.2);
    const struct { double away, strength; } cases[] = {{50, 1}, {10000, 1}, {15000, 0.5}, {24000, 0}};
    for (const auto& c : cases) {
        camera.set_position({c.away, 0, 0});
        // Taken before the frame, which has a length of 0: the beam adapts to the new camera
        // position, but its time and so its pulse stay the same.
        const double pulse = 0.55 + 0.3 * std::sin(17 * beam.t);
        game.frame(0);
        EXPECT_NEAR(beam.bmat->color.a, c.strength * pulse, 1e-6) << c.away;
    }
}

TEST_F(EffectsTest, EachEndsByItselfAndLeavesTheDiceAlone) {
    Ship& ship = game.ship("wren", ShipFaction::PIRATE);
    ship.set_updating(false);
    const auto hit = [&](Layer layer) {
        // layer is copied because the returned function outlives this call; the game and the ship
        // live until the end of the test.
        return [&, layer] { Effects::impact(&game.world, ship, 4, layer, UP, true); };
    };
    const struct {
        const char* name;
        double seconds;
        std::function<void()> start;
    } cases[] = {
        {"spark", 0.3, [&] { Effects::spark(&game.world, UP, color, 2); }},
        {"explosion", 3.6, [&] { Effects::explosion(&game.world, UP, 12); }},
        {"shield hit", 0.5, hit(Layer::SHIELD)},
        {"armor hit", 1, hit(Layer::ARMOR)},
        {"hull hit", 1.4, hit(Layer::HULL)},
        {"shockwave", 0.66, [&] { Aoe::shockwave_fx(&game.world, UP, 30, color); }},
    };
    // Counts the ship's children too, so an effect attached to the hull is noticed as well.
    const auto nodes = [&] { return game.world.child_count() + ship.child_count(); };
    dice().seed(5);
    const int before = nodes();
    for (const auto& c : cases) {
        c.start();
        // Each lifetime is tested from both sides: a spark of 0.3 seconds is still there after
        // 0.25 and gone after 0.35.
        game.run(c.seconds - 0.05);
        EXPECT_GT(nodes(), before) << c.name;
        game.run(0.1);
        EXPECT_EQ(nodes(), before) << c.name;
    }
    // A fresh generator with the same seed gives the same next bits only if nothing has drawn from
    // the dice since.
    Random untouched(5);
    EXPECT_EQ(dice().bits(), untouched.bits());
}

TEST_F(EffectsTest, NobodySeesThemFarAwayOrNowhere) {
    auto& view = game.tree.root().add<View>();
    view.add<Camera>().set_position({0, 0, 40000});
    auto& space = view.add<Node3D>();
    // This is 29000 from the camera, near enough to be shown; the origin and b are about 40000
    // away and are not.
    a.set_position({0, 0, 11000});
    Effects::explosion(&space, Vec3(0), 10);
    // Without a parent there is nowhere to put the effect, and the call does nothing.
    Effects::explosion(nullptr, Vec3(0), 10);
    EXPECT_EQ(Effects::persistent_beam(&space, b, b, color, 1), nullptr);
    EXPECT_EQ(space.child_count(), 0);
    Effects::explosion(&space, a.position(), 10);
    EXPECT_EQ(space.child_count(), 1);
    EXPECT_TRUE(Effects::persistent_beam(&space, a, b, color, 1)) << "one near end is enough";
}
