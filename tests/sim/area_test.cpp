/*
 * Fires area weapons and corrosion launchers at ships in a simulated game and checks who gets
 * hurt. The first test asks Aoe::can_hit directly; the others switch modules on, let frames pass
 * and read the result off the victims. Bombs and canisters in flight are children of the game
 * world, so they are counted there by type. Hurt is the shortfall from full shield, armor and
 * hull, which regeneration would shrink again, so two tests switch shield regeneration off first.
 */
#include "sim/aoe.h"
#include "sim/corrosion.h"
#include "sim_test.h"

using namespace kt;
using testing::ElementsAre;

struct AreaTest : SimTest {
    // Looks at direct children of the world only. as<T>() gives null for a child of another type,
    // so each match adds 1 and each other child 0.
    template <class T> int count() const {
        int total = 0;
        for (const auto& child : game.world.children()) total += child->as<T>() != nullptr;
        return total;
    }
    static double lost(const Ship& ship) {
        return ship.max_shield + ship.max_armor + ship.max_hull - ship.shield - ship.armor - ship.hull;
    }
};

TEST_F(AreaTest, BlastsHitEnemiesAndInLawlessSpaceWhoeverIsInTheWay) {
    Ship& player = game.player_in("wren");
    Ship& drone = game.drone_of(player);
    Ship& fleet = game.ship("wren", ShipFaction::PLAYER);
    Ship& pirate = game.ship("cutter", ShipFaction::PIRATE);
    Ship& pilot = game.ship("wren", ShipFaction::CAPSULEER);
    const auto hits = [](Ship& shooter, Ship& victim) { return Aoe::can_hit(&shooter, shooter.faction, victim); };
    for (const double security : {0.5, 0.4}) {
        game.security = security;
        // The one answer that depends on security: at 0.5 another pilot is spared, at 0.4, which
        // is below 0.45, he is hit.
        EXPECT_EQ(hits(player, pilot), security < 0.45);
        EXPECT_TRUE(hits(player, pirate));
        EXPECT_FALSE(hits(player, fleet));
        EXPECT_FALSE(hits(pilot, player));
        for (Ship* own : {&player, &drone}) {
            EXPECT_FALSE(hits(player, *own));
            EXPECT_FALSE(hits(drone, *own));
        }
    }
    EXPECT_TRUE(Aoe::can_hit(nullptr, ShipFaction::PIRATE, player)) << "the shooter may be gone";
    game.docked = true;
    EXPECT_FALSE(hits(pirate, player));
    // Security is still 0.4 from the last pass, where this same pair was a hit, so the refusal
    // below can't come from security.
    pilot.nav = Nav::WARPING;
    EXPECT_FALSE(hits(player, pilot));
}

TEST_F(AreaTest, AShockwaveMeasuresFromHullToHull) {
    Ship& ship = game.player_in("wren", {"shock_s_1"});
    const double radius = ship.module_stat("shock_s_1", Stat::RADIUS);
    Ship& in = game.ship("leviathan", ShipFaction::RAID_DORMANT);
    Ship& out = game.ship("leviathan", ShipFaction::RAID_DORMANT);
    in.faction = out.faction = ShipFaction::PIRATE;
    in.ai_timer = out.ai_timer = 1e9;
    // Centres lie apart by the blast radius plus both hull radii, so the gap between the hulls is
    // the blast radius less 0.01. The other ship has 0.01 too much, on another axis so that the
    // two don't overlap.
    in.set_position({radius + ship.radius + in.radius - 0.01, 0, 0});
    out.set_position({0, radius + ship.radius + out.radius + 0.01, 0});
    ship.toggle_module(0);
    // A short step, because the margin is only 0.01: a ship would have to do 10 units a second to
    // cross it in 0.001 seconds.
    game.frame(0.001);
    EXPECT_GT(lost(in), 0);
    EXPECT_EQ(lost(out), 0);
    EXPECT_LT(ship.cap, ship.max_cap);
}

