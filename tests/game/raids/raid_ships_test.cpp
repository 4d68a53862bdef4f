/*
 * Checks how hired wingmen and raid bosses behave as ships, inside a calm fight whose boss does
 * nothing. Wingmen get their orders through order(), which the fight hands to everybody in its
 * plan, and the tests then let time run and look at their movement, modules and targets. Bosses
 * are mostly added as helpers by made(), each with its own description, so that they can be hurt,
 * healed or killed without ending the fight.
 */
#include "game/pirates.h"
#include "tests/game/raids/raid_test.h"

namespace kt {

// Those who are hired for a raid, and those who are fought in it.
class RaidShipsTest : public RaidTest {
protected:
    RaidShipsTest() { enter_calm_fight(); }
    Wingman& mender() { return *raids().allies[0]; }
    Wingman& vanguard() { return *raids().allies[1]; }
    // A helper appears at the origin and is not the fight's main boss, which boss() still returns.
    RaidBoss& made(const BossSpec& spec) {
        return raids().fight->spawn_add("hive_mother", spec, std::make_unique<Node3D>(), {});
    }
    static bool runs(const Ship& ship, ModuleKind kind) {
        return std::ranges::any_of(ship.modules, [&](const ModuleState& module) { return module.running(kind); });
    }
};

// ---- wingmen

TEST_F(RaidShipsTest, NobodyOnThePlayersSideHarmsAWingman) {
    Ship& pirate = game().pirates.add("syn_marauder");
    const auto hit_by = [&](Ship* source) {
        const double before = points(vanguard());
        vanguard().take_damage({500, source});
        return before - points(vanguard());
    };
    EXPECT_EQ(hit_by(&ship()), 0);
    EXPECT_EQ(hit_by(&mender()), 0);
    EXPECT_GT(hit_by(&pirate), 0);
    EXPECT_GT(hit_by(nullptr), 0) << "a hazard that nobody left there";
}

TEST_F(RaidShipsTest, AWingmanFliesWhereItIsSentAndElseCirclesItsTarget) {
    boss().set_position(raids().entry_pos());
    run_for(40);
    EXPECT_EQ(vanguard().nav, Nav::ORBIT);
    EXPECT_EQ(vanguard().nav_target, &boss());
    // The orbit is 0.7 of the fighting range, kept between 40 and 2000: a range of 1000 gives 700,
    // and one of 4000 gives 2000.
    EXPECT_NEAR(vanguard().nav_range, std::clamp(0.7 * vanguard().fight_range(), 40.0, 2000.0), 1e-9);
    EXPECT_TRUE(runs(vanguard(), ModuleKind::WEAPON));
    EXPECT_LT(boss().hp_frac(), 1);

    const Vec3 there = vanguard().position() + Vec3(0, 3000, 0);
    order().pos = there;
    run_for(1);
    EXPECT_TRUE(runs(vanguard(), ModuleKind::PROP));
    ASSERT_TRUE(run_until([&] { return distance(vanguard().position(), there) < 500; }, 60));
    run_for(20); // it brakes with it first
    EXPECT_FALSE(runs(vanguard(), ModuleKind::PROP));

    // The new place calls for propulsion again, but with a fifth of the capacitor and half of the
    // shield left, the booster has to come first.
    order().pos = vanguard().position() + Vec3(0, 3000, 0);
    vanguard().cap = 0.2 * vanguard().max_cap;
    vanguard().shield = 0.5 * vanguard().max_shield;
    // With everything switched off, whatever runs afterwards was started by the wingman itself.
    for (ModuleState& module : vanguard().modules) vanguard().switch_off(module);
    run_for(0.4);
    EXPECT_FALSE(runs(vanguard(), ModuleKind::PROP)) << "it saves its capacitor";
    EXPECT_TRUE(runs(vanguard(), ModuleKind::BOOSTER));
}

TEST_F(RaidShipsTest, WingmensGunsTurnToTheNextBossAsSoonAsItIsCalled) {
    RaidBoss& helper = made({});
    // The two bosses are equally near, on opposite sides, so only the call can decide which one
    // the guns turn to.
    boss().set_position(vanguard().position() + Vec3(0, 300, 0));
    helper.set_position(vanguard().position() + Vec3(0, -300, 0));
    order().target = boss();
    run_for(10);
    for (RaidBoss* called : {&helper, &boss()}) {
        order().target = called;
        run_for(0.7); // calls come, and wingmen look, three times a second
        EXPECT_TRUE(vanguard().modules[0].active);
        EXPECT_EQ(vanguard().modules[0].target, called);
    }
}

TEST_F(RaidShipsTest, AMenderRepairsTheGroupWhileItShoots) {
    // Everybody is put 300 from the boss, so that the mender can reach both its patients and its
    // target from one spot.
    for (Ship* member : raids().members()) member->set_position(boss().position() + Vec3(0, 300, 0));
    ship().armor = 0.3 * ship().max_armor;
    run_for(20);
    EXPECT_GT(ship().armor, 0.9 * ship().max_armor);
    EXPECT_TRUE(runs(mender(), ModuleKind::WEAPON));
    EXPECT_TRUE(mender().is_locked(&boss()));
    mender().die(nullptr);
    EXPECT_EQ(last_message(), strf("Raid wingman %s was destroyed.", RaidData::WINGMAN_NAMES[0]));
    // A dead wingman drops out of the group at once: the player and two wingmen remain.
    EXPECT_EQ(raids().members().size(), 3);
}

// ---- bosses

TEST_F(RaidShipsTest, ABossHasTheHitPointsOfItsDescription) {
    const struct {
        BossSpec spec;
        double shield, armor, hull, resist;
    } cases[] = {
        {{}, 3000, 4000, 3000, 0.3},
        {{.hp = 50, .resist = 1.5}, 30, 40, 30, 0.9},
        {{.hp = 1000, .shield_share = 0.6, .armor_share = 0.5, .resist = -1}, 600, 500, 50, 0},
    };
    // The shares default to 0.3 for the shield and 0.4 for the armor, and the hull gets the rest.
    // The second case asks for 50 hit points but gets 100 in all, and its resistance stops at 0.9.
    // In the third, shield and armor already add up to 1.1 of the total, yet the hull still gets
    // 50, and the negative resistance becomes 0.
    for (const auto& c : cases) {
        const RaidBoss& boss = made(c.spec);
        EXPECT_NEAR(boss.max_shield, c.shield, 1e-6);
        EXPECT_NEAR(boss.max_armor, c.armor, 1e-6);
        EXPECT_NEAR(boss.max_hull, c.hull, 1e-6);
        EXPECT_EQ(boss.hp_frac(), 1);
        EXPECT_EQ(GameData::layer_resist(boss.resists(), Layer::ARMOR, {.kinetic = 1}), c.resist);
    }
}

TEST_F(RaidShipsTest, ABossIsHealedFromTheInsideOut) {
    RaidBoss& boss = made({.hp = 1000});
    // Even a share of 0 leaves the boss alive, with 11 points of hull.
    boss.set_hp_frac(0);
    EXPECT_NEAR(boss.hull, 11, 1e-9);
    EXPECT_EQ(boss.armor + boss.shield, 0);
    // Half of 1000 is 500 points: 289 fill the hull from 11 to 300, and the other 211 go to the
    // armor.
    boss.heal_frac(0.5);
    EXPECT_EQ(boss.hull, boss.max_hull);
    EXPECT_NEAR(boss.armor, 211, 1e-9);
    boss.heal_frac(1);
    EXPECT_EQ(boss.hp_frac(), 1);
    run_for(1);
    boss.shield = 10;
    run_for(5);
    EXPECT_EQ(boss.shield, 10) << "it regains nothing by itself";
}

TEST_F(RaidShipsTest, ABossRemembersWhoHurtsItAndNobodyElse) {
    // Without resistance a hit of 100 costs exactly 100 points, so the multipliers below show
    // directly.
    RaidBoss& boss = made({.resist = 0});
    const std::vector<Ship*> group = raids().members();
    group[2]->set_position({0, 0, 100});
    EXPECT_EQ(boss.top_threat(group), group[2]) << "the nearest, while nobody has hurt it";
    const auto hit_by = [&](Ship* source) {
        const double before = points(boss);
        boss.take_damage({100, source});
        return before - points(boss);
    };
    EXPECT_EQ(hit_by(&this->boss()), 0) << "its own side";
    EXPECT_EQ(hit_by(group[1]), 100);
    EXPECT_EQ(boss.top_threat(group), group[1]);
    // Only the ships that are passed in count: the one that hurt the boss most is not among them
    // here.
    EXPECT_EQ(boss.top_threat({group[0]}), group[0]);
    EXPECT_EQ(boss.top_threat({}), nullptr);

    boss.dmg_mult = 0;
    EXPECT_EQ(hit_by(group[0]), 0);
    boss.dmg_mult = 0.5;
    EXPECT_EQ(hit_by(nullptr), 50);
    // A dormant boss takes no damage and is no enemy. The two hits by the first member cost it
    // nothing, so they must leave no threat either.
    boss.set_dormant(true);
    EXPECT_EQ(hit_by(group[0]), 0);
    EXPECT_FALSE(raids().is_enemy(&boss));
    EXPECT_EQ(boss.type_label(), "Dormant Raid Boss");
    EXPECT_FALSE(boss.threat.contains(group[0]->id()));
    boss.set_dormant(false);
    EXPECT_TRUE(raids().is_enemy(&boss));
}

TEST_F(RaidShipsTest, ADeadBossEndsItsFight) {
    // Only the death of the main boss ends the fight. The raid notices it in the next frame, and
    // as this raid has one fight, it is won.
    made({}).die(nullptr);
    EXPECT_FALSE(raids().fight->done) << "a helper";
    boss().die(&ship());
    step();
    EXPECT_EQ(raids().state, RaidState::WON);
}

} // namespace kt
