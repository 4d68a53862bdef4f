/*
 * Switches modules on ships in a FakeGame and checks the outcome through module state, ship values
 * and messages. A switch goes through toggle_module, which returns a Refusal that is false when
 * nothing was refused, and its effects show once a frame has run. The tests cover the reasons for
 * a refusal, the reasons for a later stop, and the timing of cycles, fuel, sieges, jumps and
 * beams. The game is shared by all cases of one test, so each case has to restore charges and
 * positions and remove its ship.
 */
#include "sim/effects.h"
#include "sim_test.h"

using namespace kt;
using testing::ElementsAre;
using testing::StartsWith;

static constexpr const char* MODULES[] = {
    "pulse_laser_1", "rail_1",        "corrosion_s_1", "bomb_s_1", "shock_s_1",    "remote_armor_s_1", "stasis_web_1",
    "mwd_1",         "cap_booster_1", "mjd_1",         "miner_1",  "damage_amp_1", "siege_1",          "siege_2",
};
// Fits the modules in the order of the table, so a place in the table is also the slot on the
// ship.
static Fit all_modules() { return Fit(std::begin(MODULES), std::end(MODULES)); }
// Compares by text and gives the slot in a ship fitted with all_modules: "mjd_1" is 9. An unknown
// id gives 14, one past the last slot.
static int slot(std::string_view id) { return static_cast<int>(std::ranges::find(MODULES, id) - std::begin(MODULES)); }

TEST_F(SimTest, EverySwitchThatIsRefusedSaysWhy) {
    // A dormant raider counts as a hostile target but attacks nobody, so it doesn't disturb the
    // cases.
    Ship& pirate = game.ship("cutter", ShipFaction::RAID_DORMANT, {}, {100, 0, 0});
    auto& rock = game.rock({100, 0, 0});
    // The conditions below capture this pointer by reference. It is set for each case before they
    // run and must not be used earlier.
    Ship* ship = nullptr;
    // Fills the hold for all modules here that use charges, so that a case fails for its own
    // reason and not for want of ammo. 100 blocks of fuel last for ten siege cycles.
    const auto enough = [&] {
        game.charges = {{WeaponType::RAIL, {"slug_iron", 9}},
                        {WeaponType::CORROSION, {GameData::ammo_of_type(WeaponType::CORROSION)[0].data(), 9}},
                        {WeaponType::BOMB, {"bomb_concussion", 9}},
                        {WeaponType::SIEGE, {"siege_fuel", 100}},
                        {WeaponType::CAPBOOSTER, {GameData::ammo_of_type(WeaponType::CAPBOOSTER)[0].data(), 9}}};
    };
    const auto none = [&] { game.charges.clear(); };
    const auto aim = [&] { game.lock(*ship, pirate); };
    // Locks while the target is near and moves it away afterwards, so the range of the module is
    // tested and not that of the lock.
    const auto aim_far = [&] { aim(), pirate.set_position({9000, 0, 0}); };
    const auto scram = [&] { ship->apply_ewar(EwarEffect::SCRAM, {pirate.id(), 0}, 2, 60, &pirate); };
    // The frame is needed for the siege to be running when the next module is switched.
    const auto siege = [&] { ship->toggle_module(slot("siege_1")), game.frame(); };
    const struct {
        const char* module;
        // Run in this order after the ship is fitted and the hold is filled, so a condition can
        // take away again what enough() gave.
        std::vector<std::function<void()>> given;
        const char* text;
        // Cases that name no hull get this one, as sieges work only on a dreadnought. The case
        // that tests just that names a smaller hull.
        const char* hull = "leviathan";
    } cases[] = {
        {"pulse_laser_1", {[&] { ship->nav = Nav::WARPING; }}, "Cannot activate modules while in warp"},
        {"pulse_laser_1", {}, "You need an active hostile target"},
        {"pulse_laser_1", {[&] { game.lock(*ship, rock); }}, "You need an active hostile target"},
        {"pulse_laser_1", {aim_far}, "Target is too far away for Pulse Laser I"},
        {"rail_1", {aim, none}, "No rail ammo in your cargo hold. Buy rail slugs at a station market."},
        {"corrosion_s_1",
         {aim, none},
         "No corrosion ammo in your cargo hold. Buy corrosion canisters at a station market."},
        {"bomb_s_1", {}, "Small Bomb Launcher I needs a locked ship as the active target"},
        {"bomb_s_1", {aim, none}, "No bombs in your cargo hold. Buy bomb charges at a station market."},
        {"bomb_s_1", {aim_far}, "Target is too far away for Small Bomb Launcher I (range "},
        {"remote_armor_s_1", {}, "Small Remote Armor Repairer I needs a locked friendly ship as the active target"},
        {"remote_armor_s_1", {aim_far}, "Target is too far away for Small Remote Armor Repairer I (range "},
        {"stasis_web_1", {}, "Stasis Webifier I needs a locked ship as the active target"},
        {"stasis_web_1", {aim_far}, "Target is too far away for Stasis Webifier I (range "},
        {"mwd_1", {scram}, "Cannot activate Microwarp Drive I while warp scrambled"},
        {"cap_booster_1", {none}, "No Cap Booster Charges in your cargo hold. Buy them at a station market."},
        {"mjd_1", {scram}, "Cannot activate Micro Jump Drive I while warp scrambled"},
        {"mjd_1", {siege}, "Cannot jump while in siege mode"},
        {"mjd_1", {[&] { ship->toggle_module(slot("mjd_1")), game.run(6); }}, "Micro Jump Drive I is recharging (30s)"},
        {"miner_1", {aim}, "Lock and select an asteroid to mine"},
        {"miner_1",
         {[&] {
             // As with aim_far, the rock leaves after it was locked, so the lock itself is not
             // what fails.
             game.lock(*ship, rock), rock.set_position({9000, 0, 0});
         }},
         "Asteroid is out of mining range ("},
        {"damage_amp_1", {}, "Damage Amplifier I is a passive module - it is always working"},
        {"siege_1", {}, "Siege Module I only works on a dreadnought", "wren"},
        {"siege_2", {siege}, "Already in siege mode"},
        {"siege_1", {[&] { ship->nav = Nav::WARP_ALIGN; }}, "Cannot enter siege mode while aligning to warp"},
        {"siege_1",
         {[&] { game.charges[WeaponType::SIEGE].second = 9; }},
         "Not enough Siege Fuel Blocks in your cargo hold (10 per cycle). Buy them at a station market."},
        {"siege_1", {siege}, "Siege ends when this cycle does, in 60s - it can't be cut short"},
        {"siege_1", {siege, [&] { ship->toggle_module(slot("siege_1")); }}, "Siege will continue into the next cycle"},
    };
    for (const auto& c : cases) {
        ship = &game.player_in(c.hull, all_modules());
        // Some conditions move the target or the rock far away, so both are put back before each
        // case.
        pirate.set_position({150, 0, 0});
        rock.set_position({150, 0, 0});
        enough();
        for (const auto& condition : c.given) condition();
        const Refusal why = ship->toggle_module(slot(c.module));
        // A switch can go through and still have something to say, so the last message counts
        // where nothing was refused. Only the start is compared: texts that end at an open bracket
        // go on with a figure.
        EXPECT_THAT(why ? why.text : game.last_message(), StartsWith(c.text));
        // Takes the ship out of the game, so that the next case has a player of its own with no
        // cooldown, siege or scrambler left over.
        ship->vanish();
        game.frame();
    }
}

