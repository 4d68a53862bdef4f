/*
 * Puts ships into a fake world and checks how electronic warfare effects add up, refresh and run
 * out. Some tests call apply_ewar() directly, keyed by a source id and a slot, and read the
 * outcome from the speed, warp_blocked() or ewar_list(). The others fit modules, lock a target and
 * let time pass, so that the effect arrives by way of the module code. Where a module decides the
 * strength, the expected value is worked out from GameData.
 */
#include "sim_test.h"

using namespace kt;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(SimTest, EffectsStackRefreshAndEndWithTheirSource) {
    Ship& ship = game.player_in("wren");
    Ship& a = game.ship("cutter", ShipFaction::RAID_DORMANT);
    Ship& b = game.ship("enforcer", ShipFaction::RAID_DORMANT);
    const double speed = ship.max_speed();
    ship.apply_ewar(EwarEffect::WEB, {a.id(), 0}, 0.5, 5, &a);
    // The same ship and slot form the same key, so this call renews the first web instead of
    // adding one: the speed is 0.5 of the full value, not 0.25.
    ship.apply_ewar(EwarEffect::WEB, {a.id(), 0}, 0.5, 5, &a);
    EXPECT_DOUBLE_EQ(ship.max_speed(), 0.5 * speed);
    ship.apply_ewar(EwarEffect::WEB, {b.id(), 0}, 2, 9, &b); // one source never takes more than 90 %
    // The sources multiply: 0.5 is left by the first web and 0.1 by the capped second one, which
    // makes 0.05.
    EXPECT_DOUBLE_EQ(ship.max_speed(), 0.05 * speed);
    EXPECT_EQ(game.messages.size(), 1u); // the second web comes silently
    EXPECT_THAT(game.last_message(), testing::StartsWith("Stasis web by Syndicate Cutter: "));
    // Just past the 5 seconds of the first web, while the second has 9 and goes on.
    game.run(5.1);
    EXPECT_DOUBLE_EQ(ship.max_speed(), 0.1 * speed);
    b.die(nullptr);
    game.frame();
    game.frame();
    EXPECT_EQ(ship.max_speed(), speed);
    ship.apply_ewar(EwarEffect::WEB, {a.id(), 0}, 0.5, 5, &a);
    EXPECT_EQ(game.messages.size(), 2u);
}

TEST_F(SimTest, TheListNamesEffectsInTheirOrderWithTotals) {
    Ship& ship = game.ship("wren", ShipFaction::PLAYER);
    Ship& a = game.ship("cutter", ShipFaction::RAID_DORMANT);
    Ship& b = game.ship("enforcer", ShipFaction::RAID_DORMANT);
    ship.apply_ewar(EwarEffect::PAINT, {a.id(), 0}, 0.3, 5, &a);
    ship.apply_ewar(EwarEffect::WEB, {b.id(), 0}, 0.5, 5, &b);
    // Slot 1 keeps this apart from the web that the same ship holds under slot 0.
    ship.apply_ewar(EwarEffect::SCRAM, {b.id(), 1}, 1, 5, &b);
    ship.apply_ewar(EwarEffect::SCRAM, {a.id(), 1}, 1, 5, &a);
    const auto list = ship.ewar_list();
    ASSERT_EQ(list.size(), 3u);
    EXPECT_EQ(list[0].effect, EwarEffect::SCRAM);
    EXPECT_EQ(list[0].total, 2);
    // Sources stand in the order in which they were applied, while the effects have a fixed order
    // of their own: the paint came first and is listed last.
    EXPECT_THAT(list[0].sources, ElementsAre("Syndicate Enforcer", "Syndicate Cutter"));
    EXPECT_EQ(list[1].effect, EwarEffect::WEB);
    EXPECT_DOUBLE_EQ(list[1].total, 0.5);
    EXPECT_EQ(list[2].effect, EwarEffect::PAINT);
    EXPECT_NEAR(list[2].total, 0.3, 1e-9);
}

TEST_F(SimTest, AStabiliserHoldsAgainstOneDisruptorNotAgainstMore) {
    Ship& a = game.ship("cutter", ShipFaction::RAID_DORMANT);
    const struct {
        std::vector<double> points;
        bool blocked;
    } cases[] = {{{}, false}, {{1}, false}, {{2}, true}, {{1, 1}, true}};
    const double stab = GameData::MODULES["warp_stab_1"].warp_stab_add;
    for (const auto& c : cases) {
        Ship& ship = game.ship("wren", ShipFaction::PLAYER, {"warp_stab_1"});
        int slot = 0;
        for (const double strength : c.points)
            ship.apply_ewar(EwarEffect::POINT, {a.id(), slot++}, strength * stab, 5, &a);
        EXPECT_EQ(ship.warp_blocked(), c.blocked);
    }
}