TEST_F(AreaTest, ABombReachesItsTargetWhateverItsSide) {
    game.security = 0.9;
    game.charges[WeaponType::BOMB] = {"bomb_concussion", 1};
    Ship& ship = game.player_in("wren", {"bomb_s_1"});
    // At security 0.9 a blast spares other pilots, so only being the locked target can get this
    // one hurt. The neighbour 5 units away is the control.
    Ship& pilot = game.ship("leviathan", ShipFaction::CAPSULEER, {}, {200, 0, 0});
    Ship& neighbour = game.ship("leviathan", ShipFaction::CAPSULEER, {}, {200, 0, 5});
    pilot.bonus.multiply(Stat::SHIELD_REGEN_MULT, 0);
    pilot.velocity = {15, 0, 0};
    pilot.nav = Nav::FREE;
    game.lock(ship, pilot);
    ASSERT_FALSE(ship.toggle_module(0));
    game.frame();
    EXPECT_EQ(count<Bomb>(), 1);
    EXPECT_EQ(game.charges[WeaponType::BOMB].second, 0);
    ship.vanish(); // the bomb doesn't need it any more
    // Made after the launch, so it holds only what the impact reports. The shooter has vanished by
    // then, hence "nobody". Both big ships have the same name; the single damage line shows that
    // one was hit, and the losses below show which.
    CombatNotes notes;
    game.run(10);
    EXPECT_THAT(notes.lines, ElementsAre("hit nobody > Aurochs Small Bomb Launcher I", "damage Aurochs"));
    EXPECT_EQ(count<Bomb>(), 0);
    EXPECT_GT(lost(pilot), 0);
    EXPECT_EQ(lost(neighbour), 0);
}

TEST_F(AreaTest, ProjectilesAndTargetsThatAreGone) {
    // Each case launches one projectile at a target 200 units away, then changes something in
    // mid-flight. Bombs still burst when the target is gone or in warp, but not when a jump has
    // begun; canisters just disappear.
    const struct {
        const char* launcher;
        std::function<void(Ship&)> meanwhile;
        bool bursts; // and hits the one that stands beside the target
    } cases[] = {
        {"bomb_s_1", [](Ship& target) { target.vanish(); }, true},
        {"bomb_s_1", [](Ship& target) { target.nav = Nav::WARPING, target.warp_dur = 1e9; }, true},
        {"bomb_s_1", [this](Ship&) { game.jumping = true; }, false},
        {"corrosion_s_1", [](Ship& target) { target.vanish(); }, false},
        {"corrosion_s_1", [](Ship& target) { target.nav = Nav::WARPING, target.warp_dur = 1e9; }, false},
        {"corrosion_s_1", [this](Ship&) { game.jumping = true; }, false},
    };
    for (const auto& c : cases) {
        Ship& ship = game.ship("wren", ShipFaction::PLAYER, {c.launcher});
        // A Ref, because some cases make the target vanish and the cleanup has to notice that.
        Ref<Ship> target = game.ship("cutter", ShipFaction::PIRATE, {}, {200, 0, 0});
        Ship& beside = game.ship("cutter", ShipFaction::PIRATE, {}, {200, 0, 12});
        target->ai_timer = beside.ai_timer = 1e9;
        game.lock(ship, *target);
        ASSERT_FALSE(ship.toggle_module(0));
        game.frame();
        // Otherwise the launcher could fire again during the ten seconds, and the counts of 1 and
        // 0 would no longer be about one projectile.
        ship.switch_off(ship.modules[0]);
        EXPECT_EQ(count<Bomb>() + count<Canister>(), 1);
        c.meanwhile(*target);
        game.run(10);
        EXPECT_EQ(count<Bomb>() + count<Canister>(), 0);
        EXPECT_EQ(lost(beside) > 0, c.bursts) << &c - cases;
        // The world is shared by all cases: a jump or a ship left over would change the next one.
        game.jumping = false;
        for (Ship* each : {&ship, &beside}) each->vanish();
        if (target) target->vanish();
        game.frame();
    }
}

TEST_F(AreaTest, CanistersBuildStacksUpToTheHullsLimit) {
    Ship& ship = game.ship("wren", ShipFaction::PLAYER, {"corrosion_s_1", "corrosion_s_1"});
    Ship& target = game.ship("leviathan", ShipFaction::RAID_DORMANT, {}, {200, 0, 0});
    target.bonus.multiply(Stat::SHIELD_REGEN_MULT, 0);
    game.lock(ship, target);
    ship.toggle_module(0);
    game.run(2);
    EXPECT_EQ(target.corrosion_stacks(&ship), 1);
    EXPECT_GT(lost(target), 0);
    ship.toggle_module(1);
    // The capacitor is refilled every second so that two launchers can run for 40 seconds without
    // going short.
    for (int i = 0; i < 40; ++i) ship.cap = ship.max_cap, game.run(1);
    EXPECT_EQ(target.corrosion.size(), 2u);
    // Stacks are kept for each launcher, and this gives the highest count, not the sum. The damage
    // per second does add up: two launchers with 10 stacks each make 20 times the DOT of one
    // stack.
    EXPECT_EQ(target.corrosion_stacks(), 10);
    EXPECT_NEAR(target.corrosion_dps(&ship), 2 * 10 * ship.module_stat("corrosion_s_1", Stat::DOT), 1e-9);
}