TEST_F(SimTest, EveryModuleStartsWhenNothingSpeaksAgainstIt) {
    Ship& ship = game.ship("leviathan", ShipFaction::PLAYER, all_modules());
    Ship& pirate = game.ship("cutter", ShipFaction::RAID_DORMANT, {}, {150, 0, 0});
    game.lock(ship, pirate);
    for (const char* id : MODULES) {
        ModuleState& module = ship.modules[slot(id)];
        // These can't simply start here: a siege would hold the ship and block the jump, a passive
        // module is refused, and a miner needs an asteroid and not a ship.
        if (module.kind == ModuleKind::SIEGE || module.kind == ModuleKind::PASSIVE || module.kind == ModuleKind::MINER)
            continue;
        EXPECT_FALSE(ship.toggle_module(module.idx)) << id; // nobody but the player needs charges
        EXPECT_TRUE(module.active) << id;
    }
    // A slot that doesn't exist is ignored without a refusal.
    EXPECT_FALSE(ship.toggle_module(99));
}

TEST_F(SimTest, AModuleThatCantGoOnStopsAndSaysWhy) {
    Ship* ship = nullptr;
    Ship& other = game.ship("leviathan", ShipFaction::RAID_DORMANT);
    const auto flies_off = [&] { other.set_position({0, 15000, 0}); };
    const auto runs_out = [&] { game.charges.clear(); };
    const struct {
        const char* module;
        bool aimed;
        // Happens after the module has started, so it tests the checks of a running module and not
        // those of the switch.
        std::function<void()> meanwhile;
        const char* text;
    } cases[] = {
        {"pulse_laser_1", true, flies_off, "Pulse Laser I: target out of range"},
        {"rail_1", true, runs_out, "Rail Driver I: out of ammo - move rail slugs into your cargo hold"},
        {"corrosion_s_1", true, runs_out,
         "Small Corrosion Launcher I: out of ammo - move corrosion canisters into your cargo hold"},
        {"bomb_s_1", true, flies_off, "Small Bomb Launcher I: target out of range"},
        {"bomb_s_1", true, runs_out, "Small Bomb Launcher I: out of bombs - move bomb charges into your cargo hold"},
        {"stasis_web_1", true, flies_off, "Stasis Webifier I: target out of range"},
        {"remote_armor_s_1", true, flies_off, "Small Remote Armor Repairer I: target out of range"},
        {"cap_booster_1", false, runs_out, "Capacitor Booster I: out of Cap Booster Charges"},
        {"mjd_1", false, [&] { ship->toggle_module(1); }, "Micro Jump Drive I: jump failed"}, // held by siege
    };
    for (const auto& c : cases) {
        // The tested module is always slot 0. The siege module in slot 1 is there for the jump,
        // whose case switches it on while the drive spools up.
        ship = &game.player_in("leviathan", {c.module, "siege_1"});
        other.set_position({150, 0, 0});
        // An earlier case may have emptied the hold, so all charges are filled up again.
        for (const WeaponType type :
             {WeaponType::RAIL, WeaponType::CORROSION, WeaponType::BOMB, WeaponType::SIEGE, WeaponType::CAPBOOSTER})
            game.charges[type] = {std::string(GameData::ammo_of_type(type)[0]), 100};
        if (c.aimed) game.lock(*ship, other);
        ASSERT_FALSE(ship->toggle_module(0));
        // The switch alone makes the module active. It takes a frame until it has started.
        game.frame();
        EXPECT_TRUE(ship->modules[0].started) << c.text;
        c.meanwhile();
        // The module may notice only later that it can't go on, so it gets up to 15 seconds to
        // stop.
        EXPECT_TRUE(game.run_until(15, [&] { return !ship->modules[0].active; })) << c.text;
        EXPECT_EQ(game.last_message(), c.text);
        ship->vanish();
        game.frame();
    }
}

