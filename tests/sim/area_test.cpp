#include "sim/aoe.h"
#include "sim/corrosion.h"
#include "sim_test.h"

using namespace kt;
using testing::ElementsAre;

struct AreaTest : SimTest {
    struct Drone : Ship {
        Ref<Ship> owner;
        Ship* controller() override { return owner; }
    };
    Drone& drone_of(Ship& owner) {
        auto& made = game.world.add<Drone>();
        made.setup("wren", owner.faction, {});
        made.kind = ObjectKind::DRONE;
        made.owner = owner;
        return made;
    }
    template <class T> int count() const {
        int total = 0;
        for (const auto& child : game.world.children()) total += child->as<T>() != nullptr;
        return total;
    }
    static double lost(const Ship& ship) {
        return ship.max_shield + ship.max_armor + ship.max_hull - ship.shield - ship.armor - ship.hull;
    }
};

TEST_F(AreaTest, BlastsKnowFriendFromFoe) {
    Ship& player = game.player_in("wren");
    Ship& fleet = game.ship("wren", ShipFaction::PLAYER);
    Ship& pirate = game.ship("cutter", ShipFaction::PIRATE);
    Ship& other_pirate = game.ship("cutter", ShipFaction::PIRATE);
    Ship& pilot = game.ship("wren", ShipFaction::CAPSULEER);
    Ship& enemy = game.ship("wren", ShipFaction::CAPSULEER);
    Ship& drone = drone_of(player);
    Ship& pilots_drone = drone_of(pilot);
    game.hostiles = {&enemy};
    game.security = 0.5;
    const struct {
        Ship *shooter, *victim;
        bool hits;
    } cases[] = {
        {&player, &player, false},       {&player, &drone, false},        {&drone, &player, false},
        {&player, &fleet, false},        {&player, &pirate, true},        {&player, &pilot, false},
        {&player, &enemy, true},         {&player, &pilots_drone, false}, {&pirate, &player, true},
        {&pirate, &other_pirate, false}, {&pirate, &fleet, true},         {&pirate, &pilots_drone, true},
        {&pilot, &pirate, true},         {&pilot, &player, false},        {&enemy, &player, true},
        {&enemy, &drone, true},          {&enemy, &pilot, false},         {&enemy, &fleet, false},
    };
    for (const auto& c : cases) EXPECT_EQ(Aoe::can_hit(c.shooter, c.shooter->faction, *c.victim), c.hits) << &c - cases;
    game.security = 0.4; // lawless: everybody in the way is hit
    EXPECT_TRUE(Aoe::can_hit(&player, ShipFaction::PLAYER, pilot));
    EXPECT_TRUE(Aoe::can_hit(nullptr, ShipFaction::PIRATE, player));
    game.docked = true;
    EXPECT_FALSE(Aoe::can_hit(&pirate, ShipFaction::PIRATE, player));
    pilot.nav = Nav::WARPING;
    EXPECT_FALSE(Aoe::can_hit(&player, ShipFaction::PLAYER, pilot));
}

TEST_F(AreaTest, AShockwaveMeasuresFromHullToHull) {
    Ship& ship = game.player_in("wren", {"shock_s_1"});
    const double radius = ship.mstat("shock_s_1", Stat::RADIUS);
    Ship& in = game.ship("leviathan", ShipFaction::RAID_DORMANT);
    Ship& out = game.ship("leviathan", ShipFaction::RAID_DORMANT);
    in.faction = out.faction = ShipFaction::PIRATE;
    in.ai_timer = out.ai_timer = 1e9;
    in.set_position({radius + ship.radius + in.radius - 0.01, 0, 0});
    out.set_position({0, radius + ship.radius + out.radius + 0.01, 0});
    ship.toggle_module(0);
    game.frame(0.001);
    EXPECT_GT(lost(in), 0);
    EXPECT_EQ(lost(out), 0);
    EXPECT_LT(ship.cap, ship.max_cap);
}

TEST_F(AreaTest, ABombReachesItsTargetWhateverItsSide) {
    game.security = 0.9;
    game.charges[WeaponType::BOMB] = {"bomb_concussion", 1};
    Ship& ship = game.player_in("wren", {"bomb_s_1"});
    Ship& pilot = game.ship("leviathan", ShipFaction::CAPSULEER, {}, {200, 0, 0});
    Ship& neighbour = game.ship("leviathan", ShipFaction::CAPSULEER, {}, {200, 0, 5});
    pilot.bonus.multiply(Stat::SHIELD_REGEN_MULT, 0);
    pilot.velocity = {15, 0, 0};
    pilot.nav = Nav::FREE;
    game.lock(ship, pilot);
    ASSERT_EQ(ship.toggle_module(0), "");
    game.frame();
    EXPECT_EQ(count<Bomb>(), 1);
    EXPECT_EQ(game.charges[WeaponType::BOMB].second, 0);
    ship.vanish(); // the bomb doesn't need it any more
    CombatNotes notes;
    game.run(10);
    EXPECT_THAT(notes.lines, ElementsAre("hit nobody > Aurochs Small Bomb Launcher I", "damage Aurochs"));
    EXPECT_EQ(count<Bomb>(), 0);
    EXPECT_GT(lost(pilot), 0);
    EXPECT_EQ(lost(neighbour), 0);
}

TEST_F(AreaTest, ProjectilesAndTargetsThatAreGone) {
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
        Ref<Ship> target = game.ship("cutter", ShipFaction::PIRATE, {}, {200, 0, 0});
        Ship& beside = game.ship("cutter", ShipFaction::PIRATE, {}, {200, 0, 12});
        target->ai_timer = beside.ai_timer = 1e9;
        game.lock(ship, *target);
        ASSERT_EQ(ship.toggle_module(0), "");
        game.frame();
        ship.switch_off(ship.modules[0]);
        EXPECT_EQ(count<Bomb>() + count<Canister>(), 1);
        c.meanwhile(*target);
        game.run(10);
        EXPECT_EQ(count<Bomb>() + count<Canister>(), 0);
        EXPECT_EQ(lost(beside) > 0, c.bursts) << &c - cases;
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
    for (int i = 0; i < 40; ++i) ship.cap = ship.max_cap, game.run(1);
    EXPECT_EQ(target.corrosion.size(), 2u);
    EXPECT_EQ(target.corrosion_stacks(), 10);
    EXPECT_NEAR(target.corrosion_dps(&ship), 2 * 10 * ship.mstat("corrosion_s_1", Stat::DOT), 1e-9);
}
