/*
 * Checks how damage passes through a ship's layers, how corrosion spends its time, and what the
 * rest of the game hears about it. Ships get hit through take_damage or apply_corrosion, mostly
 * without any weapon, and the results are read from the ship or from listeners such as CombatNotes
 * and NumberSink. Exact numbers need a Dummy, whose resistances and layer sizes the test sets
 * itself and whose shield doesn't regenerate. Corrosion needs frames to pass, while direct damage
 * counts at once.
 */
#include "sim_test.h"

using namespace kt;
using testing::ElementsAre;

static constexpr DamageProfile EM{.em = 1};

// Resists nothing but what a test gives it.
struct Dummy : Ship {
    ResistTable table;
    const ResistTable& resists() const override { return table; }
};

struct DamageTest : SimTest {
    CombatNotes notes;
    // The sizes are set after setup() so that they replace those of the hull. Maximum and current
    // value are equal, so each layer starts full, or is absent with 0.
    Dummy& dummy(double shield, double armor, double hull) {
        auto& made = game.world.add<Dummy>();
        made.setup("wren", ShipFaction::RAID_DORMANT, {});
        made.bonus.multiply(Stat::SHIELD_REGEN_MULT, 0);
        made.max_shield = made.shield = shield;
        made.max_armor = made.armor = armor;
        made.max_hull = made.hull = hull;
        return made;
    }
};

TEST_F(DamageTest, GoesThroughShieldArmorAndHull) {
    // Resistance is 20% for the shield and 50% for armor, none for the hull. In the last case 245
    // comes in: the shield of 100 uses up 100 / 0.8 = 125, the armor of 50 uses up 50 / 0.5 = 100,
    // and the remaining 20 take the hull from 100 to 80. In the first, 75 get past the shield and
    // cost 37.5 armor.
    const struct {
        double shield, armor, amount;
        double left[3];
    } cases[] = {
        {100, 300, 200, {0, 262.5, 100}}, // the shield absorbs 125
        {100, 300, 50, {60, 300, 100}},   {0, 300, 100, {0, 250, 100}},
        {0, 0, 40, {0, 0, 60}},           {100, 50, 245, {0, 0, 80}},
    };
    for (const auto& c : cases) {
        Dummy& ship = dummy(c.shield, c.armor, 100);
        ship.table.shield = all_types(0.2);
        ship.table.armor = all_types(0.5);
        ship.take_damage({c.amount});
        // The extra parentheses keep the macro from taking the commas in the braces for its own.
        EXPECT_THAT((std::vector{ship.shield, ship.armor, ship.hull}),
                    testing::Pointwise(testing::DoubleNear(1e-9), std::vector(c.left, c.left + 3)));
    }
}

TEST_F(DamageTest, AShipDiesOnceAndNamesItsKiller) {
    Dummy& ship = dummy(0, 0, 50);
    Ship& killer = game.ship("wren", ShipFaction::PLAYER);
    int deaths = 0;
    // The handler strikes the ship again while its death is still being announced, the hardest
    // moment for dying only once.
    ship.died.connect(&killer, [&](Ship& dead, Ship* by) {
        ++deaths;
        EXPECT_EQ(&dead, &ship);
        EXPECT_EQ(by, &killer);
        dead.take_damage({10, by}); // no second death
    });
    ship.invulnerable = true;
    ship.take_damage({100, &killer});
    EXPECT_EQ(notes.damage_done, 0);
    ship.invulnerable = false;
    ship.take_damage({100, &killer});
    ship.take_damage({100, &killer});
    EXPECT_EQ(deaths, 1);
    // Only what the ship still had is counted: 50 of the first 100, and nothing from the blows
    // after its death.
    EXPECT_EQ(notes.damage_done, 50);
    EXPECT_THAT(notes.lines, ElementsAre("damage Settler", "died Settler by Settler"));
    game.frame();
    // The dead ship leaves the world by the next frame, and the killer remains.
    EXPECT_EQ(game.space_objects().size(), 1u);
}

TEST_F(DamageTest, CorrosionDealsExactlyItsTime) {
    Dummy& ship = dummy(0, 0, 1000);
    Ref<Ship> source = game.ship("wren", ShipFaction::PLAYER);
    // Corrosion is kept apart by source and launcher slot, so the one from slot 3 below gets an
    // entry of its own.
    const SourceKey launcher{source->id(), 2};
    // The limit is 3 stacks, so the fourth application adds none.
    for (int i = 0; i < 4; ++i) ship.apply_corrosion(launcher, 10, 3, 6.1, EM, source);
    ship.apply_corrosion({source->id(), 3}, 10, 3, 1, EM, source);
    // The highest count of one launcher, 3, not the sum of 3 and 1. The damage does add up: 3 * 10
    // + 1 * 10 = 40 a second.
    EXPECT_EQ(ship.corrosion_stacks(source), 3);
    EXPECT_EQ(ship.corrosion_dps(), 40);
    game.run(1);
    EXPECT_NEAR(ship.hull, 1000 - 40, 10); // up to one tick is still to come
    game.run(6);
    // Three stacks for 6.1 seconds make 183 and the single one for a second makes 10, which leaves
    // 807, however the frames cut up the time.
    EXPECT_NEAR(ship.hull, 1000 - 3 * 10 * 6.1 - 10, 1e-6);
    EXPECT_TRUE(ship.corrosion.empty());

    // At 1000 a second the remaining 807 last less than a second. The corrosion outlives its
    // source, but the death then has no name to report.
    ship.apply_corrosion(launcher, 1000, 3, 6, EM, source);
    source->vanish();
    game.run(2);
    EXPECT_EQ(notes.lines.back(), "died Settler by nobody");
}