TEST_F(SimTest, ACycleIsPaidAndWorksAtItsStart) {
    Ship& ship = game.player_in("wren", {"shield_booster_1"});
    const double cost = ship.module_stat("shield_booster_1", Stat::CAP),
                 heals = ship.module_stat("shield_booster_1", Stat::AMOUNT);
    // The ship keeps a pointer to this copy, so it has to stay in scope as long as frames run.
    // Changing the copy leaves the shared definition alone.
    HullDef still = GameData::SHIPS["wren"]; // without regeneration
    still.cap_regen = 0;
    ship.stats = &still;
    // Fitted again after the hull was swapped, so that the ship starts from the new figures.
    ship.set_fit({"shield_booster_1"});
    ship.shield = 1;
    // Pays for one cycle and leaves half of the next. At a cost of 20 the ship would start with
    // 30, keep 10 and stop when the second cycle asks for 20.
    ship.cap = 1.5 * cost;
    ship.toggle_module(0);
    // A tiny step: the whole repair has to arrive at the start of the cycle and not spread over
    // it.
    game.frame(0.001);
    EXPECT_NEAR(ship.shield, 1 + heals, 0.01);
    EXPECT_NEAR(ship.cap, 0.5 * cost, 1e-9);
    game.run(20);
    EXPECT_FALSE(ship.modules[0].active);
    EXPECT_EQ(game.last_message(), "Shield Booster I deactivated: not enough capacitor");
    // The cycle that couldn't be paid took nothing.
    EXPECT_NEAR(ship.cap, 0.5 * cost, 1e-9);
}

TEST_F(SimTest, NobodyShootsFasterBySwitching) {
    CombatNotes notes;
    Ship& ship = game.player_in("wren", {"pulse_laser_1"});
    game.lock(ship, game.ship("leviathan", ShipFaction::RAID_DORMANT, {}, {60, 0, 0}));
    const double cycle = ship.module_stat("pulse_laser_1", Stat::CYCLE);
    for (double time = 0; time < 4.9 * cycle; time += 0.05) {
        ship.toggle_module(0);
        // If the first switch turned the laser off, this one turns it on again at once, so a new
        // start is tried in each step of 0.05 seconds.
        if (!ship.modules[0].active) ship.toggle_module(0);
        game.frame(0.05);
    }
    // Shots fall at 0, 1, 2, 3 and 4 cycles, and the loop ends at 4.9. If switching reset the
    // cycle there would be far more.
    EXPECT_EQ(notes.hits + notes.misses, 5);
    ship.toggle_module(0);
    // Off for a full cycle, so nothing of the old one is left to wait for.
    game.run(cycle);
    ship.toggle_module(0);
    game.frame(); // rested, it shoots at once
    EXPECT_EQ(notes.hits + notes.misses, 6);
}

