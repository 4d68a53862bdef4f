/*
 * Checks how a ship's numbers follow from its hull, fit, running modules and loaded charges. Stats
 * are read before and after a change and compared as ratios, so most checks don't depend on the
 * hull's own figures. Module state is often set directly instead of being run through frames,
 * which is why active and started are handled separately here. Security and charges belong to the
 * shared game object, so they must be set before the ship is made or the stat is read.
 */
#include "sim_test.h"

using namespace kt;

// Puts a module in the middle of a cycle without running a frame. Setting active alone is only the
// switch; started is what lets most effects count, and the timer gives siege_left its 100.
static void start(ModuleState& module) { module.active = module.started = true, module.timer = 100; }

// Looks for an electronic warfare module other than the one named in except, so a web can be
// counted apart from a scram on the same ship.
static bool has_ewar(const Ship& ship, std::string_view except = "") {
    return std::ranges::any_of(ship.modules,
                               [&](const ModuleState& m) { return m.kind == ModuleKind::EWAR && m.id() != except; });
}

TEST_F(SimTest, ARefitKeepsTheShipAsFullAsItWas) {
    Ship ship; // not in the world yet
    ship.setup("wren", ShipFaction::PLAYER, {"pulse_laser_1"});
    EXPECT_EQ(ship.display_name, "Settler");
    EXPECT_TRUE(ship.model);
    EXPECT_EQ(ship.shield, ship.max_shield);
    const double before = ship.max_shield;
    ship.shield /= 2;
    // The empty name and the unknown one both keep their slots, so later indexes don't shift. An
    // unknown module simply has a null row, which code that walks the modules has to expect.
    ship.set_fit({"", "shield_extender_1", "no such module"});
    EXPECT_GT(ship.max_shield, before);
    // The fraction is kept, not the amount: half of the old maximum becomes half of the larger new
    // one.
    EXPECT_DOUBLE_EQ(ship.shield, ship.max_shield / 2);
    EXPECT_EQ(ship.modules.size(), 3u);
    EXPECT_EQ(ship.modules[2].row, nullptr);
}

TEST_F(SimTest, ALayerThatWasntThereComesFull) {
    HullDef bare = GameData::SHIPS["wren"];
    bare.shield = 0;
    Ship ship;
    ship.setup(bare, ShipFaction::PLAYER, {});
    EXPECT_EQ(ship.max_shield, 0);
    ship.set_fit({"shield_extender_1"});
    EXPECT_GT(ship.max_shield, 0);
    // With an old maximum of 0 there is no fraction to carry over, so the new layer starts full
    // instead of empty.
    EXPECT_EQ(ship.shield, ship.max_shield);
}

TEST_F(SimTest, PiratesCarryElectronicWarfareOnlyWhereTheLawIsWeak) {
    const Fit fit = {"fb_autocannon", "npc_web"};
    int webs = 0, scrams = 0;
    for (int i = 0; i < 400; ++i) {
        game.security = 0.5;
        // The fit names a web, yet the ship comes without it at security 0.5. The security in
        // force when the ship is made decides this.
        EXPECT_FALSE(has_ewar(game.ship("fb_skiff", ShipFaction::PIRATE, fit)));
        game.security = -0.2;
        const Ship& lawless = game.ship("fb_skiff", ShipFaction::PIRATE, fit);
        webs += has_ewar(lawless, "npc_scram");
        // A scram isn't part of the given fit. It is appended, so it can only be the last module.
        const bool scram = lawless.modules.back().id() == "npc_scram";
        scrams += scram;
        // The display name gives the warfare away: it differs from the plain one exactly when such
        // a module is fitted.
        EXPECT_EQ(has_ewar(lawless), lawless.display_name != "Freebooter Skiff");
    }
    // Of 400 ships, 35 % is 140 with a standard deviation near 10, so a margin of 40 hardly ever
    // fails by chance.
    EXPECT_NEAR(webs, 140, 40); // 35 %
    EXPECT_NEAR(scrams, 40, 20); // 10 %, whether it has the web or not
    const Ship& boss = game.ship("warlord", ShipFaction::PIRATE, GameData::npc_fit("warlord", -0.2));
    EXPECT_TRUE(has_ewar(boss));
    // Security is still -0.2 here, so it is the faction that keeps the module away.
    EXPECT_FALSE(has_ewar(game.ship("fb_skiff", ShipFaction::CAPSULEER, {})));
}