TEST_F(SimTest, TheLogKnowsEveryTickOfCorrosion) {
    struct Log : CombatNotes {
        int ticks = 0, known = 0;
        void damage(Ship& target, const Hit& hit, const LayerDamage&) override {
            ++ticks;
            // Even the last tick must be reported before its entry is removed, or a listener could
            // no longer tell whose corrosion it was.
            known += target.corrosion_stacks(hit.source) > 0;
        }
    } log;
    Ship& ship = game.ship("wren", ShipFaction::RAID_DORMANT);
    Ship& source = game.ship("wren", ShipFaction::PLAYER);
    // Five ticks in 1.1 seconds fit a tick of a quarter second: four whole ones and one of 0.1.
    ship.apply_corrosion({source.id(), 0}, 1, 1, 1.1, {}, &source);
    game.run(2);
    EXPECT_EQ(log.ticks, 5); // the last one is short
    EXPECT_EQ(log.known, 5);
    EXPECT_TRUE(ship.corrosion.empty());
}

TEST_F(SimTest, NumbersFloatOnlyWhereThePlayersSideIsConcerned) {
    struct Numbers : NumberSink {
        std::vector<std::string> seen;
        void number(Ship&, const Number& n) override {
            seen.push_back(strf("%s%s%s%s", text_of(n.layer), n.incoming ? " in" : "", n.dot ? " dot" : "",
                                n.crit ? " crit" : ""));
        }
        void miss(Ship&) override {}
        void incoming(Ship*, Layer) override { seen.emplace_back("shake"); }
    } numbers;
    Ship::combat_fx = &numbers;
    Ship& mine = game.player_in("wren");
    Ship& a = game.ship("cutter", ShipFaction::RAID_DORMANT);
    Ship& b = game.ship("cutter", ShipFaction::RAID_DORMANT);
    // A hit between two strangers shows nothing. The next, dealt by the player, shows a number,
    // and those the player takes show a number and a shake each. The 0.2 seconds of corrosion are
    // a single short tick.
    a.take_damage({10, &b});
    a.take_damage({10, &mine, {}, true});
    mine.take_damage({10, &a});
    mine.apply_corrosion({a.id(), 0}, 10, 1, 0.2, {}, &a);
    game.run(0.5);
    // The pointer is static and numbers is local, so it has to be cleared before the test ends.
    Ship::combat_fx = nullptr;
    EXPECT_THAT(numbers.seen, ElementsAre("shield crit", "shield in", "shake", "shield in dot", "shake"));
}

TEST_F(SimTest, WhoHarmsWhomIsRemembered) {
    Ship& mine = game.player_in("wren");
    Ship& pirate = game.ship("cutter", ShipFaction::RAID_DORMANT);
    mine.take_damage({1, &pirate});
    pirate.take_damage({1, &mine});
    // The player's ship only notes its last attacker; the pirate gets an aggressor.
    EXPECT_EQ(mine.aggressor, nullptr);
    EXPECT_EQ(mine.last_attacker, &pirate);
    EXPECT_EQ(pirate.aggressor, &mine);
}

TEST_F(SimTest, NobodyReachesThePlayerInDockOrJump) {
    for (const bool in_dock : {true, false}) {
        Ship& mine = game.player_in("wren");
        Ship& pirate = game.ship("cutter", ShipFaction::RAID_DORMANT, {"pirate_blaster", "npc_web"}, {60, 0, 0});
        // This, the lock and the running modules have to come before docking or jumping, which
        // would refuse them. The test is about what becomes of them afterwards.
        mine.apply_corrosion({pirate.id(), 1}, 10, 1, 5, {}, &pirate);
        game.lock(pirate, mine);
        for (ModuleState& module : pirate.modules) pirate.switch_on(module);
        (in_dock ? game.docked : game.jumping) = true;
        const double shield = mine.shield;
        mine.take_damage({50, &pirate});
        mine.apply_ewar(EwarEffect::WEB, {pirate.id(), 0}, 0.5, 5, &pirate);
        mine.apply_corrosion({pirate.id(), 0}, 10, 1, 5, {}, &pirate);
        game.run(3);
        // Not less, rather than equal, because the shield may regenerate meanwhile.
        EXPECT_GE(mine.shield, shield);
        EXPECT_TRUE(mine.ewar.empty());
        EXPECT_FALSE(pirate.is_locked(&mine));
        EXPECT_FALSE(pirate.modules[0].active);
        EXPECT_EQ(pirate.start_lock(&mine).text, "Cannot lock that object");
        EXPECT_EQ(mine.corrosion_stacks(), 1);
        game.docked = game.jumping = false;
        game.run(1);
        EXPECT_LT(mine.shield, shield); // what it carried went on
        pirate.vanish();
        mine.vanish();
    }
}