TEST_F(SimTest, ModulesLandTheirEffects) {
    Ship& pirate =
        game.ship("hive_mother", ShipFaction::RAID_DORMANT, {"npc_neut", "hive_nos", "npc_web", "npc_scram"});
    Ship& ship = game.player_in("wren", {"mwd_1"}, {60, 0, 0});
    ship.toggle_module(0);
    game.lock(pirate, ship);
    pirate.cap = 100;
    for (ModuleState& module : pirate.modules) EXPECT_TRUE(pirate.switch_on(module));
    // One millisecond is enough for the modules to act, and too short for anything that changes
    // over time to move the capacitors beyond the tolerances below.
    game.frame(0.001);
    EXPECT_NEAR(ship.cap, 250 - 30 - 60, 1);
    EXPECT_NEAR(pirate.cap, 100 + 60 - 3, 0.2);
    EXPECT_FALSE(ship.modules[0].active);
    EXPECT_THAT(game.messages, Contains("Microwarp Drive I shut down: you are warp scrambled"));
    // A heavy hull webs a light one harder.
    const double web = GameData::MODULES["npc_web"].strength;
    EXPECT_NEAR(ship.ewar_total(EwarEffect::WEB), std::min(0.9, web * 1.6), 1e-9);
    game.messages.clear();
    game.run(30);
    EXPECT_TRUE(ship.has_ewar(EwarEffect::WEB));
    EXPECT_THAT(game.messages, IsEmpty()) << "refreshed before they lapse, not landed anew";
    // Out of reach nothing renews the effects, so they have to lapse by themselves within the 6.5
    // seconds.
    ship.set_position({5000, 0, 0});
    game.run(6.5);
    EXPECT_THAT(ship.ewar, IsEmpty());
}

TEST_F(SimTest, JammersRollEveryCycleAndLargeHullsResist) {
    CombatNotes notes;
    Ship& jammer = game.player_in("wren", {"ecm_1"});
    Ship& victim = game.ship("hive_mother", ShipFaction::RAID_DORMANT, {}, {60, 0, 0});
    game.lock(jammer, victim);
    jammer.toggle_module(0);
    int jams = 0;
    for (int i = 0; i < 2000; ++i) {
        // Each round is one fresh roll: no jam left over, a lock to lose, a full capacitor and a
        // timer that is due. After a failed roll lock() adds the victim's target a second time,
        // which does no harm, as a jam empties the whole list.
        victim.ewar.clear();
        game.lock(victim, jammer);
        jammer.cap = jammer.max_cap;
        jammer.modules[0].timer = 0;
        jammer.update(1e-9);
        jams += victim.locked.empty();
    }
    // About 0.2 is expected. Over 2000 rolls the standard deviation is near 0.009, so 0.03 leaves
    // more than three of them.
    EXPECT_NEAR(jams / 2000.0, 0.35 * std::sqrt(6.0 / 18), 0.03);
    EXPECT_EQ(victim.aggressor, &jammer);
    EXPECT_THAT(notes.lines, Contains("jam failed Settler"));
}

TEST_F(SimTest, WebsHoldLightHullsHarderAndDronesLikeAnAverageOne) {
    const double web = GameData::MODULES["stasis_web_1"].strength;
    // Its id is not among GameData::SHIPS, so the web has to reckon with a mass of 3 and not with
    // the inertia given here.
    const HullDef drone{.id = "no hull", .inertia = 0.7};
    HullDef boss = GameData::SHIPS["hive_mother"];
    boss.inertia = 0.1; // how it steers, not what it weighs
    const struct {
        HullRef hull;
        double mass;
    } cases[] = {{"leviathan", GameData::SHIPS["leviathan"].inertia},
                 {drone, 3},
                 {boss, GameData::SHIPS["hive_mother"].inertia}};
    for (const auto& c : cases) {
        Ship& ship = game.ship("wren", ShipFaction::PLAYER, {"stasis_web_1"});
        Ship& victim = game.ship(c.hull, ShipFaction::RAID_DORMANT, {}, {60, 0, 0});
        game.lock(ship, victim);
        ship.toggle_module(0);
        game.frame();
        EXPECT_NEAR(victim.ewar_total(EwarEffect::WEB), GameData::web_strength(web, ship.stats->inertia, c.mass), 1e-9);
        // Both ships go before the next case, which puts its own pair in the same places.
        ship.vanish();
        victim.vanish();
        game.frame();
    }
}