TEST_F(SimTest, ModulesThatRunCountFromTheirFirstCycle) {
    Ship& ship = game.ship("wren", ShipFaction::PLAYER,
                           {"pulse_laser_1", "tracking_computer_1", "shield_hardener_em_1", "afterburner_1"});
    const double range = ship.module_stat("pulse_laser_1", Stat::OPTIMAL), speed = ship.max_speed();
    const double em = ship.resists().shield.em;
    for (ModuleState& module : ship.modules) module.active = true;
    EXPECT_EQ(ship.module_stat("pulse_laser_1", Stat::OPTIMAL), range);
    EXPECT_EQ(ship.resists().shield.em, em);
    EXPECT_DOUBLE_EQ(ship.max_speed(), speed * 1.75); // but propulsion from the switch
    for (ModuleState& module : ship.modules) start(module);
    EXPECT_GT(ship.module_stat("pulse_laser_1", Stat::OPTIMAL), range);
    EXPECT_GT(ship.resists().shield.em, em);
    // Switching off ends the bonus at once, without waiting for a frame.
    ship.switch_off(ship.modules[2]);
    EXPECT_EQ(ship.resists().shield.em, em);
}

TEST_F(SimTest, SiegeStrengthensCapitalWeaponsAndHoldsTheShip) {
    Ship& ship = game.ship("leviathan", ShipFaction::PLAYER, {"siege_1", "cap_rail_1", "rail_1", "afterburner_1"});
    const double capital = ship.module_stat("cap_rail_1", Stat::DAMAGE),
                 tracking = ship.module_stat("cap_rail_1", Stat::TRACKING);
    const double plain = ship.module_stat("rail_1", Stat::DAMAGE);
    // The afterburner is switched on too, so the later speed of 0 shows that siege overrides
    // propulsion. Until siege has started, the ship can still move.
    ship.modules[0].active = ship.modules[3].active = true;
    EXPECT_GT(ship.max_speed(), 0);
    start(ship.modules[0]);
    EXPECT_DOUBLE_EQ(ship.module_stat("cap_rail_1", Stat::DAMAGE), 2 * capital);
    EXPECT_DOUBLE_EQ(ship.module_stat("cap_rail_1", Stat::TRACKING), 0.75 * tracking);
    EXPECT_DOUBLE_EQ(ship.module_stat("rail_1", Stat::DAMAGE), plain);
    EXPECT_EQ(ship.max_speed(), 0);
    EXPECT_EQ(ship.siege_left(), 100);
}

TEST_F(SimTest, OnlyThePlayersChargesChangeItsReach) {
    game.charges[WeaponType::RAIL] = {"slug_sabot", 1};
    Ship& mine = game.player_in("wren", {"rail_1"});
    Ship& theirs = game.ship("wren", ShipFaction::CAPSULEER, {"rail_1"});
    EXPECT_DOUBLE_EQ(mine.loaded_stat(mine.modules[0], Stat::OPTIMAL),
                     1.3 * theirs.loaded_stat(theirs.modules[0], Stat::OPTIMAL));
    // An empty stack counts as no charge: the type stays selected, but the factor of 1.3 is gone.
    game.charges[WeaponType::RAIL].second = 0;
    EXPECT_EQ(mine.loaded_stat(mine.modules[0], Stat::OPTIMAL), theirs.loaded_stat(theirs.modules[0], Stat::OPTIMAL));
}

TEST_F(SimTest, ReachIsThatOfWeaponsThatNeedATarget) {
    EXPECT_EQ(game.ship("wren", ShipFaction::PLAYER, {"shock_s_1"}).weapon_reach(), 0);
    const Ship& armed = game.ship("wren", ShipFaction::PLAYER, {"pulse_laser_1", "rail_1", "shock_s_1"});
    // That is 850 * 1.4 = 1190. The shock module adds nothing, as its reach of 0 on its own shows.
    EXPECT_DOUBLE_EQ(armed.weapon_reach(), (550 + 300) * 1.4);
    EXPECT_DOUBLE_EQ(armed.fight_range(), 120 * 1.4);
    // Without weapons there is no reach to derive a distance from, so a fixed 60 is used.
    EXPECT_EQ(game.ship("wren", ShipFaction::PLAYER).fight_range(), 60);
}