TEST_F(SimTest, NobodyShootsFasterByLockingAnew) {
    CombatNotes notes;
    Ship& ship = game.player_in("leviathan", {"cap_laser_1"});
    Ship& target = game.ship("leviathan", ShipFaction::RAID_DORMANT, {}, {200, 0, 0});
    const double cycle = ship.module_stat("cap_laser_1", Stat::CYCLE);
    ASSERT_GT(cycle, 3); // a lock takes half of that
    // Two locks take about 3 seconds together, less than one cycle. The second start therefore
    // falls into the cycle of the first shot, even though the lock is new.
    for (int i = 0; i < 2; ++i) {
        game.lock(ship, target);
        ship.toggle_module(0);
        game.frame();
        ship.unlock(&target);
    }
    EXPECT_EQ(notes.hits + notes.misses, 1);
}

TEST_F(SimTest, SiegeRunsAsLongAsTheFuelLasts) {
    Ship& ship = game.player_in("leviathan", {"siege_1"});
    // At 10 blocks a cycle this pays for two cycles of 60 seconds and leaves 5, too few for a
    // third.
    game.charges[WeaponType::SIEGE] = {"siege_fuel", 25};
    // Lets the ship pick up speed first, so that the siege has something to stop.
    ship.nav = Nav::FREE;
    game.run(5);
    EXPECT_FALSE(ship.toggle_module(0));
    game.frame();
    EXPECT_TRUE(ship.in_siege());
    EXPECT_EQ(length(ship.velocity), 0);
    EXPECT_EQ(game.last_message(), "Siege mode engaged: x2.0 capital weapon damage, locked in place for 60s");
    // Tries to fly on during the siege. The ship must not move at all and has to fall back to
    // STOP.
    ship.nav = Nav::FREE;
    const Vec3 place = ship.position();
    // Filled up here and once more below, so that only the fuel can end the siege.
    ship.cap = ship.max_cap;
    game.run(100);
    EXPECT_EQ(ship.position(), place);
    EXPECT_EQ(ship.nav, Nav::STOP);
    ship.cap = ship.max_cap;
    // 100 and 25 seconds go past the end of the second cycle at 120.
    game.run(25);
    EXPECT_FALSE(ship.in_siege());
    EXPECT_EQ(game.charges[WeaponType::SIEGE].second, 5);
    EXPECT_EQ(game.last_message(), "Siege Module I: out of Siege Fuel Blocks - siege mode ended");
}

TEST_F(SimTest, SiegeEndsWithTheCycleInWhichItIsSwitchedOff) {
    Ship& ship = game.player_in("leviathan", {"siege_1"});
    game.charges[WeaponType::SIEGE] = {"siege_fuel", 100};
    ship.toggle_module(0);
    game.run(10);
    ship.toggle_module(0);
    // 10 + 49 = 59 seconds, just short of the cycle of 60. The 2 seconds after that cross its end.
    game.run(49);
    EXPECT_TRUE(ship.in_siege());
    game.run(2);
    EXPECT_FALSE(ship.in_siege());
    EXPECT_EQ(game.last_message(), "Siege mode ended - engines and warp drive back online");
}

TEST_F(SimTest, AMicroJumpFollowsTheCourse) {
    Ship& ship = game.player_in("wren", {"mjd_1"});
    EXPECT_FALSE(ship.toggle_module(0));
    game.frame();
    EXPECT_EQ(game.last_message(), "Micro Jump Drive I spooling up: jumping 25 km in 5s");
    game.run(5.1);
    // One unit is 10 metres, so 25 km are 2500 units.
    EXPECT_NEAR(ship.position().z, -2500, 1); // at rest: where its nose points
    EXPECT_EQ(game.last_message(), "Micro Jump Drive I: jumped 25 km");
    EXPECT_EQ(ship.toggle_module(0).text, "Micro Jump Drive I is recharging (30s)");
    // Longer than the 30 seconds of recharging, so the drive can be switched on again.
    game.run(31);
    ship.velocity = {5, 0, 0};
    ship.toggle_module(0);
    game.run(1);
    ship.apply_ewar(EwarEffect::SCRAM, SourceKey("field"), 2, 10, &ship);
    EXPECT_FALSE(ship.modules[0].active); // a scrambler stops it at once
}

TEST_F(SimTest, BeamsLastAsLongAsTheirModuleRunsAlsoInDock) {
    Ship& ship = game.player_in("wren", {"miner_1"});
    game.lock(ship, game.rock({100, 0, 0}));
    ship.toggle_module(0);
    game.frame();
    // This reference doesn't keep the beam alive: it turns false when the beam is gone, which is
    // what the last line checks.
    const Ref<BeamFX> beam = ship.modules[0].beam;
    ASSERT_TRUE(beam);
    // Beams have to end in dock too, where a player would otherwise come back to one that belongs
    // to no running module.
    game.docked = true;
    ship.switch_off(ship.modules[0]);
    game.frame();
    EXPECT_FALSE(beam);
}
